#pragma once

#include <map>

#include "engine/protocol/messages/imbuing.h"

namespace qn::game_imbuing {

/// The kinds of event::MessageDialog. Those after ImbuingStationNotFound are not the shrine's.
enum class MessageDialog : std::uint8_t {
  ImbuementSuccess,
  ImbuementError,
  ImbuementRollFailed,
  ImbuingStationNotFound,
  ClearingCharmSuccess = 10,
  ClearingCharmError,
  PreyMessage = 20,
  PreyError
};

/// How many of each astral source the player has.
class OwnedSources {
 public:
  OwnedSources() = default;
  /// Of two entries for one item the later one counts.
  explicit OwnedSources(const std::vector<ItemData>& items);

  int countOf(const event::ImbuementSource& source) const;
  bool covers(const event::ImbuementSource& source) const { return countOf(source) >= source.item.count; }
  bool covers(const event::Imbuement& imbuement) const;
  /// "3/25": owned and needed.
  std::string countText(const event::ImbuementSource& source) const;

 private:
  std::map<std::uint16_t, int> counts_;
};

/// 0 basic, 1 intricate, 2 powerful; none when the server tells it neither by type nor by group.
std::optional<int> baseLevelOf(const event::Imbuement& imbuement);
/// None for a slot that is empty, or that the item lacks.
const event::ImbuedSlot* occupiedSlot(const event::ImbuementItem& item, int slot);

}  // namespace qn::game_imbuing
