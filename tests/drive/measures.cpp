#include "tests/drive/measures.h"

#include <SDL.h>
#include <malloc.h>
#include <unistd.h>

#include <cstring>
#include <ctime>
#include <fstream>

#include "engine/base/foreign_time.h"
#include "engine/graphics/dry_drawing.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/window.h"

namespace qn {
namespace {

std::int64_t processorMicros() {
  timespec now{};
  ::clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &now);
  return std::int64_t{now.tv_sec} * 1'000'000 + now.tv_nsec / 1000;
}

std::int64_t residentKilobytes() {
  std::ifstream file("/proc/self/statm");
  std::int64_t all = 0, resident = 0;
  file >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE) / 1024;
}

std::int64_t allocatedKilobytes() {
  const auto heap = ::mallinfo2();
  return static_cast<std::int64_t>(heap.uordblks + heap.hblkhd) / 1024;
}

void setFrames(const std::string& how) {
  DryDrawing::isOn = how != "drawn";
  DryDrawing::findsDamage = how == "compared";
  Window::the().renderer().forgetPictures();
  Window::the().wantFrame();
}

int stalePixels() {
  Renderer& renderer = Window::the().renderer();
  const Rect all{0, 0, renderer.targetSize().width, renderer.targetSize().height};
  const auto kept = renderer.read(all);
  renderer.forgetPictures();
  const auto whole = renderer.read(all);
  int count = 0;
  for (std::size_t at = 0; at < kept.size(); at += 4) count += std::memcmp(&kept[at], &whole[at], 4) != 0;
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
