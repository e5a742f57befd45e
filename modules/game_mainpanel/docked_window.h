#pragma once

#include "engine/toolkit/library/mini_window.h"

namespace qn {

/// A mini window of the side columns with its toolbar button and its key. Each character finds it as he left it, and it
/// leaves the screen when the game ends.
///
/// A module that is one such window derives from SideWindow. One that has them beside other windows makes them itself:
///
///     tracker_ = DockedWindow::create(this, {.layout = "tracker", .buttonId = "trackerButton", ...});
class DockedWindow : public Object {
 public:
  struct Description {
    std::string layout;    // its main widget is a MiniWindow with an id that no other window has
    std::string buttonId;  // none: it has no button
    std::string tooltip;   // translated; the key in force is added to it
    std::string icon;
    std::optional<double> index;  // see BarButton
    std::string keyName;          // as players read it among the keys for "Windows"; none: it has no key
    const char* key = "";
    bool isOpenAtFirst = false;  // for a character who has never had it
  };
  /// The buttons that a title bar has only when they are asked for.
  enum class TitleButton { Menu, NewWindow, Filter };

  /// Window, button and key end with the owner. Throws when the layout cannot be loaded.
  static Ref<DockedWindow> create(Object* owner, const Description& description);
  /// The same for a window that has been loaded without a parent.
  static Ref<DockedWindow> create(Object* owner, const Description& description, MiniWindow& window);
  void destroy() override;

  MiniWindow& window() const { return *window_; }
  /// None without a toolbar.
  Widget* button() const { return button_.get(); }
  /// The action is given the place of the click.
  Widget& addTitleButton(TitleButton which, std::function<void(Point)> action);

  /// On the screen: a column that is too full may hide it for a while.
  bool isOpen() const { return window_->isShown(); }
  /// Where it was, else in a column with room. Nothing happens outside a game.
  void open();
  /// For a message that nobody has asked for; see MiniWindow.
  void openWhenThereIsRoom();
  void close() { window_->close(); }
  void toggle() { window_->isVisible() ? close() : open(); }
  /// Whatever has opened or closed it: the player, a full column, the start or the end of a game.
  Signal<"onOpenChange", bool> openChanged;

 private:
  void setUp(const Description& description);
  bool canOpen() const;
  void restoreSoon();
  void restore();
  void putAway();

  Ref<MiniWindow> window_;
  Weak<Widget> button_;
  bool isOpenAtFirst_ = false;
  int usualHeight_ = 0;
};

}  // namespace qn
