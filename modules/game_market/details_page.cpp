/*
 * Fills the details page of the market from one server message: a line for each description that
 * has text, then a block of trade figures for purchases and one for sales. showDetails() empties
 * both lists first, so it can be called again for the next item.
 */
#include "modules/game_market/details_page.h"

#include <map>

#include "engine/base/translate.h"
#include "modules/game_market/wording.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_market {
namespace {

// Numbers count from 1, so number 1 takes the name at index 0. One beyond the known names gets a
// numbered label.
std::string detailLabel(std::size_t number) {
  return number >= 1 && number <= detailNames().size() ? tr(detailNames()[number - 1]) : tr("Detail %d: ", number);
}

void addStatistics(Widget& list, const std::string& header, const std::vector<event::MarketStatistics>& records) {
  const Ref<Widget> block = Widget::createNeeded("StatisticWidget", &list);
  block->find("header").setText(header);
  // Without records the block keeps the zeros of its layout.
  if (records.empty()) return;
  // The layout's texts have a 0 where the figure belongs.
  const auto fill = [&](const char* id, const std::string& figure) {
    // Every 0 in the text is replaced, so each label of a new block is filled just once: a second
    // pass would also hit the zeros of a figure such as 100.
    Widget& label = block->find(id);
    label.setText(replaceAll(label.text(), "0", figure));
  };
  // Of several records the first alone is shown.
  const event::MarketStatistics& trades = records.front();
  fill("transactions", std::to_string(trades.transactions));
  fill("highestPrice", groupThousands(trades.highest));
  fill("avgPrice", groupThousands(trades.transactions > 0 ? trades.totalPrice / trades.transactions : 0));
  fill("lowPrice", groupThousands(trades.lowest));
}

}  // namespace

void showDetails(Widget& detailsMarket, const event::MarketDetail& detail) {
  clearDetails(detailsMarket);
  Widget& lines = detailsMarket.find("detailsList");
  // The map puts the lines in order of their number, whatever their order in the message.
  for (const auto& [number, text] : std::map(detail.details.begin(), detail.details.end()))
    if (!text.empty()) Widget::createNeeded("DatailsLabel", &lines)->setText(detailLabel(number) + text);
  Widget& statistics = detailsMarket.find("statisticsList");
  addStatistics(statistics, tr("Buy Offers:"), detail.purchase);
  addStatistics(statistics, tr("Sell Offers:"), detail.sale);
}

void clearDetails(Widget& detailsMarket) {
  for (const char* id : {"detailsList", "statisticsList"}) detailsMarket.find(id).destroyChildren();
}

}  // namespace qn::game_market
