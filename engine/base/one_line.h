#pragma once

#include <algorithm>
#include <string>

namespace qn {

/// A name, or what a player says: control characters become blanks. A line break would forge another line of the chat.
inline std::string inOneLine(std::string text) {
  std::ranges::replace_if(
      text, [](char c) { return static_cast<unsigned char>(c) < ' ' || c == '\x7f'; }, ' ');
  return text;
}

}  // namespace qn
