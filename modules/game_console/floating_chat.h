#pragma once

#include "modules/game_console/chat_tabs.h"

namespace qn::game_console {

/// The chat in the full view, where it lies over the map: the player may move it, or hide it behind two buttons. One
/// brings it back; the other shows the bare lines of the current tab, through which he sees and clicks.
class FloatingChat {
 public:
  FloatingChat(Object* owner, Widget& panel, ChatTabs& tabs);

  void setFullView(bool on);
  /// Whether it stays where it is.
  void setPinned(bool on);
  void setHidden(bool on);
  bool isHidden() const { return hide_.isChecked(); }
  void setSeeThrough(bool on);

 private:
  void createButtons();

  Object* owner_;
  Widget &panel_, &pin_, &hide_;
  ChatTabs& tabs_;
  bool isFullView_ = false;
  Weak<Widget> buttons_;
  Weak<LineView> bareLines_;
};

}  // namespace qn::game_console
