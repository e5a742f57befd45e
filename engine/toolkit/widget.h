#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/looks.h"

namespace qn {

class Style;
class BoxLayout;

enum class AnchorEdge { None, Top, Bottom, Left, Right, VerticalCenter, HorizontalCenter };
enum class FocusReason { Mouse, Keyboard, Active, Other };
enum class AutoFocus { None, First, Last };

/// The states that a style can give a look of its own.
enum State : std::uint16_t {
  StateOn = 1, StateChecked = 2, StateDisabled = 4, StatePressed = 8, StateHover = 16, StateFocus = 32,
  StateDragging = 64, StateFirst = 128, StateLast = 256, StateAlternate = 512
};

/// A rectangle of the interface with children: the base of every window, button, label and view.
///
/// Made from a style, a layout or in code, it behaves the same. Setting an equal value raises nothing and costs next
/// to nothing; geometry is right as soon as it is asked for, also before the first frame and while hidden. Points and
/// rectangles are in window units, also those of nested widgets.
///
/// A class answers events by overriding the on... operations; everybody else connects to the signals. The class's own
/// answer comes first, unless a layout or a script has assigned the slot. True means: consumed, nobody else needs it.
class Widget : public Object {
  OBJECT(Widget)
 public:
  Widget();
  ~Widget() override;

  // Making

  /// A new widget of this style as the last child of the parent; none, with the reason in failure(), when the style or
  /// its class is unknown. Without a parent it lives, unshown, as long as somebody refers to it.
  static Ref<Widget> create(std::string_view styleName, Widget* parent = nullptr);
  template <class T>
  static Ref<T> create(std::string_view styleName, Widget* parent = nullptr) {
    return fromValue<Ref<T>>(Value(Ref<Object>(create(styleName, parent).get())));
  }
  static const std::string& failure();
  /// Lays a style over a living widget, which keeps its id and its place.
  void applyStyle(std::string_view styleName);
  /// Attributes as in a layout file: {"anchors.top": "parent.top", "size": "300 200"}.
  void applyAttributes(const Record& attributes);
  void destroy() override;
  void destroyChildren();
  /// Its style's name as a layout writes it; empty for a bare widget.
  const std::string& styleName() const;
  /// Where it was described: "/modules/M/window.qnui:12"; empty when made in code.
  std::string source() const;

  // Tree

  const std::string& id() const { return id_; }
  void setId(std::string id);
  Widget* parent() const { return parent_; }
  void setParent(Widget* parent);
  const std::vector<Ref<Widget>>& children() const { return children_; }
  Widget* childById(std::string_view id) const;
  Widget* descendantById(std::string_view id) const;
  std::vector<Widget*> descendantsById(std::string_view id) const;
  /// The descendant of this id and type. A layout that lacks it is a fault of the program: it throws.
  template <class T = Widget>
  T& find(std::string_view id) const {
    return static_cast<T&>(require(id, T::type()));
  }
  void addChild(Ref<Widget> child);
  void insertChild(std::size_t position, Ref<Widget> child);  // positions count from 0 here, from 1 in scripts
  void removeChild(Widget* child);
  void moveChild(Widget* child, std::size_t position);
  void reorderChildren(const std::vector<Widget*>& order);
  std::size_t childPosition(const Widget* child) const;
  bool isInside(const Widget* ancestor) const;
  void raise();
  void lower();

  // State

  bool isVisible() const;  // itself and every ancestor
  bool isShown() const { return shown_; }
  void setVisible(bool on);
  void show() { setVisible(true); }
  void hide() { setVisible(false); }
  bool isEnabled() const { return !has(StateDisabled); }
  void setEnabled(bool on);
  bool isOn() const { return has(StateOn); }
  void setOn(bool on);
  bool isChecked() const { return has(StateChecked); }
  void setChecked(bool on);
  bool isPressed() const { return has(StatePressed); }
  bool isHovered() const { return has(StateHover); }
  bool isFocused() const { return has(StateFocus); }
  bool isPhantom() const { return phantom_; }
  void setPhantom(bool on) { phantom_ = on; }
  bool isFocusable() const { return focusable_; }
  void setFocusable(bool on) { focusable_ = on; }
  bool isDraggable() const { return draggable_; }
  void setDraggable(bool on) { draggable_ = on; }
  bool isClipping() const { return clipping_; }
  void setClipping(bool on);

