/*
 * Builds the dialogs that capture a key combination and those that add, copy, rename, remove or
 * reset presets. Both kinds start in openDialog(), which loads the layout, holds a hotkey block
 * for it and locks the input to it. The name of the current preset is taken when a dialog opens,
 * and its handlers work with that copy. Confirming writes to keybind(), its presets or an option
 * and then destroys the dialog, while cancelling only destroys it.
 */
#include "modules/client_options_window/key_dialogs.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/text_edit.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/hotkey_blocks.h"

namespace qn::client_options_window {

namespace {

Ref<WindowWidget> openDialog(const char* layout, const std::string& title, const std::string& info) {
  const Ref<WindowWidget> dialog = loadLayout<WindowWidget>(layout);
  dialog->setText(title);
  dialog->find("info").setText(info);
  connect(dialog.get(), dialog->find("cancel").clicked, [&dialog = *dialog] { dialog.destroy(); });
  hotkeyBlocks().holdWhile(*dialog, "key_editor");
  dialog->focus();
  InputRouter::the().lockInput(*dialog);
  return dialog;
}

/// What KeyPresets refuses changes nothing.
void perform(PresetTask task, const std::string& preset, const std::string& name) {
  // Remove and ResetKeys ignore the name. Add and copy report whether they succeeded, and only
  // then is the option set to the new preset, so a refused name leaves it as it was.
  KeyPresets& presets = keybind().presets();
  if (task == PresetTask::Rename)
    presets.rename(preset, name);
  else if (task == PresetTask::Remove)
    presets.remove(preset);
  else if (task == PresetTask::ResetKeys)
    keybind().resetKeys(preset);
  else if (task == PresetTask::Add ? presets.add(name) : presets.copy(preset, name))
    setOption("listKeybindsPanel", name, true);
}

}  // namespace

// The key editor finds the category again by the ": " put in here, so a change of the separator
// must be made in both places.
std::string titleOf(const KeyAction& action) {
  // Presets keep keys under both "Misc" and "Misc."; to the player they are one.
  std::string category = action.category();
  if (category.ends_with('.')) category.pop_back();
  return tr(category) + ": " + tr(action.name());
}

Ref<Widget> openKeyCapture(KeyAction& edited, Keybind::Place place, ChatMode mode) {
  // The handlers outlive this call, so they hold the action by a reference of their own.
  const Ref<KeyAction> action = &edited;
  const std::string preset = keybind().presets().current();
  const bool isPrimary = place == Keybind::Place::Primary;
  WindowWidget& dialog =
      *openDialog("styles/controls/key_edit",
                  tr(isPrimary ? "Edit Primary Key for '%s'" : "Edit Secondary Key for '%s'", titleOf(*action)),
                  tr("Click 'Ok' to assign the keybind. Click 'Clear' to remove the keybind from '%s: %s'.",
                     tr(action->category()), tr(action->name())));
  // The dialog only grows: with a width of 300 and a title of 290, it becomes 290 + 40 = 330.
  dialog.setWidth(std::max(dialog.width(), dialog.textSize().width + 40));
  dialog.find("alone").setVisible(action->isAlone());
  const KeyPair keys = keybind().keys(*action, mode, preset);
  dialog.find("keyCombo").setText(isPrimary ? keys.primary : keys.secondary);

  connect(&dialog, dialog.keyDown, [&dialog, action, mode](Widget&, int key, int modifiers) {
    // For an action that stands alone the modifiers are dropped, so Ctrl+F is taken as F.
    const std::string combo = keyComboOf(key, action->isAlone() ? 0 : modifiers);
    // A key that gives no combination leaves the text, the notice and the "ok" button as they
    // were.
    if (combo.empty()) return true;
    const bool isUsed = keybind().isTakenFor(*action, combo, mode);
    dialog.find("keyCombo").setText(combo);
    // A combination in use disables "ok", whereas a warning only informs.
    dialog.find("used").setText(isUsed ? tr("This key is already in use.") : keybind().warningOf(combo, mode));
    dialog.find("ok").setEnabled(!isUsed);
    return true;
  });
  connect(&dialog, dialog.keyPressed, [] { return true; });
  // setKey() comes before destroy(), since the combination may refer to text that the dialog
  // holds. An empty combination clears the key.
  const auto assign = [=, &dialog](const std::string& combo) {
    keybind().setKey(*action, place, combo, mode, preset);
    dialog.destroy();
  };
  connect(&dialog, dialog.find("ok").clicked, [&dialog, assign] { assign(dialog.find("keyCombo").text()); });
  connect(&dialog, dialog.find("clear").clicked, [assign] { assign(""); });
  InputRouter::the().grabKeyboard(dialog);
  return &dialog;
}

Ref<Widget> openPresetDialog(PresetTask task) {
  // Indexed by PresetTask, so the order must stay that of the enum. N_ only marks the texts, and
  // tr() translates them at their use below.
  constexpr const char* kTitles[] = {N_("Add hotkey preset"), N_("Copy hotkey preset"), N_("Rename hotkey preset"),
                                     N_("Warning"), N_("Warning")};
  const std::string preset = keybind().presets().current();
  const std::string info =
      task == PresetTask::Remove ? tr("Do you really want to delete the hotkey preset %s and its action bars?", preset)
      : task == PresetTask::ResetKeys ? tr("Do you really want to reset all keys of the hotkey preset %s?", preset)
      : task == PresetTask::Rename    ? tr("Enter a name for the preset:")
                                      : tr("Enter a name for the new preset:");
  WindowWidget& dialog = *openDialog("styles/controls/preset", tr(kTitles[static_cast<int>(task)]), info);
  TextEdit& field = dialog.find<TextEdit>("field");
  Widget& ok = dialog.find("ok");
  if (task == PresetTask::Remove || task == PresetTask::ResetKeys) {
    field.hide();
    dialog.setWidth(dialog.find("info").textSize().width + dialog.padding().left + dialog.padding().right);
  } else {
    if (task == PresetTask::Rename) field.setText(preset);
    field.selectAll();
    field.focus();
    // When renaming, the unchanged name counts as free, although the preset itself bears it. Names
    // are compared without surrounding spaces, so " Mage " is checked as "Mage".
    const auto check = [=, &dialog, &field, &ok] {
      const std::string name(trim(field.text()));
      const bool isKept = task == PresetTask::Rename && name == preset;
      const bool isTaken = !isKept && keybind().presets().has(name);
      dialog.find("info").setText(isTaken ? tr("This name is already in use.") : info);
      ok.setEnabled(!name.empty() && !isTaken);
    };
    connect(&dialog, field.textChanged, check);
    // Run once by hand, so that an empty field disables "ok" before the first change of text.
    check();
  }
  const auto accept = [=, &dialog, &field, &ok] {
    // The enter key leads here without the button, so its state has to be asked for.
    if (!ok.isEnabled()) return;
    perform(task, preset, std::string(trim(field.text())));
    dialog.destroy();
  };
  connect(&dialog, ok.clicked, accept);
  connect(&dialog, dialog.enterPressed, accept);
  connect(&dialog, dialog.escapePressed, [&dialog] { dialog.destroy(); });
  return &dialog;
}

}  // namespace qn::client_options_window
