/*
 * Asks X11 or Wayland directly for what SDL keeps to itself: the connection, the pace of pictures,
 * the scale, the loss of the display and the active keyboard layout. Each function first looks up
 * which system the window runs on and has a neutral answer for the others. The keyboard questions
 * share meaningOf, which turns a key's place into an X key code and asks for its symbol in the
 * present layout.
 */
#include "engine/graphics/display.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <fmt/format.h>

#include <cmath>
#include <cstring>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/text.h"

#if defined(SDL_VIDEO_DRIVER_X11)
#include <X11/XKBlib.h>
#include <X11/Xlib.h>
#include <X11/keysym.h>
#endif
#if defined(SDL_VIDEO_DRIVER_WAYLAND)
#include <wayland-client.h>
#endif

namespace qn {

namespace {

SDL_SysWMinfo infoOf(SDL_Window* window) {
  SDL_SysWMinfo info;
  SDL_VERSION(&info.version);
  // On failure the system is marked unknown, so callers need just one comparison and do not touch
  // unfilled handles.
  if (!SDL_GetWindowWMInfo(window, &info)) info.subsystem = SDL_SYSWM_UNKNOWN;
  return info;
}

#if defined(SDL_VIDEO_DRIVER_X11)
using KeyCodes = std::map<SDL_Scancode, KeyCode>;

/// X's codes of the keys whose meaning depends on the layout. It names keys by their place: "AD11" is the 11th in the
/// row of Q.
KeyCodes readKeyCodes(Display* display) {
  std::map<std::string, SDL_Scancode, std::less<>> places = {{"TLDE", SDL_SCANCODE_GRAVE},
                                                             {"BKSL", SDL_SCANCODE_BACKSLASH},
                                                             {"LSGT", SDL_SCANCODE_NONUSBACKSLASH},
                                                             {"AB11", SDL_SCANCODE_INTERNATIONAL1},
                                                             {"RALT", SDL_SCANCODE_RALT}};
  // Each row lists its keys from the left, as SDL names them: Q is first in "AD" and becomes
  // "AD01", "[" is eleventh and becomes "AD11".
  for (const auto& [row, keys] : {std::pair<const char*, std::string_view>("AE", "1234567890-="),
                                  {"AD", "QWERTYUIOP[]"},
                                  {"AC", "ASDFGHJKL;'"},
                                  {"AB", "ZXCVBNM,./"}})
    for (std::size_t i = 0; i < keys.size(); ++i)
      places[fmt::format("{}{:02}", row, i + 1)] = SDL_GetScancodeFromName(std::string(1, keys[i]).c_str());

  KeyCodes codes;
  XkbDescPtr keyboard = XkbGetMap(display, 0, XkbUseCoreKbd);
  // If the keyboard cannot be read, the table stays empty and each key means NoSymbol.
  if (keyboard && XkbGetNames(display, XkbKeyNamesMask, keyboard) == Success)
    for (int code = keyboard->min_key_code; code <= keyboard->max_key_code; ++code) {
      const char* name = keyboard->names->keys[code].name;
      // X fills names up to 4 bytes without a closing zero, so the length has to be limited.
      const auto place = places.find(std::string_view(name, strnlen(name, XkbKeyNameLength)));
      // If two codes carry the same name, emplace keeps the lower one.
      if (place != places.end()) codes.emplace(place->second, static_cast<KeyCode>(code));
    }
  if (keyboard) XkbFreeKeyboard(keyboard, 0, True);
  return codes;
}

/// What a key means, without Shift, in the layout that is active now.
KeySym meaningOf(Display* display, SDL_Scancode key) {
  // Read once, at the first question, as places do not change with the layout. The active layout
  // itself is asked for in each call.
  static const KeyCodes codes = readKeyCodes(display);
  KeySym meaning = NoSymbol;
  if (const auto code = codes.find(key); code != codes.end()) {
    XkbStateRec state{};
    XkbGetState(display, XkbUseCoreKbd, &state);
    // A key may have fewer layouts than the keyboard: X knows which of them counts.
    unsigned used = 0;
    XkbLookupKeySym(display, code->second, XkbBuildCoreState(0, state.group), &used, &meaning);
  }
  return meaning;
}
#endif

}  // namespace

int displayConnection(SDL_Window* window) {
  [[maybe_unused]] const SDL_SysWMinfo info = infoOf(window);
#if defined(SDL_VIDEO_DRIVER_X11)
  if (info.subsystem == SDL_SYSWM_X11) return XConnectionNumber(info.info.x11.display);
#endif
#if defined(SDL_VIDEO_DRIVER_WAYLAND)
  if (info.subsystem == SDL_SYSWM_WAYLAND) return wl_display_get_fd(info.info.wl.display);
#endif
  return -1;
}

// To be called before the picture is sent, as the request belongs to the next commit of the
// surface. The flag's address is kept until the answer comes, so the flag must live that long. On
// other systems it is left untouched.
void noteNextPicture([[maybe_unused]] SDL_Window* window, [[maybe_unused]] bool& isUnderWay) {
#if defined(SDL_VIDEO_DRIVER_WAYLAND)
  const SDL_SysWMinfo info = infoOf(window);
  if (info.subsystem != SDL_SYSWM_WAYLAND) return;
  static constexpr wl_callback_listener kListener = {[](void* isUnderWay, wl_callback* shown, std::uint32_t) {
    // Each callback fires once and is then ours to destroy; the next picture needs a new one.
    wl_callback_destroy(shown);
    *static_cast<bool*>(isUnderWay) = false;
  }};
  isUnderWay = true;
  wl_callback_add_listener(wl_surface_frame(info.info.wl.surface), &kListener, &isUnderWay);
#endif
}

// A window 800 wide with 1200 pixels gives 1.5. Under X11 the resource takes precedence: 120 dpi
// are 120 / 96 = 1.25, and 110 dpi, about 1.15, round to 1.25 as well. Values below 1 or from 8 on
// count as 1, and so does a resource that is no number.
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
  // Xlib takes plain functions, which cannot capture anything, so the handler is kept here. A
  // later call replaces it for all windows.
  static std::function<void()> lost;
  const SDL_SysWMinfo info = infoOf(window);
  if (info.subsystem != SDL_SYSWM_X11) return;
  lost = std::move(handler);
  XSetIOErrorHandler([](Display*) { return 0; });  // the usual one ends the program
  // Once the handler above returns, Xlib calls this one in place of its own, which would end the
  // program.
  XSetIOErrorExitHandler(
      info.info.x11.display, [](Display*, void*) { lost(); }, nullptr);
#endif
}

