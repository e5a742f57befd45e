#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "engine/graphics/mouse.h"
#include "engine/graphics/text_layout.h"
#include "engine/toolkit/box_layout.h"
#include "engine/toolkit/computed_style.h"

namespace qn {

class Painter;
class Style;

enum class AnchorEdge { None, Top, Bottom, Left, Right, VerticalCenter, HorizontalCenter };
enum class FocusReason { Mouse, Keyboard, Active, Other };
enum class AutoFocus { None, First, Last };

/// The states that a style can give a look of its own.
enum State : std::uint16_t {
  StateOn = 1,
  StateChecked = 2,
  StateDisabled = 4,
  StatePressed = 8,
  StateHover = 16,
  StateFocus = 32,
  StateDragging = 64,
  StateFirst = 128,
  StateLast = 256,
  StateAlternate = 512,
  StateActive = 1024  // it has the keyboard focus
};

/// A rectangle of the interface with children: the base of every window, button, label and view.
///
/// Made from a style, a layout or in code, it behaves the same. Setting an equal value raises nothing and costs next
/// to nothing; geometry is right as soon as it is asked for, also before the first frame and while hidden. Points and
/// rectangles are in window units, also those of nested widgets.
///
/// A class handles events by overriding the on... operations; everybody else connects to the signals. The override runs
/// first, unless a layout or a script has assigned the signal. Returning true consumes the event.
///
/// The constructor of a class sets defaults, which styles change, and does nothing else: it also runs when the class's
/// first style is made ready. Children are there in onSetup.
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
  /// The same for a style that the program cannot do without: it throws.
  static Ref<Widget> createNeeded(std::string_view styleName, Widget* parent = nullptr);
  static const std::string& failure();
  /// Logs the reason, keeps it for failure(), and gives none.
  static Ref<Widget> fail(std::string reason);
  /// Applies a style to an existing widget, which keeps its id and its place. Earlier changes to its appearance by code
  /// are dropped. False, with the reason in failure(), when the style is unknown.
  bool applyStyle(std::string_view styleName);
  /// Attributes as in a layout file: {"anchors.top": "parent.top", "size": "300 200"}.
  /// Throws for the first one that makes no sense; those before it stay.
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
  virtual void setParent(Widget* parent);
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
  bool isShown() const { return form_.shown; }
  void setVisible(bool on);
  void show() { setVisible(true); }
  void hide() { setVisible(false); }
  bool isEnabled() const { return !has(StateDisabled); }
  void setEnabled(bool on);
  bool isOn() const { return has(StateOn); }
  void setOn(bool on);
  bool isChecked() const { return has(StateChecked); }
  void setChecked(bool on);
  /// Whether its style has a look of its own for that.
  bool isCheckable() const;
  bool isPressed() const { return has(StatePressed); }
  /// The pointer is over it or over something inside it.
  bool isHovered() const { return has(StateHover); }
  /// All of its states, as bits.
  std::uint16_t states() const { return form_.states; }
  /// It is its parent's focused child: a list's chosen row stays so while the player types elsewhere.
  bool isFocused() const { return has(StateFocus); }
  /// It has the keyboard focus: every ancestor is focused too.
  bool hasKeys() const;
  bool isPhantom() const { return form_.phantom; }
  void setPhantom(bool on) { form_.phantom = on; }
  bool isFocusable() const { return form_.focusable; }
  void setFocusable(bool on) { form_.focusable = on; }
  bool isDraggable() const { return form_.draggable; }
  void setDraggable(bool on) { form_.draggable = on; }
  /// Whether its text and its children are cut at its edges.
  bool isClipping() const { return form_.clipping; }
  void setClipping(bool on);
  /// The numbered sound that a click plays; 0: none.
  int clickSound() const { return form_.clickSound; }
  void setClickSound(int number) { form_.clickSound = number; }
  /// The least time between two presses that it hears of a key that is held; 0: as they come.
  int keyRepeatDelay() const { return form_.keyRepeatDelay; }
  void setKeyRepeatDelay(int ms) { form_.keyRepeatDelay = ms; }

