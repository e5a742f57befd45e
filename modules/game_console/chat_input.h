#pragma once

#include "engine/toolkit/text_edit.h"

namespace qn::game_console {

/// The chat's input line, with its history and its mode: whether letters are typed or walk.
class ChatInput {
 public:
  ChatInput(Object* owner, Widget& panel);

  TextEdit& edit() const { return edit_; }
  /// With the cursor at its end.
  void setText(const std::string& text);

  // The player's choice is "wasdMode". It is in force from the start of a game on.

  bool isOpen() const { return edit_.isShown(); }
  bool prefersWalking() const { return prefersWalking_; }
  void toggle();
  void applyChoice() { setOpen(!prefersWalking_); }
  /// Opens or closes the input, whatever the chosen mode.
  void setOpen(bool on);
  void pressEnter();
  void pressEscape();
  /// A chat that Enter has opened for one line closes.
  void lineSent();

  const std::vector<std::string>& history() const { return history_; }
  void remember(const std::string& line);
  /// Shows a line that was sent: 1 goes to an older one, -1 to a newer.
  void recall(int step);

  /// Counts from 1, as sayModes() does for scripts.
  int sayMode() const { return sayMode_; }
  /// The next one when none is given.
  void setSayMode(std::optional<int> mode);

  void load();
  void save() const;

 private:
  void showChoice();

  TextEdit& edit_;
  Widget &toggle_, &sayModeButton_;
  bool prefersWalking_ = false;
  bool isForOneLine_ = false;
  std::vector<std::string> history_;  // oldest first
  std::size_t recalled_ = 0;          // 1 is the newest
  int sayMode_ = 0;
};

constexpr const char* kSettingsNode = "game_console";

}  // namespace qn::game_console
