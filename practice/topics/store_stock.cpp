// What the store sells, apart from the offers that belong to other topics.

#include "engine/base/ascii.h"
#include "engine/base/clock.h"
#include "practice/stored_values.h"
#include "practice/topics/blessings.h"
#include "practice/topics/deliveries.h"
#include "practice/topics/money.h"
#include "practice/topics/store_offers.h"
#include "practice/topics/wardrobe.h"

namespace qn::practice {
namespace {

using Order = StoreProduct::Order;

// One row becomes one product with two packs, so the client sees both sizes under one name.
struct Goods {
  const char *category, *name;
  std::uint16_t item;
  StoreProduct::Pack small, large;
};
// A pack is written price first, then count: {6, 125} is 125 pieces for 6 coins. The deliver
// functions keep references to these rows, which works because the table lives as long as the
// program.
constexpr Goods kGoods[] = {
    {"Potions", "Health Potion", 266, {6, 125}, {11, 300}},
    {"Potions", "Strong Health Potion", 236, {10, 100}, {21, 250}},
    {"Potions", "Mana Potion", 268, {6, 125}, {12, 300}},
    {"Potions", "Strong Mana Potion", 237, {7, 100}, {17, 250}},
    {"Runes", "Death Rune", 3155, {12, 100}, {28, 250}},
    {"Runes", "Fireball Rune", 3189, {3, 100}, {6, 250}},
    {"Runes", "Healing Rune", 3160, {15, 100}, {35, 250}},
    {"Runes", "Magic Wall Rune", 3180, {10, 100}, {23, 250}},
};

// One row for a mount or an outfit, sold singly, so it has a price but no count.
struct Look {
  const char* name;
  std::uint16_t lookType;
  std::uint32_t price;
};
constexpr Look kMounts[] = {{"Unicorn", 304, 870}, {"Scarlet Hound", 306, 690}, {"Wyvern", 307, 1100}};
constexpr Look kOutfits[] = {
    {"Nobleman", 132, 600}, {"Lady", 140, 600}, {"Shieldmaiden", 142, 750}, {"Barbarian", 145, 570}};

// In seconds. The description of the XP Boost speaks of one hour and has to be changed along with
// it.
constexpr int kBoostSeconds = 3600;

// Serves as an objection: either of the two states is enough to block the purchase, and the empty
// text lets it go on.
std::string unlessAtPeace(Player& player) {
  return player.has(PlayerState::Swords) || player.has(PlayerState::PzBlock) ? "You are in a fight." : "";
}

// Letters are ASCII only, and digits or hyphens fail. "Al Bo" passes; " Al" fails because trimming
// changes it, and a double blank inside a name fails too.
bool isGoodName(const std::string& name) {
  const auto isLetterOrBlank = [](char c) { return c == ' ' || isAsciiLetter(c); };
  return name.size() >= 2 && name.size() <= 20 && trim(name) == name && name.find("  ") == name.npos &&
         std::ranges::all_of(name, isLetterOrBlank);
}

class StoreStock : public Topic {
  // The order of these calls is the order of the products on a page, and it also decides their
  // offer numbers.
  void start() override {
    addPremiumTime();
    addGoods();
    addLooks();
    addServices();
  }

  void add(StoreProduct product) { topic<StoreOffers>().add(std::move(product)); }

  void addPremiumTime() {
    // Each choice costs 250 coins for every 30 days, as in 750 for 90. The pack has no count, so
    // the purchase text names the product without a number. The days are copied into the function
    // because the list in this loop is gone when somebody buys.
    for (const auto& [days, price] : {std::pair{30, 250u}, {90, 750u}, {180, 1500u}, {360, 3000u}})
      add({.category = "Premium Time",
           .name = fmt::format("{} Days of Premium Time", days),
           .picture = StoreProduct::icon("premium"),
           .packs = {{price}},
           .description =
               "<i>Makes your account a premium account.</i>\n&#8226;larger daily rewards\n&#8226;all resting "
               "bonuses\n{activated}\n{transferableprice}",
           .deliver = [this,
                       days = days](const Order& order) { topic<Deliveries>().addPremiumDays(order.player, days); },
           .needsTransferableCoins = true,
           .isNew = days == 30});
  }

  void addGoods() {
    // The category must be the name of a shelf in the store, or no category page will show the
    // product.
    for (const Goods& goods : kGoods)
      add({.category = goods.category,
           .name = goods.name,
           .picture = StoreProduct::item(goods.item),
           .packs = {goods.small, goods.large},
           .description = "{character}\n{storeinbox}\n{useicon} use it on yourself or on another creature",
           .deliver =
               [this, &goods](const Order& order) {
                 // The count is that of the chosen pack: 300 for the large one of Health Potions.
                 // It goes out as one order to the inbox.
                 topic<Deliveries>().sendToInbox(order.player, {{goods.item, order.count}});
               },
           .isNew = goods.item == 237});
    // Blessings are numbered from 1, so the loop includes kCount. It gives each of them, whether
    // or not he has it already.
    const auto bless = [this](const Order& order) {
      for (int blessing = 1; blessing <= Blessings::kCount; ++blessing) topic<Blessings>().give(order.player, blessing);
    };
    add({.category = "Blessings",
         .name = "All Blessings",
         .picture = StoreProduct::icon("blessings"),
         .packs = {{130}},
         .description = "Each of the five lessens what your next death costs you.\n{character}\n{limit|1}\n{activated}",
         .deliver = bless,
         .objection = [this](Player& player) {
           // Only the full set blocks the purchase. Who lacks a single blessing can still buy, at
           // the same 130 coins.
           return topic<Blessings>().count(player) == Blessings::kCount ? "You have all blessings." : "";
         }});
  }

