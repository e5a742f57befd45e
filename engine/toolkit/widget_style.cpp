/*
 * Decides what a widget looks like, lays out its text and paints it. Widgets share a computed
 * style until one overrides a part and gets a full copy of its own, and looks() picks between the
 * two. Text changes mark the layout cached in textState_ as stale; textLayoutAt() rebuilds it on
 * the next request, for measuring as well as for painting. A change of style or text asks for a
 * new arrangement only where the fitted size may differ, and otherwise just for a repaint.
 */
#include "engine/toolkit/widget_style.h"

#include <algorithm>

#include "engine/graphics/painter.h"
#include "engine/toolkit/canvas.h"
#include "engine/toolkit/colored_text.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/secret_text.h"
#include "engine/toolkit/style.h"

namespace qn {

const std::shared_ptr<const ComputedStyle>& defaultStyle() {
  // Allocated once and never freed, so the style stays valid for widgets that are destroyed while
  // the program exits.
  static const auto* looks = new std::shared_ptr<const ComputedStyle>(std::make_shared<ComputedStyle>());
  return *looks;
}

namespace {

/// Where something of this size begins when it is aligned in an area.
Point alignedIn(const Rect& area, Size size, int align) {
  // Without a flag the left or top edge is used, and right and bottom win over the centers. In an
  // area 100 wide, a width of 40 starts at 60 or 30; a width of 120 centers at -10 and stands out
  // on both sides.
  Point at = area.position();
  if (align & AlignRight)
    at.x += area.width - size.width;
  else if (align & AlignHorizontalCenter)
    at.x += (area.width - size.width) / 2;
  if (align & AlignBottom)
    at.y += area.height - size.height;
  else if (align & AlignVerticalCenter)
    at.y += (area.height - size.height) / 2;
  return at;
}

}  // namespace

// The overriding looks are a complete style, not just the differing parts, so readers need no
// merging.
const ComputedStyle& Widget::looks() const { return overrides_ ? overrides_->looks : *looks_; }

bool Widget::isOverridden(const StyleField& part) const {
  return overrides_ && std::ranges::find(overrides_->parts, part) != overrides_->parts.end();
}

// Hands out the private copy for writing. The part is noted once, because useComputedStyle()
// carries over only the noted parts; a value written without its part would be lost at the next
// change of style.
ComputedStyle& Widget::overrides(const StyleField& part) {
  const bool isNew = !isOverridden(part);
  if (!overrides_) overrides_ = std::make_unique<StyleOverrides>(*looks_);
  if (isNew) overrides_->parts.push_back(part);
  return overrides_->looks;
}

const ComputedStyle& Widget::restingLooks() const { return style_ ? style_->restingLooks() : looks(); }

void Widget::useComputedStyle(std::shared_ptr<const ComputedStyle> looks) {
  if (looks_ == looks) return;
  looks_ = std::move(looks);
  if (overrides_) {
    // Starts from the new shared style and lays the overridden parts over it: an overridden color
    // stays while a font that is not overridden follows the style. It is built aside because the
    // old looks are still the source of the copies.
    ComputedStyle worn = *looks_;
    for (const StyleField& part : overrides_->parts) part.copy(worn, overrides_->looks);
    overrides_->looks = std::move(worn);
  }
  computedStyleChanged();
}

void Widget::computedStyleChanged() {
  if (isPrototype_) return;
  const ComputedStyle& looks = this->looks();
  if (looks.autoFit != AutoFit::None && form_.fitsText && !text_.empty()) {
    const Size text = textFit(box_.width);
    // Measured at the present width, so a text that wraps to the same height needs no arrangement.
    // A different width counts only under AutoFit::Size.
    if (text.height != box_.height || (looks.autoFit == AutoFit::Size && text.width != box_.width)) rearrangeAround();
  }
  // The opacity is that of the children too.
  if (children_.empty() || std::exchange(paintedOpacity_, static_cast<float>(looks.shownOpacity())) ==
                               static_cast<float>(looks.shownOpacity()))
    repaint();
  else
    repaintBranch();
}

void Widget::repaint() {
  if (!isPrototype_) Canvas::the().repaint(*this, false);
}

void Widget::repaintBranch() {
  if (!isPrototype_) Canvas::the().repaint(*this, true);
}

// Text

void Widget::setText(std::string text, bool silent) {
  const bool hadRuns = textState_ && !textState_->runs.empty();
  // Equal letters are not enough to stop here: plain text set over colored text must still drop
  // the runs.
  if (text == text_ && !hadRuns) return;
  if (hadRuns) {
    textState_->runs.clear();
    textState_->events.clear();
  }
  changeText(std::move(text), silent);
}

void Widget::setColoredText(const Value& text) {
  ColoredText colored = coloredText(text);
  if (!textState_) textState_ = std::make_unique<TextState>();
  // Runs and events are stored before changeText(), which may measure the text and needs the new
  // runs for that. The same letters in other colors still repaint, but no text change is told.
  textState_->runs = std::move(colored.runs);
  textState_->events = std::move(colored.events);
  changeText(std::move(colored.text), false);
}

void Widget::changeText(std::string text, bool silent) {
  const std::string before = std::exchange(text_, std::move(text));
  // The old size has to be taken before the layout is marked stale, since measuring the new text
  // overwrites it.
  const bool wasOneLine = textState_ && !textState_->isStale && textState_->layout.lines().size() == 1;
  const Size size = wasOneLine ? textState_->layout.size() : Size();
  if (textState_) textState_->isStale = true;
  if (isPrototype_) return;
  // In a page, whatever has no width of its own is as wide as its text, buttons too.
  if (looks().autoFit != AutoFit::None || (element_ && form_.size.width < 0)) {
    // A changed text of the same width, such as a counter, needs no new layout.
    const bool isSame = wasOneLine && form_.fitsText && textLayoutAt(textState_->wrapWidth).size() == size;
    // A new text turns fitting on again, even after an explicit size had ended it.
    form_.fitsText = true;
    if (!isSame) rearrangeAround();
  }
  repaint();
  if (silent || !isSetUp_ || before == text_) return;
  CallStack stack;
  // Handlers get a copy, since one of them may assign another text while the others still read
  // this one.
  const std::string now = text_;
  onTextChange(now, before);  // whatever a script has assigned: an edit's cursor and view depend on it
  // For a secret text, listeners learn that it changed but not what it says; onTextChange() above
  // still gets the real one.
  hasSecretText(*this) ? textChanged(*this, "", "") : textChanged(*this, now, before);
}

int Widget::wrapWidthAt(int width) const {
  const ComputedStyle& looks = this->looks();
  // 0 stands for no wrapping, so a wrapped text gets at least 1. An offset to either side costs
  // room: a width of 100 with an offset of -8 leaves 92.
  return looks.textWrap ? std::max(width - std::abs(looks.textOffset.x), 1) : 0;
}

// Keeps a single layout for each widget. The returned reference points into that cache, so a later
// call with another width can replace what it shows.
const TextLayout& Widget::textLayoutAt(int wrapWidth) const {
  if (!textState_) textState_ = std::make_unique<TextState>();
  TextState& state = *textState_;
  const ComputedStyle& looks = this->looks();
  // Where there is room for the longest line, wrapping changes nothing.
  if (!state.isStale &&
      (state.wrapWidth == wrapWidth || (state.wrapWidth == 0 && state.layout.size().width <= wrapWidth)) &&
      state.font == looks.font.get() && state.overflowLimit == looks.textOverflowLimit &&
      state.align == looks.textAlign && state.lineHeight == looks.lineHeight)
    return state.layout;
  // These are the values compared above. Another style value that affects the layout must be both
  // stored here and compared there, or an outdated layout will be returned.
  state.wrapWidth = wrapWidth;
  state.font = looks.font.get();
  state.overflowLimit = looks.textOverflowLimit;
  state.align = looks.textAlign;
  state.lineHeight = looks.lineHeight;
  state.isStale = false;
  const auto limit = static_cast<std::size_t>(std::max(looks.textOverflowLimit, 0));
  const std::string text = shownText();
  // A limit of 0 or less means no limit. The limit counts bytes and not the dots: with 5,
  // "abcdefgh" becomes "abcde...", and the runs are cut at the same place.
  const bool isCut = limit > 0 && text.size() > limit;
  state.layout = TextLayout(isCut ? text.substr(0, limit) + "..." : text, looks.font, wrapWidth,
                            isCut ? cutRuns(state.runs, limit) : state.runs);
  if (looks.lineHeight > 0) state.layout.setLineHeight(looks.lineHeight);
  // This aligns the lines within the block; textPosition() aligns the block in its area. A single
  // line has nothing to be aligned against.
  if (state.layout.lines().size() > 1)
    state.layout.alignLines(looks.textAlign & AlignRight ? 1 : looks.textAlign & AlignHorizontalCenter ? 0.5 : 0);
  return state.layout;
}

const TextLayout& Widget::textLayout() const { return textLayoutAt(wrapWidthAt(textArea().width)); }

Size Widget::textFit(int width) const {
  // A width of 0 or less measures the text unwrapped. The offset that wrapWidthAt() takes away is
  // added back below, so text 60 wide with an offset of 8 asks for 68, and at 68 it again has its
  // 60.
  const Size text = textLayoutAt(width > 0 ? wrapWidthAt(width) : 0).size();
  return {text.width + std::abs(looks().textOffset.x), text.height};
}

void Widget::fitToText() {
  const Size size = textSize();
  setSize(size);
}

void Widget::fitHeightToText() { setHeight(textSize().height); }

void Widget::setTitle(std::string title) {
  setText(std::move(title));
  change(&ComputedStyle::textAlign, AlignTop | AlignHorizontalCenter);
  change(&ComputedStyle::color, {192, 192, 192, 255});
}

const std::vector<std::pair<std::size_t, std::size_t>>& Widget::textEvents() const {
  // Lets a widget without text state return a reference without creating one.
  static const std::vector<std::pair<std::size_t, std::size_t>> none;
  return textState_ ? textState_->events : none;
}

void Widget::forgetTextLayout() {
  if (!textState_) return;
  // For changes that the comparison in textLayoutAt() cannot notice. Without auto-fit nothing else
  // happens until the layout is next asked for.
  textState_->isStale = true;
  if (looks().autoFit != AutoFit::None) rearrangeAround();
}

Point Widget::textPosition() const {
  return alignedIn(textArea(), textLayout().size(), looks().textAlign) + looks().textOffset;
}

// Painting

namespace {

Rect placeOfImage(const ComputedStyle& looks, const Rect& rect, Size natural) {
  Rect area = rect;
  if (!looks.imageSize.isEmpty()) area = {area.x, area.y, looks.imageSize.width, looks.imageSize.height};
  area = area.moved(looks.imageOffset);
  // Leaving here for empty sizes also keeps the divisions below from dividing by zero.
  if (!looks.imageFixedRatio || natural.isEmpty() || area.isEmpty()) return area;
  // The smaller scale lets the whole image fit, and the spare room is split evenly: 100 by 50 in
  // an area of 60 by 60 becomes 60 by 30, placed 15 lower.
  const double scale = std::min(double(area.width) / natural.width, double(area.height) / natural.height);
  const int width = static_cast<int>(natural.width * scale + 0.5),
            height = static_cast<int>(natural.height * scale + 0.5);
  return {area.x + (area.width - width) / 2, area.y + (area.height - height) / 2, width, height};
}

void paintImage(Painter& painter, const ComputedStyle& looks, const Rect& rect) {
  // A part without width or height is not the same as none.
  if (looks.imageClip != Rect() && looks.imageClip.isEmpty()) return;
  const Image& image = *looks.image;
  const Rect area = placeOfImage(looks, rect, looks.imageClip.isEmpty() ? image.size() : looks.imageClip.size());
  const Rect clip = painter.clip();
  if (looks.imageRect != Rect()) painter.setClip(clip.intersection(looks.imageRect.moved(rect.position())));
  painter.setSmooth(looks.imageSmooth);
  // The first match wins: a rotated image ignores its border and repetition, and a bordered one
  // passes the repetition on to its frame.
  if (looks.imageRotation != 0)
    painter.rotated(image, area, looks.imageRotation, looks.imageClip, looks.imageColor);
  else if (!looks.imageBorder.isEmpty())
    painter.frame(image, area, looks.imageBorder, looks.imageClip, looks.imageColor, looks.imageRepeated);
  else if (looks.imageRepeated)
    painter.tiles(image, area, looks.imageClip, looks.imageColor);
  else
    painter.image(image, area, looks.imageClip, looks.imageColor);
  // The painter is shared with whatever is drawn next, so smoothing is switched back on and the
  // former clip restored.
  painter.setSmooth(true);
  painter.setClip(clip);
}

void paintIcon(Painter& painter, const ComputedStyle& looks, const Rect& rect) {
  Size size = looks.iconSize;
  // Without a size of its own the icon takes that of its clip, or else of the whole image.
  if (size.isEmpty()) size = looks.iconClip.isEmpty() ? looks.icon->size() : looks.iconClip.size();
  const Point at = alignedIn(rect, size, looks.iconAlign) + looks.iconOffset;
  painter.image(*looks.icon, {at.x, at.y, size.width, size.height}, looks.iconClip, looks.iconColor);
}

/// As much of a line as has room, and three dots; none where that leaves too little to read.
std::optional<TextLayout> shortened(const TextLayout& line, int room) {
  constexpr std::size_t kLeastKept = 3;
  const int dots = TextLayout("...", line.font()).size().width;
  // The first guess is where the dots would just fit. Each candidate is then measured as a whole
  // and loses one more position while it is still too wide.
  for (std::size_t kept = line.positionAt({room - dots, 0}); kept >= kLeastKept; --kept) {
    TextLayout cut(line.text().substr(0, kept) + "...", line.font(), 0, cutRuns(line.runs(), kept));
    if (cut.size().width > room) continue;
    cut.setLineHeight(line.lines().front().height);
    return cut;
  }
  return std::nullopt;
}

void paintBorder(Painter& painter, const ComputedStyle& looks, const Rect& rect) {
  const Borders& width = looks.borderWidth;
  // Four equal colors need one outline; otherwise each side is drawn by itself in its own color.
  if (looks.borderTop == looks.borderRight && looks.borderTop == looks.borderBottom &&
      looks.borderTop == looks.borderLeft)
    return painter.outline(rect, width, looks.borderTop);
  painter.outline(rect, {.top = width.top}, looks.borderTop);
  painter.outline(rect, {.right = width.right}, looks.borderRight);
  painter.outline(rect, {.bottom = width.bottom}, looks.borderBottom);
  painter.outline(rect, {.left = width.left}, looks.borderLeft);
}

}  // namespace

void Widget::paint(Painter& painter) {
  // Paints from back to front: background, image, border, content, icon, text. The shader covers
  // all of them and is reset at the end so that it does not reach the next widget.
  const ComputedStyle& looks = this->looks();
  const Rect rect = this->rect();
  if (!looks.shader.isEmpty()) painter.setShader(looks.shader.text());
  if (looks.background.a)
    painter.fill(looks.backgroundRect == Rect() ? rect : looks.backgroundRect.moved(rect.position()), looks.background);
  if (looks.image) paintImage(painter, looks, rect);
  if (!looks.borderWidth.isEmpty()) paintBorder(painter, looks, rect);
  paintContent(painter);
  if (looks.icon) paintIcon(painter, looks, rect);
  if (!text_.empty()) paintText(painter);
  if (!looks.shader.isEmpty()) painter.setShader({});
}

void Widget::paintText(Painter& painter) {
  const Rect area = textArea(), clip = painter.clip();
  const TextLayout& text = textLayout();
  const int room = area.width - std::abs(looks().textOffset.x);
  // Only a single line is shortened, and this returns before any clip is set, so there is none to
  // restore. If too little would remain, the full line is painted and clipped below.
  if (text.lines().size() == 1 && text.size().width > room) {
    if (const std::optional<TextLayout> cut = shortened(text, room))
      return painter.text(*cut, alignedIn(area, cut->size(), looks().textAlign) + looks().textOffset, looks().color);
  }
  if (form_.clipping || text.size().width > area.width) {
    // Columns never run into each other; a single line may stand out above and below, where letters seldom reach.
    Rect cut = area;
    // A single line is cut to the area's width but keeps the height of the current clip.
    if (text.lines().size() < 2) cut = {area.x, clip.y, area.width, clip.height};
    if (!area.isEmpty()) painter.setClip(clip.intersection(cut));
  }
  painter.text(text, textPosition(), looks().color);
  painter.setClip(clip);
}

}  // namespace qn
