// The manager's window: the list of keys, and the form for the selected one.

#include "engine/game/tile.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "engine/view/item_view.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_hotkeys/hotkeys.h"
#include "modules/game_hotkeys/key_actions.h"

namespace qn {

using namespace game_hotkeys;

namespace {

using Entry = std::pair<std::string, HotkeyRecord>;

// UseType::Use has no box here: it is what a record gets when no box is chosen. Both connectForm()
// and updateHotkeyForm() go through this table, so a new box needs a row here as well as a widget
// with that id in the window.
constexpr std::pair<const char*, UseType> kUseBoxes[] = {{"useOnSelf", UseType::OnSelf},
                                                         {"useOnTarget", UseType::OnTarget},
                                                         {"useWith", UseType::With},
                                                         {"useAtCursor", UseType::AtCursor}};

// An empty record says nothing about its key, so the row then names in brackets who else uses that
// key in the present chat mode.
void fillRow(Widget& row, const Entry& entry) {
  const auto& [combo, record] = entry;
  const std::string user = record.isEmpty() ? keybind().userOf(combo, keybind().chatMode()) : "";
  row.setId(combo);
  row.setText(record.label(combo) + (user.empty() ? "" : "(" + user + ")"));
  row.change(&ComputedStyle::color, record.color());
}

/// What else a key does: in the present chat mode, or else in the other.
std::string warningOf(const std::string& combo) {
  const ChatMode present = keybind().chatMode();
  // With chat off at present, Off is tried before On. Within one mode, a specific warning takes
  // precedence over the general sentence.
  for (ChatMode mode : {present, present == ChatMode::On ? ChatMode::Off : ChatMode::On}) {
    if (std::string warning = keybind().warningOf(combo, mode); !warning.empty()) return warning;
    if (keybind().isTaken(combo, mode)) return tr("This key is already in use.");
  }
  return {};
}

}  // namespace

void Hotkeys::show() {
  if (!session().isOnline()) return;
  if (!hasUi()) buildWindow();
  // begun_ is emptied as it is read, so its entries come back once at most. They are dropped if
  // listPath() no longer matches the path kept with them.
  if (const auto begun = std::exchange(begun_, std::nullopt); begun && begun->first == listPath())
    entries_ = begun->second;
  showList();  // the slots may have other keys now
  showOnTop(ui());
  if (button_) button_->setOn(true);
}

void Hotkeys::hide() {
  if (captureDialog_) captureDialog_->destroy();
  if (hasUi()) ui().hide();
  if (button_) button_->setOn(false);
}

// Closing the window this way goes through ok(), so the edits are saved.
void Hotkeys::toggle() { hasUi() && ui().isShown() ? ok() : show(); }

void Hotkeys::ok() {
  save();
  hide();
}

// edit() writes into entries_ at once, so leaving without saving means loading the list anew.
void Hotkeys::cancel() {
  load();
  hide();
}

void Hotkeys::buildWindow() {
  Widget& window = loadUi("hotkeys_manager");
  auto& actions = window.find<ComboBox>("hotkeyActionCombo");
  // Option 0 stands for no action: updateHotkeyForm() picks it for a record without one, and
  // connectForm() turns it back into an empty optional.
  actions.addOption(tr("None (action)"), 0);
  for (const SpecialAction& action : specialActions()) actions.addOption(tr(action.text), action.number);
  useTypes_ = make<RadioGroup>();
  for (const auto& [id, use] : kUseBoxes) useTypes_->addWidget(window.find(id));
  // Comes after useTypes_ is made, because the form listens to that group's signal.
  connectForm(window);

  auto& list = window.find<ListView>("currentHotkeys");
  connect(&window, list.selectionChanged, [this, &list] {
    // showList() replaces and selects rows itself; without this test its own changes would count
    // as choices by the player.
    if (!isFilling_) select(list.selectedKey().text());
  });
  for (const auto& [key, step] : {std::pair{"Down", 1}, std::pair{"Up", -1}}) {
    const auto move = [&list, step = step] {
      const auto count = static_cast<int>(list.count());
      // The arrows wrap round. Of 5 rows, Up from row 0 gives (0 - 1 + 5) % 5 = 4, and Down from
      // row 4 gives (4 + 1 + 5) % 5 = 0. Without adding count, Up from row 0 would give -1. With
      // no row selected, either key takes row 0.
      if (count > 0)
        list.select(list.selectedIndex() ? (static_cast<int>(*list.selectedIndex()) + step + count) % count : 0);
    };
    keyboard().bindKeyPress(&window, key, move, window);
  }
}

void Hotkeys::connectForm(Widget& window) {
  connect(&window, window.find("hotkeyText").textChanged,
          [this](const std::string& text, const std::string&) { onHotkeyTextChange(text); });
  connect(&window, window.find("sendAutomatically").checkChanged, [this](bool on) { onSendAutomaticallyChange(on); });
  connect(&window, useTypes_->selectionChanged, [this](Widget* chosen, Widget*) {
    // The record falls back to Use first, so a null widget leaves it at that.
    edit([chosen](HotkeyRecord& record) {
      record.useType = UseType::Use;
      for (const auto& [id, use] : kUseBoxes)
        if (chosen && chosen->id() == id) record.useType = use;
    });
  });
  connect(&window, window.find<ComboBox>("hotkeyActionCombo").optionChanged,
          [this](const std::string&, const Value& number) {
            edit([&](HotkeyRecord& record) {
              record.action = number.whole() > 0 ? std::optional(static_cast<int>(number.whole())) : std::nullopt;
            });
          });
}

void Hotkeys::showList() {
  if (!hasUi()) return;
  auto& list = ui().find<ListView>("currentHotkeys");
  // While isFilling_ is set, edit() and the selection handler ignore what the widgets signal. The
  // former value is put back rather than false, so a filling already under way stays marked.
  const bool wasFilling = std::exchange(isFilling_, true);
  list.setItems(std::vector<Entry>(entries_.begin(), entries_.end()), &Entry::first, fillRow);
  selected_.empty() ? list.select({}) : list.selectKey(selected_);
  isFilling_ = wasFilling;
  updateHotkeyForm();
}

void Hotkeys::select(const std::string& combo) {
  selected_ = combo;
  updateHotkeyForm();
  ui().find<TextEdit>("hotkeyText").moveCursorToEnd();
}

void Hotkeys::updateHotkeyForm() {
  // With no key selected, or one that is not in entries_, an empty record fills the form and the
  // controls listed below are disabled.
  const auto found = entries_.find(selected_);
  const bool isSelected = found != entries_.end();
  const HotkeyRecord record = isSelected ? found->second : HotkeyRecord();
  // An action outranks an item, and a selected record with neither counts as text even while its
  // text is empty. So isItem and isText never hold together.
  const bool isItem = record.itemId && !record.action, isText = isSelected && !record.itemId && !record.action;
  Widget& window = ui();
  auto& preview = window.find<ItemView>("itemPreview");
  auto& actions = window.find<ComboBox>("hotkeyActionCombo");
  auto& text = window.find<TextEdit>("hotkeyText");
  const Ref<Item> item =
      isItem ? Item::create(static_cast<std::uint16_t>(*record.itemId), record.subType.value_or(1)) : nullptr;
  const bool isMultiUse = item && item->has(ThingAttribute::MultiUse);
  // An item blocks the choice of an action until clearObject() has emptied the record. Sending
  // automatically needs some text to send.
  for (const auto& [id, on] : {std::pair{"removeHotkeyButton", isSelected},
                               {"hotkeyActionCombo", isSelected && !isItem},
                               {"hotkeyText", isText},
                               {"hotKeyTextLabel", isText},
                               {"sendAutomatically", isText && !record.value.empty()},
                               {"selectObjectButton", isText},
                               {"clearObjectButton", isItem}})
    window.find(id).setEnabled(on);
  Widget* chosen = nullptr;
  // Without a multi-use item no box is chosen, though the record keeps its use type.
  for (const auto& [id, use] : kUseBoxes) {
    window.find(id).setEnabled(isMultiUse);
    if (isMultiUse && use == record.useType) chosen = &window.find(id);
  }

  // Signals from the setters below would otherwise come back through edit() and alter the record
  // that is being shown.
  const bool wasFilling = std::exchange(isFilling_, true);
  useTypes_->selectWidget(chosen);
  actions.setCurrentOptionByData(record.action.value_or(0));
  // Typing runs through edit() and showList() back to here. The text then matches already and is
  // left alone, so the cursor stays where the player is typing.
  if (const std::string shown = isText ? record.value : ""; shown != text.text()) {
    text.setText(shown);
    text.moveCursorToEnd();
  }
  window.find("sendAutomatically").setChecked(isText && record.autoSend);
  // An empty record gets no warning here, since its row already names the key's other user.
  const bool isNew = !record.isEmpty() && !isHotkeyUsedByManager(selected_);
  window.find("keyWarning").setText(isNew ? warningOf(selected_) : "");
  preview.setItem(item.get());
  isFilling_ = wasFilling;
  window.focusChild(isText ? &text : nullptr, FocusReason::Active);
}

// The form's changes and the picked item pass through here. They go into entries_ in place, and
// list and form are redrawn from it. Nothing happens while the form is being filled or without a
// selected entry.
void Hotkeys::edit(const std::function<void(HotkeyRecord&)>& change) {
  const auto found = entries_.find(selected_);
  if (isFilling_ || found == entries_.end()) return;
  change(found->second);
  showList();
}

void Hotkeys::onHotkeyTextChange(const std::string& text) {
  edit([&](HotkeyRecord& record) { record.value = text; });
}

void Hotkeys::onSendAutomaticallyChange(bool checked) {
  edit([&](HotkeyRecord& record) { record.autoSend = checked; });
}

// Empties the whole record, text and use type included. The key itself stays in the list, and the
// form turns to text entry.
void Hotkeys::clearObject() {
  edit([](HotkeyRecord& record) { record = {}; });
}

void Hotkeys::startChooseItem() {
  const auto take = [this](const ItemPicker::Pick& pick) {
    // If the top thing on the tile is no item, the cast gives null and the record stays as it is.
    const Item* item = pick.tile ? dynamic_cast<Item*>(pick.tile->topMoveThing()) : pick.item;
    if (item && pick.button == MouseButton::Left)
      edit([item](HotkeyRecord& record) { record = HotkeyRecord::ofItem(*item); });
    // The window was hidden for the picking, so it comes back whatever was picked.
    show();
  };
  if (session().isOnline() && picker_.start(take)) hide();
}

void Hotkeys::addHotkey() {
  if (!hasUi() || captureDialog_) return;
  const Ref<Widget> dialog = openModal("HotkeyAssignWindow");
  if (!dialog) return;
  captureDialog_ = dialog;
  hotkeyBlocks().holdWhile(*dialog, "hotkey_capture");
  InputRouter::the().grabKeyboard(*dialog);
  dialog->focus();
  const Ref<Widget> preview = &dialog->find("comboPreview"), add = &dialog->find("addButton"),
                    warning = &dialog->find("warning");
  // Shared by the two handlers below: a key press overwrites the combination, and the add button
  // takes the last one.
  const auto captured = std::make_shared<std::string>();
  connect(dialog.get(), dialog->keyDown, [=, this](int key, int modifiers) {
    // A press that gives no combination leaves the one captured before in place, but still counts
    // as handled.
    if (const std::string combo = keyComboOf(key, modifiers); !combo.empty()) {
      *captured = combo;
      preview->setText(tr("Current hotkey to add: %s", combo));
      add->setEnabled(true);
      warning->setText(isHotkeyUsedByManager(combo) ? "" : warningOf(combo));
    }
    return true;
  });
  connect(dialog.get(), add->clicked, [this, captured] {
    captureDialog_->destroy();
    addKeyCombo(*captured, {}, true);
    show();
  });
  connect(dialog.get(), dialog->find("cancelButton").clicked, [this] { captureDialog_->destroy(); });
}

}  // namespace qn
