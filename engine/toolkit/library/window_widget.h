#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// A window of the interface: its text is the title, the player drags it about inside its parent, and it comes to the
/// front with the focus. Tab and Shift+Tab go through its text fields, and the bars that take a typed number, in
/// reading order.
class WindowWidget : public Widget {
  OBJECT(WindowWidget)
 public:
  WindowWidget();

  /// A block on the game's hotkeys that lasts as long as the window: its operation "release" is called as it ends.
  const Value& hotkeyBlock() const { return hotkeyBlock_; }
  void setHotkeyBlock(Value block) { hotkeyBlock_ = std::move(block); }

  /// It asks the player something, or tells him what he must not miss: see showOnTop(). For half a second after that it
  /// is deaf to clicks and Enter, which were meant for something else. When it has come by itself, or another window
  /// has closed that may have covered it, it is deaf to all keys for as long.
  bool isQuestion() const { return isQuestion_; }
  void setQuestion(bool on) { isQuestion_ = on; }
  bool takesPresses() const override;

  bool takesKeys() const;
  void ignoreKeysForNow();

  /// For a dialog that has just been made: a click on the window from which it was opened does not hide it.
  void stayOverOpener();

  /// For one that floats, whenever the client's window changes its size: it is pushed inside, and goes back to where it
  /// was left as soon as there is room.
  void stayInside();

  // The bare keys, pressed anew: a key that is held says nothing more. With a handler, the window keeps the key to
  // itself.
  Signal<"onEnter", WindowWidget&> enterPressed;
  Signal<"onEscape", WindowWidget&> escapePressed;

 protected:
  bool onMousePress(Point point, MouseButton button) override;
  bool onKeyPress(int key, int modifiers, int ticks) override;
  void onFocusChange(bool focused, FocusReason reason) override;
  bool onDragEnter(Point point) override;
  void onDragMove(Point point, Point moved) override;
  void onDestroy() override;

 private:
  friend void showOnTop(Widget& window, Widget* field);
  void raiseWithDialogs();
  std::vector<Widget*> fieldsInReadingOrder() const;
  bool stepThroughFields(int step);

  Point grip_;               // where in the window the mouse holds it
  Point leftAt_, pushedTo_;  // in its parent
  Value hotkeyBlock_ = false;
  bool isQuestion_ = false;
  std::int64_t clicksFrom_ = 0, keysFrom_ = 0;  // until then it is deaf to them, in milliseconds of the clock
  std::vector<Weak<WindowWidget>> dialogs_;
};

/// Shows a window above all others, and gives it the keys: in this field, if one is named. When it comes by itself, and
/// not while the player's own click or key is heard, a question takes them only outside of the main view, and any other
/// window unless a line has been begun and a key was pressed since the last click.
void showOnTop(Widget& window, Widget* field = nullptr);

}  // namespace qn
