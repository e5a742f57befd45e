// The menus of slots, and what all dialogs have in common. The dialogs are in the files named after them.

#include "modules/game_actionbar/slot_editor.h"

#include "engine/graphics/window.h"
#include "engine/modules/module_loader.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_actionbar {
namespace {

/// A menu whose entries do nothing once their owner has ended.
class Menu {
 public:
  explicit Menu(Object* owner) : owner_(owner), menu_(createGameMenu()) {}
  void add(const std::string& text, std::function<void()> chosen) {
    menu_->addOption(text, [owner = owner_, chosen = std::move(chosen)] {
      if (owner) chosen();
    });
  }
  PopupMenu* operator->() const { return menu_.get(); }

 private:
  Weak<Object> owner_;
  Ref<PopupMenu> menu_;
};

}  // namespace

SlotEditor::SlotEditor(Controller& module, LoadHtml loadHtml, Bars& bars, Store& store, MultiPanel& panel)
    : module_(module), loadHtml_(std::move(loadHtml)), bars_(&bars), store_(&store), panel_(&panel) {
  hearSlots(this, &Widget::mouseReleased, [this](SlotButton& slot, Point point, MouseButton button) {
    // The button must be released over the slot where the signal arose, so moving off it before
    // letting go opens no menu. Places that do not exist get none either.
    if (button != MouseButton::Right || !slot.containsPoint(point) || !slot.place().slot.exists()) return false;
    showMenu(slot, point);
    return true;
  });
}

void SlotEditor::destroy() {
  picker_.cancel();
  Object::destroy();
}

// Menus

void SlotEditor::showMenu(const SlotButton& slot, Point at) {
  // On a multi-action, edited is the sub-action on show and place is the slot itself. If
  // sub-action 2 shows, editing its spell, object or text changes number 2, while "Clear Action"
  // goes to the slot.
  const Place place = slot.place(), edited = slot.shownPlace();
  const SlotId id = place.slot;
  const Action& shown = slot.action();
  const bool isSpecial = shown.type == UseType::SpecialAction;
  Menu menu(this);
  menu.add(shown.spell ? tr("Edit Spell") : tr("Assign Spell"), [this, edited] { assignSpell(edited); });
  // The entries run after this method has returned, so they capture the id by value and not the
  // reference to the shown action.
  if (shown.isItem())
    menu.add(tr("Edit Object"), [this, edited, item = shown.itemId] { assignItem(edited, item, {}); });
  else
    menu.add(tr("Assign Object"), [this, edited] { assignItemEvent(edited); });
  menu.add((shown.isText() && !shown.spell) || isSpecial ? tr("Edit Text") : tr("Assign Text"),
           [this, edited] { assignText(edited); });
  // Passive abilities, special actions, keys and multi-actions belong to a whole slot, so a
  // sub-slot does not offer them.
  if (place.sub == 0) {
    menu.add(shown.passive ? tr("Edit Passive Ability") : tr("Assign Passive Ability"),
             [this, id] { assignPassive(id); });
    menu.add(isSpecial ? tr("Edit Action") : tr("Assign Action"), [this, id, at] { assignSpecialAction(id, at); });
    menu.add(slot.hotkey().empty() ? tr("Assign Hotkey") : tr("Edit Hotkey"), [this, id] { assignHotkey(id); });
    if (panel_->isOpenFor(id))
      menu.add(tr("Close Multi-Action"), [this] { panel_->close(); });
    else
      menu.add(slot.content().isMulti() ? tr("Edit Multi-Action") : tr("Assign Multi-Action"),
               [this, id] { assignMultiAction(id); });
  }
  if (!shown.isEmpty()) {
    menu->addSeparator();
    menu.add(tr("Clear Action"), [this, place] { clear(place); });
  }
  if (place.sub == 0 && shown.isItem() && ModuleLoader::the().find("game_bot")) {
    const std::string number = std::to_string(shown.itemId);
    menu->addSeparator();
    menu.add("ID: " + number, [number] { Window::the().setClipboardText(number); });
  }
  menu->display(at);
}

