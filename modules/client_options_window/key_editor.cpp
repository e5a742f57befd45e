/*
 * Fills the key table and the preset list from keybind(), and opens the dialogs that change them.
 * updateKeybinds() reads the actions into rows_, and showRows() passes those that match the search
 * on to the table. Changes come back as signals of the presets: changed leads to updateKeybinds(),
 * the others to showPresets(). The constructor fills only the preset list, so the table stays
 * empty until updateKeybinds() runs.
 */
#include "modules/client_options_window/key_editor.h"

#include "engine/base/ownership.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/client_options/options.h"

namespace qn::client_options_window {

namespace {

// "Misc: Jump" gives "Misc". Without a separator find() returns npos, and the whole title is the
// category.
std::string_view categoryIn(std::string_view title) { return title.substr(0, title.find(": ")); }

}  // namespace

KeyEditor::KeyEditor(Widget& page, Widget& window)
    : page_(&page), window_(&window), table_(&page.find<ListView>("keybinds")), module_(CodeOwnerScope::code()) {
  endWith(&page, *this);
  page.find("tablePanel").setVisible(!isOnPhone());
  // chatMode() takes the first widget for On, so "on" must be added first.
  for (const char* id : {"on", "off"}) modes_->addWidget(page.find("chatMode").find(id));
  modes_->selectWidget(modes_->firstWidget());
  connectPresets();
  connectTable();
  showPresets();
}

void KeyEditor::connectPresets() {
  const std::pair<const char*, PresetTask> buttons[] = {{"add", PresetTask::Add},
                                                        {"copy", PresetTask::Copy},
                                                        {"rename", PresetTask::Rename},
                                                        {"remove", PresetTask::Remove},
                                                        {"reset", PresetTask::ResetKeys}};
  for (const auto& button : buttons)
    connect(this, page_->find(button.first).clicked, [this, task = button.second] { askAboutPreset(task); });
  // Forced, since the option may still hold this name from before a character brought another preset.
  connect(this, page_->find<ComboBox>("list").optionChanged, [this](ComboBox&, const std::string& name, const Value&) {
    if (!isListingPresets_) setOption("listKeybindsPanel", name, true);
  });
  KeyPresets& presets = keybind().presets();
  // Makes one connection for each signal passed, all with the same handler.
  const auto follow = [this](auto&... signals) { (connect(this, signals, [this] { showPresets(); }), ...); };
  follow(presets.added, presets.copied, presets.renamed, presets.removed, presets.selected, settings().othersChanged);
  connect(this, presets.changed, [this] { updateKeybinds(); });
}

void KeyEditor::connectTable() {
  Widget& search = page_->find("field");
  connect(this, search.textChanged, [this] { showRows(); });
  connect(this, page_->find("clear").clicked, [&search] { search.setText(""); });
  connect(this, modes_->selectionChanged, [this, &search] {
    search.setText("");
    // Clearing the search can already have shown the old mode's rows again, so the reading for the
    // new mode comes after it.
    updateKeybinds();
  });
  // The handler keeps the row's widget, not an action, and editKey() asks the table what that row
  // holds at the time of the click.
  connect(this, table_->rowCreated, [this](ListView&, Widget& row) {
    for (const auto& cell : {std::pair("primary", Keybind::Place::Primary), {"secondary", Keybind::Place::Secondary}})
      connect(this, row.find(cell.first).find("edit").clicked,
              [this, &row, place = cell.second] { editKey(row, place); });
  });
}

ChatMode KeyEditor::chatMode() const {
  return modes_->selectedWidget() == modes_->firstWidget() ? ChatMode::On : ChatMode::Off;
}

void KeyEditor::showPresets() {
  const KeyPresets& presets = keybind().presets();
  ComboBox& list = page_->find<ComboBox>("list");
  // Filling the box can emit optionChanged. Without the flag, a name from the half-filled list
  // could be written to the option as the player's choice.
  isListingPresets_ = true;
  list.clearOptions();
  for (const std::string& name : presets.names()) list.addOption(name);
  list.setCurrentOption(presets.current());
  isListingPresets_ = false;
  page_->find("remove").setEnabled(presets.names().size() > 1);
}

void KeyEditor::updateKeybinds() {
  rows_.clear();
  for (const Ref<KeyAction>& action : keybind().actions())
    rows_.push_back({action, titleOf(*action), keybind().keys(*action, chatMode(), keybind().presets().current())});
  // Sorted by category first, then by title. By title alone "Chat Window: A" would come before
  // "Chat: B", because a space sorts before a colon.
  std::ranges::sort(rows_, {},
                    [](const Row& row) { return std::pair(categoryIn(row.title), std::string_view(row.title)); });
  showRows();
}

void KeyEditor::showRows() {
  const CodeOwnerScope own(module_.get());
  const std::string& search = page_->find("field").text();
  std::vector<Row> found;
  for (const Row& row : rows_)
    if (matchesSearch(row.title, search) || matchesSearch(row.keys.primary, search) ||
        matchesSearch(row.keys.secondary, search))
      found.push_back(row);
  table_->setItems(std::move(found), &Row::title, fill, search);
}

void KeyEditor::fill(Widget& widget, const Row& row) {
  // The added 1 takes in the colon: in "Chat: Send" the first 5 characters are white and the rest
  // is grey. A title without a separator needs the min(), since substr() throws when it starts
  // beyond the end.
  const std::size_t category = std::min(categoryIn(row.title).size() + 1, row.title.size());
  widget.find("action").setColoredText(
      List{row.title.substr(0, category), "#ffffff", row.title.substr(category), "#c0c0c0"});
  widget.find("primary").setText(row.keys.primary);
  widget.find("secondary").setText(row.keys.secondary);
}

void KeyEditor::editKey(const Widget& inRow, Keybind::Place place) {
  if (const Row* row = table_->itemOf<Row>(inRow))
    openDialog([this, action = row->action, place] { return openKeyCapture(*action, place, chatMode()); });
}

void KeyEditor::answerDialog(std::string_view button) {
  // A disabled button is not clicked, so a name that the dialog refuses cannot be confirmed this
  // way.
  if (dialog_ && dialog_->find(button).isEnabled()) dialog_->find(button).click();
}

void KeyEditor::askAboutPreset(PresetTask task) {
  openDialog([task] { return openPresetDialog(task); });
}

void KeyEditor::openDialog(const std::function<Ref<Widget>()>& open) {
  const CodeOwnerScope own(module_.get());
  // Comes before hide(), because the destroyed signal of the old dialog shows the window again.
  if (dialog_) dialog_->destroy();
  window_->hide();
  const Ref<Widget> dialog = open();
  dialog_ = dialog.get();
  endWith(this, *dialog);
  connect(this, dialog->destroyed, [this] {
    window_->show();
    window_->focus();
  });
}

}  // namespace qn::client_options_window
