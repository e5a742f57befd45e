/*
 * Lays out the children of a flexible row or column. Lengths are taken along a main and a cross
 * axis, and isColumn_ decides which of them is the width, so that one course serves both
 * directions. place() gathers the children into lines, fits their lengths to the room, measures
 * each line across, hands out what is free between the lines, and puts the items down. The steps
 * build on each other: heights in a row follow from the final widths, and the box's baseline from
 * the final places.
 */
#include <algorithm>

#include "engine/html/page_layout.h"

namespace qn {

namespace {

constexpr int kEndless = 1'000'000;

/// A flex item. The main axis is the one along which the items follow each other: a row's is horizontal.
struct Item {
  // itemOf() fills the members from here to growsBelow by position, so its two lists depend on
  // their order.
  Widget* widget;
  const BoxRules* rules;
  int before, after;             // margins on the main axis
  int above, below;              // and on the other one
  bool growsBefore, growsAfter;  // those of "auto"
  bool growsAbove, growsBelow;
  int basis = 0, padding = 0;                  // what it asks for, and the part of it that cannot shrink
  int least = 0, most = kEndless, length = 0;  // what it gets, between these
  int across = 0;                              // its size on the other axis
  int baseline = 0;                            // from its upper margin
  Rect box;                                    // where it stands
};

struct Line {
  std::vector<Item> items;
  int across = 0;
  int baseline = 0, below = 0;  // of the items that stand on it: how much lies above and below
};

// Three items of 50 with a gap of 10 take 170. The empty case stands apart because size() - 1
// would wrap round.
int total(const std::vector<Item>& items, int gap) {
  int length = items.empty() ? 0 : gap * static_cast<int>(items.size() - 1);
  for (const Item& item : items) length += item.before + item.length + item.after;
  return length;
}

/// Resolves the flexible lengths: grows or shrinks the items to fill the room. An item that reaches its minimum or
/// maximum is frozen, and the rest is distributed again.
void share(std::vector<Item>& items, int room, int gap) {
  const bool grows = total(items, gap) < room;
  auto factor = [&](const Item* item) { return grows ? item->rules->grow : item->rules->shrink; };
  // Shrinking is weighted by the size without padding: with equal factors, an item of 200 gives up
  // twice as much as one of 100.
  auto weight = [&](const Item* item) {
    return grows ? item->rules->grow : item->rules->shrink * (item->basis - item->padding);
  };
  // Only these may change. An item that its limits already hold back from the way the line has to
  // go, such as one cut to its maximum while the line grows, keeps its length and counts as frozen
  // from the start.
  std::vector<Item*> open;
  for (Item& item : items)
    if (factor(&item) > 0 && (grows ? item.basis <= item.length : item.basis >= item.length)) open.push_back(&item);
  for (Item* item : open) item->length = item->basis;
  const double first = room - total(items, gap);
  while (!open.empty()) {
    double free = room - total(items, gap), factors = 0, weights = 0;
    for (const Item* item : open) factors += factor(item), weights += weight(item);
    // Flex factors that add up to less than 1 leave some space unused.
    if (factors < 1 && std::abs(first * factors) < std::abs(free)) free = first * factors;

    std::vector<int> wanted;
    // The running sum is rounded, not each part, so that no pixel gets lost: 100 among three equal
    // items gives 33, 34 and 33.
    double due = 0;
    int given = 0, excess = 0;
    for (Item* item : open) {
      due += weights > 0 ? free * weight(item) / weights : 0;
      const int part = static_cast<int>(std::lround(due)) - given;
      given += part;
      wanted.push_back(item->basis + part);
      item->length = std::max(std::min(wanted.back(), item->most), item->least);
      excess += item->length - wanted.back();
    }
    if (excess == 0) return;
    std::size_t at = 0;
    // If the minimums added more than the maximums took away, the items at their minimum are
    // frozen, else those at their maximum. Three items of basis 0 and factor 1 in 300, one with a
    // minimum of 150, want 100 each; that one is frozen, and the others get 75 in the next round.
    // Each round freezes at least one item, so the loop ends.
    std::erase_if(open, [&](const Item* item) {
      const int beyond = item->length - wanted[at++];
      return excess > 0 ? beyond > 0 : beyond < 0;
    });
    for (Item* item : open) item->length = item->basis;
  }
}

/// Where the first of several begins, and how much more than the gap lies between two, for this much free space.
std::pair<double, double> spread(FlexJustify along, bool isReversed, double free, std::size_t count) {
  // Places count from the side where the items begin. In reverse order, Start is the far end from
  // there, so it lies beyond the free space, whereas FlexStart stays at 0.
  const double parts = static_cast<double>(count), start = isReversed ? free : 0;
  switch (along) {
    case FlexJustify::FlexStart:
      return {0, 0};
    case FlexJustify::FlexEnd:
      return {free, 0};
    case FlexJustify::Start:
      return {start, 0};
    case FlexJustify::End:
      return {free - start, 0};
    case FlexJustify::Center:
      return {free / 2, 0};
    case FlexJustify::Between:
      return {0, free > 0 && count > 1 ? free / (parts - 1) : 0};
    case FlexJustify::Around:
      // Free space of 60 for three items puts 10 before the first and 20 between two. Without free
      // space the items begin at `start`.
      return free > 0 ? std::pair(free / parts / 2, free / parts) : std::pair(start, 0.0);
    case FlexJustify::Evenly:
      return free > 0 ? std::pair(free / (parts + 1), free / (parts + 1)) : std::pair(start, 0.0);
  }
  return {0, 0};
}

/// Places the children of a flexible row or column.
class FlexLayout {
 public:
  FlexLayout(const Widget& widget, const PageLayout::Room& room)
      : widget_(widget),
        room_(room),
        rules_(PageLayout::rules(widget)),
        isColumn_(rules_.isColumn),
        length_(isColumn_ ? room.height : room.width),
        across_(isColumn_ ? room.width : room.height),
        gap_(isColumn_ ? rules_.rowGap : rules_.columnGap),
        lineGap_(isColumn_ ? rules_.columnGap : rules_.rowGap) {}

