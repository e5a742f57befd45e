// The page of what the character has from the store.

#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/tab/character/pages.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/durations.h"

namespace qn::game_cyclopedia {
namespace {

// Runs for each answer, so it must cope with a page that is already filled: the values are
// overwritten and both lists are built anew.
void onParseCyclopediaStoreSummary(Widget& page, const event::ParseCyclopediaStoreSummary& summary) {
  const auto yesOrNo = [](bool on) { return on ? tr("Yes") : tr("No"); };
  const std::pair<const char*, std::string> values[] = {
      {"RemainingStoreXPBoostTimeValue", durationText(summary.storeXpBoost)},
      {"RemainingDailyRewardXPBoostTimeValue", durationText(summary.dailyRewardXpBoost)},
      {"PermanentPreySlotsValue", std::to_string(summary.permanentPreySlots)},
      {"PreyWildcardsValue", groupThousands(summary.preyWildcards)},
      {"permanentWeeklyTaskExpansionValue", yesOrNo(summary.weeklyTaskExpansion)},
      {"InstantRewardAccessValue", groupThousands(summary.instantRewardAccesses)},
      {"CharmExpansionValue", yesOrNo(summary.charmExpansion)},
      {"PurchasedHirelingsValue", std::to_string(summary.hirelings)}};
  // Each id names a line of the layout, and the text goes into the "value" widget inside it.
  for (const auto& [id, text] : values) page.find(id).find("value").setText(text);

  // Hides a section without entries and clears its list, or a second answer would append its rows
  // to the old ones. Both sections call their list "PurchasedHouseItems", even the blessings, so
  // it has to be looked up inside the section and not from the page.
  const auto emptiedList = [&page](const char* section, bool isShown) -> Widget& {
    page.find(section).setVisible(isShown);
    Widget& list = page.find(section).find("PurchasedHouseItems");
    list.destroyChildren();
    return list;
  };
  Widget& blessings = emptiedList("Blessings", !summary.blessings.empty());
  for (const auto& [name, count] : summary.blessings) {
    // The parent list holds the new row, so the reference stays valid after the temporary Ref is
    // gone.
    Widget& row = *Widget::createNeeded("BlessCreate", &blessings);
    row.find("name").setText(name);
    row.find("value").setText("x" + groupThousands(count));
  }
  Widget& houseItems = emptiedList("houseItems", !summary.houseItems.empty());
  for (const auto& [itemId, name, price] : summary.houseItems) {
    Widget& row = *Widget::createNeeded("RowStore2", &houseItems);
    row.find<ItemView>("image").setItemId(itemId);
    row.find("lblName").setText(name);
    row.find("lblPrice").setText(groupThousands(price));
  }
}

}  // namespace

// The kind of answer to listen for is deduced from the handler's second parameter.
void setUpStoreSummary(Widget& page) { showAnswers(page, onParseCyclopediaStoreSummary); }

}  // namespace qn::game_cyclopedia