void SlotEditor::assignSpecialAction(SlotId id, Point at) {
  if (!mayChange(id)) return;
  Menu menu(this);
  // Each entry keeps a reference into this list, which must therefore outlive the menu.
  for (const SpecialAction& action : specialActions())
    menu.add(tr(action.text), [this, id, &action] { assign({id}, Action::ofSpecial(action.id)); });
  if (actionAt({id}).type == UseType::SpecialAction) {
    menu->addSeparator();
    menu.add(tr("Clear Assigned Action"), [this, id] { clear({id}); });
  }
  menu->display(at);
}

// Changes

bool SlotEditor::mayChange(SlotId id) {
  // Only a locked bar is reported to the player; a slot that does not exist is refused silently.
  if (isBarLocked(id.bar)) module_.tell(tr("Alert"), tr("Action bar is locked"));
  return id.exists() && !isBarLocked(id.bar);
}

bool SlotEditor::assign(Place place, const Action& action) {
  // Nothing happens to the panel unless the store took the action.
  if (!mayChange(place.slot) || !store_->assign(place, action)) return false;
  // Filling a sub-slot opens the panel with the new content. In the other cases an open panel is
  // closed, for instance when the slot itself got an action or is no longer a multi-action.
  if (place.sub > 0 && store_->content(place.slot).isMulti())
    panel_->open(place.slot);
  else if (panel_->isOpenFor(place.slot))
    panel_->close();
  return true;
}

// An empty action takes the same path as any other, with the same lock check and care for the
// panel.
void SlotEditor::clear(Place place) { assign(place, {}); }

void SlotEditor::assignMultiAction(SlotId id, bool skipConversion) {
  if (!mayChange(id)) return;
  // Conversion comes before the panel opens, so that the panel already finds the former action
  // among the sub-actions.
  if (!skipConversion) store_->convertToMulti(id);
  panel_->open(id);
}

Action SlotEditor::actionAt(Place place) const {
  // The slot must exist; callers check that first with mayChange().
  const SlotButton& slot = needed(bars_->slot(place.slot));
  return place.sub > 0 ? slot.content().at(place.sub) : slot.action();
}

// Dialogs

std::string SlotEditor::titleOf(const char* pattern, Place place) {
  // For sub-slot 2, " (Slot 2)" is added in the player's language.
  return tr(pattern, place.slot.text()) + (place.sub > 0 ? " (" + tr("Slot %d", place.sub) + ")" : "");
}

Widget& SlotEditor::openDialog(const std::string& name, const std::string& title) {
  // The template's root must be a WindowWidget, or this cast throws, and it must contain a
  // buttonClose.
  auto& dialog = dynamic_cast<WindowWidget&>(loadHtml_("html/" + name + ".html"));
  dialog.setText(title);
  dialog.focus();
  const auto close = [&dialog] { dialog.destroy(); };
  connect(&dialog, dialog.escapePressed, close);
  connect(&dialog, dialog.find("buttonClose").clicked, close);
  return dialog;
}

// The choice is read anew at each click, so Apply can be used several times with different input.
// The dialog needs buttonOk and buttonApply; a search field is optional.
void SlotEditor::connectButtons(Widget& dialog, Place place, std::function<Action()> chosen) {
  const auto apply = [this, place, chosen] {
    // An empty choice leaves the slot as it was, so these buttons never clear one.
    if (const Action action = chosen(); !action.isEmpty()) assign(place, action);
  };
  Widget& ok = dialog.find("buttonOk");
  connect(&dialog, dialog.find("buttonApply").clicked, apply);
  connect(&dialog, ok.clicked, [apply, &dialog] {
    apply();
    dialog.destroy();
  });
  // Enter acts through the Ok button, so a dialog that disables Ok while its input is incomplete
  // blocks Enter as well.
  const auto accept = [&ok] {
    if (ok.isEnabled()) ok.click();
  };
  connect(&dialog, dynamic_cast<WindowWidget&>(dialog).enterPressed, accept);
  if (auto* search = dynamic_cast<SearchField*>(dialog.descendantById("searchText")))
    connect(&dialog, search->searched, accept);
}

}  // namespace qn::game_actionbar
