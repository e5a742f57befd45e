#include "engine/graphics/display.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include <cmath>
#include <cstring>
#include <map>
#include <string_view>

#include "engine/base/text.h"

#if defined(SDL_VIDEO_DRIVER_X11)
#include <X11/XKBlib.h>
#include <X11/Xlib.h>
#include <X11/keysym.h>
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

#if defined(SDL_VIDEO_DRIVER_X11)
/// What a key means in the user's layout. Keys are named by their place: "AD11" is the 11th in the row of Q.
KeySym meaningOf(Display* display, std::string_view place) {
  KeySym meaning = NoSymbol;
  XkbDescPtr keyboard = XkbGetMap(display, 0, XkbUseCoreKbd);
  XkbStateRec state{};
  XkbGetState(display, XkbUseCoreKbd, &state);
  if (keyboard && XkbGetNames(display, XkbKeyNamesMask, keyboard) == Success)
    for (int code = keyboard->min_key_code; code <= keyboard->max_key_code && meaning == NoSymbol; ++code) {
      const char* name = keyboard->names->keys[code].name;
      if (place == std::string_view(name, strnlen(name, XkbKeyNameLength)))
        meaning = XkbKeycodeToKeysym(display, static_cast<KeyCode>(code), state.group, 0);
    }
  if (keyboard) XkbFreeKeyboard(keyboard, 0, True);
  return meaning;
}
#endif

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

void onDisplayLost([[maybe_unused]] SDL_Window* window, [[maybe_unused]] std::function<void()> handler) {
#if defined(SDL_VIDEO_DRIVER_X11)
  static std::function<void()> lost;
  const SDL_SysWMinfo info = infoOf(window);
  if (info.subsystem != SDL_SYSWM_X11) return;
  lost = std::move(handler);
  XSetIOErrorHandler([](Display*) { return 0; });  // the usual one ends the program
  XSetIOErrorExitHandler(
      info.info.x11.display, [](Display*, void*) { lost(); }, nullptr);
#endif
}

bool hasAltGr([[maybe_unused]] SDL_Window* window) {
#if defined(SDL_VIDEO_DRIVER_X11)
  if (const SDL_SysWMinfo info = infoOf(window); info.subsystem == SDL_SYSWM_X11)
    return meaningOf(info.info.x11.display, "RALT") == XK_ISO_Level3_Shift;
#endif
  return false;
}

int modifiersElsewhere([[maybe_unused]] SDL_Window* window) {
#if defined(SDL_VIDEO_DRIVER_X11)
  if (SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS) return 0;
  if (const SDL_SysWMinfo info = infoOf(window); info.subsystem == SDL_SYSWM_X11) {
    XkbStateRec state{};
    XkbGetState(info.info.x11.display, XkbUseCoreKbd, &state);
    int held = 0;
    for (const auto& [mask, key] : {std::pair(ShiftMask, KeyShift), {ControlMask, KeyControl}, {Mod1Mask, KeyAltOpt}})
      if (state.mods & mask) held |= modifierOf(key);
    return held;
  }
#endif
  return 0;
}

int accentOn([[maybe_unused]] SDL_Window* window, [[maybe_unused]] SDL_Scancode key) {
#if defined(SDL_VIDEO_DRIVER_X11)
  static const std::map<SDL_Scancode, const char*> places = {
      {SDL_SCANCODE_GRAVE, "TLDE"},       {SDL_SCANCODE_MINUS, "AE11"},        {SDL_SCANCODE_EQUALS, "AE12"},
      {SDL_SCANCODE_LEFTBRACKET, "AD11"}, {SDL_SCANCODE_RIGHTBRACKET, "AD12"}, {SDL_SCANCODE_SEMICOLON, "AC10"},
      {SDL_SCANCODE_APOSTROPHE, "AC11"},  {SDL_SCANCODE_BACKSLASH, "BKSL"},    {SDL_SCANCODE_SLASH, "AB10"}};
  static const std::map<KeySym, int> accents = {
      {XK_dead_grave, '`'},      {XK_dead_acute, 0xB4},  {XK_dead_circumflex, '^'}, {XK_dead_tilde, '~'},
      {XK_dead_diaeresis, 0xA8}, {XK_dead_macron, 0xAF}, {XK_dead_abovering, 0xB0}, {XK_dead_cedilla, 0xB8}};
  const auto place = places.find(key);
  if (const SDL_SysWMinfo info = infoOf(window); info.subsystem == SDL_SYSWM_X11 && place != places.end())
    if (const auto accent = accents.find(meaningOf(info.info.x11.display, place->second)); accent != accents.end())
      return accent->second;
#endif
  return 0;
}

}  // namespace qn
