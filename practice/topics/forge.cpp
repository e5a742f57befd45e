// Kills give dust. At the smithy's forge, or from afar, it becomes slivers and cores, and with them items gain tiers.

#include "engine/protocol/messages/forge.h"

#include <ranges>

#include "engine/base/clock.h"
#include "practice/topics/belongings.h"
#include "practice/topics/imbuements.h"
#include "practice/topics/item_wear.h"
#include "practice/topics/money.h"
#include "practice/topics/workshop.h"

#include <fmt/format.h>

namespace qn::practice {
namespace {

using enum ResourceType;

// Answers a client's forge requests by changing the player's balances, items and kept Smith state.
// termsFor gives the limits and dust costs to the client and to the handlers alike, and
// forgeableOf gives both the lists offered and the items a request may name, so the two sides
// agree. A fusion or transfer finds its items, checks the whole cost, pays and only then changes
// them; a refusal is thrown before payment and leaves things as they were. The number of an action
// comes from the client, and onAction relies on the conversions standing after kTransfer.
enum Action : std::uint8_t { kFusion, kTransfer, kDustToSlivers, kSliversToCore, kRaiseLimit };
// The values follow the bands of a roll in fuse, so their order matters and kItemKept has to stay
// the last.
enum Bonus : std::uint8_t { kNoBonus, kDustKept, kCoresKept, kGoldKept, kItemKept };

constexpr std::uint16_t kForge = 2402;
// Also the ceiling for classificationOf, so kHighestTier needs an entry for each number up to it.
constexpr std::uint8_t kConvergenceClass = 4;
constexpr std::uint8_t kHighestTier[] = {0, 1, 2, 3, 10};  // by classification
constexpr int kDustOfKill = 3, kDustForSlivers = 60, kLimitDiscount = 75;
constexpr int kBonusChance = 5;  // percent, of each
constexpr std::size_t kPageSize = 8, kHistorySize = 200;

/// For fusing two of a tier, and for a transfer that gives this tier.
std::uint64_t priceOf(int classification, int tier) { return 2000ull * classification * classification << tier; }
// The shift comes after the products: for classification 4 and tier 1, 2000 * 16 is 32000, shifted
// to 64000, and convergence doubles it to 128000.
std::uint64_t convergencePriceOf(int tier) { return 2 * priceOf(kConvergenceClass, tier); }
/// For a transfer that gives this tier.
std::uint8_t coresFor(int tier) { return static_cast<std::uint8_t>(tier); }

// Higher classifications count as 4, which keeps the index into kHighestTier within the table.
int classificationOf(const Item& item) { return std::min(item.type().equipment().classification, kConvergenceClass); }
/// The slot group for a convergence fusion; all weapons count as one group.
std::uint16_t groupOf(const Item& item) {
  const Equipment& gear = item.type().equipment();
  return gear.clothSlot == 0 ? static_cast<std::uint16_t>(InventorySlot::Left) : gear.clothSlot;
}

struct Smith {
  static constexpr const char* kKeptAs = "forge";
  // While empty, termsFor falls back on the default of ForgeData, and login takes it as the sign
  // that the patron has not had his gift.
  std::optional<std::uint16_t> dustLimit;
  std::vector<event::ForgeHistoryEntry> history;  // the newest first
};
DESCRIBE(Smith, dustLimit, history)

event::ForgeData termsFor(Player& player) {
  event::ForgeData data{.hasConvergence = true};
  data.maxDustLevel = player.state<Smith>().dustLimit.value_or(data.maxDustLevel);
  // Prices stand under the tier an item has before the fusion, so the highest tier gets none.
  // Classification 1 has only tier 0, at 2000.
  for (std::uint8_t each = 1; each <= kConvergenceClass; ++each) {
    data.classPrices.push_back({each});
    for (std::uint8_t tier = 0; tier < kHighestTier[each]; ++tier)
      data.classPrices.back().tiers.push_back({tier, priceOf(each, tier)});
  }
  // Fusion prices go by the tier before, transfer prices by the tier given. The first round thus
  // pairs fusion from tier 0 at 64000 with transfer of tier 1 at 128000.
  for (std::uint8_t tier = 1; tier <= kHighestTier[kConvergenceClass]; ++tier) {
    data.convergenceFusionPrices.push_back({std::uint8_t(tier - 1), convergencePriceOf(tier - 1)});
    data.convergenceTransferPrices.push_back({tier, convergencePriceOf(tier)});
    data.fusionGrades.push_back({tier, coresFor(tier)});
  }
  return data;
}

std::vector<Ref<Item>> forgeableOf(const Player& player) {
  std::vector<Ref<Item>> items = Workshop::carriedBy(player);
  // Classification 0 has no tiers to gain, and imbued items stay out of the forge altogether, also
  // for find.
  std::erase_if(items, [](const Ref<Item>& item) { return classificationOf(*item) == 0 || isImbued(*item); });
  return items;
}

event::OpenForge listsFor(Player& player) {
  std::map<std::pair<std::uint16_t, std::uint8_t>, std::vector<Ref<Item>>> kinds;
  for (const Ref<Item>& item : forgeableOf(player)) kinds[{item->id(), tierOf(*item)}].push_back(item);

  event::OpenForge lists{termsFor(player).maxDustLevel};
  std::map<std::uint16_t, std::vector<event::ForgeItem>> converging;
  std::map<std::uint16_t, event::ForgeTransfer> transfers;
  event::ForgeTransfer convergingTransfer;
  for (const auto& [kind, items] : kinds) {
    const event::ForgeItem entry{kind.first, kind.second, static_cast<std::uint16_t>(items.size())};
    const int classification = classificationOf(*items.front());
    const bool canRise = entry.tier < kHighestTier[classification];
    if (canRise && entry.count >= 2) lists.fusionItems.push_back(entry);
    // An ordinary transfer loses a tier, so a donor of tier 1 would have nothing to give; transfer
    // refuses it as well.
    if (entry.tier >= 2) transfers[classification].donors.push_back(entry);
    if (entry.tier == 0) transfers[classification].receivers.push_back(entry);
    if (classification != kConvergenceClass) continue;
    // A single item is enough here, since its partner may be another item of the same group and
    // tier.
    if (canRise) converging[groupOf(*items.front())].push_back(entry);
    (entry.tier > 0 ? convergingTransfer.donors : convergingTransfer.receivers).push_back(entry);
  }
  std::erase_if(transfers, [](const auto& group) { return group.second.donors.empty(); });
  lists.convergenceFusion.assign(converging.begin(), converging.end());
  lists.transfers.assign(transfers.begin(), transfers.end());
  lists.convergenceTransfers.push_back({kConvergenceClass, convergingTransfer});
  return lists;
}

struct Cost {
  std::uint64_t dust = 0, cores = 0, gold = 0;
};

class Forge : public Topic {
  void start() override {
    for (ResourceType kind : {ForgeDust, ForgeSliver, ForgeCores}) money().keep(kind);
    hear(&Forge::onOpen);
    hear(&Forge::onAction);
    hear(&Forge::onHistory);
    game().usingItem.add([](Player& player, const Place& place) {
      if (place.item->id() != kForge || !player.dialect().has(Feature::GameForgeConvergence)) return false;
      player.send(listsFor(player));
      return true;
    });
    game().killed.add([this](Creature& dead, Creature* by) {
      if (!by || !by->player() || !dead.monster || dead.monster->experience == 0) return;
      Player& player = *by->player();
      const std::uint64_t dust = money().balance(player, ForgeDust), limit = termsFor(player).maxDustLevel;
      // Only a balance below the limit is touched, so one already above it is not cut down. At 99
      // of 100 a kill adds 1, not 3.
      if (dust < limit) money().setBalance(player, ForgeDust, std::min(dust + kDustOfKill, limit));
    });

    const auto tiered = [](std::uint16_t id, int tier) {
      return KeptItem{.id = id, .topics = Record{{Wear::kKeptAs, Record{{"tier", tier}}}}};
    };
    // Blades of fire, frost and light, and the blades and the bow of dawn.
    topic<Workshop>().giveAtFirst("forge", {{3276},
                                            {3276},
                                            {3276},
                                            {3276},
                                            tiered(3277, 1),
                                            tiered(3277, 1),
                                            {3278},
                                            {3284},
                                            tiered(3284, 1),
                                            tiered(3284, 1),
                                            tiered(3356, 1)});
  }

