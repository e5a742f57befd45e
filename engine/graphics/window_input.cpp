/*
 * Takes the input that SDL queues for the window, turns it into units, key codes and buttons, and
 * hands it to the window's signals and its held keys. System events pass through drain and take
 * into small handlers; the simulate functions join at those handlers or at the held keys behind
 * them. The handlers share the mouse's place, the list of held buttons and the keys, and change
 * that state before they raise a signal, so a listener who asks the window finds the new state. A
 * mouse button or wheel step that no listener takes may become a key press.
 */
#include <algorithm>

#include "engine/base/text.h"
#include "engine/graphics/clipboard.h"
#include "engine/graphics/display.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/sdl_keys.h"
#include "engine/graphics/window.h"
#include "engine/graphics/window_private.h"

namespace qn {

namespace {

// Any other button becomes None, which button() ignores.
MouseButton buttonOf(int number) {
  switch (number) {
    case SDL_BUTTON_LEFT:
      return MouseButton::Left;
    case SDL_BUTTON_RIGHT:
      return MouseButton::Right;
    case SDL_BUTTON_MIDDLE:
      return MouseButton::Middle;
    case SDL_BUTTON_X1:
      return MouseButton::Fourth;
    case SDL_BUTTON_X2:
      return MouseButton::Fifth;
    default:
      return MouseButton::None;
  }
}

// button() also tests the result as a condition, so KeyUnknown has to be zero for the other
// buttons to press no key.
int keyOf(MouseButton button) {
  return button == MouseButton::Fourth ? KeyMouse4 : button == MouseButton::Fifth ? KeyMouse5 : KeyUnknown;
}

// Sources of held keys that are no keys of the keyboard; SDL numbers those from 0.
constexpr int kMouseSource = 10'000, kSimulatedSource = 20'000;
int sourceOf(MouseButton button) { return kMouseSource + static_cast<int>(button); }

}  // namespace

// From the system

// Ends the loop's sleep when input comes. It is read at the turn's end; only then it makes sense to wait for more.
void Window::Private::listen() {
  // The flag keeps a single wait pending, however often this is called.
  if (!connection || listening) return;
  listening = true;
  // The wait reads nothing itself; the events stay for SDL. After a failure the flag stays set, so
  // a broken connection is not waited on again.
  connection->async_wait(boost::asio::posix::descriptor_base::wait_read,
                         [this](const boost::system::error_code& failed) { listening = bool(failed); });
}

void Window::Private::drain() {
  SDL_Event event;
  // The conditions are tested before each event: once a handler has cleared the handle or set
  // isLost, the rest stays in the queue.
  while (handle && !isLost && SDL_PollEvent(&event)) {
    // A fast mouse moves many times in a frame: the last place counts.
    SDL_Event next;
    // Only a move directly followed by another is dropped, so clicks keep their place: of move A,
    // move B, press, move C only A is skipped.
    if (event.type == SDL_MOUSEMOTION && SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) == 1 &&
        next.type == SDL_MOUSEMOTION)
      continue;
    CallStack stack;
    take(event);
  }
}

// Converts SDL's window coordinates to units, with the width's ratio for both axes. With 600
// pixels across a window 300 wide, x = 10 becomes 20 at scale 1 and 10 at scale 2. Rounding down
// keeps places left of or above the window negative: -0.5 becomes -1, not 0.
Point Window::Private::inUnits(int x, int y) const {
  int width = 1;
  SDL_GetWindowSize(handle, &width, nullptr);
  const double share = pixels().width / (std::max(width, 1) * scale);
  return {static_cast<int>(std::floor(x * share)), static_cast<int>(std::floor(y * share))};
}

