/*
 * Frees large pictures in two delayed steps that share one event: mark and repaint, then drop what
 * stayed undrawn.
 */
#include "engine/graphics/idle_images.h"

#include "engine/base/event_loop.h"
#include "engine/graphics/image.h"
#include "engine/graphics/window.h"

namespace qn {

namespace {

constexpr int kAfterMs = 10'000;  // a window that is soon back finds its pictures
constexpr int kPaintingMs = 500;

}  // namespace

void releaseIdleImagesSoon() {
  static auto* step = new Ref<Event>;
  const auto repaint = [] {
    if (!suspectLargeImages()) return;
    Window::the().repaintNeeded();
    *step = scheduleEvent(nullptr, Image::dropUnused, kPaintingMs);
  };
  // Cancels whichever step is pending, so another call starts the whole wait anew.
  if (*step) (*step)->cancel();
  const CodeOwnerScope nobody(nullptr);
  *step = scheduleEvent(nullptr, repaint, kAfterMs);
}

}  // namespace qn
