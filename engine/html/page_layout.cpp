#include "engine/html/page_layout.h"

#include <algorithm>

namespace qn {

namespace {

bool isFlow(const Widget& widget) { return widget.layout() == PageLayout::the().get(); }

/// A widget with a layout or with parts of its own, such as a scroll bar, is a box of a certain size for the page.
bool hasContent(const Widget& widget) { return isFlow(widget) && !widget.children().empty(); }

int across(const Borders& borders) { return borders.left + borders.right; }
int down(const Borders& borders) { return borders.top + borders.bottom; }

Size pictureSize(const Looks& looks) {
  if (!looks.image) return {};
  if (!looks.imageSize.isEmpty()) return looks.imageSize;
  return looks.imageClip.isEmpty() ? looks.image->size() : looks.imageClip.size();
}

/// A picture alone is as large as its file says; a frame around something has no size of its own.
bool isPicture(const Widget& widget) {
  return widget.looks().image && widget.looks().imageBorder.isEmpty() && widget.text().empty() &&
         widget.children().empty() && PageLayout::rules(widget).isInline;
}

int longestWord(const Widget& widget) {
  const Ref<Font> font = widget.looks().font ? widget.looks().font : Font::standard();
  int longest = 0, word = 0;
  for (char c : widget.text()) {
    if (c == ' ' || c == '\n') {
      word = 0;
      continue;
    }
    word += font->advance(static_cast<unsigned char>(c));
    longest = std::max(longest, word);
  }
  return (longest + 63) / 64;
}

}  // namespace

const std::shared_ptr<const BoxLayout>& PageLayout::the() {
  static const auto* layout = new std::shared_ptr<const BoxLayout>(
      std::make_shared<BoxLayout>(BoxLayout{.fitChildren = true, .place = &PageLayout::place}));
  return *layout;
}

const BoxRules& PageLayout::rules(const Widget& widget) {
  static const BoxRules plain;
  const PageElement* element = PageElement::of(widget);
  return element ? *element->rules : plain;
}

bool PageLayout::isPlaced(const Widget& widget) {
  const PageElement* element = PageElement::of(widget);
  return widget.isShown() && !(element && (element->isBar || element->rules->isAbsolute));
}

// Sizes

int PageLayout::givenWidth(const Widget& widget, int room) {
  const Size wish = Arranger::wish(widget);
  if (wish.width >= 0) return wish.width;
  const auto& width = rules(widget).width;
  return width ? std::max(width->of(room), 0) : -1;
}

int PageLayout::givenHeight(const Widget& widget, int room) {
  const Size wish = Arranger::wish(widget);
  if (wish.height >= 0) return wish.height;
  const auto& height = rules(widget).height;
  return height && (room >= 0 || height->share == 0) ? std::max(height->of(room), 0) : -1;
}

int PageLayout::boundWidth(const Widget& widget, int width, int room) {
  const BoxRules& rules = PageLayout::rules(widget);
  width = std::min(width, widget.maximumSize().width);
  if (rules.maximumWidth && room >= 0) width = std::min(width, rules.maximumWidth->of(room));
  width = std::max(width, widget.minimumSize().width);
  if (rules.minimumWidth && room >= 0) width = std::max(width, rules.minimumWidth->of(room));
  return std::max(width, 0);
}

int PageLayout::boundHeight(const Widget& widget, int height, int room) {
  const BoxRules& rules = PageLayout::rules(widget);
  height = std::min(height, widget.maximumSize().height);
  if (rules.maximumHeight && room >= 0) height = std::min(height, rules.maximumHeight->of(room));
  height = std::max(height, widget.minimumSize().height);
  if (rules.minimumHeight && room >= 0) height = std::max(height, rules.minimumHeight->of(room));
  return std::max(height, 0);
}

int PageLayout::naturalWidth(Widget& widget) {
  int width = givenWidth(widget, 0);
  const BoxRules& rules = PageLayout::rules(widget);
  if (width >= 0 && !(rules.width && rules.width->share != 0)) return boundWidth(widget, width, -1);
  width = 0;
  if (hasContent(widget)) {
    const bool isRow = rules.display == DisplayKind::Flex && !rules.isColumn;
    if (rules.display == DisplayKind::Table) {
      for (int column : columnWidths(widget, false)) width += column + rules.columnGap;
      width += rules.columnGap;
    } else {
      int line = 0, count = 0;
      for (const Ref<Widget>& child : widget.children()) {
        if (!isPlaced(*child)) continue;
        const BoxRules& its = PageLayout::rules(*child);
        const bool isBeside = isRow || (its.isInline && rules.display != DisplayKind::Flex);
        if (!isBeside || its.isBreak) line = count = 0;
        const int space = isRow ? rules.columnGap : its.isSpaced ? 4 : 0;
        line += (count++ ? space : 0) + naturalWidth(*child) + across(child->margin());
        width = std::max(width, line);
        if (!isBeside) line = count = 0;
      }
    }
  } else if (isPicture(widget)) {
    width = pictureSize(widget.looks()).width;
  } else if (!widget.text().empty()) {
    width = Arranger::textFit(widget, 0).width + std::abs(widget.looks().textOffset.x);
  }
  return boundWidth(widget, width + across(widget.padding()), -1);
}

int PageLayout::leastWidth(Widget& widget) {
  if (Arranger::wish(widget).width >= 0) return boundWidth(widget, Arranger::wish(widget).width, -1);
  if (widget.isClipping()) return boundWidth(widget, across(widget.padding()), -1);
  if (!hasContent(widget)) {
    const bool wraps = widget.looks().textWrap && !widget.text().empty();
    return wraps ? boundWidth(widget, longestWord(widget) + across(widget.padding()), -1) : naturalWidth(widget);
  }
  const BoxRules& rules = PageLayout::rules(widget);
  const bool isRow = rules.display == DisplayKind::Flex && !rules.isColumn && !rules.wraps;
  int width = 0;
  if (rules.display == DisplayKind::Table) {
    for (int column : columnWidths(widget, true)) width += column + rules.columnGap;
    width += rules.columnGap;
  }
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child) || rules.display == DisplayKind::Table) continue;
    const int least = leastWidth(*child) + across(child->margin());
    width = isRow ? width + least + (width ? rules.columnGap : 0) : std::max(width, least);
  }
  return boundWidth(widget, width + across(widget.padding()), -1);
}

