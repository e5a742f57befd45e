// The dialog that gives a slot its key.

#include "engine/toolkit/input_router.h"
#include "modules/corelib/keybind/hotkey_blocks.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_actionbar/slot_editor.h"
#include "modules/game_hotkeys/hotkeys.h"

namespace qn::game_actionbar {
namespace {

// A warning alone still lets the key be given; only isRefused disables Ok. The default value means
// no objection.
struct Verdict {
  std::string warning;
  bool isRefused = false;
};

// False as well when the Hotkeys module is not loaded, so a true result means that
// loaded<Hotkeys>() is there to be used.
bool isUsedByManager(const std::string& combo) {
  const auto* manager = loaded<Hotkeys>();
  return manager && manager->isHotkeyUsedByManager(combo);
}

// The order decides which message wins: the two refusals come before the warnings that can be
// ignored. Keybinds count in both chat modes, though the slot gets its key for one. An empty combo
// passes, as it stands for no key.
Verdict verdictOn(const std::string& combo) {
  if (combo.empty()) return {};
  if (keybind().isTaken(combo, ChatMode::On) || keybind().isTaken(combo, ChatMode::Off))
    return {tr("This hotkey is already in use in Keybinds and cannot be overwritten."), true};
  if (std::ranges::count(blockedKeys(), combo) > 0)
    return {tr("This hotkey is already in use and cannot be overwritten."), true};
  if (isUsedByManager(combo)) return {tr("This hotkey is already in use in Hotkeys Manager and will be overwritten.")};
  return {keybind().warningOf(combo, keybind().chatMode())};
}

// Relies on the modifier codes lying in one unbroken range from KeyCtrlCmd to KeyShift.
bool isModifier(int key) { return key >= KeyCtrlCmd && key <= KeyShift; }

std::string descriptionOf(SlotId id) {
  switch (sideOf(id.bar)) {
    case Side::Left:
      return tr("Left Action Bar: Action Button %s", id.text());
    case Side::Right:
      return tr("Right Action Bar: Action Button %s", id.text());
    default:
      return tr("Bottom Action Bar: Action Button %s", id.text());
  }
}

}  // namespace

void SlotEditor::assignHotkey(SlotId id) {
  if (module_.hasUi()) module_.ui().destroy();
  if (!mayChange(id)) return;
  // Read once, so the key goes to the mode named in the dialog even if the chat mode changes while
  // it is open.
  const ChatMode mode = keybind().chatMode();
  Widget& dialog = openDialog("hotkeys", tr("Edit Hotkey for \"%s\"", descriptionOf(id)));
  dialog.find("desc").setText(
      tr("Click \"Ok\" to assign the hotkey. Click \"Clear\" to remove the hotkey from \"%s\".", descriptionOf(id)));
  dialog.find("chatMode").setText(tr("Mode: \"%s\"", mode == ChatMode::On ? tr("Chat On") : tr("Chat Off")));
  Widget &display = dialog.find("display"), &warning = dialog.find("warning"), &ok = dialog.find("buttonOk");

  // Shared by the handlers below, which outlive this method: capture writes the latest combo and
  // the Ok button reads it.
  const auto captured = std::make_shared<std::string>();
  const auto capture = [&, captured](const std::string& combo, const Verdict& verdict) {
    *captured = combo;
    display.setField("combo", combo);
    // Only the label shows the quote character; the field and the stored combo keep the key's
    // name.
    display.setText(combo == "HalfQuote" ? "'" : combo);
    warning.setText(verdict.warning);
    warning.setVisible(!verdict.warning.empty());
    ok.setEnabled(!verdict.isRefused);
  };
  const std::string before = needed(bars_->slot(id)).hotkey();
  const auto give = [this, id, mode, before, &dialog](const std::string& combo) {
    // Asked again, because the slot may have become unchangeable while the dialog was open. The
    // Hotkeys Manager loses its key only after setKey has succeeded, so a failed change takes
    // nothing away.
    if (mayChange(id)) {
      if (combo.empty())
        store_->removeKey(before, mode);
      else if (store_->setKey(id, combo, mode) && isUsedByManager(combo))
        loaded<Hotkeys>()->removeHotkeyByCombo(combo);
    }
    dialog.destroy();
  };
  // The slot's present key is shown without a verdict, so it brings no warning and Ok starts
  // enabled.
  capture(before, {});
  connect(&dialog, ok.clicked, [give, captured] { give(*captured); });
  connect(&dialog, dialog.find("buttonClear").clicked, [give] { give(""); });

  // Hotkeys are held and the keyboard is grabbed so that a key pressed here is captured instead of
  // doing its usual work.
  hotkeyBlocks().holdWhile(dialog, "actionbar_assign_hotkey");
  InputRouter::the().grabKeyboard(dialog);
  connect(&dialog, dialog.keyDown, [&dialog, &ok, capture](int key, int modifiers) {
    // Plain Escape and Enter serve the dialog and so cannot be assigned here; with a modifier they
    // are captured like other keys.
    if (modifiers == NoModifier && key == KeyEscape) {
      dialog.destroy();
    } else if (modifiers == NoModifier && key == KeyEnter) {
      if (ok.isEnabled()) ok.click();
    } else {
      // A modifier alone gives an empty combo: pressing Ctrl and then F first clears the display
      // and then shows Ctrl+F.
      const std::string combo = isModifier(key) ? "" : keyComboOf(key, modifiers);
      capture(combo, verdictOn(combo));
    }
    return true;
  });
}

}  // namespace qn::game_actionbar
