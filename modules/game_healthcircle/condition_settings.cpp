/*
 * Keeps the player's choice of conditions in memory and in a file. choices_ is what holds now,
 * ordered_ is its order as pointers, and stored_ is what was last loaded or saved. The setters end
 * in commit, which saves first and then tells the listeners.
 */
#include "modules/game_healthcircle/condition_settings.h"

#include <algorithm>

namespace qn::game_healthcircle {

const Condition* conditionById(std::string_view id) {
  for (const Condition& condition : conditions())
    if (id == condition.id) return &condition;
  return nullptr;
}

void ConditionSettings::load() {
  file_.reload();
  // Reset to defaults first, so nothing of the earlier choices survives a reload.
  detail::readLeniently(Value(*file_), choices_ = {});
  takeOrder(choices_.ordered);
  // Copied after takeOrder, so completing the order on loading does not count as a change.
  stored_ = choices_;
  changed();
}

void ConditionSettings::save() {
  const Value before = toValue(std::exchange(stored_, choices_)), now = toValue(choices_);
  // Only keys that differ from the last state are set; the file's other keys stay untouched.
  for (const auto& [key, value] : now.record())
    if (value != before.record().get(key)) file_.change().set(key, value);
  file_.save();
}

void ConditionSettings::commit() {
  save();
  changed();
}

void ConditionSettings::takeOrder(const std::vector<std::string>& ids) {
  ordered_.clear();
  // With a table of a, b, c, the ids c, x, c give c, a, b.
  const auto add = [this](const Condition* condition) {
    if (condition && !condition->isHidden && std::ranges::find(ordered_, condition) == ordered_.end())
      ordered_.push_back(condition);
  };
  for (const std::string& id : ids) add(conditionById(id));
  for (const Condition& condition : conditions()) add(&condition);
  // load passes this very list as ids, so it may be cleared only after ids has been read.
  choices_.ordered.clear();
  for (const Condition* condition : ordered_) choices_.ordered.emplace_back(condition->id);
}

void ConditionSettings::setOrder(const std::vector<std::string>& ids) {
  takeOrder(ids);
  commit();
}

void ConditionSettings::setOn(Display display, bool on) {
  if (on == isOn(display)) return;
  (display == Display::Hud ? choices_.showInHud : choices_.showInBar) = on;
  commit();
}

bool ConditionSettings::isTicked(const Condition& condition, Display display) const {
  const auto& ticks = display == Display::Hud ? choices_.visibleHud : choices_.visibleBar;
  // A stored tick wins over the default, even when it says no.
  if (const auto tick = ticks.find(condition.id); tick != ticks.end()) return tick->second;
  return display == Display::Hud ? condition.isInHud : condition.isInBar;
}

void ConditionSettings::setTicked(const std::string& id, Display display, bool on) {
  (display == Display::Hud ? choices_.visibleHud : choices_.visibleBar)[id] = on;
  commit();
}

std::set<std::string> ConditionSettings::unwantedInBar() const {
  std::set<std::string> ids;
  for (const Condition& condition : conditions())
    if (!(condition.isHidden ? isOn(Display::Bar) : isVisible(condition, Display::Bar))) ids.insert(condition.id);
  return ids;
}

}  // namespace qn::game_healthcircle
