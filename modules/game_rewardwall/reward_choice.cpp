/*
 * Keeps a count for each selectable item and mirrors the counts in the rows of the window. A click
 * enters through change, which limits the count of its row, and refresh then redraws labels and
 * buttons from rows_. No click takes the total above the quota, and chosen turns the counts into
 * the list for the claim.
 */
#include "modules/game_rewardwall/reward_choice.h"

#include "engine/game/session.h"
#include "engine/toolkit/colored_text.h"
#include "engine/view/item_view.h"
#include "modules/game_rewardwall/explanations.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_rewardwall {
namespace {

constexpr double REWARD_ITEM_WEIGHT_SCALE = 100;

// Item weights are hundredths of an ounce: 1234 becomes "12.34 oz".
std::string weightText(std::uint64_t weight) {
  return groupThousands(fmt::format("{:.2f} oz", static_cast<double>(weight) / REWARD_ITEM_WEIGHT_SCALE));
}

}  // namespace

RewardChoice::RewardChoice(Widget& window, std::vector<event::SelectableItem> items, int quota)
    : window_(&window), quota_(quota) {
  for (event::SelectableItem& item : items) {
    const Ref<Widget> row = Widget::createNeeded("ItemReward", &window.find("rewardList"));
    // This row is not in rows_ yet, so the size is its index, and every second row is switched on.
    row->setOn(rows_.size() % 2 == 1);
    row->find<ItemView>("item").setItemId(item.itemId);
    row->find("title").setText(item.name);
    // A weight of 0 is raised to 1, so that a piece counts as at least 0.01 oz.
    item.weight = std::max(item.weight, 1u);
    rows_.push_back({std::move(item), row});
  }
  refresh();
}

void RewardChoice::destroy() {
  // The window is held weakly and may have gone before this object.
  if (window_) window_->destroy();
  Object::destroy();
}

int RewardChoice::total() const {
  int total = 0;
  for (const Row& row : rows_) total += row.count;
  return total;
}

void RewardChoice::change(const Widget& inRow, std::string_view action) {
  for (Row& row : rows_) {
    if (&inRow != row.widget.get() && !inRow.isInside(row.widget.get())) continue;
    // What the other rows leave of the quota. With a quota of 5 and counts of 1 and 3, the first
    // row may have 5 - (4 - 1) = 2, so "inc" and "max" both make it 2.
    const int most = quota_ - (total() - row.count);
    if (action == "min") row.count = 0;
    if (action == "dec") row.count = std::max(row.count - 1, 0);
    if (action == "inc") row.count = std::min(row.count + 1, most);
    if (action == "max") row.count = most;
  }
  refresh();
}

void RewardChoice::refresh() {
  const int chosen = total();
  std::uint64_t weight = 0;
  for (const Row& row : rows_) {
    // Widened before the multiplication, so that a heavy item times its count does not wrap at 32
    // bits.
    const std::uint64_t own = std::uint64_t{row.item.weight} * static_cast<std::uint64_t>(row.count);
    weight += own;
    row.widget->find("numberValue").setText(std::to_string(row.count));
    row.widget->find("weight").setText(weightText(own));
    for (const char* id : {"btnMin", "btnDec"}) row.widget->find(id).setEnabled(row.count > 0);
    for (const char* id : {"btnInc", "btnMax"}) row.widget->find(id).setEnabled(chosen < quota_);
  }
  window_->find("btnOk").setEnabled(chosen > 0);
  const std::string summary = tr("You have selected [color=%s]%d[/color] of %d reward items",
                                 chosen > 0 ? "#00FF00" : "#D33C3C", chosen, quota_);
  window_->find("rewardLabel").setColoredText(colorMarkup(summary, kPlainColor));
  const double capacity = session().localPlayer() ? session().localPlayer()->values().freeCapacity : 0;
  window_->find("capacity").setText(tr("Free capacity: %s oz", groupThousands(capacity)));
  window_->find("weight").setText(tr("Total weight: %s", weightText(weight)));
  // The capacity is in ounces, so the weight is scaled first: 12050 against a capacity of 100 is
  // 120.5 and switches the label on. The OK button does not depend on it.
  window_->find("weight").setOn(static_cast<double>(weight) / REWARD_ITEM_WEIGHT_SCALE > capacity);
}

Ordered<std::uint16_t, std::uint8_t> RewardChoice::chosen() const {
  Ordered<std::uint16_t, std::uint8_t> choice;
  for (const Row& row : rows_)
    if (row.count > 0) choice.push_back({row.item.itemId, static_cast<std::uint8_t>(row.count)});
  return choice;
}

}  // namespace qn::game_rewardwall
