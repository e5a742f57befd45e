/*
 * Runs the preset list and the dialogs and questions for creating, importing, renaming, deleting
 * and exporting presets. A click on a row goes to choose(), settleChanges() asks about unsaved
 * changes, activate() checks the protection zone, and loadCurrent() hands the preset's plan to the
 * planner. Dialogs open through openDialog(), which moves the window aside, and end in
 * closeDialog(), which brings it back. Answers arrive later than the question, so the confirm
 * methods and deleteCurrent() test their conditions again. Until build() has set the page,
 * redraw() and the dialogs do nothing.
 */
#include "modules/game_wheel/preset_page.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/game/world.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/game_wheel/wheel_window.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {

/// Without the blanks and the line break that copying from a chat or a web page brings along.
std::string codeIn(const Widget& dialog) { return std::string(trim(dialog.find("presetCode").text())); }

/// Empty when the character has enough points for all of it.
std::string whatIsCut(Vocation vocation, const std::string& code, std::optional<int> cap) {
  // Read without the cap, so that used() counts what the code asks for and not what remains after
  // the cut. With 120 points in the code and a cap of 100 the notice names both numbers; with
  // exactly 100 it stays empty.
  const auto whole = readCodeFor(vocation, code);
  if (!whole || !cap || whole->plan.used() <= *cap) return {};
  return tr("This code places %s points, and you have %s. The last ones are left out.", whole->plan.used(), *cap);
}

// The button keeps the result of the last checkDialog(), so the confirm methods call that first
// and then look here.
bool isOffered(const Widget& dialog) { return dialog.find("ok").isEnabled(); }

}  // namespace

void PresetPage::build(Widget& page) {
  page_ = &page;
  onClick(page.find("newPreset"), [this] { showNewPreset(false); });
  onClick(page.find("importPreset"), [this] { showNewPreset(true); });
  onClick(page.find("exportPreset"), [this] { askToExport(); });
  onClick(page.find("renamePreset"), [this] { showRename(); });
  onClick(page.find("deletePreset"), [this] { askToDelete(); });
  onClick(page.find("hotCopy"), [this] { copyPlan(); });
  onClick(page.find("applyPresetChanges"), [this] { window_.planner.apply(false); });
}

// Leaves the window hidden. closeDialog() is the one that also brings it back.
void PresetPage::forget() {
  if (dialog_) dialog_->destroy();
}

// The list belongs to the player's own character, so a current preset counts for nothing while
// somebody else's wheel is shown.
bool PresetPage::hasCurrent() const { return window_.state.isOwn && window_.presets.current(); }

// Has a side effect: outside the zone, or without a player, it also withdraws the page through
// allowManaging(false). On another player's wheel it just answers false.
bool PresetPage::mayManage() const {
  if (!window_.state.isOwn) return false;
  const LocalPlayer* player = session().localPlayer();
  const bool isSafe = player && player->hasState(PlayerState::Pz);
  if (!isSafe) window_.allowManaging(false);
  return isSafe;
}

// None until the wheel is loaded, and a code is then read without a limit.
std::optional<int> PresetPage::cap() const {
  return window_.state.isLoaded() ? std::optional(window_.state.totalPoints()) : std::nullopt;
}

// The list

void PresetPage::redraw() {
  if (!page_) return;
  // The label shows the own preset's name, or the name of the player whose wheel this is if that
  // creature is known, or nothing.
  const Creature* other = window_.state.isOwn ? nullptr : World::the().knownCreature(window_.state.playerId);
  window_.ui()
      .find("presetLabel")
      .setText(hasCurrent() ? tr("Current Preset: %s", window_.presets.current()->name())
               : other      ? other->name()
                            : "");
  if (page_->isShown()) drawList();
}

