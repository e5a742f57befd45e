#pragma once

struct SDL_Window;

namespace qn {

/// What SDL does not tell of the desktop.

/// The descriptor on which the desktop sends input, so that the loop can sleep on it; -1 where there is none.
int displayConnection(SDL_Window* window);
/// Screen pixels for each point that the user asked for: 1, 1.25, 2.
double displayDensityOf(SDL_Window* window);

}  // namespace qn
