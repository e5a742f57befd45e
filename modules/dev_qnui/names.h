/*
 * Small helpers for scanning names in text; the views they return point into the text given, which
 * must outlive them.
 */
#pragma once

#include <string_view>
#include "engine/base/ascii.h"

namespace qn::dev_qnui {

// Only ASCII counts, so a name ends before an accented letter.
inline bool isNameCharacter(char c) { return isAsciiLetter(c) || isAsciiDigit(c) || c == '_'; }

inline bool contains(std::string_view text, std::string_view part) { return text.find(part) != text.npos; }

// Line breaks are kept.
inline std::string_view afterBlanks(std::string_view text) {
  while (!text.empty() && (text.front() == ' ' || text.front() == '\t')) text.remove_prefix(1);
  return text;
}

/// The letters, digits and "_" with which the text begins.
inline std::string_view leadingName(std::string_view text) {
  std::size_t length = 0;
  while (length < text.size() && isNameCharacter(text[length])) ++length;
  return text.substr(0, length);
}

/// Those with which it ends.
inline std::string_view trailingName(std::string_view text) {
  // "a.foo_1" gives "foo_1", and "foo." gives nothing.
  std::size_t start = text.size();
  while (start > 0 && isNameCharacter(text[start - 1])) --start;
  return text.substr(start);
}

}  // namespace qn::dev_qnui