void Window::Private::take(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT:
      if (window.closeRequested())
        bringUp();  // with what it asks
      else
        EventLoop::the().stop();
      break;
    case SDL_WINDOWEVENT:
      windowEvent(event.window);
      break;
    case SDL_KEYDOWN:
      pressKey(event.key.keysym);
      break;
    case SDL_KEYUP:
      // Released by its scancode, as it was pressed, so the key comes up even if the layout has
      // changed its code meanwhile.
      keys.release(event.key.keysym.scancode);
      break;
    case SDL_KEYMAPCHANGED:
      // What was learned holds for one layout; the new one has to show it again.
      sawAltGr = false;
      break;
    case SDL_TEXTINPUT:
      type(fromUtf8(event.text.text));
      break;
    case SDL_MOUSEMOTION:
      move(inUnits(event.motion.x, event.motion.y));
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // modifiers() adds these while the click's listeners run; they are cleared afterwards, lest
      // they stick.
      clickModifiers = modifiersElsewhere(handle);
      button(inUnits(event.button.x, event.button.y), buttonOf(event.button.button), event.type == SDL_MOUSEBUTTONDOWN);
      clickModifiers = 0;
      break;
    case SDL_MOUSEWHEEL:
      // One call for each step, at most 20 an event: y = -3 turns down three times, and 0 does
      // nothing.
      for (int i = 0; i < std::min(std::abs(event.wheel.y), 20); ++i)
        wheel(mouse, event.wheel.y > 0 ? MouseWheel::Up : MouseWheel::Down);
      break;
    case SDL_SYSWMEVENT:
      hearClipboard(event);
      break;
    default:
      break;
  }
}

void Window::Private::pressKey(SDL_Keysym key) {
  // The desktop's answer counts first; what the text has shown serves only where there is none.
  if (key.scancode == SDL_SCANCODE_RALT && hasAltGr(handle).value_or(sawAltGr)) return;
  key.sym = printedOn(handle, key);
  int code = qn::keyOf(key, isLatinLayout(handle));
  if (code < KeyEscape && key.mod & KMOD_RALT) {
    // This may release the right Alt, so the modifiers are asked only afterwards. If the left Alt
    // is held as well, the key keeps its code.
    if (!hasAltGr(handle).has_value()) detectAltGr(key);
    // With AltGr a key prints another character, for which there is no key.
    if (!(keys.modifiers() & AltModifier)) code = KeyUnknown;
  }
  keys.press(key.scancode, code);
}

/// Where the desktop does not tell, the text does, which follows the press of its key at once.
void Window::Private::detectAltGr(const SDL_Keysym& key) {
  SDL_Event next;
  // Only a look: the text stays queued for type(). If another event comes next, nothing is
  // learned.
  if (SDL_PeepEvents(&next, 1, SDL_PEEKEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) != 1 || next.type != SDL_TEXTINPUT) return;
  if (!isThirdCharacter(key, next.text.text)) return;
  // From now on pressKey skips the right Alt. The release has to come before the waiting text is
  // taken, since type() drops text while Alt is held.
  sawAltGr = true;
  keys.release(SDL_SCANCODE_RALT);  // it was taken for Alt
}

/// Some systems report a text for shortcuts too: "s" at Alt+S, "-" at Ctrl+-.
void Window::Private::type(const std::string& text) {
  if (!(keys.modifiers() & (CtrlModifier | AltModifier | MetaModifier))) window.textTyped(text);
}

void Window::Private::windowEvent(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_HIDDEN:
    case SDL_WINDOWEVENT_MINIMIZED:
      isHidden = shown;  // it appears with its first frame
      break;
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_RESTORED:
      isHidden = false;
      [[fallthrough]];
    case SDL_WINDOWEVENT_SIZE_CHANGED:
    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
      isShowing = false;
      placeChanged();
      measure();
      break;
    case SDL_WINDOWEVENT_MOVED:
      placeChanged();
      break;
    case SDL_WINDOWEVENT_SHOWN:
      isHidden = false;
      [[fallthrough]];
    case SDL_WINDOWEVENT_EXPOSED:
      isShowing = false;
      window.wantFrame();
      break;
    case SDL_WINDOWEVENT_LEAVE:
      // While a button is held the last place stays, so a drag may leave the window.
      if (buttons.empty()) move({-1, -1});  // nothing is below the mouse
      break;
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      window.focusChanged(true);
      break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // Before the signal, so its listeners find nothing held.
      releaseAll();
      window.focusChanged(false);
      break;
    default:
      break;
  }
}

