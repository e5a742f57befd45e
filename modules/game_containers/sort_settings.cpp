#include "modules/game_containers/sort_settings.h"

#include "engine/system/settings.h"

namespace qn::game_containers {
namespace {

constexpr const char *kNode = "containers", *kOrder = "currentSortMode", *kNoOrder = "none";

bool isSwitch(std::string_view key) {
  return key == kManualMode || key == kContainersFirst || key == kFilledFirst || key == kMoveNested;
}

}  // namespace

void SortSettings::load() {
  const bool isNew = !settings().has(kNode);
  values_ = isNew ? Record{{kManualMode, 1}, {kOrder, kNoOrder}} : settings().node(kNode);
  for (const char* grouping : {kContainersFirst, kFilledFirst})
    if (!values_.has(grouping)) values_.set(grouping, 0);
  if (isNew) save();
}

void SortSettings::save() const { settings().set(kNode, values_); }

bool SortSettings::isOn(std::string_view key) const { return isSwitch(key) && values_.get(key) == Value(1); }

bool SortSettings::toggle(std::string_view key) {
  if (!isSwitch(key)) return false;
  const bool on = !isOn(key);
  if (on && (key == kContainersFirst || key == kFilledFirst) && isOn(kManualMode)) return false;
  if (on && key == kManualMode) {
    values_.set(kOrder, kNoOrder);
    values_.set(kContainersFirst, 0);
    values_.set(kFilledFirst, 0);
  }
  values_.set(std::string(key), on ? 1 : 0);
  save();
  return true;
}

std::string SortSettings::orderName() const {
  const Value& name = values_.get(kOrder);
  return name.isText() ? std::string(name.text()) : kNoOrder;
}

void SortSettings::setOrderName(const std::string& name) {
  values_.set(kManualMode, 0);
  values_.set(kOrder, name);
  save();
}

std::optional<ItemOrder> SortSettings::order(std::string_view name) const {
  using enum ItemOrder::Grouping;
  std::optional<ItemOrder> order = isOn(kManualMode) ? std::nullopt : itemOrderNamed(name);
  if (order)
    order->grouping = isOn(kFilledFirst) ? FilledContainersFirst : isOn(kContainersFirst) ? ContainersFirst : None;
  return order;
}

}  // namespace qn::game_containers
