/*
 * Computes the boxes of widgets and notifies them afterwards. settle() takes the queued widgets
 * from the outermost inwards, and placeChildren() lays out each one's children, by its box layout
 * or by their anchors, and goes on into those that need it. put() stores a new box and notes the
 * widget in changed_, while finished layouts are noted in arranged_. Only when the arranging is
 * over does tell() work through both lists, since handlers may change the geometry again.
 * isArranging_ keeps settle() and placeFree() from starting inside a pass.
 */
#include "engine/toolkit/layout_pass.h"

#include <algorithm>

#include "engine/base/log.h"

namespace qn {

namespace {
const Name kParent("parent"), kPrevious("prev"), kNext("next");

// A handler may call settle(), which calls tell() again; this bounds how deep that goes.
constexpr int kDeepestTelling = 8;
constexpr int kMostRounds = 100;

// Meeting a widget that is still kBeingPlaced is how a circle of anchors is noticed.
enum : std::uint8_t { kNotPlaced, kBeingPlaced, kPlaced };  // Widget::mark_

int depthOf(const Widget& widget) {
  int depth = 0;
  for (const Widget* w = widget.parent(); w; w = w->parent()) ++depth;
  return depth;
}
}  // namespace

void LayoutPass::settle() {
  if (isArranging_) return;
  isArranging_ = true;
  ++pass_;
  // Arranging can queue more widgets, so it goes on until none are left.
  while (!due_.empty()) {
    std::vector<std::pair<int, Ref<Widget>>> due;
    for (Ref<Widget>& widget : due_)
      if (!widget->isArranged_ && !widget->isDestroyed()) due.emplace_back(depthOf(*widget), std::move(widget));
    due_.clear();
    // Outer widgets first: arranging them often arranges inner ones too, and the check below then
    // passes over those. Equal depths keep the order in which they were queued.
    std::ranges::stable_sort(due, {}, [](const auto& entry) { return entry.first; });
    for (const auto& [depth, widget] : due)
      if (!widget->isArranged_) arrange(*widget);
  }
  // Cleared before tell(), so that a handler can call settle() and have it take effect.
  isArranging_ = false;
  tell();
}

// Gives the widget its box at once, but not its children: if they need a new layout, it is handed
// to add() for later.
void LayoutPass::placeFree(Widget& widget) {
  if (isArranging_) return;
  isArranging_ = true;
  ++pass_;
  putAsWished(widget);
  if (!widget.isArranged_) add(widget);
  isArranging_ = false;
  tell();
}

void LayoutPass::putAsWished(Widget& widget) {
  // -1 leaves a dimension open; nothing outside the widget decides it.
  const Size size = sizeOf(widget, -1, -1);
  put(widget, {widget.form_.position.x, widget.form_.position.y, size.width, size.height});
}

// Only a widget without a parent is placed here; the others have their box from their parent. The
// second check is needed because sizeOf() may have laid out the children already.
void LayoutPass::arrange(Widget& widget) {
  if (!widget.parent_) putAsWished(widget);
  if (!widget.isArranged_) placeChildren(widget);
}

void LayoutPass::placeChildren(Widget& widget) {
  // Such a layout goes on where it stopped: with 50 children placed and 2 added, it starts at
  // index 50. put() sets placed_ back to 0 on a new size, which makes it start over.
  const std::size_t first = widget.layout_ && widget.layout_->keepsEarlier() ? widget.placed_ : 0;
  widget.isArranged_ = true;
  widget.placed_ = static_cast<std::uint32_t>(widget.children_.size());
  if (widget.layout_) {
    const int length = widget.layout_->apply(widget, first);
    if (widget.layout_->fitChildren) fit(widget, length);
  } else {
    // Two may hold each other, one across and the other down: the second round knows where both are.
    if (!placeAllAnchored(widget)) placeAllAnchored(widget);
  }
  // Earlier children have not moved, and queue their own layout when they need one.
  for (std::size_t i = first; i < widget.children_.size(); ++i)
    if (!widget.children_[i]->isArranged_) placeChildren(*widget.children_[i]);
  // Added after the children have been handled, so inner widgets are told of their layout before
  // the outer one.
  arranged_.emplace_back(&widget);
}

// Length is what the children take up along the layout's direction. A vertical one with length 100
// and paddings of 4 and 6 becomes 110 high, unless the bounds say otherwise.
void LayoutPass::fit(Widget& widget, int length) {
  const Borders& padding = widget.form_.padding;
  Size size = widget.box_.size();
  if (widget.layout_->kind == BoxLayout::Kind::Horizontal)
    size.width = length + padding.left + padding.right;
  else
    size.height = length + padding.top + padding.bottom;
  size = bounded(widget, size);
  // On a new size put() marks the children as not laid out, which would start the whole work
  // again; the marks are therefore set back.
  put(widget, {widget.box_.x, widget.box_.y, size.width, size.height});
  // The children do not depend on the size that results from them.
  widget.isArranged_ = true;
  widget.placed_ = static_cast<std::uint32_t>(widget.children_.size());
}

// The minimum is applied last and wins over a smaller maximum: a width of 50 with a maximum of 40
// and a minimum of 60 gives 60.
Size LayoutPass::bounded(const Widget& widget, Size size) {
  const Size least = widget.form_.minimum, most = widget.form_.maximum;
  return {std::max(std::min(size.width, most.width), least.width),
          std::max(std::min(size.height, most.height), least.height)};
}

bool LayoutPass::placeAllAnchored(Widget& parent) {
  for (const Ref<Widget>& child : parent.children_) child->mark_ = kNotPlaced;
  bool areAllKnown = true;
  // The &= does not stop at the first false, so every child gets placed even when some are in a
  // circle.
  for (std::size_t i = 0; i < parent.children_.size(); ++i) areAllKnown &= placeAnchored(parent, i);
  return areAllKnown;
}

/// False when it needs the place of a widget that needs its own.
bool LayoutPass::placeAnchored(Widget& parent, std::size_t position) {
  Widget& widget = *parent.children_[position];
  // If A holds on to B and B to A, placing A places B, which finds A unfinished and gets false. B
  // then uses A's box as it was, and the false is passed back up to ask for a second round.
  if (widget.mark_ != kNotPlaced) return widget.mark_ == kPlaced;
  const Widget::Form& form = widget.form_;
  if (widget.anchors_.empty()) {
    widget.mark_ = kPlaced;
    putAsWished(widget);
    return true;
  }
  widget.mark_ = kBeingPlaced;
  bool isKnown = true;

  // An edge stays empty when no anchor gives it a line; of two anchors for the same edge the later
  // one counts.
  std::optional<int> edges[7];  // by AnchorEdge
  for (const Widget::Anchor& anchor : widget.anchors_) {
    Rect target;
    if (anchor.target == kParent) {
      target = inside(parent);
    } else {
      // The number of children stands for "not found". For the first child, position - 1 wraps
      // around to a huge number, so the check below drops that anchor as well.
      std::size_t at = parent.children_.size();
      if (anchor.target == kPrevious)
        at = position - 1;
      else if (anchor.target == kNext)
        at = position + 1;
      else if (anchor.target.isEmpty())
        at = parent.childPosition(anchor.widget.get());
      else
        for (at = 0; at < parent.children_.size() && parent.children_[at]->id_ != anchor.target.text();) ++at;
      if (at >= parent.children_.size() || at == position) continue;
      // The target is placed first, as its box is read in the next line.
      isKnown &= placeAnchored(parent, at);
      target = parent.children_[at]->box_;
    }
    int line = 0;
    switch (anchor.targetEdge) {
      case AnchorEdge::None:
        // Goes on with the next anchor, not just past the switch, so the edge stays empty.
        continue;
      case AnchorEdge::Top:
        line = target.y;
        break;
      case AnchorEdge::Bottom:
        line = target.bottom();
        break;
      case AnchorEdge::Left:
        line = target.x;
        break;
      case AnchorEdge::Right:
        line = target.right();
        break;
      case AnchorEdge::VerticalCenter:
        line = target.center().y;
        break;
      case AnchorEdge::HorizontalCenter:
        line = target.center().x;
        break;
    }
    edges[static_cast<int>(anchor.edge)] = line;
  }

  const Borders& margin = form.margin;
  auto edge = [&](AnchorEdge which) { return edges[static_cast<int>(which)]; };
  const auto left = edge(AnchorEdge::Left), right = edge(AnchorEdge::Right);
  const auto top = edge(AnchorEdge::Top), bottom = edge(AnchorEdge::Bottom);
  const auto centerX = edge(AnchorEdge::HorizontalCenter), centerY = edge(AnchorEdge::VerticalCenter);
  // Two opposite edges fix the dimension: left 10 and right 200 with margins of 5 give 200 - 5 -
  // 10 - 5 = 180. Otherwise it is -1 and sizeOf() decides.
  const int width = left && right ? std::max(*right - margin.right - *left - margin.left, 0) : -1;
  const int height = top && bottom ? std::max(*bottom - margin.bottom - *top - margin.top, 0) : -1;
  const Size size = sizeOf(widget, width, height);
  Rect box{form.position.x, form.position.y, size.width, size.height};
  // Left goes before right, and right before the center; with none of them the widget's own
  // position holds. At a center the left margin only shifts: center 400, width 300 and margin 10
  // give 260.
  if (left)
    box.x = *left + margin.left;
  else if (right)
    box.x = *right - margin.right - size.width;
  else if (centerX)
    box.x = *centerX - size.width / 2 + margin.left;
  if (top)
    box.y = *top + margin.top;
  else if (bottom)
    box.y = *bottom - margin.bottom - size.height;
  else if (centerY)
    box.y = *centerY - size.height / 2 + margin.top;
  // A dialog that is higher than the screen keeps its title in sight.
  if (centerY && !parent.parent_ && size.height > parent.box_.height) box.y = 0;
  put(widget, box);
  widget.mark_ = kPlaced;
  return isKnown;
}

// Relative to the widget's own corner, as the boxes of its children are. 200 by 100 with paddings
// of 10 gives {10, 10, 180, 80}.
Rect LayoutPass::inside(const Widget& widget) {
  const Borders& padding = widget.form_.padding;
  return {padding.left, padding.top, std::max(widget.box_.width - padding.left - padding.right, 0),
          std::max(widget.box_.height - padding.top - padding.bottom, 0)};
}

// Dimensions that the text decides are given as 0 here, without measuring it.
Size LayoutPass::ownSize(const Widget& widget) {
  Size size = widget.form_.size;
  if (widget.form_.fitsText && widget.looks().autoFit != AutoFit::None) {
    size.height = 0;
    if (widget.looks().autoFit == AutoFit::Size) size.width = 0;
  }
  return size;
}

// A width or height of 0 or more is fixed by the caller and goes before text, form and layout; the
// bounds apply to it all the same.
Size LayoutPass::sizeOf(Widget& widget, int width, int height) {
  const Widget::Form& form = widget.form_;
  Size size = form.size;
  if (const AutoFit fit = widget.looks().autoFit; fit != AutoFit::None && form.fitsText) {
    // The bounds come first, so the text is measured for the width the widget can really have.
    const int available = bounded(widget, {std::max(width >= 0 ? width : form.size.width, 0), 0}).width;
    const int padding = form.padsText ? form.padding.left + form.padding.right : 0;
    const Size text = widget.textFit(available - padding);
    if (fit == AutoFit::Size) size.width = text.width;
    size.height = text.height;
  }
  if (width < 0 && size.width < 0 && widget.layout_ && widget.layout_->width)
    size.width = widget.layout_->width(widget);
  size =
      bounded(widget, {width >= 0 ? width : std::max(size.width, 0), height >= 0 ? height : std::max(size.height, 0)});
  if (!widget.layout_ || !widget.layout_->fitChildren || widget.children_.empty()) return size;

  // It takes one dimension from its children; the last result holds until they are laid out again.
  const bool isWide = widget.layout_->kind == BoxLayout::Kind::Horizontal;
  if ((isWide ? width : height) >= 0) return size;
  (isWide ? size.width : size.height) = isWide ? widget.box_.width : widget.box_.height;
  // The other dimension has to be in the box before the children are laid out in it.
  // placeChildren() ends in fit(), which writes the length into the box that is returned.
  put(widget, {widget.box_.x, widget.box_.y, size.width, size.height});
  if (!widget.isArranged_) placeChildren(widget);
  return widget.box_.size();
}

void LayoutPass::put(Widget& widget, const Rect& box) {
  if (box == widget.box_) return;
  // While the box still equals the one last told, this change is not listed yet; further changes
  // before the notice need no second entry.
  if (widget.box_ == widget.told_) changed_.emplace_back(&widget);
  const bool isResized = box.size() != widget.box_.size();
  widget.box_ = box;
  // Children's boxes are relative to this one, so a mere move leaves them valid.
  if (isResized && !widget.children_.empty()) {
    widget.isArranged_ = false;
    widget.placed_ = 0;
  }
  widget.repaintBranch();
}

void LayoutPass::tell() {
  // At the depth limit the lists stay filled, and the loop of an outer call takes them up.
  if (telling_ == kDeepestTelling || (changed_.empty() && arranged_.empty())) return;
  CallStack stack;
  // An exception from one widget must not keep the others from being notified.
  const auto tellAll = [](const std::vector<Ref<Widget>>& widgets, void (Widget::*news)()) {
    for (const Ref<Widget>& widget : widgets) {
      try {
        (widget.get()->*news)();
      } catch (const std::exception& failure) {
        error("{}: {}", widget->source(), failure.what());
      }
    }
  };
  ++telling_;
  for (int round = 0; !changed_.empty() || !arranged_.empty(); ++round) {
    // Taken out before anyone is told, so that what handlers add goes into the next round and not
    // into the list being walked.
    const auto changed = std::exchange(changed_, {});
    const auto arranged = std::exchange(arranged_, {});
    if (round == kMostRounds || hasGivenUp_) {
      // All end that are under way. If each of them went on for as many rounds, that would take for ever.
      const Widget& widget = *(changed.empty() ? arranged : changed)[0];
      if (!std::exchange(hasGivenUp_, true))
        warning("{}: the geometry of widget \"{}\" never settles", widget.source(), widget.id());
      // put() lists a widget only while both boxes are equal; without this the widget would stay
      // unlisted at its later changes.
      for (const Ref<Widget>& widget : changed) widget->told_ = widget->box_;
      break;
    }
    tellAll(changed, &Widget::tellGeometry);
    tellAll(arranged, &Widget::tellLayout);
  }
  // Only the outermost call resets this; until then, every call under way gives up as well.
  if (--telling_ == 0) hasGivenUp_ = false;
}

}  // namespace qn
