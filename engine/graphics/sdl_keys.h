#pragma once

#include <SDL_events.h>

namespace qn {

/// The key of keys.h that a key of the keyboard means: what is printed on it, or, where that is no key of ours (other
/// alphabets, digits that need Shift), what lies there on an American one.
int keyOf(const SDL_Keysym& key);

}  // namespace qn
