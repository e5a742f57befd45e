#pragma once

#include <functional>
#include <string>
#include <string_view>

union SDL_Event;

namespace qn {

/// The text in Windows-1252. Web pages have blanks that look like ordinary ones, or like nothing, and make another word
/// of a spell or of a script's name.
std::string withPlainBlanks(std::string_view utf8);

/// Waits for the program that holds it, a second at most.
std::string clipboardNow();
/// Hands over the text as soon as that program answers. The client goes on meanwhile.
void readClipboard(std::function<void(const std::string&)> receive);
/// The window passes on the system's events, one of which brings the answer.
void hearClipboard(const SDL_Event& event);

}  // namespace qn
