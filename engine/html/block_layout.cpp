#include <algorithm>

#include "engine/html/page_layout.h"

namespace qn {

namespace {

/// What stands side by side between two blocks: words, pictures, buttons.
class Line {
 public:
  Line(const Widget& parent, const PageLayout::Room& room, double align) : room_(room), align_(align) {
    const Ref<Font> font = parent.looks().font ? parent.looks().font : Font::standard();
    space_ = (font->advance(' ') + 32) / 64;
  }

  /// Gives how much height was filled, when the widget had to begin a new line.
  int add(Widget& widget) {
    const BoxRules& rules = PageLayout::rules(widget);
    const Borders& margin = widget.margin();
    int width = PageLayout::givenWidth(widget, room_.width);
    if (width < 0) width = std::min(PageLayout::naturalWidth(widget), room_.width - margin.left - margin.right);
    width = PageLayout::boundWidth(widget, width, room_.width);
    int filled = 0;
    int space = parts_.empty() || !rules.isSpaced ? 0 : space_;
    if (!parts_.empty() && width_ + space + margin.left + width + margin.right > room_.width) {
      filled = finish();
      space = 0;
    }
    const int height = PageLayout::heightAt(widget, width, PageLayout::givenHeight(widget, room_.height));
    parts_.push_back({&widget, width_ + space + margin.left, width, height});
    width_ += space + margin.left + width + margin.right;
    return filled;
  }

  /// Puts the line into its place; the next one begins below.
  int finish() {
    if (parts_.empty()) return 0;
    int above = 0, below = 0, tallest = 0;
    for (const Part& part : parts_) {
      const Borders& margin = part.widget->margin();
      const int full = margin.top + part.height + margin.bottom;
      tallest = std::max(tallest, full);
      if (PageLayout::rules(*part.widget).vertical != Across::Baseline) continue;
      const int feet = margin.top + PageLayout::baseline(*part.widget, part.height);
      above = std::max(above, feet);
      below = std::max(below, full - feet);
    }
    const int height = std::max(above + below, tallest);
    const int shift = static_cast<int>(align_ * std::max(room_.width - width_, 0));
    for (const Part& part : parts_) {
      const Borders& margin = part.widget->margin();
      int y = margin.top;
      switch (PageLayout::rules(*part.widget).vertical) {
        case Across::Baseline:
          y = above - PageLayout::baseline(*part.widget, part.height);
          break;
        case Across::Center:
          y += (height - part.height - margin.top - margin.bottom) / 2;
          break;
        case Across::End:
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

}  // namespace

int PageLayout::blocks(Widget& widget, const Room& room) {
  const BoxRules& own = rules(widget);
  int y = room.y, marginBelow = 0;
  Line line(widget, room, own.textAlign);
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const BoxRules& its = rules(*child);
    if (its.isInline) {
      y += std::exchange(marginBelow, 0);
      line.moveTo(y);
      y += line.add(*child);
      if (its.isBreak) y += line.finish();
      continue;
    }
    y += line.finish();
    const Borders& margin = child->margin();
    // Of two margins that meet, the larger one holds.
    y += std::max(marginBelow, margin.top);
    marginBelow = margin.bottom;
    const int free = std::max(room.width - margin.left - margin.right, 0);
    int width = givenWidth(*child, room.width);
    if (width < 0) width = its.display == DisplayKind::Table ? std::min(naturalWidth(*child), free) : free;
    width = boundWidth(*child, width, room.width);
    int x = room.x + margin.left;
    if (its.isMarginAutoLeft) x += std::max(free - width, 0) / (its.isMarginAutoRight ? 2 : 1);
    const int height = heightAt(*child, width, givenHeight(*child, room.height));
    put(*child, {x, y, width, height});
    y += height;
  }
  y += line.finish() + marginBelow;
  return y - room.y;
}

}  // namespace qn
