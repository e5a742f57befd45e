/*
 * Runs the separate trade window: two tabs over the lists in the shared TradeState, a search,
 * check boxes and a quantity bar. Changes to these lead to refreshPlayerGoods(), which picks the
 * rows and then settles the selection, its range and its price through refreshItem() and
 * onQuantityValueChange(). Rows and selection are positions in the current list, so they must be
 * cleared when the lists or the mode change; refreshTradeItems() does that. While payments() is
 * open, the trade buttons are disabled.
 */
#include "modules/game_npctrade/legacy_window.h"

#include "engine/base/scoped_flag.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/radio_group.h"
#include "engine/toolkit/library/scroll_bar.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/view/item_view.h"
#include "modules/game_npctrade/npc_trade.h"
#include "modules/game_npctrade/window_keys.h"
#include "modules/gamelib/amounts.h"
#include "modules/modulelib/game_menu.h"
#include "modules/modulelib/payments.h"
#include "rules/npc_prices.h"

namespace qn::game_npctrade {
namespace {

constexpr std::size_t kMostTooltipLines = 30;

std::string ounces(double weight) { return groupThousands(weightText(weight)) + " oz"; }

}  // namespace

LegacyWindow::LegacyWindow(Controller& module, TradeState& wares) : module_(module), wares_(wares) {}
LegacyWindow::~LegacyWindow() = default;

// The window

Widget& LegacyWindow::window() {
  // The window is held weakly, so it is built again if it has been destroyed since.
  if (!window_) build();
  return needed(window_.get());
}

void LegacyWindow::build() {
  const CodeOwnerScope own(&module_);
  const Ref<Widget> window = LayoutLoader::the().display("/game_npctrade/templates/npctrade_legacy");
  if (!window) throw std::runtime_error(Widget::failure());
  window_ = window;
  mode_ = Buy;
  tabs_ = make<RadioGroup>();
  for (const char* id : {"buyTab", "sellTab"}) tabs_->addWidget(window->find(id));
  // Selected before the signal is connected, so that building does not run onTradeTypeChange();
  // mode_ is set by hand above to match.
  tabs_->selectWidget(tabs_->firstWidget());
  connect(&module_, tabs_->selectionChanged, [this] { onTradeTypeChange(isTicked("sellTab") ? Sell : Buy); });
  for (const char* id : {"buyWithBackpack", "ignoreCapacity", "ignoreEquipped", "showAllItems"})
    connect(&module_, window->find(id).checkChanged, [this] { listAnew(); });
  connect(&module_, window->find("searchText").textChanged, [this] { listAnew(); });
  connect(&module_, window->find("sellAllButton").clicked, [this] { sellFound(); });
  connect(&module_, quantity().valueChanged, [this] { onQuantityValueChange(); });
  connect(&module_, list().selectionChanged, [this] { onItemBoxChecked(); });
  connect(&module_, list().rowCreated, [this](ListView&, Widget& box) {
    auto& view = box.find<ItemView>("item");
    connect(&module_, view.mouseReleased,
            [this, &view](Point at, MouseButton button) { return itemPopup(view, at, button); });
  });
  leaveKeysToGame(*window);
  showControls();
}

void LegacyWindow::destroy() {
  if (window_) window_->destroy();
}

ListView& LegacyWindow::list() const { return window_->find<ListView>("itemsPanel"); }
ScrollBar& LegacyWindow::quantity() const { return window_->find<ScrollBar>("quantityScroll"); }

void LegacyWindow::onOpenNpcTrade(const event::OpenNpcTrade& offer) {
  // A window that was closed starts with equipped things left out, whatever was chosen before; one
  // still open keeps the choice.
  if (!window().isShown()) window().find("ignoreEquipped").setChecked(true);
  const bool isInGold = offer.currencyId.value_or(kDefaultCurrencyId) == kDefaultCurrencyId;
  // Gold, also when no id is given, leaves this empty, and formatCurrency() then uses what
  // setCurrency() has set.
  tradersCurrency_ = isInGold ? std::nullopt : offer.currencyName;
  showControls();
  window_->find("searchText").setText({});
  // Clearing a search that is already empty changes nothing, and the old selection has to go in
  // either case.
  refreshTradeItems();
  showing_ = addEvent(module_.phase(), [this] { show(); });
}

void LegacyWindow::show() {
  // The game may have ended in the turn since the offer came.
  if (!session().isOnline()) return;
  // With nothing to buy, the window opens on the sell tab.
  Widget& tab = window().find(wares_.lists.buy.empty() ? "sellTab" : "buyTab");
  // Selecting the other tab refreshes through onTradeTypeChange(). A tab that is checked already
  // brings no such change, so the refresh is called here.
  tab.isChecked() ? refreshPlayerGoods() : tabs_->selectWidget(&tab);
  window().show();
  window().raise();
}

void LegacyWindow::hide() {
  // Otherwise a window closed in the same turn as its offer would still appear afterwards.
  if (showing_) std::exchange(showing_, nullptr)->cancel();
  if (window_) window_->hide();
}

void LegacyWindow::forgetItems() {
  cancelNextRelease_ = false;
  if (!window_) return;
  for (const char* id : {"buyWithBackpack", "ignoreCapacity"}) window_->find(id).setChecked(false);
  refreshTradeItems();
}

void LegacyWindow::onTradeTypeChange(TradeMode mode) {
  mode_ = mode;
  showControls();
  refreshTradeItems();
}

void LegacyWindow::showControls() {
  // Another module may set an option before the window exists; build() ends with this call and
  // applies it then.
  if (!window_) return;
  window_->find("tradeButton").setText(window_->find(mode_ == Buy ? "buyTab" : "sellTab").text());
  const std::pair<const char*, bool> controls[] = {{"buyWithBackpack", mode_ == Buy && !tradersCurrency_},
                                                   {"ignoreCapacity", mode_ == Buy && showsCapacity_},
                                                   {"ignoreEquipped", mode_ == Sell},
                                                   {"showAllItems", mode_ == Sell},
                                                   {"sellAllButton", mode_ == Sell},
                                                   {"weightDesc", showsWeight_},
                                                   {"weight", showsWeight_},
                                                   {"capacityDesc", showsCapacity_},
                                                   {"capacity", showsCapacity_}};
  for (const auto& [id, isShown] : controls) window_->find(id).setVisible(isShown);
}

// Rules

LegacyWindow::Terms LegacyWindow::terms() const {
  if (!window_) return {};
  // In a trade for another currency the box is hidden but may still be ticked, so the tick alone
  // does not decide.
  const bool withBackpack = !tradersCurrency_ && isTicked("buyWithBackpack");  // backpacks cost gold
  return {withBackpack, isTicked("ignoreCapacity"), isTicked("ignoreEquipped")};
}

std::uint64_t LegacyWindow::getItemPrice(const TradeEntry& entry, std::int64_t amount, const Terms& terms) const {
  // The tick for backpacks outlasts a change of tab, so the mode is checked as well.
  return purchasePrice(entry.price, static_cast<std::uint32_t>(amount), entry.ptr->has(ThingAttribute::Stackable),
                       mode_ == Buy && terms.withBackpack);
}

// Selling needs at least one piece that can be sold. Buying needs capacity and money for one
// piece, with its backpack where that is ticked; money that is not known yet counts as 0.
bool LegacyWindow::canTradeItem(const TradeEntry& entry, const Terms& terms) const {
  if (mode_ == Sell) return wares_.goods.sellQuantity(*entry.ptr, terms.ignoreEquipped) > 0;
  return (terms.ignoreCapacity || freeCapacity() >= entry.weight) &&
         wares_.goods.money().value_or(0) >= getItemPrice(entry, 1, terms);
}

std::string LegacyWindow::formatCurrency(std::uint64_t amount) const {
  // The trader's currency goes before the one from setCurrency(), and its amounts are not split
  // into hundredths.
  if (tradersCurrency_) return groupThousands(amount) + " " + *tradersCurrency_;
  // As a decimal currency, 12305 becomes 123.05 and 5 becomes 0.05.
  const std::string number =
      isDecimal_ ? groupThousands(fmt::format("{}.{:02}", amount / 100, amount % 100)) : groupThousands(amount);
  return currency_ ? number + " " + *currency_ : tr("%s gold", number);
}

// The boxes

void LegacyWindow::refreshTradeItems() {
  selected_ = {};
  listAnew();
  if (list().count() > 0) list().scrollTo(0);
}

// Forgets which rows were on show, so that those which no longer match disappear. The selection
// survives if its row is picked again and can still be traded.
void LegacyWindow::listAnew() {
  shown_.clear();
  refreshPlayerGoods();
}

bool LegacyWindow::isFound(const TradeEntry& entry) const {
  return matchesSearch(entry.name, window_->find("searchText").text());
}

void LegacyWindow::refreshPlayerGoods() {
  if (!window_) return;
  if (mode_ == Sell) checkSellAllTooltip();
  window_->find("money").setText(formatCurrency(wares_.goods.money().value_or(0)));
  window_->find("capacity").setText(ounces(freeCapacity()));

  const Terms now = terms();
  const std::string& search = window_->find("searchText").text();
  const bool showsAll = mode_ == Buy || isTicked("showAllItems");
  // The boxes that the player sees stay where they are, also when he has sold all of something.
  if (!isShown()) shown_.clear();
  // Rows already shown keep their order, and new ones join at the end: with entries 0 and 2 on
  // show and 1 now sellable, shown_ becomes 0, 2, 1.
  for (std::size_t at = 0; at < entries().size(); ++at)
    if (isFound(entries()[at]) && (showsAll || canTradeItem(entries()[at], now)) && std::ranges::count(shown_, at) == 0)
      shown_.push_back(at);
  // A row may stay on show when its item can no longer be traded, but it does not stay selected.
  if (!selectedItem() || !canTradeItem(*selectedItem(), now) || std::ranges::count(shown_, *selected_) == 0)
    selected_ = {};
  {
    const CodeOwnerScope own(&module_);
    const ScopedFlag updating(isUpdating_);
    list().setItems(
        shown_, std::identity(), [this](Widget& box, std::size_t at) { fillBox(box, at); }, search, showsAll);
    // Still under the flag, so that onItemBoxChecked() ignores this change, too.
    if (!selected_) list().select({});
  }
  refreshItem();
}

void LegacyWindow::fillBox(Widget& box, std::size_t at) const {
  if (at >= entries().size()) return;  // the lists have changed, and their boxes are not rebuilt yet
  const TradeEntry& entry = entries()[at];
  box.setText(entry.name + (showsWeight_ ? "\n" + ounces(entry.weight) : "") + "\n" + formatCurrency(entry.price));
  box.find<ItemView>("item").setItem(entry.ptr.get());
  // What cannot be traded now stays listed, but switched off.
  box.setOn(canTradeItem(entry));
}

bool LegacyWindow::itemPopup(const ItemView& view, Point at, MouseButton button) {
  const Ref<Item> item = view.item();
  if (std::exchange(cancelNextRelease_, false) || !item) return false;
  if (button == MouseButton::Right) {
    const auto menu = createGameMenu();
    menu->addOption(tr("Look"), [item] { look(*item); });
    menu->display(at);
    return true;
  }
  // Releasing left while right is still down means Look. The flag then swallows the release of the
  // right button that follows, which would otherwise open the menu as well.
  cancelNextRelease_ = button == MouseButton::Left && Window::the().isButtonPressed(MouseButton::Right);
  if (cancelNextRelease_) look(*item);
  return cancelNextRelease_;
}

// The selection

const TradeEntry* LegacyWindow::selectedItem() const {
  return selected_ && *selected_ < entries().size() ? &entries()[*selected_] : nullptr;
}

void LegacyWindow::onItemBoxChecked() {
  if (isUpdating_) return;
  const auto* at = list().selected<std::size_t>();
  // Choosing a row that cannot be traded counts as no selection, which disables the trade button.
  selected_ = at && canTradeItem(entries().at(*at)) ? std::optional(*at) : std::nullopt;
  refreshItem();
  // After refreshItem(), because that sets the range whose ends are used here: a sale starts at
  // the most, a purchase at the least.
  quantity().setValue(mode_ == Sell ? quantity().maximum() : quantity().minimum());
}

void LegacyWindow::refreshItem() {
  const TradeEntry* entry = selectedItem();
  const Terms now = terms();
  std::int64_t most = 0;
  if (entry && mode_ == Sell) most = std::min(mostToSell(), wares_.goods.sellQuantity(*entry->ptr, now.ignoreEquipped));
  // Three limits meet here: the money, the most that one purchase may have, and the free capacity.
  // Ignoring capacity is passed on as a weight of 0.
  if (entry && mode_ == Buy)
    most = affordablePieces(
        wares_.goods.money().value_or(0), entry->price, entry->ptr->has(ThingAttribute::Stackable), now.withBackpack,
        static_cast<std::uint32_t>(
            std::min(kMaxAmountNormal, piecesWithin(freeCapacity(), now.ignoreCapacity ? 0 : entry->weight))));
  window_->find("name").setText(entry ? entry->name : "");
  window_->find("setupPanel").setEnabled(entry);
  showButtons();
  // When nothing can be traded the range is 0 to 0, and onTradeClick() sends nothing for 0.
  quantity().setRange(most > 0 ? 1 : 0, static_cast<double>(most));
  // Called directly, because another item at the same amount needs new texts although the bar's
  // value has not changed.
  onQuantityValueChange();
}

void LegacyWindow::onQuantityValueChange() {
  const TradeEntry* entry = selectedItem();
  const std::int64_t amount = quantity().value();
  window_->find("amount").setText(entry ? std::to_string(amount) : "");
  window_->find("weight").setText(entry ? ounces(entry->weight * static_cast<double>(amount)) : "");
  window_->find("price").setText(entry ? formatCurrency(getItemPrice(*entry, amount, terms())) : "");
}

// Trading

void LegacyWindow::showButtons() {
  window_->find("tradeButton").setEnabled(selectedItem() && !payments().isOpen());
  window_->find("sellAllButton").setEnabled(canSellAll_ && !payments().isOpen());
}

void LegacyWindow::onTradeClick() {
  const TradeEntry* entry = selectedItem();
  // The button may be clicked with a selection whose range has shrunk to 0; that must not send a
  // trade.
  if (!entry || !window_ || quantity().value() == 0) return;
  const Terms now = terms();
  if (mode_ == Buy)
    payments().send(purchaseOf(*entry->ptr, quantity().value(), now.ignoreCapacity, now.withBackpack));
  else
    payments().send(saleOf(*entry->ptr, quantity().value(), now.ignoreEquipped));
}

void LegacyWindow::sellAll(const std::vector<std::uint16_t>& exceptions) const {
  if (payments().isOpen()) return;
  for (const std::uint16_t id : wares_.goods.ids()) {
    const auto item = make<Item>(ItemData{id});
    const std::int64_t pieces = wares_.goods.sellQuantity(*item, ignoresEquipped());
    // These go straight to the session. payments() is opened once, behind the whole batch, and
    // turns away a second call while it is open.
    if (pieces > 0 && std::ranges::count(exceptions, id) == 0) session().send(saleOf(*item, pieces, ignoresEquipped()));
  }
  payments().open();
}

// Turns the search around: entries of the sell list that do not match become the exceptions for
// sellAll().
void LegacyWindow::sellFound() const {
  std::vector<std::uint16_t> notFound;
  for (const TradeEntry& entry : wares_.lists.sell)
    if (!isFound(entry)) notFound.push_back(entry.ptr->id());
  sellAll(notFound);
}

// Runs with each refresh in sell mode, so the tooltip and canSellAll_ follow the goods, the search
// and the box for equipped things.
void LegacyWindow::checkSellAllTooltip() {
  const bool ignoreEquipped = ignoresEquipped();
  std::vector<bool> isListed(UINT16_MAX + 1);
  std::string text;
  std::size_t lines = 0;
  std::uint64_t total = 0;
  for (const TradeEntry& entry : wares_.lists.sell) {
    const auto pieces = static_cast<std::uint64_t>(wares_.goods.sellQuantity(*entry.ptr, ignoreEquipped));
    // An id listed twice stands for the same pieces, so it is counted once.
    if (pieces == 0 || isListed[entry.ptr->id()] || !isFound(entry)) continue;
    isListed[entry.ptr->id()] = true;
    // Added before the limit on lines is checked: with 35 kinds, 30 lines and the dots appear, but
    // the total covers all 35.
    total += pieces * entry.price;
    if (++lines <= kMostTooltipLines)
      text += fmt::format("{} {} ({})\n", groupThousands(pieces), entry.name, formatCurrency(pieces * entry.price));
  }
  if (lines > kMostTooltipLines) text += "...\n";
  Widget& button = window_->find("sellAllButton");
  button.setTooltip(lines > 0 ? Value(text + tr("Total: %s", formatCurrency(total))) : Value());
  canSellAll_ = lines > 0;
  showButtons();
}

// What other modules may set

void LegacyWindow::setCurrency(const std::string& currency, bool isDecimal) {
  currency_ = currency;
  isDecimal_ = isDecimal;
  // Money and prices are on show as finished texts, so they have to be made again.
  refreshPlayerGoods();
}

void LegacyWindow::setShowWeight(bool on) {
  showsWeight_ = on;
  showControls();
}

void LegacyWindow::setShowYourCapacity(bool on) {
  showsCapacity_ = on;
  showControls();
}

}  // namespace qn::game_npctrade
