// Trading on the market, at a locker. An offer holds the gold or the pieces that it promises.

#include "engine/base/clock.h"
#include "practice/topics/belongings.h"
#include "practice/topics/depots.h"
#include "practice/topics/item_wear.h"
#include "practice/topics/market_book.h"
#include "practice/topics/money.h"
#include "rules/market_rules.h"

namespace qn::practice {
namespace {

constexpr std::size_t kMostOffers = 100;     // of one character
constexpr int kBetweenExpirations = 60'000;  // milliseconds
constexpr ResourceType kCoins = ResourceType::TransferableCoins;

/// For those who were away when their offer was accepted.
struct OwedCoins {
  static constexpr const char* kKeptAs = "owedCoins";
  // Keyed by character id; the coins of several offers add up in one entry until his next login.
  std::map<std::uint32_t, std::uint64_t> byCharacter;
};
DESCRIBE(OwedCoins, byCharacter)

void collectWares(const Ref<Item>& container, std::vector<Place>& wares) {
  // Goes into containers at any depth. Coins are left out, since Money keeps their balance.
  for (const Ref<Item>& item : container->contents()) {
    if (isTraded(*item) && item->id() != kCoinItem) wares.push_back({.container = container, .item = item});
    collectWares(item, wares);
  }
}

// Checks requests and moves gold and pieces, while MarketBook keeps the offers themselves. What an
// offer promises is taken when it is made, so accepting or cancelling it later needs nothing more
// from its holder.
class Market : public Topic {
  void start() override {
    hear(&Market::answer<request::CreateMarketOffer, &Market::onCreate>);
    hear(&Market::answer<request::AcceptMarketOffer, &Market::onAccept>);
    hear(&Market::answer<request::CancelMarketOffer, &Market::onCancel>);
    game().usingItem.add([this](Player& player, const Place& place) {
      if (place.item->id() != Depots::kMarket) return false;
      sendEntry(player);
      return true;
    });
  }

  void login(Player& player) override {
    if (!game().findState<OwedCoins>()) return;
    // extract takes the entry out of the map, so the coins are paid out once.
    if (const auto owed = game().state<OwedCoins>().byCharacter.extract(player.id()))
      topic<Money>().add(player, kCoins, owed.mapped());
  }

  void tick() override {
    // The time starts at 0, so the first tick already looks for expired offers; after that it
    // happens once a minute.
    if (clockMillis() < nextExpirations_) return;
    nextExpirations_ = clockMillis() + kBetweenExpirations;
    for (const MarketOffer& offer : book().takeExpired()) giveBack(offer);
  }

  /// The market has a message mode of its own for refusals.
  template <class Request, void (Market::*handler)(Player&, const Request&)>
  void answer(Player& player, const Request& request) {
    try {
      // This stands inside the try so that its refusal, too, is told as a market error.
      topic<Depots>().requireLocker(player);
      (this->*handler)(player, request);
    } catch (const Refusal& refusal) {
      player.tell(MessageMode::MarketError, refusal.what());
    }
  }

  MarketBook& book() const { return topic<MarketBook>(); }

  // Pieces

  std::vector<Place> waresOf(Player& player) const {
    std::vector<Place> wares;
    collectWares(topic<Depots>().inbox(player), wares);
    collectWares(topic<Depots>().chest(player), wares);
    return wares;
  }

  /// By id and tier: in his chest, his inbox and his stash.
  std::map<std::pair<std::uint16_t, std::uint8_t>, std::uint32_t> stockOf(Player& player) const {
    std::map<std::pair<std::uint16_t, std::uint8_t>, std::uint32_t> stock;
    for (const Place& ware : waresOf(player))
      stock[{ware.item->id(), tierOf(*ware.item)}] += static_cast<std::uint32_t>(ware.item->count());
    // The stash knows no tiers, so its pieces count as tier 0.
    for (const auto& [id, count] : topic<Depots>().stash(player))
      if (id != kCoinItem) stock[{id, 0}] += count;
    return stock;
  }

  void sendEntry(Player& player) const {
    event::MarketEnter enter{.offerCount = static_cast<std::uint16_t>(book().countOf(player)),
                             .balance = player.money(),
                             .vocation = player.vocation()};
    for (const auto& [kind, count] : stockOf(player)) enter.depot.push_back({kind.first, {kind.second}, count});
    player.send(enter);
  }

  void requirePieces(Player& player, const MarketOffer& offer, std::uint32_t amount) const {
    const std::uint64_t owned = offer.itemId == kCoinItem ? topic<Money>().balance(player, kCoins)
                                                          : stockOf(player)[{offer.itemId, offer.tier}];
    if (owned < amount) throw Refusal("You do not have so many of these in your depot.");
  }

  // Expects that requirePieces has passed for the same amount. With 30 pieces wanted, 20 in the
  // chest and 15 in the stash, the chest gives its 20 and the stash keeps 5.
  void takePieces(Player& player, const MarketOffer& offer, int amount) const {
    if (offer.itemId == kCoinItem) return topic<Money>().spend(player, kCoins, static_cast<std::uint64_t>(amount));
    for (const Place& ware : waresOf(player)) {
      if (amount == 0 || ware.item->id() != offer.itemId || tierOf(*ware.item) != offer.tier) continue;
      const int pieces = std::min(amount, ware.item->count());
      topic<Belongings>().take(player, ware, pieces);
      amount -= pieces;
    }
    Depots::Stash& stash = topic<Depots>().stash(player);
    // What remains here can only be of tier 0, because stockOf counts stashed pieces under no
    // other tier. An entry that reaches 0 is erased.
    if (amount > 0 && (stash[offer.itemId] -= static_cast<std::uint32_t>(amount)) == 0) stash.erase(offer.itemId);
  }

