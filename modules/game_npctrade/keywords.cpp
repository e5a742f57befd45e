#include "modules/game_npctrade/keywords.h"

#include "rules/keyword_icons.h"

namespace qn::game_npctrade {
namespace {

using enum KeywordIcon;
constexpr KeywordIcon kStrip[] = {Sail, GeneralTrade, PotionTrade, EquipmentTrade, Balance, DepositAll, Withdraw,
                                  Yes,  No,           Bye};
constexpr int kIconSize = 32;

std::string_view keywordOf(std::string_view mark) {
  const std::size_t first = mark.find_first_not_of(',');
  return first == mark.npos ? mark : mark.substr(first, mark.find(',', first) - first);
}

}  // namespace

List getHighlightedText(std::string_view text, const std::string& color, const std::string& highlightColor) {
  List pieces;
  const auto addPlain = [&](std::string_view plain) {
    if (!plain.empty()) pieces.insert(pieces.end(), {Value(plain), Value(color)});
  };
  while (true) {
    const std::size_t open = text.find('{'), close = text.find('}', open);
    if (close == text.npos) break;
    addPlain(text.substr(0, open));
    const Record word{{"word", Value(keywordOf(text.substr(open + 1, close - open - 1)))}};
    pieces.insert(pieces.end(), {Value(word), Value(highlightColor)});
    text.remove_prefix(close + 1);
  }
  addPlain(text);
  return pieces;
}

std::string getIconClip(int id) {
  const auto found = std::ranges::find(kStrip, id, [](KeywordIcon icon) { return static_cast<int>(icon); });
  return std::to_string(found == std::end(kStrip) ? 0 : (found - kStrip) * kIconSize) + " 0 32 32";
}

}  // namespace qn::game_npctrade