int PageLayout::heightAt(Widget& widget, int width, int given) {
  if (!hasContent(widget)) {
    if (given >= 0) return boundHeight(widget, given, -1);
    if (const int own = givenHeight(widget, -1); own >= 0) return boundHeight(widget, own, -1);
    int height = 0;
    if (isPicture(widget)) {
      const Size size = pictureSize(widget.looks());
      height = size.width > 0 ? size.height * std::max(width - across(widget.padding()), 0) / size.width : 0;
    } else if (!widget.text().empty()) {
      height = Arranger::textFit(widget, std::max(width - across(widget.padding()), 1)).height;
    }
    return boundHeight(widget, height + down(widget.padding()), -1);
  }
  PageElement& element = *PageElement::of(widget);
  PageElement::Known& known = element.known;
  if (known.pass != Arranger::pass() && !Arranger::isArranged(widget)) known = {};
  known.pass = Arranger::pass();
  if (given < 0 && known.wishWidth == width) return known.wishHeight;
  if (given >= 0 && known.width == width && known.height == given) return given;
  const int height = arrange(widget, width, given);
  known.width = width;
  known.height = height;
  if (given < 0) {
    known.wishWidth = width;
    known.wishHeight = height;
  }
  return height;
}

int PageLayout::baseline(Widget& widget, int height) {
  const Ref<Font> font = widget.looks().font ? widget.looks().font : Font::standard();
  if (!widget.text().empty()) {
    if (widget.looks().textAlign & AlignVerticalCenter) return (height - font->lineHeight()) / 2 + font->ascent();
    return widget.padding().top + font->ascent();
  }
  if (hasContent(widget))
    for (const Ref<Widget>& child : widget.children())
      if (isPlaced(*child)) {
        const Rect& box = Arranger::box(*child);
        return box.y + baseline(*child, box.height);
      }
  return height;
}

