/*
 * Splits CSS values and converts them to numbers, lengths and color texts. The splitting in
 * pieces() respects quotes and brackets, and the other parsers build on it where a value has
 * several parts. What cannot be read ends in refuse(), whose exception is left to the caller.
 */
#include "engine/html/style_values.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/geometry.h"
#include "engine/base/text.h"

namespace qn {

void refuse(std::string_view value) { throw std::runtime_error("\"" + std::string(value) + "\" makes no sense here"); }

// The results are views into text, which must outlive them. "rgb(1, 2, 3), red" split at commas
// gives "rgb(1, 2, 3)" and " red".
std::vector<std::string_view> pieces(std::string_view text, std::string_view separators) {
  std::vector<std::string_view> found;
  std::size_t begin = 0;
  int depth = 0;
  char quote = 0;
  // The extra round at the end stores the last piece, so empty text still gives one empty piece.
  for (std::size_t i = 0; i <= text.size(); ++i) {
    // A stray closing bracket makes the depth negative, which must not stop the splitting.
    if (i == text.size() || (depth <= 0 && !quote && separators.find(text[i]) != separators.npos)) {
      found.push_back(text.substr(begin, i - begin));
      begin = i + 1;
    } else if (quote) {
      quote = text[i] == quote ? 0 : quote;
    } else if (text[i] == '"' || text[i] == '\'') {
      quote = text[i];
    } else if (text[i] == '(' || text[i] == '[') {
      ++depth;
    } else if (text[i] == ')' || text[i] == ']') {
      --depth;
    }
  }
  return found;
}

std::vector<std::string_view> valuesOf(std::string_view text) {
  std::vector<std::string_view> values = pieces(text, " \t\r\n");
  std::erase(values, std::string_view());
  return values;
}

// From the first opening to the last closing bracket, so nested calls stay whole. Empty if there
// is no such pair.
static std::string_view inside(std::string_view call) {
  const std::size_t open = call.find('('), close = call.rfind(')');
  return open == call.npos || close == call.npos || close < open ? std::string_view()
                                                                 : trim(call.substr(open + 1, close - open - 1));
}

int pixelsOf(std::string_view text) {
  if (text.ends_with("px")) text.remove_suffix(2);
  const auto number = toNumber(text);
  if (!number) refuse(text);
  // Clamped while still wide, so the cast to int cannot overflow.
  return static_cast<int>(std::clamp<std::int64_t>(roundToWhole(*number), -100'000, 100'000));
}

std::optional<Length> lengthOf(std::string_view text) {
  if (text == "auto" || text == "none" || text == "normal" || text.ends_with("content")) return {};
  if (text.starts_with("calc(")) {
    Length sum;
    double sign = 1;
    // "calc(50% - 12px)" gives a share of 0.5 and -12 pixels. Signs need blanks around them, as
    // parts are split only there.
    for (std::string_view part : valuesOf(inside(text))) {
      if (part == "+" || part == "-") {
        sign = part == "+" ? 1 : -1;
        continue;
      }
      const auto length = lengthOf(part);
      if (!length) refuse(text);
      sum.share += sign * length->share;
      sum.pixels += static_cast<int>(sign) * length->pixels;
    }
    return sum;
  }
  if (!text.ends_with('%')) return Length{0, pixelsOf(text)};
  const auto share = toNumber(text.substr(0, text.size() - 1));
  if (!share) refuse(text);
  return Length{std::clamp(*share, -10'000.0, 10'000.0) / 100, 0};
}

std::string colorOf(std::string_view text) {
  if (text == "transparent" || text == "none") return "alpha";
  if (text.starts_with("rgb")) {
    std::string list(inside(text));
    // Lets both "rgb(10, 20, 30)" and "rgb(10 20 30)" through.
    std::ranges::replace(list, ',', ' ');
    const auto parts = words(list);
    if (parts.size() < 3) refuse(text);
    auto part = [&](std::size_t i) {
      return static_cast<std::uint8_t>(std::clamp(toNumber(parts[i]).value_or(0), 0.0, 255.0));
    };
    const double alpha = parts.size() > 3 ? std::clamp(toNumber(parts[3]).value_or(1), 0.0, 1.0) : 1;
    // An alpha of 0.5 becomes 128, a missing one 255.
    return Color{part(0), part(1), part(2), static_cast<std::uint8_t>(std::lround(alpha * 255))}.text();
  }
  // Doubles each digit: "#fa0" becomes "#ffaa00".
  if (text.size() == 4 && text[0] == '#') return {'#', text[1], text[1], text[2], text[2], text[3], text[3]};
  if (!Color::isColor(text)) refuse(text);
  return std::string(text);
}

std::string addressOf(std::string_view url) {
  std::string_view path = inside(url);
  if (path.size() > 1 && (path[0] == '"' || path[0] == '\'')) path = path.substr(1, path.size() - 2);
  return std::string(path);
}

}  // namespace qn
