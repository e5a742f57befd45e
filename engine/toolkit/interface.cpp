/*
 * Joins a window to the tree of widgets under root(). Window input goes through handlers to the
 * InputRouter, and each frame the window calls draw(), which first has paint() settle the layout,
 * bring hover and active states up to date and let the Canvas paint. The resulting vertices then
 * go to the renderer, interrupted wherever a view draws itself. The same singletons serve scripts
 * through the operations in type(), and showIn() has to run before a window shows or hears
 * anything.
 */
#include "engine/toolkit/interface.h"

#include "engine/base/event_loop.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/canvas.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/layout_pass.h"
#include "engine/toolkit/library/tooltips.h"

namespace qn {

namespace {
/// Geometry handlers may request another layout pass; beyond this many it goes on in the next frame.
constexpr int kMostPasses = 10;

/// What a script makes has the class of its code in the field `madeBy`, by which a script set finds its widgets.
Ref<Widget> madeByScript(Ref<Widget> widget) {
  const Object* code = CodeOwnerScope::code();
  if (widget && code) widget->setField("madeBy", code->classOf().name().text());
  return widget;
}

}  // namespace

// Made at the first call and held by the static Ref. The widget is set up through the lambda's own
// variable, because calling root() in there would enter the unfinished initialisation again.
Widget& root() {
  static Ref<Widget> root = [] {
    Ref<Widget> root = make<Widget>();
    root->setId("root");
    root->setAutoFocus(AutoFocus::Last);
    return root;
  }();
  return *root;
}

Class& Interface::type() {
  // The operations ignore the Interface they are called on and forward to the singletons. Those
  // that make widgets pass the result through madeByScript(); a new one must do so too, or a
  // script set won't find its widget.
  static Class c =
      Class::of<Interface>("Interface", Object::type())
          .nameSpace()
          // Making widgets
          .operation("createWidget", [](Interface&, std::string_view style,
                                        Widget* parent) { return madeByScript(Widget::create(style, parent)); })
          .operation("importStyle",
                     [](Interface&, std::string_view path) { return LayoutLoader::the().importStyle(path); })
          .operation("loadLayout", [](Interface&, std::string_view path,
                                      Widget* parent) { return madeByScript(LayoutLoader::the().load(path, parent)); })
          .operation("displayLayout",
                     [](Interface&, std::string_view path) { return madeByScript(LayoutLoader::the().display(path)); })
          .operation("loadLayoutText",
                     [](Interface&, std::string_view text, Widget* parent) {
                       return madeByScript(LayoutLoader::the().loadText(text, parent));
                     })
          .operation("styleClass",
                     [](Interface&, std::string_view style) { return LayoutLoader::the().styleClass(style); })
          .operation("isClassRegistered",
                     [](Interface&, std::string_view name) { return widgetClass(name) != nullptr; })
          .operation("failure", [](Interface&) { return Widget::failure(); })
          // Input
          .operation("grabMouse", [](Interface&, Widget& widget) { InputRouter::the().grabMouse(widget); })
          .operation("releaseMouse", [](Interface&, Widget& widget) { InputRouter::the().releaseMouse(widget); })
          .operation("mouseGrabber", [](Interface&) { return InputRouter::the().mouseGrabber(); })
          .operation("grabKeyboard", [](Interface&, Widget& widget) { InputRouter::the().grabKeyboard(widget); })
          .operation("releaseKeyboard", [](Interface&, Widget& widget) { InputRouter::the().releaseKeyboard(widget); })
          .operation("lockInput", [](Interface&, Widget& widget) { InputRouter::the().lockInput(widget); })
          .operation("unlockInput", [](Interface&, Widget& widget) { InputRouter::the().unlockInput(widget); })
          .operation("draggedWidget", [](Interface&) { return InputRouter::the().draggedWidget(); })
          .property("debugOutlines", &Interface::hasDebugOutlines, &Interface::setDebugOutlines);
  return c;
}

Interface& Interface::the() {
  static Ref<Interface> interface = make<Interface>();
  return *interface;
}

bool Interface::hasDebugOutlines() const { return Canvas::the().hasOutlines(); }

void Interface::setDebugOutlines(bool on) {
  Canvas::the().setOutlines(on);
  // The outlines concern unchanged widgets too, so the whole tree is painted again.
  root().repaintBranch();
}

// Meant to run once for a window: earlier connections are not dropped here, so a second call would
// deliver each input twice.
void Interface::showIn(Window& window) {
  Tooltips::the();
  InputRouter& router = InputRouter::the();
  connect(nullptr, window.mousePressed, [&](Point at, MouseButton button) { return router.pressMouse(at, button); });
  connect(nullptr, window.mouseReleased, [&](Point at, MouseButton button) { return router.releaseMouse(at, button); });
  connect(nullptr, window.mouseMoved, [&](Point at) { router.moveMouse(at); });
  connect(nullptr, window.mouseWheeled,
          [&](Point at, MouseWheel direction) { return router.turnWheel(at, direction); });
  connect(nullptr, window.keyDown, [&](int key, int modifiers) { router.pressKey(key, modifiers); });
  connect(nullptr, window.keyUp, [&](int key, int modifiers) { router.releaseKey(key, modifiers); });
  connect(nullptr, window.keyPressed,
          [&](int key, int modifiers, int ticks) { router.repeatKey(key, modifiers, ticks); });
  connect(nullptr, window.textTyped, [&](const std::string& text) { router.typeText(text); });
  connect(nullptr, window.resized, [](Size size) { root().setSize(size); });
  connect(nullptr, window.repaintNeeded, [this] { refresh(); });
  // The window is captured by reference and must outlive this callback.
  window.setPaint([this, &window] { draw(window); });
  // A hidden window paints nothing, and what waits for it would pile up, closed widgets too.
  constexpr int kLongestWait = 60'000;  // ms
  // The quads are dropped here; what counts is that paint() does the waiting work. A widget closed
  // just after the timer starts is thus let go after 60 s at the latest, even if no frame was
  // drawn.
  cycleEvent(
      this,
      [this] {
        if (Canvas::the().isDue()) paint();
      },
      kLongestWait);
  // The resized signal tells only of later changes, so the present size is taken over by hand.
  root().setSize(window.size());
  root().repaintBranch();
  window.wantFrame();
}

Picture Interface::screenshot(Widget* alone, Rect part) {
  Window& window = Window::the();
  if (!window.isOpen()) return {};
  CallStack stack;
  Renderer& renderer = window.renderer();
  const Size screen = renderer.targetSize();
  Rect area{0, 0, screen.width, screen.height};
  if (!part.isEmpty()) {
    // Adding 0.5 before the cut rounds positive values to the nearest pixel: at scale 1.5, 5 units
    // are 7.5 and become 8.
    const auto pixels = [&](int units) { return static_cast<int>(units * window.scale() + 0.5); };
    area = area.intersection({pixels(part.x), pixels(part.y), pixels(part.width), pixels(part.height)});
  }
  if (area.isEmpty()) return {};
  const RealDrawing real(renderer);
  renderer.setTarget(nullptr, screen);
  // Whatever a lone view leaves uncovered comes out black, not as the rest of an earlier frame.
  renderer.clear({0, 0, 0});
  // Only the full picture settles layout, through draw(). A lone view is drawn as the Canvas last
  // listed it, along with the self-drawing views inside it.
  if (!alone) draw(window);
  for (const auto& [at, view] : Canvas::the().selfDrawn())
    if (alone && (view.get() == alone || view->isInside(alone))) view->draw();
  // The size is in pixels and may be smaller than the part asked for, which was cut to the screen.
  return {area.size(), renderer.read(area)};
}

const Quads& Interface::paint() {
  CallStack stack;
  const ProfileScope probe(Work::Renderer, "layout and paint of widgets");
  for (int pass = 0; LayoutPass::isDue() && pass < kMostPasses; ++pass) LayoutPass::settle();
  // Hover is looked up after the passes, when widgets stand where they will be shown. New states
  // can change geometry again, hence one more settling before the paint.
  InputRouter::the().updateHover();
  InputRouter::the().updateActive();
  LayoutPass::settle();
  return Canvas::the().paint();
}

void Interface::draw(Window& window) {
  std::span<const Vertex> quads = paint();
  std::size_t drawn = 0;
  // Sends the vertices from `drawn` up to `end`. With 600 vertices and a view at 240, vertices 0
  // to 239 go first, then the view, then 240 to 599, which keeps the stacking order.
  auto drawUpTo = [&](std::size_t end) {
    end = std::min(end, quads.size());
    if (end > drawn)
      window.renderer().draw(quads.subspan(drawn, end - drawn), Atlas::shared(), static_cast<float>(window.scale()));
    drawn = end;
  };
  CallStack stack;
  auto views = Canvas::the().selfDrawn();
  for (auto next = views.begin(); next != views.end(); ++next) {
    // Copied, since `views` may be replaced below while the view is still needed.
    const auto [at, view] = *next;
    drawUpTo(at);
    {
      const ProfileScope probe(Work::Renderer, view->classOf().name().text().c_str());
      view->draw();
    }
    if (!LayoutPass::isDue() && !Canvas::the().isDue()) continue;
    // It has moved children that follow what it draws: they belong to this frame.
    LayoutPass::settle();
    quads = Canvas::the().paint();
    views = Canvas::the().selfDrawn();
    // The new paint makes the old positions stale, so the view is looked up again and drawing goes
    // on from its new place. If it is gone, that place is unknown: the frame ends here and another
    // is asked for.
    next = std::ranges::find(views, view, &decltype(views)::value_type::second);
    if (next == views.end()) return window.wantFrame();
    drawn = next->first;
  }
  drawUpTo(quads.size());
}

void Interface::refresh() {
  // Old text layouts go first, so that the repaint can't use widths measured for the former font
  // or scale.
  refreshTexts(root());
  root().repaintBranch();
}

/// Letters have other widths at another scale.
void Interface::refreshTexts(Widget& widget) {
  widget.forgetTextLayout();
  for (const Ref<Widget>& child : widget.children_) refreshTexts(*child);
}

}  // namespace qn
