#include <algorithm>

#include "engine/html/page_layout.h"

namespace qn {

namespace {

constexpr int kEndless = 1'000'000;

/// A flex item. Lengths are measured along the main axis.
struct Item {
  Widget* widget;
  const BoxRules* rules;
  int before, after;             // margins on the main axis
  int basis, padding;            // what it asks for, and the part of it that cannot shrink
  int least, most;               // minimum and maximum length
  int length;                    // what it gets
  bool growsBefore, growsAfter;  // "auto" margins
  int across = 0;
  int at = 0;
};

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
  auto weight = [&](const Item* item) {
    return grows ? item->rules->grow : item->rules->shrink * (item->basis - item->padding);
  };
  std::vector<Item*> open;
  for (Item& item : items)
    if (factor(&item) > 0 && (grows ? item.basis <= item.length : item.basis >= item.length)) open.push_back(&item);
  for (Item* item : open) item->length = item->basis;
  const double first = room - total(items, gap);
  while (!open.empty()) {
    double free = room - total(items, gap), factors = 0, weights = 0;
    for (const Item* item : open) factors += factor(item), weights += weight(item);
    if (weights <= 0) return;
    // Flex factors that add up to less than 1 leave some space unused.
    if (factors < 1 && std::abs(first * factors) < std::abs(free)) free = first * factors;

    std::vector<int> wanted;
    double due = 0;
    int given = 0, excess = 0;
    for (Item* item : open) {
      due += free * weight(item) / weights;
      const int part = static_cast<int>(std::lround(due)) - given;
      given += part;
      wanted.push_back(item->basis + part);
      item->length = std::max(std::min(wanted.back(), item->most), item->least);
      excess += item->length - wanted.back();
    }
    if (excess == 0) return;
    std::size_t at = 0;
    std::erase_if(open, [&](const Item* item) {
      const int beyond = item->length - wanted[at++];
      return excess > 0 ? beyond > 0 : beyond < 0;
    });
    for (Item* item : open) item->length = item->basis;
  }
}

/// The offset of the first item and the gap between two, for this much free space.
std::pair<double, double> spread(FlexJustify along, double free, std::size_t count) {
  switch (along) {
    case FlexJustify::Start:
      break;
    case FlexJustify::Center:
      return {free / 2, 0};
    case FlexJustify::End:
      return {free, 0};
    case FlexJustify::Between:
      if (free > 0 && count > 1) return {0, free / static_cast<double>(count - 1)};
      break;
    case FlexJustify::Around:
      if (free > 0) return {free / static_cast<double>(count) / 2, free / static_cast<double>(count)};
      break;
    case FlexJustify::Evenly:
      if (free > 0) return {free / static_cast<double>(count + 1), free / static_cast<double>(count + 1)};
      break;
  }
  return {0, 0};
}

void setOut(std::vector<Item>& items, const BoxRules& rules, int start, int room, int gap) {
  const int free = room - total(items, gap);
  int takers = 0;
  for (const Item& item : items) takers += item.growsBefore + item.growsAfter;
  const int taken = takers && free > 0 ? free / takers : 0;
  const auto [lead, between] = spread(takers ? FlexJustify::Start : rules.along, free, items.size());
  double at = lead;
  for (Item& item : items) {
    const int before = item.before + (item.growsBefore ? taken : 0), after = item.after + (item.growsAfter ? taken : 0);
    // In reverse direction the margins swap.
    at += rules.isReversed ? after : before;
    const int offset = static_cast<int>(at);
    item.at = start + (rules.isReversed ? room - offset - item.length : offset);
    at += item.length + (rules.isReversed ? before : after) + gap + between;
  }
}

int offset(CrossAlign across, int free) {
  return across == CrossAlign::Center ? free / 2 : across == CrossAlign::End ? free : 0;
}

struct FlexLine {
  std::vector<Item> items;
  int height = 0, feet = 0;
};

struct FlexColumn {
  std::vector<Item> items;
  int width = 0;
};

bool isStretched(const BoxRules& item, const BoxRules& column) {
  return item.self.value_or(column.across) == CrossAlign::Stretch && !item.fitsContent && !item.isMarginAutoLeft &&
         !item.isMarginAutoRight;
}

/// Each as wide as its widest item. A new one begins where the next item would reach below the height.
std::vector<FlexColumn> columnsOf(const std::vector<Item>& items, int height, int gap) {
  std::vector<FlexColumn> columns(1);
  int length = -gap;
  for (const Item& item : items) {
    const int full = gap + item.before + item.length + item.after;
    if (!columns.back().items.empty() && length + full > height) {
      columns.emplace_back();
      length = -gap;
    }
    length += full;
    const Borders& margin = item.widget->margin();
    columns.back().items.push_back(item);
    columns.back().width = std::max(columns.back().width, margin.left + item.across + margin.right);
  }
  return columns;
}

}  // namespace

