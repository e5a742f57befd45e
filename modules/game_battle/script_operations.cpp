/*
 * Registers the operations by which scripts reach the main battle list and the settings node
 * kSharedNode. One group passes calls on to the main list instance, the other reads and writes the
 * node, and the setters for the title and the sorting do both: they store first and then call on
 * the main list. getFilter belongs to the first group and asks the main list's stored settings,
 * while setFilter and loadFilters work on the node.
 */
#include "modules/game_battle/script_operations.h"

#include "engine/base/text.h"
#include "modules/game_battle/battle.h"
#include "modules/game_battle/battle_list_manager.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_battle {
namespace {

using Text = const std::string&;

BattleListInstance& mainOf(Battle& battle) { return battle.lists().mainInstance(); }
ListSettings shared() { return ListSettings(kSharedNode); }

// A value that is missing or is not text counts as not set and gives the fallback.
std::string sharedText(const char* key, const char* otherwise) {
  return shared().get(key).isText() ? shared().get(key).text() : otherwise;
}
std::string getSortType(Battle&) { return sharedText("sortType", "name"); }
std::string getSortOrder(Battle&) { return sharedText("sortOrder", "A"); }

// The new type is stored in any case, but the creatures are checked again just when it differs
// from the one before and there are at least two to put in order. Without a type before, the two
// count as different.
void setSortType(Battle& battle, Text type, const std::optional<std::string>& before) {
  shared().set("sortType", type);
  if (type != before && mainOf(battle).list().size() > 1) mainOf(battle).checkCreatures();
}

void setSortOrder(Battle& battle, Text order) {
  shared().set("sortOrder", order);
  mainOf(battle).list().layOut(order != "A");
}

void updateTitle(Battle& battle) { mainOf(battle).showTitle(shared().name()); }

bool canBeSeen(const Creature* creature) {
  const auto* screen = loaded<GameInterface>();
  return screen && creature && creature->canBeSeen() && screen->mapPanel().isInRange(creature->position());
}

// With all set, the creature is not looked at. Otherwise a value that is not true, such as nil,
// gives false before it is converted to a creature.
bool removeCreature(Battle& battle, const Value& creature, bool all) {
  if (!all) return creature.isTrue() && mainOf(battle).list().remove(*fromValue<Ref<Creature>>(creature));
  mainOf(battle).list().clear();
  return true;
}

void addMainList(Class& c) {
  std::move(c)
      .operation("canBeSeen", [](Battle&, Creature* creature) { return canBeSeen(creature); })
      .operation("getDistanceBetween",
                 [](Battle&, Position a, std::optional<Position> b) {
                   // Without a second position the distance is measured to 0, 0, 0.
                   return distanceBetween(a, b.value_or(Position{0, 0, 0}));
                 })
      .operation("doCreatureFitFilters", [](Battle& b, Creature& creature) { return mainOf(b).list().fits(creature); })
      .operation("addCreature", [](Battle& b, Creature& creature) { mainOf(b).list().add(creature); })
      .operation("removeCreature", removeCreature)
      .operation("removeAllCreatures", [](Battle& b) { mainOf(b).list().clear(); })
      .operation("onFilterButtonClick", [](Battle& b, Widget& button) { mainOf(b).onFilterButtonClick(button); })
      .operation("hideFilterPanel", [](Battle& b) { mainOf(b).setFilterPanelShown(false); })
      .operation("showFilterPanel", [](Battle& b) { mainOf(b).setFilterPanelShown(true); })
      .operation("toggleFilterPanel", [](Battle& b) { mainOf(b).toggleFilterPanel(); })
      .operation("getFilter", [](Battle& b, Text flag) { return mainOf(b).stored().getFilter(flag); });
}

void addSharedNode(Class& c) {
  std::move(c)
      .operation("loadFilters", [](Battle&) { return shared().loadFilters(); })
      .operation("saveFilters", [](Battle&) { shared().saveFilters(); })
      .operation("setFilter", [](Battle&, Text flag) { return shared().setFilter(flag); })
      .operation("getBattleListName", [](Battle&) { return shared().name(); })
      .operation("setBattleListName",
                 [](Battle& b, std::optional<std::string> name) {
                   shared().setName(name.value_or(""));
                   updateTitle(b);
                 })
      .operation("updateBattleListTitle", updateTitle)
      .operation("getSortType", getSortType)
      .operation("getSortOrder", getSortOrder)
      .operation("isSortAsc", [](Battle& b) { return getSortOrder(b) == "A"; })
      .operation("isSortDesc", [](Battle& b) { return getSortOrder(b) == "D"; })
      .operation("setSortType", setSortType)
      .operation("setSortOrder", setSortOrder)
      .operation("onChangeSortType",
                 [](Battle& b, const Value&, Text option) {
                   // "Name" becomes "name", and when that is already stored nothing happens. The
                   // old type is read as an argument, before setSortType overwrites it.
                   if (toLower(option) != getSortType(b)) setSortType(b, toLower(option), getSortType(b));
                 })
      .operation("onChangeSortOrder",
                 [](Battle& b, const Value&, Text option) {
                   // The first letter is what is stored: "Descending" becomes "D".
                   if (option.substr(0, 1) != getSortOrder(b)) setSortOrder(b, option.substr(0, 1));
                 })
      .operation("isHidingFilters", [](Battle&) { return shared().isHidingFilters(); })
      .operation("setHidingFilters", [](Battle&, bool on) { shared().setHidingFilters(on); });
}

}  // namespace

void addScriptOperations(Class& battle) {
  addMainList(battle);
  addSharedNode(battle);
}

}  // namespace qn::game_battle
