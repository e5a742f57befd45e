#pragma once

#include "modules/game_console/chat_tabs.h"

namespace qn::game_console {

/// A second tab to read, at the right of the current one. It is another view of that tab's lines, which stay when the
/// tab is closed.
class ReadOnlyHalf {
 public:
  ReadOnlyHalf(Object* owner, Widget& panel, ChatTabs& tabs);

  bool isOpen() const { return half_.isShown(); }
  /// None while it is closed, or when that tab is.
  ChatTab* tab() const { return isOpen() ? tabs_.named(name_) : nullptr; }
  void show(ChatTab& tab);
  /// It stays open, and shows no tab.
  void clear();
  void close();

  LineView& view() const { return view_; }
  Widget& button() const { return button_; }

 private:
  void showLines(Ref<ChatLines> lines);
  void setOpen(bool on);

  ChatTabs& tabs_;
  Widget &content_, &half_, &button_;
  LineView& view_;
  std::string name_;
};

}  // namespace qn::game_console
