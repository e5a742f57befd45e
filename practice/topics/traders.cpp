// Citizens who trade. What they sell and pay for stands in the game data.

#include <fmt/format.h>

#include "engine/protocol/messages/trade.h"
#include "practice/topics/belongings.h"
#include "practice/topics/citizens.h"
#include "practice/topics/imbuements.h"
#include "practice/topics/item_wear.h"
#include "practice/topics/money.h"
#include "practice/wording.h"
#include "rules/npc_prices.h"

namespace qn::practice {
namespace {

// Lets players buy from citizens and sell to them. open() turns what the game data say of a
// citizen into offers, which stay in the player's Dealing until close() empties it; looking,
// buying and selling are checked against these offers. A deal makes its own checks first, then
// takes one side and gives the other, and ends in tellDeal(). Money means gold or tokens,
// depending on the Dealing, and sendGoods() keeps the client informed of it and of what he could
// sell.
constexpr int kFirstWithImbuements = 1100;
constexpr std::uint16_t kBackpack = 2854;
// The lower limit is for goods that do not stack, where each piece becomes an item of its own.
constexpr std::uint32_t kMostPieces = 100, kMostStackedPieces = 10'000;  // of one purchase

/// He takes tokens in place of gold, from those whose clients can show that.
constexpr const char* kInnkeeper = "Tobin";
// In a deal in tokens, moneyOf() counts these, onBuy() takes them and onSell() hands them out.
constexpr std::uint16_t kToken = 22721;

// One for each player, and empty while he trades with nobody. The offers are found by item id, and
// toldGoods is what the client heard last.
struct Dealing {
  // Weak, as the citizen may vanish during the trade. It then still counts as set, which is how
  // tick() tells a lost trader from no trade at all.
  Weak<Creature> trader;
  bool isInTokens = false;
  std::map<std::uint16_t, event::NpcOffer> offers;
  Value toldGoods;
};

/// Calls `visit(item, isWorn)` for all that he has outside his purse.
void forBelongings(const Player& player, const std::function<void(const Item&, bool)>& visit) {
  // Takes itself as an argument in order to recurse. Only the outermost item counts as worn; what
  // lies inside it, however deep, does not.
  const auto enter = [&](const auto& self, const Item& item, bool isWorn) -> void {
    visit(item, isWorn);
    for (const Ref<Item>& inside : item.contents()) self(self, *inside, false);
  };
  for (const Ref<Item>& worn : player.worn)
    if (worn && worn != player.purse()) enter(enter, *worn, true);
}

/// Whether he would part with it: not when it is imbued or upgraded, or holds something.
bool isSpare(const Item& item) { return !isImbued(item) && tierOf(item) == 0 && item.contents().empty(); }

// Puts worn items last, so that whoever takes from the front touches the equipment only when the
// rest is used up. With a worn ring and two in a bag, the two come first. The pointers own
// nothing: use them before the items go.
std::vector<const Item*> spareItems(const Player& player, std::uint16_t id, bool withWorn) {
  std::vector<const Item*> items;
  forBelongings(player, [&](const Item& item, bool isWorn) {
    if (item.id() == id && isSpare(item) && (withWorn || !isWorn))
      items.insert(isWorn ? items.end() : items.begin(), &item);
  });
  return items;
}

// Counts pieces, not items: stacks of 60 and 25 make 85.
std::uint32_t piecesOf(const std::vector<const Item*>& items) {
  std::uint32_t pieces = 0;
  for (const Item* item : items) pieces += static_cast<std::uint32_t>(item->count());
  return pieces;
}

// Has no fields of its own: all that lasts between two calls is in the players' Dealing.
class Traders : public Topic {
  void start() override {
    hear(&Traders::onBuy);
    hear(&Traders::onSell);
    hear(&Traders::onLook);
    hear(&Traders::onClose);
    game().sayingToCitizen.add([this](Player& player, Creature& citizen, const std::string& text) {
      if (!citizen.citizen->trades || !hasWord(text, "trade")) return false;
      open(player, citizen);
      return true;
    });
  }

  // No trade outlives a login, and the client is not told, since for it none is open.
  void login(Player& player) override { player.state<Dealing>() = {}; }

  /// Goods and money change in many ways, and several times in one deal, so they are polled here.
  void tick() override {
    for (const Ref<Player>& player : game().players()) {
      const Weak<Creature>& trader = player->state<Dealing>().trader;
      if (!trader.wasSet()) continue;
      // The trade ends by itself when the citizen is gone or the conversation is over.
      trader&& Citizens::isTalking(*trader.get(), *player) ? sendGoods(*player) : close(*player);
    }
  }

