/*
 * Keeps the standing offers of the market, a history of ended ones and price figures for each
 * item, tier and side, in one kept state that the methods reach through book(). The first call of
 * book() fills an empty market with invented offers. Accepting, cancelling and expiry change the
 * standing offers and write to the history through remember, while onBrowse filters copies of the
 * lists and sends them to a player. No gold or pieces move here; that is left to the callers.
 */
#include "practice/topics/market_book.h"

#include <fmt/format.h>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "practice/topics/depots.h"
#include "practice/weapon.h"
#include "rules/market_rules.h"

namespace qn::practice {

/// The accepted offers of one side of one item.
struct MarketTrades {
  std::uint16_t itemId = 0;
  std::uint8_t tier = 0;
  bool isSale = false;
  event::MarketStatistics figures;
};
DESCRIBE(MarketTrades, itemId, tier, isSale, figures)

struct KeptMarket {
  static constexpr const char* kKeptAs = "market";
  // Stays 0 until the market has been filled, which book() takes as the sign to do so. Offers and
  // history share this count.
  std::uint32_t lastCounter = 0;
  std::vector<MarketOffer> offers, history;
  std::vector<MarketTrades> trades;
};
DESCRIBE(KeptMarket, lastCounter, offers, history, trades)

namespace {

constexpr std::uint32_t kHour = 3600, kLifetime = 30 * 24 * kHour;
constexpr std::size_t kLongestHistory = 1000;

std::uint32_t now() { return static_cast<std::uint32_t>(unixTime()); }

void countTrade(KeptMarket& book, const MarketOffer& offer) {
  auto found = std::ranges::find_if(book.trades, [&](const MarketTrades& each) {
    return each.itemId == offer.itemId && each.tier == offer.tier && each.isSale == offer.isSale;
  });
  // lowest starts at the first price, because a minimum taken from 0 would stay 0. The insertion
  // may move the elements, so found is set anew.
  if (found == book.trades.end())
    found = book.trades.insert(found, {offer.itemId, offer.tier, offer.isSale, {.lowest = offer.price}});
  event::MarketStatistics& figures = found->figures;
  // A trade counts once whatever its amount, with the price of one piece: trades at 100 and 140
  // give 2 transactions, a total of 240, highest 140 and lowest 100.
  ++figures.transactions;
  figures.totalPrice += offer.price;
  figures.highest = std::max(figures.highest, offer.price);
  figures.lowest = std::min(figures.lowest, offer.price);
}

// A record gets the time at which it is written and a counter of its own, since one offer can
// leave several records when it is accepted in parts.
void remember(KeptMarket& book, MarketOffer offer, MarketOffer::State state) {
  offer.state = state;
  offer.timestamp = now();
  offer.counter = ++book.lastCounter;
  book.history.push_back(std::move(offer));
  if (book.history.size() > kLongestHistory) book.history.erase(book.history.begin());
}

// How it begins

constexpr std::uint16_t kBusiestItem = 236;
constexpr const char* kFirstDealer = "Rowan";
constexpr const char* kStrangers[] = {"Ansgar",    "Bryn of the Moor",  "Cedany", "Dorran",    "Elspeth",
                                      "Anonymous", "Fenwick the Elder", "Gisla",  "Hob Tanner"};

/// The nth best of its side.
MarketOffer strangersOffer(const ThingType& type, bool isSale, int nth, std::uint32_t counter) {
  // With a worth of 1000 the gap is 11 for the best and 22 for the next, so sales ask 1011 and
  // 1022 and purchases bid 989 and 978. A purchase bids at least 1, provided that worth is not 0;
  // fill lets in no such kind.
  const std::uint64_t worth = type.record().meanPrice, gap = (worth / 100 + 1) * static_cast<std::uint64_t>(nth + 1);
  const int lots = static_cast<int>(counter * 7 % 9) + 1;
  const int amount = type.id() == kCoinItem                ? lots * kCoinLot
                     : type.has(ThingAttribute::Stackable) ? lots * 10
                                                           : lots / 4 + 1;
  // The end falls in the second half of the lifetime, 15 to 30 days from now, and differs with the
  // counter.
  return {.timestamp = now() + kLifetime - counter * 1237 % (kLifetime / 2),
          .counter = counter,
          .isSale = isSale,
          .itemId = static_cast<std::uint16_t>(type.id()),
          .amount = static_cast<std::uint16_t>(amount),
          .price = isSale ? worth + gap : worth - std::min(gap, worth - 1),
          .holder = kStrangers[counter % std::size(kStrangers)]};
}

void fill(KeptMarket& book, const ThingTypes& types, const Character* dealer) {
  std::vector<const ThingType*> wanted;
  for (const ThingType* type : types.itemTypes(ThingCategory::Item, ThingAttribute::Market)) {
    const bool isStackable = type->has(ThingAttribute::Stackable);
    if (isTraded(*type) && type->record().meanPrice >= (isStackable ? 50 : 1000)) wanted.push_back(type);
  }
  for (const ThingType* type : wanted)
    for (const bool isSale : {false, true})
      for (int nth = 0; nth < (type->id() == kBusiestItem ? 40 : 2); ++nth) {
        book.offers.push_back(strangersOffer(*type, isSale, nth, ++book.lastCounter));
        countTrade(book, book.offers.back());
      }

  // His own lists are long enough to scroll.
  constexpr std::size_t kStanding = 20, kEnded = 24;
  // Without a dealer the loop does not run. The first 20 rounds give standing offers and the next
  // 24 ended ones.
  for (std::size_t each = 0; dealer && each < std::min(kStanding + kEnded, wanted.size()); ++each) {
    MarketOffer offer = strangersOffer(*wanted[wanted.size() - 1 - each], each % 5 != 0, 3, ++book.lastCounter);
    offer.holderId = dealer->id;
    offer.holder = dealer->name;
    if (each >= kStanding) {
      offer.state = static_cast<MarketOffer::State>(MarketOffer::Cancelled + each % 3);
      // The first ended offer lies 24 * 7 = 168 hours back and the last 7, so the history runs
      // from old to new, as onBrowse expects.
      offer.timestamp = now() - static_cast<std::uint32_t>(kStanding + kEnded - each) * 7 * kHour;
    }
    (each < kStanding ? book.offers : book.history).push_back(std::move(offer));
  }
}

// Details

Ordered<std::uint8_t, std::string> detailsOf(const ThingType& type, int tier) {
  // The place in the list is the bit: a restrictVocation of 5 has bits 0 and 2 set and reads as
  // knights, sorcerers.
  constexpr const char* kVocations[] = {"knights", "paladins", "sorcerers", "druids", "monks"};
  constexpr const char* kWeapons[] = {"fist", "club", "axe", "sword", "wand", "", "", "bow", "thrown", "crossbow"};
  const auto figure = [](int number) { return number > 0 ? std::to_string(number) : ""; };
  const Equipment& equipment = type.equipment();
  const MarketData market = type.marketData();
  std::vector<std::string> vocations;
  for (std::size_t bit = 0; bit < std::size(kVocations); ++bit)
    if (market.restrictVocation >> bit & 1) vocations.emplace_back(kVocations[bit]);
  std::string weapon =
      isWeapon(equipment) && equipment.weaponType < std::size(kWeapons) ? kWeapons[equipment.weaponType] : "";
  if (!weapon.empty()) weapon += type.has(ThingAttribute::TwoHanded) ? ", two-handed" : ", one-handed";
  return {{1, figure(equipment.armor)},
          {2, figure(equipment.attack)},
          {3, figure(type.record().capacity)},
          {4, figure(equipment.defense)},
          {5, type.description()},
          {8, figure(market.requiredLevel)},
          {10, join(vocations, ", ")},
          {14, weapon},
          {15, fmt::format("{:.2f} oz", type.record().weight / double{Item::kOunce})},
          {22, figure(equipment.classification)},
          {23, figure(tier)}};
}

}  // namespace

KeptMarket& MarketBook::book() {
  KeptMarket& book = game().state<KeptMarket>();
  if (book.lastCounter == 0) fill(book, game().land().types(), game().characters().named(kFirstDealer));
  return book;
}

void MarketBook::add(MarketOffer offer) {
  // In a standing offer the timestamp is its end; in the history remember sets it to the time at
  // which the record was made.
  offer.timestamp = now() + kLifetime;
  offer.counter = ++book().lastCounter;
  book().offers.push_back(std::move(offer));
}

MarketOffer MarketBook::find(std::uint32_t timestamp, std::uint32_t counter) {
  const auto found = std::ranges::find(book().offers, counter, &MarketOffer::counter);
  // The counter alone finds the offer, but a renewed one has another timestamp, so a request that
  // rests on the old one is refused.
  if (found == book().offers.end() || found->timestamp != timestamp)
    throw Refusal("This offer does not exist any more.");
  return *found;
}

std::size_t MarketBook::countOf(const Player& player) {
  return static_cast<std::size_t>(std::ranges::count(book().offers, player.id(), &MarketOffer::holderId));
}

MarketOffer MarketBook::accept(const MarketOffer& offer, std::uint16_t amount, const Player& by) {
  MarketOffer traded = offer;
  traded.amount = amount;
  countTrade(book(), traded);
  if (traded.holderId != 0) remember(book(), traded, MarketOffer::Accepted);
  // The second record is the accepter's, so it shows the other side: accepting a sale is a
  // purchase to him. The figures above were counted under the side of the offer.
  traded.isSale = !offer.isSale;
  traded.holderId = by.id();
  traded.holder = by.name();
  remember(book(), traded, MarketOffer::Accepted);

  MarketOffer left = offer;
  left.amount -= amount;
  std::ranges::replace_if(
      book().offers, [&](const MarketOffer& each) { return each.counter == left.counter; }, left);
  std::erase_if(book().offers, [](const MarketOffer& each) { return each.amount == 0; });
  return left;
}

MarketOffer MarketBook::cancel(const MarketOffer& offer) {
  // offer must not refer into the book's own list, as it is read again after the erase.
  remember(book(), offer, MarketOffer::Cancelled);
  std::erase_if(book().offers, [&](const MarketOffer& each) { return each.counter == offer.counter; });
  MarketOffer gone = offer;
  gone.amount = 0;
  gone.state = MarketOffer::Cancelled;
  return gone;
}

std::vector<MarketOffer> MarketBook::takeExpired() {
  std::vector<MarketOffer> expired;
  // Looks for the state without book(), which would fill the market just to search it.
  if (!game().findState<KeptMarket>()) return expired;
  std::erase_if(book().offers, [&](MarketOffer& offer) {
    // An offer without a holder is renewed by whole lifetimes: if it ended 70 days ago, three
    // steps of 30 days bring its end 20 days ahead.
    if (offer.timestamp > now()) return false;
    if (offer.holderId != 0) return expired.push_back(offer), true;
    while (offer.timestamp <= now()) offer.timestamp += kLifetime;
    return false;
  });
  for (const MarketOffer& offer : expired) remember(book(), offer, MarketOffer::Expired);
  return expired;
}

void MarketBook::send(Player& player, const event::MarketBrowse& answer, const std::vector<MarketOffer>& offers) {
  for (const MarketOffer& offer : offers)
    player.send(event::MarketReadOffer{offer.isSale, offer.amount, offer.counter, offer.itemId, offer.holder,
                                       offer.price, offer.state, offer.timestamp,
                                       static_cast<std::uint8_t>(answer.kind), offer.tier});
  player.send(answer);
}

void MarketBook::onBrowse(Player& player, const request::BrowseMarket& browse) {
  std::vector<MarketOffer> offers = browse.kind == History ? book().history : book().offers;
  if (browse.kind == History || browse.kind == OwnOffers) {
    std::erase_if(offers, [&](const MarketOffer& offer) { return offer.holderId != player.id(); });
    std::ranges::reverse(offers);  // the newest first
    return send(player, {browse.kind}, offers);
  }
  const ThingType* type = game().land().types().thingType(browse.itemId);
  if (browse.kind != ItemOffers || !type) return;
  std::erase_if(offers,
                [&](const MarketOffer& offer) { return offer.itemId != browse.itemId || offer.tier != browse.tier; });
  // The best first: the cheapest to buy from, the dearest to sell to.
  std::ranges::stable_sort(offers, {},
                           [](const MarketOffer& offer) { return offer.isSale ? offer.price : ~offer.price; });
  // In the sorting, ~price turns the order round for purchases, so 120 comes before 100. As it is
  // a huge number, sales come ahead of purchases, and equal prices on one side stay in the order
  // in which they were added.
  send(player, {browse.kind, browse.itemId, browse.tier}, offers);

  event::MarketDetail detail{.itemId = browse.itemId, .details = detailsOf(*type, browse.tier), .tier = browse.tier};
  // countTrade keeps one record for an item, tier and side, so sale and purchase get at most one
  // entry each.
  for (const MarketTrades& trades : book().trades)
    if (trades.itemId == browse.itemId && trades.tier == browse.tier)
      (trades.isSale ? detail.sale : detail.purchase).push_back(trades.figures);
  player.send(detail);
}

TOPIC(market_book, MarketBook)

}  // namespace qn::practice
