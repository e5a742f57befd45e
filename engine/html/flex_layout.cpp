#include <algorithm>

#include "engine/html/page_layout.h"

namespace qn {

namespace {

/// A child of a flexible row or column. "Along" is the direction in which they follow each other.
struct Item {
  Widget* widget;
  const BoxRules* rules;
  int before, after;  // margins along
  int length, least, most = 1'000'000;
  bool growsBefore = false, growsAfter = false;  // margins that take what is free
  int across = 0;
  int at = 0;
};

int total(const std::vector<Item>& items, int gap) {
  int length = items.empty() ? 0 : gap * static_cast<int>(items.size() - 1);
  for (const Item& item : items) length += item.before + item.length + item.after;
  return length;
}

/// Gives what is free to those that want it, or takes what is missing from those that can do without.
void share(std::vector<Item>& items, int room, int gap) {
  for (int round = 0; round < 4; ++round) {
    const int free = room - total(items, gap);
    if (free == 0) return;
    auto weight = [&](const Item& item) {
      if (free > 0) return item.length < item.most ? item.rules->grow : 0.0;
      return item.length > item.least ? item.rules->shrink * item.length : 0.0;
    };
    double weights = 0;
    for (const Item& item : items) weights += weight(item);
    if (weights <= 0) return;
    // Shares of less than 1 leave something free.
    const double whole = free > 0 ? free * std::min(weights, 1.0) : free;
    double due = 0;
    int given = 0;
    for (Item& item : items) {
      due += whole * weight(item) / weights;
      const int part = static_cast<int>(std::lround(due)) - given;
      given += part;
      item.length = std::clamp(item.length + part, std::min(item.least, item.length), std::max(item.most, item.length));
    }
  }
}

void setOut(std::vector<Item>& items, const BoxRules& rules, int start, int room, int gap) {
  int free = room - total(items, gap);
  int takers = 0;
  for (const Item& item : items) takers += item.growsBefore + item.growsAfter;
  const int count = static_cast<int>(items.size());
  double lead = 0, between = 0;
  if (takers == 0 && free > 0) {
    switch (rules.along) {
      case Along::Start:
        break;
      case Along::Center:
        lead = free / 2;
        break;
      case Along::End:
        lead = free;
        break;
      case Along::Between:
        between = count > 1 ? double(free) / (count - 1) : 0;
        break;
      case Along::Around:
        between = double(free) / count;
        lead = between / 2;
        break;
      case Along::Evenly:
        lead = between = double(free) / (count + 1);
        break;
    }
  } else if (takers == 0 && free < 0 && rules.along == Along::Center) {
    lead = free / 2;
  }
  const int taken = takers && free > 0 ? free / takers : 0;
  double at = start + lead;
  if (rules.isReversed) std::ranges::reverse(items);
  for (Item& item : items) {
    at += item.before + (item.growsBefore ? taken : 0);
    item.at = static_cast<int>(at);
    at += item.length + item.after + (item.growsAfter ? taken : 0) + gap + between;
  }
}

int offset(Across across, int free) { return across == Across::Center ? free / 2 : across == Across::End ? free : 0; }

}  // namespace

int PageLayout::flexRow(Widget& widget, const Room& room) {
  const BoxRules& own = rules(widget);
  std::vector<std::vector<Item>> lines(1);
  int length = 0;
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const BoxRules& its = rules(*child);
    const Borders& margin = child->margin();
    int width = its.basis ? its.basis->of(room.width) : givenWidth(*child, room.width);
    if (width < 0) width = naturalWidth(*child);
    width = boundWidth(*child, width, room.width);
    const int full = margin.left + width + margin.right;
    if (own.wraps && !lines.back().empty() && length + own.columnGap + full > room.width) {
      lines.emplace_back();
      length = 0;
    }
    length += full + (lines.back().empty() ? 0 : own.columnGap);
    lines.back().push_back({child.get(), &its, margin.left, margin.right, width, width,
                            boundWidth(*child, 1'000'000, room.width), its.isMarginAutoLeft, its.isMarginAutoRight});
  }

  int y = room.y;
  for (std::vector<Item>& line : lines) {
    if (total(line, own.columnGap) > room.width)
      for (Item& item : line)
        if (item.rules->shrink > 0)
          item.least = std::min(item.length, boundWidth(*item.widget, leastWidth(*item.widget), room.width));
    share(line, room.width, own.columnGap);
    int tallest = 0, feet = 0;
    for (Item& item : line) {
      item.across = heightAt(*item.widget, item.length, givenHeight(*item.widget, room.height));
      const Borders& margin = item.widget->margin();
      tallest = std::max(tallest, item.across + margin.top + margin.bottom);
      feet = std::max(feet, margin.top + baseline(*item.widget, item.across));
    }
    if (lines.size() == 1 && room.height >= 0) tallest = room.height;
    setOut(line, own, room.x, room.width, own.columnGap);
    for (Item& item : line) {
      Widget& child = *item.widget;
      const Borders& margin = child.margin();
      const Across across = item.rules->self.value_or(own.across);
      const int free = tallest - margin.top - margin.bottom - item.across;
      int top = y + margin.top + offset(across, free);
      if (item.rules->isMarginAutoTop) top = y + margin.top + free / (item.rules->isMarginAutoBottom ? 2 : 1);
      if (across == Across::Baseline) top = y + feet - baseline(child, item.across);
      if (across == Across::Stretch && free != 0 && givenHeight(child, room.height) < 0)
        item.across = heightAt(child, item.length, std::max(item.across + free, 0));
      put(child, {item.at, top, item.length, item.across});
    }
    y += tallest + own.rowGap;
  }
  return y - own.rowGap - room.y;
}

int PageLayout::flexColumn(Widget& widget, const Room& room) {
  const BoxRules& own = rules(widget);
  std::vector<Item> items;
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const BoxRules& its = rules(*child);
    const Borders& margin = child->margin();
    const int free = std::max(room.width - margin.left - margin.right, 0);
    int width = givenWidth(*child, room.width);
    if (width < 0)
      width = its.self.value_or(own.across) == Across::Stretch ? free : std::min(naturalWidth(*child), free);
    width = boundWidth(*child, width, room.width);
    int height = its.basis && (room.height >= 0 || its.basis->share == 0) ? its.basis->of(room.height)
                                                                          : givenHeight(*child, room.height);
    height = heightAt(*child, width, height);
    // Only what can be scrolled or cut gets lower than its content.
    const int least = child->isClipping() ? boundHeight(*child, 0, room.height) : height;
    items.push_back({child.get(), &its, margin.top, margin.bottom, height, least,
                     boundHeight(*child, 1'000'000, room.height), its.isMarginAutoTop, its.isMarginAutoBottom, width});
  }
  const int height = room.height >= 0 ? room.height : total(items, own.rowGap);
  share(items, height, own.rowGap);
  setOut(items, own, room.y, height, own.rowGap);
  for (Item& item : items) {
    Widget& child = *item.widget;
    const Borders& margin = child.margin();
    const int free = room.width - margin.left - margin.right - item.across;
    int x = room.x + margin.left + offset(item.rules->self.value_or(own.across), free);
    if (item.rules->isMarginAutoLeft) x = room.x + margin.left + free / (item.rules->isMarginAutoRight ? 2 : 1);
    put(child, {x, item.at, item.across, item.length});
  }
  return height;
}

}  // namespace qn
