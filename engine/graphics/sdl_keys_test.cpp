/*
 * Checks the choice of a key and the recognition of AltGr with key events built by hand, so the
 * keyboard and layout of the machine do not decide the results. Each table row names its layout or
 * situation only for the message of a failure. The first test covers Latin layouts and then
 * others, the second the text that comes with a held Alt.
 */
#include "engine/graphics/sdl_keys.h"

#include <gtest/gtest.h>

#include "engine/graphics/keys.h"

namespace qn {
namespace {

TEST(SdlKeys, EachKeyOfALayoutIsOneOfItsOwn) {
  struct Case {
    const char* layout;
    SDL_Scancode place;
    // Goes into the event as `sym`: a character, or a code with SDL's scancode bit.
    int printed;
    // What keyName() gives, one byte for each character beyond ASCII: 0xF6 is expected as its
    // capital 0xD6.
    const char* name;
  };
  for (const auto& [layout, place, printed, name] : {
           // The French digits keep their place's name although '-' and 0xE9 are printed there.
           // The accent's code is the bare scancode bit, which names no key, so its place gives
           // "=".
           Case{"German", SDL_SCANCODE_MINUS, 0xDF, "\xDF"},
           {"German", SDL_SCANCODE_SLASH, '-', "-"},
           {"German", SDL_SCANCODE_NONUSBACKSLASH, '<', "<"},
           {"German", SDL_SCANCODE_Y, 'z', "Z"},
           {"German", SDL_SCANCODE_EQUALS, 0xB4, "\xB4"},
           {"Swedish", SDL_SCANCODE_MINUS, '+', "Plus"},
           {"Swedish", SDL_SCANCODE_SEMICOLON, 0xF6, "\xD6"},
           {"Brazilian", SDL_SCANCODE_SEMICOLON, 0xE7, "\xC7"},
           {"Brazilian", SDL_SCANCODE_SLASH, ';', ";"},
           {"French", SDL_SCANCODE_6, '-', "6"},
           {"French", SDL_SCANCODE_2, 0xE9, "2"},
           {"an accent that nobody tells", SDL_SCANCODE_EQUALS, SDLK_SCANCODE_MASK, "="},
           {"Caps Lock as Control", SDL_SCANCODE_CAPSLOCK, SDLK_LCTRL, "Ctrl"},
           {"Caps Lock as Escape", SDL_SCANCODE_CAPSLOCK, SDLK_ESCAPE, "Escape"},
           {"Colemak", SDL_SCANCODE_CAPSLOCK, SDLK_BACKSPACE, "Backspace"},
       })
    EXPECT_EQ(keyName(keyOf({place, printed, 0, 0})), name) << layout << " " << SDL_GetScancodeName(place);
  // With isLatinLayout false the place wins over the character, so '.' on the slash key remains
  // "/". Exchanged keys are still found first, and '<' is still read because its place has no key
  // of its own.
  for (const auto& [layout, place, printed, name] : {
           Case{"Russian", SDL_SCANCODE_Q, 0x439, "Q"},
           {"Russian", SDL_SCANCODE_PERIOD, 0x44E, "."},
           {"Russian", SDL_SCANCODE_SLASH, '.', "/"},
           {"Hebrew", SDL_SCANCODE_W, '\'', "W"},
           {"Hebrew with Caps Lock as Escape", SDL_SCANCODE_CAPSLOCK, SDLK_ESCAPE, "Escape"},
           {"Greek", SDL_SCANCODE_NONUSBACKSLASH, '<', "<"},
       })
    EXPECT_EQ(keyName(keyOf({place, printed, 0, 0}, false)), name) << layout << " " << SDL_GetScancodeName(place);
}

TEST(SdlKeys, TheTextOfAKeyTellsAltGrFromAlt) {
  struct Case {
    const char* what;
    int printed, modifiers;
    const char* text;
    bool isThird;
  };
  // The modifiers leave out Alt, since the function is asked only while it is held. "Alt+Shift+2"
  // is false because Shift can explain the "@"; "German {" is true because Caps Lock does not
  // change a 7.
  for (const auto& [what, printed, modifiers, text, isThird] : {
           Case{"German @", 'q', 0, "@", true},
           {"German { with Caps Lock", '7', KMOD_CAPS, "{", true},
           {"Spanish [ on an accent", SDLK_SCANCODE_MASK | SDL_SCANCODE_LEFTBRACKET, 0, "[", true},
           {"Polish capital", 'a', KMOD_SHIFT, "\u0104", true},
           {"Alt+Q", 'q', 0, "q", false},
           {"Alt+Shift+Q", 'q', KMOD_SHIFT, "Q", false},
           {"Alt+Shift+2", '2', KMOD_SHIFT, "@", false},
           {"Alt+Q in Russian", 0x439, 0, "\u0439", false},
           {"Alt+Q in Russian with Caps Lock", 0x439, KMOD_CAPS, "\u0419", false},
       })
    EXPECT_EQ(isThirdCharacter({SDL_SCANCODE_UNKNOWN, printed, static_cast<Uint16>(modifiers), 0}, text), isThird)
        << what;
}

}  // namespace
}  // namespace qn
