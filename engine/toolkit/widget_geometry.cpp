/*
 * Geometry setters store a wish in form_, pass it through inReach, and ask for a new arrangement
 * only if something really changed. That request marks the widget or its parent and queues it in
 * LayoutPass, so several setters in a row can share one pass. Readers such as rect() settle a due
 * pass first and therefore see current boxes. Boxes are relative to the parent, while positions
 * given and returned here are absolute; origin() converts between them. Prototypes only keep their
 * form and never enter a pass.
 */
#include <algorithm>

#include "engine/graphics/window.h"
#include "engine/toolkit/canvas.h"
#include "engine/toolkit/in_reach.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/style.h"

namespace qn {

// A prototype is never arranged, so its form answers directly, with an unset (negative) size read
// as 0: a width of -1 gives 0. For other widgets this call may settle a pass and so move boxes;
// read other geometry after it, not before.
Rect Widget::rect() const {
  if (isPrototype_)
    return {form_.position.x, form_.position.y, std::max(form_.size.width, 0), std::max(form_.size.height, 0)};
  if (LayoutPass::isDue()) LayoutPass::settle();
  return place();
}

// Adds up the ancestors' boxes as they stand, without settling. With a parent at (10, 10) scrolled
// by (0, 30) inside a root at (100, 100), the result is (110, 80).
Point Widget::origin() const {
  Point origin;
  for (const Widget* w = parent_; w; w = w->parent_) origin = origin + w->box_.position() - w->form_.virtualOffset;
  return origin;
}

void Widget::setRect(const Rect& rect) {
  // Both wishes are made before the test; calling them inside the || would skip the size whenever
  // the position had changed.
  const bool isMoved = wishPosition(rect.position());
  const bool isResized = wishSize(std::max(rect.width, 0), std::max(rect.height, 0));
  if (isMoved || isResized) rearrangeAround();
}

void Widget::setPosition(Point position) {
  if (wishPosition(position)) rearrangeAround();
}

bool Widget::wishPosition(Point position) {
  // Siblings that have moved do not move the parent, so many free ones can be placed without a pass for each.
  const bool isOriginKnown = parent_ && parent_->parent_ && isFree() && LayoutPass::isOnlyDue(*parent_);
  // Must come before origin(), which reads the ancestors' boxes and would otherwise convert with
  // outdated ones.
  if (!isPrototype_ && !isOriginKnown && LayoutPass::isDue()) LayoutPass::settle();
  const Point at = inReach(inReach(position) - origin());
  // The exchange comes first so that the wish is stored in any case. An unchanged wish still
  // counts when the box stands somewhere else, so that the widget is placed again.
  return std::exchange(form_.position, at) != at || (!isPrototype_ && at != box_.position());
}

void Widget::setSize(Size size) {
  if (wishSize(std::max(size.width, 0), std::max(size.height, 0))) rearrangeAround();
}
void Widget::setWidth(int width) {
  if (wishSize(std::max(width, 0), -1)) rearrangeAround();
}
void Widget::setHeight(int height) {
  if (wishSize(-1, std::max(height, 0))) rearrangeAround();
}

// A negative width or height leaves that side alone, which is why the setters raise their own
// values to at least 0. Setting only the width of a widget that fits its height to its text keeps
// the fit; setting a height, or either side under AutoFit::Size, ends it.
bool Widget::wishSize(int width, int height) {
  Form form = form_;
  if (const AutoFit fit = looks().autoFit; fit != AutoFit::None && form.fitsText) {
    const bool overrules = height >= 0 || fit == AutoFit::Size;
    if (isPrototype_) {
      // An explicit size in a style overrides a label's auto-resize.
      if (overrules) change(&ComputedStyle::autoFit, height >= 0 ? AutoFit::None : AutoFit::Height);
    } else if (overrules) {
      form.fitsText = false;
      // Takes over the size that the fit had produced, so the side not given keeps it: a label
      // fitted to 80 by 20 and given a width of 100 becomes 100 by 20.
      if (fit == AutoFit::Size || !element_) form.size = rect().size();
    }
  }
  if (width >= 0) form.size.width = inReach(width);
  if (height >= 0) form.size.height = inReach(height);
  const bool isChanged = form.size != form_.size || form.fitsText != form_.fitsText;
  form_ = form;
  return isChanged;
}

void Widget::setMinimumSize(Size size) {
  size = inReach(size);
  if (std::exchange(form_.minimum, size) == size) return;
  // A layout that fits its children takes part in the widget's own size, so its arrangement is
  // redone as well as the surroundings.
  if (layout_ && layout_->fitChildren) rearrange();
  rearrangeAround();
}

void Widget::setMaximumSize(Size size) {
  size = inReach(size);
  if (std::exchange(form_.maximum, size) == size) return;
  if (layout_ && layout_->fitChildren) rearrange();
  rearrangeAround();
}

void Widget::setMargin(int Borders::*side, int pixels) {
  Borders margin = form_.margin;
  margin.*side = pixels;
  setMargin(margin);
}

void Widget::setMargin(const Borders& wished) {
  const Borders margin = inReach(wished);
  if (std::exchange(form_.margin, margin) == margin || isPrototype_) return;
  // A margin matters only to the parent's arrangement, whereas padding below changes the widget's
  // own inside.
  rearrangeFromHere();
}

void Widget::setPadding(const Borders& wished) {
  const Borders padding = inReach(wished);
  if (std::exchange(form_.padding, padding) == padding || isPrototype_) return;
  rearrange();
  if (form_.clipping) repaintBranch();
}

Rect Widget::marginRect() const {
  const Rect r = rect();
  const Borders& m = form_.margin;
  return {r.x - m.left, r.y - m.top, r.width + m.left + m.right, r.height + m.top + m.bottom};
}

Rect Widget::paddingRect() const {
  const Point at = rect().position();  // asked first: that may arrange it anew
  return LayoutPass::inside(*this).moved(at);
}

Rect Widget::childrenRect() const {
  // rect() settles first, so the child boxes read below are current. With no shown child the
  // result stays empty and is not moved to the widget's position.
  const Point origin = rect().position() - form_.virtualOffset;
  Rect around;
  for (const Ref<Widget>& child : children_)
    if (child->form_.shown) around = around.united(child->box_);
  return around.isEmpty() ? around : around.moved(origin);
}

void Widget::keepInsideParent() {
  const Rect r = rect();  // first, since it may run handlers that take the widget away
  if (!parent_) return;
  const Rect room = parent_->rect();
  // The lower bound is applied last, so a widget larger than its parent lines up with the left and
  // top edges. In a room from 0 to 100, a width of 30 at 90 moves to 70, and a width of 120 goes
  // to 0.
  setPosition({std::max(std::min(r.x, room.right() - r.width), room.x),
               std::max(std::min(r.y, room.bottom() - r.height), room.y)});
}

void Widget::setVirtualOffset(Point wished) {
  const Point offset = inReach(wished);
  // No arrangement is needed: the child boxes stay the same, and origin() subtracts the offset
  // when it is asked.
  if (std::exchange(form_.virtualOffset, offset) != offset && !isPrototype_) repaintBranch();
}

void Widget::setClipping(bool on) {
  if (std::exchange(form_.clipping, on) != on && !isPrototype_) repaintBranch();
}

// Anchors

void Widget::anchor(AnchorEdge edge, std::string_view target, AnchorEdge targetEdge) {
  setAnchor({edge, targetEdge, Name(target)});
}

void Widget::anchor(AnchorEdge edge, Widget& target, AnchorEdge targetEdge) {
  if (&target == parent_)
    setAnchor({edge, targetEdge, Name("parent")});
  else
    setAnchor({edge, targetEdge, Name(), Weak<Widget>(&target)});
}

// Keeps at most one anchor for each edge: a second one replaces the first, and an identical one
// changes nothing. Bad edges throw before anchors_ is touched.
void Widget::setAnchor(Anchor anchor) {
  for (AnchorEdge edge : {anchor.edge, anchor.targetEdge})
    if (edge < AnchorEdge::None || edge > AnchorEdge::HorizontalCenter)
      throw std::runtime_error("there is no such edge");
  auto known = std::ranges::find(anchors_, anchor.edge, &Anchor::edge);
  if (known == anchors_.end()) {
    anchors_.push_back(std::move(anchor));
  } else {
    if (known->targetEdge == anchor.targetEdge && known->target == anchor.target &&
        known->widget.get() == anchor.widget.get())
      return;
    *known = std::move(anchor);
  }
  rearrangeAround();
}

void Widget::removeAnchor(AnchorEdge edge) {
  if (!hasAnchor(edge)) return;
  // The last anchor goes through removeAnchors(), which lets the widget stay where it is.
  if (anchors_.size() == 1) return removeAnchors();
  std::erase_if(anchors_, [edge](const Anchor& anchor) { return anchor.edge == edge; });
  rearrangeAround();
}

void Widget::removeAnchors() {
  if (anchors_.empty()) return;
  if (!isPrototype_) {
    // rect() settles while the anchors still apply, so the box copied into the form next is the
    // place they gave.
    const Rect now = rect();
    form_.position = box_.position();
    // It also keeps a size that only its anchors gave it.
    if (now.size() != form_.size && looks().autoFit == AutoFit::None) form_.size = now.size();
  }
  anchors_.clear();
  rearrangeAround();
}

void Widget::fill(std::string_view target) {
  for (AnchorEdge edge : {AnchorEdge::Top, AnchorEdge::Bottom, AnchorEdge::Left, AnchorEdge::Right})
    anchor(edge, target, edge);
}

void Widget::centerIn(std::string_view target) {
  anchor(AnchorEdge::VerticalCenter, target, AnchorEdge::VerticalCenter);
  anchor(AnchorEdge::HorizontalCenter, target, AnchorEdge::HorizontalCenter);
}

bool Widget::hasAnchor(AnchorEdge edge) const {
  return std::ranges::find(anchors_, edge, &Anchor::edge) != anchors_.end();
}

// Arrangement

void Widget::setLayout(std::shared_ptr<const BoxLayout> layout) {
  layout_ = std::move(layout);
  rearrange();
}

void Widget::updateLayout() {
  rearrange();
  LayoutPass::settle();
}

void Widget::rearrange(std::size_t from) {
  // Lowered even if the widget is already queued, so the earliest changed child wins: calls with
  // 5, 2 and 4 leave at most 2.
  placed_ = static_cast<std::uint32_t>(std::min<std::size_t>(placed_, from));
  if (!isArranged_ || isPrototype_) return;
  // Cleared before going up to the parent, so a repeated call ends at the check above.
  isArranged_ = false;
  LayoutPass::add(*this);
  if (layout_ && layout_->fitChildren) rearrangeFromHere();
  if (!form_.shown || !vertexRange_.areKept) return;
  Window::the().wantFrame();
}

void Widget::rearrangeFromHere() {
  if (!parent_) return;
  // Earlier siblings in a box layout are unaffected. The search runs from the end, where lists grow.
  const auto& siblings = parent_->children_;
  // Without a box layout the parent starts again from its first child. With one, the loop stops at
  // this widget's index: for the third of five children it tries 4 and 3 and stops at 2.
  std::size_t position = parent_->layout_ ? siblings.size() : 0;
  while (position > 0 && siblings[--position].get() != this) {
  }
  parent_->rearrange(position);
}

void Widget::rearrangeAround() {
  if (isPrototype_) return;
  if (parent_)
    rearrangeFromHere();
  else
    rearrange();
  if (isSetUp_ && isFree()) LayoutPass::placeFree(*this);
}

void Widget::tellGeometry() {
  if (isEnding_ || box_ == told_) return;
  const Point origin = this->origin();
  // told_ is updated before the handlers run, so a nested call does not report the same change
  // again. Both rectangles use today's origin, so a move of the parent alone is not reported.
  const Rect before = std::exchange(told_, box_).moved(origin), now = box_.moved(origin);
  tell(geometryChanged, &Widget::onGeometryChange, now, before);
}

void Widget::tellLayout() {
  if (isEnding_) return;
  tellOrder();
  tell(layoutUpdated, &Widget::onLayoutUpdate);
}

/// For styles that show a first, a last or every second child in another way.
void Widget::tellOrder() {
  const auto knowsOrder = [](const Ref<Widget>& child) {
    return child->style_ && child->style_->knows(StateFirst | StateLast | StateAlternate);
  };
  if (std::ranges::none_of(children_, knowsOrder)) return;
  const auto counts =
      layout_ && layout_->counts ? layout_->counts : [](const Widget& child) { return child.isShown(); };
  // The list holds its own references, so the numbering stays fixed while states are set. Of three
  // children, the first gets StateFirst, the second StateAlternate and the third StateLast; a
  // single child is both first and last.
  std::vector<Ref<Widget>> shown;
  std::ranges::copy_if(children_, std::back_inserter(shown), counts, &Ref<Widget>::operator*);
  for (std::size_t i = 0; i < shown.size(); ++i) {
    shown[i]->setState(StateFirst, i == 0);
    shown[i]->setState(StateLast, i + 1 == shown.size());
    shown[i]->setState(StateAlternate, i % 2);
  }
}

}  // namespace qn
