/*
 * Keeps the vertices of all painted widgets in one buffer and repaints only the parts that
 * changed. repaint() queues a widget and asks for a frame; paint() then empties the queue through
 * update(), which paints into fresh_ and lets replace() put the result into the widget's slot.
 * Each slot's start counts from its parent's start, so around() adds up the ancestors to find the
 * absolute place, and widen() corrects the ranges after a slot has grown. Slots that shrink are
 * filled up with blanks, which a full repaint of the root removes.
 */
#include "engine/toolkit/canvas.h"

#include <algorithm>

#include "engine/graphics/painter.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/layout_pass.h"

namespace qn {

namespace {

/// How far a text or a child may stand out of a widget that lies beyond the edge and is not painted.
constexpr int kOverhang = 64;

// An empty box never counts as beyond, so its children still get their turn. With a clip that ends
// at 800, a box at 864 is still painted and one at 865 is not.
bool isBeyond(const Rect& box, const Rect& clip) {
  if (box.isEmpty()) return false;
  return box.x > clip.right() + kOverhang || box.y > clip.bottom() + kOverhang || box.right() < clip.x - kOverhang ||
         box.bottom() < clip.y - kOverhang;
}

/// How many of these vertices are blanks.
std::size_t blanksIn(std::span<const Vertex> quads) {
  // Works in whole quads of four vertices and judges each by its first vertex.
  std::size_t count = 0;
  for (std::size_t at = 0; at < quads.size(); at += 4) count += !quads[at].flags && !quads[at].right ? 4 : 0;
  return count;
}

}  // namespace

Canvas& Canvas::the() {
  static auto* canvas = new Canvas;
  return *canvas;
}

void Canvas::repaint(Widget& widget, bool withChildren) {
  if (withChildren ? widget.isBranchRepaintDue_ : widget.isRepaintDue_) return;
  // A widget inside one that is repainted, or not painted at all, needs no repaint of its own.
  const Widget* parent = widget.parent_;
  // Without kept vertices in the parent there is no slot to paint into, and a parent whose branch
  // is due will paint this widget anyway. A widget without a parent counts only if it is the root.
  if (parent ? !parent->vertexRange_.areKept || parent->isBranchRepaintDue_ : &widget != &root()) return;
  // A widget that has no vertices now can only come in as a whole branch, which is when update()
  // finds a place for it.
  if (!widget.vertexRange_.areKept && !withChildren) return;
  // The flag tells that the widget is already in the queue; a later call may still raise the
  // request to the whole branch.
  if (!widget.isRepaintDue_) due_.emplace_back(&widget);
  widget.isRepaintDue_ = true;
  widget.isBranchRepaintDue_ = widget.isBranchRepaintDue_ || withChildren;
  if (due_.size() == 1) Window::the().wantFrame();
}

void Canvas::blank(Widget& widget) {
  if (!widget.vertexRange_.areKept) return;
  // The vertices stay in the buffer as blanks and still count in the ancestors' ranges. If the
  // widget comes back, update() gives it a new slot.
  widget.vertexRange_.areKept = false;
  const Surroundings at = around(widget);
  if (!at.arePainted) return;
  clearOut(at.start + widget.vertexRange_.start, widget.vertexRange_.all);
  Window::the().wantFrame();
}

const Quads& Canvas::paint() {
  // Blanks must be both many and more than half: of 10000 vertices, over 5000. The root's branch
  // is then painted into a new buffer without them.
  if (blanks_ > 4096 && blanks_ > quads_.size() / 2) repaint(root(), true);
  // The queue is taken out first, so requests made while painting wait in a new one. A widget
  // already painted within another's branch has lost its flag and is skipped.
  for (const Ref<Widget>& widget : std::exchange(due_, {})) {
    const bool withChildren = widget->isBranchRepaintDue_;
    if (!std::exchange(widget->isRepaintDue_, false) || widget->isDestroyed()) continue;
    widget->isBranchRepaintDue_ = false;
    update(*widget, withChildren);
  }
  return quads_;
}

std::vector<std::pair<std::size_t, Ref<Widget>>> Canvas::selfDrawn() {
  std::erase_if(selfDrawn_, [](const Weak<Widget>& widget) { return !widget; });
  std::vector<std::pair<std::size_t, Ref<Widget>>> seen;
  for (const Weak<Widget>& widget : selfDrawn_) {
    const Surroundings at = around(*widget.get());
    // The position lies after the widget's own vertices and before those of its children, so what
    // it draws itself comes between them.
    if (at.arePainted && widget->vertexRange_.areKept)
      seen.emplace_back(at.start + widget->vertexRange_.start + widget->vertexRange_.below, widget.get());
  }
  std::ranges::stable_sort(seen, {}, [](const auto& entry) { return entry.first; });
  return seen;
}

Canvas::Surroundings Canvas::around(const Widget& widget) {
  Surroundings around;
  if (!widget.parent_ && &widget != &root()) return {false};
  for (const Widget* w = widget.parent_; w; w = w->parent_) {
    // Every ancestor is asked, since a skipped widget's descendants may still bear a mark from an
    // earlier painting.
    if (!w->vertexRange_.areKept) return {false};
    around.start += w->vertexRange_.start;
    around.opacity *= w->looks().shownOpacity();
    if (w->form_.clipping) around.clip = around.clip.intersection(LayoutPass::inside(*w).moved(w->place().position()));
  }
  return around;
}

void Canvas::update(Widget& widget, bool withChildren) {
  const Surroundings around = Canvas::around(widget);
  if (!around.arePainted) return;
  Widget::VertexRange& quarters = widget.vertexRange_;
  const bool isSeen = widget.form_.shown && !isBeyond(widget.place(), around.clip);
  if (!isSeen) {
    blank(widget);
    return;
  }
  fresh_.clear();
  Painter painter(fresh_);
  painter.setClip(around.clip);
  painter.setOpacity(around.opacity);

  // The whole tree replaces the buffer, so no slot has to be fitted and no blank is left.
  if (!widget.parent_ && withChildren) {
    fresh_.reserve(quads_.size());
    paintBranch(painter, fresh_, widget, {});
    quads_ = std::exchange(fresh_, {});  // a second buffer of this size is not kept
    blanks_ = 0;
    return;
  }
  if (withChildren || !quarters.areKept) {
    if (!quarters.areKept) {
      // It comes after the nearest sibling that is painted.
      const Widget& parent = *widget.parent_;
      // Without an earlier painted sibling the slot begins right after the parent's own vertices.
      // Its length of 0 makes replace() insert everything.
      quarters.start = parent.vertexRange_.below;
      quarters.all = 0;
      const auto& siblings = parent.children_;
      auto at = std::ranges::find(siblings, &widget, &Ref<Widget>::get);
      while (at != siblings.begin()) {
        const Widget::VertexRange& before = (*--at)->vertexRange_;
        if (!before.areKept) continue;
        quarters.start = before.start + before.all;
        break;
      }
    }
    // The length is copied now because paintBranch() overwrites it with the fresh count. The slot
    // keeps its old length if less was painted, the rest being blanks; widen() adds what came in.
    const std::size_t at = around.start + quarters.start, length = quarters.all;
    paintBranch(painter, fresh_, widget, widget.origin());
    const std::size_t added = replace(at, length);
    quarters.all = static_cast<std::uint32_t>(length);
    widen(widget, added);
    return;
  }

  const std::size_t start = around.start + quarters.start;
  painter.setOpacity(around.opacity * widget.looks().shownOpacity());
  widget.paint(painter);
  // Only the part below the children is exchanged. If it grows, the children and the part over
  // them move along, which must be noted before that second part is replaced.
  std::size_t added = replace(start, quarters.below);
  quarters.below += static_cast<std::uint32_t>(added);
  quarters.overAt += static_cast<std::uint32_t>(added);
  if (added)
    for (const Ref<Widget>& child : widget.children_) child->vertexRange_.start += static_cast<std::uint32_t>(added);
  widen(widget, added);

  fresh_.clear();
  paintOver(painter, widget, widget.place());
  added = replace(start + quarters.overAt, quarters.over);
  quarters.over += static_cast<std::uint32_t>(added);
  widen(widget, added);
}

// Paints the widget, its shown children and then what lies over them, appending to the buffer and
// recording each range on the way. Opacity and clip are read from the painter, narrowed for the
// children and put back at the end, so siblings don't affect each other.
void Canvas::paintBranch(Painter& painter, Quads& out, Widget& widget, Point parentsOrigin) {
  Widget::VertexRange& quarters = widget.vertexRange_;
  const std::size_t start = out.size();
  const double opacity = painter.opacity();
  const Rect clip = painter.clip();
  quarters.areKept = true;
  widget.isRepaintDue_ = widget.isBranchRepaintDue_ = false;
  painter.setOpacity(opacity * widget.looks().shownOpacity());
  widget.paint(painter);
  quarters.below = static_cast<std::uint32_t>(out.size() - start);
  if (widget.drawsItself() && std::ranges::find(selfDrawn_, &widget, &Weak<Widget>::get) == selfDrawn_.end())
    selfDrawn_.emplace_back(&widget);

  if (!widget.children_.empty()) {
    const Rect place = widget.box_.moved(parentsOrigin);
    if (widget.form_.clipping) painter.setClip(clip.intersection(LayoutPass::inside(widget).moved(place.position())));
    // Children are placed from here, so a greater virtual offset moves them up and left.
    const Point origin = place.position() - widget.form_.virtualOffset;
    for (const Ref<Widget>& child : widget.children_) {
      if (!child->form_.shown || isBeyond(child->box_.moved(origin), painter.clip())) {
        child->vertexRange_.areKept = false;
        continue;
      }
      child->vertexRange_.start = static_cast<std::uint32_t>(out.size() - start);
      paintBranch(painter, out, *child, origin);
    }
    painter.setClip(clip);
  }
  const std::size_t over = out.size();
  paintOver(painter, widget, widget.box_.moved(parentsOrigin));
  quarters.overAt = static_cast<std::uint32_t>(over - start);
  quarters.over = static_cast<std::uint32_t>(out.size() - over);
  quarters.all = static_cast<std::uint32_t>(out.size() - start);
  painter.setOpacity(opacity);
}

void Canvas::paintOver(Painter& painter, Widget& widget, const Rect& place) const {
  if (outlines_) painter.outline(place, {1, 1, 1, 1}, {255, 0, 0, 160});
  widget.paintOver(painter);
}

std::size_t Canvas::replace(std::size_t at, std::size_t length) {
  const std::size_t kept = std::min(length, fresh_.size());
  // Blanks about to be overwritten leave the count; the rest of the old slot is counted by
  // clearOut().
  blanks_ -= std::min(blanks_, blanksIn(std::span(quads_).subspan(at, kept)));
  std::copy_n(fresh_.begin(), kept, quads_.begin() + static_cast<std::ptrdiff_t>(at));
  if (fresh_.size() <= length) {
    clearOut(at + kept, length - kept);
    return 0;
  }
  // Making room moves all that follows. What has grown tends to grow again, so it gets some to spare.
  const std::size_t spare = length / 16 * 4;
  // A slot of 40 that needs 60 gets 40 / 16 * 4 = 8 to spare: 68 in all, so 28 are inserted and
  // returned. Dividing first keeps the spare in whole quads; a slot under 16 gets none.
  fresh_.resize(fresh_.size() + spare, Vertex{});
  blanks_ += spare;
  quads_.insert(quads_.begin() + static_cast<std::ptrdiff_t>(at + kept),
                fresh_.begin() + static_cast<std::ptrdiff_t>(kept), fresh_.end());
  return fresh_.size() - length;
}

void Canvas::widen(Widget& widget, std::size_t by) {
  if (by == 0) return;
  const auto more = static_cast<std::uint32_t>(by);
  // At each level the range itself grows, and the later siblings and the parent's upper part move.
  // Descendants of those siblings need nothing, as their starts are relative. The widget's own
  // children are left to update().
  for (Widget* w = &widget; w; w = w->parent_) {
    w->vertexRange_.all += more;
    if (!w->parent_) break;
    w->parent_->vertexRange_.overAt += more;
    const auto& siblings = w->parent_->children_;
    for (auto at = siblings.rbegin(); at != siblings.rend() && at->get() != w; ++at) (*at)->vertexRange_.start += more;
  }
}

void Canvas::clearOut(std::size_t at, std::size_t length) {
  // Counts before filling, so vertices that were blank already are not added twice.
  blanks_ += length - blanksIn(std::span(quads_).subspan(at, length));
  std::fill_n(quads_.begin() + static_cast<std::ptrdiff_t>(at), length, Vertex{});
}

}  // namespace qn