  void login(Player& player) override {
    // Setting the limit makes this condition false from then on, so the gift comes once. The terms
    // are sent after it and already show 200.
    if (player.name() == Workshop::kPatron && !player.state<Smith>().dustLimit) {
      player.state<Smith>().dustLimit = 200;
      money().setBalance(player, ForgeDust, 200);
      money().setBalance(player, ForgeSliver, 100);
      money().setBalance(player, ForgeCores, 10);
    }
    player.send(termsFor(player));
  }

  Money& money() const { return topic<Money>(); }
  int roll() const { return topic<Workshop>().roll(); }

  void onOpen(Player& player, const request::RequestPortableForge&) { player.send(listsFor(player)); }

  void onAction(Player& player, const request::SendForgeAction& action) {
    // Anything above kTransfer goes to convert, which refuses numbers it does not know. It runs
    // before record, so a refused conversion leaves no line in the history.
    if (action.action > kTransfer) return record(player, action.action, convert(player, action.action));
    const Ref<Item> first = find(player, *action.firstItemId, *action.firstItemTier, nullptr);
    if (*action.convergence && classificationOf(*first) != kConvergenceClass)
      throw Refusal("This item cannot converge.");
    const event::ForgeResult result =
        action.action == kFusion ? fuse(player, action, *first) : transfer(player, action, *first);
    record(player, action.action,
           fmt::format("{} with {}", result.success ? "Successful" : "Failed", first->type().name()));
    player.send(result);
    player.send(listsFor(player));
  }