  /// Gives the height that they take.
  int place() {
    std::vector<Line> lines = this->lines();
    int length = length_, across = lineGap_ * static_cast<int>(lines.size() - 1), longest = 0;
    if (length < 0)
      for (const Line& line : lines) length = std::max(length, total(line.items, gap_));
    for (Line& line : lines) {
      // The least size by content matters only where items must shrink, so it is worked out here
      // just for lines that are too long; items with a basis have had it from itemOf().
      if (total(line.items, gap_) > length)
        for (Item& item : line.items) press(item);
      share(line.items, length, gap_);
      longest = std::max(longest, total(line.items, gap_));
      measure(line);
      across += line.across;
    }
    const int free = across_ >= 0 ? across_ - across : 0;
    // A single line fills the box; several share what is free, or stand in it as the rules say.
    const auto count = static_cast<int>(lines.size());
    if (!rules_.wraps) lines[0].across += free;
    // Whole pixels without a loss: 10 for three lines gives 3, 3 and 4.
    if (rules_.wraps && !rules_.lines && free > 0)
      for (int i = 0; i < count; ++i)
        lines[static_cast<std::size_t>(i)].across += free * (i + 1) / count - free * i / count;
    const auto [lead, between] = rules_.wraps && rules_.lines
                                     ? spread(*rules_.lines, rules_.isWrapReversed, free, lines.size())
                                     : std::pair(0.0, 0.0);
    double at = lead;
    for (Line& line : lines) {
      put(line, length, static_cast<int>(at), across_ >= 0 ? across_ : across);
      at += line.across + lineGap_ + between;
    }
    // Must follow put(), which sets the boxes that baseline() reads. Wrapped in reverse, the last
    // line is the uppermost.
    PageElement::of(widget_)->known.baseline = baseline(rules_.isWrapReversed ? lines.back() : lines.front());
    return isColumn_ ? std::max(length, longest) : across;
  }

 private:
  CrossAlign alignmentOf(const Item& item) const { return item.rules->self.value_or(rules_.across); }
  bool isStretched(const Item& item) const {
    return alignmentOf(item) == CrossAlign::Stretch && !item.rules->fitsContent && !item.growsAbove && !item.growsBelow;
  }
  bool standsOnBaseline(const Item& item) const {
    return !isColumn_ && alignmentOf(item) == CrossAlign::Baseline && !item.growsAbove && !item.growsBelow;
  }
  int bound(const Item& item, int length) const {
    return isColumn_ ? PageLayout::boundHeight(*item.widget, length, length_)
                     : PageLayout::boundWidth(*item.widget, length, length_);
  }
  int given(const Item& item) const {
    return isColumn_ ? PageLayout::givenHeight(*item.widget, length_) : PageLayout::givenWidth(*item.widget, length_);
  }
  int content(const Item& item) const {
    return isColumn_ ? PageLayout::contentHeight(*item.widget, item.across) : PageLayout::contentWidth(*item.widget);
  }

