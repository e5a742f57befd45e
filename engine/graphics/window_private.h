#pragma once

#include <SDL.h>

#include <boost/asio/posix/stream_descriptor.hpp>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/graphics/cursors.h"
#include "engine/graphics/held_keys.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace qn {

/// What the window keeps. Its geometry is in window.cpp, its input in window_input.cpp, its frames in window_frame.cpp.
struct Window::Private {
  explicit Private(Window& window) : window(window), keys(window) {}

  Window& window;
  SDL_Window* handle = nullptr;
  SDL_GLContext context = nullptr;
  std::unique_ptr<Renderer> renderer;
  std::unique_ptr<boost::asio::posix::stream_descriptor> connection;
  bool offScreen = false, shown = false, listening = false;
  bool isHidden = false;  // in the task bar, or on another desktop
  bool isLost = false;    // with the display

  HeldKeys keys;
  bool sawAltGr = false;  // in this layout, where the desktop does not tell
  Ref<Cursors> cursors;
  Point mouse;
  std::vector<MouseButton> buttons;  // held
  int clickModifiers = 0;            // held during a click into a window without the keyboard

  double wantedScale = 0, scale = 1;
  Size size;  // units

  // Its geometry before it was maximised: the resize events may arrive before the event that reports the maximising.
  struct Place {
    std::int64_t since;
    Rect rect;
  };
  std::vector<Place> places{{}};
  Size maximum;               // its size when maximised
  bool wasMaximized = false;  // before it filled the screen

  std::function<void()> paint;
  std::string screenShader;
  std::unique_ptr<Framebuffer> colored;  // the picture as that shader makes it
  bool isShowing = false;                // the display has the latest picture
  bool isUnderWay = false;               // and will say when it wants another
  bool wanted = true;
  bool synchronized = true;
  int limit = 0;
  std::int64_t nextFrame = 0, wantedSince = 0;  // microseconds
  std::int64_t frames = 0;

  bool isFullscreen() const;
  bool isMaximized() const;
  bool isSpread() const;  // maximised or full screen
  Rect place() const;
  Rect normalPlace() const;
  void keepPlace();
  void placeChanged();
  Size pixels() const;
  void measure();

  void lose();
  void bringUp();
  void listen();
  void drain();
  void take(const SDL_Event& event);
  void pressKey(SDL_Keysym key);
  void detectAltGr(const SDL_Keysym& key);
  void type(const std::string& text);
  void windowEvent(const SDL_WindowEvent& event);
  Point inUnits(int x, int y) const;

  void move(Point to);
  void button(Point at, MouseButton button, bool down);
  void release(Point at, MouseButton button);
  void wheel(Point at, MouseWheel direction);
  void releaseAll();

  std::int64_t frame();
  void draw();
  void colorScreen();
  void present();
};

}  // namespace qn
