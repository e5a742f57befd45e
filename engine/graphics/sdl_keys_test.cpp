#include "engine/graphics/sdl_keys.h"

#include <gtest/gtest.h>

#include "engine/graphics/keys.h"

namespace qn {
namespace {

TEST(SdlKeys, EachKeyOfALayoutIsOneOfItsOwn) {
  struct Case {
    const char* layout;
    SDL_Scancode place;
    int printed;
    const char* name;
  };
  for (const auto& [layout, place, printed, name] : {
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
           {"Russian", SDL_SCANCODE_Q, 0x439, "Q"},
           {"Russian", SDL_SCANCODE_LEFTBRACKET, 0x445, "["},
           {"an accent that nobody tells", SDL_SCANCODE_EQUALS, SDLK_SCANCODE_MASK, "="},
           {"Caps Lock as Control", SDL_SCANCODE_CAPSLOCK, SDLK_LCTRL, "Ctrl"},
       })
    EXPECT_EQ(keyName(keyOf({place, printed, 0, 0})), name) << layout << " " << SDL_GetScancodeName(place);
}

}  // namespace
}  // namespace qn