  // Throws instead of returning null, so callers use the result unchecked. `butNot` keeps one item
  // from serving as both halves of a fusion.
  static Ref<Item> find(const Player& player, std::uint16_t id, int tier, const Item* butNot) {
    for (const Ref<Item>& item : forgeableOf(player) | std::views::reverse)  // what he wears comes last
      if (item->id() == id && tierOf(*item) == tier && item.get() != butNot) return item;
    throw Refusal("You do not carry the items for this.");
  }

  // Looks at all three before pay touches one, so a shortage of gold cannot cost dust or cores.
  void check(Player& player, const Cost& cost) const {
    if (money().balance(player, ForgeDust) < cost.dust) throw Refusal("You do not have enough dust.");
    if (money().balance(player, ForgeCores) < cost.cores) throw Refusal("You do not have enough exalted cores.");
    if (money().total(player) < cost.gold) throw Refusal("You do not have enough gold.");
  }

  void pay(Player& player, const Cost& cost) const {
    money().spend(player, ForgeDust, cost.dust);
    money().spend(player, ForgeCores, cost.cores);
    money().pay(player, cost.gold);
  }

  void setTier(Player& player, Item& item, int tier) const {
    item.state<Wear>().tier = static_cast<std::uint8_t>(tier);
    topic<Belongings>().changed(player, topic<Workshop>().placeOf(player, item));
  }

  void consume(Player& player, const Item& item) const {
    topic<Belongings>().take(player, topic<Workshop>().placeOf(player, item));
  }

  /// Rolls for success; then for a bonus, or after a failure for the second item, if a core protects it.
  event::ForgeResult fuse(Player& player, const request::SendForgeAction& action, Item& first) const {
    const event::ForgeData terms = termsFor(player);
    const std::uint8_t tier = tierOf(first);
    const Ref<Item> second = find(player, *action.secondItemId, tier, &first);
    // A convergence joins different items if both are of classification 4 and the same group;
    // otherwise the ids have to match.
    const bool isMatch = *action.convergence
                             ? classificationOf(*second) == kConvergenceClass && groupOf(*second) == groupOf(first)
                             : second->id() == first.id();
    if (!isMatch || tier >= kHighestTier[classificationOf(first)]) throw Refusal("These items cannot be fused.");
    const auto cores = static_cast<std::uint8_t>(*action.improveChance + *action.reduceTierLoss);
    Cost cost = *action.convergence ? Cost{terms.convergenceFusionDust, cores, convergencePriceOf(tier)}
                                    : Cost{terms.normalDustFusion, cores, priceOf(classificationOf(first), tier)};
    // The full cost has to be at hand, even if a bonus then spares some of it.
    check(player, cost);

    // The item that may be lost comes first, the one that gains the tier second.
    event::ForgeResult result{second->id(), tier, first.id(), std::uint8_t(tier + 1)};
    result.success = roll() < terms.fusionChanceBase + (*action.improveChance ? terms.fusionChanceImproved : 0);
    if (result.success) {
      // Each band of 5 rolls is one bonus: 0 to 4 give 1, kDustKept, and 17 gives 17 / 5 + 1 = 4,
      // kItemKept. From 20 on the number is past the last bonus.
      const int bonus = roll() / kBonusChance + 1;
      // A bonus with nothing to give is dropped, not exchanged for another: cores when none were
      // staked, the item when it is of tier 0.
      if (bonus <= kItemKept && (bonus != kCoresKept || cores > 0) && (bonus != kItemKept || tier > 0))
        result.bonus = static_cast<std::uint8_t>(bonus);
    }
    if (result.bonus == kDustKept) cost.dust = 0;
    // The client is told how many cores were spared, so the count is read as it is set to zero.
    if (result.bonus == kCoresKept) result.coreCount = static_cast<std::uint8_t>(std::exchange(cost.cores, 0));
    if (result.bonus == kGoldKept) cost.gold = 0;
    pay(player, cost);

    if (result.success) setTier(player, first, tier + 1);
    // Rolls only after a failure with the protecting option; the item is lost when the roll is
    // below fusionReduceTierLoss.
    const bool isSpared = !result.success && *action.reduceTierLoss && roll() >= terms.fusionReduceTierLoss;
    if (!isSpared && result.bonus != kItemKept) consume(player, *second);  // a kept one is a tier below the new one
    return result;
  }

