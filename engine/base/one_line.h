#pragma once

#include <algorithm>
#include <string>

namespace qn {

/// A name, or what a player says: control characters and rows of blanks become one blank. With a line break, or with
/// enough blanks, it could forge another line of the chat.
inline std::string inOneLine(std::string text) {
  constexpr char kFirmBlank = '\xa0', kDelete = '\x7f';
  std::ranges::replace_if(
      text, [](char c) { return static_cast<unsigned char>(c) < ' ' || c == kDelete || c == kFirmBlank; }, ' ');
  const auto areBlank = [](char a, char b) { return a == ' ' && b == ' '; };
  text.erase(std::unique(text.begin(), text.end(), areBlank), text.end());
  return text;
}

}  // namespace qn
