// What scripts, the template and the layout know the module by.

#include "engine/toolkit/input_router.h"
#include "modules/game_npctrade/dialog_side.h"
#include "modules/game_npctrade/keywords.h"
#include "modules/game_npctrade/legacy_window.h"
#include "modules/game_npctrade/npc_trade.h"
#include "modules/game_npctrade/trade_side.h"

namespace qn {

using namespace game_npctrade;

namespace {

using Self = NpcTrade;
using Text = const std::string&;

// The template reads one of these as widthConsole, the larger while the trade side is open.
constexpr int kDefaultConsoleWidth = 395, kTradeConsoleWidth = 600;

/// An item or an item's id. None for anything else.
Ref<Item> itemOf(const Value& given) {
  // The number is rounded to a whole one, and it must fit 16 bits, since the cast keeps no more.
  if (given.isNumber()) return make<Item>(ItemData{static_cast<std::uint16_t>(roundToWhole(given.number()))});
  return dynamic_cast<Item*>(given.object());
}

// What is no item counts as 0 pieces, so a script gets a number back whatever it passes.
std::int64_t sellQuantityOf(Self& self, const Value& given) {
  const Ref<Item> item = itemOf(given);
  return item ? self.getSellQuantity(*item) : 0;
}

/// Scripts leave texts among the ids.
void sellAllBut(Self& self, const Value& first, const Value& second) {
  // There are two ways to call this: with the exceptions alone, or with the delay first and the
  // exceptions second. A table or list in first place decides for the former, so sellAll({10, 20})
  // sells at once without 10 and 20, and sellAll(true, {10}) sells with the delay without 10.
  const bool isList = first.isTable() || first.isList();
  const Value given = (isList ? first : second).plain();
  std::vector<std::uint16_t> exceptions;
  const auto add = [&](const Value& id) {
    // The range is checked before the cast, because 65546 would otherwise wrap to 10 and keep the
    // wrong ware from being sold.
    if (id.isNumber() && id.number() >= 0 && id.number() <= UINT16_MAX)
      exceptions.push_back(std::uint16_t(id.number()));
  };
  // Ids are taken from both the list part and the named part, so {10, a = 20} excepts 10 and 20.
  // The names themselves do not matter.
  for (const Value& id : given.list()) add(id);
  for (const auto& [name, id] : given.record()) add(id);
  // A list in first place is not a delay, so it must not be read as a true value here.
  self.sellAll(!isList && first.isTrue(), exceptions);
}

}  // namespace

// The class is put together once, at the first call, and later calls return the same object. The
// three helpers take the description by value, add their share and hand it on, from the dialog
// side through the trade side to the legacy window. A new operation goes to the helper whose part
// of the interface it calls, or into this chain if it serves both interfaces.
Class& NpcTrade::type() {
  static Class c = withLegacyWindow(withTradeSide(
      withDialogSide(Class::of<Self>("NpcTrade", Controller::type())
                         .operation("isTrading", &Self::isTrading)
                         .operation("getSellItems", &Self::getSellItems)
                         .operation("getBuyItems", &Self::getBuyItems)
                         .operation("getSellQuantity", &sellQuantityOf)
                         .operation("canTradeItem",
                                    [](Self& self, const Value& given) {
                                      // A table is read as a complete entry and needs no search.
                                      // Otherwise an item or id is looked up in the current offer.
                                      if (given.isTable() || given.isRecord())
                                        return self.canTradeItem(fromValue<TradeEntry>(given));
                                      const Ref<Item> item = itemOf(given);
                                      // The search goes through the sell list before the buy list,
                                      // so a ware in both is judged by its sell entry. What is not
                                      // on offer gives null and thus false.
                                      const TradeEntry* entry = item ? self.wares_.lists.find(*item) : nullptr;
                                      return entry && self.canTradeItem(*entry);
                                    })
                         .operation("sellAll", &sellAllBut)
                         .operation("stopSelling", &Self::stopSelling)
                         .operation("closeNpcTrade", &Self::closeNpcTrade)
                         .operation("isLegacyMode", &Self::isLegacyMode)
                         .operation("onCloseNpcTrade", &Self::onCloseNpcTrade)
                         .operation("refreshPlayerGoods", &Self::refreshPlayerGoods)
                         .operation("getEquippedImbuedCount",
                                    [](Self& self, std::uint16_t id) { return self.wares_.goods.imbuedCount(id); })
                         .property("controllerNpcTrader", [](Self& self) { return &self; })
                         .property("BUY", [](Self&) { return int{Buy}; })
                         .property("SELL", [](Self&) { return int{Sell}; }))));
  return c;
}

// What the template of the NPC window reads and calls for the talk. Most of it goes straight
// through dialog_, and widthConsole asks trade_, neither with a check for null. Both sides must
// therefore exist when these are used, which is not so in a game with the legacy window.
Class NpcTrade::withDialogSide(Class described) {
  return std::move(described)
      .property("creatureName", [](Self& self) { return self.dialog_->creatureName(); })
      .property("buttons", [](Self& self) { return self.dialog_->buttons(); })
      .property("chatMode", [](Self&) { return DialogSide::isChatOn() ? tr("Chat On") : tr("Chat Off"); })
      .property("widthConsole",
                [](Self& self) { return self.trade_->isOpen() ? kTradeConsoleWidth : kDefaultConsoleWidth; })
      .operation("onNpcChatWindow",
                 [](Self& self, std::optional<event::NpcChatWindow> data) {
                   // Called without data, this leaves the talk as it is.
                   if (data) self.onNpcChatWindow(*data);
                 })
      .operation("initNpcWindow",
                 [](Self& self, Creature* npc, std::optional<std::vector<event::NpcButton>> buttons) {
                   // Missing buttons are passed on as an empty list, so initNpcWindow has one case
                   // less to tell apart.
                   self.initNpcWindow(npc, buttons.value_or(std::vector<event::NpcButton>()));
                 })
      .operation("onNpcTalk", [](Self& self, Text name, const Value& /*level*/, MessageMode mode,
                                 Text text) { self.dialog_->onNpcTalk(name, mode, text); })
      .operation("onConsoleTextClicked",
                 [](Self&, const Value& first, const Value& second) {
                   if (InputRouter::the().isSecondPress()) return;  // that would answer the next question, unread
                   // The word may come as first or as second argument. The first is taken if it is
                   // a text, whatever the second holds.
                   DialogSide::say((first.isText() ? first : second).text());
                 })
      .operation("toggleChatMode", [](Self& self) { self.dialog_->toggleChatMode(); })
      .operation("getIconClip", [](Self&, int id) { return getIconClip(id); })
      .operation("leave", &Self::leave);
}

// What the template reads and calls for the trade, passed through trade_ under the same condition
// as for the dialog side. The three option switches share one toggle, which gets a pointer to the
// flag it has to turn. A mode other than Sell is taken as Buy.
Class NpcTrade::withTradeSide(Class described) {
  using Flags = TradeSide::Flags;
  return std::move(described)
      .property("isTradeOpen", [](Self& self) { return self.trade_->isOpen(); })
      .property("tradeMode", [](Self& self) { return int{self.trade_->mode()}; })
      .property("tradeItems", [](Self& self) { return self.trade_->shownItems(); })
      .property(
          "selectedItem",
          [](Self& self) { return self.trade_->selectedItem() ? toValue(*self.trade_->selectedItem()) : Value(); })
      .property("amount", [](Self& self) { return self.trade_->amount(); })
      .property("totalPrice", [](Self& self) { return self.trade_->totalPrice(); })
      .property("totalWeight", [](Self& self) { return self.trade_->totalWeight(); })
      .property("ignoreCapacity", [](Self& self) { return self.trade_->flags().ignoreCapacity; })
      .property("buyWithBackpack", [](Self& self) { return self.trade_->flags().buyWithBackpack; })
      .property("ignoreEquipped", [](Self& self) { return self.trade_->flags().ignoreEquipped; })
      .operation("getPlayerMoney", [](Self& self) { return self.trade_->playerMoney(); })
      .operation("setTradeMode", [](Self& self, int mode) { self.trade_->setTradeMode(mode == Sell ? Sell : Buy); })
      .operation("filterTradeList", [](Self& self, Text search) { self.trade_->filterTradeList(search); })
      .operation("clearSearch", [](Self& self) { self.trade_->clearSearch(); })
      .operation(
          "setSortBy",
          [](Self& self, Text key) {
            // An unknown key falls back to the order by name.
            self.trade_->setSortBy(key == "price" ? SortKey::Price : key == "weight" ? SortKey::Weight : SortKey::Name);
          })
      .operation("updateAmount",
                 [](Self& self, const Value& amount) {
                   // A script may pass nothing or a text here, which counts as 1, and a fraction
                   // is rounded to a whole amount.
                   self.trade_->updateAmount(amount.isNumber() ? roundToWhole(amount.number()) : 1);
                 })
      .operation("onAmountScrollBarChange",
                 [](Self& self, std::int64_t value) { self.trade_->onAmountScrollBarChange(value); })
      .operation("onAmountInputChange", [](Self& self) { self.trade_->onAmountInputChange(); })
      .operation("executeTrade", [](Self& self) { self.trade_->executeTrade(); })
      .operation("onOptionsClick", [](Self& self) { self.trade_->onOptionsClick(); })
      .operation("toggleIgnoreCapacity", [](Self& self) { self.trade_->toggle(&Flags::ignoreCapacity); })
      .operation("toggleBuyWithBackpack", [](Self& self) { self.trade_->toggle(&Flags::buyWithBackpack); })
      .operation("toggleIgnoreEquipped", [](Self& self) { self.trade_->toggle(&Flags::ignoreEquipped); });
}

// Operations of the legacy window, which need legacy_ to exist and so belong to games in legacy
// mode. The switches take a plain Value and ask whether it is true, so a script may leave the
// argument out.
Class NpcTrade::withLegacyWindow(Class described) {
  return std::move(described)
      .operation("onTradeClick", [](Self& self) { self.legacy_->onTradeClick(); })
      .operation("setCurrency", [](Self& self, Text currency,
                                   const Value& decimal) { self.legacy_->setCurrency(currency, decimal.isTrue()); })
      .operation("setShowWeight", [](Self& self, const Value& on) { self.legacy_->setShowWeight(on.isTrue()); })
      .operation("setShowYourCapacity",
                 [](Self& self, const Value& on) { self.legacy_->setShowYourCapacity(on.isTrue()); });
}

}  // namespace qn