  // Focus (see InputRouter for grabs, locks and drags)

  void focus(FocusReason reason = FocusReason::Active);
  void clearFocus();
  Widget* focusedChild() const { return focusedChild_.get(); }
  void focusChild(Widget* child, FocusReason reason);
  void focusNextChild(FocusReason reason);
  void focusPreviousChild(FocusReason reason);
  void setAutoFocus(AutoFocus policy) { autoFocus_ = policy; }

  // Geometry

  const Rect& rect() const;
  Point position() const { return rect().position(); }
  Size size() const { return rect().size(); }
  int width() const { return rect().width; }
  int height() const { return rect().height; }
  void setRect(const Rect& rect);
  void setPosition(Point position);
  void setSize(Size size);
  void setWidth(int width);
  void setHeight(int height);
  const Borders& margin() const { return margin_; }
  void setMargin(const Borders& margin);
  const Borders& padding() const { return padding_; }
  void setPadding(const Borders& padding);
  Rect marginRect() const;
  Rect paddingRect() const;
  /// Encloses all children.
  Rect childrenRect() const;
  bool containsPoint(Point point) const { return rect().contains(point); }
  /// Moves it just far enough to lie inside its parent.
  void keepInsideParent();
  /// Shifts the children up and left.
  Point virtualOffset() const { return virtualOffset_; }
  void setVirtualOffset(Point offset);

  /// Ties an edge to an edge of another widget: "parent", "prev", "next" or a sibling's id.
  void anchor(AnchorEdge edge, std::string_view target, AnchorEdge targetEdge);
  void removeAnchor(AnchorEdge edge);
  void removeAnchors();  // it stays where it is
  void fill(std::string_view target = "parent");
  void centerIn(std::string_view target = "parent");
  bool hasAnchor(AnchorEdge edge) const;

  /// Stacks the children, or none when anchors place them.
  BoxLayout* layout() const { return layout_.get(); }
  void setLayout(std::unique_ptr<BoxLayout> layout);
  /// Lays out at once; otherwise it happens when a size is asked for or a frame is drawn.
  void updateLayout();

  // Looks

  const Looks& looks() const;
  /// Changes its own looks, over those of its style and of its states, until code changes them again:
  /// `widget.change(&Looks::opacity, 0.5)`.
  template <class T>
  void change(T Looks::*what, std::type_identity_t<T> value) {
    if (looks().*what == value) return;
    ownLooks().*what = value;
    ownLooksChanged(what);
  }

  const std::string& text() const { return text_; }
  void setText(std::string text, bool silent = false);
  /// Pieces of text and their colours: {"Level ", "#ffffff", "12", "#00ff00"}, or one text of groups "{text, colour}".
  void setColoredText(const Value& text);
  const TextLayout& textLayout() const;
  Size textSize() const { return textLayout().size(); }
  /// The size follows the text: both, or only the height at the present width.
  void fitToText();
  void fitHeightToText();

  // What happens to it. The sender comes first; a list of handlers runs until one answers true.

  Signal<"onSetup", Widget&> setUp;                                    // once, when style and children are there
  Signal<"onStyleApply", Widget&, const std::string&, const Record&> styleApplied;
  Signal<"onDestroy", Widget&> destroyed;
  Signal<"onGeometryChange", Widget&, const Rect&, const Rect&> geometryChanged;  // new, old
  Signal<"onLayoutUpdate", Widget&> layoutUpdated;
  Signal<"onVisibilityChange", Widget&, bool> visibilityChanged;
  Signal<"onFocusChange", Widget&, bool, FocusReason> focusChanged;
  Signal<"onChildFocusChange", Widget&, Widget*, Widget*, FocusReason> childFocusChanged;
  Signal<"onHoverChange", Widget&, bool> hoverChanged;
  Signal<"onMousePress", Widget&, Point, MouseButton> mousePressed;
  Signal<"onMouseRelease", Widget&, Point, MouseButton> mouseReleased;
  Signal<"onMouseMove", Widget&, Point, Point> mouseMoved;             // position, way since the last move
  Signal<"onMouseWheel", Widget&, Point, MouseWheel> mouseWheeled;
  Signal<"onClick", Widget&, Point> clicked;
  Signal<"onDoubleClick", Widget&, Point> doubleClicked;
  Signal<"onDragEnter", Widget&, Point> dragEntered;                   // true starts the drag
  Signal<"onDragMove", Widget&, Point, Point> dragMoved;
  Signal<"onDragLeave", Widget&, Widget*, Point> dragLeft;             // the widget it was dropped on, or none
  Signal<"onDrop", Widget&, Widget&, Point> dropped;                   // on the receiver
  Signal<"onKeyDown", Widget&, int, int> keyDown;
  Signal<"onKeyUp", Widget&, int, int> keyUp;
  Signal<"onKeyPress", Widget&, int, int, int> keyPressed;
  Signal<"onCheckChange", Widget&, bool> checkChanged;
  Signal<"onTextChange", Widget&, const std::string&, const std::string&> textChanged;  // new, old

