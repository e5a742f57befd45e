/*
 * Creates, shows and ends the battle lists, and keeps them in line with the ids saved in the
 * settings. The main list gets its window from outside, while further ones load their own layout
 * in build; adopt connects both kinds. startGame first matches the lists to the settings and then
 * places the further windows, and endGame takes the windows off the screen without ending the
 * lists. All lists share one set of buttons, made before the first list and destroyed after the
 * last.
 */
#include "modules/game_battle/battle_list_manager.h"

#include <set>

#include "engine/base/text.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/saved_windows.h"

namespace qn::game_battle {
namespace {

constexpr const char* kNode = "BattleListInstances";

std::string windowId(int id) { return "battleWindow_" + std::to_string(id); }

/// 0 for a text that is not the id of a further list.
int idOf(std::string_view text) {
  // A text that is no number, or a number outside the range, gives 0. That is also the main list's
  // id, so the main list never counts as a saved one.
  const double number = toNumber(text).value_or(0);
  return number >= 1 && number <= 1'000'000 ? static_cast<int>(number) : 0;
}

std::set<int> savedLists() {
  std::set<int> ids;
  for (const auto& [key, entry] : settings().node(kNode))
    if (idOf(key) > 0) ids.insert(idOf(key));
  return ids;
}

}  // namespace

void BattleListManager::setUp(MiniWindow& mainWindow) {
  buttons_ = make<BattleButtons>();
  adopt(BattleListInstance::kMain, mainWindow);
}

void BattleListManager::destroy() {
  if (isDestroyed()) return;
  Object::destroy();
  for (const auto& [id, instance] : std::exchange(instances_, {})) instance->destroy();
  buttons_->destroy();
}

// Lists come and go

BattleListInstance& BattleListManager::adopt(int id, MiniWindow& window) {
  BattleListInstance& instance = *(instances_[id] = make<BattleListInstance>(id, window, *buttons_));
  instance.setUp();
  connect(this, instance.newListWanted, [this] { openAnother(); });
  connect(this, window.visibilityChanged, [this] { shownChanged(); });
  return instance;
}

BattleListInstance& BattleListManager::build(int id) {
  const auto window = loadLayout<MiniWindow>("/game_battle/battle", nullptr);
  window->setId(windowId(id));
  window->hide();
  window->setup();
  BattleListInstance& instance = adopt(id, *window);
  // Only further lists end when the player closes them; the main one gets no such handler.
  connect(this, instance.dismissed, [this, id] { destroyInstance(id); });
  return instance;
}

BattleListInstance& BattleListManager::createNewInstance() {
  // Ids that other clients have saved count as taken: with 1 and 3 saved and only the main list
  // live, the new one gets 2. Settings and window data left under that id are cleared before
  // build, or the new list would start with them.
  settings().mergeFromDisk();
  const std::set<int> saved = savedLists();
  int id = 1;
  while (saved.contains(id) || instances_.contains(id)) ++id;
  settings().merge(kNode, {{std::to_string(id), Record{{"id", id}}}});
  ListSettings::ofList(id).clear();
  SavedWindows::the().forget(windowId(id));
  BattleListInstance& instance = build(id);
  instance.window().open();
  instance.checkCreatures();
  return instance;
}

/// A list that has made room for others has no button of its own: it comes back before a new one is made.
void BattleListManager::openAnother() {
  for (const auto& [id, instance] : instances_)
    if (const Ref<MiniWindow> window = &instance->window();
        !instance->isMain() && !window->isShown() && !window->isNew())
      return window->open();
  createNewInstance();
}

void BattleListManager::destroyInstance(int id) {
  if (id == BattleListInstance::kMain || !instances_.contains(id)) return;
  // Taken out of the map before it is destroyed, so that after shownChanged Battle judges by the
  // lists that remain.
  instances_.extract(id).mapped()->destroy();
  ListSettings::ofList(id).clear();
  SavedWindows::the().forget(windowId(id));
  Record saved = settings().node(kNode);
  saved.remove(std::to_string(id));
  settings().set(kNode, std::move(saved));
  shownChanged();
}

// From game to game

void BattleListManager::startGame() {
  followSavedLists();
  for (const auto& [id, instance] : instances_) {
    if (!instance->isMain()) show(*instance);
    instance->updateTitle();
    instance->loadLockState();
    instance->loadHideButtonStates();
  }
}

void BattleListManager::endGame() {
  for (const auto& [id, instance] : instances_) {
    instance->list().clear();
    instance->window().close(true);
    // Without a parent a further list is no longer in the game, so it follows no creatures until
    // its window has a place again.
    instance->window().setParent(nullptr, true);
  }
}

void BattleListManager::followSavedLists() {
  const std::set<int> saved = savedLists();
  // The loop runs over a copy, since extract takes entries out of the live map. With 0, 1 and 2
  // live and 2 and 4 saved, 1 ends and 4 is built.
  for (const auto& [id, instance] : Instances(instances_))
    if (id != BattleListInstance::kMain && !saved.contains(id)) instances_.extract(id).mapped()->destroy();
  for (int id : saved)
    if (!instances_.contains(id)) build(id);
}

/// As the character left it; another one's stays away.
void BattleListManager::show(BattleListInstance& instance) {
  if (instance.window().isNew()) return;
  instance.window().setupOnStart();
  instance.checkCreatures();
}

}  // namespace qn::game_battle
