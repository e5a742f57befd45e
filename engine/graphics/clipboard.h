#pragma once

#include <functional>
#include <string>

union SDL_Event;

namespace qn {

/// Waits for the program that holds it, a second at most.
std::string clipboardNow();
/// Hands over the text as soon as that program answers. The client goes on meanwhile.
void readClipboard(std::function<void(const std::string&)> receive);
/// The window passes on the system's events, one of which brings the answer.
void hearClipboard(const SDL_Event& event);

}  // namespace qn
