/*
 * Computes sizes and places of the widgets of a page after the CSS box model. Widths are asked
 * from the inside out, while a height is found by really arranging the children at a given width:
 * heightAt() and contentHeight() call arrange(), which runs the table, flex or block layout and
 * then places absolute children. Results are kept in each element's "known" record, so that
 * repeated questions are cheap. The toolkit enters through place(), by way of the layout that
 * the() returns. A negative size stands for one that is not given or not known.
 */
#include "engine/html/page_layout.h"

#include <algorithm>
#include <utility>

#include "engine/base/log.h"

namespace qn {

namespace {

/// A widget with its own layout or parts, such as a scroll bar, is an opaque box for the page.
bool hasContent(const Widget& widget) { return hasPageLayout(widget) && !widget.children().empty(); }

int across(const Borders& borders) { return borders.left + borders.right; }
int down(const Borders& borders) { return borders.top + borders.bottom; }

// A size from the style wins over the clipped part of the image, and that over the whole image.
Size pictureSize(const ComputedStyle& looks) {
  if (!looks.image) return {};
  if (!looks.imageSize.isEmpty()) return looks.imageSize;
  return looks.imageClip.isEmpty() ? looks.image->size() : looks.imageClip.size();
}

/// Its cached measurements that are still valid.
PageElement::Known& knownOf(Widget& widget) {
  PageElement::Known& known = PageElement::of(widget)->known;
  // Measurements of an earlier pass hold as long as the widget is still arranged. This has to be
  // checked before the pass is stamped below. The widget must have a PageElement.
  if (known.pass != LayoutPass::pass() && !LayoutPass::isArranged(widget)) known = {};
  if (known.pass != LayoutPass::pass()) known.rounds = 0;
  known.pass = LayoutPass::pass();
  return known;
}

/// Flexible columns may lay out their parts several times, and these theirs: the time would grow exponentially with the
/// depth of what a server writes. So after many rounds in one pass an element keeps the layout that it has.
bool mayArrange(const Widget& widget, PageElement::Known& known) {
  constexpr int kMostRounds = 30;
  static std::string told;
  // The callers ask after their cached size did not fit, so an answer from the cache costs no
  // round. The 31st request in a pass is the first to be refused.
  if (++known.rounds <= kMostRounds) return true;
  // Remembers the last source that was told, so that one element does not repeat its warning in a
  // row.
  if (const std::string source = widget.source(); std::exchange(told, source) != source)
    warning("{}: the elements lie too deep in each other for their layout", source);
  return false;
}

Ref<Font> fontOf(const Widget& widget) { return widget.looks().usedFont(); }

int longestWord(const Widget& widget) {
  const Ref<Font> font = fontOf(widget);
  int longest = 0, word = 0;
  for (char c : widget.text()) {
    if (c == ' ' || c == '\n') {
      word = 0;
      continue;
    }
    word += font->advance(static_cast<unsigned char>(c));
    longest = std::max(longest, word);
  }
  // Advances are in 64ths of a pixel and are rounded up, so that the word surely fits: 130 gives
  // 193 / 64 = 3 pixels.
  return (longest + 63) / 64;
}

}  // namespace

// One object serves all pages, as the measurements are held in the elements and not here.
const std::shared_ptr<const BoxLayout>& PageLayout::the() {
  static const auto* layout =
      new std::shared_ptr<const BoxLayout>(std::make_shared<BoxLayout>(BoxLayout{.fitChildren = true,
                                                                                 .place = &PageLayout::place,
                                                                                 .width = &PageLayout::naturalWidth,
                                                                                 .counts = &PageLayout::counts}));
  return *layout;
}

const BoxRules& PageLayout::rules(const Widget& widget) {
  static const BoxRules plain;
  const PageElement* element = PageElement::of(widget);
  return element ? *element->rules : plain;
}

// Scroll bars and absolute elements take no room in the flow. put() and placeAbsolute() see to
// them.
bool PageLayout::isPlaced(const Widget& widget) {
  const PageElement* element = PageElement::of(widget);
  return widget.isShown() && !(element && (element->isBar || element->rules->isAbsolute));
}

/// Words and scroll bars are no elements of the page.
bool PageLayout::counts(const Widget& widget) {
  const PageElement* element = PageElement::of(widget);
  return widget.isShown() && !(element && element->facts->tag.empty());
}

// An image behind a text or children, or one with an image border, does not decide the size of its
// widget.
bool PageLayout::isPicture(const Widget& widget) {
  const BoxRules& rules = PageLayout::rules(widget);
  return widget.looks().image && widget.looks().imageBorder.isEmpty() && widget.text().empty() &&
         widget.children().empty() && (rules.isInline || rules.isPicture);
}

// Sizes

int PageLayout::givenWidth(const Widget& widget, int room) {
  // A wish set on the widget goes before the rules. The result is -1 where neither gives a width.
  const Size wish = LayoutPass::wish(widget);
  if (wish.width >= 0) return wish.width;
  const auto& width = rules(widget).width;
  return width ? std::max(width->of(room), 0) : -1;
}

int PageLayout::givenHeight(const Widget& widget, int room) {
  const Size wish = LayoutPass::wish(widget);
  if (wish.height >= 0) return wish.height;
  const auto& height = rules(widget).height;
  // A share of an unknown height counts as no height at all, so the content decides. Pixels hold
  // without a room.
  return height && (room >= 0 || height->share == 0) ? std::max(height->of(room), 0) : -1;
}

// The minimum is applied after the maximum and therefore wins: 300 with a maximum of 200 and a
// minimum of 250 gives 250. With a room of -1 the limits from the rules are left out, but those of
// the widget and its padding still hold.
int PageLayout::boundWidth(const Widget& widget, int width, int room) {
  const BoxRules& rules = PageLayout::rules(widget);
  width = std::min(width, widget.maximumSize().width);
  if (rules.maximumWidth && room >= 0) width = std::min(width, rules.maximumWidth->of(room));
  width = std::max(width, widget.minimumSize().width);
  if (rules.minimumWidth && room >= 0) width = std::max(width, rules.minimumWidth->of(room));
  return std::max(width, across(widget.padding()));
}

int PageLayout::boundHeight(const Widget& widget, int height, int room) {
  const BoxRules& rules = PageLayout::rules(widget);
  height = std::min(height, widget.maximumSize().height);
  if (rules.maximumHeight && room >= 0) height = std::min(height, rules.maximumHeight->of(room));
  height = std::max(height, widget.minimumSize().height);
  if (rules.minimumHeight && room >= 0) height = std::max(height, rules.minimumHeight->of(room));
  return std::max(height, down(widget.padding()));
}

int PageLayout::naturalWidth(Widget& widget) {
  const int given = givenWidth(widget, 0);
  const auto& width = rules(widget).width;
  // A share needs a room, which is not known here, so such an element is measured by its content.
  return boundWidth(widget, given >= 0 && !(width && width->share != 0) ? given : flowWidth(widget), -1);
}

int PageLayout::flowWidth(Widget& widget) {
  const BoxRules& rules = PageLayout::rules(widget);
  int width = 0;
  if (hasContent(widget)) {
    const bool isRow = rules.display == DisplayKind::Flex && !rules.isColumn;
    // In a column that wraps, the height decides how many columns stand side by side, and with
    // that the width.
    const int height =
        rules.display == DisplayKind::Flex && rules.isColumn && rules.wraps ? givenHeight(widget, -1) : -1;
    if (rules.display == DisplayKind::Table) {
      width = columnsWidth(widget, false);
    } else if (height >= 0) {
      width = wrappedWidth(widget, height - down(widget.padding()));
    } else {
      // Adds up what stands side by side and keeps the widest line: inline children of 40 and 30
      // with a blank of 4, then a block of 60, give 74. The count keeps a blank or gap from being
      // added before the first.
      int line = 0, count = 0;
      for (const Ref<Widget>& child : widget.children()) {
        if (!isPlaced(*child)) continue;
        const BoxRules& its = PageLayout::rules(*child);
        const bool isBeside = isRow || (its.isInline && rules.display != DisplayKind::Flex);
        if (!isBeside || its.isBreak) line = count = 0;
        const int space = isRow ? rules.columnGap : isSpaced(*child) ? blankWidth(widget) : 0;
        int natural = naturalWidth(*child);
        if (isRow && its.basis && its.basis->share == 0) {
          // What it begins with holds where it cannot grow or shrink.
          const int least = its.isSoftWidth ? 0 : std::min(contentWidth(*child), natural);
          // With a basis of 100, a natural width of 160 and a least width of 120, a part that
          // cannot grow takes 120: more than its basis, so that its content fits.
          if (its.grow == 0) natural = std::min(natural, std::max(its.basis->pixels, least));
          if (its.shrink == 0) natural = std::max(natural, its.basis->pixels);
          natural = boundWidth(*child, natural, -1);
        }
        line += (count++ ? space : 0) + natural + across(child->margin());
        width = std::max(width, line);
        if (!isBeside) line = count = 0;
      }
    }
  } else if (isPicture(widget)) {
    const Size size = pictureSize(widget.looks());
    const int height = givenHeight(widget, -1) - down(widget.padding());
    // Keeps the proportions: a picture of 200 by 100 with a height of 50 becomes 100 wide. Without
    // a given height the value above is negative, and the picture's own width holds.
    width = height >= 0 && size.height > 0 ? size.width * height / size.height : size.width;
  } else if (!widget.text().empty()) {
    width = LayoutPass::textFit(widget, 0).width;
  }
  return width + across(widget.padding());
}

int PageLayout::fitWidth(Widget& widget, int room) {
  const int natural = naturalWidth(widget);
  // Content that cannot get narrower sticks out: natural 300, least 120 and a room of 100 give
  // 120.
  return natural <= room ? natural : std::min(natural, std::max(leastWidth(widget), room));
}

// A width from the rules is not looked at here, just a wish and the content.
int PageLayout::leastWidth(Widget& widget) {
  const int wish = LayoutPass::wish(widget).width;
  return boundWidth(widget, wish >= 0 ? wish : contentWidth(widget), -1);
}

int PageLayout::contentWidth(Widget& widget) {
  const int padding = across(widget.padding());
  // What sticks out is cut off, so the content demands no width.
  if (widget.isClipping()) return padding;
  if (!hasContent(widget)) {
    if (widget.text().empty()) return isPicture(widget) ? naturalWidth(widget) : padding;
    return padding + (widget.looks().textWrap ? longestWord(widget) : LayoutPass::textFit(widget, 0).width);
  }
  const BoxRules& rules = PageLayout::rules(widget);
  int width = 0;
  if (rules.display == DisplayKind::Table) return columnsWidth(widget, true) + padding;
  // A row that wraps can put each child in a line of its own, so it needs the width of its widest
  // child and not the sum.
  const bool isRow = rules.display == DisplayKind::Flex && !rules.isColumn && !rules.wraps;
  for (const Ref<Widget>& child : widget.children()) {
    if (!isPlaced(*child)) continue;
    const int least = leastWidth(*child) + across(child->margin());
    width = isRow ? width + least + (width ? rules.columnGap : 0) : std::max(width, least);
  }
  return width + padding;
}

int PageLayout::columnsWidth(Widget& table, bool least) {
  int PageElement::Known::*cached = least ? &PageElement::Known::leastColumns : &PageElement::Known::naturalColumns;
  if (const int width = knownOf(table).*cached; width >= 0) return width;
  // The right side runs first, so the record is looked up again after the measuring, which may
  // itself have used it.
  return knownOf(table).*cached = measureColumns(table, least);
}

int PageLayout::heightAt(Widget& widget, int width, int given) {
  if (given < 0) given = givenHeight(widget, -1);
  // Without any height the content decides, and contentHeight() has then arranged the children as
  // well.
  if (given < 0) return contentHeight(widget, width);
  given = boundHeight(widget, given, -1);
  if (!hasContent(widget)) return given;
  PageElement::Known& known = knownOf(widget);
  if ((known.width != width || known.height != given) && mayArrange(widget, known)) {
    arrange(widget, width, given);
    // Stored after arranging, because arrange() may call contentHeight(), which writes its own
    // width and height into the same record.
    known.width = width;
    known.height = given;
  }
  return given;
}

int PageLayout::heightIn(Widget& widget, int width, int room) {
  // Limits that are shares need the room. If they change the height, the children are arranged
  // again for it: content of 80 with a minimum of 50% in a room of 300 is arranged a second time
  // at 150.
  const int height = heightAt(widget, width, givenHeight(widget, room)), bounded = boundHeight(widget, height, room);
  return bounded == height ? height : heightAt(widget, width, bounded);
}

int PageLayout::flowHeight(Widget& widget, int width) {
  if (hasContent(widget)) {
    // Called for its effect: arranging records the full height of the content, before any limits,
    // and that is the result here.
    contentHeight(widget, width);
    return knownOf(widget).content;
  }
  const int room = width - across(widget.padding());
  int height = 0;
  if (isPicture(widget)) {
    const Size size = pictureSize(widget.looks());
    height = size.width > 0 ? size.height * std::max(room, 0) / size.width : 0;
  } else if (!widget.text().empty()) {
    // At least 1, since flowWidth() passes 0 to measure a text without a given width.
    height = LayoutPass::textFit(widget, std::max(room, 1)).height;
  }
  return height + down(widget.padding());
}

void PageLayout::setKnownHeight(Widget& widget) {
  const auto isShare = [](const Ref<Widget>& child) {
    const auto& height = rules(*child).height;
    return height && height->share != 0;
  };
  // No given height equals -1, so the next heightAt() with a height arranges again, and children
  // with a share can be sized from it.
  if (hasContent(widget) && std::ranges::any_of(widget.children(), isShare)) knownOf(widget).height = -1;
}

int PageLayout::contentHeight(Widget& widget, int width) {
  if (!hasContent(widget)) return boundHeight(widget, flowHeight(widget, width), -1);
  PageElement::Known& known = knownOf(widget);
  if (known.wishWidth != width && mayArrange(widget, known)) {
    // The content height is recorded with a width of its own, so arranging at a given height later
    // does not lose it.
    known.wishHeight = known.height = arrange(widget, width, -1);
    known.wishWidth = known.width = width;
  }
  // Zero if the element was refused an arrangement before it ever had one.
  return std::max(known.wishHeight, 0);
}

// Rounded to the nearest pixel from 64ths: 95 gives 1, 96 gives 2.
int PageLayout::blankWidth(const Widget& widget) { return (fontOf(widget)->advance(' ') + 32) / 64; }

int PageLayout::lineHeight(const Widget& widget) {
  const int given = widget.looks().lineHeight;
  return given > 0 ? given : fontOf(widget)->lineHeight();
}

bool PageLayout::isSpaced(const Widget& widget) {
  const PageElement* element = PageElement::of(widget);
  return element && element->isSpaced;
}

std::optional<int> PageLayout::baseline(const Widget& widget, int height, bool isOfLast) {
  const BoxRules& rules = PageLayout::rules(widget);
  if (!widget.text().empty() || rules.isBreak) {
    const Ref<Font> font = fontOf(widget);
    // Extra line height is split evenly above and below: a line of 20 with a font height of 16 and
    // an ascent of 12 has its baseline at 14.
    const int line = lineHeight(widget), ascent = (line - font->lineHeight()) / 2 + font->ascent();
    if (widget.looks().textAlign & AlignVerticalCenter) return (height - line) / 2 + ascent;
    // The last line is found from the bottom: with a height of 50, a padding of 5 and a line of 20
    // it begins at 25.
    return ascent + (isOfLast || widget.looks().textAlign & AlignBottom
                         ? std::max(height - widget.padding().bottom - line, 0)
                         : widget.padding().top);
  }
  if (!hasContent(widget)) return std::nullopt;
  if (rules.display == DisplayKind::Flex) {
    const int known = PageElement::of(widget)->known.baseline;
    return known >= 0 ? std::optional(known) : std::nullopt;
  }
  const auto& children = widget.children();
  // The first child in this direction that has a baseline decides. This reads the boxes of the
  // children, so they must have been arranged before.
  for (std::size_t i = 0; i < children.size(); ++i) {
    const Widget& child = *children[isOfLast ? children.size() - 1 - i : i];
    if (!isPlaced(child)) continue;
    const Rect& box = LayoutPass::box(child);
    const auto its =
        PageLayout::rules(child).isInline ? lineBaseline(child, box.height) : baseline(child, box.height, isOfLast);
    if (its) return box.y + (child.isClipping() ? std::min(*its, box.height) : *its);
  }
  return std::nullopt;
}

int PageLayout::lineBaseline(const Widget& widget, int height) {
  const BoxRules& rules = PageLayout::rules(widget);
  // Without a baseline, or when clipped, the element stands on the line with its lower margin
  // edge, as CSS has it for inline blocks.
  const int end = height + widget.margin().bottom;
  if (widget.isClipping() && isPlainElement(widget.classOf())) return end;
  return baseline(widget, height, rules.display == DisplayKind::Block).value_or(end);
}

// Placing

int PageLayout::place(Widget& widget) {
  PageElement* element = PageElement::of(widget);
  if (!element) return 0;
  if (element->known.pass != LayoutPass::pass()) element->known = {};
  const Rect box = LayoutPass::box(widget);
  const bool isInPage = widget.parent() && hasPageLayout(*widget.parent());
  const int padding = down(widget.padding());
  // The outermost element of a page finds its height from its own rules or content.
  if (!isInPage) return heightAt(widget, box.width) - padding;
  // Its parent has decided, and usually placed all inside it already.
  heightAt(widget, box.width, box.height);
  return box.height - padding;
}

int PageLayout::arrange(Widget& widget, int width, int given) {
  const BoxRules& rules = PageLayout::rules(widget);
  const Borders& padding = widget.padding();
  PageElement& element = *PageElement::of(widget);
  const int bar = element.bar ? std::max(LayoutPass::wish(*element.bar.get()).width, 0) : 0;
  int height = given;
  // Several rounds may be needed, since a scroll bar changes the width and a limit changes the
  // height. With a width of 200, a bar of 10 and content of 120 in a height of 100, the second
  // round lays out in 190. The last round leaves the bar as it is, so that it cannot go on and off
  // forever.
  for (int round = 0; round < 4; ++round) {
    Room room{padding.left, padding.top, std::max(width - across(padding) - (element.isScrolled ? bar : 0), 0),
              height < 0 ? -1 : std::max(height - down(padding), 0)};
    // Moves the content down by the spare height: 100 with content of 60 gives 20 for Center and
    // 40 for the end. contentHeight() arranges without a height and so does not come back here.
    if (height >= 0 && rules.content != CrossAlign::Start)
      room.y += std::max(height - contentHeight(widget, width), 0) / (rules.content == CrossAlign::Center ? 2 : 1);
    int full = down(padding);
    if (rules.display == DisplayKind::Table)
      full += table(widget, room);
    else if (rules.display == DisplayKind::Flex)
      full += flex(widget, room);
    else
      full += blocks(widget, room);
    element.known.content = full;
    const int end = height >= 0 ? height : boundHeight(widget, full, -1);
    // A scroll bar takes its room as soon as there is something to scroll.
    if (bar > 0 && !rules.keepsBar && element.isScrolled != (full > end) && round < 3) {
      element.isScrolled = !element.isScrolled;
      continue;
    }
    if (height >= 0) break;
    // The height is now known. A flexible container whose limits changed it goes round once more,
    // so that its parts grow or shrink to fit.
    height = end;
    // A least or a greatest height leaves flexible parts more or less room than they asked for.
    if (rules.display != DisplayKind::Flex || end == full) break;
  }
  // Comes last, because absolute children are placed against the final size.
  placeAbsolute(widget, {width, height});
  return height;
}

void PageLayout::forget(Widget& widget) {
  if (hasPageLayout(widget)) widget.setLayout(the());
  // The parent was arranged with the old size of this widget, so its layout is out of date too.
  if (Widget* parent = widget.parent(); parent && PageElement::of(*parent)) parent->setLayout(the());
}

void PageLayout::put(Widget& widget, Rect box, const Room& room) {
  const BoxRules& rules = PageLayout::rules(widget);
  // Shifts the finished box without moving its neighbours. "left" wins over "right" and "top" over
  // "bottom", and a "right" of 10 moves it 10 to the left.
  if (rules.isRelative) {
    box.x += rules.left ? rules.left->of(room.width) : rules.right ? -rules.right->of(room.width) : 0;
    // A share of an unknown height is nothing.
    const auto down = [&](const std::optional<Length>& by) {
      return by && (room.height >= 0 || by->share == 0) ? by->of(room.height) : 0;
    };
    box.y += rules.top ? down(rules.top) : -down(rules.bottom);
  }
  // The children are laid out for the final size here. If that size was already arranged, this
  // costs nothing more.
  if (hasContent(widget)) heightAt(widget, box.width, box.height);
  LayoutPass::put(widget, box);
  if (const PageElement* element = PageElement::of(widget))
    if (Widget* bar = element->bar.get()) {
      // The bar stands inside the right border and spans the height between the upper and lower
      // one.
      const int width = std::max(LayoutPass::wish(*bar).width, 0);
      const Borders& edge = widget.looks().borderWidth;
      LayoutPass::put(*bar, {box.right() - width - edge.right, box.y + edge.top, width,
                             std::max(box.height - edge.top - edge.bottom, 0)});
    }
}

}  // namespace qn
