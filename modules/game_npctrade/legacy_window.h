#pragma once

#include "modules/game_npctrade/trade_rules.h"
#include "modules/modulelib/controller.h"

namespace qn {
class ItemView;
class ListView;
class RadioGroup;
class ScrollBar;
}  // namespace qn

namespace qn::game_npctrade {

/// The trade window of older versions, whose talk stays in the chat. It is made when it is first needed, and keeps its
/// check boxes from trade to trade and from game to game.
class LegacyWindow {
 public:
  LegacyWindow(Controller& module, TradeState& wares);
  ~LegacyWindow();
  void destroy();

  /// The lists are new. It shows a turn later, when the player's goods have followed them.
  void onOpenNpcTrade(const event::OpenNpcTrade& offer);
  void show();
  void raise() { window().raise(); }
  void hide();
  bool isShown() const { return window_ && window_->isShown(); }
  void forgetItems();
  void refreshPlayerGoods();

  bool ignoresEquipped() const { return !window_ || isTicked("ignoreEquipped"); }
  bool canTradeItem(const TradeEntry& entry) const { return canTradeItem(entry, terms()); }
  void showButtons();
  void onTradeClick();
  void sellAll(const std::vector<std::uint16_t>& exceptions) const;
  /// All that the search lets through.
  void sellFound() const;

  /// Amounts of a decimal currency are hundredths.
  void setCurrency(const std::string& currency, bool isDecimal);
  void setShowWeight(bool on);
  void setShowYourCapacity(bool on);

 private:
  bool isFound(const TradeEntry& entry) const;
  /// What decides whether an entry can be traded, read from the window once for all of them.
  struct Terms {
    bool withBackpack = false, ignoreCapacity = false, ignoreEquipped = true;
  };
  Terms terms() const;
  bool canTradeItem(const TradeEntry& entry, const Terms& terms) const;
  std::uint64_t getItemPrice(const TradeEntry& entry, std::int64_t amount, const Terms& terms) const;
  std::string formatCurrency(std::uint64_t amount) const;

  Widget& window();
  void build();
  bool isTicked(const char* id) const { return window_->find(id).isChecked(); }
  ListView& list() const;
  ScrollBar& quantity() const;
  const std::vector<TradeEntry>& entries() const { return wares_.lists.of(mode_); }
  const TradeEntry* selectedItem() const;

  void onTradeTypeChange(TradeMode mode);
  void showControls();
  void refreshTradeItems();
  void listAnew();
  void fillBox(Widget& box, std::size_t at) const;
  void onItemBoxChecked();
  void refreshItem();
  void onQuantityValueChange();
  void checkSellAllTooltip();
  bool itemPopup(const ItemView& view, Point at, MouseButton button);

  Controller& module_;
  TradeState& wares_;
  Weak<Widget> window_;
  Ref<RadioGroup> tabs_;
  Ref<Event> showing_;
  TradeMode mode_ = Buy;
  // Positions among the entries
  std::vector<std::size_t> shown_;
  std::optional<std::size_t> selected_;
  std::optional<std::string> currency_;         // none: gold
  std::optional<std::string> tradersCurrency_;  // in its place, as long as he is the trader
  bool isDecimal_ = false, showsWeight_ = true, showsCapacity_ = true;
  bool cancelNextRelease_ = false;
  bool canSellAll_ = false;
  bool isUpdating_ = false;  // the list's changes meanwhile are not the player's input
};

}  // namespace qn::game_npctrade
