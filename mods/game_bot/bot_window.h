#pragma once

#include "engine/base/log.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/tab_bar.h"

namespace qn::game_bot {

/// What the bot's window shows: the sets to choose from, the status line, a set's tabs and its latest messages.
class BotWindow {
 public:
  /// The handlers that it connects end with the owner.
  BotWindow(Object* owner, MiniWindow& window);

  Widget& contents() const { return *contents_; }
  ComboBox& setList() const { return *setList_; }
  Widget& enableButton() const { return *enableButton_; }
  TabBar& tabs() const { return *tabs_; }

  void showEnabled(bool on);
  void showStatus(const std::string& text, bool isError = false);
  void hideStatus() { status_->hide(); }

  void addMessage(LogLevel level, const std::string& text);
  /// One at a time.
  void dropOldMessage();
  /// The latest one stays, for a player who is away, in place of the one that was kept before.
  void keepLatestMessage();
  void dropKeptMessage();

  /// Shares the width among the tabs, in as few rows as their names allow. The one that was chosen before clear() is
  /// chosen again.
  void fitTabs();
  /// Takes away the tabs with all that is in them, and the messages.
  void clear();

 private:
  void limitTexts();
  Ref<Widget> oldestMessage() const;  // without the kept one

  Ref<Widget> contents_, enableButton_, status_;
  Ref<ScrollArea> messages_;
  Ref<ComboBox> setList_;
  Ref<TabBar> tabs_;
  Weak<Widget> keptMessage_;
  std::string chosenTab_;  // until a tab of this name is there again
};

}  // namespace qn::game_bot
