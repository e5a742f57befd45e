// The stats bars as scripts see them.

#include "engine/base/text.h"
#include "engine/script/results.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_statsbars/state_icons.h"
#include "modules/game_statsbars/stats_bars.h"
#include "modules/game_statsbars/strip.h"

namespace qn {

using Text = std::optional<std::string>;

// Built at the first call and shared by all instances. Script handlers whose arguments differ from
// those of the C++ methods go through small lambdas, which drop, default or check arguments before
// they forward the rest.
Class& StatsBars::type() {
  static Class c =
      Class::of<StatsBars>("StatsBars", Controller::type())
          .operation("OnGameStart",
                     [](StatsBars& bars) {
                       // The settings come first because they decide which layout is built; until
                       // they are read, dimension and placement are both "hide".
                       bars.loadSettings();
                       bars.build();
                     })
          .operation("OnGameEnd", &StatsBars::onGameEnd)
          .operation("updateStatsBarOption", &StatsBars::updateStatsBarOption)
          .operation("updateCurrentStats", &StatsBars::choose)
          .operation("loadSettings", &StatsBars::loadSettings)
          .operation("saveSettings", &StatsBars::saveSettings)
          .operation("reloadCurrentTab", &StatsBars::build)
          .operation("hideAll", &StatsBars::hideAll)
          .operation("destroyAllIcons", [](StatsBars& bars) { bars.icons_->clear(); })
          .operation("getCurrentStatsBar",
                     [](StatsBars& bars) { return bars.current() ? bars.currentLayout()->parent() : nullptr; })
          .operation("getCurrentStatsBarWithPosition",
                     [](StatsBars& bars) { return several(bars.currentLayout(), bars.currentLayoutName()); })
          .operation("getCurrentStatsBarWithPositionName", &StatsBars::currentLayoutName)
          .operation("getAllStatsBarWithPosition",
                     [](StatsBars& bars) {
                       // Hands out the layouts of all strips, the hidden ones too. The strips keep
                       // holding them.
                       std::vector<Widget*> layouts;
                       for (const auto& strip : bars.strips_) layouts.push_back(&strip->layout());
                       return layouts;
                     })
          .operation("initProficiencyTopBar", &StatsBars::setUpProficiency)
          .operation("getHeight", &StatsBars::height)
          .operation("reloadCurrentStatsBarQuickInfo", &StatsBars::showVitals)
          .operation("reloadCurrentStatsBarDeepInfo", &StatsBars::showSkills)
          .operation("reloadCurrentStatsBarQuickInfo_state",
                     [](StatsBars& bars, Value, std::uint64_t now) {
                       // The first argument is ignored. Without a local player the icons stay as
                       // they are.
                       if (session().localPlayer()) bars.icons_->setStates(now);
                     })
          .operation("onHarmonyChange", [](StatsBars& bars, Value, int harmony) { bars.showHarmony(harmony); })
          .operation("onSereneChange", [](StatsBars& bars, Value, bool isSerene) { bars.showSerenity(isSerene); })
          .operation("onVocationChange", &StatsBars::showVocation)
          .operation("onHungryChange",
                     [](StatsBars& bars, int seconds, std::optional<int> alert) {
                       // A script may leave out the second argument; 0 then stands in, as in the
                       // C++ declaration.
                       bars.onHungryChange(seconds, alert.value_or(0));
                     })
          .signal(&StatsBars::layoutChanged);
  return c;
}

void StatsBars::publish(bool on) {
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  // The game screen's fields hold these callables, and a script may keep one. The weak reference
  // stops them from keeping this module alive.
  const Weak<StatsBars> self(this);
  const std::pair<const char*, Value> fields[] = {
      {"StatsBar", toValue(this)},
      {"updateStatsBar",
       toCallable([self](Text dimension, Text placement) { self->updateStatsBarOption(dimension, placement); })},
      {"constructStatsBar", toCallable([self](const std::string& dimension, const std::string& placement) {
         // Only the dimension is lowered, so "Large" works here, while the placement must already
         // be written as its key, "top" or "bottom".
         self->updateStatsBarOption(toLower(dimension), placement);
       })},
      {"processIcon",
       toCallable([self](Value id, std::function<void(Widget&)> action, std::optional<bool> createIfMissing) {
         self->processIcon(id, action, createIfMissing.value_or(false));
       })},
  };
  // Publishing and withdrawing share one list, so no name is left behind: with `on` false each
  // field gets an empty value. A new name needs only an entry above.
  for (const auto& [name, value] : fields) screen->setField(Name(name), on ? value : Value());
}

}  // namespace qn
