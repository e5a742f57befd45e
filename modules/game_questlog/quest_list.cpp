/*
 * Holds the quests as sorted rows that carry the player's marks. set() joins the server's list
 * with the stored marks, and marks() turns the rows back into what is stored. Changes of pins or
 * order sort the rows at once, so shown() has only to filter them.
 */
#include "modules/game_questlog/quest_list.h"

#include <algorithm>

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"

namespace qn::game_questlog {

void QuestList::set(const std::vector<event::Quest>& quests, const QuestMarks& marks) {
  rows_.clear();
  for (const event::Quest& quest : quests) {
    QuestRow& row = rows_.emplace_back(QuestRow{quest.questId, quest.name, quest.completed});
    const auto pin = std::ranges::find(marks.pinned, row.id);
    // With 7 and 9 pinned, quest 7 gets pin 1 and quest 9 pin 2, so 9 is listed first.
    row.pin = pin == marks.pinned.end() ? 0 : static_cast<int>(pin - marks.pinned.begin()) + 1;
    row.isHidden = std::ranges::count(marks.hidden, row.id) > 0;
  }
  lastPin_ = static_cast<int>(marks.pinned.size());
  sort();
}

// Relies on the rows being sorted by pin. Quests that the last set() did not bring lose their
// marks here.
QuestMarks QuestList::marks() const {
  QuestMarks marks;
  for (const QuestRow& row : rows_) {
    if (row.pin) marks.pinned.insert(marks.pinned.begin(), row.id);  // they are listed with the latest first
    if (row.isHidden) marks.hidden.push_back(row.id);
  }
  return marks;
}

void QuestList::togglePin(std::uint16_t id) {
  if (const auto row = std::ranges::find(rows_, id, &QuestRow::id); row != rows_.end())
    row->pin = row->pin ? 0 : ++lastPin_;
  sort();
}

void QuestList::toggleHidden(std::uint16_t id) {
  if (const auto row = std::ranges::find(rows_, id, &QuestRow::id); row != rows_.end()) row->isHidden = !row->isHidden;
}

void QuestList::sortBy(std::string_view order) {
  constexpr std::string_view kOrders[] = {N_("Alphabetically (A-Z)"), N_("Alphabetically (Z-A)"),
                                          N_("Completed on Top"), N_("Completed on Bottom")};
  // The text may come translated or not. Its place in the table is taken as the Order, so the two
  // must keep the same sequence.
  if (const auto found = std::ranges::find_if(kOrders, [&](auto name) { return name == order || tr(name) == order; });
      found != std::end(kOrders))
    order_ = static_cast<Order>(found - kOrders);
  sort();
}

void QuestList::sort() {
  std::ranges::stable_sort(rows_, [this](const QuestRow& a, const QuestRow& b) {
    if (a.pin != b.pin) return a.pin > b.pin;
    // Relies on both orders by completion coming last in the enum. Rows that are equal in this go
    // on to the name, ascending.
    if (order_ >= CompletedOnTop && a.isComplete != b.isComplete) return a.isComplete == (order_ == CompletedOnTop);
    return order_ == Descending ? a.name > b.name : a.name < b.name;
  });
}

std::vector<QuestRow> QuestList::shown(const Filter& filter) const {
  std::vector<QuestRow> shown;
  for (const QuestRow& row : rows_)
    if ((filter.showsComplete || !row.isComplete) && row.isHidden == filter.showsHidden &&
        containsIgnoringCase(row.name, filter.search))
      shown.push_back(row);
  return shown;
}

std::size_t QuestList::completed() const { return std::ranges::count_if(rows_, &QuestRow::isComplete); }
std::size_t QuestList::hidden() const { return std::ranges::count_if(rows_, &QuestRow::isHidden); }

}  // namespace qn::game_questlog
