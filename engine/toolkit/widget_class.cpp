/*
 * Describes widgets by name, so that a property such as "marginLeft" or an operation such as
 * "childAt" can be read, written or called without knowing the C++ type behind it. Widget::type()
 * builds the table once; many entries point straight at Widget's methods, the others at the small
 * adapters in the unnamed namespace. Those adapters turn loosely typed input (numbers, text,
 * names, none) into the types the toolkit works with. Style reads go through looks(), and style
 * writes go through change() with a pointer to the ComputedStyle member, mostly after inReach has
 * limited sizes, offsets and borders. Places of children count from one at this boundary and from
 * zero in children(), so each adapter that takes or gives a place converts it.
 */
#include <algorithm>

#include "engine/toolkit/colored_text.h"
#include "engine/toolkit/in_reach.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/secret_text.h"

// What styles, layouts, templates, scripts and the inspector know of every widget. Said here, and nowhere else.

namespace qn {

namespace {

/// A member of ComputedStyle as a property: `look<&ComputedStyle::color>`.
template <auto What>
auto look(Widget& widget) {
  // The plain auto return type drops any reference, so the caller gets a copy that stays valid
  // when the style changes later.
  return widget.looks().*What;
}
// The parameter's type is worked out from the member itself, so a property needs to name only the
// member. For a temporary ComputedStyle the expression yields an rvalue reference, which
// remove_cvref_t strips to get a plain by-value parameter.
template <auto What>
void setLook(Widget& widget, std::remove_cvref_t<decltype(std::declval<ComputedStyle>().*What)> value) {
  // Only points and sizes are limited here. The test has to be if constexpr: for a colour or a
  // flag the call to inReach is then discarded and never has to compile for that type.
  if constexpr (std::is_same_v<decltype(value), Point> || std::is_same_v<decltype(value), Size>) value = inReach(value);
  widget.change(What, std::move(value));
}
/// For a part of a picture or of the widget; none means all of it.
template <Rect ComputedStyle::*What>
void setPart(Widget& widget, std::optional<Rect> part) {
  // None is not kept as such: a default Rect is stored in its place, and that Rect is also what
  // the property reads back afterwards.
  widget.change(What, inReach(part.value_or(Rect())));
}

/// One number for all sides, two for top and bottom and for the others, or four: top, right, bottom, left.
std::optional<Borders> bordersOf(Arguments given) {
  // Numbers are pooled over all arguments before they are counted, so the text "4 8", the two
  // numbers 4 and 8, and the two texts "4" and "8" all end as the same list of two.
  std::vector<int> numbers;
  for (const Value& value : given) {
    // Text is cut into words and each word is converted by itself. A value that is neither text
    // nor number is taken as a whole Borders, but only when it is the sole argument; among several
    // arguments it adds nothing to the list.
    if (value.isText())
      for (std::string_view word : words(value.text())) numbers.push_back(fromValue<int>(Value(word)));
    else if (value.isNumber())
      numbers.push_back(fromValue<int>(value));
    else if (given.size() == 1)
      return fromValue<Borders>(value);
  }
  // The shorter forms are spread over top, right, bottom, left in that order. One number 3 gives
  // 3, 3, 3, 3; the two numbers 2 and 8 give top 2, right 8, bottom 2, left 8.
  if (numbers.size() == 1) return Borders{numbers[0], numbers[0], numbers[0], numbers[0]};
  if (numbers.size() == 2) return Borders{numbers[0], numbers[1], numbers[0], numbers[1]};
  if (numbers.size() == 4) return Borders{numbers[0], numbers[1], numbers[2], numbers[3]};
  // Reached with no number, with three, or with more than four. The setters built on this function
  // take the empty result as "leave it as it is", so "1 2 3" changes nothing and raises no error.
  return std::nullopt;
}

// A value that is not text is taken as the alignment bits themselves and is not checked against
// the table; text has to be one of the names below. Both textAlign and iconAlign are set through
// here.
int alignOf(const Value& value) {
  if (!value.isText()) return fromValue<int>(value);
  // The corner and edge names join one vertical and one horizontal bit with |, so "topRight" is
  // AlignTop | AlignRight. A new name needs only a new row, as the search below walks the whole
  // table.
  constexpr std::pair<std::string_view, int> names[] = {
      {"none", AlignNone},
      {"left", AlignLeft},
      {"right", AlignRight},
      {"top", AlignTop},
      {"bottom", AlignBottom},
      {"horizontalCenter", AlignHorizontalCenter},
      {"verticalCenter", AlignVerticalCenter},
      {"center", AlignCenter},
      {"topLeft", AlignTop | AlignLeft},
      {"topRight", AlignTop | AlignRight},
      {"topCenter", AlignTop | AlignHorizontalCenter},
      {"bottomLeft", AlignBottom | AlignLeft},
      {"bottomRight", AlignBottom | AlignRight},
      {"bottomCenter", AlignBottom | AlignHorizontalCenter},
      {"leftCenter", AlignLeft | AlignVerticalCenter},
      {"rightCenter", AlignRight | AlignVerticalCenter},
  };
  for (auto [name, bits] : names)
    if (name == value.text()) return bits;
  // The comparison is exact, including case: "topLeft" is found while "topleft" ends here.
  // Throwing keeps a mistyped name from quietly becoming some default alignment.
  throw std::runtime_error("there is no alignment \"" + value.text() + "\"");
}

// A number is limited to 0 to 2 before the cast, so 7 becomes 2 and -1 becomes 0, and no other
// value can reach the enum this way. Text is not forgiven like that: an unknown name throws.
AutoFit fitOf(const Value& value) {
  if (!value.isText()) return static_cast<AutoFit>(std::clamp(fromValue<int>(value), 0, 2));
  // The first pair is written out in full because the element type of the list is deduced from it;
  // the braces after it are then converted to that same type.
  for (auto [name, fit] : {std::pair("none", AutoFit::None), {"size", AutoFit::Size}, {"height", AutoFit::Height}})
    if (value.text() == name) return fit;
  throw std::runtime_error("a text fits none, size or height, not \"" + value.text() + "\"");
}

// Hands all arguments to bordersOf and stores the four sides in one change. When bordersOf finds
// no usable count of numbers, change is not called at all and the old borders stay.
template <Borders ComputedStyle::*What>
void setSides(Widget& widget, Arguments given) {
  if (auto borders = bordersOf(given)) widget.change(What, inReach(*borders));
}
// Two member pointers in a row: the first picks the Borders within the style, the second the side
// within those Borders. One template thus serves both borderWidth and imageBorder.
template <Borders ComputedStyle::*What, int Borders::*Side>
int side(Widget& widget) {
  return (widget.looks().*What).*Side;
}
template <Borders ComputedStyle::*What, int Borders::*Side>
void setSide(Widget& widget, int width) {
  // The style is changed by whole members, so a copy is taken, one side replaced and all four
  // written back. From 1, 2, 3, 4 (top, right, bottom, left), setting the left side to 9 stores 1,
  // 2, 3, 9. Starting from a fresh Borders would reset the other three sides.
  Borders borders = widget.looks().*What;
  borders.*Side = width;
  widget.change(What, inReach(borders));
}
template <int Borders::*Side>
void setMarginSide(Widget& widget, int width) {
  // Same copy, replace and write back as in setSide, but the result goes through setMargin instead
  // of change, so that one side set alone takes the same path as the whole margin.
  Borders borders = widget.margin();
  borders.*Side = width;
  widget.setMargin(borders);
}
template <int Borders::*Side>
void setPaddingSide(Widget& widget, int width) {
  // Starts from the present padding so that the three sides not named by Side keep their widths,
  // then goes through setPadding as the whole "padding" property does.
  Borders borders = widget.padding();
  borders.*Side = width;
  widget.setPadding(borders);
}

// None and an empty path both mean no image and give a null Ref, so Image::load is only ever asked
// for a path with something in it.
Ref<Image> imageOf(const std::optional<std::string>& path) {
  return path && !path->empty() ? Image::load(*path) : nullptr;
}
// The counterpart of imageOf: no image reads as none, and writing that none back gives no image
// again.
std::optional<std::string> pathOf(const Ref<Image>& image) {
  return image ? std::optional(image->path()) : std::nullopt;
}

// The style keeps a colour for each side, so one colour is written as four separate changes.
// Reading "borderColor" gives the top side only, which speaks for all four just as long as none
// was set on its own.
void setBorderColor(Widget& widget, Color color) {
  for (Color ComputedStyle::*side : {&ComputedStyle::borderTop, &ComputedStyle::borderRight,
                                     &ComputedStyle::borderBottom, &ComputedStyle::borderLeft})
    widget.change(side, color);
}

template <int Rect::*Part>
int rectPart(Widget& widget) {
  return widget.rect().*Part;
}

/// None where the children stand in another way.
const BoxLayout* gridOf(const Widget& widget) {
  // Tests for a missing layout first, since a widget may have none, and then for its kind. Callers
  // must be ready for null; columnCount, cellSize and cellSpacing answer it with zero or an empty
  // Size.
  return widget.layout() && widget.layout()->kind == BoxLayout::Kind::Grid ? widget.layout() : nullptr;
}

int columnCount(Widget& widget) {
  const BoxLayout* grid = gridOf(widget);
  // The columns depend on the width inside the padding at the time of the call, so the answer can
  // change when the widget is resized. Zero says that the children do not stand in a grid.
  return grid ? grid->columnsIn(widget.paddingRect().width) : 0;
}

int rowCount(Widget& widget) {
  const int columns = columnCount(widget);
  // Covers a widget without a grid and also keeps the division below from dividing by zero.
  if (columns == 0) return 0;
  // Only shown children are counted. The projection turns each Ref<Widget> into the Widget it
  // refers to, so that isShown can be applied to it.
  const auto shown = std::ranges::count_if(widget.children(), &Widget::isShown, &Ref<Widget>::operator*);
  // Rounds up in whole numbers, so a last row that is only partly filled counts too. With 3
  // columns, 7 shown children give (7 + 2) / 3 = 3 rows, 6 give 8 / 3 = 2, and none give 2 / 3 =
  // 0.
  return (static_cast<int>(shown) + columns - 1) / columns;
}

Widget* siblingOf(Widget& widget, int step) {
  Widget* parent = widget.parent();
  if (!parent) return nullptr;
  // A step of -1 becomes the largest std::size_t, and unsigned addition wraps: from place 3 it
  // leads to 2, from place 0 to the largest value. The single comparison below therefore catches
  // both ends, before the first child and after the last, and both give null.
  const std::size_t at = parent->childPosition(&widget) + static_cast<std::size_t>(step);
  return at < parent->children().size() ? parent->children()[at].get() : nullptr;
}

// Goes depth first: a child is added, then everything below it, then the next child. The widget it
// starts from is not added. The list holds plain pointers, which keep none of the widgets alive.
void addDescendants(const Widget& widget, std::vector<Widget*>& to) {
  for (const Ref<Widget>& child : widget.children()) {
    to.push_back(child.get());
    addDescendants(*child, to);
  }
}

/// The target is a sibling or the parent itself, or its name.
void anchorTo(Widget& widget, AnchorEdge edge, const Value& target, AnchorEdge targetEdge) {
  // An object has to convert to a Widget and is anchored to directly. Anything else is handed on
  // as a name, with none standing for "parent", so an anchor without a target holds on to the
  // parent.
  if (target.isObject())
    widget.anchor(edge, argument<Widget&>(target), targetEdge);
  else
    widget.anchor(edge, target.isNone() ? "parent" : fromValue<std::string>(target), targetEdge);
}

// Ties each of the four edges to the same edge of the target, top to top, left to left and so on.
// It goes through anchorTo, so a widget, a name or none are all accepted as the target.
void fillTo(Widget& widget, Value target) {
  for (AnchorEdge edge : {AnchorEdge::Top, AnchorEdge::Bottom, AnchorEdge::Left, AnchorEdge::Right})
    anchorTo(widget, edge, target, edge);
}

}  // namespace

// The lambdas below stand inside a member function of Widget, which gives them access to members
// such as form_, anchors_ and isSetUp_ whatever their access level. Moving one out to the helpers
// above could take that access away.
Class& Widget::type() {
  // A function static, so the whole chain runs on the first call only, and Object::type() is
  // evaluated before the Class that builds on it. A property takes a getter and, where it can be
  // written, a setter. Some share one: "visible" and "shown" read different states but both write
  // through setVisible, and "hidden" is "shown" turned round in both directions.
  static Class c =
      Class::of<Widget>("UIWidget", Object::type())
          .replaceable()

          // Tree
          .property("id", &Widget::id, [](Widget& w, std::string id) { w.setId(std::move(id)); })
          .property("parent", &Widget::parent, &Widget::setParent)
          .property("children", [](Widget& w) { return w.children(); })
          .property("className", [](Widget& w) { return w.classOf().name().text(); })
          .property("styleName", &Widget::styleName)
          .property("source", &Widget::source)
          .operation("destroy", &Widget::destroy)
          .operation("destroyChildren", &Widget::destroyChildren)
          .operation("applyStyle", &Widget::applyStyle)
          .operation("applyAttributes", &Widget::applyAttributes)
          .operation("childById", &Widget::childById)
          .operation("descendantById", &Widget::descendantById)
          .operation("descendantsById", &Widget::descendantsById)
          .operation("descendants",
                     [](Widget& w) {
                       // Starts empty and is filled by addDescendants, so the result has every
                       // level below w but not w itself.
                       std::vector<Widget*> all;
                       addDescendants(w, all);
                       return all;
                     })
          .operation("childCount", [](Widget& w) { return w.children().size(); })
          .operation("hasChild", [](Widget& w, Widget* child) { return child && child->parent() == &w; })
          .operation("childAt",
                     [](Widget& w, std::size_t place) {
                       // Places count from one. Place 0 wraps to the largest std::size_t when 1 is
                       // taken off and so fails the comparison like any place past the end. With
                       // three children, 1 to 3 give a widget, and 0 and 4 give null.
                       return place - 1 < w.children().size() ? w.children()[place - 1].get() : nullptr;
                     })
          .operation("childPosition",
                     [](Widget& w, Widget* child) {
                       // The parent is checked before the place is asked for, so null, a stranger
                       // or a deeper descendant gives none. Otherwise the place counts from one
                       // and can be passed straight to childAt.
                       return child && child->parent() == &w ? std::optional(w.childPosition(child) + 1) : std::nullopt;
                     })
          .operation("firstChild",
                     [](Widget& w) { return w.children().empty() ? nullptr : w.children().front().get(); })
          .operation("lastChild", [](Widget& w) { return w.children().empty() ? nullptr : w.children().back().get(); })
          .operation("nextSibling", [](Widget& w) { return siblingOf(w, 1); })
          .operation("previousSibling", [](Widget& w) { return siblingOf(w, -1); })
          .operation("addChild", &Widget::addChild)
          .operation("insertChild",
                     [](Widget& w, std::size_t place, Ref<Widget> child) {
                       // Raising the place to at least 1 must come before the subtraction: 0 then
                       // means the front, as 1 does, instead of wrapping to a huge index. Place 3
                       // becomes index 2. The operation "moveChild" converts its place the same
                       // way.
                       w.insertChild(std::max<std::size_t>(place, 1) - 1, child);
                     })
          .operation("removeChild", &Widget::removeChild)
          .operation("moveChild", [](Widget& w, Widget* child,
                                     std::size_t place) { w.moveChild(child, std::max<std::size_t>(place, 1) - 1); })
          .operation("reorderChildren", &Widget::reorderChildren)
          .operation("raise", &Widget::raise)
          .operation("lower", &Widget::lower)

          // State
          .property("visible", &Widget::isVisible, &Widget::setVisible)
          .property("shown", &Widget::isShown, &Widget::setVisible)
          .property(
              "hidden", [](Widget& w) { return !w.isShown(); }, [](Widget& w, bool on) { w.setVisible(!on); })
          .operation("show", &Widget::show)
          .operation("hide", &Widget::hide)
          .property("enabled", &Widget::isEnabled, &Widget::setEnabled)
          .property(
              "disabled", [](Widget& w) { return !w.isEnabled(); }, [](Widget& w, bool on) { w.setEnabled(!on); })
          .property("on", &Widget::isOn, &Widget::setOn)
          .property("checked", &Widget::isChecked, &Widget::setChecked)
          .operation("isCheckable", &Widget::isCheckable)
          .property("pressed", &Widget::isPressed)
          .property("hovered", &Widget::isHovered)
          .property("focused", &Widget::isFocused)
          .property("dragging", [](Widget& w) { return w.has(StateDragging); })
          .property("phantom", &Widget::isPhantom, &Widget::setPhantom)
          .property("focusable", &Widget::isFocusable, &Widget::setFocusable)
          .property("draggable", &Widget::isDraggable, &Widget::setDraggable)
          .property("clipping", &Widget::isClipping, &Widget::setClipping)
          .property("clickSound", &Widget::clickSound, &Widget::setClickSound)
          .property("keyRepeatDelay", &Widget::keyRepeatDelay, &Widget::setKeyRepeatDelay)

          // Focus
          .operation("focus", [](Widget& w,
                                 std::optional<FocusReason> reason) { w.focus(reason.value_or(FocusReason::Active)); })
          .operation("clearFocus", &Widget::clearFocus)
          .property("focusedChild", &Widget::focusedChild)
          .operation("focusChild",
                     [](Widget& w, Widget* child, std::optional<FocusReason> reason) {
                       w.focusChild(child, reason.value_or(FocusReason::Active));
                     })
          .operation("focusNextChild", &Widget::focusNextChild)
          .operation("focusPreviousChild", &Widget::focusPreviousChild)
          .property(
              "autoFocus", [](Widget& w) { return w.form_.autoFocus; }, &Widget::setAutoFocus)

          // Geometry
          .property("rect", &Widget::rect, &Widget::setRect)
          .property("position", &Widget::position, &Widget::setPosition)
          .property("x", &rectPart<&Rect::x>,
                    [](Widget& w, int x) {
                      // A position is set as a whole, so the present y is passed along with the
                      // new x; "y" does the reverse.
                      w.setPosition({x, w.rect().y});
                    })
          .property("y", &rectPart<&Rect::y>,
                    [](Widget& w, int y) {
                      w.setPosition({w.rect().x, y});
                    })
          .property("size", &Widget::size, &Widget::setSize)
          .property("width", &Widget::width, &Widget::setWidth)
          // Never a window's own setter: only what is changed at run time is saved.
          .property("height", &Widget::height,
                    [](Widget& w, int height) {
                      // The qualified name switches off virtual dispatch, so Widget's own
                      // setHeight runs even when w is of a derived class with an override. Writing
                      // w.setHeight(height) would give that up.
                      w.Widget::setHeight(height);
                    })
          // What it asks for itself; -1: nothing, so that its content or whatever places it decides.
          .property(
              "wishedWidth", [](Widget& w) { return w.form_.size.width; },
              [](Widget& w, int width) {
                // std::exchange stores the limited width and returns the former one, so old and
                // new are compared without a helper variable. Setting 120 where 120 already stands
                // does not call rearrangeAround, which spares a needless rearrangement.
                // "wishedHeight" works alike.
                if (std::exchange(w.form_.size.width, inReach(width)) != width) w.rearrangeAround();
              })
          .property(
              "wishedHeight", [](Widget& w) { return w.form_.size.height; },
              [](Widget& w, int height) {
                if (std::exchange(w.form_.size.height, inReach(height)) != height) w.rearrangeAround();
              })
          .property("minSize", &Widget::minimumSize, &Widget::setMinimumSize)
          .property("maxSize", &Widget::maximumSize, &Widget::setMaximumSize)
          .property(
              "minWidth", [](Widget& w) { return w.minimumSize().width; },
              [](Widget& w, int width) {
                // The limit is set as one Size, so the dimension not being changed is read back
                // and passed along. The other three limits for a single dimension do the same.
                w.setMinimumSize({width, w.minimumSize().height});
              })
          .property(
              "minHeight", [](Widget& w) { return w.minimumSize().height; },
              [](Widget& w, int height) {
                w.setMinimumSize({w.minimumSize().width, height});
              })
          .property(
              "maxWidth", [](Widget& w) { return w.maximumSize().width; },
              [](Widget& w, int width) {
                w.setMaximumSize({width, w.maximumSize().height});
              })
          .property(
              "maxHeight", [](Widget& w) { return w.maximumSize().height; },
              [](Widget& w, int height) {
                w.setMaximumSize({w.maximumSize().width, height});
              })
          .property("margin", &Widget::margin,
                    [](Widget& w, Arguments given) {
                      // Takes the same forms as "borderWidth": "5 10" gives 5 at top and bottom
                      // and 10 at right and left. With a count of numbers that bordersOf does not
                      // accept, setMargin is not called and the margin stays.
                      if (auto margin = bordersOf(given)) w.setMargin(*margin);
                    })
          .property(
              "marginTop", [](Widget& w) { return w.margin().top; }, &setMarginSide<&Borders::top>)
          .property(
              "marginRight", [](Widget& w) { return w.margin().right; }, &setMarginSide<&Borders::right>)
          .property(
              "marginBottom", [](Widget& w) { return w.margin().bottom; }, &setMarginSide<&Borders::bottom>)
          .property(
              "marginLeft", [](Widget& w) { return w.margin().left; }, &setMarginSide<&Borders::left>)
          .property("padding", &Widget::padding,
                    [](Widget& w, Arguments given) {
                      // As with the margin, setPadding is called only when bordersOf could make
                      // four sides of the arguments.
                      if (auto padding = bordersOf(given)) w.setPadding(*padding);
                    })
          .property(
              "paddingTop", [](Widget& w) { return w.padding().top; }, &setPaddingSide<&Borders::top>)
          .property(
              "paddingRight", [](Widget& w) { return w.padding().right; }, &setPaddingSide<&Borders::right>)
          .property(
              "paddingBottom", [](Widget& w) { return w.padding().bottom; }, &setPaddingSide<&Borders::bottom>)
          .property(
              "paddingLeft", [](Widget& w) { return w.padding().left; }, &setPaddingSide<&Borders::left>)
          .property("marginRect", &Widget::marginRect)
          .property("paddingRect", &Widget::paddingRect)
          .property("childrenRect", &Widget::childrenRect)
          .operation("containsPoint", &Widget::containsPoint)
          .operation("containsPaddingPoint", [](Widget& w, Point point) { return w.paddingRect().contains(point); })
          .operation("widgetAt", &InputRouter::widgetAt)
          .operation("widgetsAt", &InputRouter::widgetsAt)
          .operation("keepInsideParent", &Widget::keepInsideParent)
          .property("virtualOffset", &Widget::virtualOffset, &Widget::setVirtualOffset)
          .operation("anchor", &anchorTo)
          .operation("removeAnchor", &Widget::removeAnchor)
          .operation("removeAnchors", &Widget::removeAnchors)
          .operation("fill", &fillTo)
          .operation("centerInParent", [](Widget& w) { w.centerIn(); })
          .operation("hasAnchor", &Widget::hasAnchor)
          .operation("anchoredEdges",
                     [](Widget& w) {
                       // Gives the edges of this widget that are anchored, in the order in which
                       // the anchors are kept, and leaves out what they are anchored to.
                       std::vector<AnchorEdge> edges;
                       for (const Anchor& anchor : w.anchors_) edges.push_back(anchor.edge);
                       return edges;
                     })
          .operation("updateLayout", &Widget::updateLayout)
          .operation("isGrid", [](Widget& w) { return gridOf(w) != nullptr; })
          .operation("cellSize", [](Widget& w) { return gridOf(w) ? gridOf(w)->cellSize : Size(); })
          .operation("cellSpacing", [](Widget& w) { return gridOf(w) ? gridOf(w)->spacing : 0; })
          .operation("columnCount", &columnCount)
          .operation("rowCount", &rowCount)

          // Looks
          .property("opacity", &look<&ComputedStyle::opacity>, &setLook<&ComputedStyle::opacity>)
          .property("concealed", &look<&ComputedStyle::concealed>, &setLook<&ComputedStyle::concealed>)
          .property(
              "shader", [](Widget& w) { return w.looks().shader.text(); },
              [](Widget& w, std::optional<std::string> name) {
                w.change(&ComputedStyle::shader, Name(name.value_or("")));
              })
          .property("backgroundColor", &look<&ComputedStyle::background>, &setLook<&ComputedStyle::background>)
          .property("backgroundRect", &look<&ComputedStyle::backgroundRect>, &setPart<&ComputedStyle::backgroundRect>)
          .property("borderWidth", &look<&ComputedStyle::borderWidth>, &setSides<&ComputedStyle::borderWidth>)
          .property("borderWidthTop", &side<&ComputedStyle::borderWidth, &Borders::top>,
                    &setSide<&ComputedStyle::borderWidth, &Borders::top>)
          .property("borderWidthRight", &side<&ComputedStyle::borderWidth, &Borders::right>,
                    &setSide<&ComputedStyle::borderWidth, &Borders::right>)
          .property("borderWidthBottom", &side<&ComputedStyle::borderWidth, &Borders::bottom>,
                    &setSide<&ComputedStyle::borderWidth, &Borders::bottom>)
          .property("borderWidthLeft", &side<&ComputedStyle::borderWidth, &Borders::left>,
                    &setSide<&ComputedStyle::borderWidth, &Borders::left>)
          .property("borderColor", &look<&ComputedStyle::borderTop>, &setBorderColor)
          .property("borderColorTop", &look<&ComputedStyle::borderTop>, &setLook<&ComputedStyle::borderTop>)
          .property("borderColorRight", &look<&ComputedStyle::borderRight>, &setLook<&ComputedStyle::borderRight>)
          .property("borderColorBottom", &look<&ComputedStyle::borderBottom>, &setLook<&ComputedStyle::borderBottom>)
          .property("borderColorLeft", &look<&ComputedStyle::borderLeft>, &setLook<&ComputedStyle::borderLeft>)
          .property(
              "imageSource", [](Widget& w) { return pathOf(w.looks().image); },
              [](Widget& w, std::optional<std::string> path) { w.change(&ComputedStyle::image, imageOf(path)); })
          .property("imageClip", &look<&ComputedStyle::imageClip>, &setPart<&ComputedStyle::imageClip>)
          .property("imageRect", &look<&ComputedStyle::imageRect>, &setPart<&ComputedStyle::imageRect>)
          .property("imageSize", &look<&ComputedStyle::imageSize>, &setLook<&ComputedStyle::imageSize>)
          .property("imageOffset", &look<&ComputedStyle::imageOffset>, &setLook<&ComputedStyle::imageOffset>)
          .property("imageColor", &look<&ComputedStyle::imageColor>, &setLook<&ComputedStyle::imageColor>)
          .property("imageBorder", &look<&ComputedStyle::imageBorder>, &setSides<&ComputedStyle::imageBorder>)
          .property("imageBorderTop", &side<&ComputedStyle::imageBorder, &Borders::top>,
                    &setSide<&ComputedStyle::imageBorder, &Borders::top>)
          .property("imageBorderRight", &side<&ComputedStyle::imageBorder, &Borders::right>,
                    &setSide<&ComputedStyle::imageBorder, &Borders::right>)
          .property("imageBorderBottom", &side<&ComputedStyle::imageBorder, &Borders::bottom>,
                    &setSide<&ComputedStyle::imageBorder, &Borders::bottom>)
          .property("imageBorderLeft", &side<&ComputedStyle::imageBorder, &Borders::left>,
                    &setSide<&ComputedStyle::imageBorder, &Borders::left>)
          .property("imageRotation", &look<&ComputedStyle::imageRotation>, &setLook<&ComputedStyle::imageRotation>)
          .property("imageFixedRatio", &look<&ComputedStyle::imageFixedRatio>,
                    &setLook<&ComputedStyle::imageFixedRatio>)
          .property("imageRepeated", &look<&ComputedStyle::imageRepeated>, &setLook<&ComputedStyle::imageRepeated>)
          .property("imageSmooth", &look<&ComputedStyle::imageSmooth>, &setLook<&ComputedStyle::imageSmooth>)
          .property("textureSize", [](Widget& w) { return w.looks().image ? w.looks().image->size() : Size(); })
          .property(
              "iconSource", [](Widget& w) { return pathOf(w.looks().icon); },
              [](Widget& w, std::optional<std::string> path) { w.change(&ComputedStyle::icon, imageOf(path)); })
          .property("iconClip", &look<&ComputedStyle::iconClip>, &setPart<&ComputedStyle::iconClip>)
          .property("iconSize", &look<&ComputedStyle::iconSize>, &setLook<&ComputedStyle::iconSize>)
          .property("iconOffset", &look<&ComputedStyle::iconOffset>, &setLook<&ComputedStyle::iconOffset>)
          .property("iconColor", &look<&ComputedStyle::iconColor>, &setLook<&ComputedStyle::iconColor>)
          .property("iconAlign", &look<&ComputedStyle::iconAlign>,
                    [](Widget& w, Value align) { w.change(&ComputedStyle::iconAlign, alignOf(align)); })

          // Text
          .property(
              "text", [](Widget& w) { return publicText(w); },
              [](Widget& w, std::string text, bool silent) { w.setText(std::move(text), silent); })
          .operation("clearText", [](Widget& w) { w.setText({}); })
          .operation("setColoredText", &Widget::setColoredText)
          .property("color", &look<&ComputedStyle::color>, &setLook<&ComputedStyle::color>)
          .property(
              "font", [](Widget& w) { return w.looks().usedFont()->name(); },
              [](Widget& w, const std::string& name) {
                // Held as a Ref and not as a bare pointer, so the former font stays alive across
                // the change and the comparison below cannot be fooled by a new font at the same
                // address.
                const Ref<Font> before = w.looks().font;
                w.change(&ComputedStyle::font, Font::named(name));
                // The signal goes out only once the widget is set up, and only if the style's font
                // really became another one. Naming the present font again, or setting a font
                // during set-up, stays silent.
                if (w.isSetUp_ && w.looks().font != before) w.fontChanged(w, name);
              })
          .property("textAlign", &look<&ComputedStyle::textAlign>,
                    [](Widget& w, Value align) { w.change(&ComputedStyle::textAlign, alignOf(align)); })
          .property("textOffset", &look<&ComputedStyle::textOffset>,
                    [](Widget& w, Value x, std::optional<int> y) {
                      // Accepts two forms. With y given, x is a number, so 4 and 2 give Point{4,
                      // 2}; without y, the first value has to hold a whole Point by itself. This
                      // is why x is taken as a loose Value.
                      w.change(&ComputedStyle::textOffset,
                               inReach(y ? Point{fromValue<int>(x), *y} : fromValue<Point>(x)));
                    })
          .property(
              "padsText", [](Widget& w) { return w.form_.padsText; }, [](Widget& w, bool on) { w.form_.padsText = on; })
          .property("textWrap", &look<&ComputedStyle::textWrap>, &setLook<&ComputedStyle::textWrap>)
          .property("textOverflowLimit", &look<&ComputedStyle::textOverflowLimit>,
                    &setLook<&ComputedStyle::textOverflowLimit>)
          .property("lineHeight", &look<&ComputedStyle::lineHeight>, &setLook<&ComputedStyle::lineHeight>)
          .property("autoFit", &look<&ComputedStyle::autoFit>,
                    [](Widget& w, Value fit) { w.change(&ComputedStyle::autoFit, fitOf(fit)); })
          .property("textSize", &Widget::textSize)
          .operation("fitToText", &Widget::fitToText)
          .operation("fitHeightToText", &Widget::fitHeightToText)
          .operation("setTitle", &Widget::setTitle)
          .operation("parseColoredText",
                     [](Widget& w, const std::string& text, std::optional<std::string> plainColor) {
                       // Turns the marked-up text into coloured text first and then takes the same
                       // way as "setColoredText". Without a plain colour, "#ffffff" is used.
                       w.setColoredText(colorMarkup(text, plainColor.value_or("#ffffff")));
                     })

          // Tooltips
          .operation("setTooltip", &Widget::setTooltip)
          .operation("parseColoreDisplayToolTip",
                     [](Widget& w, const Value& text) { w.setColoredTooltip(text.isNone() ? Value("") : text); })
          .operation("setSpecialToolTip", &Widget::setSpecialTooltip)
          .operation("removeTooltip", &Widget::removeTooltip)
          .operation("getTooltip", [](Widget& w) { return w.field("tooltip"); })
          .operation("getSpecialTooltip", [](Widget& w) { return w.field("specialtooltip"); })

          // Events
          .signal(&Widget::setUp)
          .signal(&Widget::styleApplied)
          .signal(&Widget::destroyed)
          .signal(&Widget::geometryChanged)
          .signal(&Widget::layoutUpdated)
          .signal(&Widget::visibilityChanged)
          .signal(&Widget::focusChanged)
          .signal(&Widget::childFocusChanged)
          .signal(&Widget::hoverChanged)
          .signal(&Widget::mousePressed)
          .signal(&Widget::mouseReleased)
          .signal(&Widget::mouseMoved)
          .signal(&Widget::mouseWheeled)
          .signal(&Widget::clicked)
          .signal(&Widget::doubleClicked)
          .signal(&Widget::dragEntered)
          .signal(&Widget::dragMoved)
          .signal(&Widget::dragLeft)
          .signal(&Widget::dropped)
          .signal(&Widget::keyDown)
          .signal(&Widget::keyUp)
          .signal(&Widget::keyPressed)
          .signal(&Widget::keyText)
          .signal(&Widget::checkChanged)
          .signal(&Widget::enabledChanged)
          .signal(&Widget::idChanged)
          .signal(&Widget::fontChanged)
          .signal(&Widget::textChanged)
          .operation("click",
                     [](Widget& w, std::optional<Point> position) { return w.click(position.value_or(Point())); });
  // The static lives on after the call, so the reference stays valid and every caller gets the
  // same Class.
  return c;
}

}  // namespace qn
