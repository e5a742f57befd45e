#include "engine/graphics/display.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <cmath>

#include "engine/base/text.h"

#if defined(SDL_VIDEO_DRIVER_X11)
#include <X11/Xlib.h>
#endif
#if defined(SDL_VIDEO_DRIVER_WAYLAND)
#include <wayland-client-core.h>
#endif

namespace qn {

namespace {

SDL_SysWMinfo infoOf(SDL_Window* window) {
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  if (!SDL_GetWindowWMInfo(window, &info)) info.subsystem = SDL_SYSWM_UNKNOWN;
  return info;
}

}  // namespace

int displayConnection(SDL_Window* window) {
  const SDL_SysWMinfo info = infoOf(window);
#if defined(SDL_VIDEO_DRIVER_X11)
  if (info.subsystem == SDL_SYSWM_X11) return XConnectionNumber(info.info.x11.display);
#endif
#if defined(SDL_VIDEO_DRIVER_WAYLAND)
  if (info.subsystem == SDL_SYSWM_WAYLAND) return wl_display_get_fd(info.info.wl.display);
#endif
  return -1;
}

double displayDensityOf(SDL_Window* window) {
  double density = 1;
  int width = 0, pixels = 0;
  SDL_GetWindowSize(window, &width, nullptr);
  SDL_GL_GetDrawableSize(window, &pixels, nullptr);
  if (width > 0) density = static_cast<double>(pixels) / width;
#if defined(SDL_VIDEO_DRIVER_X11)
  // The desktop's scale stands in a resource; a monitor's own inches would enlarge every laptop.
  if (const SDL_SysWMinfo info = infoOf(window); info.subsystem == SDL_SYSWM_X11)
    if (const char* dpi = XGetDefault(info.info.x11.display, "Xft", "dpi")) density = toNumber(dpi).value_or(96) / 96;
#endif
  // In quarters, as desktops offer it.
  return density >= 1 && density < 8 ? std::round(density * 4) / 4 : 1;
}

}  // namespace qn
