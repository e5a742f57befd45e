#pragma once

#include "engine/toolkit/text_edit.h"
#include "modules/game_console/chat_tabs.h"

namespace qn::game_console {

/// The chat's line, with its history and its mode: whether letters are typed or walk. It shows what was begun in the
/// current tab.
class ChatInput {
 public:
  ChatInput(Object* owner, Widget& panel, ChatTabs& tabs);

  TextEdit& edit() const { return edit_; }
  /// With the cursor at its end.
  void setText(const std::string& text);
  /// From a window, too.
  void takeKeys() { needed(edit_.parent()).focus(); }
  /// Writes it at the cursor, unless it stands before that already. He goes on writing there.
  void insertText(const std::string& text);
  void showLineOf(ChatTab& tab);
  ChatTab& tab() const { return needed(tab_.get()); }

  // The player chooses by the button whether he writes or his letters walk. In force from the start of a game on.

  bool isOpen() const { return edit_.isShown(); }
  void toggle();
  void applyChoice() { setOpen(!prefersWalking_); }
  /// Opens or closes the input, whatever the chosen mode.
  void setOpen(bool on);
  /// True when it begins a line: it has opened the chat, or that was still open for now. Then it does nothing else.
  bool pressEnter();
  /// True when it has ended the writing, and has dropped what stood there.
  bool pressEscape();
  /// With "returnDisablesChat", a chat that Enter has opened closes.
  void lineSent();
  /// His letters walk again, if that is his choice.
  void endForNow();

  const std::vector<std::string>& history() const { return history_; }
  void remember(const std::string& line);
  /// Shows a line that was sent: 1 goes to an older one, -1 to a newer, and at last back to what was being written.
  void recall(int step);

  /// Counts from 1, as sayModes() does for scripts.
  int sayMode() const { return sayMode_; }
  /// The next one when none is given.
  void setSayMode(std::optional<int> mode);

  /// Each change is saved at once.
  void load();

 private:
  void loadHistory();
  bool isForNow() const { return prefersWalking_ && isOpen(); }
  void showChoice();

  Weak<ChatTab> tab_;  // whose line it shows
  TextEdit& edit_;
  Widget &toggle_, &sayModeButton_;
  bool prefersWalking_ = false;       // the setting "wasdMode"
  std::vector<std::string> history_;  // oldest first
  int sayMode_ = 0;
};

constexpr const char* kSettingsNode = "game_console";

}  // namespace qn::game_console