  void givePieces(std::uint32_t characterId, const MarketOffer& offer, int amount) const {
    // Id 0 belongs to the invented offers: pieces given to them just vanish.
    if (characterId == 0) return;
    // Coins go to his balance if he is in the game, or wait in OwedCoins for his next login.
    if (offer.itemId == kCoinItem) {
      if (Creature* playing = game().creature(characterId))
        topic<Money>().add(needed(playing->player()), kCoins, static_cast<std::uint64_t>(amount));
      else
        game().state<OwedCoins>().byCharacter[characterId] += static_cast<std::uint64_t>(amount);
      return;
    }
    std::vector<KeptItem> items;
    // Pieces that stack come in piles of at most kFullStack, and the last pile takes the rest. The
    // loop relies on a new item having a count of at least 1.
    while (amount > 0) {
      const Ref<Item> item = game().newItem(offer.itemId);
      if (item->isStackable()) item->setCount(std::min(amount, Item::kFullStack));
      if (offer.tier > 0) item->state<Wear>().tier = offer.tier;
      amount -= item->count();
      items.push_back(item->kept());
    }
    topic<Depots>().deliver(characterId, items);
  }

  /// What an offer has held.
  void giveBack(const MarketOffer& offer) const {
    // Uses the amount still open: a purchase of 10 at 500 gold with 4 already accepted gives back
    // 6 * 500 = 3000. The fee is not returned.
    if (offer.isSale)
      givePieces(offer.holderId, offer, offer.amount);
    else
      topic<Money>().credit(offer.holderId, offer.price * offer.amount);
  }

  // Requests

  static void requireAmount(std::uint16_t itemId, int amount, int most) {
    if (amount == 0 || amount > most) throw Refusal("That amount cannot be traded.");
    if (itemId == kCoinItem && amount % kCoinLot != 0) throw Refusal("Coins are traded in lots of 25.");
  }

  void onCreate(Player& player, const request::CreateMarketOffer& create) {
    const ThingType* type = game().land().types().thingType(create.itemId);
    // A type of 1 is a sale and 0 a purchase. A tier above 0 needs an item kind with a
    // classification.
    if (!type || !isTraded(*type) || create.type > 1 || (create.tier > 0 && type->equipment().classification == 0))
      throw Refusal("That cannot be traded here.");
    requireAmount(create.itemId, create.amount, mostPiecesInOffer(type->has(ThingAttribute::Stackable)));
    if (create.price == 0 || create.price > kHighestPiecePrice) throw Refusal("That price cannot be asked.");
    if (book().countOf(player) >= kMostOffers) throw Refusal("You have too many offers already.");

    const MarketOffer offer{.isSale = create.type == 1,
                            .itemId = create.itemId,
                            .amount = create.amount,
                            .tier = create.tier,
                            .price = create.price,
                            .holderId = player.id(),
                            .holder = create.anonymous ? "Anonymous" : player.name()};
    const auto fee = static_cast<std::uint64_t>(marketFee(static_cast<std::int64_t>(offer.price), offer.amount));
    // The pieces are checked before the fee is paid and taken after it, so neither a lack of
    // pieces nor a failed payment leaves one of the two taken alone.
    if (offer.isSale) requirePieces(player, offer, offer.amount);
    // A purchase of 10 at 500 gold holds 5000 from now on, on top of the fee; a sale pays the fee
    // alone.
    topic<Money>().pay(player, offer.isSale ? fee : fee + offer.price * offer.amount);
    if (offer.isSale) takePieces(player, offer, offer.amount);
    book().add(offer);
    sendEntry(player);
  }

  void onAccept(Player& player, const request::AcceptMarketOffer& accept) {
    const MarketOffer offer = book().find(accept.timestamp, accept.counter);
    if (offer.holderId == player.id()) throw Refusal("You cannot accept your own offer.");
    requireAmount(offer.itemId, accept.amount, offer.amount);
    const std::uint64_t gold = offer.price * accept.amount;
    if (offer.isSale) {
      topic<Money>().pay(player, gold);
    } else {
      requirePieces(player, offer, accept.amount);
      takePieces(player, offer, accept.amount);
    }
    // The pieces go to the side that buys and the gold to the side that sells. One of the two was
    // already taken from the holder when the offer was made.
    givePieces(offer.isSale ? player.id() : offer.holderId, offer, accept.amount);
    topic<Money>().credit(offer.isSale ? offer.holderId : player.id(), gold);
    // An offer of 100 with 30 accepted comes back with 70; at 0 it has left the book, yet it is
    // still sent to the player.
    const MarketOffer left = book().accept(offer, accept.amount, player);
    sendEntry(player);
    MarketBook::send(player, {MarketBook::ItemOffers, offer.itemId, offer.tier}, {left});
  }

  void onCancel(Player& player, const request::CancelMarketOffer& cancel) {
    const MarketOffer offer = book().find(cancel.timestamp, cancel.counter);
    if (offer.holderId != player.id()) throw Refusal("This is not your offer.");
    giveBack(offer);
    const MarketOffer gone = book().cancel(offer);
    sendEntry(player);
    MarketBook::send(player, {MarketBook::OwnOffers}, {gone});
  }

  std::int64_t nextExpirations_ = 0;
};

}  // namespace

TOPIC(market, Market)

}  // namespace qn::practice
