#pragma once

#include <SDL_events.h>

namespace qn {

/// The key of keys.h for a physical key: the one printed on it or, where we have no such key (other alphabets, digits
/// that need Shift), the one in its place on a US keyboard.
int keyOf(const SDL_Keysym& key);

}  // namespace qn
