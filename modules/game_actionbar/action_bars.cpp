/*
 * Ties the parts of the action bars to the life of the module and of each game. The store is made
 * at init and follows the key presets. The bars are made at the first game and kept for the next,
 * while keys, panel, drag and editor are built on top of them for one game and destroyed at its
 * end. Clicks on slots go to onExecuteAction() and dropped items to the editor.
 */
#include "modules/game_actionbar/action_bars.h"

#include "engine/base/log.h"
#include "engine/graphics/window.h"
#include "engine/protocol/messages/combat.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/tooltips.h"
#include "engine/view/item_view.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_actionbar/slot_drag.h"
#include "modules/game_actionbar/slot_editor.h"
#include "modules/game_actionbar/slot_keys.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

using namespace game_actionbar;

namespace {

// The reference is null before destroy() runs, so whatever that sets off finds the part gone
// already. A part that was not made is passed over, so this may be called in any state.
template <class T>
void end(Ref<T>& part) {
  if (part) std::exchange(part, nullptr)->destroy();
}

}  // namespace

MODULE(game_actionbar, ActionBars, 1080)

ActionBars::ActionBars() = default;
ActionBars::~ActionBars() = default;

void ActionBars::onInit() {
  store_ = make<Store>();
  connect(this, store_->refused, [this] {
    tell(tr("Action Bars"),
         tr("There is no hotkey set to keep this in. Add a key preset in the options and choose it."));
  });
  connect(this, Window::the().focusChanged, [this] { store_->syncWithFile(); });
  keybind().holders.add(
      this, "actionBars", 1,
      {[this](const std::string& combo, ChatMode mode) { return store_->isHotkeyUsed(combo, mode); },
       tr("This hotkey is already in use in Action Bar and will be overwritten."), tr("Action Bars")});
  followPresets();
}

// Without the game interface no part is made, so the members for a game stay null and other code
// has to test them.
void ActionBars::onGameStart() {
  auto* screen = loaded<GameInterface>();
  if (!screen) return;
  Widget& panel = screen->rootPanel();
  // Bars from an earlier game are used again as long as they are in the present root panel.
  // Otherwise they are destroyed and made anew, after the widget class and the styles have been
  // registered.
  if (!bars_ || !bars_->areIn(panel)) {
    end(bars_);
    addWidgetClass(SlotButton::type());
    for (const char* styles : {"qnui/style", "qnui/multiaction"}) LayoutLoader::the().importStyle(styles);
    bars_ = make<Bars>(panel, *store_);
  }
  bars_->startGame(phase());
  follow<event::SpellsChange>([this](const event::SpellsChange& spells) { bars_->onSpellsChange(spells); });
  follow<event::HotkeyItems>([this](const event::HotkeyItems& named) { bars_->onHotkeyItems(named); });
  follow<event::PassiveData>([this](const event::PassiveData& passive) { bars_->onPassiveData(passive); });

  // The order matters: drag and editor take the panel by reference, so it has to exist first.
  // onGameEnd() goes the opposite way, so that no part outlives one that it refers to.
  keys_ = make<SlotKeys>(panel, *bars_, *store_);
  panel_ = make<MultiPanel>(panel, *bars_, *store_);
  drag_ = make<SlotDrag>(panel, *bars_, *store_, *panel_);
  const auto loadDialog = [this](const std::string& path) -> Widget& {
    const CodeOwnerScope own(this);  // whoever asks for it
    return loadHtml(path);
  };
  editor_ = make<SlotEditor>(*this, loadDialog, *bars_, *store_, *panel_);

  // A button with a sub other than 0 stands for one position of a multi-action, and a click on it
  // runs nothing here.
  hearSlots(phase(), &Widget::clicked, [](SlotButton& slot, Point) {
    if (slot.place().sub == 0) onExecuteAction(slot);
  });
  hearSlots(phase(), &Widget::dropped, [this](SlotButton&, Widget& dragged, Point point) {
    const auto* item = dynamic_cast<Item*>(GameInterface::draggedThing(dragged));
    return item && tryAssignActionButtonFromDrop(point, dragged, item->id());
  });
}