int PageLayout::flexRow(Widget& widget, const Room& room) {
  const BoxRules& own = rules(widget);
  std::vector<FlexLine> lines(1);
  int length = 0;
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const BoxRules& its = rules(*child);
    const Borders& margin = child->margin();
    int basis = its.basis ? its.basis->of(room.width) : givenWidth(*child, room.width);
    if (basis < 0) basis = naturalWidth(*child);
    const int padding = child->padding().left + child->padding().right;
    basis = std::max(basis, padding);
    const int least = its.basis ? pressedWidth(*child, room.width) : boundWidth(*child, 0, room.width);
    const int most = std::max(boundWidth(*child, kEndless, room.width), least);
    const int width = std::clamp(basis, least, most);
    const int full = margin.left + width + margin.right;
    if (own.wraps && !lines.back().items.empty() && length + own.columnGap + full > room.width) {
      lines.emplace_back();
      length = 0;
    }
    length += full + (lines.back().items.empty() ? 0 : own.columnGap);
    lines.back().items.push_back({child.get(), &its, margin.left, margin.right, basis, padding, least, most, width,
                                  its.isMarginAutoLeft, its.isMarginAutoRight});
  }

  int used = own.rowGap * static_cast<int>(lines.size() - 1);
  for (FlexLine& line : lines) {
    if (total(line.items, own.columnGap) > room.width)
      for (Item& item : line.items)
        if (item.rules->shrink > 0 && !item.rules->basis)
          item.least = std::min(item.length, pressedWidth(*item.widget, room.width));
    share(line.items, room.width, own.columnGap);
    int below = 0;
    for (Item& item : line.items) {
      item.across = heightIn(*item.widget, item.length, room.height);
      const Borders& margin = item.widget->margin();
      const int full = item.across + margin.top + margin.bottom;
      line.height = std::max(line.height, full);
      if (item.rules->self.value_or(own.across) != CrossAlign::Baseline) continue;
      const int feet = margin.top + baseline(*item.widget, item.across);
      line.feet = std::max(line.feet, feet);
      below = std::max(below, full - feet);
    }
    line.height = std::max(line.height, line.feet + below);
    used += line.height;
  }
  // A single line is as high as the row; several share what is free, or stand in it as the rules say.
  const int free = room.height >= 0 ? room.height - used : 0;
  const auto count = static_cast<int>(lines.size());
  if (!own.wraps) lines[0].height += free;
  if (own.wraps && !own.lines && free > 0)
    for (int i = 0; i < count; ++i)
      lines[static_cast<std::size_t>(i)].height += free * (i + 1) / count - free * i / count;
  const auto [lead, between] = own.wraps && own.lines ? spread(*own.lines, free, lines.size()) : std::pair(0.0, 0.0);

  double top = room.y + lead;
  for (FlexLine& line : lines) {
    setOut(line.items, own, room.x, room.width, own.columnGap);
    for (Item& item : line.items) {
      Widget& child = *item.widget;
      const Borders& margin = child.margin();
      const CrossAlign across = item.rules->self.value_or(own.across);
      const int above = item.rules->isMarginAutoTop, below = item.rules->isMarginAutoBottom;
      const int rest = line.height - margin.top - margin.bottom - item.across;
      int y = static_cast<int>(top) + margin.top;
      if (above + below)
        y += above ? std::max(rest, 0) / (above + below) : 0;
      else if (across == CrossAlign::Baseline)
        y = static_cast<int>(top) + line.feet - baseline(child, item.across);
      else if (across == CrossAlign::Stretch && rest != 0 && givenHeight(child, room.height) < 0 && !item.rules->height)
        item.across = heightAt(child, item.length, boundHeight(child, item.across + rest, room.height));
      else
        y += offset(across, rest);
      put(child, {item.at, y, item.length, item.across});
    }
    top += line.height + own.rowGap + between;
  }
  return used;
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
    if (width < 0) width = isStretched(its, own) && !own.wraps ? free : fitWidth(*child, free);
    width = boundWidth(*child, width, room.width);
    // A share of an unknown height, such as the 0% of "flex: 1", is as much as the content needs.
    const bool isKnown = its.basis && (room.height >= 0 || its.basis->pixels != 0);
    const int given = its.basis && !isKnown ? -1 : givenHeight(*child, room.height);
    int content = given < 0 ? contentHeight(*child, width) : heightAt(*child, width, given);
    const int padding = child->padding().top + child->padding().bottom;
    const int basis = std::max(isKnown ? its.basis->of(std::max(room.height, 0)) : content, padding);
    if (isKnown && given >= 0 && !its.isFirm) content = std::min(content, contentHeight(*child, width));
    // Only an element that scrolls or clips may shrink below its content's height.
    const bool isSoft = child->isClipping() || its.isSoftHeight;
    const int least = boundHeight(*child, isSoft ? 0 : content, room.height);
    const int most = std::max(boundHeight(*child, kEndless, room.height), least);
    items.push_back({child.get(), &its, margin.top, margin.bottom, basis, padding, least, most,
                     std::clamp(basis, least, most), its.isMarginAutoTop, its.isMarginAutoBottom, width});
  }
  const int height = room.height >= 0 ? room.height : total(items, own.rowGap);
  std::vector<FlexColumn> columns =
      own.wraps ? columnsOf(items, height, own.rowGap) : std::vector<FlexColumn>{{std::move(items), room.width}};

  // Columns share the width that is free, or stand in it as the rules say.
  const auto count = static_cast<int>(columns.size());
  int spare = room.width - own.columnGap * (count - 1);
  for (const FlexColumn& column : columns) spare -= column.width;
  for (int i = 0; i < count && !own.lines && spare > 0; ++i)
    columns[static_cast<std::size_t>(i)].width += spare * (i + 1) / count - spare * i / count;
  const auto [lead, between] = spread(own.lines.value_or(FlexJustify::Start), spare, columns.size());

  double x = room.x + lead;
  int used = height;
  for (FlexColumn& column : columns) {
    if (total(column.items, own.rowGap) > height)
      for (Item& item : column.items)
        if (item.rules->shrink > 0 && !item.rules->isFirm && givenHeight(*item.widget, room.height) >= 0)
          item.least =
              std::min(item.least, boundHeight(*item.widget, contentHeight(*item.widget, item.across), room.height));
    share(column.items, height, own.rowGap);
    setOut(column.items, own, room.y, height, own.rowGap);
    for (Item& item : column.items) {
      Widget& child = *item.widget;
      const Borders& margin = child.margin();
      const int width = column.width - margin.left - margin.right;
      if (own.wraps && isStretched(*item.rules, own) && givenWidth(child, room.width) < 0)
        item.across = boundWidth(child, width, room.width);
      const int left = item.rules->isMarginAutoLeft, right = item.rules->isMarginAutoRight, free = width - item.across;
      const int shift = left + right ? (left ? std::max(free, 0) / (left + right) : 0)
                                     : offset(item.rules->self.value_or(own.across), free);
      put(child, {static_cast<int>(x) + margin.left + shift, item.at, item.across, item.length});
    }
    used = std::max(used, total(column.items, own.rowGap));
    x += column.width + own.columnGap + between;
  }
  return used;
}

}  // namespace qn