  Item itemOf(Widget& child) const {
    const BoxRules& its = PageLayout::rules(child);
    const Borders& margin = child.margin();
    const Borders& padding = child.padding();
    Item item = isColumn_ ? Item{&child,
                                 &its,
                                 margin.top,
                                 margin.bottom,
                                 margin.left,
                                 margin.right,
                                 its.isMarginAutoTop,
                                 its.isMarginAutoBottom,
                                 its.isMarginAutoLeft,
                                 its.isMarginAutoRight}
                          : Item{&child,
                                 &its,
                                 margin.left,
                                 margin.right,
                                 margin.top,
                                 margin.bottom,
                                 its.isMarginAutoLeft,
                                 its.isMarginAutoRight,
                                 its.isMarginAutoTop,
                                 its.isMarginAutoBottom};
    item.padding = isColumn_ ? padding.top + padding.bottom : padding.left + padding.right;
    if (isColumn_) {
      // A column settles the width first, because the heights asked for below depend on it. When
      // columns wrap, the line's width is not known yet, so the item takes what fits it.
      const int free = std::max(room_.width - margin.left - margin.right, 0);
      int width = PageLayout::givenWidth(child, room_.width);
      if (width < 0) width = isStretched(item) && !rules_.wraps ? free : PageLayout::fitWidth(child, free);
      item.across = PageLayout::boundWidth(child, width, room_.width);
    }
    // A share of an unknown height, such as the 0% of "flex: 1", is as much as the content needs.
    const bool isKnown = its.basis && (length_ >= 0 || its.basis->share == 0);
    // A basis of 50% in a room of 400 gives 200. If the room's length is unknown, the same basis
    // gives -1, and the content's size is taken instead; without a basis, the item's own width or
    // height is asked first.
    int basis = isKnown ? its.basis->of(std::max(length_, 0)) : its.basis ? -1 : given(item);
    if (basis < 0) basis = isColumn_ ? PageLayout::flowHeight(child, item.across) : PageLayout::flowWidth(child);
    // Not less than the padding, so that no weight in share() becomes negative.
    item.basis = std::max(basis, item.padding);
    item.least = bound(item, 0);
    // std::clamp() below needs a maximum that is not less than the minimum.
    item.most = std::max(bound(item, kEndless), item.least);
    // A basis such as 0 may make a line seem to fit, so place() would not press it; the content's
    // minimum has to be in force before that.
    if (its.basis) press(item);
    item.length = std::clamp(item.basis, item.least, item.most);
    return item;
  }

  /// It does not shrink below its content, unless that is cut or a least size is given.
  void press(Item& item) const {
    const bool isSoft = isColumn_ ? item.rules->isSoftHeight : item.rules->isSoftWidth;
    if (isSoft || item.widget->isClipping()) return;
    const int given = this->given(item);
    int least = item.rules->isFirm && given >= 0 ? given : content(item);
    // An item that was given 50 while its content needs 80 has a minimum of 50.
    if (given >= 0) least = std::min(least, given);
    item.least = std::max(item.least, std::min(least, item.most));
  }

  std::vector<Line> lines() const {
    std::vector<Line> lines(1);
    int length = 0;
    for (const Ref<Widget>& child : widget_.children()) {
      if (!PageLayout::isPlaced(*child)) continue;
      const Item item = itemOf(*child);
      const int full = item.before + item.length + item.after;
      // An item too long for the room still gets a line of its own. In a room of 100 with a gap of
      // 10, items of 40, 40 and 30 break after the second, since 90 + 10 + 30 is too much.
      if (rules_.wraps && length_ >= 0 && !lines.back().items.empty() && length + gap_ + full > length_) {
        lines.emplace_back();
        length = 0;
      }
      length += full + (lines.back().items.empty() ? 0 : gap_);
      lines.back().items.push_back(item);
    }
    return lines;
  }

  /// The line's size across, from those of its items.
  void measure(Line& line) const {
    for (Item& item : line.items) {
      // A row's item gets its height only now, from the width that share() settled; a column's
      // item had its width from itemOf().
      if (!isColumn_) item.across = PageLayout::heightIn(*item.widget, item.length, room_.height);
      const int full = item.above + item.across + item.below;
      line.across = std::max(line.across, full);
      if (!standsOnBaseline(item)) continue;
      item.baseline = item.above + PageLayout::baseline(*item.widget, item.across).value_or(item.across);
      line.baseline = std::max(line.baseline, item.baseline);
      line.below = std::max(line.below, full - item.baseline);
    }
    // Aligned baselines may need more than any single item: 30 above with 5 below, beside 10 above
    // with 20 below, takes 50.
    line.across = std::max(line.across, line.baseline + line.below);
  }

  void stretch(Item& item, int across) const {
    Widget& child = *item.widget;
    const int room = across - item.above - item.below;
    if (isColumn_ && PageLayout::givenWidth(child, room_.width) < 0)
      item.across = PageLayout::boundWidth(child, room, room_.width);
    if (!isColumn_ && PageLayout::givenHeight(child, room_.height) < 0 && !item.rules->height)
      item.across = PageLayout::boundHeight(child, room, room_.height);
  }