void Window::processPendingEvents() {
  if (!isOpen()) return;
  SDL_PumpEvents();
  p_->drain();
}

// The one road for the player and for tests

void Window::Private::move(Point to) {
  if (to == mouse) return;
  mouse = to;
  window.mouseMoved(to);
}

void Window::Private::button(Point at, MouseButton button, bool down) {
  if (button == MouseButton::None) return;
  const auto held = std::ranges::find(buttons, button);
  // Drops a second press of a held button, and the late release of one that releaseAll() has
  // already let go.
  if (down == (held != buttons.end())) return;
  move(at);
  if (!down) return release(at, button);
  // Held before the signal, so listeners find it pressed. Only if none of them takes the press
  // does it become a key.
  buttons.push_back(button);
  if (!window.mousePressed(at, button) && keyOf(button)) keys.press(sourceOf(button), keyOf(button));
}

// Does not move the mouse, which lets releaseAll() pass a place outside. The key is released even
// if none was pressed for this button.
void Window::Private::release(Point at, MouseButton button) {
  std::erase(buttons, button);
  window.mouseReleased(at, button);
  keys.release(sourceOf(button));
}

void Window::Private::wheel(Point at, MouseWheel direction) {
  move(at);
  if (window.mouseWheeled(at, direction)) return;
  // A wheel step has no end of its own, so the key goes down and up at once.
  keys.press(kMouseSource, direction == MouseWheel::Up ? KeyMouseUp : KeyMouseDown);
  keys.release(kMouseSource);
}

void Window::Private::releaseAll() {
  keys.releaseAll();
  // Nowhere: whoever leaves while he holds a button has not clicked it.
  while (!buttons.empty()) release({-1, -1}, buttons.back());
}

// Each key is its own source, so several can be held at once without mixing with those of the
// keyboard.
void Window::simulateKey(int key, int modifiers, bool down) {
  CallStack stack;
  if (down)
    p_->keys.press(kSimulatedSource + key, key, modifiers);
  else
    p_->keys.release(kSimulatedSource + key, modifiers);
}

void Window::simulateText(const std::string& text) {
  CallStack stack;
  p_->type(text);
}

void Window::simulateMouse(Point position, MouseButton button, bool down) {
  CallStack stack;
  p_->button(position, button, down);
}

void Window::simulateMove(Point position) {
  CallStack stack;
  p_->move(position);
}

void Window::simulateWheel(Point position, MouseWheel direction) {
  CallStack stack;
  p_->wheel(position, direction);
}

// What is held

int Window::modifiers() const { return p_->keys.modifiers() | p_->clickModifiers; }
bool Window::isKeyHeld(int key) const { return p_->keys.isHeld(key); }
void Window::setKeyRepeatDelay(int key, int ms) { p_->keys.setRepeatDelay(key, ms); }
Point Window::mousePosition() const { return p_->mouse; }
bool Window::isButtonPressed(MouseButton button) const {
  return std::ranges::find(p_->buttons, button) != p_->buttons.end();
}
bool Window::isAnyButtonPressed() const { return !p_->buttons.empty(); }

std::string Window::clipboardText() const { return isOpen() ? clipboardNow() : std::string(); }

void Window::setClipboardText(const std::string& text) {
  if (isOpen()) SDL_SetClipboardText(toUtf8(text).c_str());
}

// Without cursors, the cursor functions do nothing.
void Window::loadCursors(const std::string& path) {
  if (p_->cursors) p_->cursors->load(path);
}
void Window::pushCursor(const std::string& name) {
  if (p_->cursors) p_->cursors->push(name);
}
void Window::popCursor(const std::string& name) {
  if (p_->cursors) p_->cursors->pop(name);
}
bool Window::isCursorChanged() const { return p_->cursors && p_->cursors->isChanged(); }
void Window::setSystemCursor(const std::string& name) {
  if (p_->cursors) p_->cursors->setSystem(name);
}
void Window::restoreSystemCursor() { setSystemCursor(""); }
void Window::useSystemCursor(bool on) {
  if (p_->cursors) p_->cursors->useSystem(on);
}

}  // namespace qn
