/*
 * Opens and closes the application window through SDL and OpenGL, and keeps track of its place,
 * its scale and its size in layout units. open() builds up the state in Private step by step, and
 * close() takes it down in an order that frees graphics objects before their context; a failed
 * open() goes through close() too. Changes of size or scale end in measure(), which updates the
 * units, asks for a frame and tells the listeners. The place to return to after maximising or full
 * screen is kept apart, by keepPlace() and placeChanged(), and read through normalPlace().
 */
#include "engine/graphics/window.h"

#include <epoxy/gl.h>

#include <csignal>

#include "engine/base/text.h"
#include "engine/graphics/display.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/png.h"
#include "engine/graphics/scale.h"
#include "engine/graphics/window_private.h"
#include "engine/system/files.h"

namespace qn {

namespace {

/// A window's picture is one texture, and drivers fail on larger ones. Sizes come from scripts too.
Size withinLimits(Size size) {
  // A size of -5 by 20000 becomes 1 by 16384.
  constexpr int kLongestSide = 16384;
  return {std::clamp(size.width, 1, kLongestSide), std::clamp(size.height, 1, kLongestSide)};
}

}  // namespace

Class& Window::type() {
  // Built at the first call and shared from then on. The strings are the names that scripts use,
  // so changing one breaks them. Text, mouse and repaint signals are not offered here.
  static Class c =
      Class::of<Window>("Window", Object::type())
          .nameSpace()
          .operation("platformType", &Window::platformType)
          .operation("displaySize", [](Window& window) { return window.displayArea().size(); })
          .operation("displayDensity", &Window::displayDensity)
          .property("scale", &Window::scale, &Window::setScale)
          .operation("size", &Window::size)
          .operation("setMinimumSize", &Window::setMinimumSize)
          .operation("resize", &Window::resize)
          .operation("move", &Window::move)
          .operation("maximize", &Window::maximize)
          .operation("isMaximized", &Window::isMaximized)
          .operation("unmaximizedSize", &Window::unmaximizedSize)
          .operation("unmaximizedPosition", &Window::unmaximizedPosition)
          .operation("setTitle", &Window::setTitle)
          .operation("setIcon", &Window::setIcon)
          .operation("flash", &Window::flash)
          .operation("setVerticalSync", &Window::setVerticalSync)
          .operation("setFullscreen", &Window::setFullscreen)
          .operation("processPendingEvents", &Window::processPendingEvents)
          .operation("clipboardText", &Window::clipboardText)
          .operation("setClipboardText", &Window::setClipboardText)
          .operation("modifiers", &Window::modifiers)
          .operation("isKeyHeld", &Window::isKeyHeld)
          .operation("setKeyRepeatDelay", &Window::setKeyRepeatDelay)
          .operation("mousePosition", &Window::mousePosition)
          .operation("isButtonPressed",
                     [](Window& window, std::optional<MouseButton> button) {
                       // Without a button, the question is whether any is pressed.
                       return button ? window.isButtonPressed(*button) : window.isAnyButtonPressed();
                     })
          .operation("pushCursor", &Window::pushCursor)
          .operation("popCursor",
                     [](Window& window, std::optional<std::string> name) { window.popCursor(name.value_or("")); })
          .operation("isCursorChanged", &Window::isCursorChanged)
          .operation("setSystemCursor", &Window::setSystemCursor)
          .operation("restoreSystemCursor", &Window::restoreSystemCursor)
          .operation("useSystemCursor", &Window::useSystemCursor)
          .operation("rendererName", &Window::rendererName)
          .operation("graphicsVendor", &Window::graphicsVendor)
          .operation("graphicsVersion", &Window::graphicsVersion)
          .operation("atlasStats", &Window::atlasStats)
          .operation("setScreenShader", &Window::setScreenShader)
          .signal(&Window::keyDown)
          .signal(&Window::keyUp)
          .signal(&Window::keyPressed)
          .signal(&Window::resized)
          .signal(&Window::focusChanged)
          .signal(&Window::closeRequested);
  return c;
}

Window& Window::the() {
  // The Ref is not deleted, so this window is not destroyed among the static objects when the
  // program exits, when SDL or the event loop may already be gone.
  static auto* window = new Ref<Window>(new Window);
  return **window;
}

Window::Window() : p_(std::make_unique<Private>(*this)) {}
Window::~Window() { close(); }

bool Window::isOpen() const { return p_->handle != nullptr; }

bool Window::open(Size size, bool offScreen) {
  // A second call changes nothing: its size and its offScreen are ignored.
  if (isOpen()) return true;
  // Reads SDL's error before close(), whose own SDL calls could replace it. close() copes with a
  // window that is only half built, as it checks for the context and the handle.
  const auto fail = [&](const char* what) {
    info("The window cannot be opened: {}: {}", what, SDL_GetError());
    if (!offScreen)  // whoever starts it from a menu sees no log
      SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Cannot start", "The client needs OpenGL 3.3, and none was found.",
                               nullptr);
    close();
    return false;
  };
  p_->offScreen = offScreen;
  // SDL reads the driver hint while it starts the video subsystem, so it has to be set before
  // that.
  SDL_SetHint(SDL_HINT_VIDEODRIVER, offScreen ? "offscreen" : "");
  // Otherwise SDL would catch SIGINT and SIGTERM and turn them into quit events; lose() relies on
  // raising SIGTERM.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  // A click that brings the window to the front also does what it points at.
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO)) return fail("no display");
  // Without a display the library would go on unseen.
  if (!offScreen && platformType() == "OFFSCREEN") return fail("no display");
  // Drivers do not like to be unloaded: it stays until the program ends.
  static const bool kept [[maybe_unused]] = SDL_GL_LoadLibrary(nullptr) == 0;

  // Attributes act on windows and contexts created afterwards, so they come before
  // SDL_CreateWindow.
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 0);
  // Off screen, a window never has more room than it began with.
  const Size room = offScreen ? Size{2560, 1440} : size;
  // Wayland shows no window before its first picture. SDL would maximise a hidden one to a wrong size, for which
  // Wayland may end the program.
  const Uint32 hidden = platformType() == "WAYLAND" ? 0 : SDL_WINDOW_HIDDEN;
  p_->handle = SDL_CreateWindow("", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, room.width, room.height,
                                SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | hidden);
  if (!p_->handle) return fail("no window");
  // An off-screen window of 800 by 600 is thus created with 2560 by 1440 and shrunk here, which
  // leaves it room to grow.
  if (offScreen) SDL_SetWindowSize(p_->handle, size.width, size.height);
  p_->context = SDL_GL_CreateContext(p_->handle);
  if (!p_->context) return fail("no OpenGL 3.3");
  // The swap interval belongs to the current context, so the stored wish can be applied only now.
  // If the driver refuses, `synchronized` becomes false.
  setVerticalSync(p_->synchronized);
  p_->renderer = std::make_unique<Renderer>();
  // Must exist before measure(), which rescales the cursors when the scale differs from the last
  // one.
  p_->cursors = make<Cursors>();
  nameKeysFor(platformType());
  // Gives normalPlace() something to return should the window be maximised before it is ever
  // moved.
  p_->keepPlace();
  p_->measure();
  SDL_StartTextInput();

  onDisplayLost(p_->handle, [this] { p_->lose(); });
  // With a descriptor to watch, input wakes the event loop; without one, frame() asks to be called
  // again every few milliseconds, unless the window is off screen.
  if (const int connection = displayConnection(p_->handle); connection >= 0)
    p_->connection = std::make_unique<boost::asio::posix::stream_descriptor>(EventLoop::the().sockets(), connection);
  EventLoop::the().setFrame([this] { return p_->frame(); });
  info("{} on {}", rendererName(), platformType());
  return true;
}

