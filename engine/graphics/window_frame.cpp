#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "engine/base/foreign_time.h"
#include "engine/graphics/display.h"
#include "engine/graphics/drawing_dry_run.h"
#include "engine/graphics/frame_pace.h"
#include "engine/graphics/idle_images.h"
#include "engine/graphics/image.h"
#include "engine/graphics/painter.h"
#include "engine/graphics/png.h"
#include "engine/graphics/shaders.h"
#include "engine/graphics/window.h"
#include "engine/graphics/window_private.h"
#include "engine/system/files.h"

namespace qn {

namespace {

constexpr std::int64_t kPollMs = 8;               // where nobody tells that input has come
constexpr std::int64_t kUnseenFrame = 1'000'000;  // microseconds between pictures that the desktop does not ask for

std::string glText(unsigned what) {
  const auto* text = glGetString(what);
  return text ? reinterpret_cast<const char*>(text) : "";
}

}  // namespace

void Window::setPaint(std::function<void()> paint) {
  p_->paint = std::move(paint);
  wantFrame();
}

void Window::wantFrame() {
  if (!std::exchange(p_->wanted, true)) p_->wantedSince = freshMicros();
}

void Window::draw(const Quads& quads) {
  if (p_->renderer) p_->renderer->draw(quads, Atlas::shared(), static_cast<float>(p_->scale));
}

Renderer& Window::renderer() { return *p_->renderer; }

void Window::reloadPictures() {
  Image::reloadAll();
  repaintNeeded();
  wantFrame();
}

void Window::setScreenShader(const std::string& name) {
  p_->screenShader = name;
  wantFrame();
}

void Window::Private::draw() {
  CallStack stack;
  const ProfileScope probe(Work::Renderer, "whole frame");
  renderer->setTarget(nullptr, pixels());
  renderer->clear({0, 0, 0});
  if (paint) paint();
  colorScreen();
}

void Window::Private::colorScreen() {
  const std::uint8_t shader = Shaders::the().numberOf(screenShader);
  if (!shader) {
    colored.reset();
    return;
  }
  const Size size = renderer->targetSize();
  Quads whole;
  Painter painter(whole);
  painter.setShader(screenShader);
  painter.region(renderer->targetRegion(), {0, 0, size.width, size.height});
  Framebuffer::provide(colored, size);
  renderer->setTarget(colored.get());
  renderer->clear({0, 0, 0});
  renderer->draw(whole, Atlas::shared(), 1);
  if (Shaders::the().isMoving(shader)) wanted = true;
}

void Window::Private::present() {
  const ProfileScope probe(Work::Renderer, "swap");
  renderer->finish();
  if (DrawingDryRun::isOn || !renderer->copyToWindow(isShowing)) return;
  ForeignTime measured;
  if (!shown && !offScreen) {
    glFinish();  // until then it would stand there empty
    SDL_ShowWindow(handle);
    slowImagesComeLater = true;
  }
  if (synchronized) noteNextPicture(handle, isUnderWay);
  SDL_GL_SwapWindow(handle);
  isShowing = true;
}

// Runs at the end of every turn of the event loop; gives the ms until it wants to be called again.
std::int64_t Window::Private::frame() {
  drain();
  listen();
  const std::int64_t idle = connection || offScreen ? -1 : kPollMs;
  if (DrawingDryRun::skipsFrames) return idle;
  if (!wanted || !handle) return idle;
  if (isHidden || isLost) {
    wantedSince = freshMicros();
    return idle;
  }

  // Vertical sync keeps the pace by itself, where it works; a little above it stands the limit for the rest.
  SDL_DisplayMode mode{};
  SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(handle), 0), &mode);
  const int display = mode.refresh_rate > 0 ? mode.refresh_rate : 60;
  int most = synchronized ? display * 5 / 4 : display;
  if (limit > 0) most = std::min(most, limit);
  FramePace::fullRate = std::min(most, display);
  const std::int64_t now = freshMicros(), period = 1'000'000 / most;
  if (now < nextFrame - 500) return std::max<std::int64_t>((nextFrame - now) / 1000, 1);
  if (isUnderWay && now < nextFrame + kUnseenFrame) return (nextFrame + kUnseenFrame - now) / 1000 + 1;
  FramePace::missed += (now - std::max({nextFrame, wantedSince, now - 1'000'000})) / period;
  nextFrame = std::max(nextFrame + period, now);

  wanted = false;
  draw();
  if (!DrawingDryRun::isOn || DrawingDryRun::findsDamage) present();
  shown = true;
  ++frames;
  drain();  // what came while the picture was waiting for its turn woke nobody
  return wanted ? 1 : idle;
}

void Window::setVerticalSync(bool on) {
  p_->synchronized = on;
  // On Wayland, SDL would hold up the whole client while nobody sees the window. There frame() waits for the display.
  const bool swapWaits = on && platformType() != "WAYLAND";
  if (p_->context && SDL_GL_SetSwapInterval(swapWaits ? 1 : 0) != 0) p_->synchronized = false;
}

void Window::setFrameRateLimit(int framesPerSecond) { p_->limit = std::max(framesPerSecond, 0); }
std::int64_t Window::frameCount() const { return p_->frames; }

bool Window::capture(const std::string& diskPath, Rect part) {
  if (!isOpen()) return false;
  const RealDrawing real(*p_->renderer);
  p_->draw();
  const Size screen = p_->pixels();
  Rect area{0, 0, screen.width, screen.height};
  if (!part.isEmpty()) {
    const auto pixel = [&](int units) { return static_cast<int>(std::lround(units * p_->scale)); };
    const Point from{pixel(part.x), pixel(part.y)};
    area = area.intersection({from.x, from.y, pixel(part.right()) - from.x, pixel(part.bottom()) - from.y});
  }
  if (area.isEmpty()) return false;
  Picture picture{area.size(), p_->renderer->read(area)};
  for (std::size_t i = 3; i < picture.rgba.size(); i += 4) picture.rgba[i] = 255;
  return writeWhole(diskPath, writePng(picture));
}

std::string Window::rendererName() const {
  const std::string name = p_->context ? glText(GL_RENDERER) : "";
  const bool byProcessor = name.find("llvmpipe") != std::string::npos || name.find("softpipe") != std::string::npos ||
                           name.find("SwiftShader") != std::string::npos;
  // Off screen nobody waits for a picture, so nobody needs to be warned.
  return byProcessor && !p_->offScreen ? name + " (GDI Generic)" : name;
}
std::string Window::graphicsVendor() const { return p_->context ? glText(GL_VENDOR) : ""; }
std::string Window::graphicsVersion() const { return p_->context ? glText(GL_VERSION) : ""; }
std::string Window::atlasStats() const {
  const Atlas& atlas = Atlas::shared();
  return fmt::format("{} pages, {:.1f} MB", atlas.pageCount(), static_cast<double>(atlas.bytes()) / (1 << 20));
}

}  // namespace qn