  /// For a button that closes one of several equal things, whose next one moves below the pointer: it has no double
  /// clicks, and a quick press counts also when the last one was for another widget.
  bool hearsEveryPress() const { return form_.hearsEveryPress; }
  void setHearsEveryPress(bool on) { form_.hearsEveryPress = on; }

  // Focus (see InputRouter for grabs, locks and drags)

  /// Gives it the keyboard focus: it and every ancestor become focused children.
  void focus(FocusReason reason = FocusReason::Active);
  void clearFocus();
  Widget* focusedChild() const { return focusedChild_; }
  /// Sets its focused child, or none, without taking the keyboard focus.
  void focusChild(Widget* child, FocusReason reason);
  void focusNextChild(FocusReason reason);
  void focusPreviousChild(FocusReason reason);
  /// Which child is focused when none is and none has been before: as children come, or when the focused one goes.
  void setAutoFocus(AutoFocus policy) { form_.autoFocus = policy; }

  // Geometry

  Rect rect() const;
  Point position() const { return rect().position(); }
  Size size() const { return rect().size(); }
  int width() const { return rect().width; }
  int height() const { return rect().height; }
  void setRect(const Rect& rect);
  void setPosition(Point position);
  void setSize(Size size);
  void setWidth(int width);
  virtual void setHeight(int height);
  /// Whatever sets the size, it stays between these.
  Size minimumSize() const { return form_.minimum; }
  void setMinimumSize(Size size);
  Size maximumSize() const { return form_.maximum; }
  void setMaximumSize(Size size);
  const Borders& margin() const { return form_.margin; }
  void setMargin(const Borders& margin);
  /// One side alone: setMargin(&Borders::left, 4).
  void setMargin(int Borders::*side, int pixels);
  const Borders& padding() const { return form_.padding; }
  void setPadding(const Borders& padding);
  Rect marginRect() const;
  Rect paddingRect() const;
  /// Encloses all children that are shown.
  Rect childrenRect() const;
  bool containsPoint(Point point) const { return rect().contains(point); }
  /// Moves it just far enough to lie inside its parent.
  void keepInsideParent();
  /// Shifts the children up and left.
  Point virtualOffset() const { return form_.virtualOffset; }
  void setVirtualOffset(Point offset);

  /// Ties an edge to an edge of another widget: "parent", "prev", "next" or a sibling's id.
  void anchor(AnchorEdge edge, std::string_view target, AnchorEdge targetEdge);
  /// The same for a sibling whatever its id, or the parent.
  void anchor(AnchorEdge edge, Widget& target, AnchorEdge targetEdge);
  void removeAnchor(AnchorEdge edge);
  void removeAnchors();  // it stays where it is
  void fill(std::string_view target = "parent");
  void centerIn(std::string_view target = "parent");
  bool hasAnchor(AnchorEdge edge) const;

  /// Stacks the children, or none when anchors place them.
  const BoxLayout* layout() const { return layout_.get(); }
  /// What a template knows of it (see engine/html); none when no template made it.
  RefCounted* element() const { return element_.get(); }
  void setElement(Ref<RefCounted> element) { element_ = std::move(element); }
  void setLayout(std::shared_ptr<const BoxLayout> layout);
  /// Lays out at once; otherwise it happens when a size is asked for or a frame is drawn.
  void updateLayout();

  // Looks