/// Called in the middle of whatever needed the display.
void Window::Private::lose() {
  // The display may report its loss more than once; only the first report counts.
  if (std::exchange(isLost, true)) return;
  // The descriptor belongs to the display connection. Without release(), destroying the stream
  // would close it.
  if (connection) connection->release();
  connection.reset();
  std::raise(SIGTERM);  // the session that shows the client is over
}

void Window::close() {
  // First of all, so that no frame is drawn with a window that is half taken down.
  EventLoop::the().setFrame(nullptr);
  if (p_->isLost) return;  // the display has taken all with it, and would be waited for
  if (p_->connection) p_->connection->release();
  p_->connection.reset();
  p_->listening = false;
  p_->keys.releaseAll();
  p_->cursors = nullptr;
  // The framebuffer and the renderer hold OpenGL objects, which can be freed only while the
  // context exists.
  p_->colored.reset();
  p_->renderer.reset();
  // Fonts and images outlive the window, so they are told before the context goes. After an open()
  // that got no context there is nothing to tell.
  if (p_->context) {
    Font::rescaleAll();
    Image::loseTextures();
    SDL_GL_DeleteContext(std::exchange(p_->context, nullptr));
  }
  if (p_->handle) SDL_DestroyWindow(std::exchange(p_->handle, nullptr));
  // A window opened again starts as unseen, so present() shows it with its first picture.
  p_->shown = p_->isHidden = p_->isShowing = p_->isUnderWay = false;
}

