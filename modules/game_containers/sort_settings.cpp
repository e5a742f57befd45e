/*
 * Reads and writes the sorting choices straight in the settings, with no copy of its own. Its
 * methods keep one rule: manual mode excludes an order and grouping, so turning it on clears them
 * and choosing an order turns it off.
 */
#include "modules/game_containers/sort_settings.h"

#include "engine/system/settings.h"

namespace qn::game_containers {
namespace {

constexpr const char *kNode = "containers", *kOrder = "currentSortMode", *kNoOrder = "none";

const Value& stored(std::string_view key) { return settings().node(kNode).get(key); }
bool isSwitch(std::string_view key) {
  return key == kManualMode || key == kContainersFirst || key == kFilledFirst || key == kMoveNested;
}

}  // namespace

void SortSettings::load() {
  settings().setDefault(kNode, Record{{kManualMode, 1}, {kOrder, kNoOrder}, {kContainersFirst, 0}, {kFilledFirst, 0}});
}

bool SortSettings::isOn(std::string_view key) const { return isSwitch(key) && stored(key) == Value(1); }

bool SortSettings::toggle(std::string_view key) {
  if (!isSwitch(key)) return false;
  const bool on = !isOn(key);
  // Only turning a grouping on is refused in manual mode.
  if (on && (key == kContainersFirst || key == kFilledFirst) && isOn(kManualMode)) return false;
  Record changes;
  // These go into the same merge as the switch. Leaving manual mode later does not bring them
  // back.
  if (on && key == kManualMode) changes = {{kOrder, kNoOrder}, {kContainersFirst, 0}, {kFilledFirst, 0}};
  changes.set(std::string(key), on ? 1 : 0);
  settings().merge(kNode, changes);
  return true;
}

std::string SortSettings::orderName() const {
  const Value& name = stored(kOrder);
  // A stored value of another type counts as no order.
  return name.isText() ? std::string(name.text()) : kNoOrder;
}

void SortSettings::setOrderName(const std::string& name) {
  settings().merge(kNode, {{kManualMode, 0}, {kOrder, name}});
}

std::optional<ItemOrder> SortSettings::order(std::string_view name) const {
  using enum ItemOrder::Grouping;
  std::optional<ItemOrder> order = isOn(kManualMode) ? std::nullopt : itemOrderNamed(name);
  // If both groupings are on, the one for filled containers wins.
  if (order)
    order->grouping = isOn(kFilledFirst) ? FilledContainersFirst : isOn(kContainersFirst) ? ContainersFirst : None;
  return order;
}

}  // namespace qn::game_containers
