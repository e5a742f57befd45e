/*
 * Lays out the children of a block from top to bottom and returns the height they fill. Inline
 * children gather in a line box, which is placed when a widget no longer fits, at a break, before
 * a block child or at the end. Block children are placed at once, at a distance that comes from
 * the vertical margins that meet there. Margins that reach through an open edge of the container
 * are left out of its height; marginAbove and, once it is placed, marginBelow tell them to the
 * layout around it.
 */
#include <algorithm>
#include <ranges>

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
    int space = parts_.empty() || !PageLayout::isSpaced(widget) ? 0 : space_;
    // With 300 of room, a line that ends at 280, a blank of 4 and a word of 30 need 314, so the
    // word begins a new line. An empty line takes a widget of any width, since breaking would gain
    // nothing.
    if (!parts_.empty() && this->width() + space + margin.left + width + margin.right > room_.width) {
      filled = breakBefore(widget, width);
      space = 0;
    }
    const int height =
        rules.isBreak ? PageLayout::lineHeight(widget) : PageLayout::heightIn(widget, width, room_.height);
    // The line's width is measured again here, since breakBefore may have carried earlier words
    // into the new line, and this widget then stands behind them.
    parts_.push_back(
        {&widget, this->width() + space + margin.left, width, height, PageLayout::lineBaseline(widget, height)});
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
      const int feet = margin.top + part.baseline;
      above = std::max(above, feet);
      below = std::max(below, full - feet);
    }
    const int height = std::max(above + below, tallest);
    // With words 12 above and 4 below the baseline and a centred button of 40, the baseline moves
    // down by (40 - 16) / 2 = 12, to 24.
    above += std::max(centered - above - below, 0) / 2;  // words stand at the middle of a high button
    const int shift = static_cast<int>(align_ * std::max(room_.width - width(), 0));
    for (const Part& part : parts_) {
      const Borders& margin = part.widget->margin();
      int y = margin.top;
      switch (PageLayout::rules(*part.widget).vertical) {
        case CrossAlign::Baseline:
          y = above - part.baseline;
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
      PageLayout::put(*part.widget, {room_.x + shift + part.x, room_.y + y, part.width, part.height}, room_);
    }
    parts_.clear();
    room_.y += height;
    return height;
  }

  void moveTo(int y) { room_.y = y; }

 private:
  struct Part {
    Widget* widget;
    int x, width, height, baseline;
  };
  int width() const {
    return parts_.empty() ? 0 : parts_.back().x + parts_.back().width + parts_.back().widget->margin().right;
  }

  static bool isWord(const Widget& widget) {
    return !widget.text().empty() && PageLayout::rules(widget).display == DisplayKind::Inline;
  }

  /// Words without a blank between them, such as a coloured one and the full stop behind it, stay together.
  int breakBefore(const Widget& widget, int width) {
    std::size_t first = parts_.size();
    // For "see", a spaced "red" and now an unspaced full stop, the walk goes from index 2 to 1 and
    // ends there, since a blank stands before "red"; so "red" moves down with the full stop.
    for (const Widget* next = &widget; first > 0 && isWord(*next) && !PageLayout::isSpaced(*next); --first) {
      const Widget* before = parts_[first - 1].widget;
      if (!isWord(*before)) break;
      next = before;
    }
    // Either the whole line hangs together with the widget, or nothing in it does; both times the
    // line ends right before the widget.
    if (first == 0 || first == parts_.size()) return finish();
    std::vector<Part> taken(parts_.begin() + static_cast<std::ptrdiff_t>(first), parts_.end());
    const int start = taken[0].x - taken[0].widget->margin().left;
    if (this->width() - start + width > room_.width) return finish();
    parts_.resize(first);
    const int filled = finish();
    // Positions count from the line's left edge, so the carried words shift until the first one's
    // margin begins at 0.
    for (Part& part : taken) part.x -= start;
    parts_ = std::move(taken);
    return filled;
  }

  std::vector<Part> parts_;
  PageLayout::Room room_;
  double align_;
  int space_;
};

/// Vertical margins that meet: the greatest holds, less the greatest of the negative ones.
class Margin {
 public:
  Margin() = default;
  explicit Margin(int pixels) { meet(pixels); }
  void meet(int pixels) {
    greatest_ = std::max(greatest_, pixels);
    least_ = std::min(least_, pixels);
  }
  void meet(const Margin& other) {
    meet(other.greatest_);
    meet(other.least_);
  }
  // Margins of 10, 16 and -4 give 16 - 4 = 12. Both fields start at 0, so where no margin is
  // negative, the greatest alone is the result.
  int pixels() const { return greatest_ + least_; }

 private:
  int greatest_ = 0, least_ = 0;
};

/// Whether it is a block among blocks, so that margins inside it can meet those outside.
bool isOpen(const Widget& widget) {
  const auto isBlock = [](const Widget* w) {
    return w && hasPageLayout(*w) && PageLayout::rules(*w).display == DisplayKind::Block;
  };
  const BoxRules& rules = PageLayout::rules(widget);
  return isBlock(&widget) && isBlock(widget.parent()) && !rules.isInline && !rules.isAbsolute && !widget.isClipping();
}
bool isOpenAbove(const Widget& widget) { return isOpen(widget) && widget.padding().top == 0; }
bool isOpenBelow(const Widget& widget) {
  return isOpen(widget) && widget.padding().bottom == 0 && PageLayout::givenHeight(widget, -1) < 0;
}

