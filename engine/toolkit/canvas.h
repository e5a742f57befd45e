#pragma once

#include <vector>

#include "engine/toolkit/widget.h"

namespace qn {

/// The interface's quads from the last frame, in the order of the widgets: a change repaints only what changed, in
/// place. Removed widgets leave empty quads, which are compacted once there are many.
class Canvas {
 public:
  static Canvas& the();

  /// The widget looks different from the next frame on, alone or with all that is inside it.
  void repaint(Widget& widget, bool withChildren);
  /// Erases its quads, since it was hidden or has moved among its siblings.
  void blank(Widget& widget);

  /// Whether something waits to be painted.
  bool isDue() const { return !due_.empty(); }
  /// All of the interface as it looks now.
  const Quads& paint();
  /// Widgets that draw themselves, in their order, and how many vertices come before each.
  std::vector<std::pair<std::size_t, Ref<Widget>>> selfDrawn();

  /// Whether each widget is painted with its outline, from its next painting on.
  bool hasOutlines() const { return outlines_; }
  void setOutlines(bool on) { outlines_ = on; }

 private:
  /// The state that a widget inherits from its ancestors while it is painted.
  struct Surroundings {
    bool arePainted = true;
    std::size_t start = 0;  // of its parent's quads
    Rect clip{-100'000, -100'000, 200'000, 200'000};
    double opacity = 1;
  };
  static Surroundings around(const Widget& widget);
  void paintBranch(Painter& painter, Quads& out, Widget& widget, Point parentsOrigin);
  void paintOver(Painter& painter, Widget& widget, const Rect& place) const;
  void update(Widget& widget, bool withChildren);
  /// Puts the fresh quads in the place of `length` vertices; gives how many vertices came in.
  std::size_t replace(std::size_t at, std::size_t length);
  static void widen(Widget& widget, std::size_t by);
  void clearOut(std::size_t at, std::size_t length);

  Quads quads_, fresh_;
  std::size_t blanks_ = 0;
  std::vector<Ref<Widget>> due_;
  std::vector<Weak<Widget>> selfDrawn_;
  bool outlines_ = false;
};

}  // namespace qn
