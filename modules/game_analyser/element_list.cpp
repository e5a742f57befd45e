/*
 * Turns sums by element into a map for scripts and into rows of a list, which are reused from one
 * drawing to the next.
 */
#include "modules/game_analyser/element_list.h"

namespace qn::game_analyser {

// The map sorts by element number, so the order of first coming is lost.
std::map<int, std::int64_t> byNumber(const ElementSums& sums) {
  std::map<int, std::int64_t> all;
  for (const auto& [element, sum] : sums.entries()) all[static_cast<int>(element)] = sum;
  return all;
}

std::string sumAndShare(std::int64_t sum, std::int64_t total) {
  return fmt::format("{} ({})", groupThousands(sum), shareText(sum, total));
}

void showElements(Widget& list, const std::vector<ElementSums::Entry>& sums, std::int64_t total,
                  std::string_view idPrefix) {
  list.find("nodata").setVisible(sums.empty());
  Widget& rows = list.find("rows");
  // Brings the number of rows to that of the sums before the loop takes them by index.
  keepRows(rows, "DamagePanel", sums.size());
  for (std::size_t i = 0; i < sums.size(); ++i) {
    const auto& [element, sum] = sums[i];
    Widget& row = *rows.children().at(i);
    constexpr std::int64_t kLongest = 1'000'000'000;  // the element's picture stands beside it
    // 1,234,000,000 is shortened to "1,234KK", while the share is still taken from the exact sum.
    row.find("desc").setText(sum < kLongest ? sumAndShare(sum, total)
                                            : fmt::format("{} ({})", formatLargeNumber(sum), shareText(sum, total)));
    const std::string id = fmt::format("{}{}", idPrefix, static_cast<int>(element));
    // The id tells which element the row showed last. If it is the same, icon and tooltip are
    // right already and the image needn't be loaded again.
    if (row.id() == id) continue;
    row.setId(id);
    row.find("icon").change(&ComputedStyle::image, Image::load(combatIcon(element)));
    row.find("icon").setTooltip(tr(getCombatName(element)));
  }
}

}  // namespace qn::game_analyser
