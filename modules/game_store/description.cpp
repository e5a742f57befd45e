/*
 * Turns an offer's description into lines of plain text with optional icons. The text is split at
 * its breaks, blank lines are dropped, and each remaining line loses its markup before a tag in
 * braces at its start is looked up. A tag that is not recognized stays in the line as ordinary
 * text.
 */
#include "modules/game_store/description.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"

namespace qn::game_store {
namespace {

/// In the order of their icons. With "icon" behind its name, a tag gives the icon alone.
constexpr std::pair<std::string_view, std::string_view> STORE_ICON_TAGS[] = {
    {"info", ""},
    {"character", N_("only usable by purchasing character")},
    {"usablebyall", N_("can be used by all characters that have access to the house")},
    {"box", N_("comes in a box which can only be unwrapped by purchasing character")},
    {"storeinbox", N_("will be sent to your Store inbox and can only be stored there and in depot box")},
    {"house", N_("can only be unwrapped in a house owned by the purchasing character")},
    {"once", N_("can only be purchased once")},
    {"backtoinbox",
     N_("will be wrapped back and sent to inbox if the purchasing character is no longer the house owner")},
    {"vocationlevelcheck", N_("only buyable if fitting vocation and level of purchasing character")},
    {"speedboost", N_("provides character with a speed boost")},
    {"activated", N_("activated at purchase")},
    {"battlesign", N_("cannot be purchased by characters with protection zone block or battle sign")},
    {"capacity", N_("cannot be purchased if capacity is exceeded")},
    {"use", N_("can be used")},
    {"transferableprice", N_("can be purchased with transferable Quend Coins")},
};
// The place of "once" in the table above, counted from 0. It must follow when rows are added or
// moved before it.
constexpr int kOnce = 6;

std::string withoutMarkup(std::string_view line) {
  std::string plain;
  for (std::size_t open; (open = line.find('<')) != line.npos;) {
    const std::size_t close = line.find('>', open);
    // A "<" that is never closed is ordinary text; the rest of the line is appended below.
    if (close == line.npos) break;
    // From "<b>x</b>" the first round adds nothing and the second adds "x"; "<>" is copied whole.
    plain += line.substr(0, close == open + 1 ? close + 1 : open);  // "<>" is no tag
    line.remove_prefix(close + 1);
  }
  return replaceAll(replaceAll(plain.append(line), "&nbsp;", " "), "&#8226;", "- ");
}

/// By what stands between its braces.
std::optional<DescriptionLine> tagNamed(std::string_view name) {
  if (name == "star") return DescriptionLine{"", DescriptionLine::kStar};
  if (constexpr std::string_view kLimit = "limit|"; name.starts_with(kLimit)) {
    const std::string_view digits = name.substr(kLimit.size());
    // "{limit|}" and "{limit|5a}" are no tags, so their lines keep the braces.
    if (digits.empty() || digits.find_first_not_of("0123456789") != digits.npos) return {};
    // "{limit|5}" puts 5 into the text and borrows the icon of "once".
    return DescriptionLine{tr("maximum amount that can be owned by character: %s", digits), kOnce};
  }
  for (int cell = 0; const auto& [tag, text] : STORE_ICON_TAGS) {
    if (name == tag) return DescriptionLine{text.empty() ? "" : tr(text), cell};
    // "boxicon" gives cell 3 without words. "info" has no words to leave out, so "infoicon" is not
    // recognized.
    if (!text.empty() && name.starts_with(tag) && name.substr(tag.size()) == "icon") return DescriptionLine{"", cell};
    ++cell;
  }
  return {};
}

DescriptionLine lineOf(std::string_view text) {
  // The brace must be the very first character; a space before it makes the line plain text. A
  // missing opening or closing brace both end up as npos.
  const std::size_t close = text.starts_with('{') ? text.find('}') : text.npos;
  std::optional<DescriptionLine> line = close == text.npos ? std::nullopt : tagNamed(text.substr(1, close - 1));
  if (!line) return {std::string(trim(text))};
  // The outer trim removes the joining space when either side is empty: "{info} Hello" becomes
  // "Hello".
  line->text = trim(line->text + " " + std::string(trim(text.substr(close + 1))));
  return *line;
}

}  // namespace

std::vector<DescriptionLine> descriptionLines(std::string_view text) {
  std::vector<DescriptionLine> lines;
  // "\r\n" turns into two breaks; the blank line between them is dropped below. The result has a
  // name because the loop holds its lines as views.
  const std::string withOneKindOfBreak = replaceAll(text, "\r", "\n");
  for (const std::string_view line : split(withOneKindOfBreak, '\n'))
    if (!trim(line).empty()) lines.push_back(lineOf(withoutMarkup(line)));
  return lines;
}

}  // namespace qn::game_store