  event::ForgeResult transfer(Player& player, const request::SendForgeAction& action, Item& donor) const {
    const event::ForgeData terms = termsFor(player);
    // Only an item of tier 0 can receive, so no tier is overwritten.
    const Ref<Item> receiver = find(player, *action.secondItemId, 0, &donor);
    // Convergence passes on the full tier, otherwise one is lost: a donor of tier 3 gives 3 or 2.
    const int tier = tierOf(donor) - (*action.convergence ? 0 : 1);
    if (tier < 1 || classificationOf(*receiver) != classificationOf(donor))
      throw Refusal("The tier can only go to an item of the same classification.");
    // Cores and gold go by the tier given. A donor of classification 4 and tier 3 costs 2 cores
    // and 128000 gold, or 3 cores and 512000 gold with convergence.
    const Cost cost = *action.convergence
                          ? Cost{terms.convergenceDustTransfer, coresFor(tier), convergencePriceOf(tier)}
                          : Cost{terms.normalDustTransfer, coresFor(tier), priceOf(classificationOf(donor), tier)};
    check(player, cost);
    pay(player, cost);
    setTier(player, *receiver, tier);
    consume(player, donor);
    return {donor.id(), tierOf(donor), receiver->id(), static_cast<std::uint8_t>(tier), true};
  }

  /// Gives its line for the history.
  std::string convert(Player& player, std::uint8_t action) const {
    const event::ForgeData terms = termsFor(player);
    if (action == kDustToSlivers) {
      money().spend(player, ForgeDust, kDustForSlivers, "You do not have enough dust.");
      money().add(player, ForgeSliver, terms.dustToSilver);
      return fmt::format("Converted {} dust to {} slivers.", kDustForSlivers, terms.dustToSilver);
    }
    if (action == kSliversToCore) {
      money().spend(player, ForgeSliver, terms.sliverToCore, "You do not have enough slivers.");
      money().add(player, ForgeCores, 1);
      return fmt::format("Converted {} slivers to an exalted core.", terms.sliverToCore);
    }
    if (action != kRaiseLimit || terms.maxDustLevel >= terms.maxDustCap) throw Refusal("Sorry, not possible.");
    money().spend(player, ForgeDust, terms.maxDustLevel - kLimitDiscount, "You do not have enough dust.");
    // `terms` is a copy with the old limit, hence the + 1 here and in the text; the client gets
    // new terms.
    player.state<Smith>().dustLimit = terms.maxDustLevel + 1;
    player.send(termsFor(player));
    return fmt::format("Raised the dust limit to {}.", terms.maxDustLevel + 1);
  }

  static void record(Player& player, std::uint8_t action, std::string description) {
    std::vector<event::ForgeHistoryEntry>& history = player.state<Smith>().history;
    history.insert(history.begin(), {static_cast<std::uint32_t>(unixTime()), action, std::move(description)});
    if (history.size() > kHistorySize) history.pop_back();
  }

  void onHistory(Player& player, const request::RequestForgeHistory& wanted) {
    const std::vector<event::ForgeHistoryEntry>& history = player.state<Smith>().history;
    // Rounds up: 17 lines make (17 + 7) / 8 = 3 pages. An empty history still has one, which
    // leaves a valid range for clamp.
    const auto pages =
        static_cast<std::uint16_t>(std::max<std::size_t>((history.size() + kPageSize - 1) / kPageSize, 1));
    // Clients take one off the number of the last page.
    event::ForgeHistory answer{std::clamp<std::uint16_t>(wanted.page, 1, pages), std::uint16_t(pages + 1)};
    for (std::size_t i = (answer.page - 1) * kPageSize; i < history.size() && answer.count < kPageSize; ++i) {
      answer.entries.push_back(history[i]);
      ++answer.count;
    }
    player.send(answer);
  }
};

}  // namespace

TOPIC(forge, Forge)

}  // namespace qn::practice
