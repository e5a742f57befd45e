#pragma once

#include <SDL_events.h>

namespace qn {

/// The key of keys.h for a physical key: the one printed on it or, where we have no such key, the one in its place on a
/// US keyboard. The row of the digits is always that, though some layouts need Shift for them. So are all keys of a
/// layout with another alphabet: marks are where Latin letters would be, such as the Hebrew "'" on W.
int keyOf(const SDL_Keysym& key, bool isLatinLayout = true);

/// Whether a text that comes while the right Alt key is held tells that this key is AltGr: with Alt, a key gives the
/// character that it always gives, or none.
bool isThirdCharacter(const SDL_Keysym& key, const char* text);

}  // namespace qn
