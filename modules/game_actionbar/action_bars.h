#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

namespace game_actionbar {
class Bars;
class MultiPanel;
class SlotDrag;
class SlotEditor;
class SlotKeys;
class Store;
}  // namespace game_actionbar

/// Nine bars of fifty slots around the map, which the player fills with spells, texts and items and runs by click or
/// key. What they hold is kept in hotkey sets, one for each key preset: the sets follow the presets by themselves, and
/// the bars the options.
class ActionBars : public Controller {
  OBJECT(ActionBars)
 public:
  ActionBars();
  ~ActionBars() override;

  // Each saves at once. False, and nothing changed, for a name that is empty, unknown or taken.

  bool selectHotkeySet(const std::string& name);
  /// An empty one, or a copy.
  bool createHotkeySet(const std::string& name, const std::optional<std::string>& sourceName = {});
  bool renameHotkeySet(const std::string& oldName, const std::string& newName);
  bool removeHotkeySet(const std::string& name);

  /// Empties all slots of one bar, from 1 to 9. Their keys stay.
  void resetAction(int bar);
  /// An item that is dragged out of the map or a window opens the object dialog of the slot at this point. False when
  /// there is none, or the item cannot be carried.
  bool tryAssignActionButtonFromDrop(Point point, Widget& dragged, std::uint16_t itemId);

  /// For the module's own tests.
  game_actionbar::Store& store() const { return *store_; }

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  void followPresets();
  bool saveIf(bool isChanged);
  /// These throw outside a game.
  game_actionbar::Bars& bars() const { return needed(bars_.get()); }
  game_actionbar::SlotEditor& editor() const { return needed(editor_.get()); }

  Ref<game_actionbar::Store> store_;
  Ref<game_actionbar::Bars> bars_;  // from the first game on
  // During a game:
  Ref<game_actionbar::SlotKeys> keys_;
  Ref<game_actionbar::MultiPanel> panel_;
  Ref<game_actionbar::SlotDrag> drag_;
  Ref<game_actionbar::SlotEditor> editor_;
};

}  // namespace qn
