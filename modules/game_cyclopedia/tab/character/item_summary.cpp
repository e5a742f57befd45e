// The page of all items that the character owns, as a list or as a grid.

#include "engine/base/text.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/view/item_view.h"
#include "modules/game_cyclopedia/tab/character/pages.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_cyclopedia {
namespace {

/// By the ids of their boxes.
constexpr std::pair<const char*, std::vector<event::OwnedItem> event::CharacterItems::*> kPlaces[] = {
    {"inventory", &event::CharacterItems::inventory},
    {"store", &event::CharacterItems::store},
    {"stash", &event::CharacterItems::stash},
    {"depot", &event::CharacterItems::depot},
    {"inbox", &event::CharacterItems::inbox}};

/// All of one type and tier.
struct Holding {
  std::uint16_t itemId;
  int tier;
  std::string name;  // in lower case; empty when it has none
  // Indexed in the order of kPlaces, so {3, 0, 0, 5, 0} means 3 in the inventory and 5 in the
  // depot. Reordering kPlaces moves both together.
  std::array<std::uint64_t, std::size(kPlaces)> amounts{};
};
using Holdings = std::vector<Holding>;

// Points into a Holdings vector, so a row is valid only while that vector lives and is not
// resized.
struct Row {
  const Holding* holding;
  std::uint64_t amount;  // in the chosen places
};

// Merges the lists of all places into one holding per item id and tier. The map finds a holding
// again when a later place has the same kind.
Holdings holdingsOf(const event::CharacterItems& summary) {
  std::map<std::pair<std::uint16_t, int>, Holding> byKind;
  for (std::size_t place = 0; place < std::size(kPlaces); ++place)
    for (const event::OwnedItem& owned : summary.*kPlaces[place].second) {
      // An entry without a tier joins those of tier 0.
      const int tier = owned.tier.value_or(0);
      const Holding none{owned.itemId, tier, toLower(ThingTypes::the().marketName(owned.itemId).value_or(""))};
      // An existing holding is kept and `none` is dropped, so the amounts add up when a kind
      // occurs twice, even within one place.
      byKind.try_emplace({owned.itemId, tier}, none).first->second.amounts[place] += owned.amount;
    }
  Holdings holdings;
  for (auto& [kind, holding] : byKind) holdings.push_back(std::move(holding));
  // False sorts before true, which puts nameless holdings last. The sort is stable, so equal names
  // stay in the map's order of id, then tier.
  std::ranges::stable_sort(holdings, {},
                           [](const Holding& one) { return std::pair(one.name.empty(), std::string_view(one.name)); });
  return holdings;
}

// Serves both layouts and tells them apart by the "name" child. A grid cell has no room for
// labels, so there the name becomes the tooltip.
void fillRow(Widget& row, const Row& shown) {
  const Holding& holding = *shown.holding;
  const std::string name = holding.name.empty() ? "?" : holding.name;
  auto& item = row.find<ItemView>("item");
  Widget* label = row.childById("name");  // only in the list
  // The list writes the amount in its own label, so the item itself is shown as a single one.
  item.showItem(holding.itemId, label ? 1 : static_cast<std::int64_t>(shown.amount));
  showRarity(item, item.item());
  showTier(item, holding.tier);
  if (label) {
    label->setText(name);
    row.find("amount").setText(groupThousands(shown.amount));
  } else {
    row.setTooltip(name);
  }
}

void reloadCharacterItems(Widget& page, const std::shared_ptr<const Holdings>& holdings) {
  std::vector<std::size_t> places;
  for (std::size_t place = 0; place < std::size(kPlaces); ++place)
    if (page.find("filters").find(kPlaces[place].first).isChecked()) places.push_back(place);
  // With no box checked, every place counts, as if all were checked.
  if (places.empty())
    for (std::size_t place = 0; place < std::size(kPlaces); ++place) places.push_back(place);

  const std::string search = page.find("search").text();
  std::vector<Row> rows;
  for (const Holding& holding : *holdings) {
    std::uint64_t amount = 0;
    for (std::size_t place : places) amount += holding.amounts[place];
    // A holding found only in unchecked places sums to 0 and is left out.
    if (amount > 0 && matchesSearch(holding.name, search)) rows.push_back({&holding, amount});
  }

  const bool isList = page.find("listFilter").find("list").isChecked();
  page.find("ListBase").setVisible(isList);
  page.find("gridBase").setVisible(!isList);
  page.find("noItems").setVisible(rows.empty());
  // The key tells rows apart as long as tiers stay within 0 to 255: item 3000 of tier 2 gives
  // 768002. The fill function holds the shared pointer, which keeps the holdings alive after a
  // newer answer has replaced them.
  page.find<ListView>(isList ? "ListBase" : "gridBase")
      .setItems(
          std::move(rows), [](const Row& row) { return row.holding->itemId * 256 + row.holding->tier; },
          // The rows point into the holdings.
          [holdings](Widget& row, const Row& shown) { fillRow(row, shown); }, search, places);
}

}  // namespace

void setUpItemSummary(Widget& page) {
  // The outer pointer is shared by the handlers below, and the inner one is swapped with each
  // answer. It starts with an empty list, so changing a filter before the first answer is
  // harmless.
  const auto latest = std::make_shared<std::shared_ptr<const Holdings>>(std::make_shared<Holdings>());
  const auto reload = [&page, latest] { reloadCharacterItems(page, *latest); };
  const auto views = make<RadioGroup>();
  for (const char* id : {"list", "grid"}) views->addWidget(page.find("listFilter").find(id));
  // Chosen before selectionChanged is connected, so this first choice does not trigger a reload.
  views->selectWidget(views->firstWidget());

  connect(&page, views->selectionChanged, reload);
  connect(&page, page.find("search").textChanged, reload);
  for (const auto& place : kPlaces) connect(&page, page.find("filters").find(place.first).checkChanged, reload);
  connect(&page, Session::heard<event::CharacterItems>(), [latest, reload](const event::CharacterItems& summary) {
    *latest = std::make_shared<Holdings>(holdingsOf(summary));
    reload();
  });
}

}  // namespace qn::game_cyclopedia
