// The market as scripts and its layout know it.

#include "engine/script/script_host.h"
#include "modules/game_market/market.h"
#include "modules/game_market/market_window.h"
#include "modules/game_market/wording.h"

namespace qn {

using namespace game_market;
using View = MarketWindow::View;

namespace {

using Tier = std::optional<std::uint8_t>;

// The names by which scripts ask for weapon groups; part() searches this table and gives the group
// as a number.
constexpr std::pair<const char*, WeaponGroup> kGroupNames[] = {
    {"MarketCategoryWeaponsAmmo", WeaponsAmmo},     {"MarketCategoryWeaponsAxes", WeaponsAxes},
    {"MarketCategoryWeaponsClubs", WeaponsClubs},   {"MarketCategoryWeaponsDistance", WeaponsDistance},
    {"MarketCategoryWeaponsSwords", WeaponsSwords}, {"MarketCategoryWeaponsWands", WeaponsWands},
    {"MarketCategoryWeaponsAll", WeaponsAll},       {"MarketCategoryFistWeapons", WeaponsFist}};

/// Each entry is {id, count}, {id, tier, count}, or a record as the session's signal gives it.
std::vector<Stock::Entry> stockOf(const std::optional<List>& items) {
  std::vector<Stock::Entry> entries;
  // A missing list is treated as an empty one and yields no entries.
  for (const Value& item : items.value_or(List())) {
    const Value entry = item.plain();
    const List& numbers = entry.list();
    if (entry.isRecord()) {
      const auto named = fromValue<event::DepotItem>(entry);
      // The tier is read from the record as an optional of its own, since an entry tells a missing
      // tier from tier 0.
      entries.push_back({named.itemId, fromValue<Tier>(entry.record().get("tier")), named.count});
    } else if (numbers.size() == 2 || numbers.size() == 3) {
      // The count is the last number in both forms. {3031, 5} becomes 5 pieces without a tier,
      // {3031, 2, 5} becomes 5 pieces of tier 2. Lists of another length are skipped.
      entries.push_back({fromValue<std::uint16_t>(numbers.front()),
                         numbers.size() == 3 ? fromValue<Tier>(numbers[1]) : Tier(),
                         fromValue<std::uint32_t>(numbers.back())});
    }
  }
  return entries;
}

/// Each record is a list of six numbers, or has their names.
std::vector<event::MarketStatistics> statisticsOf(const std::optional<List>& records) {
  std::vector<event::MarketStatistics> all;
  for (const Value& record : records.value_or(List())) {
    // Anything that is not a list is converted by its field names.
    if (!record.plain().isList()) {
      all.push_back(fromValue<event::MarketStatistics>(record));
      continue;
    }
    auto numbers = fromValue<std::vector<std::uint64_t>>(record);
    // A short list is filled up with zeros and a long one cut, so the indices below always exist.
    // The first two numbers are not taken over: {1, 7, 12, 6000, 700, 300} gives {0, 0, 12, 6000,
    // 700, 300}.
    numbers.resize(6);
    all.push_back({0, 0, static_cast<std::uint32_t>(numbers[2]), numbers[3], numbers[4], numbers[5]});
  }
  return all;
}

// Works in two ways, depending on the target. A table is extended in place, while a string is left
// alone and a coloured version is returned.
Value setStringColor(const Value& target, std::optional<std::string> text, std::optional<std::string> color) {
  if (target.isNone()) return "";
  if (target.isTable()) {
    // The appending is done by a small script, so that the piece ends up in the caller's own
    // table. The text Buy with the colour red adds the piece {Buy, red}; a missing text or colour
    // leaves its place empty.
    const auto append = ScriptHost::the().compile("local list, piece = ... list[#list + 1] = piece", "setStringColor");
    const Value arguments[] = {target, "{" + text.value_or("") + ", " + color.value_or("") + "}"};
    return needed(append.function.get()).call(arguments);
  }
  // Unless both text and colour are given, the target comes back unchanged.
  return text && color ? Value(withColoredPart(fromValue<std::string>(target), *text, *color)) : target;
}

/// As the arrow keys do.
template <int step>
void moveSelection(ListView& list) {
  // Does nothing while no row is selected. There is no wrapping at the end of the list: with 5
  // rows and index 4, a step of 1 gives 5, which is not below count(), so the selection stays.
  const ListView::Index from = list.selectedIndex();
  if (from && *from + step < list.count()) list.select(*from + step);
}

/// What needs no window.
const Record& plainFunctions() {
  using Text = std::optional<std::string>;
  using Number = std::optional<std::int64_t>;
  // Built at the first call and never deleted, so the callables are not destroyed while the
  // program shuts down.
  static const auto* functions = new Record{
      {"sendMarketAction", toCallable([](MarketRequest action, std::optional<std::uint16_t> itemId, Tier tier) {
         // Without an item id the request carries no ware, and a given tier is ignored. An id
         // without a tier means tier 0.
         sendMarketAction(action, itemId ? std::optional(Ware{*itemId, tier.value_or(0)}) : std::nullopt);
       })},
      {"sendMarketLeave", toCallable(sendMarketLeave)},
      {"sendMarketAcceptOffer", toCallable(sendMarketAcceptOffer)},
      {"sendMarketCreateOffer", toCallable([](MarketAction type, std::uint16_t itemId, Tier tier, std::uint16_t amount,
                                              std::uint64_t price, const Value& anonymous) {
         // Scripts may pass a number here. In Lua 0 counts as true, so it is excluded explicitly
         // and means not anonymous.
         sendMarketCreateOffer(type, {itemId, tier.value_or(0)}, amount, price,
                               anonymous.isTrue() && anonymous != Value(0));
       })},
      {"sendMarketCancelOffer", toCallable(sendMarketCancelOffer)},
      {"getTransferableQuendCoins", toCallable(getTransferableQuendCoins)},
      {"getTotalMoney", toCallable(getTotalMoney)},
      {"convertGold", toCallable([](Number amount, bool showSign) {
         // Lives until the function returns, so that scripts get the English form whatever
         // language the player uses.
         const InEnglish forScripts;
         return convertGold(amount.value_or(0), showSign);
       })},
      {"convertLongGold",
       toCallable([](const Value& amount) { return convertLongGold(toNumber(amount.asText()).value_or(0)); })},
      {"matchText",
       toCallable([](Text text, Text search) { return text && search && containsIgnoringCase(*text, *search); })},
      {"setStringColor", toCallable(setStringColor)},
      {"getCoinStepValue", toCallable([](Number amount) { return getCoinStepValue(amount.value_or(0)); })},
      {"focusPrevItemWidget", toCallable(moveSelection<-1>)},
      {"focusNextItemWidget", toCallable(moveSelection<1>)},
      {"focusPrevSellLabel", toCallable(moveSelection<-1>)},
      {"focusNextSellLabel", toCallable(moveSelection<1>)},
      {"focusPrevBuyLabel", toCallable(moveSelection<-1>)},
      {"focusNextBuyLabel", toCallable(moveSelection<1>)},
      {"translateWheelVocation", toCallable(translateWheelVocation)},
  };
  return *functions;
}

}  // namespace

// Resolves a name in order: the window, the tables of wording, the weapon groups, the operations
// that need the window, and last the plain functions. A name added to an earlier step hides the
// same name in a later one.
Value Market::part(Name name) const {
  const std::string_view wanted = name.text();
  // Asks hasUi() instead of calling window(), because reading the name must neither build a window
  // nor throw outside a game.
  if (wanted == "marketWindow") return hasUi() ? Value(&ui()) : Value();
  if (wanted == "MarketDetailNames") return List(detailNames().begin(), detailNames().end());
  if (wanted == "MarketSellStatus" || wanted == "MarketBuyStatus") {
    // A map keeps the keys starting at 0, where a Lua list would start at 1. Each text gets the
    // number of those before it, so the first has key 0 and the second key 1. Selling and buying
    // share the same texts.
    std::map<std::size_t, std::string> states;
    for (const char* text : kOfferStates) states.emplace(states.size(), text);
    return toValue(states);
  }
  for (const auto& [known, group] : kGroupNames)
    if (wanted == known) return static_cast<int>(group);

  // Scripts can keep the callables made below for longer than the market lives, so these hold it
  // weakly. The window is looked up at each call and not now, as it may be rebuilt in between. The
  // const_cast is needed because part() is const and window() may build.
  const auto parts = [self = Weak<Market>(const_cast<Market*>(this))]() -> MarketWindow& { return self->window(); };
  if (wanted == "MarketHistory")
    return Record{{"onParseMarketHistory", toCallable([parts](Offers buy, Offers sell) {
                     // The offers come from the script's own arguments and not from those gathered
                     // in the visit.
                     parts().history.onParseMarketHistory({std::move(buy), std::move(sell)});
                   })}};
  if (wanted == "MarketOwnOffers")
    return Record{
        {"onParseMyOffers", toCallable([parts](Offers buy, Offers sell) {
           parts().ownOffers.onParseMyOffers({std::move(buy), std::move(sell)});
         })},
        {"cancelMarketOffer", toCallable([parts](bool selling) { parts().ownOffers.cancelMarketOffer(selling); })}};
  // onInit() also comes through here when it publishes matchText as a global.
  return plainFunctions().get(wanted);
}

// Describes the market to scripts once, on the first call. Most operations are thin wrappers: an
// unnamed Value parameter takes up the place of an argument that the market does not need, and an
// optional tier falls back to 0. Operations that go through window() build it when there is none
// and throw outside a game, whereas hide and isOpen can be called at any time.
Class& Market::type() {
  static Class c =
      Class::of<Market>("Market", Controller::type())
          // The window
          .operation("onMarketEnter",
                     [](Market& market, std::optional<List> items) { market.onMarketEnter(stockOf(items)); })
          .operation("isOpen", &Market::isOpen)
          .operation("show", &Market::show)
          .operation("hide", &Market::hide)
          .operation("closeMarket", &Market::hide)
          .operation("toggle", &Market::toggle)
          .operation("detailsButton", [](Market& market) { market.window().setView(View::Details); })
          .operation("offersButton", [](Market& market) { market.window().setView(View::Offers); })
          .operation("myOffersButton",
                     [](Market& market, Widget& button) { market.window().myOffersButton(button.id()); })
          .operation("buyPoints", &Market::buyPoints)
          .operation("openStorePotions", &Market::openStorePotions)
          // What the server says
          .operation("onMarketErrorMessage",
                     [](Market& market, Value, std::string text) { market.onMarketErrorMessage(text); })
          .operation("onResourcesBalanceChange",
                     [](Market& market, Value, Value, ResourceType kind) { market.onResourcesBalanceChange(kind); })
          .operation("onParseStoreGetCoin", &Market::onParseStoreGetCoin)
          .operation("onMarketReadOffer",
                     [](Market& market, std::uint8_t action, std::uint16_t amount, std::uint32_t counter,
                        std::uint16_t itemId, std::string holder, std::uint64_t price, std::uint8_t state,
                        std::uint32_t timestamp, std::uint8_t var, Tier tier) {
                       // The event is filled by position, so this order has to follow its fields.
                       // The script's arguments come in the same order, with the tier last.
                       market.onMarketReadOffer(
                           {action, amount, counter, itemId, holder, price, state, timestamp, var, tier.value_or(0)});
                     })
          .operation("onMarketBrowse", [](Market& market) { market.window().onMarketBrowse({}); })
          .operation("onMarketDetail",
                     [](Market& market, std::uint16_t itemId, std::map<std::uint8_t, std::string> details,
                        std::optional<List> purchase, std::optional<List> sale, Tier tier) {
                       // Copying from the map puts the details in ascending order of their keys,
                       // whatever order the script gave them in.
                       market.window().onMarketDetail({itemId,
                                                       {details.begin(), details.end()},
                                                       statisticsOf(purchase),
                                                       statisticsOf(sale),
                                                       tier.value_or(0)});
                     })
          // Items
          .operation("configureList", [](Market& market) { market.state_.catalogue.configureList(); })
          .operation("getDepotItemCount",
                     [](Market& market, std::uint16_t itemId, Tier tier) {
                       // Returns coins for a coin ware that the depot does not list, and 0 for any
                       // other unlisted ware.
                       return market.state_.getDepotItemCount({itemId, tier.value_or(0)});
                     })
          .operation("getItemNameById",
                     [](Market& market, int itemId) {
                       // The catalogue is set up first, as a script may ask for a name before a
                       // window has done so. An id that the catalogue does not know gives an empty
                       // string.
                       market.state_.catalogue.configureList();
                       const ThingType* type = market.state_.catalogue.typeOf(itemId);
                       return type ? marketNameOf(*type) : std::string();
                     })
          .operation("checkSortMarketOptions",
                     [](Market& market, Record entry) {
                       // Level and vocation are needed for the filters, so without a local player
                       // the answer is false. The record must hold a thingType.
                       const LocalPlayer* player = session().localPlayer();
                       return player && checkSortMarketOptions(needed(fromValue<ThingType*>(entry.get("thingType"))),
                                                               market.state_.sortButtons, player->values().level,
                                                               player->vocation());
                     })
          .operation("onShowRedirect", &Market::onShowRedirect)
          .operation("onRedirect", &Market::onRedirect)
          .operation("onSearchItem", [](Market& market) { market.window().browser.onSearchItem(); })
          .operation("onClearSearch", [](Market& market, bool hands) { market.window().browser.onClearSearch(hands); })
          .operation("onClearHandFilter", [](Market& market) { market.window().browser.onClearHandFilter(); })
          .operation("onSortMarketFields",
                     [](Market& market, Widget& control, Value state) {
                       // The browser tells its controls apart by id, so the id is passed on
                       // instead of the widget.
                       market.window().browser.onSortMarketFields(control.id(), state);
                     })
          .operation("toggleShowLockerOnly",
                     [](Market& market, Value, bool checked) { market.window().browser.toggleShowLockerOnly(checked); })
          .operation("onClearMainMarket",
                     [](Market& market, bool cleanList) {
                       // The item list is emptied only on request, the offers in either case.
                       if (cleanList) market.window().browser.clearItems();
                       market.window().clearOffers();
                     })
          // Offers
          .operation("updateSellCount",
                     [](Market& market, Value, std::int64_t amount) { market.window().sellOffers.setAmount(amount); })
          .operation("updateBuyCount",
                     [](Market& market, Value, std::int64_t amount) { market.window().buyOffers.setAmount(amount); })
          .operation("onAcceptSellOffer", [](Market& market) { market.window().sellOffers.accept(); })
          .operation("onAcceptBuyOffer", [](Market& market) { market.window().buyOffers.accept(); })
          .operation("changeOfferType",
                     [](Market& market, Value, bool primary) {
                       // Scripts name the type by a flag: true stands for selling, false for
                       // buying.
                       market.window().form.changeOfferType(primary ? MarketAction::Sell : MarketAction::Buy);
                     })
          .operation("onPiecePriceEdit", [](Market& market) { market.window().form.onPiecePriceEdit(); })
          .operation("updateCreateCount",
                     [](Market& market, Value, std::int64_t amount) { market.window().form.setAmount(amount); })
          .operation("createMarketOffer", [](Market& market) { market.window().form.createMarketOffer(); });
  return c;
}

}  // namespace qn