  // Starts from a fresh Dealing, even if another trade was open, so no offers of an earlier trader
  // remain.
  void open(Player& player, Creature& trader) {
    const ThingTypes& types = game().land().types();
    Dealing& dealing = player.state<Dealing>() = {&trader};
    event::OpenNpcTrade trade;
    for (const ThingType* type : types.itemTypes(ThingCategory::Item, ThingAttribute::Pickupable))
      for (const NpcSale& sale : type->npcSales()) {
        if (sale.name != trader.name()) continue;
        const auto id = static_cast<std::uint16_t>(type->id());
        trade.rows.push_back({{id}, type->name(), type->record().weight, sale.salePrice, sale.buyPrice});
        // Keeps the very row that the client is shown, so that later deals use the prices he saw.
        dealing.offers[id] = trade.rows.back();
      }
    // Known only here, and needed before the answer and before sendGoods(), which counts tokens or
    // gold by it.
    dealing.isInTokens = trader.name() == kInnkeeper && player.dialect().has(Feature::GameNpcWindowRedesign);
    if (dealing.isInTokens) trade.currencyId = kToken, trade.currencyName = "Tavern Token";
    topic<Citizens>().answer(trader, player,
                             dealing.isInTokens ? "Have a look. I take {tokens} only." : "Have a look at my wares.");
    player.send(trade);
    sendGoods(player);
  }

  void onClose(Player& player, const request::CloseNpcTrade&) { close(player); }

  static void close(Player& player) {
    // Empties the Dealing before it looks at the old trader, so a second call finds none and sends
    // nothing.
    if (std::exchange(player.state<Dealing>(), {}).trader.wasSet()) player.send(event::CloseNpcTrade{});
  }

  // Tells his money and how many pieces of each ware he could sell; wares that the trader does not
  // buy are left out.
  void sendGoods(Player& player) {
    Dealing& dealing = player.state<Dealing>();
    std::map<std::uint16_t, std::uint32_t> counts;
    forBelongings(player, [&](const Item& item, bool isWorn) {
      // Clients subtract worn items, unless they know them to be imbued.
      const bool isCounted =
          isWorn ? !isImbued(item) || player.dialect().version < kFirstWithImbuements : isSpare(item);
      const auto offer = dealing.offers.find(item.id());
      if (isCounted && offer != dealing.offers.end() && offer->second.sellPrice > 0)
        counts[item.id()] += static_cast<std::uint32_t>(item.count());
    });
    event::PlayerGoods goods{moneyOf(player), {}};
    for (const auto& [id, count] : counts) goods.rows.push_back({{id}, count});
    const Value now = toValue(goods);
    // Remembers the new state and compares it with the old one in one go. Without this, every tick
    // would send the same list again.
    if (std::exchange(dealing.toldGoods, now) != now) player.send(goods);
  }

  // Without an open trade there are no offers, so this also refuses requests that come after the
  // window was closed.
  static event::NpcOffer offerFor(Player& player, const Goods& goods) {
    const Dealing& dealing = player.state<Dealing>();
    const auto offer = dealing.offers.find(goods.id);
    if (offer == dealing.offers.end()) throw Refusal("Nobody trades this with you.");
    return offer->second;
  }

  void onLook(Player& player, const request::InspectNpcItem& look) {
    // Weights are in hundredths of an ounce: 1850 is shown as 18.50.
    const event::NpcOffer offer = offerFor(player, look.item);
    player.tell(MessageMode::Look,
                fmt::format("You see {}.\nWeight: {:.2f} oz.", withArticle(offer.name), offer.weight / 100.0));
  }

  // Buying

  void onBuy(Player& player, const request::BuyFromNpc& buy) {
    const event::NpcOffer offer = offerFor(player, buy.item);
    const bool isStackable = game().newItem(buy.item.id)->isStackable();
    // A price of 0 means that the trader does not sell this; in onSell(), that he does not buy it.
    if (offer.buyPrice == 0 || buy.amount == 0 || buy.amount > (isStackable ? kMostStackedPieces : kMostPieces))
      throw Refusal("That is not possible.");
    // In a deal in tokens the wish for a backpack is ignored.
    const bool isPacked = buy.withBackpack && !player.state<Dealing>().isInTokens;
    const std::uint64_t price = purchasePrice(offer.buyPrice, buy.amount, isStackable, isPacked);
    if (price > moneyOf(player)) throw Refusal("You do not have enough money.");

    // The goods are made before he pays, because checkLoad() needs the real items, backpacks
    // included, and may still refuse.
    std::vector<Ref<Item>> items = newItems(buy.item.id, buy.amount);
    if (isPacked) items = packed(items);
    if (!buy.ignoreCapacity) checkLoad(player, items);
    // Takes from the same selection that moneyOf() counted, so the check of the price above
    // guarantees that there are enough.
    if (player.state<Dealing>().isInTokens)
      takeItems(player, spareItems(player, kToken, true), price);
    else
      topic<Money>().pay(player, price);
    for (const Ref<Item>& item : items) topic<Belongings>().give(player, item);
    tellDeal(player, "Bought", buy.amount, offer, price);
  }

