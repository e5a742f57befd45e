#pragma once

#include "engine/base/value.h"
#include "modules/game_containers/item_order.h"

namespace qn::game_containers {

// The switches of the containers' menu, by the keys under which they are kept.
constexpr const char *kManualMode = "useManualSortMode", *kContainersFirst = "sortContainersFirst",
                     *kFilledFirst = "sortNestedContainers", *kMoveNested = "moveNestedContainers";

/// What the player has chosen in the containers' menu, as the settings have it. It holds for all windows and
/// characters.
class SortSettings {
 public:
  /// At the first start it stores the defaults.
  void load();

  /// False for anything that is no switch.
  bool isOn(std::string_view key) const;
  /// False when nothing has changed: there is no such switch, or manual mode rules it out.
  bool toggle(std::string_view key);

  /// "none", or the name of an order.
  std::string orderName() const;
  /// It also ends manual mode.
  void setOrderName(const std::string& name);
  /// The order of this name with the chosen grouping; none in manual mode.
  std::optional<ItemOrder> order(std::string_view name) const;
  std::optional<ItemOrder> order() const { return order(orderName()); }
};

}  // namespace qn::game_containers
