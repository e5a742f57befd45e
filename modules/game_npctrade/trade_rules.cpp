/*
 * Holds the rules of a trade apart from its windows: which wares are the same, how many pieces can
 * be bought or sold, and in what order they are listed. An offer message becomes TradeLists and a
 * goods message becomes PlayerGoods, and both tell liquids apart through the same helper. The
 * amounts found from them end up in the requests built at the end.
 */
#include "modules/game_npctrade/trade_rules.h"

#include <numeric>

#include "engine/game/session.h"
#include "engine/protocol/messages/hunting.h"
#include "rules/npc_prices.h"

namespace qn::game_npctrade {
namespace {

constexpr int kLastInventorySlot = 10;

/// The sub-type of anything else is a count, which says nothing of its kind.
int liquidOf(const ThingType* type, int subType) {
  // A stack of 5 coins and one of 60 both give 0 and so are one kind, while two flasks with
  // different contents differ. An unknown type gives 0 as well.
  return type && (type->has(ThingAttribute::FluidContainer) || type->has(ThingAttribute::Splash)) ? subType : 0;
}
int liquidOf(const Item& item) { return liquidOf(&item.thingType(), item.subType()); }
bool isSameKind(const Item& a, const Item& b) { return a.id() == b.id() && liquidOf(a) == liquidOf(b); }

// Sends the sub-type as it is, a count included, and not the reduced value used for comparing.
Goods goodsOf(const Item& item) { return {item.id(), static_cast<std::uint8_t>(item.subType())}; }

}  // namespace

// Prices and weight are left out, so a ware stays the same when its price changes. Both entries
// need an item.
bool isSameWare(const TradeEntry& a, const TradeEntry& b) { return a.name == b.name && isSameKind(*a.ptr, *b.ptr); }

// A row with both prices goes into both lists and shares one item between them. A price of 0 means
// that this side is not on offer. Weights arrive in hundredths, so 250 becomes 2.5 oz.
TradeLists::TradeLists(const std::vector<event::NpcOffer>& rows, bool withCounts) {
  const auto count = withCounts ? std::optional(1) : std::nullopt;
  for (const event::NpcOffer& row : rows) {
    const auto item = make<Item>(row.item);
    if (row.buyPrice > 0) buy.push_back({item, row.name, row.weight / 100.0, row.buyPrice, count});
    if (row.sellPrice > 0) sell.push_back({item, row.name, row.weight / 100.0, row.sellPrice, count});
  }
}

// The result points into the lists and is good until they change.
const TradeEntry* TradeLists::find(const Item& item) const {
  for (const auto* list : {&sell, &buy})
    for (const TradeEntry& entry : *list)
      if (isSameKind(*entry.ptr, item)) return &entry;
  return nullptr;
}

// The order counts too: the same wares in another order are not the same goods.
bool TradeLists::hasSameGoods(const TradeLists& other) const {
  return std::ranges::equal(buy, other.buy, isSameWare) && std::ranges::equal(sell, other.sell, isSameWare);
}

// The player's goods

void PlayerGoods::set(const event::PlayerGoods& goods, bool byLiquid) {
  money_ = goods.money;
  isByLiquid_ = byLiquid;
  counts_.clear();
  // Rows of one kind are added up. The count of a liquid's row is read as its sub-type, and
  // without byLiquid the contents of a container id are counted together under 0.
  for (const auto& [item, count] : goods.rows)
    counts_[{item.id, byLiquid ? liquidOf(ThingTypes::the().thingType(item.id), item.count) : 0}] += count;
}

void PlayerGoods::setImbued(const std::vector<event::TrackedItem>& worn) {
  imbued_.clear();
  // One slot with time left is enough. Worn items of the same id add up.
  for (const event::TrackedItem& each : worn)
    if (std::ranges::any_of(each.active, [](const event::ActiveImbuement& slot) { return slot.duration > 0; }))
      imbued_[each.item.id] += make<Item>(each.item)->count();
}

std::vector<std::uint16_t> PlayerGoods::ids() const {
  std::vector<std::uint16_t> ids;
  for (const auto& [kind, count] : counts_)
    if (ids.empty() || ids.back() != kind.first) ids.push_back(kind.first);
  return ids;
}

std::int64_t PlayerGoods::imbuedCount(std::uint16_t id) const {
  const auto found = imbued_.find(id);
  return found == imbued_.end() ? 0 : found->second;
}

// Must build the key just as set() does, or the search in counts_ misses.
PlayerGoods::Kind PlayerGoods::kindOf(const Item& item) const { return {item.id(), isByLiquid_ ? liquidOf(item) : 0}; }

// Takes what is worn off the server's total, except for imbued pieces, which that total does not
// contain. With 5 in total, 2 worn and 1 of them imbued, 5 - (2 - 1) = 4 are left.
std::int64_t PlayerGoods::sellQuantity(const Item& item, bool ignoreEquipped) const {
  const auto total = counts_.find(kindOf(item));
  if (total == counts_.end()) return 0;
  const LocalPlayer* player = session().localPlayer();
  if (!ignoreEquipped || !player) return total->second;
  std::int64_t worn = 0;
  for (int slot = 1; slot <= kLastInventorySlot; ++slot)
    if (const Item* each = player->inventoryItem(static_cast<InventorySlot>(slot));
        each && each->id() == item.id() && kindOf(*each) == total->first)
      worn += each->count();
  // The inner bound keeps a surplus of imbued pieces from adding to the total, the outer one keeps
  // the result from going below 0.
  return std::max<std::int64_t>(total->second - std::max<std::int64_t>(worn - imbuedCount(item.id()), 0), 0);
}

// Amounts

std::int64_t piecesWithin(double supply, double each) {
  constexpr double kEndless = 1e9, kRoundingError = 1e-9;  // so that 0.3 oz holds three items of 0.1
  // In binary 0.3 / 0.1 comes out just below 3 and would be cut to 2. A weight of 0 sets no bound.
  const double pieces = each > 0 ? supply / each + kRoundingError : kEndless;
  return pieces > 0 ? static_cast<std::int64_t>(std::min(pieces, kEndless)) : 0;  // none either for what is no number
}

std::int64_t mostToBuy(const TradeEntry& entry, std::uint64_t money, double freeCapacity, bool ignoreCapacity,
                       bool withBackpack) {
  const bool isStackable = entry.ptr->has(ThingAttribute::Stackable);
  // Ignoring the capacity is done by passing a weight of 0, which leaves the limit for one
  // purchase as the bound.
  const std::int64_t most = std::min(isStackable ? kMaxAmountStackable : kMaxAmountNormal,
                                     piecesWithin(freeCapacity, ignoreCapacity ? 0 : entry.weight));
  // At least 1 is returned even when the money or the capacity does not suffice, so a caller must
  // not take the result as proof that the purchase is possible.
  return std::max<std::int64_t>(
      affordablePieces(money, entry.price, isStackable, withBackpack, static_cast<std::uint32_t>(most)), 1);
}

std::int64_t mostToSell() {
  return session().hasFeature(Feature::GameDoubleShopSellAmount) ? kMaxAmountStackable : kMaxAmountNormal;
}

// Without a player there is no room, and mostToBuy then falls to its minimum of 1 for a ware that
// weighs something.
double freeCapacity() { return session().localPlayer() ? session().localPlayer()->values().freeCapacity : 0; }

std::string weightText(double ounces) { return fmt::format("{:.2f}", ounces); }

// Order

std::vector<std::size_t> orderByName(const std::vector<TradeEntry>& entries) {
  // The names are lowered once beforehand instead of at each comparison. The entries stay where
  // they are, and the result lists their positions.
  std::vector<std::string> names;
  for (const TradeEntry& entry : entries) names.push_back(toLower(entry.name));
  std::vector<std::size_t> order(entries.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, {}, [&](std::size_t at) -> const std::string& { return names[at]; });
  return order;
}

// Expects an order already sorted by name. The sort is stable and SortKey::Name gives 0 for every
// entry, so equal wares keep that order.
void sortTradeItems(std::vector<std::size_t>& order, const std::vector<TradeEntry>& entries, SortKey key,
                    const std::vector<std::int64_t>& quantities) {
  const auto valueAt = [&](std::size_t at) {
    return key == SortKey::Price ? entries[at].price : key == SortKey::Weight ? entries[at].weight : 0;
  };
  std::stable_sort(order.begin(), order.end(), [&](std::size_t a, std::size_t b) {
    // Without quantities the cheapest or lightest comes first. With them the largest quantity
    // does, and among equals the dearest or heaviest. They are looked up by entry, so there must
    // be one for each.
    if (quantities.empty()) return valueAt(a) < valueAt(b);
    return quantities[a] != quantities[b] ? quantities[a] > quantities[b] : valueAt(a) > valueAt(b);
  });
}

// Requests

request::BuyFromNpc purchaseOf(const Item& item, std::int64_t amount, bool ignoreCapacity, bool withBackpack) {
  // The amount must fit 16 bits, which the bounds of mostToBuy ensure. A sale has 32 bits.
  return {goodsOf(item), static_cast<std::uint16_t>(amount), ignoreCapacity, withBackpack};
}

request::SellToNpc saleOf(const Item& item, std::int64_t amount, bool ignoreEquipped) {
  return {goodsOf(item), static_cast<std::uint32_t>(amount), ignoreEquipped};
}

// Unlike the two above, this sends its request itself.
void look(const Item& item) { session().send(request::InspectNpcItem{goodsOf(item)}); }

}  // namespace qn::game_npctrade