  /// Runs the click as the mouse would.
  bool click(Point position = {});

 protected:
  // What a class does itself. Call the base's form where it matters.
  virtual void onSetup() {}
  /// Every attribute that the toolkit itself does not know also stands as a free field by now.
  virtual void onStyleApply(const std::string& styleName, const Record& attributes) { (void)styleName, (void)attributes; }
  virtual void onDestroy() {}
  virtual void onGeometryChange(const Rect& now, const Rect& before) { (void)now, (void)before; }
  virtual void onLayoutUpdate() {}
  virtual void onVisibilityChange(bool visible) { (void)visible; }
  virtual void onFocusChange(bool focused, FocusReason reason) { (void)focused, (void)reason; }
  virtual void onChildFocusChange(Widget* now, Widget* before, FocusReason reason) { (void)now, (void)before, (void)reason; }
  virtual void onHoverChange(bool hovered) { (void)hovered; }
  virtual bool onMousePress(Point, MouseButton) { return false; }
  virtual bool onMouseRelease(Point, MouseButton) { return false; }
  virtual bool onMouseMove(Point, Point) { return false; }
  virtual bool onMouseWheel(Point, MouseWheel) { return false; }
  virtual bool onClick(Point) { return false; }
  virtual bool onDoubleClick(Point) { return false; }
  virtual bool onDragEnter(Point) { return false; }
  virtual void onDragMove(Point, Point) {}
  virtual void onDragLeave(Widget*, Point) {}
  virtual bool onDrop(Widget&, Point) { return false; }
  virtual bool onKeyDown(int, int) { return false; }
  virtual bool onKeyUp(int, int) { return false; }
  virtual bool onKeyPress(int, int, int) { return false; }
  virtual void onTextChange(const std::string&, const std::string&) {}

  /// Paints what lies below the children: background, picture, icon, text.
  virtual void paint(Painter& painter);
  /// Paints what lies over them.
  virtual void paintOver(Painter& painter) { (void)painter; }
  /// It looks different from now on: the next frame paints it again.
  void repaint();

  Value part(Name name) const override;  // a child by its id

 private:
  friend class InputRouter;
  friend class Interface;
  friend class Style;
  friend class LayoutLoader;
  friend class BoxLayout;

  struct Anchor;
  struct TextState;

  bool has(State state) const { return states_ & state; }
  void setState(State state, bool on);
  Widget& require(std::string_view id, const Class& type) const;
  Looks& ownLooks();
  template <class T>
  void ownLooksChanged(T Looks::*) { looksChanged(); }
  void looksChanged();

  // First what every pass over the tree reads.
  Rect rect_;
  std::vector<Ref<Widget>> children_;
  Widget* parent_ = nullptr;
  std::uint16_t states_ = 0;
  bool shown_ = true, phantom_ = false, focusable_ = true, draggable_ = false, clipping_ = false;
  AutoFocus autoFocus_ = AutoFocus::First;
  Borders margin_, padding_;
  Point virtualOffset_;
  const Style* style_ = nullptr;
  std::shared_ptr<const Looks> looks_;  // shared by all widgets of one style and state
  std::unique_ptr<BoxLayout> layout_;
  std::vector<Anchor> anchors_;
  Weak<Widget> focusedChild_;
  std::string id_, text_;
  std::unique_ptr<TextState> textState_;
};

struct Widget::Anchor {
  AnchorEdge edge, targetEdge;
  Name target;  // "parent", "prev", "next" or a sibling's id
};

/// The parent of every window, as large as the window's client area.
Widget& root();

}  // namespace qn
