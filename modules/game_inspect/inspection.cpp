/*
 * Turns an answer about an item or a character into one Inspection, and words its texts. Both
 * constructors fill the main subject; a character also gets one subject for each worn item, which
 * active() can then put in its place.
 */
#include "modules/game_inspect/inspection.h"

namespace qn::game_inspect {

std::string Subject::heading() const {
  return name.empty() ? tr("You are inspecting:") : tr("You are inspecting: ") + name;
}

std::string Subject::asText() const {
  std::string text = heading();
  // A pair with both parts empty gets no line.
  for (const auto& [key, value] : descriptions)
    if (!key.empty() || !value.empty()) text += '\n' + (key.empty() ? value : key + ": " + value);
  return text;
}

Inspection::Inspection(const event::ItemDetail& detail)
    : whole{make<Item>(detail.item), detail.itemName, detail.descriptions, detail.imbuements} {}

Inspection::Inspection(const event::CharacterInspection& character)
    : whole{nullptr, character.characterName, character.descriptions, {}},
      isCharacter(true),
      outfit(character.outfit),
      creatureId(character.creatureId) {
  // The answer's slots count from 1 and the map from 0: slot 1 becomes 0, slot 10 becomes 9. Slot
  // 0 is raised to 0 as well, and a later item with the same key replaces the earlier one.
  for (const event::WornItem& worn : character.inventory)
    bySlot[std::max(static_cast<int>(worn.slot) - 1, 0)] = {make<Item>(worn.item), worn.name, worn.descriptions,
                                                            worn.imbuements};
}

std::string Inspection::windowTitle() const {
  if (!isCharacter) return tr("Inspect Object");
  return whole.name.empty() ? tr("Inspect Character") : tr("Inspect Character") + " " + whole.name;
}

bool isShownKind(InspectionType kind) {
  return kind == InspectionType::Cyclopedia || kind == InspectionType::NormalObject || kind == InspectionType::NpcTrade;
}

}  // namespace qn::game_inspect
