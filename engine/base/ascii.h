#pragma once

namespace qn {

// Unlike those of <cctype>, these do not depend on the locale.

constexpr bool isAsciiLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
constexpr bool isAsciiDigit(char c) { return c >= '0' && c <= '9'; }

}  // namespace qn