// Geometry

std::string Window::platformType() const {
  // Null before the video subsystem has started, which gives an empty name. Other drivers are only
  // put in capitals, which makes the "WAYLAND" and "OFFSCREEN" that open() compares with.
  const char* driver = SDL_GetCurrentVideoDriver();
  const std::string_view name = driver ? driver : "";
  if (name == "windows") return "WIN32";
  if (name == "cocoa") return "MACOS";
  if (name == "x11") return "X11";
  return toUpper(name);
}

Rect Window::displayArea() const {
  // This size stands while no window is open. A negative display index means an error and is
  // replaced by the first display.
  SDL_Rect area{0, 0, 1280, 1024};
  if (isOpen()) SDL_GetDisplayUsableBounds(std::max(SDL_GetWindowDisplayIndex(p_->handle), 0), &area);
  return {area.x, area.y, area.w, area.h};
}

double Window::displayDensity() const { return isOpen() ? displayDensityOf(p_->handle) : 1; }

double Window::scale() const { return p_->scale; }

void Window::setScale(double scale) {
  // Zero or less follows the display's density; 20 becomes 8. While the window is closed measure()
  // does nothing, and the wish takes effect in open().
  p_->wantedScale = scale > 0 ? std::clamp(scale, 0.5, 8.0) : 0;
  p_->measure();
}

Size Window::size() const { return p_->size; }

void Window::setMinimumSize(Size size) {
  size = withinLimits(size);
  if (isOpen()) SDL_SetWindowMinimumSize(p_->handle, size.width, size.height);
}

void Window::resize(Size size) {
  // An empty size is dropped before the limits are applied, which would turn it into a side of one
  // pixel.
  if (!isOpen() || size.isEmpty()) return;
  size = withinLimits(size);
  SDL_SetWindowSize(p_->handle, size.width, size.height);
  // Records the new place at once as the normal one, without the waiting time of placeChanged().
  p_->keepPlace();
  p_->measure();
}

void Window::move(Point position) {
  if (!isOpen()) return;
  SDL_SetWindowPosition(p_->handle, position.x, position.y);
  p_->keepPlace();
}

void Window::maximize() {
  if (!isOpen() || isMaximized()) return;
  // The place must be noted while the window still has it; afterwards unmaximizedSize() and
  // unmaximizedPosition() answer from this record.
  p_->keepPlace();
  if (!p_->offScreen) return SDL_MaximizeWindow(p_->handle);
  const Size all = displayArea().size();
  SDL_SetWindowSize(p_->handle, all.width, all.height);
  // Off screen no window manager sets the maximised flag, so isMaximized() recognises the state by
  // this size. It is set before measure(), whose listeners may ask.
  p_->maximum = all;
  p_->measure();
}

bool Window::isMaximized() const { return isOpen() && p_->isMaximized(); }

// Works for a closed window too, from the last place kept.
Size Window::unmaximizedSize() const { return p_->normalPlace().size(); }
Point Window::unmaximizedPosition() const { return p_->normalPlace().position(); }

void Window::setTitle(const std::string& title) {
  if (isOpen()) SDL_SetWindowTitle(p_->handle, toUtf8(title).c_str());
}

void Window::setIcon(const std::string& imagePath) {
  const auto file = Files::the().read(Files::the().resolve(imagePath, ".png"));
  auto icon = file ? readPng(*file) : std::nullopt;
  // The picture is read before the window is checked, so a bad path is reported even without a
  // window.
  if (!icon) return warning("no window icon: {}", imagePath);
  if (!isOpen()) return;
  // The surface borrows the pixels of `icon`, which must outlive it. A row takes four bytes a
  // pixel: 128 for an icon 32 wide. SDL copies the icon, so the surface can be freed right after.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon->rgba.data(), icon->size.width, icon->size.height, 32,
                                                            icon->size.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(p_->handle, surface);
  SDL_FreeSurface(surface);
}

void Window::flash() {
  if (isOpen()) SDL_FlashWindow(p_->handle, SDL_FLASH_UNTIL_FOCUSED);
}

void Window::Private::bringUp() {
  // Raising alone does not bring back a minimised window.
  if (SDL_GetWindowFlags(handle) & SDL_WINDOW_MINIMIZED) SDL_RestoreWindow(handle);
  SDL_RaiseWindow(handle);
}

