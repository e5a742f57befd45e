/*
 * Keeps a character's loot lists in step between file, server, window and listeners. onGameStart()
 * opens the file and sends the active list, and onGameEnd() saves and resets all of it. Edits of
 * the lists' items go through change(), which alters the file's lists, sends them, refreshes the
 * window and emits listsChanged; setActiveList() does the same for the choice of list. The
 * container report is held here for the window's code, which reads and updates it.
 */
#include "modules/game_quickloot/quick_loot.h"

#include "engine/base/log.h"
#include "engine/base/translation_marker.h"
#include "engine/script/script_host.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/popup_menu.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/gamelib/character_file.h"
#include "rules/quick_loot.h"

namespace qn {

using namespace game_quickloot;

namespace {

using Ids = std::vector<std::uint16_t>;

// No number stays no list, which later means the active one. Other numbers are refused here,
// before ids() or change() turn them into an index.
std::optional<QuickLoot::List> listNumbered(std::optional<int> number) {
  if (!number) return {};
  if (*number != 1 && *number != 2) throw std::invalid_argument("a loot list's number is 1 or 2");
  return static_cast<QuickLoot::List>(*number);
}

}  // namespace

MODULE(game_quickloot, QuickLoot, 1060)

Class& QuickLoot::type() {
  using Self = QuickLoot;
  using Number = std::optional<int>;
  static Class c =
      Class::of<Self>("QuickLootModule", Controller::type())
          .property("QuickLoot", [](Self& self) { return &self; })
          .property("quickLootController", [](Self& self) { return &self; })
          .property("data", [](Self& self) { return self.file_.lists(); })
          .property("lootContainers",
                    [](Self& self) {
                      std::vector<std::vector<int>> triples;
                      // Scripts get the obtainer's id before the loot id in each triple.
                      for (const auto& each : self.report_.containers)
                        triples.push_back({each.category, each.obtainerId, each.lootId});
                      return triples;
                    })
          .operation("lootExists",
                     [](Self& self, std::uint16_t id, Number list) { return self.lootExists(id, listNumbered(list)); })
          .operation("addLootList",
                     [](Self& self, std::uint16_t id, Number list) { self.addLootList(id, listNumbered(list)); })
          .operation("removeLootList",
                     [](Self& self, std::uint16_t id, Number list) { self.removeLootList(id, listNumbered(list)); })
          .signal(&Self::listsChanged)
          .operation("save", [](Self& self) { return self.file_.save(); })
          .operation("loadFilterItems", &Self::loadFilterItems)
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("toggle", &Self::toggle)
          // For the window's controls
          .operation("filter",
                     [](Self& self, Widget& box) { self.setActiveList(box.id() == "accepted" ? Accepted : Skipped); })
          .operation("pickListItem", &Self::pickListItem)
          .operation("clearFilterItems", [](Self& self) { self.change({}, [](Ids& ids) { ids.clear(); }); })
          .operation("clearShownItems", &Self::clearShownItems)
          .operation("clearFilterItem",
                     [](Self& self, Widget& control) {
                       // A control that belongs to no row of the list gives null, and nothing is
                       // removed.
                       if (const auto* id = self.ui().find<ListView>("ignoreList").itemOf<std::uint16_t>(control))
                         self.removeLootList(*id);
                     })
          .operation("search", &Self::loadFilterItems)
          .operation("clearSearch", [](Self& self) { self.ui().find("search").setText({}); })
          .operation("chooseItem", &Self::chooseItem)
          .operation("openContainer", &Self::openContainer)
          .operation("clearItem", &Self::clearItem)
          .operation("fallback", [](Self& self, const Value& /*box*/, bool isChecked) { self.fallback(isChecked); });
  return c;
}

void QuickLoot::onInit() {
  ScriptHost::the().setGlobal("QuickLoot", this);
  keybind().add(this, {N_("Loot"), N_("Quick Loot Nearby Corpses"), "Alt+Q"}, [] {
    session().send(request::QuickLoot{kLootAround, {}});
  });
}

void QuickLoot::onTerminate() {
  // The module may be unloaded during a game, so it has to save and close just as at a logout.
  onGameEnd();
  ScriptHost::the().setGlobal("QuickLoot", Record());
}

void QuickLoot::onGameStart() {
  const bool isOffered = session().hasFeature(Feature::GameThingQuickLoot);
  // The second path is the older file, named after the character. Lists read from it are saved
  // under the first path.
  if (isOffered) file_.open(characterFile("containers.json"), lootFileOf(needed(session().localPlayer()).name()));
  // Needs the file to be open, as both the choice of list and its ids come from there.
  send(activeList());
  follow<event::QuickLootContainers>([this](const event::QuickLootContainers& report) { start(report); });

  auto* screen = loaded<GameInterface>();
  // Without the game interface there are no menus to extend. The list and the report's handler
  // above do not depend on it.
  if (!screen) return;
  screen->thingMenu().supply(phase(), MenuEntry::LootContainers, {.chosen = [this](const MenuThings&) { toggle(); }});
  screen->thingMenu().supply(phase(), MenuEntry::LootList,
                             {.chosen =
                                  [this](const MenuThings& things) {
                                    const std::uint16_t id = things.look->id();
                                    // Flips the item's state under the active list, which may mean
                                    // adding or removing its id.
                                    setLooted(id, !isLooted(id));
                                  },
                              .holds = [this](const MenuThings& things) { return isLooted(things.look->id()); }});
}

void QuickLoot::onGameEnd() {
  picker_.cancel();
  destroyUi();
  // Saves before the path is dropped by opening nothing, and the message still needs that path.
  if (!file_.save()) error("Could not save QuickLoot settings during logout: {}", file_.path());
  file_.open({});
  // Otherwise the next character would start with this one's containers.
  report_ = {};
}

void QuickLoot::start(const event::QuickLootContainers& report) {
  // Replaces the whole report, including what the player chose locally since the last one.
  report_ = report;
  send(activeList());
  // Without a window nothing is lost: buildWindow() draws the report later.
  if (hasUi()) showContainers();
}

// The lists

QuickLoot::List QuickLoot::activeList() const { return static_cast<List>(file_.lists().filter); }

void QuickLoot::setActiveList(List list) {
  // The choice is stored first, because loadFilterItems() and the listeners ask activeList().
  file_.change().filter = list;
  send(list);
  loadFilterItems();
  listsChanged();
}

const Ids& QuickLoot::ids(std::optional<List> list) const {
  // Lists 1 and 2 lie at positions 0 and 1. The reference points into the file's own data, so take
  // a copy if it has to outlast an edit.
  return file_.lists().loots.at(list.value_or(activeList()) - 1);
}

bool QuickLoot::lootExists(std::uint16_t itemId, std::optional<List> list) const {
  return std::ranges::count(ids(list), itemId) > 0;
}

void QuickLoot::addLootList(std::uint16_t itemId, std::optional<List> list) {
  // The check keeps ids unique and saves a message to the server when nothing would change.
  if (!lootExists(itemId, list)) change(list, [itemId](Ids& ids) { ids.push_back(itemId); });
}

void QuickLoot::removeLootList(std::uint16_t itemId, std::optional<List> list) {
  if (lootExists(itemId, list)) change(list, [itemId](Ids& ids) { std::erase(ids, itemId); });
}

// Being listed means looted in the accepted list and skipped in the other. With 7 in the active
// skipped list this compares true with false, so 7 is not looted.
bool QuickLoot::isLooted(std::uint16_t itemId) const { return lootExists(itemId) == (activeList() == Accepted); }

void QuickLoot::setLooted(std::uint16_t itemId, bool isLooted) {
  // The reverse of isLooted(). To loot an item while the skipped list is active, true == false
  // picks the removal; with the accepted list active the id is added.
  isLooted == (activeList() == Accepted) ? addLootList(itemId) : removeLootList(itemId);
}

void QuickLoot::addMenuEntry(PopupMenu& menu, std::uint16_t itemId) const {
  const bool wasLooted = isLooted(itemId);
  // The state is fixed when the menu is built, so the click does what the label said. The module
  // is looked up again at the click, as it may be unloaded by then.
  menu.addOption(tr(wasLooted ? "Skip when Quick Looting" : "Loot when Quick Looting"), [itemId, wasLooted] {
    if (auto* loot = loaded<QuickLoot>()) loot->setLooted(itemId, !wasLooted);
  });
}

void QuickLoot::change(std::optional<List> list, const std::function<void(Ids&)>& edit) {
  const List changed = list.value_or(activeList());
  // The edit comes before send(), which reads the ids from the file again.
  edit(file_.change().loots.at(changed - 1));
  // If list 1 is active and 2 was edited, 2 goes out first and then 1 again.
  send(changed);
  // The server obeys the list that came last.
  if (changed != activeList()) send(activeList());
  loadFilterItems();
  listsChanged();
}

void QuickLoot::send(List list) const {
  // Sends the complete list, not the difference, so the cost of an edit grows with the list's
  // length.
  session().send(request::SendQuickLootList{list == Accepted ? kAcceptList : kSkipList, ids(list)});
}

}  // namespace qn