/// Whether nothing in it holds the margins above and below it apart.
bool isHollow(const Widget& widget) {
  // One placed child that is inline, or not hollow itself, is enough to hold the margins apart; a
  // given height of 0 is not.
  return isOpenAbove(widget) && !PageLayout::isPicture(widget) && widget.padding().bottom == 0 &&
         PageLayout::givenHeight(widget, -1) <= 0 && widget.minimumSize().height == 0 &&
         !PageLayout::rules(widget).minimumHeight &&
         std::ranges::all_of(widget.children(), [](const Ref<Widget>& child) {
           return !PageLayout::isPlaced(*child) || (!PageLayout::rules(*child).isInline && isHollow(*child));
         });
}

/// All margins of a hollow widget meet, from above through its children to below.
void meetThrough(Margin& margin, const Widget& hollow) {
  margin.meet(hollow.margin().top);
  margin.meet(hollow.margin().bottom);
  for (const Ref<Widget>& child : hollow.children())
    if (PageLayout::isPlaced(*child)) meetThrough(margin, *child);
}

// Goes on through hollow children, whose margins all join, up to the first one that is not hollow,
// which adds its own margin by means of the given function. An inline child ends the search
// without adding one.
template <class Children>
void meetFirst(Margin& margin, const Children& children, Margin (*of)(const Widget&)) {
  for (const Ref<Widget>& child : children) {
    if (!PageLayout::isPlaced(*child)) continue;
    if (PageLayout::rules(*child).isInline) return;
    if (!isHollow(*child)) return margin.meet(of(*child));
    meetThrough(margin, *child);
  }
}

Margin marginAbove(const Widget& widget) {
  Margin margin(widget.margin().top);
  if (isOpenAbove(widget)) meetFirst(margin, widget.children(), &marginAbove);
  return margin;
}

/// Of a widget that is in its place.
Margin marginBelow(const Widget& widget) {
  Margin margin(widget.margin().bottom);
  // A least height that is not filled lies between the two.
  const int height = LayoutPass::box(widget).height;
  // With a least height of 50, a box of exactly 50 counts only its own margin, while in one of 80
  // the margins of its last children join.
  if (isOpenBelow(widget) && (height == 0 || height > PageLayout::boundHeight(widget, 0, -1)))
    meetFirst(margin, std::views::reverse(widget.children()), &marginBelow);
  return margin;
}

}  // namespace

int PageLayout::blocks(Widget& widget, const Room& room) {
  const BoxRules& own = rules(widget);
  int y = room.y;
  Margin margin;                       // below what is placed
  bool isAtTop = isOpenAbove(widget);  // what the first margins are is counted outside
  Line line(widget, room, own.textAlign);
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const BoxRules& its = rules(*child);
    if (its.isInline) {
      // Inline content ends a run of margins: the gap so far is added once and then cleared. At
      // the open top it is not added, since it is counted outside.
      y += isAtTop ? 0 : margin.pixels();
      margin = {};
      isAtTop = false;
      line.moveTo(y);
      y += line.add(*child);
      if (its.isBreak) y += line.finish();
      continue;
    }
    y += line.finish();
    const Borders& sides = child->margin();
    const int free = std::max(room.width - sides.left - sides.right, 0);
    int width = givenWidth(*child, room.width);
    if (width < 0)
      width = isPicture(*child)                                      ? naturalWidth(*child)
              : its.display == DisplayKind::Table || its.fitsContent ? fitWidth(*child, free)
                                                                     : free;
    width = boundWidth(*child, width, room.width);
    if (its.display == DisplayKind::Table) width = std::max(width, contentWidth(*child));
    int x = room.x + sides.left;
    // With 300 free and a width of 200, an auto margin on the left alone moves the child by 100,
    // and auto margins on both sides by 50.
    if (its.isMarginAutoLeft) x += std::max(free - width, 0) / (its.isMarginAutoRight ? 2 : 1);
    const int height = heightIn(*child, width, room.height);
    margin.meet(marginAbove(*child));
    const int gap = isAtTop ? 0 : margin.pixels();
    put(*child, {x, y + gap, width, height}, room);
    // A hollow child leaves y where it is, and its margins go on to meet those of the next child.
    // marginBelow reads the child's box, so the child must have been put into place before.
    if (isHollow(*child)) {
      margin.meet(marginBelow(*child));
    } else {
      y += gap + height;
      margin = marginBelow(*child);
      isAtTop = false;
    }
  }
  y += line.finish();
  // Through an open lower edge, the last margin is told by this widget's own marginBelow; adding
  // it here as well would count it twice.
  if (!isAtTop && !isOpenBelow(widget)) y += margin.pixels();
  return y - room.y;
}

}  // namespace qn
