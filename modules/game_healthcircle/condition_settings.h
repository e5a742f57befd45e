#pragma once

#include <map>
#include <set>

#include "engine/base/signal.h"
#include "engine/system/json_file.h"
#include "modules/gamelib/conditions.h"

namespace qn::game_healthcircle {

/// Where a condition's icon can stand: beside the health arc, or in the stats bar.
enum class Display { Hud, Bar };

struct ConditionChoices {
  std::vector<std::string> ordered;
  std::map<std::string, bool> visibleHud, visibleBar;  // without an entry a condition has its default
  bool showInHud = true, showInBar = true;
};
DESCRIBE(ConditionChoices, ordered, visibleHud, visibleBar, showInHud, showInBar)

/// Hidden ones too; none for an unknown id.
const Condition* conditionById(std::string_view id);

/// Which conditions the player wants to see, and which of them first. Every change is saved at once, and only a change
/// writes the file.
class ConditionSettings {
 public:
  ConditionSettings() { load(); }

  void load();
  void save();
  const ConditionChoices& choices() const { return choices_; }

  /// Every condition that is offered, once.
  const std::vector<const Condition*>& ordered() const { return ordered_; }
  /// Ids that are not offered are left out; missing ones follow in the order of their table.
  void setOrder(const std::vector<std::string>& ids);

  bool isOn(Display display) const { return display == Display::Hud ? choices_.showInHud : choices_.showInBar; }
  void setOn(Display display, bool on);
  /// A tick stays while its display is off.
  bool isTicked(const Condition& condition, Display display) const;
  void setTicked(const std::string& id, Display display, bool on);
  bool isVisible(const Condition& condition, Display display) const {
    return isOn(display) && isTicked(condition, display);
  }
  /// Their ids. Those that have no tick only follow the bar's own switch.
  std::set<std::string> unwantedInBar() const;

  Signal<"onChange"> changed;

 private:
  void takeOrder(const std::vector<std::string>& ids);
  void commit();

  JsonFile<Record> file_{"/settings_conditions_hud.json"};  // with keys that only other versions know
  ConditionChoices choices_, stored_;
  std::vector<const Condition*> ordered_;
};

}  // namespace qn::game_healthcircle
