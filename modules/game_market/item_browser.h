#pragma once

#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "modules/game_market/market_state.h"

namespace qn::game_market {

/// The left half of the market page: categories, search and filters, and the list of items that they leave.
class ItemBrowser {
 public:
  /// `selectionChanged` runs when the state's selected item has become another, or none, before it is browsed.
  ItemBrowser(Object* owner, Widget& contentPanel, MarketState& state, std::function<void()> selectionChanged);

  /// What is chosen.
  struct Choice {
    Filters filters;
    int category = 0;  // 0: none, and the search counts
    std::string search;
    std::optional<Ware> item;
  };
  Choice choice() const;
  void choose(const Choice& choice);

  /// As the market opens: no category, no search, no class and no tier.
  void reset();
  /// Lists what the search field names, from all categories.
  void onSearchItem();
  /// Lists one item in all its tiers, and selects the lowest.
  void onShowRedirect(const ThingType& item);
  /// Empties the search field and the list.
  void onClearSearch(bool clearHands);
  void onClearHandFilter();
  void clearItems() { showItems({}); }

  /// A filter button that was checked so until now, or a combo box and the position of its option, from 1.
  void onSortMarketFields(const std::string& id, const Value& state);
  void toggleShowLockerOnly(bool checked);
  /// Any class, and tier 0.
  void resetClassAndTier();
  /// The player's stock has changed.
  void refresh();

 private:
  struct Row {
    Ref<ThingType> type;
    std::uint8_t tier = 0;

    Ware ware() const { return {static_cast<std::uint16_t>(type->id()), tier}; }
    int key() const { return type->id() << 8 | tier; }
  };

  void onSelectChildCategory();
  void onSelectChildItem();
  void leaveCategory();
  /// Lists the category or the search again. The item stays selected if it is still there.
  void listAgain();
  /// Those that pass the filters, and whose name holds the search in lower case.
  void addPassing(int category, std::string_view search, std::vector<Row>& rows) const;
  void showItems(std::vector<Row> rows);
  void fillRow(Widget& row, const Row& item) const;
  void showSelectedItem();
  void showFilters();
  void offerClassesAndTiers(bool classes, bool tiers);

  Weak<Object> owner_;  // a list that a script has moved elsewhere may outlive it
  Widget& panel_;
  MarketState& state_;
  Filters& filters_;
  std::function<void()> selectionChanged_;
  ListView &categories_, &items_;
  Widget &search_, &potionsButton_;
  ComboBox &classes_, &tiers_;
  bool isFillingOptions_ = false;  // changes of the combo boxes meanwhile are not the player's input
};

}  // namespace qn::game_market