// Rows are reused: with three rows and five presets two are made, with three rows and two presets
// the last one is destroyed.
void PresetPage::drawList() {
  Presets& presets = window_.presets;
  if (presets.list().empty()) presets.load();
  // Sorting has to come before the copy below, because choose() and load() take a row's position
  // as the position in the list.
  presets.sortByName();
  const auto listed = presets.list();
  Widget& list = page_->find("presetList");
  const std::vector<Ref<Widget>> rows = list.children();
  for (std::size_t i = listed.size(); i < rows.size(); ++i) rows[i]->destroy();
  for (std::size_t i = 0; i < listed.size(); ++i) {
    const Ref<Widget> row = i < rows.size() ? rows[i] : Widget::createNeeded("PresetLabel", &list);
    // Connected just for new rows, or a reused one would answer a click twice. The position is
    // looked up at the click, so the handler stays right when the row later shows another preset.
    if (i >= rows.size()) onClick(*row, [this, &list, row = row.get()] { choose(list.childPosition(row)); });
    const bool isCurrent = listed[i].get() == presets.current();
    row->setChecked(isCurrent);
    row->find("name").setText(listed[i]->name());
    // Points still free in that preset: 250 available and 200 placed show 50.
    row->find("points").setText(groupThousands(listed[i]->availablePoints - listed[i]->plan.used()));
    for (const char* id : {"name", "points"}) row->find(id).setOn(isCurrent);
  }
  // The last preset has to stay; askToDelete() and deleteCurrent() keep the same limit.
  page_->find("deletePreset").setEnabled(listed.size() > 1);
}

void PresetPage::updateCurrent() {
  // Without these tests the preset could be overwritten with another player's plan, or with a
  // wheel that has not arrived.
  if (window_.state.isOwn && window_.state.isLoaded() && session().localPlayer())
    window_.presets.takeOver(window_.state);
  redraw();
}

// The continuation may run at once, after an answer, or not at all when the player cancels.
// Whatever depends on the outcome belongs inside it.
void PresetPage::settleChanges(const std::function<void()>& then) {
  if (!window_.differsFromPreset() || !hasCurrent()) return then();
  offerToApply(tr("Save?"),
               tr("You have not saved the changes you made to preset '%s'.\nDo you want to save your current changes "
                  "and active the preset?",
                  window_.presets.current()->name()),
               then);
}

void PresetPage::settlePlan(const std::function<void()>& then) {
  // Unsaved changes come first, and settleChanges() asks about those. The question below is left
  // for an unchanged plan that is not in force; an unchanged one in force goes straight on.
  if (window_.differsFromPreset() || window_.isInForce() || !hasCurrent()) return settleChanges(then);
  offerToApply(tr("Wheel of Destiny"),
               tr("Preset '%s' is not active yet.\nDo you want to activate it?", window_.presets.current()->name()),
               then);
}

void PresetPage::offerToApply(const std::string& title, const std::string& question,
                              const std::function<void()>& then) {
  // When the plan cannot be applied there is nothing to offer, so the caller's step follows
  // without a question.
  if (!window_.mayApply()) return then();
  // Keeps its own copy of the continuation, since the answer comes after this call has returned.
  const auto save = [this, then] {
    window_.planner.apply(false);
    then();
  };
  window_.ask(title, question, {{tr("Yes"), save}, {tr("No"), then}, {tr("Cancel")}}, true);
}

void PresetPage::choose(std::size_t position) {
  const Presets& presets = window_.presets;
  // A click on the current preset must not load it again, as that would drop the changes made to
  // it.
  if (position >= presets.list().size() || presets.list()[position].get() == presets.current()) return;
  // Holds the preset and not its position, which may mean another one by the time the player
  // answers.
  settleChanges([this, preset = presets.list()[position]] { activate(preset); });
}

// Unlike choose(), it asks nothing and also reloads the current preset.
void PresetPage::load(std::size_t position) {
  if (position < window_.presets.list().size()) activate(window_.presets.list()[position]);
}

void PresetPage::activate(const std::shared_ptr<Preset>& preset) {
  // Tested here, after any question, because the player may have left the zone while it was open.
  if (!mayManage()) return;
  window_.presets.choose(preset);
  loadCurrent();
}