  const ComputedStyle& looks() const;
  /// Changes its own looks, over those of its style and of its states, until code changes them again:
  /// `widget.change(&ComputedStyle::opacity, 0.5)`.
  template <class T>
  void change(T ComputedStyle::*what, std::type_identity_t<T> value) {
    const StyleField part(what);
    // What it already looks like may be only its present state's.
    if (awaitsStyle_ ||
        (looks().*what == value && !isPrototype_ && (isOverridden(part) || restingLooks().*what == value)))
      return;
    overrides(part).*what = std::move(value);
    computedStyleChanged();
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
  /// The text of a widget that heads others: at the top, centred, in the colour of titles.
  void setTitle(std::string title);

  // Shown while the pointer rests on it (see library/tooltips.h). A child "toolTipWidget" takes over the first two.

  void setTooltip(const Value& text);            // none takes it away
  void setColoredTooltip(const Value& text);     // markup (see colorMarkup), or a list as for setColoredText
  void setSpecialTooltip(const Value& entries);  // a text, or a list of {header, info}
  void removeTooltip();

  // What happens to it. The sender comes first; a list of handlers runs until one answers true.

  Signal<"onSetup", Widget&> setUp;  // once, when style and children are there
  Signal<"onStyleApply", Widget&, const std::string&, const Record&> styleApplied;
  Signal<"onDestroy", Widget&> destroyed;
  /// New and old rectangle, when it moves inside its parent or changes its size; the first old one is empty. A parent
  /// that moves takes its children along, who are not told.
  Signal<"onGeometryChange", Widget&, const Rect&, const Rect&> geometryChanged;
  Signal<"onLayoutUpdate", Widget&> layoutUpdated;
  Signal<"onVisibilityChange", Widget&, bool> visibilityChanged;  // it was shown or hidden itself
  Signal<"onFocusChange", Widget&, bool, FocusReason> focusChanged;
  Signal<"onChildFocusChange", Widget&, Widget*, Widget*, FocusReason> childFocusChanged;
  Signal<"onHoverChange", Widget&, bool> hoverChanged;
  Signal<"onMousePress", Widget&, Point, MouseButton> mousePressed;
  Signal<"onMouseRelease", Widget&, Point, MouseButton> mouseReleased;
  Signal<"onMouseMove", Widget&, Point, Point> mouseMoved;  // position, way since the last move
  Signal<"onMouseWheel", Widget&, Point, MouseWheel> mouseWheeled;
  Signal<"onClick", Widget&, Point> clicked;
  Signal<"onDoubleClick", Widget&, Point> doubleClicked;
  Signal<"onDragEnter", Widget&, Point> dragEntered;  // true starts the drag
  Signal<"onDragMove", Widget&, Point, Point> dragMoved;
  Signal<"onDragLeave", Widget&, Widget*, Point> dragLeft;  // the widget it was dropped on, or none
  Signal<"onDrop", Widget&, Widget&, Point> dropped;        // on the receiver
  Signal<"onKeyDown", Widget&, int, int> keyDown;
  Signal<"onKeyUp", Widget&, int, int> keyUp;
  Signal<"onKeyPress", Widget&, int, int, int> keyPressed;
  Signal<"onKeyText", Widget&, const std::string&> keyText;  // what the player types, Windows-1252
  Signal<"onCheckChange", Widget&, bool> checkChanged;
  Signal<"onEnabled", Widget&, bool> enabledChanged;
  Signal<"onIdChange", Widget&, const std::string&, const std::string&> idChanged;      // new, old
  Signal<"onTextChange", Widget&, const std::string&, const std::string&> textChanged;  // new, old
  Signal<"onFontChange", Widget&, const std::string&> fontChanged;                      // code gave it another font

  /// Runs the click as the mouse would, with its sound.
  bool click(Point position = {});

 protected:
  // What a class does itself. Call the base's form where it matters.
  virtual void onSetup() {}
  /// Every attribute that the toolkit itself does not know also stands as a free field by now.
  virtual void onStyleApply(const std::string& styleName, const Record& attributes) {
    (void)styleName, (void)attributes;
  }
  virtual void onDestroy() {}
  virtual void onGeometryChange(const Rect& now, const Rect& before) { (void)now, (void)before; }
  virtual void onLayoutUpdate() {}
  virtual void onVisibilityChange(bool visible) { (void)visible; }
  virtual void onFocusChange(bool focused, FocusReason reason) { (void)focused, (void)reason; }
  virtual void onChildFocusChange(Widget* now, Widget* before, FocusReason reason) {
    (void)now, (void)before, (void)reason;
  }
  virtual void onHoverChange(bool hovered) { (void)hovered; }
  virtual bool onMousePress(Point, MouseButton) { return unheard(); }
  virtual bool onMouseRelease(Point, MouseButton) { return unheard(); }
  virtual bool onMouseMove(Point, Point) { return unheard(); }
  virtual bool onMouseWheel(Point, MouseWheel) { return unheard(); }
  virtual bool onClick(Point) { return false; }
  virtual bool onDoubleClick(Point) { return false; }
  virtual bool onDragEnter(Point) { return false; }
  virtual void onDragMove(Point, Point) {}
  virtual void onDragLeave(Widget*, Point) {}
  virtual bool onDrop(Widget&, Point) { return false; }
  virtual bool onKeyDown(int, int) { return false; }
  virtual bool onKeyUp(int, int) { return false; }
  virtual bool onKeyPress(int, int, int) { return false; }
  virtual bool onKeyText(const std::string&) { return false; }
  virtual void onCheckChange(bool checked) { (void)checked; }
  virtual void onTextChange(const std::string&, const std::string&) {}

  /// Whether presses of the mouse in it count now.
  virtual bool takesPresses() const { return true; }
  /// An override of this runs after the signal's handlers instead of before them.
  virtual bool hearKeyPress(int key, int modifiers, int ticks);

  /// Paints what lies below the children: background, picture, icon, text.
  virtual void paint(Painter& painter);
  /// What a class shows itself: over the background and its picture, below icon and text.
  virtual void paintContent(Painter& painter) { (void)painter; }
  /// Paints what lies over them.
  virtual void paintOver(Painter& painter) { (void)painter; }
  /// The text has to be laid out anew, though it is the same.
  void forgetTextLayout();
  /// Its text, where its looks put it in the text's area.
  virtual void paintText(Painter& painter);
  virtual Rect textArea() const { return form_.padsText ? paddingRect() : rect(); }
  virtual Point textPosition() const;
  /// What is to be seen of the text: a password is not.
  virtual std::string shownText() const { return text_; }
  /// Marked words of a coloured text: first byte and length.
  const std::vector<std::pair<std::size_t, std::size_t>>& textEvents() const;

  /// For views that draw by themselves, such as the map: asked when it is painted; draw() then runs in every frame,
  /// after what lies below the widget and before what lies above it.
  virtual bool drawsItself() const { return false; }
  virtual void draw() {}
  /// It looks different from now on: the next frame paints it again.
  void repaint();

  Value part(Name name) const override;  // a child by its id

 private:
  friend class InputRouter;
  friend class Interface;
  friend class Canvas;
  friend class LayoutPass;
  friend class Style;
  friend class Attribute;
  friend class LayoutLoader;

  struct Anchor {
    AnchorEdge edge, targetEdge;
    Name target;  // "parent", "prev", "next" or a sibling's id; empty: the widget
    Weak<Widget> widget = {};
  };

  /// For what a constructor runs.
  enum class CreationMode : std::uint8_t { Bare, Styled, Pattern };
  static inline CreationMode creationMode_ = CreationMode::Bare;

  /// What a style sets besides the appearance; a new widget copies it as a whole.
  struct Form {
    Point position;     // in the parent, when nothing else places it
    Size size{-1, -1};  // the preferred size, -1: none
    Size minimum, maximum{1'000'000, 1'000'000};
    Borders margin, padding;
    Point virtualOffset;
    int clickSound = 0, keyRepeatDelay = 0;
    std::uint16_t states = 0;
    bool shown = true, phantom = false, focusable = true, draggable = false, clipping = false;
    bool hearsEveryPress = false;
    bool padsText = false;  // its text stays inside the padding, as its children do
    bool fitsText = true;   // where the looks ask for it: ends when code sets a size, until the text changes
    AutoFocus autoFocus = AutoFocus::First;
  };

  /// The range of its quads among those of the screen (see Canvas), counted in vertices.
  struct VertexRange {
    std::uint32_t start = 0;  // from its parent's first vertex
    std::uint32_t below = 0, overAt = 0, over = 0, all = 0;
    bool areKept = false;
  };

  struct StyleOverrides;
  struct TextState;

  bool has(State state) const { return form_.states & state; }
  void setState(int state, bool on);
  ComputedStyle& overrides(const StyleField& part);
  bool isOverridden(const StyleField& part) const;
  const ComputedStyle& restingLooks() const;
  void computedStyleChanged();
  Widget& require(std::string_view id, const Class& type) const;

  /// Calls the handlers that were connected in front, the class's own, unless a layout or a script has replaced it, and
  /// then the others.
  template <class S, class R, class... P, class... A>
  bool tell(const S& signal, R (Widget::*own)(P...), A&&... arguments) {
    if (signal.front(*this, arguments...)) return true;
    if (!signal.isReplaced()) {
      if constexpr (std::is_same_v<R, bool>) {
        if ((this->*own)(arguments...)) return true;
      } else {
        (this->*own)(arguments...);
      }
    }
    return signal.rest(*this, arguments...);
  }
  /// The result of a default handler. For a mouse grabber, "not handled at all" differs from "returned false".
  static bool unheard() { return !(isUnheard_ = true); }
  static inline bool isUnheard_ = false;

  // Life and tree
  void adopt(Ref<Widget> child, std::size_t position);
  void letGo(Widget& child);
  void tellEnd();
  void endLife();
  bool isEnding() const { return isEnding_; }

  // Focus
  bool canTakeFocus() const { return form_.focusable && form_.shown && !looks().concealed; }
  void focusAnyChild();
  void loseFocusedChild(Widget& child);
  void stepFocus(int step, FocusReason reason);

  // Geometry, see LayoutPass
  Point origin() const;                                // where its parent's coordinates begin
  Rect place() const { return box_.moved(origin()); }  // as it stands, settled or not
  bool isFree() const { return anchors_.empty() && !(parent_ && parent_->layout_); }
  void setAnchor(Anchor anchor);
  bool wishPosition(Point position);
  bool wishSize(int width, int height);  // -1: as it is
  void rearrange(std::size_t from = 0);  // its children have to be placed anew, from this one on
  void rearrangeFromHere();              // it and the siblings after it
  void rearrangeAround();                // it has to be placed anew itself
  void tellGeometry();
  void tellLayout();
  void tellOrder();

  // Painting, see Canvas
  void repaintBranch();
  void useComputedStyle(std::shared_ptr<const ComputedStyle> looks);
  void changeText(std::string text, bool silent);
  const TextLayout& textLayoutAt(int wrapWidth) const;
  int wrapWidthAt(int width) const;
  Size textFit(int width) const;

  // First what every pass over the tree reads.
  Rect box_;  // in its parent's coordinates
  Form form_;
  Widget* parent_ = nullptr;
  std::vector<Ref<Widget>> children_;
  VertexRange vertexRange_;
  bool isArranged_ = true;       // its children stand where they belong
  std::uint32_t placed_ = 0;     // so many of them do, from the first on
  std::uint32_t focusedAt_ = 0;  // the later it had the focus, the greater; 0: never
  bool isPrototype_ = false;     // it is a style's prototype (see Style)
  bool awaitsStyle_ = false;     // a style comes at once and knows the class's defaults
  bool isSetUp_ = false;         // until then nobody hears of changes
  bool isEnding_ = false;
  bool isRepaintDue_ = false, isBranchRepaintDue_ = false;
  float paintedOpacity_ = 1;
  std::uint8_t mark_ = 0;  // of the layout pass, during its pass
  Rect told_;              // the geometry of the last change event
  Widget* focusedChild_ = nullptr;
  Ref<const Style> style_;
  std::shared_ptr<const ComputedStyle> looks_;  // shared by all widgets of one style and state
  std::unique_ptr<StyleOverrides> overrides_;
  std::shared_ptr<const BoxLayout> layout_;
  Ref<RefCounted> element_;
  std::vector<Anchor> anchors_;
  std::string id_, text_;
  mutable std::unique_ptr<TextState> textState_;
};

/// The nearest widget of this class around it, or itself.
template <class T>
T* enclosing(Widget* widget) {
  while (widget && !dynamic_cast<T*>(widget)) widget = widget->parent();
  return static_cast<T*>(widget);
}

/// The parent of every window, as large as the window's client area.
Widget& root();

}  // namespace qn
