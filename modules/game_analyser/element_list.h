#pragma once

#include "modules/game_analyser/analyser.h"

namespace qn::game_analyser {

/// Points for each name or element, in the order of their first coming.
template <class Key>
class Tally {
 public:
  using Entry = std::pair<Key, std::int64_t>;

  void add(const Key& key, std::int64_t amount) {
    const auto found = std::ranges::find(entries_, key, &Entry::first);
    (found == entries_.end() ? entries_.emplace_back(key, 0) : *found).second += amount;
  }
  const std::vector<Entry>& entries() const { return entries_; }
  std::vector<Entry> largestFirst() const {
    std::vector<Entry> sorted = entries_;
    std::ranges::stable_sort(sorted, std::greater(), &Entry::second);
    return sorted;
  }

 private:
  std::vector<Entry> entries_;
};
using ElementSums = Tally<CombatElement>;

/// By the elements' numbers, for scripts.
std::map<int, std::int64_t> byNumber(const ElementSums& sums);
/// "12,345 (45.3%)"
std::string sumAndShare(std::int64_t sum, std::int64_t total);
/// A row for each in an "AnalyserList", whose ids are the elements' numbers after a prefix.
void showElements(Widget& list, const std::vector<ElementSums::Entry>& sums, std::int64_t total,
                  std::string_view idPrefix = {});

}  // namespace qn::game_analyser