void Window::setFullscreen(bool on) {
  if (!isOpen() || p_->offScreen || on == p_->isFullscreen()) return;
  // Has to come before the window is restored or changed, since in full screen isMaximized() only
  // repeats this value.
  if (on) p_->wasMaximized = p_->isMaximized();
  // On Wayland, SDL brings a maximised window back from full screen too high by its title bar.
  if (on && platformType() == "WAYLAND") SDL_RestoreWindow(p_->handle);
  // The desktop kind of full screen keeps the display's current mode instead of switching it.
  SDL_SetWindowFullscreen(p_->handle, on ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (!on && p_->wasMaximized) SDL_MaximizeWindow(p_->handle);  // some window managers forget it
}

Rect Window::Private::place() const {
  Rect rect;
  SDL_GetWindowPosition(handle, &rect.x, &rect.y);
  SDL_GetWindowSize(handle, &rect.width, &rect.height);
  // Before it is shown, a window is placed by the corner of its title bar: so its place is kept.
  int top = 0, left = 0;
  SDL_GetWindowBordersSize(handle, &top, &left, nullptr, nullptr);
  // The position is that of the content, so the borders are taken off: content at (104, 130) with
  // a border of 4 and a title bar of 30 gives (100, 100). The size stays that of the content.
  return rect.moved({-left, -top});
}

bool Window::Private::isFullscreen() const { return SDL_GetWindowFlags(handle) & SDL_WINDOW_FULLSCREEN; }

// In full screen this tells what the window was before. Otherwise a window that merely has the
// size of the last maximum counts as maximised too.
bool Window::Private::isMaximized() const {
  if (isFullscreen()) return wasMaximized;
  // SDL forgets it when the window comes back from the task bar.
  return (SDL_GetWindowFlags(handle) & SDL_WINDOW_MAXIMIZED) || (!maximum.isEmpty() && place().size() == maximum);
}

// Whether the window fills the screen in one way or another, so that its present place is not one
// to return to. Off screen, `screen` stays empty and matches no window.
bool Window::Private::isSpread() const {
  if (isMaximized() || isFullscreen()) return true;
  // SDL does not tell when the window manager shows it in full screen.
  SDL_Rect screen{};
  if (!offScreen) SDL_GetDisplayBounds(std::max(SDL_GetWindowDisplayIndex(handle), 0), &screen);
  return place().size() == Size{screen.w, screen.h};
}

Rect Window::Private::normalPlace() const { return handle && !isSpread() ? place() : places.front().rect; }

void Window::Private::keepPlace() {
  // Replaces the whole history by one entry, which normalPlace() then returns.
  if (!isSpread()) places = {{0, place()}};
}

// Keeps a short history, because a window may already have its new size before it is known to be
// maximised. Only a place followed by no other for a while may become the first entry, the one to
// return to.
void Window::Private::placeChanged() {
  constexpr std::int64_t kSettled = 500;  // ms
  const std::int64_t now = freshMillis();
  // Comes before isSpread(), which compares with this size.
  if (SDL_GetWindowFlags(handle) & SDL_WINDOW_MAXIMIZED) maximum = place().size();
  // The first one is the latest that lasted.
  while (places.size() > 1 && places[1].since < now - kSettled) places.erase(places.begin());
  // Drops the places passed through on the way to the spread state, and keeps the settled one.
  if (isSpread())
    places.resize(1);
  else
    places.push_back({now, place()});
}

Size Window::Private::pixels() const {
  Size pixels;
  // In real pixels, which on a dense display may be more than the window's size in the system's
  // measure.
  if (handle) SDL_GL_GetDrawableSize(handle, &pixels.width, &pixels.height);
  return pixels;
}

void Window::Private::measure() {
  if (!handle) return;
  // A scale that was set wins over the density of the display.
  const double now = wantedScale > 0 ? wantedScale : displayDensityOf(handle);
  const bool rescaled = now != scale;
  if (rescaled) {
    scale = now;
    // The new scale is set before fonts, images and cursors are renewed, so that they are made for
    // it.
    setScreenScale(scale);
    Font::rescaleAll();
    Image::reloadAll();
    cursors->rescale();
  }
  // What is begun counts, so that the last column is painted too.
  const Size before = size, screen = pixels();
  // Rounded up: 1001 pixels at scale 2 are 501 units.
  size = {static_cast<int>(std::ceil(screen.width / scale)), static_cast<int>(std::ceil(screen.height / scale))};
  window.wantFrame();
  if (rescaled) window.repaintNeeded();
  // Sent last, when size() and scale() already give the new values that a listener may read.
  if (size != before) window.resized(size);
}

}  // namespace qn
