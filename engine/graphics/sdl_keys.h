#pragma once

#include <SDL_events.h>

namespace qn {

/// The key of keys.h for a physical key: the one printed on it or, where we have no such key (other alphabets), the one
/// in its place on a US keyboard. The row of the digits is always that, though some layouts need Shift for them.
int keyOf(const SDL_Keysym& key);

}  // namespace qn