  // Makes full stacks and one for the rest, or single items if they do not stack. Each round
  // subtracts what the last item holds; an amount of 0 gives an empty list.
  std::vector<Ref<Item>> newItems(std::uint16_t id, std::uint64_t amount) const {
    std::vector<Ref<Item>> items;
    for (; amount > 0; amount -= static_cast<std::uint64_t>(items.back()->count())) {
      items.push_back(game().newItem(id));
      if (items.back()->isStackable()) items.back()->setCount(int(std::min<std::uint64_t>(amount, Item::kFullStack)));
    }
    return items;
  }

  std::vector<Ref<Item>> packed(const std::vector<Ref<Item>>& items) const {
    std::vector<Ref<Item>> backpacks;
    for (const Ref<Item>& item : items) {
      // Starts a new backpack for the first item and whenever the last one is full. If one held
      // 20, then 45 items would need three: 20, 20 and 5.
      if (backpacks.empty() || backpacks.back()->contents().size() >= backpacks.back()->capacity())
        backpacks.push_back(game().newItem(kBackpack));
      backpacks.back()->add(item);
    }
    return backpacks;
  }

  // Needs at least one item, as the first stands for all when room is measured. That works because
  // they are all of one kind: the ware itself, or backpacks.
  static void checkLoad(const Player& player, const std::vector<Ref<Item>>& items) {
    std::int64_t weight = 0;
    for (const Ref<Item>& item : items) weight += item->weight();
    if (weight > player.freeCapacity()) throw Refusal("You do not have enough capacity.");
    int pieces = 0;
    for (const Ref<Item>& item : items) pieces += item->count();
    if (pieces > Belongings::piecesWithRoom(player, *items.front())) throw Refusal("There is not enough room.");
  }

  // Selling

  void onSell(Player& player, const request::SellToNpc& sell) {
    const event::NpcOffer offer = offerFor(player, sell.item);
    if (offer.sellPrice == 0 || sell.amount == 0) throw Refusal("That is not possible.");
    const std::vector<const Item*> items = spareItems(player, sell.item.id, !sell.ignoreEquipped);
    // Must come before takeItems(), which simply stops when the items run out.
    if (piecesOf(items) < sell.amount) throw Refusal("You do not have so many to sell.");
    takeItems(player, items, sell.amount);
    // Widened before multiplying, so that a large sale does not overflow 32 bits.
    const std::uint64_t price = std::uint64_t{offer.sellPrice} * sell.amount;
    if (player.state<Dealing>().isInTokens)
      for (const Ref<Item>& tokens : newItems(kToken, price)) topic<Belongings>().give(player, tokens);
    else
      topic<Money>().giveCoins(player, price);
    tellDeal(player, "Sold", sell.amount, offer, price);
  }

  // Empties the items in their order until the amount is reached: 70 out of stacks of 60 and 25
  // takes 60, then 10.
  void takeItems(Player& player, const std::vector<const Item*>& items, std::uint64_t amount) {
    auto& belongings = topic<Belongings>();
    for (auto item = items.begin(); item != items.end() && amount > 0; ++item) {
      const int pieces = static_cast<int>(std::min<std::uint64_t>(amount, (*item)->count()));
      // Found by its address, not by its id, which could lead to a worn or imbued one instead.
      belongings.take(player, belongings.findCarried(player, [&](const Item& each) { return &each == *item; }), pieces);
      amount -= static_cast<std::uint64_t>(pieces);
    }
  }

  // Worn tokens count too, just as in onBuy(); the two must agree.
  std::uint64_t moneyOf(Player& player) const {
    return player.state<Dealing>().isInTokens ? piecesOf(spareItems(player, kToken, true))
                                              : topic<Money>().total(player);
  }

  void tellDeal(Player& player, const char* deed, std::uint32_t amount, const event::NpcOffer& offer,
                std::uint64_t price) {
    player.tell(MessageMode::Look, fmt::format("{} {}x {} for {} {}.", deed, amount, offer.name, price,
                                               player.state<Dealing>().isInTokens ? "tokens" : "gold"));
    // Tells the new balance at once rather than with the next tick.
    sendGoods(player);
  }
};

}  // namespace

TOPIC(traders, Traders)

}  // namespace qn::practice
