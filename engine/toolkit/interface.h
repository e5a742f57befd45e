#pragma once

#include "engine/graphics/png.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// The interface as a whole: brings the window's input to the widgets, and the widgets' looks to the window. Scripts
/// know it as g_widgets, with the operations of LayoutLoader and InputRouter.
class Interface : public Object {
  OBJECT(Interface)
 public:
  static Interface& the();

  /// From now on the widgets are shown in this window, which is open.
  void showIn(Window& window);
  /// Settles all geometry and paints what changed: what the next frame shows.
  const Quads& paint();
  /// Lays out every text and paints everything anew: fonts, pictures or the scale have changed.
  void refresh();
  /// Only the texts of one widget and what is in it: for one that stood nowhere meanwhile.
  static void refreshTexts(Widget& widget);

  /// A screenshot of the window, or of one view that draws itself, without what lies over it. Its alpha is meaningless.
  /// A part is in window units. Empty while there is nothing to see.
  Picture screenshot(Widget* alone = nullptr, Rect part = {});

  /// Shows where every widget is.
  bool hasDebugOutlines() const;
  void setDebugOutlines(bool on);

 private:
  void draw(Window& window);
};

}  // namespace qn
