/*
 * Works on texts of Windows-1252 bytes and converts them to and from UTF-8, numbers and
 * hexadecimal digits. Two tables carry the character work: one gives the Unicode numbers of the
 * bytes 0x80 to 0x9F, the other the plain letters for accented ones. Comparing, searching and
 * converting apply them byte by byte. The views that trim, split, words and withoutUtf8Mark return
 * point into the caller's text, which must outlive them.
 */
#include "engine/base/text.h"

#include <algorithm>
#include <array>
#include <boost/nowide/utf/utf.hpp>
#include <charconv>
#include <cmath>
#include <limits>

namespace qn {

namespace {

// The characters 0x80 to 0x9F of Windows-1252; the five that it leaves open keep their number.
constexpr std::array<char16_t, 32> kUpperPage = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021,
                                                 0x02C6, 0x2030, 0x0160, 0x2039, 0x0152, 0x008D, 0x017D, 0x008F,
                                                 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014,
                                                 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};

// The plain letters of U+00C0 to U+017F, the accented ones of Europe. The signs for "times" and "divided by" stay.
constexpr char32_t kFirstAccented = 0xC0, kEndOfAccented = 0x180;
// The index is the code point less 0xC0. Each code point has exactly one letter, so a ligature
// shrinks to its first: U+0152 gives "O".
constexpr std::string_view kPlainLetters =
    "AAAAAAACEEEEIIIIDNOOOOO\xD7OUUUUYTs"
    "aaaaaaaceeeeiiiidnooooo\xF7ouuuuyty"
    "AaAaAaCcCcCcCcDdDdEeEeEeEeEeGgGg"
    "GgGgHhHhIiIiIiIiIiIiJjKkkLlLlLlL"
    "lLlNnNnNnnNnOoOoOoOoRrRrRrSsSsSs"
    "SsTtTtTtUuUuUuUuUuUuWwYyYZzZzZzs";
static_assert(kPlainLetters.size() == kEndOfAccented - kFirstAccented);

// Outside 0x80 to 0x9F a byte equals its Unicode number. A char may be signed, so it becomes an
// unsigned char before it is compared or used as an index.
char16_t codePoint(char c) {
  const auto byte = static_cast<unsigned char>(c);
  return byte >= 0x80 && byte < 0xA0 ? kUpperPage[byte - 0x80] : byte;
}

bool isSpace(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

char lower(char c) {
  auto byte = static_cast<unsigned char>(c);
  if (byte >= 'A' && byte <= 'Z') return static_cast<char>(byte + 32);
  // Accented letters lie 32 apart, as in ASCII: 0xC9 gives 0xE9. 0xD7 is the multiplication sign
  // and has no other case.
  if (byte >= 0xC0 && byte <= 0xDE && byte != 0xD7) return static_cast<char>(byte + 32);
  // The letters among the bytes 0x80 to 0x9F lie 16 apart: 0x8A gives 0x9A.
  if (byte == 0x8A || byte == 0x8C || byte == 0x8E) return static_cast<char>(byte + 16);
  if (byte == 0x9F) return static_cast<char>(0xFF);
  return c;
}

char upper(char c) {
  auto byte = static_cast<unsigned char>(c);
  if (byte >= 'a' && byte <= 'z') return static_cast<char>(byte - 32);
  // Sharp s, 0xDF, lies below this range and stays, having no upper case in a single byte. 0xF7 is
  // the division sign.
  if (byte >= 0xE0 && byte <= 0xFE && byte != 0xF7) return static_cast<char>(byte - 32);
  if (byte == 0x9A || byte == 0x9C || byte == 0x9E) return static_cast<char>(byte - 16);
  if (byte == 0xFF) return static_cast<char>(0x9F);
  return c;
}

char plain(char c) {
  // Byte 0x8A is U+0160, entry 160 of the letters, and gives "S". The euro sign, U+20AC, lies
  // outside the range and stays as it is.
  const char16_t point = codePoint(c);
  return point >= kFirstAccented && point < kEndOfAccented ? kPlainLetters[point - kFirstAccented] : c;
}

}  // namespace

std::string_view trim(std::string_view text) {
  while (!text.empty() && isSpace(text.front())) text.remove_prefix(1);
  while (!text.empty() && isSpace(text.back())) text.remove_suffix(1);
  return text;
}

std::string toLower(std::string_view text) {
  std::string out(text);
  std::ranges::transform(out, out.begin(), lower);
  return out;
}

std::string toUpper(std::string_view text) {
  std::string out(text);
  std::ranges::transform(out, out.begin(), upper);
  return out;
}

bool equalsIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, [](char x, char y) { return lower(x) == lower(y); });
}