void ActionBars::onGameEnd() {
  end(editor_);
  end(drag_);
  end(panel_);
  end(keys_);
  if (bars_) bars_->endGame();
  Tooltips::the().hide();
  Tooltips::the().hideSpecial();
}

void ActionBars::onTerminate() {
  store_->saveData();
  end(bars_);
}

// Sets

void ActionBars::followPresets() {
  KeyPresets& presets = keybind().presets();
  connect(this, presets.added, [this](const std::string& name) { createHotkeySet(name); });
  // When the copied preset has no set of its own, the new one gets an empty set. If the name is
  // taken, the second try fails too and nothing changes.
  connect(this, presets.copied, [this](const std::string& from, const std::string& to) {
    if (!createHotkeySet(to, from)) createHotkeySet(to);
  });
  connect(this, presets.renamed, [this](const std::string& from, const std::string& to) { renameHotkeySet(from, to); });
  connect(this, presets.removed, [this](const std::string& name) { removeHotkeySet(name); });
  connect(this, presets.selected, [this](const std::string& name) {
    if (!saveIf(store_->followPreset(name)))
      info("[ActionBar] The preset '{}' has no hotkey set: the bars stay as they are.", name);
  });
}

// The change has been made in the store by the time this is called. It hands its argument back, so
// that callers can return the outcome of the change itself.
bool ActionBars::saveIf(bool isChanged) {
  if (isChanged) store_->saveData();
  return isChanged;
}

bool ActionBars::selectHotkeySet(const std::string& name) { return saveIf(store_->setCurrentHotkeySetName(name)); }

bool ActionBars::createHotkeySet(const std::string& name, const std::optional<std::string>& sourceName) {
  return saveIf(store_->createHotkeySet(name, sourceName));
}

bool ActionBars::renameHotkeySet(const std::string& oldName, const std::string& newName) {
  return saveIf(store_->renameHotkeySet(oldName, newName));
}

bool ActionBars::removeHotkeySet(const std::string& name) { return saveIf(store_->removeHotkeySet(name)); }

// Slots

void ActionBars::resetAction(int bar) {
  // Before the first game there are no bars, and the call does nothing.
  if (!bars_ || !bars_->bar(bar)) return;
  // Stops at the first slot that the store refuses instead of trying all fifty.
  for (int slot = 1; slot <= kSlots; ++slot)
    if (!store_->assign({{bar, slot}}, {})) return;
}

bool ActionBars::tryAssignActionButtonFromDrop(Point point, Widget& dragged, std::uint16_t itemId) {
  const SlotButton* slot = slotAt(point);
  const ThingType* type = ThingTypes::the().thingType(itemId);
  // Compares the exact class: a class derived from ItemView is not taken for one, and the check
  // below then turns it away unless it is the map.
  const bool isView = &dragged.classOf() == &ItemView::type();
  // editor_ stands for all parts of a game: it is made last and ended first, so drag_ can be used
  // without a test once editor_ is there.
  if (!editor_ || drag_->isUnderWay() || !slot || !type || !type->has(ThingAttribute::Pickupable)) return false;
  if (!isView && !dynamic_cast<game_interface::GameMap*>(&dragged)) return false;
  const Item* item =
      isView ? static_cast<ItemView&>(dragged).item() : dynamic_cast<Item*>(GameInterface::draggedThing(dragged));
  // With the item itself the editor can read more than the id. If the widget holds none, or one of
  // another id, only the id goes on, with tier 0.
  if (item && item->id() == itemId)
    editor_->assignItem(slot->shownPlace(), *item);
  else
    editor_->assignItem(slot->shownPlace(), itemId, 0);
  return true;
}

}  // namespace qn
