#pragma once

#include "engine/game/thing.h"
#include "engine/protocol/messages/inspection.h"

namespace qn::game_inspect {

/// What the window's header and list tell of: an item, or a character himself.
struct Subject {
  Ref<Item> item;
  std::string name;
  std::vector<event::Description> descriptions;
  std::vector<std::uint16_t> imbuements;

  std::string heading() const;
  /// The heading and a line for each description, for the clipboard.
  std::string asText() const;
};

/// One answer of the server, and what the player looks at in it.
struct Inspection {
  explicit Inspection(const event::ItemDetail& detail);
  explicit Inspection(const event::CharacterInspection& character);

  const Subject& active() const { return selectedSlot ? bySlot.at(*selectedSlot) : whole; }
  std::string windowTitle() const;

  Subject whole;
  bool isCharacter = false;
  std::map<int, Subject> bySlot;  // from 0, the head
  Outfit outfit;
  std::uint32_t creatureId = 0;

  std::optional<int> selectedSlot;  // one of bySlot
  bool showsOutfit = false;
};

/// Whether answers of this kind are for the window.
bool isShownKind(InspectionType kind);

}  // namespace qn::game_inspect