  void addLooks() {
    // The functions hold references to rows of kMounts, not to the loop's passing state, so they
    // stay valid after start has ended.
    for (const Look& look : kMounts)
      add({.category = "Mounts",
           .name = look.name,
           .picture = StoreProduct::mount(look.lookType),
           .packs = {{look.price}},
           .description = "{character}\n{once}\n{info} chosen in the outfit window",
           .deliver = [this, &look](const Order& order) { topic<Wardrobe>().giveMount(order.player, look.lookType); },
           .objection =
               [this, &look](Player& player) {
                 // The product is still listed for an owner, but disabled with this reason, and
                 // onBuy refuses it for the same cause.
                 return topic<Wardrobe>().ownsMount(player, look.lookType) ? "You own this mount." : "";
               },
           .isNew = look.lookType != 306});
    // The 3 means both addons. deliver and objection must use the same number, or the store would
    // judge ownership by something other than what it sells.
    for (const Look& look : kOutfits)
      add({.category = "Outfits",
           .name = look.name,
           .picture = StoreProduct::outfit(look.lookType),
           .packs = {{look.price}},
           .description = "{character}\n{once}\n{star} with both addons",
           .deliver = [this,
                       &look](const Order& order) { topic<Wardrobe>().giveOutfit(order.player, look.lookType, 3); },
           .objection =
               [this, &look](Player& player) {
                 return topic<Wardrobe>().ownsOutfit(player, look.lookType, 3) ? "You own this outfit." : "";
               },
           .isNew = look.lookType == 142});
  }

  void addServices() {
    add({.category = "Boosts",
         .name = "XP Boost",
         .picture = StoreProduct::icon("boost"),
         .packs = {{30}},
         .description = "Gives 50% more experience for one hour.\n{character}\n{activated}",
         .deliver = [this](const Order& order) { topic<Deliveries>().addBoost(order.player, kBoostSeconds); },
         .objection =
             [](Player& player) {
               // The end is stored as a time in seconds. A boost that ends in this very second
               // still counts as running, so a second one can be bought from the next second on.
               return player.state<StoredValues>().get(StoredValues::kBoostEnd) >= unixTime() ? "A boost is running."
                                                                                              : "";
             },
         .isNew = true});
    // The name he types reaches rename through the order. It is checked only there, after the
    // coins are booked, and a bad name undoes the booking.
    add({.category = "Extra Services",
         .name = "Character Name Change",
         .picture = StoreProduct::icon("name"),
         .packs = {{250}},
         .description = "{character}\n{battlesign}\n{info} log in again to finish the change",
         .deliver = [this](const Order& order) { rename(order.player, order.name); },
         .objection = unlessAtPeace,
         .needsName = true});
    // The fight is checked when the page is made and again at the purchase, so a page opened in
    // peace does not help him out of a fight.
    add({.category = "Useful Things",
         .name = "Temple Teleport",
         .picture = StoreProduct::icon("teleport"),
         .packs = {{15}},
         .description = "Takes you to the temple at once.\n{battlesign}\n{activated}",
         .deliver = [this](const Order& order) { topic<Deliveries>().takeToTemple(order.player); },
         .objection = unlessAtPeace});
    // Two packs make this a product with sub-offers: 5 for 50 coins, or 20 for 180, which is 9
    // each instead of 10. It has no objection, so it can be bought again and again.
    add({.category = "Useful Things",
         .name = "Prey Wildcard",
         .picture = StoreProduct::icon("wildcard"),
         .packs = {{50, 5}, {180, 20}},
         .description = "Rerolls a prey's bonus, or picks its creature.\n{character}",
         .deliver = [this](const Order& order) {
           topic<Money>().add(order.player, ResourceType::PreyWildcards, order.count);
         }});
  }

  // Both checks come before the change. Each throws a Refusal, which settle turns into the error
  // he reads.
  void rename(Player& player, const std::string& name) {
    if (!isGoodName(name)) throw Refusal("A name has 2 to 20 letters, with one blank between words.");
    // His own present name is found here as well, and so counts as taken.
    if (game().roster().characterNamed(name)) throw Refusal("This name is taken.");
    game().roster().rename(player.id(), name);
  }
};

}  // namespace

TOPIC(store_stock, StoreStock)

}  // namespace qn::practice
