/*
 * Keeps widgets in a tree in which a parent owns its children by reference and a child knows its
 * parent by a plain pointer. Changes to the tree go through adopt() and letGo(), which also see to
 * layout, painting and focus. Destroying takes two passes: tellEnd() raises the signals while the
 * branch is whole, then endLife() takes it apart. Handlers may change the tree in the middle of an
 * operation, so the code holds references, walks copies and checks parents again after calling
 * out. Each widget remembers one focused child, and the keyboard focus is the unbroken chain of
 * these from the root.
 */
#include "engine/toolkit/widget.h"

#include <algorithm>
#include <unordered_map>

#include "engine/graphics/idle_images.h"
#include "engine/system/sound.h"
#include "engine/toolkit/canvas.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/style.h"
#include "engine/toolkit/widget_style.h"

// Lifetime, the tree, states and focus. Geometry and style have files of their own, and layout_loader.cpp creates
// widgets by the name of their style.

namespace qn {

namespace {

/// The results of find(), the latest for each id. Callers keep plain references to them, so they stay in memory as long
/// as the searched widget does, even when scripts destroy them.
auto& foundParts() {
  // The map is never deleted, so a widget that dies late, while the program ends, can still take
  // its entry out in its destructor.
  static auto* byWidget = new std::unordered_map<const Widget*, std::vector<Ref<Widget>>>;
  return *byWidget;
}

void keepFound(const Widget& in, Widget& part) {
  std::vector<Ref<Widget>>& parts = foundParts()[&in];
  // There is one entry for each id: a later find() of another widget with the same id releases the
  // earlier one, whose plain references then last only as long as something else holds it.
  const auto known = std::ranges::find(parts, part.id(), &Widget::id);
  if (known == parts.end())
    parts.emplace_back(&part);
  else
    *known = &part;
}

const std::vector<const Member*>& signalsOf(const Class& type) {
  static auto* byClass = new std::unordered_map<const Class*, std::vector<const Member*>>;
  const auto [known, isNew] = byClass->try_emplace(&type);
  // The walk from the class up to its bases runs on the first call for a class; later calls stop
  // at isNew and return the stored list.
  for (const Class* c = &type; c && isNew; c = c->base())
    for (Name name : c->names())
      if (const Member* member = c->find(name); member->isSignal()) known->second.push_back(member);
  return known->second;
}

/// Releases a destroyed widget's handlers, which often hold the widget. Its deletion is deferred until no call is
/// running, so a box can still deliver its answer after it has closed.
class HandlerRelease : public RefCounted {
 public:
  explicit HandlerRelease(Widget& widget) : widget_(&widget) {}
  ~HandlerRelease() override {
    // The reference in widget_ keeps the widget alive up to this point, so its signals can still
    // be reached.
    for (const Member* signal : signalsOf(widget_->classOf())) signal->signalOf(*widget_).end();
  }

