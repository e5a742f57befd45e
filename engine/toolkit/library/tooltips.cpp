/*
 * Shows a tooltip beside the pointer for the widget it rests on, in one of two boxes: one for
 * plain and coloured text, one for lists of entries. The setters store the tooltip in fields of a
 * widget; entering that widget, or changing its fields while the pointer is on it, leads through
 * tell() to a display function, which fills the box, and to show(), which places it and lets it
 * follow the mouse. A widget without a tooltip shows the whole text of a cut line under the
 * pointer instead. `entered_` and each box's `following` connection hold the state, and leaving,
 * pressing or hiding clears them.
 */
#include "engine/toolkit/library/tooltips.h"

#include <algorithm>

#include "engine/graphics/window.h"
#include "engine/toolkit/colored_text.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/effects.h"
#include "engine/toolkit/library/title_label.h"
#include "engine/toolkit/text_view.h"

namespace qn {

namespace {

constexpr int kFadeMs = 100;
constexpr int kWidest = 445;   // of a line of text
constexpr int kFromEdge = 10;  // nearer to the window's edge, it changes sides
constexpr int kDarkestOnDark = 0x50;
constexpr double kDimmed = 0.4;

const std::string kTooltipChild = "toolTipWidget";
const Name kPlain("tooltip"), kSpecial("specialtooltip"), kColored("parseColoreDisplay");

bool hasTooltip(const Widget& widget) {
  return std::ranges::any_of(std::initializer_list<Name>{kPlain, kSpecial, kColored},
                             [&](Name kind) { return !widget.field(kind).isNone(); });
}

// A tooltip child is faint while it has nothing to tell.
void dim(Widget& teller) { teller.change(&ComputedStyle::opacity, hasTooltip(teller) ? 1 : kDimmed); }

/// Stores a tooltip on the widget's tooltip child if it has one, else on the widget.
void keep(Widget& widget, Name kind, Value tooltip) {
  Widget* child = widget.childById(kTooltipChild);
  Widget& teller = child ? *child : widget;
  teller.setField(kind, std::move(tooltip));
  if (teller.id() == kTooltipChild) dim(teller);
  Tooltips::changed(teller);
}

/// Fields that are written in scroll instead.
bool isCut(const Widget& line) {
  // Such a label shortens its text to fit, so it is asked and not measured.
  if (const auto* label = dynamic_cast<const TitleLabel*>(&line)) return label->isCut();
  return !line.text().empty() && !dynamic_cast<const TextView*>(&line) &&
         line.textSize().width + std::abs(line.looks().textOffset.x) > line.paddingRect().width;
}

std::vector<TooltipEntry> entriesOf(const Value& special) {
  if (special.isText()) return {{"", special.text()}};
  return fromValue<std::vector<TooltipEntry>>(special);
}

/// Whether some of its text would be unreadable on the usual dark background.
bool isWrittenDark(const List& pieces) {
  const auto isDark = [](const TextLayout::Run& run) {
    // Judged by the brightest channel: pure blue is not dark, as its blue alone is above the
    // limit.
    return std::max({run.color.r, run.color.g, run.color.b}) < kDarkestOnDark;
  };
  return std::ranges::any_of(coloredText(pieces).runs, isDark);
}

/// Where a tooltip of this length begins on one axis: behind the pointer, or before it where there is no room.
int besidePointer(int pointer, int length, int windowLength) {
  // In a window of 800, a length of 100 with the pointer at 300 begins at 311. At 700 it would
  // pass the edge, so it begins at 598 and ends just before the pointer. The last pointer place
  // without a change, 689, gives 700 and ends exactly at the edge.
  const int at = pointer + 1;
  return windowLength - (at + length) < kFromEdge ? at - length - 3 : at + 10;
}

}  // namespace

void Widget::setTooltip(const Value& text) { keep(*this, kPlain, text); }
void Widget::setColoredTooltip(const Value& text) { keep(*this, kColored, text); }
void Widget::setSpecialTooltip(const Value& entries) {
  // A lone text becomes one entry without a header, so that the field holds a list in either case.
  setField(kSpecial, entries.isText() ? toValue(entriesOf(entries)) : entries);
  Tooltips::changed(*this);
}

void Widget::removeTooltip() {
  for (Name kind : {kPlain, kSpecial, kColored}) setField(kind, {});
  Tooltips::changed(*this);
}

Tooltips& Tooltips::the() {
  static auto* tooltips = new Tooltips;
  return *tooltips;
}

Tooltips::Tooltips() {
  watching_ = this;
  // Comes before the other handlers of the press, so a tooltip they open is not closed by it.
  connect(nullptr, Window::the().mousePressed, [this] { endAtPress(); }, Order::First);
  connect(nullptr, InputRouter::the().hoverChanged,
          [this](Widget& widget, bool on) { on ? enter(widget) : leave(widget); });
  connect(nullptr, root().mouseMoved, [this] { showCutLine(); });
  connectEvery(nullptr, &Widget::styleApplied,
               [](Widget& widget, const std::string&, const Record&) { handOver(widget); });
}

// Watching

void Tooltips::enter(Widget& widget) {
  // While a widget is held, as in a drag, no tooltip begins.
  if (InputRouter::the().heldWidget()) return;
  entered_ = Weak<Widget>(&widget);
  tell(widget);
}

void Tooltips::leave(Widget& widget) {
  // A late notice from a widget left earlier must not close the tooltip of the one entered since.
  if (entered_.get() != &widget) return;
  entered_ = cutLine_ = {};
  hide(text_);
  hide(special_);
}

void Tooltips::changed(Widget& widget) {
  // Only the widget under the pointer matters; the others are read when they are entered.
  if (!watching_ || watching_->entered_.get() != &widget) return;
  const Box* shown = watching_->tell(widget);
  for (Box* box : {&watching_->text_, &watching_->special_})
    if (box != shown) hide(*box);
}

/// Gives the box that shows the widget's tooltip, or none.
Tooltips::Box* Tooltips::tell(Widget& widget) {
  // Plain text goes before entries, and entries before coloured text. A plain tooltip that is
  // empty shows nothing and also keeps the other two back.
  if (const Value plain = widget.field(kPlain); !plain.isNone()) {
    display(plain);
    return plain.asText().empty() ? nullptr : &text_;
  }
  if (const Value special = widget.field(kSpecial); !special.isNone()) {
    displaySpecial(entriesOf(special));
    return &special_;
  }
  if (const Value colored = widget.field(kColored); !colored.isNone()) {
    displayColored(colored);
    return &text_;
  }
  return nullptr;
}

void Tooltips::showCutLine() {
  const Ref<Widget> rested = entered_.get();
  if (!rested || hasTooltip(*rested)) return;
  Widget* line = InputRouter::widgetAt(*rested, InputRouter::the().pointer(), true);
  if (line && !isCut(*line)) line = nullptr;
  // This runs at every mouse move; the box is touched only when another line, or none, is under
  // the pointer.
  if (line == cutLine_.get()) return;
  cutLine_ = line;
  line ? display(line->text()) : hide(text_);
}

void Tooltips::endAtPress() {
  // With no entered widget, moving the mouse does not bring a cut line back until a widget is
  // entered again.
  entered_ = cutLine_ = {};
  for (Box* box : {&text_, &special_}) {
    hide(*box);
    // hide() above only starts the fade; a press removes the box at once.
    if (box->widget) box->widget->hide();
  }
}

/// Moves the tooltip from a widget's style to its tooltip child, whichever of the two is created first.
void Tooltips::handOver(Widget& widget) {
  const bool isTeller = widget.id() == kTooltipChild;
  if (!isTeller && !hasTooltip(widget)) return;
  // A style may give plain text, which has to become entries before it is moved.
  if (const Value special = widget.field(kSpecial); special.isText()) widget.setSpecialTooltip(special);
  Widget* teller = isTeller ? &widget : widget.childById(kTooltipChild);
  Widget* owner = isTeller ? widget.parent() : &widget;
  // Without a tooltip child the widget keeps its tooltip. If the child comes later, its own style
  // brings it here and the fields are fetched from the parent.
  if (!teller) return;
  for (Name kind : {kPlain, kSpecial, kColored}) {
    if (!owner || owner->field(kind).isNone()) continue;
    teller->setField(kind, owner->field(kind));
    owner->setField(kind, {});
  }
  dim(*teller);
}

// Showing

Widget* Tooltips::ready(Box& box, const char* style) {
  // Replacing the whole box also drops a `following` that belonged to the destroyed widget.
  if (!box.widget || box.widget->isDestroyed()) box = {Widget::create(style, &root()), nullptr};
  return box.widget.get();
}

Widget* Tooltips::readyLabel(const char* style) {
  Widget* label = ready(text_, style);
  // Plain and coloured texts share this box, so it may still have the other's style.
  if (label && label->styleName() != style) label->applyStyle(style);
  return label;
}

void Tooltips::display(const Value& text) {
  if (text.isNone() || text.asText().empty()) return;
  Widget* label = readyLabel("ToolTip");
  if (!label) return;
  label->setText(text.asText());
  showText(*label);
}

void Tooltips::displayColored(const Value& text) {
  const Value plain = text.plain();
  const List pieces = plain.isList() ? plain.list() : colorMarkup(plain.asText());
  if (pieces.empty()) return;
  Widget* label = readyLabel(isWrittenDark(pieces) ? "LightToolTip" : "ToolTip");
  if (!label) return;
  label->setColoredText(pieces);
  showText(*label);
}

void Tooltips::showText(Widget& label) {
  const Point offset = label.looks().textOffset;  // the same room on every side
  // Measured at the greatest width first, then shrunk to the text: with an offset of 5, 3 a text
  // of 200 by 14 gives a box of 210 by 20.
  label.setWidth(kWidest + offset.x);
  const Size text = label.textSize();
  label.setSize({text.width + 2 * offset.x, text.height + 2 * offset.y});
  show(text_);
}

void Tooltips::displaySpecial(const std::vector<TooltipEntry>& entries) {
  Widget* panel = ready(special_, "SpecialToolTip");
  if (!panel) return;
  panel->destroyChildren();
  int width = 0;
  auto add = [&](const char* style, const std::string& text) {
    const Ref<Widget> label = Widget::create(style, panel);
    if (!label) return;
    label->setWidth(kWidest);
    label->setText(text);
    label->fitToText();
    width = std::max(width, label->width());
  };
  for (const TooltipEntry& entry : entries) {
    if (!entry.header.empty()) add("ToolTipHeader", entry.header);
    add("ToolTipInfo", entry.info);
  }
  // As wide as its widest line, with the padding on both sides.
  panel->setWidth(width + panel->padding().left + panel->padding().right);
  show(special_);
}

void Tooltips::show(Box& box) {
  Widget& widget = *box.widget;
  widget.show();
  widget.raise();
  // Needs the final size, so callers set the text and size before show().
  place(widget);
  // A connection means the box is already up: new content moves it but does not fade it in again.
  if (box.following) return;
  fadeIn(widget, kFadeMs);
  box.following = connect(&widget, root().mouseMoved, [&widget] { place(widget); });
}

void Tooltips::place(Widget& widget) {
  const Point pointer = InputRouter::the().pointer();
  const Size window = root().size(), size = widget.size();
  widget.setPosition(
      {besidePointer(pointer.x, size.width, window.width), besidePointer(pointer.y, size.height, window.height)});
}

void Tooltips::hide() {
  // Forgets the widget only if a text was up, or the next mouse move could show its cut line
  // again.
  if (text_.following) entered_ = {};
  hide(text_);
}

void Tooltips::hideSpecial() {
  if (special_.following) entered_ = {};
  hide(special_);
}

void Tooltips::hide(Box& box) {
  // Without a connection the box is hidden or already fading, so repeated calls do nothing.
  if (!box.following) return;
  box.following->disconnect();
  box.following = nullptr;
  if (!box.widget->isDestroyed()) fadeOut(*box.widget, kFadeMs);
}

}  // namespace qn
