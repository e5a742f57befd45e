#pragma once

#include "modules/game_hotkeys/hotkey_record.h"
#include "modules/game_interface/item_picker.h"
#include "modules/modulelib/controller.h"

namespace qn {

class RadioGroup;

/// The hotkeys manager: each character's own keys for texts, items and actions, and the window in which he edits them.
/// Scripts also take hotkey blocks and ask the key filter here; modules ask hotkeyBlocks().
class Hotkeys : public Controller {
  OBJECT(Hotkeys)
 public:
  Hotkeys();
  ~Hotkeys() override;

  /// Only during a game.
  void show();
  /// Edits stay pending.
  void hide();
  /// Closing it saves them, as Ok does.
  void toggle();

  /// Whether the key does something here. What is edited, but not saved, does not count.
  bool isHotkeyUsedByManager(const std::string& combo) const;
  /// Gives the key up for good; other edits stay pending. False when it is not listed.
  bool removeHotkeyByCombo(const std::string& combo);
  /// isHotkeyUsedByManager may have other answers now.
  Signal<"onKeysChange"> keysChanged;

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  using HotkeyRecord = game_hotkeys::HotkeyRecord;
  using HotkeyList = game_hotkeys::HotkeyList;

  // The list
  game_hotkeys::ListPath listPath() const;
  void load(bool forceDefaults = false);
  void unload();
  void save();
  void addKeyCombo(const std::string& combo, const HotkeyRecord& record, bool select);
  void removeHotkey();
  void doKeyCombo(const std::string& combo, bool isRepeat);

  // The window: see hotkeys_window.cpp.
  void ok();
  void cancel();
  void buildWindow();
  void connectForm(Widget& window);
  void showList();
  void select(const std::string& combo);
  void updateHotkeyForm();
  /// Of the selected entry, if there is one.
  void edit(const std::function<void(HotkeyRecord&)>& change);
  void onHotkeyTextChange(const std::string& text);
  void onSendAutomaticallyChange(bool checked);
  void clearObject();
  void startChooseItem();
  void addHotkey();

  // See hotkey_block_class.cpp.
  static Class withBlocks(Class described);
  void offerBlockingInfo();

  HotkeyList entries_;     // as the window shows them; only their keys fire
  HotkeyList hotkeyList_;  // as they were loaded or saved: what these keys do
  std::optional<HotkeyList> defaultComboKeys_;
  std::optional<std::pair<game_hotkeys::ListPath, HotkeyList>> begun_;  // entries of the last game's open window
  std::string selected_;                                                // a combination, or empty
  bool perServer_ = true, perCharacter_ = true;
  bool isFilling_ = false;  // the controls change, but not by the player
  std::string lastHotkey_;
  std::int64_t lastHotkeyTime_ = 0;
  Ref<RadioGroup> useTypes_;
  Weak<Widget> button_, captureDialog_;
  ItemPicker picker_;
};

}  // namespace qn
