#pragma once

#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/toolkit/widget.h"

namespace qn {

/// Disables the keys of action bars and hotkeys while a dialog needs the keyboard, or the player types a chat line. It
/// only affects callers that check it when their key fires. A game's end lifts no block.
///
///     hotkeyBlocks().holdWhile(*dialog, "key_editor");
///     if (hotkeyBlocks().canPerformKeyCombo(combo)) act();
///
/// It stands here so that the chat and the game screen need not know game_hotkeys, which offers it to scripts.
class HotkeyBlocks {
 public:
  /// Until the dialog is destroyed, in whichever way.
  void holdWhile(Widget& dialog, const std::optional<std::string>& identifier = {});
  /// Takes a block in the name of a module, and gives its identity. Blocks of one identity are one block.
  std::string create(const std::optional<std::string>& identifier, std::string asker);
  /// The same with the identity as it is given.
  std::string hold(const std::optional<std::string>& identity);
  void release(const std::string& identity) { held_.erase(identity); }
  void clear() { held_.clear(); }

  const std::set<std::string>& held() const { return held_; }
  bool areHotkeysDisabled() const { return !held_.empty(); }
  /// Nothing passes a block. While the chat's line is open, the keys that it uses do not pass without Ctrl or Alt.
  bool canPerformKeyCombo(std::string_view combo) const;

 private:
  std::set<std::string> held_;
  int nextSourceId_ = 1;
};

HotkeyBlocks& hotkeyBlocks();

}  // namespace qn
