/*
 * Turns what SDL tells of a pressed key into the program's own key codes, and tells AltGr from Alt
 * by the text that comes. A key first gets a scancode: the one that the user's settings put there,
 * otherwise its physical place. That code goes through the named keys, the function keys, the
 * number pad and the digits; only what is left looks at the printed character. The order matters,
 * because an earlier match hides what the layout prints. Nothing is kept between calls.
 */
#include "engine/graphics/sdl_keys.h"

#include "engine/base/text.h"
#include "engine/graphics/keys.h"

namespace qn {

namespace {

struct Row {
  SDL_Scancode code;
  int key;
};

constexpr Row kNamed[] = {
    {SDL_SCANCODE_ESCAPE, KeyEscape},
    {SDL_SCANCODE_TAB, KeyTab},
    {SDL_SCANCODE_BACKSPACE, KeyBackspace},
    {SDL_SCANCODE_RETURN, KeyEnter},
    {SDL_SCANCODE_RETURN2, KeyReturn},
    {SDL_SCANCODE_INSERT, KeyInsert},
    {SDL_SCANCODE_DELETE, KeyDelete},
    {SDL_SCANCODE_PAUSE, KeyPause},
    {SDL_SCANCODE_PRINTSCREEN, KeyPrintScreen},
    {SDL_SCANCODE_HOME, KeyHome},
    {SDL_SCANCODE_END, KeyEnd},
    {SDL_SCANCODE_PAGEUP, KeyPageUp},
    {SDL_SCANCODE_PAGEDOWN, KeyPageDown},
    {SDL_SCANCODE_UP, KeyUp},
    {SDL_SCANCODE_DOWN, KeyDown},
    {SDL_SCANCODE_LEFT, KeyLeft},
    {SDL_SCANCODE_RIGHT, KeyRight},
    {SDL_SCANCODE_CAPSLOCK, KeyCapsLock},
    {SDL_SCANCODE_NUMLOCKCLEAR, KeyNumLock},
    {SDL_SCANCODE_SCROLLLOCK, KeyScrollLock},
    {SDL_SCANCODE_APPLICATION, KeyMenu},
    {SDL_SCANCODE_LCTRL, KeyControl},
    {SDL_SCANCODE_RCTRL, KeyControl},
    {SDL_SCANCODE_LALT, KeyAltOpt},
    {SDL_SCANCODE_RALT, KeyAltOpt},
    {SDL_SCANCODE_LGUI, KeyMeta},
    {SDL_SCANCODE_RGUI, KeyMeta},
    {SDL_SCANCODE_LSHIFT, KeyShift},
    {SDL_SCANCODE_RSHIFT, KeyShift},
    {SDL_SCANCODE_KP_PLUS, KeyNumpadPlus},
    {SDL_SCANCODE_KP_ENTER, KeyNumpadEnter},
    {SDL_SCANCODE_KP_DIVIDE, KeyNumpadSlash},
    {SDL_SCANCODE_KP_MULTIPLY, KeyNumpadStar},
    {SDL_SCANCODE_KP_MINUS, KeyNumpadMinus},
    {SDL_SCANCODE_KP_COMMA, KeyNumpadComma},
};

// As on an American keyboard.
constexpr Row kPrinted[] = {
    {SDL_SCANCODE_SPACE, KeySpace},
    {SDL_SCANCODE_APOSTROPHE, KeyQuote},
    {SDL_SCANCODE_COMMA, KeyComma},
    {SDL_SCANCODE_MINUS, KeyMinus},
    {SDL_SCANCODE_PERIOD, KeyPeriod},
    {SDL_SCANCODE_SLASH, KeySlash},
    {SDL_SCANCODE_SEMICOLON, KeySemicolon},
    {SDL_SCANCODE_EQUALS, KeyEqual},
    {SDL_SCANCODE_LEFTBRACKET, KeyLeftBracket},
    {SDL_SCANCODE_BACKSLASH, KeyBackslash},
    {SDL_SCANCODE_RIGHTBRACKET, KeyRightBracket},
    {SDL_SCANCODE_GRAVE, KeyGrave},
};

// Digits and the point of the number pad without number lock, in the order of KeyNumpadInsert.
constexpr SDL_Scancode kPad[] = {SDL_SCANCODE_KP_0, SDL_SCANCODE_KP_1, SDL_SCANCODE_KP_2,     SDL_SCANCODE_KP_3,
                                 SDL_SCANCODE_KP_4, SDL_SCANCODE_KP_5, SDL_SCANCODE_KP_6,     SDL_SCANCODE_KP_7,
                                 SDL_SCANCODE_KP_8, SDL_SCANCODE_KP_9, SDL_SCANCODE_KP_PERIOD};

/// The key that the user's settings have put here: Control or Escape on Caps Lock.
SDL_Scancode exchangedFor(SDL_Keycode sym) {
  // SDL gives keys without a character their scancode plus this bit, so removing it tells the key:
  // SDLK_LCTRL on Caps Lock becomes SDL_SCANCODE_LCTRL. The bit alone leaves 0, which is
  // SDL_SCANCODE_UNKNOWN.
  if (sym & SDLK_SCANCODE_MASK) return static_cast<SDL_Scancode>(sym & ~SDLK_SCANCODE_MASK);
  const bool isControl = sym < ' ' || sym == SDLK_DELETE;  // Escape, Backspace, Tab, Enter, Delete
  // These keys carry a character instead of a scancode, so their name leads to it: 27 is "Escape",
  // then SDL_SCANCODE_ESCAPE.
  return isControl ? SDL_GetScancodeFromName(SDL_GetKeyName(sym)) : SDL_SCANCODE_UNKNOWN;
}

int printingKeyAt(SDL_Scancode place) {
  // Relies on both sets of letters being consecutive and in the same order.
  if (place >= SDL_SCANCODE_A && place <= SDL_SCANCODE_Z) return KeyA + (place - SDL_SCANCODE_A);
  for (const Row& row : kPrinted)
    if (row.code == place) return row.key;
  return KeyUnknown;
}

}  // namespace

int keyOf(const SDL_Keysym& key, bool isLatinLayout) {
  const SDL_Scancode exchanged = exchangedFor(key.sym);
  // Unknown is 0, so without an exchange the physical place counts.
  const SDL_Scancode code = exchanged ? exchanged : key.scancode;
  for (const Row& row : kNamed)
    if (row.code == code) return row.key;
  if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12) return KeyF1 + (code - SDL_SCANCODE_F1);
  // 11 is the length of kPad, where 0 to 9 are the digits and 10 is the point. The 7 gives
  // KeyNumpadInsert + 7, or KeyNumpad0 + 7 with number lock.
  for (int i = 0; i < 11; ++i)
    if (kPad[i] == code) {
      if (!(key.mod & KMOD_NUM)) return KeyNumpadInsert + i;
      return i < 10 ? KeyNumpad0 + i : int{KeyNumpadComma};
    }

