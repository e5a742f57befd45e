#pragma once

#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "modules/client_options_window/key_dialogs.h"

namespace qn::client_options_window {

/// The page with every action's keys in the preset in force, and with the presets. It only shows what Keybind holds,
/// where each change goes at once. It ends with its page.
class KeyEditor : public Object {
 public:
  /// The window is hidden while one of the editor's dialogs is open.
  KeyEditor(Widget& page, Widget& window);

  /// Reads actions and keys anew.
  void updateKeybinds();
  void askAboutPreset(PresetTask task);
  /// Of the action in whose row this widget lies.
  void editKey(const Widget& inRow, Keybind::Place place);
  /// Clicks "ok" or "cancel" in the dialog that is open, if any.
  void answerDialog(std::string_view button);
  /// Whose keys are edited, whichever is in force.
  ChatMode chatMode() const;

 private:
  struct Row {
    Ref<KeyAction> action;
    std::string title;
    KeyPair keys;
  };
  static void fill(Widget& widget, const Row& row);
  void connectPresets();
  void connectTable();
  void showPresets();
  void showRows();
  void openDialog(const std::function<Ref<Widget>()>& open);

  Ref<Widget> page_, window_;
  Ref<ListView> table_;
  Ref<RadioGroup> modes_ = make<RadioGroup>();
  Weak<Object> module_;
  Weak<Widget> dialog_;
  std::vector<Row> rows_;
  bool isListingPresets_ = false;
};

}  // namespace qn::client_options_window
