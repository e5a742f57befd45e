#pragma once

#include "modules/game_actionbar/bars.h"

namespace qn::game_actionbar {

/// Does what the slot shows, unless it has only just done so.
void onExecuteAction(SlotButton& slot, bool isRepeat = false);
void perform(const Action& action);

/// Gives the slots their keys of the chat mode in force, and runs them when these are pressed. It lasts for one game.
///
/// A key does one thing. The hotkeys manager and the key preset take precedence over a slot; a filled slot takes
/// precedence over walking, turning and zooming. No bindings are changed for that.
class SlotKeys : public Object {
 public:
  SlotKeys(Widget& screen, Bars& bars, Store& store);

  /// The slot that has it now, or none.
  SlotButton* slotOf(const std::string& combo) const;
  /// Takes it from the slot of a shown bar that has it. False when there is none.
  bool removeHotkeyFromActionBar(const std::string& combo);

 private:
  void bind();
  /// The filled slot that a press of these keys runs now, or none.
  SlotButton* slotFor(const std::string& combo) const;
  bool onKey(int key, int modifiers, std::optional<int> heldMs);

  Ref<Bars> bars_;
  Ref<Store> store_;
  std::map<std::string, SlotId> slots_;  // by combination
};

}  // namespace qn::game_actionbar
