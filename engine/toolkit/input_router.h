#pragma once

#include "engine/toolkit/widget.h"

namespace qn {

/// Brings the window's mouse and keys to the widgets: to the innermost one under the pointer or with the focus, then to
/// its ancestors until one answers true. Above this stand four overrides: a drag, a grab of the mouse, a grab of the
/// keyboard, and a lock of all input to one window.
class InputRouter : public Object {
  OBJECT(InputRouter)
 public:
  static InputRouter& the();

  /// Every mouse event of the window goes to this widget first, until it is released or destroyed. Its descendants hear
  /// theirs before it; what it answers with false goes on as if nothing were grabbed.
  void grabMouse(Widget& widget);
  void releaseMouse(Widget& widget);
  Widget* mouseGrabber() const { return mouseGrabber_.get(); }
  void grabKeyboard(Widget& widget);
  void releaseKeyboard(Widget& widget);

  /// Mouse and keys reach only this widget, what is inside it, and windows opened later. Locks nest.
  void lockInput(Widget& widget);
  void unlockInput(Widget& widget);

  Widget* draggedWidget() const { return dragged_.get(); }
  /// One widget passes its running drag on to another.
  void passDrag(Widget& to);

  /// The innermost visible widget at a point; itself on its empty part, none outside.
  static Widget* widgetAt(Widget& in, Point point, bool phantoms = false);
  /// All descendants there, topmost first; margins count with the flag.
  static std::vector<Widget*> widgetsAt(Widget& in, Point point, bool withMargins = false);

 private:
  Weak<Widget> mouseGrabber_, keyboardGrabber_, dragged_;
};

}  // namespace qn