bool containsIgnoringCase(std::string_view text, std::string_view part) {
  // Built once, at the first call. Accents go before case does, so "\xD3", "\xF3" and "O" all
  // become "o".
  static const auto letters = [] {
    std::array<char, 256> letters;
    for (std::size_t byte = 0; byte < letters.size(); ++byte) letters[byte] = lower(plain(static_cast<char>(byte)));
    return letters;
  }();
  const auto letter = [](char c) { return letters[static_cast<unsigned char>(c)]; };
  // For an empty part, search returns an empty range, just as when it finds nothing, so this case
  // is decided beforehand.
  return part.empty() || !std::ranges::search(text, part, {}, letter, letter).empty();
}

std::string withoutAccents(std::string_view text) {
  std::string out(text);
  std::ranges::transform(out, out.begin(), plain);
  return out;
}

std::vector<std::string_view> split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (;;) {
    std::size_t end = text.find(separator);
    // When no separator is left, end is npos and substr takes the rest. So "a,,b," gives "a", "",
    // "b" and "".
    pieces.push_back(text.substr(0, end));
    if (end == std::string_view::npos) return pieces;
    text.remove_prefix(end + 1);
  }
}

// Line breaks part words too, as isSpace covers "\t" to "\r". A text of nothing but space gives no
// words.
std::vector<std::string_view> words(std::string_view text) {
  std::vector<std::string_view> words;
  for (std::size_t i = 0; i < text.size();) {
    if (isSpace(text[i])) {
      ++i;
      continue;
    }
    std::size_t end = i;
    while (end < text.size() && !isSpace(text[end])) ++end;
    words.push_back(text.substr(i, end - i));
    i = end;
  }
  return words;
}

std::string join(const std::vector<std::string>& pieces, std::string_view separator) {
  std::string out;
  for (std::size_t i = 0; i < pieces.size(); ++i) {
    if (i) out += separator;
    out += pieces[i];
  }
  return out;
}

std::string replaceAll(std::string_view text, std::string_view what, std::string_view with) {
  // An empty text would be found at the start again and again, without the loop ever ending.
  if (what.empty()) return std::string(text);
  std::string out;
  for (;;) {
    std::size_t at = text.find(what);
    out += text.substr(0, at);
    if (at == std::string_view::npos) return out;
    out += with;
    // The search goes on behind the match, so what was put in is not searched again: "aa" to "b"
    // turns "aaa" into "ba".
    text.remove_prefix(at + what.size());
  }
}

std::optional<double> toNumber(std::string_view text) {
  text = trim(text);
  // from_chars takes a minus sign but no plus sign.
  if (text.starts_with('+')) text.remove_prefix(1);
  double number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must use up the text, so "12a" gives none. from_chars also reads "inf" and "nan",
  // which isfinite turns away.
  if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number)) return std::nullopt;
  return number;
}

std::string numberText(double number) {
  // Below 1e15 a whole double is exact and fits into 64 bits, so the cast is defined. Greater ones
  // take the general form: 1e15 gives "1e+15".
  if (number == std::floor(number) && std::abs(number) < 1e15) return std::to_string(static_cast<std::int64_t>(number));
  char buffer[64];
  auto [end, error] = std::to_chars(buffer, buffer + sizeof buffer, number, std::chars_format::general, 14);
  return std::string(buffer, end);
}

std::int64_t roundToWhole(double number) {
  if (std::isnan(number)) return 0;
  // This is 2^63, exact as a double, while the greatest 64-bit number, one less, is not. Hence
  // ">=" above but "<" below, where -2^63 itself still fits. Casting a double beyond these ends
  // would be undefined.
  constexpr double limit = 9223372036854775808.0;
  if (number >= limit) return std::numeric_limits<std::int64_t>::max();
  if (number < -limit) return std::numeric_limits<std::int64_t>::min();
  return static_cast<std::int64_t>(std::round(number));
}

