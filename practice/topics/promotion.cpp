/*
 * Keeps each player's wheel of points, gems, mod tiers and read scrolls, and changes it at the
 * client's requests. A request for a change runs inside `attempt`, where its checks throw a
 * Refusal, and is then answered with the whole wheel. wheelVocationOf decides who may use it, and
 * budgetOf how many points may be placed. wheelOf makes the state at first use, and the gem
 * helpers return references into it, which hold until gems are added or erased. Counts of
 * fragments and unrevealed gems are refreshed when carried items change and before a wheel is
 * sent.
 */
#include "practice/topics/promotion.h"

#include <algorithm>

#include "engine/system/data.h"
#include "practice/carried_count.h"
#include "practice/topics/belongings.h"
#include "practice/topics/money.h"
#include "rules/wheel_gems.h"

namespace qn::practice {

using namespace wheel;
using event::Gem;

namespace {

constexpr std::uint16_t kLesserFragment = 52115, kGreaterFragment = 52116;
/// Their points, by item id.
const std::map<std::uint16_t, std::uint16_t> kScrolls{{52117, 3}, {52118, 8}, {52119, 15}};
constexpr int kPromotionStep = 10;  // from a vocation's number to that of its promoted form

/// He begins with this many gems in his atelier.
constexpr std::string_view kCollector = "Aldric";
constexpr int kCollectedGems = 40;

struct KeptWheel {
  static constexpr const char* kKeptAs = "wheel";
  std::array<std::uint8_t, kSlices> points{};
  std::array<std::int32_t, kDomains> vessels{kNoGem, kNoGem, kNoGem, kNoGem};
  std::vector<Gem> gems;
  // By mod id. A mod without an entry has tier 0.
  std::map<std::uint16_t, std::uint8_t> basicTiers, supremeTiers;
  std::map<std::uint16_t, std::uint16_t> scrolls;
  int bonusPoints = 0;  // with those of the scrolls
};
DESCRIBE(KeptWheel, points, vessels, gems, basicTiers, supremeTiers, scrolls, bonusPoints)

ChangeState changeStateOf(const Player& player) {
  return player.has(PlayerState::Pz) ? ChangeState::Everything : ChangeState::OnlyAdding;
}

/// With the lowest free id, so that all fit into the byte that export codes have for them. `pick(n)` is below n.
void addGem(KeptWheel& kept, Vocation vocation, int quality, int domain, const std::function<int(int)>& pick) {
  Gem gem{.gemType = static_cast<std::uint8_t>(quality), .gemDomain = static_cast<std::uint8_t>(domain)};
  while (std::ranges::count(kept.gems, gem.gemID, &Gem::gemID) > 0) ++gem.gemID;
  // `butNot` keeps the second basic mod of a gem different from the first; -1 is passed where
  // there is none to avoid. At least one mod has to fit, since the result of `pick` indexes the
  // list at once.
  const auto anyMod = [&](bool supreme, int butNot) {
    std::vector<std::int16_t> ids;
    for (const Mod& mod : modsOf(vocation))
      if (mod.supreme == supreme && mod.id != butNot) ids.push_back(static_cast<std::int16_t>(mod.id));
    return ids[pick(static_cast<int>(ids.size()))];
  };
  gem.lesserBonus = anyMod(false, -1);
  // Quality 0 has one mod, quality 1 a second, and from kSupremeSlot on a supreme one is added.
  if (quality >= 1) gem.regularBonus = anyMod(false, gem.lesserBonus);
  if (quality >= kSupremeSlot) gem.supremeBonus = anyMod(true, -1);
  kept.gems.push_back(gem);
}

KeptWheel& wheelOf(Player& player) {
  // Asked before state(), which makes the wheel; afterwards it would look old and the collector
  // would get no gems.
  const bool isNew = !player.findState<KeptWheel>();
  KeptWheel& kept = player.state<KeptWheel>();
  if (isNew && player.name() == kCollector)
    for (int i = 0, turn = 0; i < kCollectedGems; ++i)
      addGem(kept, Vocation::Knight, i % kQualities, i % kDomains, [&](int count) { return (turn += 17) % count; });
  return kept;
}

int budgetOf(Player& player) {
  const KeptWheel& kept = wheelOf(player);
  // A scroll worth 3 and two mods at the highest tier add 5 to what the level gives.
  int points = player.level() - kLastLevelWithoutPoints + kept.bonusPoints;
  for (const auto* tiers : {&kept.basicTiers, &kept.supremeTiers})
    for (const auto& [mod, tier] : *tiers) points += tier == kHighestTier;
  return points;
}

void checkProtected(const Player& player) {
  if (changeStateOf(player) != ChangeState::Everything) throw Refusal("You can only do that in a protection zone.");
}

Gem& gemOf(Player& player, int id) {
  std::vector<Gem>& gems = wheelOf(player).gems;
  const auto found = std::ranges::find(gems, id, &Gem::gemID);
  if (found == gems.end()) throw Refusal("You have no such gem.");
  return *found;
}

/// One that may leave its domain.
Gem& looseGemOf(Player& player, int id) {
  checkProtected(player);
  const KeptWheel& kept = wheelOf(player);
  Gem& gem = gemOf(player, id);
  if (gem.locked) throw Refusal("This gem is locked.");
  if (std::ranges::count(kept.vessels, id) > 0) throw Refusal("This gem is in its vessel.");
  // Counts the gem itself, so below 2 means that moving it would leave its domain without any.
  if (std::ranges::count(kept.gems, gem.gemDomain, &Gem::gemDomain) < 2)
    throw Refusal("This is the last gem of its domain.");
  return gem;
}

}  // namespace

void Promotion::start() {
  hear(&Promotion::onRequest);
  hear(&Promotion::onApply);
  hear(&Promotion::onGemAction);
  game().usingItem.add([this](Player& player, const Place& place) { return readScroll(player, place); });
  game().carriedChanged.add([this](Player& player) { countSupplies(player, false); });
  offer("grantPromotionPoints",
        [this](const std::string& name, int points) { grantPoints(game().player(name), points); });
}

Vocation Promotion::wheelVocationOf(const Player& player) const {
  // The wheel works with the vocation before its promotion, so ten is taken off: 14 becomes 4, and
  // the result must then pass isWheelVocation.
  const auto base = static_cast<Vocation>(static_cast<int>(player.vocation()) - kPromotionStep);
  const bool mayUse =
      isWheelVocation(base) && player.level() > kLastLevelWithoutPoints && game().premiumSecondsOf(player) > 0;
  return mayUse ? base : Vocation::None;
}

void Promotion::checkUsable(const Player& player) const {
  if (wheelVocationOf(player) == Vocation::None) throw Refusal("You cannot use the Wheel of Destiny.");
}

void Promotion::grantPoints(Player& player, int points) { wheelOf(player).bonusPoints += points; }

bool Promotion::readScroll(Player& player, const Place& place) {
  const auto scroll = kScrolls.find(place.item->id());
  if (scroll == kScrolls.end()) return false;
  checkUsable(player);
  // insert fails for a scroll that was read before, and the refusal comes before points are
  // granted or the item is taken.
  if (!wheelOf(player).scrolls.insert(*scroll).second) throw Refusal("You have already learnt all that it can teach.");
  grantPoints(player, scroll->second);
  topic<Belongings>().take(player, place);
  player.tell(MessageMode::Game, fmt::format("You have gained {} promotion points.", scroll->second));
  return true;
}

// Requests: each is answered by a whole wheel

void Promotion::onRequest(Player& player, const request::RequestWheel& request) {
  Creature* other = game().creature(request.creature);
  if (other && other->player()) return answer(player, *other->player());
  // A creature that is gone or is no player gets an answer too, with nothing but the id that was
  // asked for.
  player.send(event::DestinyWheel{.playerId = request.creature});
}

void Promotion::onApply(Player& player, const request::ApplyWheel& request) {
  player.attempt([&] { apply(player, request); });
  // Outside `attempt`, so that after a refusal he still gets the wheel as it stands.
  answer(player, player);
}

void Promotion::onGemAction(Player& player, const request::SendGemAction& action) {
  player.attempt([&] {
    // Checked once here for all actions, so the methods they lead to may rely on a wheel vocation.
    checkUsable(player);
    switch (static_cast<GemAction>(action.actionType)) {
      case GemAction::Destroy:
        return destroyGem(player, action.param);
      case GemAction::Reveal:
        return reveal(player, action.param);
      case GemAction::Switch:
        return switchDomain(player, action.param);
      case GemAction::Lock:
        // A toggle: the same request locks and unlocks, in a protection zone or not.
        gemOf(player, action.param).locked ^= 1;
        return;
      case GemAction::Enhance:
        // A param of 0 means a supreme mod, and any other value a basic one.
        return enhance(player, action.pos, action.param == 0);
    }
  });
  answer(player, player);
}

void Promotion::answer(Player& viewer, Player& owner) {
  const Vocation vocation = wheelVocationOf(owner);
  if (vocation == Vocation::None) return viewer.send(event::DestinyWheel{.playerId = owner.id()});
  // For the viewer, whose supplies these are, even when the wheel is another's.
  countSupplies(viewer, true);
  const KeptWheel& kept = wheelOf(owner);
  viewer.send(event::DestinyWheel{
      .playerId = owner.id(),
      .canView = 1,
      .changeState = static_cast<std::uint8_t>(&viewer == &owner ? changeStateOf(owner) : ChangeState::Nothing),
      .vocationId = static_cast<std::uint8_t>(vocation),
      .points = static_cast<std::uint16_t>(owner.level() - kLastLevelWithoutPoints),
      .scrollPoints = static_cast<std::uint16_t>(kept.bonusPoints),
      .pointInvested = kept.points,
      .usedPromotionScrolls = {kept.scrolls.begin(), kept.scrolls.end()},
      .equipedGems = {kept.vessels.begin(), kept.vessels.end()},
      .atelierGems = kept.gems,
      .basicUpgraded = {kept.basicTiers.begin(), kept.basicTiers.end()},
      .supremeUpgraded = {kept.supremeTiers.begin(), kept.supremeTiers.end()}});
}

void Promotion::countSupplies(Player& player, bool tellAll) {
  const Vocation vocation = wheelVocationOf(player);
  if (vocation == Vocation::None) return;
  const auto count = [&](ResourceType kind, std::uint16_t itemId) {
    const unsigned carried = carriedCount(player, itemId);
    // An unchanged count is sent when a wheel is answered, but not after each change of carried
    // items.
    if (carried != topic<Money>().balance(player, kind))
      topic<Money>().setBalance(player, kind, carried);
    else if (tellAll)
      topic<Money>().send(player, kind);
  };
  count(ResourceType::LesserFragment, kLesserFragment);
  count(ResourceType::GreaterFragment, kGreaterFragment);
  for (int quality = 0; quality < kQualities; ++quality)
    count(kUnrevealedGems[quality], gemKind(vocation, quality).itemId);
}

// What they do

void Promotion::apply(Player& player, const request::ApplyWheel& request) {
  // All that can refuse stands above the first write to `kept`, so a refused request leaves the
  // wheel whole.
  checkUsable(player);
  KeptWheel& kept = wheelOf(player);
  const Plan plan{request.points};
  if (plan.used() > budgetOf(player)) throw Refusal("You do not have enough promotion points.");
  if (!plan.isSound()) throw Refusal("The points cannot be placed like that.");
  // Outside a protection zone each slice must keep at least its old points: 5 and 0 may become 5
  // and 3 anywhere, but 5 and 3 become 4 and 4 only inside one.
  if (!std::ranges::equal(plan.points, kept.points, std::greater_equal())) checkProtected(player);
  // In the order of the domain numbers, since the index is compared with gemDomain.
  const std::array vessels{request.greenGemId, request.redGemId, request.aquaGemId, request.purpleGemId};
  for (int domain = 0; domain < kDomains; ++domain)
    if (vessels[domain] != kNoGem && gemOf(player, vessels[domain]).gemDomain != domain)
      throw Refusal("This gem belongs to another domain.");

  kept.points = plan.points;
  kept.vessels = vessels;
  const Dedications perks = plan.dedications(wheelVocationOf(player));
  game().setPerks(player, {static_cast<std::uint32_t>(perks.health), static_cast<std::uint32_t>(perks.mana),
                           static_cast<std::uint32_t>(perks.capacity)});
  topic<Belongings>().sendCapacity(player);
}

void Promotion::charge(Player& player, std::uint64_t price, std::uint16_t itemId, unsigned count) {
  // Counted before paying, so a lack of items costs no money, and the loop below can rely on
  // finding a stack until `count` is 0.
  if (carriedCount(player, itemId) < count) throw Refusal("You do not carry what that takes.");
  topic<Money>().pay(player, price);
  Belongings& belongings = topic<Belongings>();
  while (count > 0) {
    const Place stack = belongings.findCarried(player, itemId);
    // The items may lie in several stacks: 5 from stacks of 3 and 4 takes 3, then 2.
    const int taken = std::min<int>(stack.item->count(), static_cast<int>(count));
    belongings.take(player, stack, taken);
    count -= taken;
  }
}

void Promotion::reveal(Player& player, int quality) {
  checkProtected(player);
  // The quality comes from the request and indexes the price table, so its range is checked first.
  if (quality < 0 || quality >= kQualities) throw Refusal("There are no such gems.");
  // Has to precede charge, or a full atelier would cost him the item and the money.
  if (wheelOf(player).gems.size() >= kMostGems) throw Refusal("Your atelier is full.");
  const Vocation vocation = wheelVocationOf(player);
  charge(player, kGemRevealPrice[quality], gemKind(vocation, quality).itemId, 1);
  const auto pick = [](int count) { return static_cast<int>(randomNumber(0, count - 1)); };
  addGem(wheelOf(player), vocation, quality, pick(kDomains), pick);
}

void Promotion::switchDomain(Player& player, int gemId) {
  Gem& gem = looseGemOf(player, gemId);
  // The domain changes after the payment, so that a refused payment leaves the gem where it was.
  topic<Money>().pay(player, kGemSwitchPrice[gem.gemType]);
  gem.gemDomain = static_cast<std::uint8_t>(nextDomainClockwise(gem.gemDomain));
}

void Promotion::destroyGem(Player& player, int gemId) {
  const int quality = looseGemOf(player, gemId).gemType;
  // A supreme gem gives 2 greater fragments; of the others, quality 0 gives 2 lesser ones and
  // quality 1 gives 5.
  const Ref<Item> fragments =
      quality == kSupremeSlot ? game().newItem(kGreaterFragment, 2) : game().newItem(kLesserFragment, 2 + 3 * quality);
  std::erase_if(wheelOf(player).gems, [&](const Gem& gem) { return gem.gemID == gemId; });
  topic<Belongings>().give(player, fragments);
}

void Promotion::enhance(Player& player, int modId, bool supreme) {
  // Without this check a wrong id would get an entry in the tier map below.
  if (!findMod(wheelVocationOf(player), modId, supreme)) throw Refusal("Your gems have no such mod.");
  KeptWheel& kept = wheelOf(player);
  // operator[] starts a mod that was not enhanced yet at tier 0. A reference into a map outlives
  // other insertions, so `tier` can be raised after charge.
  std::uint8_t& tier = (supreme ? kept.supremeTiers : kept.basicTiers)[static_cast<std::uint16_t>(modId)];
  if (tier >= kHighestTier) throw Refusal("This mod is fully enhanced.");
  const EnhanceCost cost = enhanceCost(supreme, tier);
  charge(player, cost.price, supreme ? kGreaterFragment : kLesserFragment, cost.fragment);
  // On reaching kHighestTier this also gives one more point, by budgetOf.
  ++tier;
}

TOPIC(promotion, Promotion)

}  // namespace qn::practice