void PresetPage::loadCurrent() {
  // A copy, so the planner reads a plan that stays the same even if the current preset changes
  // meanwhile.
  const Preset preset = needed(window_.presets.current());
  window_.planner.load(preset.plan, preset.equipedGems);
  redraw();
}

// The two dialogs

Widget& PresetPage::openDialog(std::string_view layout, void (PresetPage::*confirm)()) {
  // An earlier dialog goes without closeDialog(), so the window does not come back for a moment in
  // between.
  forget();
  const Ref<Widget> made = window_.loadPart(layout, root());
  // The layout's root must be a WindowWidget, otherwise the cast throws. Both layouts also need
  // "ok", "cancel" and "presetName".
  auto& dialog = dynamic_cast<WindowWidget&>(*made);
  dialog_ = &dialog;
  hotkeyBlocks().holdWhile(dialog, "wheel_preset_dialog");
  onClick(dialog.find("ok"), [this, confirm] { (this->*confirm)(); });
  onClick(dialog.find("cancel"), [this] { closeDialog(); });
  // Enter reaches the confirm method even while OK is disabled, which is why that method checks
  // for itself.
  connect(&dialog, dialog.enterPressed, [this, confirm] { (this->*confirm)(); });
  connect(&dialog, dialog.escapePressed, [this] { closeDialog(); });
  connect(&dialog, dialog.find("presetName").textChanged, [this] { checkDialog(); });
  window_.stepAside();
  dialog.find("presetName").focus();
  return dialog;
}

void PresetPage::closeDialog() {
  // Without a dialog the window was not moved aside by this page, so it is not brought back
  // either.
  if (!dialog_) return;
  forget();
  window_.comeBack();
}

void PresetPage::checkDialog() {
  if (!dialog_) return;
  Widget& dialog = needed(dialog_.get());
  // A name that is in the list is refused, and when renaming that includes the preset's present
  // one.
  bool isValid = window_.presets.isValidName(dialog.find("presetName").text());
  dialog.find("presetNameTooltip").setVisible(!isValid);
  // The rename dialog has no such choice, so the code is checked in the other dialog alone.
  if (const Widget* import = dialog.descendantById("import")) {
    const std::string fault = import->isChecked() ? faultOfCode(window_.state.vocation, codeIn(dialog), cap()) : "";
    const std::string notice = !fault.empty()        ? tr(fault)
                               : import->isChecked() ? whatIsCut(window_.state.vocation, codeIn(dialog), cap())
                                                     : "";
    dialog.find("importTooltip").setVisible(!notice.empty());
    showTooltip(dialog.find("importTooltip"), notice);
    // A fault blocks OK, while a notice about points that are cut does not. Copying needs a
    // current preset.
    isValid = isValid && fault.empty() && (hasCurrent() || !dialog.find("copyPreset").isChecked());
  }
  dialog.find("ok").setEnabled(isValid);
}

void PresetPage::showNewPreset(bool forImport) {
  if (!window_.state.isOwn || !page_) return;
  Widget& dialog = openDialog("styles/newPreset", &PresetPage::confirmNewPreset);
  Widget &copy = dialog.find("copyPreset"), &import = dialog.find("import"), &code = dialog.find("presetCode");
  copy.setText(tr("Copy preset '%s'", hasCurrent() ? window_.presets.current()->name() : ""));
  copy.setEnabled(hasCurrent());
  const auto choices = make<RadioGroup>();
  // "useEmpty" goes in first, which makes it the choice when nothing is imported.
  for (Widget* choice : {&dialog.find("useEmpty"), &copy, &import}) choices->addWidget(*choice);
  choices->selectWidget(forImport ? &import : choices->firstWidget());
  connect(&dialog, choices->selectionChanged, [this] { checkDialog(); });
  // Typing a code chooses the import. The check is called as well, because the selection does not
  // change when import was chosen already.
  connect(&dialog, code.textChanged, [this, choices, &import] {
    choices->selectWidget(&import);
    checkDialog();
  });
  checkDialog();
  if (forImport) code.focus();
}