 private:
  Ref<Widget> widget_;
};

}  // namespace

Widget::Widget() : looks_(defaultStyle()) {
  // The mode counts for one construction: it falls back to Bare at once, so a widget made next
  // without a mode does not inherit it.
  const CreationMode making = std::exchange(creationMode_, CreationMode::Bare);
  awaitsStyle_ = making == CreationMode::Styled;
  isPrototype_ = making == CreationMode::Pattern;
}

Widget::~Widget() {
  for (const Ref<Widget>& child : children_) child->parent_ = nullptr;  // others may still hold them
  // The entry must go with the widget: it holds references to the found parts, and a new widget
  // could get the same address.
  foundParts().erase(this);
}

// Life

void Widget::destroy() {
  if (isEnding_) return;
  if (this == &root()) return destroyChildren();  // the screen itself stays, whoever asks
  CallStack stack;
  // The order matters: handlers still see the parent and the children, then the parent lets go,
  // and only then is the branch taken apart.
  tellEnd();
  if (parent_) parent_->letGo(*this);
  endLife();
}

/// Raises the destroy signals while the subtree is still intact.
void Widget::tellEnd() {
  if (isEnding_) return;
  // Set before the handlers run, so that a handler which destroys the widget again returns at once
  // and insertChild() refuses it from now on.
  isEnding_ = true;
  tell(destroyed, &Widget::onDestroy);
  // A handler may add or remove children, hence the copy; one that has meanwhile left this parent
  // is spared.
  for (const Ref<Widget>& child : std::vector(children_))
    if (child->parent_ == this) child->tellEnd();
}

void Widget::endLife() {
  InputRouter::the().forget(*this);
  focusedChild_ = nullptr;
  // The list is emptied before anything else is called, so nobody finds the children through this
  // widget any more.
  const std::vector<Ref<Widget>> children = std::exchange(children_, {});
  for (const Ref<Widget>& child : children) child->parent_ = nullptr;  // first, or a handler could still focus one
  for (const Ref<Widget>& child : children) {
    child->tellEnd();  // for one that a handler has just added
    child->endLife();
  }
  Object::destroy();
  make<HandlerRelease>(*this);
}

void Widget::destroyChildren() {
  CallStack stack;
  for (const Ref<Widget>& child : std::vector(children_))
    if (child->parent_ == this) child->tellEnd();
  // These references keep the children, and with them the plain pointer to the focused one, valid
  // until the end. A child that a handler adds during the first pass is not marked as ending and
  // stays.
  std::vector<Ref<Widget>> ended;
  std::ranges::copy_if(children_, std::back_inserter(ended), &Widget::isEnding);
  if (ended.empty()) return;
  std::erase_if(children_, [](const Ref<Widget>& child) { return child->isEnding_; });
  repaintBranch();
  rearrange();
  Widget* focused = focusedChild_ && focusedChild_->isEnding_ ? focusedChild_ : nullptr;
  for (const Ref<Widget>& child : ended) {
    child->parent_ = nullptr;
    child->endLife();
  }
  // Comes last, so that the focus passes to a child that remains.
  if (focused) loseFocusedChild(*focused);
}

const std::string& Widget::styleName() const {
  static const std::string none;
  return style_ ? style_->name() : none;
}

std::string Widget::source() const { return style_ ? style_->source() : std::string(); }

// Tree

void Widget::setId(std::string id) {
  if (id_ == id) return;
  const std::string before = std::exchange(id_, std::move(id));
  // Anchors name siblings by their id, so a new id can change where they belong; a parent with a
  // layout does not place its children by anchors.
  if (parent_ && !parent_->layout_) parent_->rearrange();
  // The handlers get a copy, since one of them may change the id again while the others still read
  // it.
  if (isSetUp_) idChanged(*this, std::string(id_), before);
}

void Widget::setParent(Widget* parent) {
  // This also guards the last branch: a null parent that differs from parent_ means that there is
  // one to leave.
  if (parent == parent_) return;
  CallStack stack;
  if (parent)
    parent->addChild(this);
  else
    parent_->removeChild(this);
}

Widget* Widget::childById(std::string_view id) const {
  for (const Ref<Widget>& child : children_)
    if (child->id_ == id) return child.get();
  return nullptr;
}

Widget* Widget::descendantById(std::string_view id) const {
  if (Widget* child = childById(id)) return child;
  // Direct children come first, then one branch after the other to its full depth: a match deep
  // inside the first child wins over a grandchild in the second.
  for (const Ref<Widget>& child : children_)
    if (Widget* found = child->children_.empty() ? nullptr : child->descendantById(id)) return found;
  return nullptr;
}

std::vector<Widget*> Widget::descendantsById(std::string_view id) const {
  std::vector<Widget*> found;
  auto search = [&](auto& search, const Widget& in) -> void {
    for (const Ref<Widget>& child : in.children_) {
      if (child->id_ == id) found.push_back(child.get());
      search(search, *child);
    }
  };
  search(search, *this);
  return found;
}

Widget& Widget::require(std::string_view id, const Class& type) const {
  Widget* widget = descendantById(id);
  if (!widget) throw std::runtime_error("widget \"" + id_ + "\" has no \"" + std::string(id) + "\" inside");
  // find() casts without a check of its own and relies on this one.
  if (!widget->classOf().isA(type))
    throw std::runtime_error("widget \"" + std::string(id) + "\" is no " + type.name().text());
  keepFound(*this, *widget);
  return *widget;
}

Value Widget::part(Name name) const { return children_.empty() ? Value() : Value(childById(name.text())); }

void Widget::addChild(Ref<Widget> child) { insertChild(children_.size(), std::move(child)); }

void Widget::insertChild(std::size_t position, Ref<Widget> child) {
  // Refuses silently what would break the tree: a widget inside itself or inside its own
  // descendant, and whatever is being destroyed on either side.
  if (!child || child == this || isInside(child.get()) || child->isEnding_ || isEnding_) return;
  CallStack stack;
  if (child->parent_ == this) {
    moveChild(child.get(), std::min(position, children_.size() - 1));
    return;
  }
  if (Widget* before = child->parent_) {
    // It stays where it is on the screen, unless something places it there too.
    const Point at = child->position();
    before->letGo(*child);
    if (child->parent_ || child->isEnding_ || isEnding_ || isInside(child.get())) return;  // by a handler of the focus
    // The position counts from the new parent's corner less its scroll offset. A child at 150, 120
    // that moves into a parent at 100, 100 scrolled by 0, 30 gets 50, 50.
    child->form_.position = at - (rect().position() - form_.virtualOffset);
  }
  adopt(std::move(child), position);
}

/// The child has no parent.
void Widget::adopt(Ref<Widget> child, std::size_t position) {
  Widget& added = *child;
  added.parent_ = this;
  // The range counts from the vertices of its former parent and means nothing under this one.
  added.vertexRange_.areKept = false;
  children_.insert(children_.begin() + static_cast<std::ptrdiff_t>(std::min(position, children_.size())),
                   std::move(child));
  // Children before the new one keep their places: appending to three starts at min(3, 4 - 1) = 3,
  // the new child itself.
  rearrange(std::min(position, children_.size() - 1));
  added.repaintBranch();
  if (!added.style_) added.isSetUp_ = true;  // it was made bare, and nothing more comes
  if (!focusedChild_ && isSetUp_ && added.isSetUp_) focusAnyChild();
}

void Widget::removeChild(Widget* child) {
  if (!child || child->parent_ != this) return;
  CallStack stack;
  // The parent's list may hold the last reference, and the child is still needed after letGo().
  Ref<Widget> removed(child);
  letGo(*child);
  InputRouter::the().forget(*child);
}

static void noteClosed(const Widget& widget) {
  if (widget.parent() != &root() || !widget.isDraggable()) return;  // it is no window
  releaseIdleImagesSoon();
  InputRouter::the().uncover(widget);
}

void Widget::letGo(Widget& child) {
  Canvas::the().blank(child);
  // Has to run while parent_ is still set, because a window is recognised by its parent being the
  // root.
  noteClosed(child);
  auto found = std::ranges::find(children_, &child, &Ref<Widget>::get);
  if (found != children_.end()) {
    Ref<Widget> kept = std::move(*found);
    children_.erase(found);
  }
  child.parent_ = nullptr;
  if (!isEnding_) rearrange();
  if (focusedChild_ == &child) loseFocusedChild(child);
}

void Widget::loseFocusedChild(Widget& child) {
  // Cleared first, so that focusChild() finds no former child to tell. If another child takes
  // over, it has raised the signal already; the one below is for when none does.
  focusedChild_ = nullptr;
  child.setState(StateFocus, false);
  if (isEnding_) return;
  focusAnyChild();
  if (focusedChild_) return;
  tell(childFocusChanged, &Widget::onChildFocusChange, nullptr, &child, FocusReason::Other);
}

void Widget::moveChild(Widget* child, std::size_t position) {
  auto found = std::ranges::find(children_, child, &Ref<Widget>::get);
  if (found == children_.end()) return;
  // The position is the final index, with those in between moving up by one: in A, B, C, D, moving
  // A to 2 gives B, C, A, D.
  const auto to = children_.begin() + static_cast<std::ptrdiff_t>(std::min(position, children_.size() - 1));
  if (found == to) return;
  if (found < to)
    std::rotate(found, found + 1, to + 1);
  else
    std::rotate(to, found, found + 1);
  rearrange();
  Canvas::the().blank(*child);
  child->repaintBranch();
}

void Widget::reorderChildren(const std::vector<Widget*>& order) {
  // Those that the list leaves out keep their order behind the others.
  std::unordered_map<const Widget*, std::size_t> places;
  for (std::size_t i = 0; i < order.size(); ++i) places.emplace(order[i], i);
  // The old index as second part keeps ties in order. With children A, B, C, D and the order C, A,
  // the pairs are (1,0), (2,1), (0,2), (2,3), which sort to C, A, B, D. In a list with duplicates
  // the first mention counts.
  std::vector<std::pair<std::size_t, std::size_t>> moves;  // to where, from where
  moves.reserve(children_.size());
  for (const Ref<Widget>& child : children_) {
    const auto found = places.find(child.get());
    moves.emplace_back(found == places.end() ? order.size() : found->second, moves.size());
  }
  if (std::ranges::is_sorted(moves)) return;
  std::ranges::sort(moves);
  std::vector<Ref<Widget>> sorted;
  sorted.reserve(moves.size());
  for (const auto& [to, from] : moves) sorted.push_back(std::move(children_[from]));
  children_ = std::move(sorted);
  rearrange();
  repaintBranch();
}

std::size_t Widget::childPosition(const Widget* child) const {
  // Gives the number of children when the widget is not among them.
  return static_cast<std::size_t>(std::ranges::find(children_, child, &Ref<Widget>::get) - children_.begin());
}

bool Widget::isInside(const Widget* ancestor) const {
  for (const Widget* widget = parent_; widget; widget = widget->parent_)
    if (widget == ancestor) return true;
  return false;
}

void Widget::raise() {
  if (parent_) parent_->moveChild(this, parent_->children_.size() - 1);
}

void Widget::lower() {
  if (parent_) parent_->moveChild(this, 0);
}

// State

bool Widget::isVisible() const {
  const Widget* widget = this;
  while (widget->form_.shown && widget->parent_) widget = widget->parent_;
  return widget->form_.shown;
}

void Widget::setVisible(bool on) {
  if (form_.shown == on) return;
  form_.shown = on;
  // A prototype or a widget that still waits for its style just stores the value: there is nothing
  // to paint or tell yet.
  if (isPrototype_ || awaitsStyle_) return;
  CallStack stack;
  rearrangeFromHere();
  if (on) {
    repaintBranch();
  } else {
    Canvas::the().blank(*this);
    InputRouter::the().forget(*this);
    noteClosed(*this);
    // When a window closes, the keys go back to whoever had them.
    if (parent_ == &root() && parent_->focusedChild_ == this) parent_->focusAnyChild();
  }
  if (!isSetUp_) return;
  tell(visibilityChanged, &Widget::onVisibilityChange, on);
}

void Widget::setEnabled(bool on) {
  if (isEnabled() == on) return;
  setState(StateDisabled, !on);
  if (isSetUp_) enabledChanged(*this, on);
}

void Widget::setOn(bool on) { setState(StateOn, on); }

bool Widget::isCheckable() const { return style_ && style_->knows(StateChecked); }

void Widget::setChecked(bool on) {
  if (isChecked() == on) return;
  setState(StateChecked, on);
  if (!isSetUp_) return;
  CallStack stack;
  tell(checkChanged, &Widget::onCheckChange, on);
}

void Widget::setState(int state, bool on) {
  const std::uint16_t before = form_.states;
  form_.states = static_cast<std::uint16_t>(on ? before | state : before & ~state);
  // The style gets the former states to compare with, and is asked only when a bit has really
  // changed.
  if (form_.states != before && style_ && !isPrototype_) style_->changeState(*this, before);
}

bool Widget::click(Point position) {
  CallStack stack;
  if (form_.clickSound) Sound::the().playNumbered(form_.clickSound);
  if (clicked.front(*this, position)) return true;
  const bool isAnswered = !clicked.isReplaced() && onClick(position);
  // Unlike tell(), this runs the remaining handlers even when the class itself has answered true.
  return clicked.restToAll(*this, position) || isAnswered;
}

bool Widget::hearKeyPress(int key, int modifiers, int ticks) {
  return tell(keyPressed, &Widget::onKeyPress, key, modifiers, ticks);
}

// Focus

bool Widget::hasKeys() const {
  const Widget* widget = this;
  while (widget->parent_ && widget->isFocused()) widget = widget->parent_;
  // The climb stops at the first widget that is not focused, so the root is reached only through
  // an unbroken chain; the root itself has the keys without a step.
  return widget == &root();
}

void Widget::focus(FocusReason reason) {
  CallStack stack;
  // Handlers may destroy or move widgets on the way down from the root, so the whole path is held
  // and each link is checked before it is used.
  std::vector<Ref<Widget>> branch;
  for (Widget* widget = this; widget; widget = widget->parent_) branch.emplace_back(widget);
  for (std::size_t i = branch.size() - 1; i > 0; --i)
    if (branch[i - 1]->parent_ == branch[i].get()) branch[i]->focusChild(branch[i - 1].get(), reason);
}

void Widget::clearFocus() {
  if (parent_ && parent_->focusedChild_ == this) parent_->focusChild(nullptr, FocusReason::Active);
}

void Widget::focusChild(Widget* child, FocusReason reason) {
  if (child == focusedChild_ || (child && child->parent_ != this)) return;
  CallStack stack;
  Ref<Widget> now(child), before(focusedChild_);
  focusedChild_ = child;
  static std::uint32_t turns = 0;
  // The counter is shared by all widgets and starts at 1, which leaves 0 for those that never had
  // the focus.
  if (child) child->focusedAt_ = ++turns;
  auto tellFocus = [reason](Widget& widget, bool focused) {
    widget.setState(StateFocus, focused);
    widget.tell(widget.focusChanged, &Widget::onFocusChange, focused, reason);
  };
  InputRouter::the().updateActive();
  if (before) tellFocus(*before, false);
  if (now && focusedChild_ == now.get()) tellFocus(*now, true);
  // Also covers a handler of the former child: then the new one is not told of a focus it has lost
  // again.
  if (focusedChild_ != now.get()) return;  // a handler has chosen another
  tell(childFocusChanged, &Widget::onChildFocusChange, now.get(), before.get(), reason);
}

void Widget::focusNextChild(FocusReason reason) { stepFocus(1, reason); }
void Widget::focusPreviousChild(FocusReason reason) { stepFocus(-1, reason); }

void Widget::stepFocus(int step, FocusReason reason) {
  const int count = static_cast<int>(children_.size());
  int at = focusedChild_ ? static_cast<int>(childPosition(focusedChild_)) : step > 0 ? -1 : count;
  for (int i = 0; i < count; ++i) {
    // Adding count keeps the sum from being negative. With 4 children and none focused, a step
    // forward begins at (-1 + 1 + 4) % 4 = 0 and one back at (4 - 1 + 4) % 4 = 3.
    at = (at + step + count) % count;
    if (!children_[static_cast<std::size_t>(at)]->canTakeFocus()) continue;
    focusChild(children_[static_cast<std::size_t>(at)].get(), reason);
    return;
  }
}

void Widget::focusAnyChild() {
  if (form_.autoFocus == AutoFocus::None) return;
  Widget* latest = nullptr;
  // The child that had the focus last is preferred; the policy decides only when no eligible child
  // ever had it.
  for (const Ref<Widget>& child : children_)
    if (child->canTakeFocus() && child->focusedAt_ > (latest ? latest->focusedAt_ : 0)) latest = child.get();
  if (latest) return focusChild(latest, FocusReason::Active);
  auto choose = [this](auto begin, auto end) {
    auto found = std::find_if(begin, end, [](const Ref<Widget>& child) { return child->canTakeFocus(); });
    if (found != end) focusChild(found->get(), FocusReason::Active);
  };
  if (form_.autoFocus == AutoFocus::First)
    choose(children_.begin(), children_.end());
  else
    choose(children_.rbegin(), children_.rend());
}

}  // namespace qn
