/*
 * Runs the trade in the NPC window: it turns the offered lists into sorted and filtered rows,
 * keeps one ware chosen with an amount that can be traded, and sends the purchase or sale. Rows
 * are positions among the entries of the current mode, so they must be counted anew when the lists
 * or the mode change. updateList rebuilds the rows and settles the choice, then bringAmountNear
 * fits the amount and writes the controls. Both set isUpdating_ meanwhile, so that the signals of
 * their own changes are not taken for input.
 */
#include "modules/game_npctrade/trade_side.h"

#include "engine/base/scoped_flag.h"
#include "engine/base/translation_marker.h"
#include "engine/protocol/messages/inspection.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/view/item_view.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/game_menu.h"
#include "modules/modulelib/payments.h"
#include "rules/npc_prices.h"

namespace qn::game_npctrade {
namespace {

constexpr const char* kDefaultCurrencyName = "Gold Coin";
constexpr Color kTradable{0xc0, 0xc0, 0xc0, 255}, kNotTradable{0x70, 0x70, 0x70, 255};

}  // namespace

void importRowStyles() {
  LayoutLoader& loader = LayoutLoader::the();
  if (loader.styleClass("NpcOfferRow").empty()) loader.importStyle("/game_npctrade/templates/npc_window_rows.qnui");
}

ListView& TradeSide::list() const { return module_.ui().find<ListView>("tradeListScroll"); }

void TradeSide::connectWindow() {
  // Selections that updateList makes are skipped here, since it stores the choice itself.
  connect(&module_, list().selectionChanged, [this] {
    const auto* at = list().selected<std::size_t>();
    if (!at || isUpdating_) return;
    isBegun_ = true;
    selectTradeItem(*at);
  });
  connect(&module_, list().menuRequested, [this](Point at) { showItemMenu(at); });
}

// The trade

void TradeSide::onOpenNpcTrade(std::optional<std::uint16_t> currencyId, const std::optional<std::string>& currencyName,
                               const TradeLists& before) {
  // isOpen_ must be set first, because isShown() depends on it and the steps below do nothing
  // without it.
  const bool isNew = !std::exchange(isOpen_, true);
  if (isNew || currencyId) currencyId_ = currencyId.value_or(kDefaultCurrencyId);
  if (isNew || currencyName) widget(".tradeCurrencyName").setText(currencyName.value_or(kDefaultCurrencyName));
  dynamic_cast<ItemView&>(widget(".tradeCurrencyIcon")).setItemId(currencyId_);
  // This comes before keepSelected, whose amount limit and prices depend on the flag. The options
  // menu offers the backpack only for the default currency.
  if (currencyId_ != kDefaultCurrencyId) flags_.buyWithBackpack = false;
  if (isNew) {
    // Order, flags and search are reset before setTradeMode, which builds the list from them.
    sortBy_ = SortKey::Name;
    flags_ = {};
    searchText_ = {};
    widget(".tradeSearchInput").setText({});
    // Selling comes first only when there is nothing to buy; if both lists are empty, the mode is
    // Buy.
    setTradeMode(wares_.lists.buy.empty() && !wares_.lists.sell.empty() ? Sell : Buy);
  } else {
    keepSelected(before);
  }
  // Must stay last, since setTradeMode sets the flag. A new trade has not begun, so goods that
  // arrive next may still sort the sell list anew.
  isBegun_ = !isNew;
}

void TradeSide::close() {
  isOpen_ = false;
  // Positions mean nothing without the lists in which they were counted. Order, search and flags
  // stay until a new trade resets them.
  byName_ = shown_ = {};
  selected_ = {};
  amount_ = 0;
}

void TradeSide::refreshPlayerGoods() {
  if (!isShown()) return;
  widget("#playerMoneyDisplay").setText(groupThousands(playerMoney()));
  // The order of the buy list does not depend on the player's goods, so its rows are just
  // refilled. The sell list is ordered by stock and is sorted again until the player has begun.
  mode_ == Buy || isBegun_ ? list().refresh() : updateList();
  // Unlike updateAmount, this leaves isNoneTyped_ alone, so a field that the player has just
  // emptied stays empty.
  bringAmountNear(amount_);
}

std::uint64_t TradeSide::playerMoney() const {
  const LocalPlayer* player = session().localPlayer();
  return wares_.goods.money().value_or(player ? player->totalMoney() : 0);
}

std::int64_t TradeSide::sellQuantity(const TradeEntry& entry) const {
  return wares_.goods.sellQuantity(*entry.ptr, flags_.ignoreEquipped);
}

bool TradeSide::canTradeItem(const TradeEntry& entry) const {
  // To buy, only the money for one piece counts, under the current backpack flag. Capacity limits
  // the amount later, in bringAmountNear.
  return mode_ == Buy ? playerMoney() >= priceOf(entry, 1) : sellQuantity(entry) > 0;
}

// The list

void TradeSide::setTradeMode(TradeMode mode) {
  if (!isShown()) return;
  isBegun_ = true;
  mode_ = mode;
  widget("#tabBuy").setEnabled(mode != Buy);
  widget("#tabSell").setEnabled(mode != Sell);
  widget("#toggleButton").setText(mode == Buy ? tr("Buy") : tr("Sell"));
  updateListSource();
}

void TradeSide::updateListSource() {
  // A position from the other mode's list would point at a different ware here. Without one,
  // updateList takes the first row.
  selected_ = {};
  byName_ = orderByName(entries());
  widget("#playerMoneyDisplay").setText(groupThousands(playerMoney()));
  updateList();
}

/// The lists have come anew, and the player may just be pressing the button.
void TradeSide::keepSelected(const TradeLists& before) {
  if (selected_) {
    // The old position is valid only in the old lists, so the ware is looked up there and then
    // searched for in the new ones. If it stood at 4 and now stands at 2, selected_ becomes 2,
    // even if its price has changed.
    const TradeEntry& chosen = before.of(mode_)[*selected_];
    const auto now = std::ranges::find_if(entries(), [&](const TradeEntry& each) { return isSameWare(each, chosen); });
    selected_ = now == entries().end() ? std::nullopt : std::optional(std::size_t(now - entries().begin()));
  }
  byName_ = orderByName(entries());
  // If the ware is gone, nothing is chosen in its place, so a click under way cannot trade another
  // one.
  updateList(false);
  bringAmountNear(amount_);
}

void TradeSide::filterTradeList(const std::string& search) {
  // The text is stored as it is compared, so the same search twice rebuilds nothing. While nothing
  // is shown, it is not stored at all.
  if (!isShown() || std::exchange(searchText_, search) == search) return;
  updateList();
  if (list().selectedIndex()) list().scrollTo(*list().selectedIndex());
}

void TradeSide::clearSearch() {
  if (isShown()) widget(".tradeSearchInput").setText({});
  filterTradeList({});
}

void TradeSide::setSortBy(SortKey key) {
  sortBy_ = key;
  if (!isShown()) return;
  updateList();
  if (list().selectedIndex()) list().scrollTo(*list().selectedIndex());  // what the button trades stays in sight
}

void TradeSide::updateList(bool takesFirst) {
  shown_.clear();
  // Matches are collected in name order, which sortTradeItems expects of its input.
  for (const std::size_t at : byName_)
    if (matchesSearch(entries()[at].name, searchText_)) shown_.push_back(at);
  std::vector<std::int64_t> quantities;
  // Quantities are indexed by entry and not by row, so entries that the search hides need theirs
  // too. To buy, the vector stays empty.
  if (mode_ == Sell)
    for (const TradeEntry& entry : entries()) quantities.push_back(sellQuantity(entry));
  sortTradeItems(shown_, entries(), sortBy_, quantities);

  const bool isListed = selected_ && std::ranges::count(shown_, *selected_) > 0;
  // With 5 pieces chosen and the stock fallen to 0, stays is false and amount_ is still 5, so
  // nothing gets chosen. If amount_ was 0 already, the first row may be taken.
  const bool stays = isListed && (mode_ == Buy || (amount_ > 0 && quantities[*selected_] > 0));
  // What was chosen can no longer be sold: then nothing is, since the next click must not sell something else.
  if (isListed && !stays && amount_ > 0) takesFirst = false;
  const auto first = takesFirst && !shown_.empty() ? std::optional(shown_.front()) : std::nullopt;
  const auto chosen = stays ? selected_ : first;
  {
    const CodeOwnerScope own(&module_);
    const ScopedFlag updating(isUpdating_);
    list().setItems(
        shown_, std::identity(), [this](Widget& row, std::size_t at) { fillRow(row, at); }, mode_, searchText_,
        sortBy_);
    list().selectKey(toValue(chosen));
  }
  // A ware that stays chosen is not selected again, as that would reset the amount that the player
  // has set.
  if (!stays) selectTradeItem(chosen);
}

void TradeSide::fillRow(Widget& row, std::size_t at) const {
  if (at >= entries().size()) return;  // the lists have changed, and their rows are not rebuilt yet
  const TradeEntry& entry = entries()[at];
  const std::int64_t stock = mode_ == Sell ? sellQuantity(entry) : 0;
  const std::string amount = groupThousands(entry.price);
  const std::string price = currencyId_ == kDefaultCurrencyId ? tr("%s gold", amount) : tr("Price %s", amount);
  row.find<ItemView>("item").setItem(entry.ptr.get());
  row.find("stock").setText(stock > 0 ? groupThousands(stock) : "");
  Widget &name = row.find("nameLabel"), &info = row.find("infoLabel");
  name.setText(entry.name);
  info.setText(fmt::format("{}, {} oz", price, groupThousands(entry.weight)));
  for (Widget* label : {&name, &info})
    label->change(&ComputedStyle::color, canTradeItem(entry) ? kTradable : kNotTradable);
}

std::vector<TradeEntry> TradeSide::shownItems() const {
  std::vector<TradeEntry> items;
  for (const std::size_t at : shown_) items.push_back(entries().at(at));
  return items;
}

// The lists are shared through wares_ and may be replaced before selected_ follows, hence the
// range check.
const TradeEntry* TradeSide::selectedItem() const {
  return selected_ && *selected_ < entries().size() ? &entries()[*selected_] : nullptr;
}

void TradeSide::selectTradeItem(std::optional<std::size_t> at) {
  selected_ = at;
  // A sale starts with the whole stock, a purchase with one piece. With nothing chosen, the 1 is
  // cut to 0.
  updateAmount(selectedItem() && mode_ == Sell ? sellQuantity(*selectedItem()) : 1);
}

void TradeSide::showItemMenu(Point at) const {
  if (!selectedItem()) return;
  // The options may run after the lists have changed, so they hold the item itself and not its
  // entry.
  const Ref<Item> item = selectedItem()->ptr;
  const auto menu = createGameMenu();
  menu->addOption(tr("Look"), [item] { look(*item); });
  menu->addOption(tr("Inspect"), [item] {
    session().send(request::InspectObject{InspectionType::Cyclopedia, item->id()});
  });
  menu->display(at);
}

// The amount

void TradeSide::updateAmount(std::int64_t wanted) {
  isNoneTyped_ = false;
  bringAmountNear(wanted);
}

void TradeSide::bringAmountNear(std::int64_t wanted) {
  if (!isShown()) return;
  const TradeEntry* entry = selectedItem();
  const std::int64_t most =
      !entry          ? 0
      : mode_ == Sell ? sellQuantity(*entry)
                      : mostToBuy(*entry, playerMoney(), freeCapacity(), flags_.ignoreCapacity, flags_.buyWithBackpack);
  // Keeps least from exceeding most, which std::clamp requires. With most at 100, a wanted 250
  // gives 100 and 0 gives 1; with most at 0, the amount is 0.
  const std::int64_t least = std::min<std::int64_t>(most, 1);
  amount_ = std::clamp(wanted, least, most);

  const ScopedFlag updating(isUpdating_);
  auto& bar = module_.ui().find<ScrollBar>("amountScrollBar");
  bar.setEnabled(entry);
  bar.setRange(static_cast<double>(least), static_cast<double>(most));
  if (bar.value() != amount_) bar.setValue(static_cast<double>(amount_));
  // Writing here would put a 1 into a field that the player has just emptied. Meanwhile amount_ is
  // 1 but amount() says 0, so the button is off and the total is 0.
  if (!isNoneTyped_) widget(".amount").setText(std::to_string(amount_));
  showButton();
  widget("#totalPrice").setText(groupThousands(totalPrice()));
  widget("#totalWeight").setText(groupThousands(totalWeight()) + " oz");
}

void TradeSide::onAmountScrollBarChange(std::int64_t value) {
  if (!isUpdating_) updateAmount(value);
}

void TradeSide::onAmountInputChange() {
  if (isUpdating_ || !isShown()) return;
  std::string digits = widget(".amount").text();
  // Anything but digits is dropped, so "1a5" counts as 15.
  std::erase_if(digits, [](char each) { return each < '0' || each > '9'; });
  const std::int64_t typed = roundToWhole(toNumber(digits).value_or(0));
  isNoneTyped_ = typed == 0;
  bringAmountNear(typed);
  const ScopedFlag updating(isUpdating_);
  // bringAmountNear has left the field alone, so the digits go back here: "x" becomes empty, while
  // "0" stays.
  if (isNoneTyped_) widget(".amount").setText(digits);
}

std::uint64_t TradeSide::priceOf(const TradeEntry& entry, std::int64_t amount) const {
  // The backpack flag may still be set after a change to Sell, where it must not add to the price.
  return purchasePrice(entry.price, static_cast<std::uint32_t>(amount), entry.ptr->has(ThingAttribute::Stackable),
                       mode_ == Buy && flags_.buyWithBackpack);
}

std::uint64_t TradeSide::totalPrice() const {
  return selectedItem() && amount() > 0 ? priceOf(*selectedItem(), amount()) : 0;
}

std::string TradeSide::totalWeight() const {
  return weightText(selectedItem() ? selectedItem()->weight * static_cast<double>(amount()) : 0);
}

void TradeSide::showButton() {
  // Payments are only asked here, not listened to, so this has to be called again when one opens
  // or closes.
  if (isShown()) widget("#toggleButton").setEnabled(amount() > 0 && !payments().isOpen());
}

void TradeSide::executeTrade() {
  const TradeEntry* entry = selectedItem();
  // amount() and not amount_, so that an emptied field trades nothing.
  if (!entry || amount() == 0) return;
  isBegun_ = true;
  if (mode_ == Buy)
    payments().send(purchaseOf(*entry->ptr, amount(), flags_.ignoreCapacity, flags_.buyWithBackpack));
  else
    payments().send(saleOf(*entry->ptr, amount(), flags_.ignoreEquipped));
}

// Options

void TradeSide::toggle(bool Flags::*flag) {
  flags_.*flag = !(flags_.*flag);
  // Sorting comes first because ignoreEquipped changes the stock; refreshPlayerGoods then fits the
  // amount to the new limits.
  if (isShown()) updateList();
  refreshPlayerGoods();
}

void TradeSide::onOptionsClick() {
  const auto menu = createGameMenu();
  // The menu's callbacks may run after the module is gone, so each checks this before it touches
  // the trade.
  const Weak<Object> alive = &module_;
  for (const auto& [text, key] : {std::pair{N_("Sort by Name"), SortKey::Name},
                                  {N_("Sort by Price"), SortKey::Price},
                                  {N_("Sort by Weight"), SortKey::Weight}})
    menu->addOption(tr(text), [this, alive, key = key] {
      if (alive) setSortBy(key);
    });
  menu->addSeparator();
  const auto addFlag = [&](const std::string& text, bool isChecked, bool Flags::*flag) {
    menu->addCheckBox(text, isChecked, [this, alive, flag](bool) {
      if (alive) toggle(flag);
    });
  };
  // The text says the opposite of the flag, so the box is ticked while ignoreEquipped is false.
  if (mode_ == Sell) addFlag(tr("Sell Equipped"), !flags_.ignoreEquipped, &Flags::ignoreEquipped);
  if (mode_ == Buy) addFlag(tr("Ignore Capacity"), flags_.ignoreCapacity, &Flags::ignoreCapacity);
  if (mode_ == Buy && currencyId_ == kDefaultCurrencyId)
    addFlag(tr("Buy with Backpack"), flags_.buyWithBackpack, &Flags::buyWithBackpack);
  menu->display();
}

}  // namespace qn::game_npctrade
