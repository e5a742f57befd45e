#pragma once

#include <vector>

#include "engine/toolkit/widget.h"

namespace qn {

/// Deferred layout: many changes cost one pass.
///
/// A change only marks the widget whose children need layout. The pass runs when a rectangle is asked for or a frame is
/// drawn: parents before their children, and without running any handler. Afterwards the widgets get their geometry
/// events.
class LayoutPass {
 public:
  static bool isDue() { return !due_.empty(); }
  static bool isOnlyDue(const Widget& parent) { return due_.size() == 1 && due_[0].get() == &parent; }
  static void add(Widget& parent) { due_.emplace_back(&parent); }
  static void settle();
  /// Gives a widget without anchors or a layout its own position and size, and notifies it.
  static void placeFree(Widget& widget);

  // For layouts, during a pass. Coordinates are those of the parent.

  static Rect inside(const Widget& widget);
  /// Its preferred size, including a text that it fits to; -1: none.
  static Size ownSize(const Widget& widget);
  /// The same without its text.
  static Size wish(const Widget& widget) { return widget.form_.size; }
  /// The size that it gets when it is given this width and height, or may choose (-1).
  static Size sizeOf(Widget& widget, int width, int height);
  static const Rect& box(const Widget& widget) { return widget.box_; }
  static void put(Widget& widget, const Rect& box);
  /// The height of its text when it is this wide, or its width on as few lines as it has (0).
  static Size textFit(const Widget& widget, int width) { return widget.textFit(width); }
  /// Nothing has changed inside it since its children were placed.
  static bool isArranged(const Widget& widget) { return widget.isArranged_; }
  /// The number of the present pass.
  static unsigned pass() { return pass_; }

 private:
  static void arrange(Widget& widget);
  static void putAsWished(Widget& widget);
  static void placeChildren(Widget& widget);
  static bool placeAllAnchored(Widget& parent);
  static bool placeAnchored(Widget& parent, std::size_t position);
  static void fit(Widget& widget, int length);
  static Size bounded(const Widget& widget, Size size);
  static void tell();

  static inline std::vector<Ref<Widget>> due_;
  static inline std::vector<Ref<Widget>> changed_;   // their geometry events are pending
  static inline std::vector<Ref<Widget>> arranged_;  // their children were placed
  static inline bool isArranging_ = false;
  static inline int telling_ = 0;  // how many of its calls are under way, each from a handler of the one before
  static inline bool hasGivenUp_ = false;
  static inline unsigned pass_ = 0;
};

}  // namespace qn
