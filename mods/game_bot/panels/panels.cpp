// The table Panels: ready-made panels that a set puts into its tabs.

#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/panels/monster_editor.h"
#include "mods/game_bot/panels/panel_parts.h"

namespace qn::game_bot {

// The builder's result goes back to the script, which is how Waypoints hands out its control table
// while the builders of the three families return nothing.
void addPanels(ScriptSet& set) {
  const auto add = [&set](const char* name, auto build) {
    set.define("Panels", name, [&set, build](Widget* parent) { return build(set, set.panel(parent)); });
  };
  for (const auto family : {toolPanels(), healingPanels(), warPanels()})
    for (const PanelBuilder& builder : family) add(builder.name, builder.build);
  add("Attacking", buildAttacking);
  add("Looting", buildLooting);
  add("Waypoints", buildWaypoints);
  // Needs neither the set nor a parent; the edited callback is moved on to the editor.
  set.define("Panels", "MonsterEditor", [](const Value& name, const Value& rule, RuleEdited edited) {
    openMonsterEditor(name.text(), rule.plain().record(), std::move(edited));
  });
}

}  // namespace qn::game_bot
