#pragma once

#include "modules/game_npctrade/trade_rules.h"
#include "modules/modulelib/controller.h"

namespace qn {
class ListView;
}

namespace qn::game_npctrade {

/// The styles of the NPC window's rows and lines.
void importRowStyles();

/// The trade in the NPC window, which is the module's view. Order, search and flags last for one trade.
class TradeSide {
 public:
  struct Flags {
    bool ignoreCapacity = false, buyWithBackpack = false, ignoreEquipped = true;
  };

  TradeSide(Controller& module, TradeState& wares) : module_(module), wares_(wares) {}
  void connectWindow();

  /// The lists are new: a trade begins, or goes on with them.
  void onOpenNpcTrade(std::optional<std::uint16_t> currencyId, const std::optional<std::string>& currencyName,
                      const TradeLists& before);
  void close();
  bool isOpen() const { return isOpen_; }
  void refreshPlayerGoods();
  std::uint64_t playerMoney() const;
  bool canTradeItem(const TradeEntry& entry) const;

  TradeMode mode() const { return mode_; }
  void setTradeMode(TradeMode mode);
  void filterTradeList(const std::string& search);
  void clearSearch();
  void setSortBy(SortKey key);
  std::vector<TradeEntry> shownItems() const;
  const TradeEntry* selectedItem() const;

  std::int64_t amount() const { return isNoneTyped_ ? 0 : amount_; }
  /// As near to this as the selected entry allows.
  void updateAmount(std::int64_t wanted);
  void onAmountScrollBarChange(std::int64_t value);
  void onAmountInputChange();
  std::uint64_t totalPrice() const;
  std::string totalWeight() const;
  void executeTrade();
  void showButton();

  const Flags& flags() const { return flags_; }
  void toggle(bool Flags::*flag);
  void onOptionsClick();

 private:
  bool isShown() const { return isOpen_ && module_.hasUi(); }
  const std::vector<TradeEntry>& entries() const { return wares_.lists.of(mode_); }
  std::int64_t sellQuantity(const TradeEntry& entry) const;
  std::uint64_t priceOf(const TradeEntry& entry, std::int64_t amount) const;
  Widget& widget(std::string_view selector) const { return needed(module_.findWidget(selector)); }
  ListView& list() const;

  void updateListSource();
  void keepSelected(const TradeLists& before);
  /// What was chosen stays chosen. If that is not listed any more, the first one is, or none.
  void updateList(bool takesFirst = true);
  void fillRow(Widget& row, std::size_t at) const;
  void selectTradeItem(std::optional<std::size_t> at);
  void bringAmountNear(std::int64_t wanted);
  void showItemMenu(Point at) const;

  Controller& module_;
  TradeState& wares_;
  bool isOpen_ = false;
  // The player has done something, or the lists have come anew: goods that change no longer move the rows that he sees.
  bool isBegun_ = false;
  std::uint16_t currencyId_ = 0;
  TradeMode mode_ = Buy;
  std::string searchText_;
  SortKey sortBy_ = SortKey::Name;
  Flags flags_;
  // Positions among the entries
  std::vector<std::size_t> byName_, shown_;
  std::optional<std::size_t> selected_;
  std::int64_t amount_ = 0;
  bool isNoneTyped_ = false;  // the field is empty or says 0, and the player may be about to write the rest
  bool isUpdating_ = false;   // the controls' changes meanwhile are not the player's input
};

}  // namespace qn::game_npctrade