void PresetPage::confirmNewPreset() {
  checkDialog();
  const WheelState& state = window_.state;
  if (!dialog_ || !isOffered(*dialog_.get()) || !state.isOwn) return;
  // The empty preset: no name yet, the wheel's total, no points placed and empty vessels.
  Preset preset{{}, state.totalPoints(), {}, {kEmptyVessels.begin(), kEmptyVessels.end()}};
  if (dialog_->find("copyPreset").isChecked()) preset = needed(window_.presets.current());
  if (dialog_->find("import").isChecked()) {
    // checkDialog() has just read this code with the same cap and found no fault; value() relies
    // on that.
    const SharedPlan shared = readCodeFor(state.vocation, codeIn(*dialog_.get()), cap()).value();
    preset = {{}, shared.maxPoints, shared.plan, state.equipedGems};  // the code's gems are somebody else's
  }
  // The name is read before closeDialog() destroys the field.
  preset.presetName = dialog_->find("presetName").text();
  closeDialog();
  // A preset equal to the wheel's plan loses nothing, so no question is needed. Otherwise Cancel
  // means that the preset is not added.
  if (preset.equals(state)) return addAndActivate(preset);
  settleChanges([this, preset] { addAndActivate(preset); });
}

void PresetPage::addAndActivate(Preset preset) {
  window_.presets.add(std::move(preset));
  window_.presets.save();
  // add() has already made it the current one, so it can be loaded without choosing it.
  loadCurrent();
  window_.planner.showPage("managePresetsButton");
}

void PresetPage::showRename() {
  if (!hasCurrent() || !page_) return;
  // Not name(), which would put "Unknown" into the field of a preset without a name.
  const std::string name = window_.presets.current()->presetName.value_or("");
  openDialog("styles/renamePreset", &PresetPage::confirmRename).find("presetName").setText(name);
  checkDialog();
}

void PresetPage::confirmRename() {
  checkDialog();
  if (!dialog_ || !isOffered(*dialog_.get()) || !hasCurrent()) return;
  window_.presets.renameCurrent(dialog_->find("presetName").text());
  closeDialog();
  redraw();
  window_.presets.save();
}

// Questions

void PresetPage::askToDelete() {
  if (!hasCurrent() || window_.presets.list().size() < 2 || !mayManage()) return;
  window_.ask(tr("Delete Preset"),
              tr("Do you really  want to delete the preset '%s'?", window_.presets.current()->name()),
              {{tr("Yes"), [this] { deleteCurrent(); }}, {tr("No")}}, false);
}

void PresetPage::deleteCurrent() {
  // Asked again, since the answer comes later and scripts get here without the question.
  if (!hasCurrent() || window_.presets.list().size() < 2 || !mayManage()) return;
  window_.presets.removeCurrent();
  window_.presets.save();
  // The first preset is current now, and this brings its plan into the planner.
  load(0);
  redraw();
}

void PresetPage::askToExport() {
  if (!hasCurrent()) return;
  const auto copyCode = [this] {
    // Looked up when the button is pressed. Outside a game there is no code, and the clipboard
    // keeps what it has.
    const std::string code = hasCurrent() ? window_.presets.codeOf(*window_.presets.current()) : "";
    if (code.empty()) return debug("[WheelOfDestiny] Failed to generate export code");
    Window::the().setClipboardText(code);
    debug("[WheelOfDestiny] Export code copied to clipboard: {}", code);
  };
  window_.ask(tr("Copy to Clipboard"), tr("Copy export code or URL of the planner to clipboard."),
              {{tr("Code"), copyCode}, {.text = tr("URL"), .closes = false}, {tr("Cancel")}}, false);
}

// Takes the plan from the state, where askToExport() takes the current preset.
void PresetPage::copyPlan() const {
  const WheelState& state = window_.state;
  if (state.isLoaded())
    Window::the().setClipboardText(exportCode(state.vocation, state.totalPoints(), state.plan, state.vessels()));
}

}  // namespace qn::game_wheel
