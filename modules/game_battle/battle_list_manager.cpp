#include "modules/game_battle/battle_list_manager.h"

#include "engine/base/text.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/saved_windows.h"

namespace qn::game_battle {
namespace {

constexpr const char* kNode = "BattleListInstances";
constexpr int kSaveAfterMs = 10;  // a drag moves a window many times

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
  connect(this, window->geometryChanged, [this] { saveSoon(); });
  connect(this, window->visibilityChanged, [this] { saveSoon(); });
  connect(this, instance.changed, [this] { saveSoon(); });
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
  return instance;
}

/// A list that has made room for others has no button of its own: it comes back before a new one is made.
void BattleListManager::openAnother() {
  for (const auto& [id, instance] : instances_)
    if (!instance->isMain() && !instance->window().isShown()) return instance->window().open();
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
    if (!instance->isMain()) instance->window().setupOnStart();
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
    instance->window().setParent(nullptr, true);
  }
}

void BattleListManager::saveSoon() {
  if (saving_) saving_->cancel();
  saving_ = scheduleEvent(
      this, [this] { saveInstancesState(); }, kSaveAfterMs);
}

void BattleListManager::saveInstancesState() {
  Record entries;
  for (const auto& [id, instance] : instances_) {
    instance->save();
    if (instance->isMain()) continue;
    const MiniWindow& window = instance->window();
    entries.set(std::to_string(id), Record{{"id", id},
                                           {"name", instance->stored().name()},
                                           {"isOpen", window.isWanted()},
                                           {"isMinimized", window.isWanted() && window.isMinimized()},
                                           {"windowPos", window.position().text()},
                                           {"windowSize", Size{window.width(), window.unfoldedHeight()}.text()},
                                           {"isHidingFilters", instance->stored().isHidingFilters()},
                                           {"isLocked", instance->isLocked()}});
  }
  if (isRestored_) settings().set(kNode, std::move(entries));
}

/// The lists are numbered from 1 again. Since none gets a higher id than it had, none takes another's settings.
void BattleListManager::restoreInstancesState() {
  std::map<int, Record> entries;
  for (const auto& [key, entry] : settings().node(kNode))
    if (idOf(key) > 0) entries[idOf(key)] = entry.record();
  for (const std::string& key : settings().keys()) {
    const int id = key.starts_with(ListSettings::kPrefix) ? idOf(key.substr(ListSettings::kPrefix.size())) : 0;
    if (id > 0 && !entries.contains(id)) settings().remove(key);
  }

  for (const auto& [savedId, entry] : entries) {
    const int id = nextId_++;
    const ListSettings before = ListSettings::ofList(savedId), now = ListSettings::ofList(id);
    // The list's own node is written at each change, and so is never older than the entry.
    Record node{{"hidingFilters", entry.get("isHidingFilters")}, {"isLocked", entry.get("isLocked")}};
    // One without a name of its own keeps following the language.
    if (entry.get("name") != Value(ListSettings::usualName())) node.set("customName", entry.get("name"));
    for (const auto& [key, value] : settings().node(before.key())) node.set(key, value);
    before.clear();
    settings().set(now.key(), std::move(node));
    SavedWindows::the().rename(windowId(savedId), windowId(id));
    restore(build(id), entry);
  }
}

/// The character's saved window state takes precedence over the entry.
void BattleListManager::restore(BattleListInstance& instance, const Record& entry) {
  MiniWindow& window = instance.window();
  const bool isNewToCharacter = window.saved("parentId").isNone();
  const int height = std::clamp(Size::parse(entry.get("windowSize").text()).height, 0, window.maximumHeight());
  if (height >= window.minimumHeight()) window.setSize({window.width(), height});
  window.setPosition(Point::parse(entry.get("windowPos").text()));
  window.setupOnStart();
  if (isNewToCharacter) {
    if (Config::asFlag(entry.get("isMinimized"))) window.minimize();
    Config::asFlag(entry.get("isOpen")) ? window.open() : window.save({{"closed", true}});
  }
  instance.checkCreatures();
}

}  // namespace qn::game_battle
