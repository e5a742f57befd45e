/*
 * Shows the products that other topics have added, takes payment for them, moves coins between
 * accounts and lists past bookings. Each page request picks products by a test and ends in
 * describe, which asks the product whether this player may buy it. Purchases and transfers both
 * run inside settle, where book changes the coins and writes the history in one transaction, and a
 * Refusal thrown anywhere in the work becomes an error message. Offer numbers are computed from a
 * product's place in the shared list, so that list may grow at its end but must not be reordered
 * while clients hold numbers.
 */
#include "practice/topics/store_offers.h"

#include "engine/base/clock.h"
#include "practice/topics/money.h"

namespace qn::practice {
namespace {

using enum ResourceType;

// An offer's number is a hundred times its product's place, from 1, plus its pack's place.
constexpr std::uint32_t kIdsOfProduct = 100;
constexpr int kHistoryPage = 15;
constexpr std::uint32_t kTransferLot = 25;

struct Shelf {
  const char *name, *icon, *parent = nullptr;
};
// The client gets the shelves in this order, and a parent shows its first child, so moving a row
// can change what a category opens with. A parent's name must match its own row to the letter.
constexpr Shelf kShelves[] = {
    {"Premium Time", "premium"},
    {"Consumables", "consumables"},
    {"Potions", "potions", "Consumables"},
    {"Runes", "runes", "Consumables"},
    {"Blessings", "blessings", "Consumables"},
    {"Cosmetics", "cosmetics"},
    {"Mounts", "mounts", "Cosmetics"},
    {"Outfits", "outfits", "Cosmetics"},
    {"Boosts", "boosts"},
    {"Extras", "extras"},
    {"Extra Services", "services", "Extras"},
    {"Useful Things", "useful", "Extras"},
};

/// A category with others inside shows the first of them.
std::string shelfShownFor(const std::string& name) {
  // "Consumables" leads to "Potions", while "Boosts", which is nobody's parent, leads to itself.
  // One step is enough, as no child here has children.
  for (const Shelf& shelf : kShelves)
    if (shelf.parent && shelf.parent == name) return shelf.name;
  return name;
}

}  // namespace

TOPIC(store_offers, StoreOffers)

void StoreOffers::start() {
  hear(&StoreOffers::onOpen);
  hear(&StoreOffers::onHome);
  hear(&StoreOffers::onCategory);
  hear(&StoreOffers::onSearch);
  hear(&StoreOffers::onOffer);
  hear(&StoreOffers::onPremiumBoost);
  hear(&StoreOffers::onUsefulThings);
  hear(&StoreOffers::onBuy);
  hear(&StoreOffers::onTransfer);
  hear(&StoreOffers::onHistory);
  hear(&StoreOffers::onHistoryPage);
}

// Pages

std::uint32_t StoreOffers::firstIdOf(const StoreProduct& product) const {
  // The place comes from the product's address, so the argument must be an element of products_
  // and not a copy. The third product gets (2 + 1) * 100 = 300.
  return static_cast<std::uint32_t>(&product - products_.data() + 1) * kIdsOfProduct;
}

const StoreProduct* StoreOffers::productWith(std::uint32_t offerId) const {
  // Offer 301 means place 3 and remainder 1, the second pack of the third product. Numbers below
  // 100 give place 0, which belongs to no product.
  const std::size_t place = offerId / kIdsOfProduct;
  if (place < 1 || place > products_.size()) return nullptr;
  // The remainder must name an existing pack; onBuy relies on this when it uses it as an index. It
  // also limits a product to 100 packs.
  return offerId % kIdsOfProduct < products_[place - 1].packs.size() ? &products_[place - 1] : nullptr;
}

event::Product StoreOffers::describe(Player& player, const StoreProduct& product,
                                     std::vector<std::string>& reasons) const {
  const std::string reason = product.objection ? product.objection(player) : "";
  // Taken before the reason is added, so it is the index that the reason will have in the list.
  const auto reasonId = static_cast<std::uint16_t>(reasons.size());
  if (!reason.empty()) reasons.push_back(reason);
  event::Product described{firstIdOf(product),
                           product.name,
                           product.packs.at(0).price,
                           product.packs.at(0).count,
                           product.needsTransferableCoins,
                           !reason.empty(),
                           reason,
                           reasonId,
                           product.packs.size() == 1 ? product.description : "",
                           product.needsName,
                           {},
                           product.picture};
  // Only products with several packs get sub-offers, numbered on from the product's own id: 300,
  // 301 and so forth. They share its objection, since that is asked for the whole product and not
  // for a pack.
  for (std::uint32_t id = described.id; product.packs.size() > 1 && id - described.id < product.packs.size(); ++id) {
    const StoreProduct::Pack& pack = product.packs[id - described.id];
    described.subOffers.push_back(
        {id, pack.price, pack.count, described.coinType, described.disabled, reason, reasonId});
  }
  return described;
}

void StoreOffers::sendProducts(Player& player, const Wanted& isWanted, std::uint32_t redirectId) const {
  event::ParseStoreCreateProducts list{.redirectId = redirectId};
  for (const StoreProduct& product : products_)
    if (isWanted(product)) list.offers.push_back(describe(player, product, list.disableReasons));
  player.send(list);
  // The description of a product with several packs was left empty in the list, and follows here
  // in a message of its own.
  for (const event::Product& product : list.offers)
    if (!product.subOffers.empty())
      player.send(event::ParseStoreOfferDescriptions{product.id, productWith(product.id)->description});
}

void StoreOffers::onOpen(Player& player, const request::RequestStore&) {
  topic<Money>().send(player, Coins);
  event::ParseStoreGetCategories list;
  for (const Shelf& shelf : kShelves)
    list.categories.push_back({shelf.name,
                               shelf.parent ? std::optional<std::string>(shelf.parent) : std::nullopt,
                               {std::string(shelf.icon) + ".png"}});
  player.send(list);
}

void StoreOffers::onHome(Player& player, const request::RequestStoreHome&) {
  event::ParseStoreCreateHome home{.banners = {{"home/premium.png"}, {"home/mounts.png"}, {"home/potions.png"}}};
  std::vector<std::string> reasons;
  for (const StoreProduct& product : products_)
    if (product.isNew) home.offers.push_back(describe(player, product, reasons));
  player.send(home);
}

void StoreOffers::onCategory(Player& player, const request::RequestStoreOffers& request) {
  // Without this check an unknown name would pass through shelfShownFor unchanged and bring up an
  // empty page.
  if (std::ranges::count(kShelves, request.name, &Shelf::name) == 0)
    return player.send(event::ParseStoreError{"There is no such category."});
  sendProducts(player,
               [shelf = shelfShownFor(request.name)](const StoreProduct& each) { return each.category == shelf; });
}

void StoreOffers::onSearch(Player& player, const request::SearchStoreOffers& request) {
  sendProducts(player, [&](const StoreProduct& each) { return containsIgnoringCase(each.name, trim(request.search)); });
}

void StoreOffers::onOffer(Player& player, const request::RequestStoreOffer& request) {
  const StoreProduct* product = productWith(request.offerId);
  if (!product) return player.send(event::ParseStoreError{"There is no such offer."});
  // He gets the offer's whole category, with the offer's number as the place to go to.
  sendProducts(
      player, [&](const StoreProduct& each) { return each.category == product->category; }, request.offerId);
}

void StoreOffers::onPremiumBoost(Player& player, const request::RequestStorePremiumBoost&) {
  sendProducts(player,
               [](const StoreProduct& each) { return each.category == "Premium Time" || each.category == "Boosts"; });
}

void StoreOffers::onUsefulThings(Player& player, const request::RequestStoreUsefulThings& request) {
  const auto product = std::ranges::find(products_, request.offer, &StoreProduct::useful);
  // No product has the number 0, so when nothing is marked for this window, onOffer answers with
  // its error.
  onOffer(player, {product == products_.end() ? 0 : firstIdOf(*product)});
}

// Payments

void StoreOffers::book(std::int64_t account, ResourceType coins, std::int64_t amount, const std::string& text) {
  // A price paid in one kind of coin leaves the other amount at 0, which needs no row in the
  // history.
  if (amount == 0) return;
  // The Refusal has to pass through the transaction in settle, so that bookings made earlier in
  // the same work are undone too.
  if (!game().roster().addCoins(account, coins, amount)) throw Refusal("You do not have enough coins.");
  game().database().execute("INSERT INTO store_history VALUES (NULL, ?, ?, ?, ?, ?)",
                            {account, unixTime(), amount, coins == TransferableCoins, text});
}

void StoreOffers::settle(Player& player, const std::function<std::string()>& work) {
  std::string outcome;
  try {
    // The comma stores the text and then hands back true, which is reached only if the work has
    // thrown nothing.
    game().database().transaction([&] { return outcome = work(), true; });
  } catch (const Refusal& refusal) {
    return player.send(event::ParseStoreError{refusal.what()});
  } catch (const DatabaseError& failure) {
    reportFailure("the store", failure);
    return player.send(event::ParseStoreError{"The store is out of order. Nothing was taken."});
  }
  game().characters().save(player.character());  // what is paid for outlasts a crash, as its price does
  // Coins belong to accounts, and the receiver of a transfer may be playing another character than
  // the one named. Sending everyone his balances spares the search for him.
  for (const Ref<Player>& each : game().players())
    for (const ResourceType coins : {Coins, TransferableCoins}) topic<Money>().send(*each, coins);
  player.send(event::ParseStoreGetPurchaseStatus{outcome});
}

void StoreOffers::onBuy(Player& player, const request::BuyStoreOffer& request) {
  settle(player, [&] {
    const StoreProduct* product = productWith(request.offerId);
    if (!product) throw Refusal("There is no such offer.");
    // Asked again at the purchase, because things may have changed since the page was sent.
    if (const std::string reason = product->objection ? product->objection(player) : ""; !reason.empty())
      throw Refusal(reason);
    const auto [price, count] = product->packs[request.offerId % kIdsOfProduct];
    const std::string what = count > 1 ? fmt::format("{}x {}", count, product->name) : product->name;

    // The coins that cannot be given away go first.
    const std::int64_t account = game().roster().accountOf(player.id());
    // With a price of 250 and 100 ordinary coins, 100 are booked from these and 100 - 250 = -150
    // from the transferable ones. A product that needs transferable coins sets the first part to
    // 0.
    const auto ordinary = static_cast<std::int64_t>(
        product->needsTransferableCoins ? 0 : std::min<std::uint64_t>(topic<Money>().balance(player, Coins), price));
    book(account, Coins, -ordinary, what);
    book(account, TransferableCoins, ordinary - price, what);
    // Delivery comes after payment but within the same work, so a Refusal from it takes back the
    // payment. Packs without a count are delivered as 1.
    product->deliver({player, std::max<int>(count, 1), request.name.value_or("")});
    return fmt::format("You have purchased {} for {} coins.", what, price);
  });
}

void StoreOffers::onTransfer(Player& player, const request::TransferCoins& request) {
  settle(player, [&] {
    Roster& roster = game().roster();
    const auto recipient = roster.characterNamed(request.recipient);
    if (!recipient) throw Refusal("There is no character of that name.");
    const std::int64_t from = roster.accountOf(player.id()), to = roster.accountOf(*recipient);
    // The accounts are compared, not the characters, so two characters of one account cannot pay
    // each other.
    if (from == to) throw Refusal("You cannot transfer coins to your own account.");
    // 50 passes and 30 does not. Zero needs its own test, being a multiple of 25 as well.
    if (request.amount == 0 || request.amount % kTransferLot != 0)
      throw Refusal("Coins are transferred in lots of 25.");
    // The amount is made a signed 64-bit number before the minus, which would wrap around on an
    // unsigned one. The payer is booked first, so too small a balance stops the work before
    // anything is credited.
    book(from, TransferableCoins, -std::int64_t{request.amount}, "Transferred to " + request.recipient);
    book(to, TransferableCoins, request.amount, "Received from " + player.name());
    return fmt::format("You have transferred {} coins to {}.", request.amount, request.recipient);
  });
}

void StoreOffers::sendHistory(Player& player, int page) const {
  Database& database = game().database();
  const std::int64_t account = game().roster().accountOf(player.id());
  const std::int64_t rows = database.scalar("SELECT count(*) FROM store_history WHERE account = ?", {account}).whole();
  // Rounded up: 31 rows give (31 + 14) / 15 = 3 pages. An empty history still has one page, and
  // the upper limit fits the 16 bits of the message.
  const auto pages = static_cast<int>(std::clamp<std::int64_t>((rows + kHistoryPage - 1) / kHistoryPage, 1, 0xFFFF));
  // Pages count from 0, and a request beyond the end gets the last one. The third page starts at
  // row 2 * 15 = 30, newest first.
  page = std::min(page, pages - 1);
  event::ParseStoreGetHistory history{static_cast<std::uint16_t>(page), static_cast<std::uint16_t>(pages)};
  for (const Record& row : database.query("SELECT time, amount, coinType, description FROM store_history WHERE account "
                                          "= ? ORDER BY id DESC LIMIT ? OFFSET ?",
                                          {account, kHistoryPage, page * kHistoryPage}))
    history.entries.push_back(fromValue<event::StorePurchase>(row));
  player.send(history);
}

}  // namespace qn::practice
