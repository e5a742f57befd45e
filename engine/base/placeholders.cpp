/*
 * Splits a text at its percent signs and formats a value for each placeholder. Both public
 * functions run the same walk over the text, so they agree on what counts as a placeholder.
 * Formatting goes by the value as well as the letter: a text that reads as a number is treated as
 * one, and what is no number is written as text. Surplus values are ignored.
 */
#include "engine/base/placeholders.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/ascii.h"
#include "engine/base/text.h"

namespace qn {

namespace {

// The limit for width and precision alike, so that a text cannot ask for enormous padding.
constexpr int kWidest = 99;

// A precision of -1 means that none was written. The length counts from the percent sign through
// the kind letter.
struct Placeholder {
  bool left = false, zeros = false, sign = false;
  int width = 0, precision = -1;
  char kind = 0;
  std::size_t length = 0;
};

// Moves `at` past the digits and gives 0 when there are none. The limit applies at each digit, so
// the number cannot overflow: "250" goes 2, 25, 99.
int takeNumber(std::string_view text, std::size_t& at) {
  int number = 0;
  for (; at < text.size() && isAsciiDigit(text[at]); ++at) number = std::min(number * 10 + (text[at] - '0'), kWidest);
  return number;
}

/// Parses the placeholder at the text's leading "%". A space is not a flag, or "50% discount" would contain one.
std::optional<Placeholder> placeholderAt(std::string_view text) {
  Placeholder p;
  std::size_t at = 1;
  for (; at < text.size() && std::string_view("-0+").find(text[at]) != std::string_view::npos; ++at) {
    p.left |= text[at] == '-';
    p.zeros |= text[at] == '0';
    p.sign |= text[at] == '+';
  }
  p.width = takeNumber(text, at);
  // A dot without digits means precision 0, so "%.f" shows no decimals.
  if (at < text.size() && text[at] == '.') p.precision = takeNumber(text, ++at);
  if (at >= text.size() || std::string_view("sdiuxXfeEgGc%").find(text[at]) == std::string_view::npos) return {};
  p.kind = text[at];
  p.length = at + 1;
  return p;
}

std::string numberBody(const Placeholder& p, const Value& value, double number) {
  // The fraction is cut off, not rounded: 3.9 shows as 3 for "%d", and -3.9 as -3.
  const std::int64_t whole = value.isWhole() ? value.whole() : roundToWhole(std::trunc(number));
  const int precision = p.precision < 0 ? 6 : p.precision;
  switch (p.kind) {
    case 'x':
      return fmt::format("{:x}", whole);
    case 'X':
      return fmt::format("{:X}", whole);
    case 'c':
      return std::string(1, static_cast<char>(whole));
    case 'f':
      return fmt::format("{:.{}f}", number, precision);
    case 'e':
      return fmt::format("{:.{}e}", number, precision);
    case 'E':
      return fmt::format("{:.{}E}", number, precision);
    case 'g':
      return fmt::format("{:.{}g}", number, precision);
    case 'G':
      return fmt::format("{:.{}G}", number, precision);
    default:
      return std::to_string(whole);
  }
}

std::string fill(const Placeholder& p, const Value& value) {
  const std::optional<double> number = value.isNumber() ? value.number()
                                       : value.isText() ? toNumber(value.text())
                                                        : std::nullopt;
  // A text such as "abc" for "%d" is no number, so it appears as it is, without sign or zeros.
  const bool isNumber = p.kind != 's' && number;
  std::string body = isNumber ? numberBody(p, value, *number) : value.asText();
  if (p.kind == 's' && p.precision >= 0) body.resize(std::min<std::size_t>(body.size(), p.precision));
  if (isNumber && p.sign && !body.starts_with('-')) body.insert(0, 1, '+');

  // The smaller of the two is subtracted, since an unsigned difference would wrap around for a
  // body wider than the field.
  const std::size_t missing = p.width - std::min<std::size_t>(p.width, body.size());
  if (p.left) return body + std::string(missing, ' ');
  if (!isNumber || !p.zeros) return std::string(missing, ' ') + body;
  // Zeros go behind the sign: for "%+05d" and 42 the body is "+42", two are missing, and the
  // result is "+0042".
  return body.insert(body.starts_with('-') || body.starts_with('+'), missing, '0');
}

/// Calls with every placeholder and its text, and with the plain text before each and at the end.
template <class OnPlain, class OnPlaceholder>
void walk(std::string_view text, OnPlain plain, OnPlaceholder placeholder) {
  for (;;) {
    const std::size_t at = text.find('%');
    plain(text.substr(0, at));
    if (at == std::string_view::npos) return;
    text.remove_prefix(at);
    const auto found = placeholderAt(text);
    // A percent sign that starts no placeholder is passed on alone, and the search resumes right
    // behind it. So "5% %d" still finds its "%d".
    const std::size_t length = found ? found->length : 1;
    if (found)
      placeholder(*found, text.substr(0, length));
    else
      plain(text.substr(0, length));
    text.remove_prefix(length);
  }
}

}  // namespace

std::string fillPlaceholders(std::string_view text, Arguments values) {
  std::string out;
  std::size_t next = 0;
  walk(
      text, [&](std::string_view plain) { out += plain; },
      [&](const Placeholder& p, std::string_view written) {
        // This takes no value, so the next placeholder still gets its own.
        if (p.kind == '%')
          out += '%';
        else if (next < values.size())
          out += fill(p, values[next++]);
        else
          out += written;
      });
  return out;
}

std::string placeholdersOf(std::string_view text) {
  std::string kinds;
  walk(
      text, [](std::string_view) {},
      [&](const Placeholder& p, std::string_view) {
        if (p.kind != '%') kinds += p.kind;
      });
  return kinds;
}

}  // namespace qn