// Follows the active layout, since the symbol is looked up anew in each call.
std::optional<bool> hasAltGr([[maybe_unused]] SDL_Window* window) {
#if defined(SDL_VIDEO_DRIVER_X11)
  if (const SDL_SysWMinfo info = infoOf(window); info.subsystem == SDL_SYSWM_X11)
    return meaningOf(info.info.x11.display, SDL_SCANCODE_RALT) == XK_ISO_Level3_Shift;
#endif
  return std::nullopt;
}

int modifiersElsewhere([[maybe_unused]] SDL_Window* window) {
#if defined(SDL_VIDEO_DRIVER_X11)
  // With the keyboard here, the window's own key events tell of modifiers, so nothing is reported
  // twice.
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

SDL_Keycode printedOn([[maybe_unused]] SDL_Window* window, const SDL_Keysym& key) {
#if defined(SDL_VIDEO_DRIVER_X11)
  // Dead keys wait for a letter and have symbols far above Latin-1. Without this table they would
  // end as unknown; with it, a dead acute gives the accent 0xB4 itself.
  static const std::map<KeySym, int> accents = {
      {XK_dead_grave, '`'},      {XK_dead_acute, 0xB4},  {XK_dead_circumflex, '^'}, {XK_dead_tilde, '~'},
      {XK_dead_diaeresis, 0xA8}, {XK_dead_macron, 0xAF}, {XK_dead_abovering, 0xB0}, {XK_dead_cedilla, 0xB8}};
  if (const SDL_SysWMinfo info = infoOf(window); info.subsystem == SDL_SYSWM_X11) {
    const KeySym meaning = meaningOf(info.info.x11.display, key.scancode);
    if (const auto accent = accents.find(meaning); accent != accents.end()) return accent->second;
    // From XK_BackSpace to XK_Delete lie keys such as Enter, the arrows and F1, which print
    // nothing and keep SDL's code.
    const bool prints = meaning != NoSymbol && (meaning < XK_BackSpace || meaning > XK_Delete);
    // X's symbols below 256 equal the Latin-1 codes, which SDL uses too. A Greek alpha, 0x7E1,
    // lies above them and gives unknown.
    if (prints) return meaning < 256 ? static_cast<SDL_Keycode>(meaning) : SDLK_UNKNOWN;
  }
#endif
  return key.sym;
}

// One letter key stands for the whole layout. In a Greek one it prints alpha, which printedOn
// reports as unknown, and that is outside a to z.
bool isLatinLayout(SDL_Window* window) {
  constexpr SDL_Scancode kLetter = SDL_SCANCODE_A;  // "q" in French, "u" in the other Turkish layout
  // SDL's own idea of the key goes in as the symbol, so it decides wherever X11 cannot be asked.
  const SDL_Keycode printed = printedOn(window, {kLetter, SDL_GetKeyFromScancode(kLetter), KMOD_NONE, 0});
  return printed >= 'a' && printed <= 'z';
}

}  // namespace qn