  /// How far its upper margin lies below the line's upper edge.
  int offset(const Item& item, const Line& line) const {
    const int free = line.across - item.above - item.across - item.below;
    if (item.growsAbove || item.growsBelow)
      return item.growsAbove ? std::max(free, 0) / (item.growsAbove + item.growsBelow) : 0;
    const bool isReversed = rules_.isWrapReversed;
    switch (alignmentOf(item)) {
      case CrossAlign::Center:
        return free / 2;
      case CrossAlign::Baseline:
        if (isColumn_) return 0;
        // In reverse the baseline is measured from the line's lower edge, so that the item with
        // the most below its baseline touches that edge.
        return (isReversed ? line.across - line.below : line.baseline) - item.baseline;
      case CrossAlign::Start:
        return 0;
      case CrossAlign::End:
        return free;
      case CrossAlign::FlexEnd:
        return isReversed ? 0 : free;
      default:
        return isReversed ? free : 0;
    }
  }

  /// That of the box as a whole, which follows its uppermost line.
  int baseline(const Line& line) const {
    if (line.items.empty()) return -1;
    const auto found = std::ranges::find_if(line.items, [this](const Item& item) { return standsOnBaseline(item); });
    const Item& item = found != line.items.end()        ? *found
                       : isColumn_ && rules_.isReversed ? line.items.back()
                                                        : line.items.front();
    return item.box.y + PageLayout::baseline(*item.widget, item.box.height).value_or(item.box.height);
  }

  /// Its items, `top` being how far the line lies from where the first one begins.
  void put(Line& line, int length, int top, int across) const {
    int takers = 0;
    for (const Item& item : line.items) takers += item.growsBefore + item.growsAfter;
    // Automatic margins share the free space before `along` comes into play, which then has
    // nothing left to spread.
    const int free = length - total(line.items, gap_), taken = takers && free > 0 ? free / takers : 0;
    const auto [lead, between] =
        spread(takers && free > 0 ? FlexJustify::FlexStart : rules_.along, rules_.isReversed, free, line.items.size());
    // Turns the place round within the box: a line of 50 at 0 in a box of 200 moves to 150.
    if (rules_.isWrapReversed) top = across - top - line.across;
    double at = lead;
    for (Item& item : line.items) {
      if (isStretched(item)) stretch(item, line.across);
      const int before = item.before + (item.growsBefore ? taken : 0);
      const int after = item.after + (item.growsAfter ? taken : 0);
      // In reverse direction the margins swap.
      at += rules_.isReversed ? after : before;
      // In a length of 300, the first item of 80 without margins stands at 220.
      const int main = rules_.isReversed ? length - static_cast<int>(at) - item.length : static_cast<int>(at);
      at += item.length + (rules_.isReversed ? before : after) + gap_ + between;
      const int side = top + offset(item, line) + item.above;
      item.box = isColumn_ ? Rect{room_.x + side, room_.y + main, item.across, item.length}
                           : Rect{room_.x + main, room_.y + side, item.length, item.across};
      PageLayout::setKnownHeight(*item.widget);
      PageLayout::put(*item.widget, item.box, room_);
    }
  }

  // Members are initialised in this order, and the later ones are worked out from rules_ and
  // isColumn_, so those two must stay ahead.
  const Widget& widget_;
  const PageLayout::Room room_;
  const BoxRules& rules_;
  const bool isColumn_;
  const int length_, across_;  // of the room; -1: not known
  const int gap_, lineGap_;
};

}  // namespace

// Breaks the children into columns for a known height, as lines() does, but only adds up the
// widths. With a height of 100, a row gap of 10, a column gap of 8 and three children 60 wide and
// 45 high, two fill the first column exactly, and the result is 60 + 8 + 60 = 128.
int PageLayout::wrappedWidth(Widget& widget, int height) {
  const BoxRules& rules = PageLayout::rules(widget);
  int all = 0, column = 0, length = 0;
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const Borders& margin = child->margin();
    const int width = naturalWidth(*child);
    const int full = heightIn(*child, width, height) + margin.top + margin.bottom;
    if (length > 0 && length + rules.rowGap + full > height) {
      all += std::exchange(column, 0) + rules.columnGap;
      length = 0;
    }
    length += full + (length > 0 ? rules.rowGap : 0);
    column = std::max(column, width + margin.left + margin.right);
  }
  return all + column;
}

int PageLayout::flex(Widget& widget, const Room& room) { return FlexLayout(widget, room).place(); }

}  // namespace qn
