/*
 * Gives a test script functions that read the client's clocks, memory and drawing, or change how
 * it draws. The drawing ones all work on the one Window. setFrames() chooses how frames are made,
 * and stalePixels() then counts where the shown frame differs from one drawn afresh.
 */
#include "tests/drive/measures.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <malloc.h>
#include <unistd.h>

#include <cstring>
#include <ctime>
#include <fstream>

#include "engine/base/foreign_time.h"
#include "engine/graphics/drawing_dry_run.h"
#include "engine/graphics/idle_images.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace qn {
namespace {

// Processor time of all threads together, so time asleep does not count. 2 s and 345,678,901 ns
// give 2,345,678.
std::int64_t processorMicros() {
  timespec now{};
  ::clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &now);
  return std::int64_t{now.tv_sec} * 1'000'000 + now.tv_nsec / 1000;
}

std::int64_t residentKilobytes() {
  std::ifstream file("/proc/self/statm");
  // Both numbers count pages: 2,500 resident pages of 4,096 bytes give 10,000. If the file cannot
  // be read, the result is 0.
  std::int64_t all = 0, resident = 0;
  file >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE) / 1024;
}

std::int64_t allocatedKilobytes() {
  const auto heap = ::mallinfo2();
  // Large blocks are mapped apart from the heap, and uordblks leaves them out.
  return static_cast<std::int64_t>(heap.uordblks + heap.hblkhd) / 1024;
}

void setFrames(const std::string& how) {
  // Only "drawn" turns the dry run off; "compared" keeps it on and adds the search for damage and
  // the late images.
  DrawingDryRun::isOn = how != "drawn";
  DrawingDryRun::findsDamage = slowImagesComeLater = how == "compared";
  Window::the().renderer().forgetPictures();
  Window::the().wantFrame();
}

int stalePixels() {
  Renderer& renderer = Window::the().renderer();
  const auto [width, height] = renderer.targetSize();
  std::vector<Color> shown(static_cast<std::size_t>(width) * height);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);  // off screen, a swap leaves it as it is
  glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, shown.data());
  renderer.forgetPictures();
  const auto whole = renderer.read({0, 0, width, height});
  // OpenGL gives the bottom row first, read() the top one: at height 480, row 0 meets shown row
  // 479. Three bytes are compared, so alpha does not count.
  int count = 0;
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x)
      count += std::memcmp(&shown[(height - 1 - y) * width + x], &whole[(y * width + x) * 4], 3) != 0;
  return count;
}

void setHidden(bool hidden) {
  SDL_Event event{};
  event.window.type = SDL_WINDOWEVENT;
  event.window.event = hidden ? SDL_WINDOWEVENT_MINIMIZED : SDL_WINDOWEVENT_RESTORED;
  SDL_PushEvent(&event);
  Window::the().processPendingEvents();
}

}  // namespace

Value measures() {
  return Record{
      {"work", toCallable(ForeignTime::ownMicros)},
      {"processorTime", toCallable(processorMicros)},
      {"frames", toCallable([] { return Window::the().frameCount(); })},
      {"drawnPixels", toCallable([] { return Window::the().renderer().totals().pixels; })},
      {"memory", toCallable(residentKilobytes)},
      {"allocated", toCallable(allocatedKilobytes)},
      {"setFrames", toCallable(setFrames)},
      {"stalePixels", toCallable(stalePixels)},
      {"setHidden", toCallable(setHidden)},
  };
}

}  // namespace qn
