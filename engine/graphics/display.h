#pragma once

#include <SDL_keyboard.h>

#include <functional>
#include <optional>

#include "engine/graphics/keys.h"  // before X11, which has macros of the same names

struct SDL_Window;

namespace qn {

/// What SDL does not tell of the desktop.

/// The descriptor on which the desktop sends input, so that the loop can sleep on it; -1 where there is none.
int displayConnection(SDL_Window* window);
/// Sets the flag until the desktop has shown the picture that is sent next, and wants another. Only Wayland tells.
void noteNextPicture(SDL_Window* window, bool& isUnderWay);
/// Screen pixels for each point that the user asked for: 1, 1.25, 2.
double displayDensityOf(SDL_Window* window);
/// Without this, a display that ends takes the whole program with it at once.
void onDisplayLost(SDL_Window* window, std::function<void()> handler);
/// Whether the right Alt key chooses the third character of a key, such as the German "@", and is no Alt. Only X11
/// tells.
std::optional<bool> hasAltGr(SDL_Window* window);
/// Of Shift, Ctrl and Alt, those that are held while another window has the keyboard: this one hears of no key then.
int modifiersElsewhere(SDL_Window* window);
/// What `key.sym` is in the layout that is active now: SDL knows the one that was active at the start, and no accents.
/// Unknown for a character outside Latin-1; as it was where the key prints none, or nobody tells.
SDL_Keycode printedOn(SDL_Window* window, const SDL_Keysym& key);
/// Whether the layout that is active now has Latin letters, not Greek or Hebrew ones.
bool isLatinLayout(SDL_Window* window);

}  // namespace qn
