#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "engine/graphics/mouse.h"
#include "engine/graphics/painter.h"

namespace qn {

class Renderer;

/// The application window with its keyboard, mouse and clipboard: on the desktop, or off screen with a real OpenGL
/// context for tests. Scripts know it as g_window.
///
/// What lies inside (size, mouse, drawing) is in the units of layouts; scale() tells how many screen pixels a unit has.
/// Where the window lies on the display (displayArea, resize, move, maximize and their kin) is in the system's own
/// measure, screen pixels on X11, so that a stored size fits whatever the scale.
class Window : public Object {
  OBJECT(Window)
 public:
  static Window& the();
  Window();
  ~Window() override;

  /// False, with the reason logged, when there is no display or no OpenGL. It appears with its first frame.
  bool open(Size size, bool offScreen);
  bool isOpen() const;
  void close();

  /// Holds "MACOS", "WIN32", "X11" or "WAYLAND".
  std::string platformType() const;
  /// Of the monitor that it is on, without the room that panels take.
  Rect displayArea() const;
  double displayDensity() const;
  double scale() const;
  void setScale(double scale);  // 0: the display's density

  Size size() const;
  void setMinimumSize(Size size);
  void resize(Size size);
  void move(Point position);
  void maximize();
  bool isMaximized() const;
  Size unmaximizedSize() const;
  Point unmaximizedPosition() const;
  void setTitle(const std::string& title);
  void setIcon(const std::string& imagePath);
  void flash();
  void setVerticalSync(bool on);
  void setFullscreen(bool on);
  /// Resizes, moves and input that wait are in effect afterwards.
  void processPendingEvents();

  std::string clipboardText() const;
  void setClipboardText(const std::string& text);

  /// The bits held now: Control 1, Alt 2, Shift 4, Meta 8, and 16 for the platform's shortcut key.
  int modifiers() const;
  bool isKeyHeld(int key) const;
  /// The time between two repeats of this key. A held key also repeats next after it; else the first repeat comes late
  /// enough for a slow finger.
  void setKeyRepeatDelay(int key, int ms);
  Point mousePosition() const;
  bool isButtonPressed(MouseButton button) const;
  bool isAnyButtonPressed() const;

  /// A cursor of the client's own definitions, or of the operating system ("hand", "cross", "vertical", "horizontal").
  void loadCursors(const std::string& path);
  void pushCursor(const std::string& name);
  void popCursor(const std::string& name = {});
  bool isCursorChanged() const;
  void setSystemCursor(const std::string& name);
  void restoreSystemCursor();
  void useSystemCursor(bool on);

  // Input, in the order in which it happened. Keys are those of keys.h; the modifiers of a modifier key's own event
  // are the others that are held. The fourth and fifth button and the wheel, where no mouse handler answers true, act
  // as keys too. Every key and button that went down comes up, at the latest when the window loses the focus.
  Signal<"onKeyDown", int, int> keyDown;              // key, modifiers
  Signal<"onKeyUp", int, int> keyUp;                  // key, modifiers
  Signal<"onKeyPress", int, int, int> keyPressed;     // key, modifiers, ms since the press: 0 at the press itself
  Signal<"onKeyText", const std::string&> textTyped;  // Windows-1252; after the key press that made it
  Signal<"onMousePress", Point, MouseButton> mousePressed;
  Signal<"onMouseRelease", Point, MouseButton> mouseReleased;
  Signal<"onMouseMove", Point> mouseMoved;
  Signal<"onMouseWheel", Point, MouseWheel> mouseWheeled;
  Signal<"onResize", Size> resized;
  Signal<"onFocusChange", bool> focusChanged;
  Signal<"onRepaint"> repaintNeeded;      // texts are to be laid out and everything painted anew
  Signal<"closeRequest"> closeRequested;  // a handler that answers true keeps the program open

  /// Simulated input for tests, which takes the same path as the player's.
  void simulateKey(int key, int modifiers, bool down);
  void simulateText(const std::string& text);
  void simulateMouse(Point position, MouseButton button, bool down);
  void simulateMove(Point position);
  void simulateWheel(Point position, MouseWheel direction);

  // Drawing. Nothing is drawn while nobody asks for a frame. What was painted stays right until repaintNeeded.

  /// Paints a frame when one is wanted. Batches go to the screen in the order in which they are given.
  void setPaint(std::function<void()> paint);
  void wantFrame();
  /// The interface's quads, in units of layouts.
  void draw(const Quads& quads);
  /// For views with textures or a framebuffer of their own.
  Renderer& renderer();
  /// Colours everything that the window shows; plainly for a name that no shader bears.
  void setScreenShader(const std::string& name);
  /// Reads all pictures again from disk.
  void reloadPictures();
  /// The last frame as a PNG file on disk.
  bool capture(const std::string& diskPath, Rect part = {});
  /// Frames a second at the most, 0 for as many as the display shows.
  void setFrameRateLimit(int framesPerSecond);
  /// Frames drawn since the start.
  std::int64_t frameCount() const;

  std::string rendererName() const;  // holds "gdi generic" when the processor alone draws
  std::string graphicsVendor() const;
  std::string graphicsVersion() const;
  /// How much the pictures take on the graphics card, for people.
  std::string atlasStats() const;

 private:
  struct Private;
  std::unique_ptr<Private> p_;
};

}  // namespace qn