std::string withThousands(std::string_view digits, std::string_view separator) {
  std::string out;
  for (std::size_t i = 0; i < digits.size(); ++i) {
    // A separator goes where a multiple of three digits remains: in "1234567" before "2" and "5".
    // A sign would count as a digit, so "-123" would become "-,123"; callers take it off first.
    if (i && (digits.size() - i) % 3 == 0) out += separator;
    out += digits[i];
  }
  return out;
}

std::string hexText(std::string_view bytes) {
  constexpr std::string_view digits = "0123456789abcdef";
  std::string out;
  for (char c : bytes) {
    const auto byte = static_cast<unsigned char>(c);
    out += digits[byte >> 4];
    out += digits[byte & 15];
  }
  return out;
}

std::string toUtf8(std::string_view text) {
  std::string out;
  out.reserve(text.size());
  for (char c : text) {
    const char16_t point = codePoint(c);
    if (point < 0x80) {
      out += c;
    } else if (point < 0x800) {
      out += static_cast<char>(0xC0 | (point >> 6));
      out += static_cast<char>(0x80 | (point & 0x3F));
    } else {
      // Three bytes are enough, as the table's highest number is 0x2122. The euro sign, 0x20AC,
      // becomes E2 82 AC.
      out += static_cast<char>(0xE0 | (point >> 12));
      out += static_cast<char>(0x80 | ((point >> 6) & 0x3F));
      out += static_cast<char>(0x80 | (point & 0x3F));
    }
  }
  return out;
}

// Windows-1252 bytes that happen to form valid UTF-8 are taken as UTF-8: "\xC3\xA9" stays, while a
// lone "\xE9" becomes these two bytes.
std::string mixedToUtf8(std::string_view text) {
  namespace utf = boost::nowide::utf;
  std::string out;
  out.reserve(text.size());
  for (const char *at = text.data(), *end = at + text.size(); at != end;) {
    const char* const start = at;
    if (utf::is_valid_codepoint(utf::utf_traits<char>::decode(at, end))) {
      out.append(start, at);
    } else {
      // decode may have moved on by more than one byte. Only the first is converted, so that a
      // valid sequence right behind it is still recognised.
      at = start + 1;
      out += toUtf8({start, 1});
    }
  }
  return out;
}

std::string fromUtf8(std::string_view text) {
  std::string out;
  out.reserve(text.size());
  for (std::size_t i = 0; i < text.size();) {
    auto first = static_cast<unsigned char>(text[i++]);
    char32_t point = first;
    int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : 0;
    // Keeps the payload of the first byte: five bits for two-byte sequences, four for three, three
    // for four. C3 A9 gives 3, then 3 * 64 + 0x29 = 0xE9.
    if (more) point &= 0x3F >> more;
    // Stops at a byte that continues nothing, which is then read as a start of its own, so a cut
    // sequence does not swallow the next character.
    for (; more && i < text.size() && (text[i] & 0xC0) == 0x80; --more, ++i) point = (point << 6) | (text[i] & 0x3F);
    if (more || first == 0xFF) point = 0xFFFD;  // cut or broken
    if (point < 0x80 || (point >= 0xA0 && point < 0x100)) {
      out += static_cast<char>(point);
      continue;
    }
    // The table comes before the plain letters, so U+0160 keeps its accent as byte 0x8A. What
    // neither knows, such as U+FFFD from above, becomes "?".
    if (auto found = std::ranges::find(kUpperPage, point); found != kUpperPage.end())
      out += static_cast<char>(0x80 + (found - kUpperPage.begin()));
    else
      out += point >= kFirstAccented && point < kEndOfAccented ? kPlainLetters[point - kFirstAccented] : '?';
  }
  return out;
}

std::string_view withoutUtf8Mark(std::string_view text) {
  constexpr std::string_view kMark = "\xEF\xBB\xBF";
  return text.starts_with(kMark) ? text.substr(kMark.size()) : text;
}

}  // namespace qn
