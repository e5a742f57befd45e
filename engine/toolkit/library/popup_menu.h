#pragma once

#include <functional>
#include <optional>

#include "engine/toolkit/widget.h"

namespace qn {

class ScrollArea;

/// A context menu. It is made, filled, shown once, and gone when the player has chosen or turned to something else:
///
///     auto menu = Widget::create<PopupMenu>("PopupMenu");
///     menu->addOption(tr("Look"), [this] { look(); }, "Shift+Click");
///     menu->addSeparator();
///     menu->display();
///
/// Its entries take their styles from its own style's name: "PopupMenuButton", "PopupMenuShortcutLabel" and so on. They
/// scroll when they need more height than the window has.
class PopupMenu : public Widget {
  OBJECT(PopupMenu)
 public:
  using Action = std::function<void()>;

  PopupMenu();

  /// The menu is gone when the action runs. Disabled, the option is there to be read.
  Widget& addOption(const std::string& text, Action chosen, const std::string& shortcut = {}, bool disabled = false);
  void addSeparator();
  /// A line that cannot be chosen.
  void addText(const std::string& text);
  Widget& addCheckBox(const std::string& text, bool checked, std::function<void(bool)> changed);

  /// At the mouse when no point is given. A menu without entries is destroyed instead, as is one that finds the mouse
  /// grabbed, such as by another menu: false.
  bool display(std::optional<Point> at = {});
  /// There is room for this height and no more.
  virtual void letScroll(int height);

  /// It belongs to the game, and ends with it.
  void setGameMenu(bool on) { isGameMenu_ = on; }
  /// For whoever ends the game.
  static void closeGameMenu();

 protected:
  void onDestroy() override;
  void onGeometryChange(const Rect& now, const Rect& before) override;
  bool onMousePress(Point point, MouseButton button) override;
  bool onKeyDown(int key, int modifiers) override;

  /// What holds the entries.
  virtual Widget& list() { return *this; }
  virtual std::string separatorStyle() const { return "HorizontalSeparator"; }
  virtual int roomBesideList() { return 0; }
  /// Of a menu with options.
  virtual int leastWidth() const { return 190; }
  /// A "scrollArea" and a "scrollBar" beside it, which fill the menu.
  ScrollArea& addScrollArea();

 private:
  /// Widens the menu for an entry with its text and so much more.
  void widenFor(const Widget& entry, int more, int least = 0);

  static inline Weak<PopupMenu> shown_;

  bool isGameMenu_ = false;
  int widest_ = 0;
};

}  // namespace qn
