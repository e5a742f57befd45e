// The action bars as scripts know them. A slot is its widget, whose id is its bar and number: "1.10".

#include "modules/client_options/options.h"
#include "modules/game_actionbar/action_bars.h"
#include "modules/game_actionbar/slot_editor.h"
#include "modules/game_actionbar/slot_keys.h"
#include "modules/game_hotkeys/key_actions.h"
#include "modules/game_interface/item_uses.h"

namespace qn {

using namespace game_actionbar;

namespace {

using Text = std::optional<std::string>;
using Number = std::optional<int>;

// The slot comes from the button, but the position from the caller, even if the button stands for
// a position itself. None means 0, the slot's own action; -1 becomes 0 too, and a number too high
// becomes the last position.
Place placeOf(const SlotButton& slot, Number sub) {
  return {slot.place().slot, std::clamp(sub.value_or(0), 0, kSubSlots)};
}

// Goes by the options, not by the widgets. With bars 4 and 6 switched on, shownAmong(4, 3) is 2.
int shownAmong(int firstBar, int count) {
  int shown = 0;
  for (int bar = firstBar; bar < firstBar + count; ++bar) shown += isBarShown(bar);
  return shown;
}

// Without bars the loop ends at once and the list is empty. The pointers are borrowed: they hold
// only as long as the bars do.
std::vector<Widget*> widgetsOf(const Bars* bars, bool onlyShown) {
  std::vector<Widget*> widgets;
  for (int bar = 1; bars && bar <= kBars; ++bar)
    if (!onlyShown || isBarShown(bar)) widgets.push_back(&bars->bar(bar)->widget());
  return widgets;
}

// Counts up from 1 until a number has no name, so the values of UseType must follow each other
// without a gap; those after a gap would be missing for scripts. The 0 of the empty action is not
// listed.
Record useTypes() {
  Record numbers;
  for (int number = 1; !useTypeName(UseType(number)).empty(); ++number)
    numbers.set(useTypeName(UseType(number)), number);
  return numbers;
}

// Uses the same numbers as useTypes(), but leaves out a type that has no tip, so its keys can have
// gaps.
std::map<int, std::string> useTypesTip() {
  std::map<int, std::string> tips;
  for (int number = 1; !useTypeName(UseType(number)).empty(); ++number)
    if (const char* tip = useTypeTip(UseType(number))) tips[number] = tip;
  return tips;
}

// A missing number is looked up as 0. The result is none, not an empty text, for a number without
// a name.
Text getActionName(Number number) {
  const std::string_view name = useTypeName(UseType(number.value_or(0)));
  return name.empty() ? Text() : Text(name);
}

// The text is translated at each call and so follows the language of that moment. An unknown id
// gives an empty value.
Value getActionBarSpecialAction(const Text& id) {
  const SpecialAction* special = specialActionNamed(id.value_or(""));
  return special ? Value(Record{{"id", special->id}, {"text", tr(special->text)}}) : Value();
}

List specialActionRows() {
  List rows;
  for (const SpecialAction& special : specialActions()) rows.push_back(getActionBarSpecialAction(special.id));
  return rows;
}

// The key is the id that Action::ofPassive() takes. The names are handed out as the table has
// them, while those of special actions are translated.
std::map<int, Record> passiveAbilityRows() {
  std::map<int, Record> rows;
  for (const auto& [id, name, icon] : passiveAbilities()) rows[id] = {{"name", name}, {"icon", icon}};
  return rows;
}

}  // namespace

// Some operations take a part that does not exist yet as a normal case and give nothing, zero or
// false. Others go through bars() or editor(), which throw, so a script can call the dialogs only
// during a game. Parameters that are optional or pointers stand for what scripts may leave out.
Class& ActionBars::type() {
  // bars_ is null until the first game, and a call before that is ignored.
  static const auto fit = [](ActionBars& self) {
    if (self.bars_) self.bars_->updateVisibleWidgets();
  };
  static const auto redraw = [](ActionBars& self) {
    if (self.bars_) self.bars_->forAll(&SlotButton::redraw);
  };
  // Serves both the plain and the multi-action name of the operation; the position alone makes the
  // difference, and without one the slot's own action is meant.
  static const auto spell = [](ActionBars& self, SlotButton& slot, Number sub) {
    self.editor().assignSpell(placeOf(slot, sub));
  };
  static const auto text = [](ActionBars& self, SlotButton& slot, Number sub) {
    self.editor().assignText(placeOf(slot, sub));
  };
  // Built at the first call and then shared by every instance. The lambdas therefore capture
  // nothing of a module and work only on the self they are given, which may be a newly loaded one.
  static Class c =
      Class::of<ActionBars>("ActionBars", Controller::type())
          .property("ActionBarController", [](ActionBars& self) { return &self; })
          .property("ApiJson", [](ActionBars& self) { return self.store_; })
          .property("UseTypes", [](ActionBars&) { return useTypes(); })
          .property("UseTypesTip", [](ActionBars&) { return useTypesTip(); })
          .property("blockedKeys",
                    [](ActionBars&) { return std::vector<std::string>(blockedKeys().begin(), blockedKeys().end()); })
          .property("HotkeyShortcuts", [](ActionBars&) { return hotkeyShortcuts(); })
          .property("ActionBarSpecialActions", [](ActionBars&) { return specialActionRows(); })
          .property("PassiveAbilities", [](ActionBars&) { return passiveAbilityRows(); })
          .operation("getActionName", [](ActionBars&, Number number) { return getActionName(number); })
          .operation("getActionBarSpecialAction", [](ActionBars&, Text id) { return getActionBarSpecialAction(id); })
          .operation("translateVocation",
                     [](ActionBars&, std::uint8_t vocation) {
                       return static_cast<int>(translateVocation(Vocation(vocation)));
                     })
          // Sets
          .operation("selectHotkeySet",
                     [](ActionBars& self, Text name) { return self.selectHotkeySet(name.value_or("")); })
          .operation("createHotkeySet", [](ActionBars& self, Text name,
                                           Text source) { return self.createHotkeySet(name.value_or(""), source); })
          .operation("renameHotkeySet",
                     [](ActionBars& self, Text from, Text to) {
                       // A missing name becomes an empty one, which the store turns down, so the
                       // script gets false and nothing is saved.
                       return self.renameHotkeySet(from.value_or(""), to.value_or(""));
                     })
          .operation("removeHotkeySet",
                     [](ActionBars& self, Text name) { return self.removeHotkeySet(name.value_or("")); })
          // Bars
          .property("actionBars", [](ActionBars& self) { return widgetsOf(self.bars_.get(), false); })
          .property("activeActionBars",
                    [](ActionBars& self) { return widgetsOf(self.editor_ ? self.bars_.get() : nullptr, true); })
          .operation("moveActionButtons",
                     [](ActionBars& self, Widget& arrow) {
                       // The script passes only the arrow: the bar is found by the widget that
                       // contains it, and the arrow's id is the direction. An id that scroll()
                       // does not know moves nothing and just refreshes the bar.
                       for (int bar = 1; self.bars_ && bar <= kBars; ++bar)
                         if (arrow.isInside(&self.bars_->bar(bar)->widget())) self.bars_->bar(bar)->scroll(arrow.id());
                     })
          .operation("hasAnyActiveActionBar", [](ActionBars& self) { return self.editor_ && shownAmong(1, kBars) > 0; })
          .operation("getActiveBottomBars",
                     [](ActionBars& self) { return self.bars_ ? shownAmong(1, kBarsOfSide) : 0; })
          .operation("getActiveLeftBars", [](ActionBars& self) { return self.bars_ ? shownAmong(4, kBarsOfSide) : 0; })
          .operation("getActiveRightBars", [](ActionBars& self) { return self.bars_ ? shownAmong(7, kBarsOfSide) : 0; })
          .operation("configureActionBar",
                     [](ActionBars& self, const std::string& key, bool shown) {
                       // Compares the key with the option's name of each bar, so a key that
                       // belongs to none changes nothing.
                       for (int bar = 1; self.bars_ && bar <= kBars; ++bar)
                         if (visibilityOption(bar) == key) setBarShown(bar, shown);
                     })
          .operation("changeLockStatus",
                     [](ActionBars&, const Value&, const std::string& side) {
                       // Steps from side to side by the first bar of each: 1, 4 and 7. The lock of
                       // that bar is read, and its opposite is set for the whole side. The first
                       // argument is not used.
                       for (int bar = 1; bar <= kBars; bar += kBarsOfSide)
                         if (side == sideName(sideOf(bar))) setSideLocked(sideOf(bar), !isBarLocked(bar));
                     })
          .operation("updateVisibleWidgets", fit)
          .operation("updateVisibleWidgetsExternal", fit)
          .operation("updateVisibleOptions",
                     [](ActionBars& self, const Text& part, std::optional<bool> shown) {
                       // An option changes only when both a known part and a value are given. With
                       // anything else the buttons are merely drawn again.
                       if (shown && part == "hotkey") setOption(&Options::showAssignedHKButton, *shown);
                       if (shown && part == "parameter") setOption(&Options::showSpellParameters, *shown);
                       redraw(self);
                     })
          .operation("toggleCooldownOption", redraw)
          .operation("resetAction", &ActionBars::resetAction)
          .operation("resetActionBars",
                     [](ActionBars& self) {
                       // resetAction() stops within a bar when the store refuses, but the loop
                       // goes on, so each bar makes its own attempt.
                       for (int bar = 1; bar <= kBars; ++bar) self.resetAction(bar);
                     })
          // Slots
          .operation("getButtonById",
                     [](ActionBars& self, const std::string& id) {
                       // A text that is no slot's id is looked up as the default SlotId, so it
                       // ends in no exception here. Before the first game the result is null.
                       return self.bars_ ? self.bars_->slot(SlotId::ofText(id).value_or(SlotId())) : nullptr;
                     })
          .operation(
              "getButtonCache",
              [](ActionBars&, SlotButton* slot) { return (slot ? Ref(slot) : make<SlotButton>())->get("cache"); })
          .operation("updateButton", [](ActionBars& self, SlotButton& slot) { self.bars().fill(slot.place().slot); })
          .operation("updateButtonState",
                     [](ActionBars&, SlotButton* slot) {
                       if (slot) slot->updateState();
                     })
          .operation("clearButton",
                     [](ActionBars& self, SlotButton& slot, bool removeAction) {
                       // The flag decides how far this goes. With it, the store loses the action
                       // at the button's place, which for a sub-action is that position alone.
                       // Without it, only the button is emptied, and the store still holds the
                       // action.
                       if (removeAction)
                         self.store_->assign(slot.place(), {});
                       else
                         slot.setContent({});
                     })
          .operation("onExecuteAction",
                     [](ActionBars&, SlotButton& slot, bool isPress) { onExecuteAction(slot, isPress); })
          .operation("use_item_at_cursor_position",
                     [](ActionBars&, SlotButton* slot) {
                       // False for no slot and for an action without an item. The search goes by
                       // the id alone; tier and sub-type are not passed on.
                       return slot && slot->action().isItem() && WantedItem{slot->action().itemId}.useAtPointer();
                     })
          .operation("executeSpecialAction", [](ActionBars&, Text id) { perform(Action::ofSpecial(id.value_or(""))); })
          .operation("translateDisplayHotkey",
                     [](ActionBars&, const std::string& key) { return translateDisplayHotkey(key); })
          .operation("removeHotkeyFromActionBar",
                     [](ActionBars& self, Text combo) {
                       // The keys exist only during a game; outside of one, or without a
                       // combination, the answer is false.
                       return self.keys_ && combo && self.keys_->removeHotkeyFromActionBar(*combo);
                     })
          .operation("tryAssignActionButtonFromDrop",
                     [](ActionBars& self, Point point, Widget* dragged, const Value& item) {
                       // Scripts may pass the item itself or just its id. Anything else is turned
                       // down before the conversion to a number.
                       const auto* thing = dynamic_cast<Item*>(item.object());
                       if (!dragged || (!thing && !item.isNumber())) return false;
                       // Only the id goes on, even when an item was given; the method takes the
                       // item once more from the dragged widget and compares the ids.
                       return self.tryAssignActionButtonFromDrop(point, *dragged,
                                                                 thing ? thing->id() : fromValue<std::uint16_t>(item));
                     })
          // Dialogs
          .operation("assignSpell", spell)
          .operation("assignText", text)
          .operation(
              "assignItem",
              [](ActionBars& self, SlotButton& slot, std::uint16_t itemId, Number tier, bool isDragged, Number sub) {
                // A dragged item without a position is ignored. What counts is whether a position
                // was given, not its value, so a dragged item with position 0 does open the dialog
                // for the slot's own action.
                if (!isDragged || sub) self.editor().assignItem(placeOf(slot, sub), itemId, tier);
              })
          .operation("assignItemEvent", [](ActionBars& self, SlotButton& slot,
                                           Number sub) { self.editor().assignItemEvent(placeOf(slot, sub)); })
          .operation("assignPassive",
                     [](ActionBars& self, SlotButton& slot) { self.editor().assignPassive(slot.place().slot); })
          .operation("assignSpecialAction", [](ActionBars& self, SlotButton& slot,
                                               Point at) { self.editor().assignSpecialAction(slot.place().slot, at); })
          .operation("assignHotkey",
                     [](ActionBars& self, SlotButton& slot) { self.editor().assignHotkey(slot.place().slot); })
          // Multi-actions
          .operation("hasMultiActions",
                     [](ActionBars&, const Value& subs) {
                       // Wraps the list as a stored slot, so that the rules for reading one apply
                       // here too: a list that holds only a passive ability, or only empty
                       // entries, is no multi-action.
                       return SlotContent::ofRecord({{"multiActions", subs.plain()}}).isMulti();
                     })
          .operation("resolveMultiUseType",
                     [](ActionBars&, const Value& use) { return std::string(useTypeName(itemUseOf(use))); })
          .operation("persistMultiSlot",
                     [](ActionBars& self, int bar, int slot, int index, const Value& record) {
                       // Index 0 is the slot's own action and is not written here. A passive
                       // ability or special action is turned down, since neither can be a
                       // sub-action. An empty action does pass and clears the position; a record
                       // with no field that ofRecord() knows has the same effect.
                       const Action action = Action::ofRecord(record.plain().record());
                       if (index != 0 && (action.isEmpty() || action.canBeSubAction()))
                         self.store_->assign({{bar, slot}, index}, action);
                     })
          .operation("assignMultiAction",
                     [](ActionBars& self, SlotButton& slot, bool skipConversion) {
                       self.editor().assignMultiAction(slot.place().slot, skipConversion);
                     })
          .operation("assignMultiActionSpell", spell)
          .operation("assignMultiText", text)
          .operation("assignMultiItem", [](ActionBars& self, SlotButton& slot, int sub, std::uint16_t itemId,
                                           Number tier) { self.editor().assignItem(placeOf(slot, sub), itemId, tier); })
          .operation("updateMultiButtonState",
                     [](ActionBars&, SlotButton* slot) {
                       // Unlike updateButtonState, this has the button choose among its
                       // sub-actions. A missing slot is ignored.
                       if (slot) slot->chooseSubAction();
                     })
          .operation("getMultiActionLayout",
                     [](ActionBars&, Number bar) { return getMultiActionLayout(bar.value_or(1)); })
          .operation("getMultiActionPosition",
                     [](ActionBars&, SlotButton& slot) { return getMultiActionPosition(slot); })
          .operation("closeCurrentMultiActionPanel", [](ActionBars& self) {
            // The panel exists only during a game, so a script may also call this after its end.
            if (self.panel_) self.panel_->close();
          });
  return c;
}

}  // namespace qn