  // SDL puts 0 behind 9, hence its own line below: SDL_SCANCODE_3 gives Key0 + 1 + 2.
  if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9) return Key0 + 1 + (code - SDL_SCANCODE_1);
  if (code == SDL_SCANCODE_0) return Key0;
  const int byPlace = printingKeyAt(code);
  // Places that kPrinted lacks, such as the key beside the left Shift, go on to their character
  // even here.
  if (byPlace && !isLatinLayout) return byPlace;
  if (key.sym > ' ' && key.sym < 256) {
    // The unsigned cast keeps characters above 127 positive, so 0xF6 becomes 0xD6 and not a
    // negative number.
    const int printed = static_cast<unsigned char>(toUpper(std::string(1, static_cast<char>(key.sym)))[0]);
    if (!keyName(printed).empty()) return printed;
  }
  return byPlace;
}

bool isThirdCharacter(const SDL_Keysym& key, const char* text) {
  // What Shift makes of a key is known for Latin letters alone: SDL ignores their case here.
  const bool isLatinLetter = key.sym >= 'a' && key.sym <= 'z';
  // Where a held modifier may itself explain a different character, the answer is no. Caps Lock
  // counts only from 128 on: it turns a Cyrillic letter into its capital but leaves the 7 alone.
  const int changes = isLatinLetter ? 0 : key.sym < 128 ? KMOD_SHIFT : KMOD_SHIFT | KMOD_CAPS;
  return !(key.mod & changes) && SDL_GetKeyFromName(text) != key.sym;
}

}  // namespace qn
