#include <algorithm>

#include "engine/html/page_layout.h"

namespace qn {

namespace {

/// A line box: the words, pictures and buttons that stand side by side.
class Line {
 public:
  Line(const Widget& parent, const PageLayout::Room& room, double align)
      : room_(room), align_(align), space_(PageLayout::blankWidth(parent)) {}

  /// Gives how much height was filled, when the widget had to begin a new line.
  int add(Widget& widget) {
    const BoxRules& rules = PageLayout::rules(widget);
    const Borders& margin = widget.margin();
    int width = PageLayout::givenWidth(widget, room_.width);
    if (width < 0) width = PageLayout::fitWidth(widget, std::max(room_.width - margin.left - margin.right, 0));
    width = PageLayout::boundWidth(widget, width, room_.width);
    int filled = 0;
    int space = parts_.empty() || !rules.isSpaced ? 0 : space_;
    if (!parts_.empty() && width_ + space + margin.left + width + margin.right > room_.width) {
      filled = finish();
      space = 0;
    }
    const int height = PageLayout::heightIn(widget, width, room_.height);
    parts_.push_back({&widget, width_ + space + margin.left, width, height});
    width_ += space + margin.left + width + margin.right;
    return filled;
  }

  /// Puts the line into its place; the next one begins below.
  int finish() {
    if (parts_.empty()) return 0;
    int above = 0, below = 0, tallest = 0, centered = 0;
    for (const Part& part : parts_) {
      const Borders& margin = part.widget->margin();
      const int full = margin.top + part.height + margin.bottom;
      tallest = std::max(tallest, full);
      const CrossAlign vertical = PageLayout::rules(*part.widget).vertical;
      if (vertical == CrossAlign::Center) centered = std::max(centered, full);
      if (vertical != CrossAlign::Baseline) continue;
      const int feet = margin.top + PageLayout::baseline(*part.widget, part.height);
      above = std::max(above, feet);
      below = std::max(below, full - feet);
    }
    const int height = std::max(above + below, tallest);
    above += std::max(centered - above - below, 0) / 2;  // words stand at the middle of a high button
    const int shift = static_cast<int>(align_ * std::max(room_.width - width_, 0));
    for (const Part& part : parts_) {
      const Borders& margin = part.widget->margin();
      int y = margin.top;
      switch (PageLayout::rules(*part.widget).vertical) {
        case CrossAlign::Baseline:
          y = above - PageLayout::baseline(*part.widget, part.height);
          break;
        case CrossAlign::Center:
          y += (height - part.height - margin.top - margin.bottom) / 2;
          break;
        case CrossAlign::End:
          y = height - part.height - margin.bottom;
          break;
        default:
          break;
      }
      PageLayout::put(*part.widget, {room_.x + shift + part.x, room_.y + y, part.width, part.height});
    }
    parts_.clear();
    width_ = 0;
    room_.y += height;
    return height;
  }

  void moveTo(int y) { room_.y = y; }

 private:
  struct Part {
    Widget* widget;
    int x, width, height;
  };
  std::vector<Part> parts_;
  PageLayout::Room room_;
  double align_;
  int space_, width_ = 0;
};

/// Margin collapsing: the larger of two margins counts, and a negative one is subtracted.
int meet(int a, int b) { return std::max({a, b, 0}) + std::min({a, b, 0}); }

/// Whether the margin of a block's first or last child collapses through the block's edge.
bool marginCollapsesThrough(const Widget& widget, bool isTop) {
  const Widget* parent = widget.parent();
  auto isBlock = [](const Widget& w) {
    return w.layout() == PageLayout::the().get() && PageLayout::rules(w).display == DisplayKind::Block;
  };
  const BoxRules& rules = PageLayout::rules(widget);
  if (!parent || !isBlock(widget) || !isBlock(*parent) || rules.isInline || rules.isAbsolute || widget.isClipping())
    return false;
  if (isTop) return widget.padding().top == 0;
  return widget.padding().bottom == 0 && PageLayout::givenHeight(widget, 0) < 0 && widget.minimumSize().height == 0 &&
         !rules.minimumHeight;
}

int marginAbove(const Widget& widget) {
  const int own = widget.margin().top;
  if (!marginCollapsesThrough(widget, true)) return own;
  const auto& children = widget.children();
  const auto first = std::ranges::find_if(children, [](const auto& child) { return PageLayout::isPlaced(*child); });
  return first == children.end() || PageLayout::rules(**first).isInline ? own : meet(own, marginAbove(**first));
}

int marginBelow(const Widget& widget) {
  const int own = widget.margin().bottom;
  if (!marginCollapsesThrough(widget, false)) return own;
  const auto& children = widget.children();
  const auto last =
      std::find_if(children.rbegin(), children.rend(), [](const auto& child) { return PageLayout::isPlaced(*child); });
  return last == children.rend() || PageLayout::rules(**last).isInline ? own : meet(own, marginBelow(**last));
}

}  // namespace

int PageLayout::blocks(Widget& widget, const Room& room) {
  const BoxRules& own = rules(widget);
  int y = room.y;
  int below = 0;                                          // the pending margin, to be collapsed with the next
  bool isOutside = marginCollapsesThrough(widget, true);  // the first margin: the parent counts it
  bool isEmpty = false;                                   // the previous block was empty
  Line line(widget, room, own.textAlign);
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const BoxRules& its = rules(*child);
    if (its.isInline) {
      y += std::exchange(below, 0);
      line.moveTo(y);
      y += line.add(*child);
      if (its.isBreak) y += line.finish();
      isOutside = false;
      continue;
    }
    y += line.finish();
    const Borders& margin = child->margin();
    const int free = std::max(room.width - margin.left - margin.right, 0);
    int width = givenWidth(*child, room.width);
    if (width < 0) width = its.display == DisplayKind::Table || its.fitsContent ? fitWidth(*child, free) : free;
    width = boundWidth(*child, width, room.width);
    if (its.display == DisplayKind::Table) width = std::max(width, contentWidth(*child));
    int x = room.x + margin.left;
    if (its.isMarginAutoLeft) x += std::max(free - width, 0) / (its.isMarginAutoRight ? 2 : 1);
    const int height = heightIn(*child, width, room.height);
    const int above = meet(below, marginAbove(*child));
    const int gap = std::exchange(isOutside, false) ? 0 : above;
    put(*child, {x, y + gap, width, height});
    // An empty block's top and bottom margins collapse too.
    isEmpty = height == 0 && gap >= 0;
    below = isEmpty ? meet(gap, marginBelow(*child)) : marginBelow(*child);
    if (!isEmpty) y += gap + height;
  }
  y += line.finish();
  if (isEmpty || !marginCollapsesThrough(widget, false)) y += below;
  return y - room.y;
}

}  // namespace qn