// Placing

int PageLayout::place(Widget& widget) {
  PageElement* element = PageElement::of(widget);
  if (!element) return 0;
  if (element->known.pass != Arranger::pass()) element->known = {};
  const Rect box = Arranger::box(widget);
  const bool isInPage = widget.parent() && isFlow(*widget.parent());
  const int padding = down(widget.padding());
  if (!isInPage) return heightAt(widget, box.width) - padding;
  // Its parent has decided, and usually placed all inside it already.
  heightAt(widget, box.width, box.height);
  return box.height - padding;
}

int PageLayout::arrange(Widget& widget, int width, int given) {
  const BoxRules& rules = PageLayout::rules(widget);
  const Borders& padding = widget.padding();
  if (given < 0) given = givenHeight(widget, -1);
  if (given >= 0) given = boundHeight(widget, given, -1);
  int height = given;
  for (int round = 0; round < 2; ++round) {
    const Room room{padding.left, padding.top, std::max(width - across(padding), 0),
                    height < 0 ? -1 : std::max(height - down(padding), 0)};
    int content = 0;
    if (rules.display == DisplayKind::Table)
      content = table(widget, room);
    else if (rules.display == DisplayKind::Flex)
      content = rules.isColumn ? flexColumn(widget, room) : flexRow(widget, room);
    else
      content = blocks(widget, room);
    if (height >= 0) break;
    height = boundHeight(widget, content + down(padding), -1);
    // A least or a greatest height leaves flexible parts more or less room than they asked for.
    if (rules.display != DisplayKind::Flex || height == content + down(padding)) break;
  }
  placeAbsolute(widget, {width, height});
  return height;
}

void PageLayout::put(Widget& widget, Rect box) {
  const BoxRules& rules = PageLayout::rules(widget);
  if (!rules.isAbsolute) {
    box.x += rules.left ? rules.left->of(box.width) : rules.right ? -rules.right->of(box.width) : 0;
    box.y += rules.top ? rules.top->of(box.height) : rules.bottom ? -rules.bottom->of(box.height) : 0;
  }
  if (hasContent(widget)) heightAt(widget, box.width, box.height);
  Arranger::put(widget, box);
  if (const PageElement* element = PageElement::of(widget))
    if (Widget* bar = element->bar.get()) {
      const int width = std::max(Arranger::wish(*bar).width, 0);
      const Borders& edge = widget.looks().borderWidth;
      Arranger::put(*bar, {box.right() - width - edge.right, box.y + edge.top, width,
                           std::max(box.height - edge.top - edge.bottom, 0)});
    }
}

void PageLayout::placeAbsolute(Widget& widget, Size size) {
  for (const Ref<Widget>& child : widget.children()) {
    const BoxRules& its = rules(*child);
    if (!its.isAbsolute || !child->isShown()) continue;
    const Borders& margin = child->margin();
    const int left = its.left ? its.left->of(size.width) : 0, right = its.right ? its.right->of(size.width) : 0;
    const int top = its.top ? its.top->of(size.height) : 0, bottom = its.bottom ? its.bottom->of(size.height) : 0;
    int width = givenWidth(*child, size.width);
    if (width < 0)
      width = its.left && its.right ? size.width - left - right - across(margin)
                                    : std::min(naturalWidth(*child), std::max(size.width - left - right, 0));
    width = boundWidth(*child, width, size.width);
    int height = givenHeight(*child, size.height);
    if (height < 0 && its.top && its.bottom) height = std::max(size.height - top - bottom - down(margin), 0);
    height = heightAt(*child, width, height);
    put(*child,
        {its.left || !its.right ? left + margin.left : size.width - right - margin.right - width,
         its.top || !its.bottom ? top + margin.top : size.height - bottom - margin.bottom - height, width, height});
  }
}

}  // namespace qn
