// What hunting task points buy.

#include "practice/topics/deliveries.h"
#include "practice/topics/money.h"
#include "practice/topics/promotion.h"
#include "practice/topics/wardrobe.h"
#include "practice/topics/weekly_tasks.h"

namespace qn::practice {
namespace {

using Offer = event::TaskShopOffer;
// Goes to the client unchanged as offerType, and deliver() branches on the same value, so the
// order of the names must stay as it is.
enum Type : std::uint8_t { OneItem, Mount, Clothes, TwoItems, PromotionPoint, Expansion };
enum Result : std::uint8_t { Bought, NotFound, AlreadyBought, TooFewPoints, NeedsBaseOutfit, InboxIsFull };
constexpr int kMostPromotionPoints = 50;
constexpr std::uint32_t kFirstPromotionPoint = 100, kEachFurtherPoint = 100;

/// An offer's id is its place here, from 1.
struct Ware {
  Type type;
  const char *title, *description;
  std::uint32_t price;
  // An item id for OneItem and TwoItems, a look for Mount and Clothes, and 0 for the kinds that
  // need neither.
  std::uint16_t itemOrLook = 0;
  std::uint8_t addons = 0;
};
// Only append here: a ware that is inserted or moved shifts the ids of those behind it. The 0 of
// the promotion point is no price, as offerOf() works out the real one.
constexpr Ware kWares[] = {
    {Clothes, "Horned Archer", "The outfit of those who live by bounties.", 1200, 1002},
    {Clothes, "Horned Archer: Helmet", "The first addon. You need the outfit first.", 600, 1002, 1},
    {Clothes, "Horned Archer: Quiver", "The second addon. You need the outfit first.", 600, 1002, 2},
    {Mount, "Crimson Charger", "A horse that shies at no monster.", 1500, 1203},
    {Mount, "Golden Charger", "For hunters whom everybody should see coming.", 25'000, 1202},
    {PromotionPoint, "", "", 0},
    {OneItem, "Hunter's Backpack", "Twenty pockets for trophies. It comes to your store inbox.", 150, 9601},
    {TwoItems, "Two Exalted Cores", "For the forge. They come to your store inbox.", 400, 37110},
    {Expansion, "Weekly Task Expansion", "Three more kill tasks and three more deliveries in every week.", 2000},
    {OneItem, "Skinning Knife", "Wins hides from what you have hunted.", 250, 5908},
};

// Counts only the points bought here; both the next price and the limit follow from it.
struct Purchases {
  static constexpr const char* kKeptAs = "taskShop";
  std::uint8_t promotionPoints = 0;
};
DESCRIBE(Purchases, promotionPoints)

class TaskShop : public Topic {
  void start() override {
    hear(&TaskShop::onRequest);
    hear(&TaskShop::onBuy);
  }

  // Builds the offer as this player sees it now. The id must be from 1 to the number of wares,
  // which both callers make sure of.
  Offer offerOf(Player& player, std::uint16_t id) const {
    const Ware& ware = kWares[id - 1];
    Offer offer{
        .id = id, .title = ware.title, .description = ware.description, .price = ware.price, .offerType = ware.type};
    if (ware.type == OneItem || ware.type == TwoItems) offer.itemId = ware.itemOrLook;
    if (ware.type == Mount || ware.type == Clothes) offer.lookType = ware.itemOrLook;
    if (ware.type == Mount) offer.bought = topic<Wardrobe>().ownsMount(player, offer.lookType);
    if (ware.type == Expansion) offer.bought = player.state<WeeklyExpansion>().isOwned;
    if (ware.type == Clothes) {
      const Outfit& own = player.data.outfit;
      // The outfit is shown in the colours that he wears, but with the addons of the ware, not his
      // own.
      std::tie(offer.lookHead, offer.lookBody, offer.lookLegs, offer.lookFeet, offer.lookAddons) =
          std::tie(own.head, own.body, own.legs, own.feet, ware.addons);
      offer.bought = topic<Wardrobe>().ownsOutfit(player, offer.lookType, ware.addons);
    }
    if (ware.type == PromotionPoint) {
      offer.maxPurchases = kMostPromotionPoints;
      offer.currentPurchases = player.state<Purchases>().promotionPoints;
      // The first point costs 100, the second 200, and the fiftieth 100 + 100 * 49 = 5000.
      offer.price = offer.nextCost = kFirstPromotionPoint + kEachFurtherPoint * offer.currentPurchases;
      offer.bought = offer.currentPurchases >= offer.maxPurchases;
    }
    return offer;
  }

  void onRequest(Player& player, const request::RequestTaskShop&) {
    event::ShopData data;
    for (std::uint16_t id = 1; id <= std::size(kWares); ++id) data.offers.push_back(offerOf(player, id));
    player.send(data);
  }

  // The list follows every answer, because a purchase changes what is marked as bought and what
  // the next promotion point costs.
  void onBuy(Player& player, const request::BuyTaskShopOffer& asked) {
    player.send(event::ShopResult{asked.offerId, sell(player, asked.offerId)});
    onRequest(player, {});
  }

  // Refuses before anything changes hands; the first check also keeps offerOf() from reading
  // outside kWares.
  Result sell(Player& player, std::uint16_t id) {
    if (id < 1 || id > std::size(kWares)) return NotFound;
    const Offer offer = offerOf(player, id);
    if (offer.bought == 1) return AlreadyBought;
    if (topic<Money>().balance(player, ResourceType::TaskHunting) < offer.price) return TooFewPoints;
    // Only offers of clothes carry addons. Asking for addons 0 asks for the outfit alone.
    if (offer.lookAddons != 0 && !topic<Wardrobe>().ownsOutfit(player, offer.lookType, 0)) return NeedsBaseOutfit;
    try {
      deliver(player, offer);
    } catch (const Refusal&) {
      return InboxIsFull;
    }
    // Paid last, so that a Refusal from deliver() costs him nothing. The price was fixed before
    // delivery: the first promotion point still costs 100 here, although the count already stands
    // at 1.
    topic<Money>().spend(player, ResourceType::TaskHunting, offer.price);
    return Bought;
  }

  void deliver(Player& player, const Offer& offer) {
    if (offer.itemId != 0)
      topic<Deliveries>().sendToInbox(player, {{offer.itemId, offer.offerType == TwoItems ? 2 : 1}});
    if (offer.offerType == Mount) topic<Wardrobe>().giveMount(player, offer.lookType);
    if (offer.offerType == Clothes) topic<Wardrobe>().giveOutfit(player, offer.lookType, offer.lookAddons);
    if (offer.offerType == Expansion) topic<WeeklyTasks>().giveExpansion(player);
    if (offer.offerType == PromotionPoint) {
      topic<Promotion>().grantPoints(player, 1);
      // Raised only after the point was granted, so a failed grant leaves the next price alone.
      ++player.state<Purchases>().promotionPoints;
    }
  }
};

}  // namespace

TOPIC(task_shop, TaskShop)

}  // namespace qn::practice
