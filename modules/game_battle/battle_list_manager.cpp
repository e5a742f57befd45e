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
  const double number = toNumber(text).value_or(0);
  return number >= 1 && number <= 1'000'000 ? static_cast<int>(number) : 0;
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
  connect(this, instance.dismissed, [this, id] { destroyInstance(id); });
  return instance;
}

BattleListInstance& BattleListManager::createNewInstance() {
  const int id = nextId_++;
  ListSettings::ofList(id).clear();
  SavedWindows::the().forget(windowId(id));
  BattleListInstance& instance = build(id);
  instance.window().open();
  instance.checkCreatures();
  saveInstancesState();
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
  instances_.extract(id).mapped()->destroy();
  ListSettings::ofList(id).clear();
  SavedWindows::the().forget(windowId(id));
  saveInstancesState();
  shownChanged();
}

// From game to game

void BattleListManager::startGame() {
  for (const auto& [id, instance] : instances_) {
    if (!instance->isMain()) show(*instance);
    instance->updateTitle();
    instance->loadLockState();
  }
  if (!std::exchange(isRestored_, true)) restoreInstancesState();
  saveInstancesState();
}

void BattleListManager::endGame() {
  saveInstancesState();
  for (const auto& [id, instance] : instances_) {
    instance->list().clear();
    instance->window().close(true);
    instance->window().setParent(nullptr, true);
  }
}

void BattleListManager::saveInstancesState() {
  Record ids;
  for (const auto& [id, instance] : instances_) {
    instance->save();
    if (!instance->isMain()) ids.set(std::to_string(id), Record{{"id", id}});
  }
  if (isRestored_) settings().set(kNode, std::move(ids));
}

/// The lists are numbered from 1 again. Since none gets a higher id than it had, none takes another's settings.
void BattleListManager::restoreInstancesState() {
  std::set<int> saved;
  for (const auto& [key, entry] : settings().node(kNode))
    if (idOf(key) > 0) saved.insert(idOf(key));
  for (const std::string& key : settings().keys()) {
    const int id = key.starts_with(ListSettings::kPrefix) ? idOf(key.substr(ListSettings::kPrefix.size())) : 0;
    if (id > 0 && !saved.contains(id)) settings().remove(key);
  }

  for (const int savedId : saved) {
    const int id = nextId_++;
    const ListSettings before = ListSettings::ofList(savedId), now = ListSettings::ofList(id);
    Record node = settings().node(before.key());
    before.clear();
    settings().set(now.key(), std::move(node));
    SavedWindows::the().rename(windowId(savedId), windowId(id));
    show(build(id));
  }
}

/// As the character left it; another one's stays away.
void BattleListManager::show(BattleListInstance& instance) {
  if (instance.window().isNew()) return;
  instance.window().setupOnStart();
  instance.checkCreatures();
}

}  // namespace qn::game_battle
