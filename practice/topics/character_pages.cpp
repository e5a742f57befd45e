// What the cyclopedia asks about the own character: his values, what he owns, and his deaths and kills.

#include <fmt/format.h>

#include <bit>

#include "engine/base/clock.h"
#include "engine/protocol/messages/character.h"
#include "engine/protocol/messages/player.h"
#include "practice/topics/blessings.h"
#include "practice/topics/depots.h"
#include "practice/topics/item_wear.h"
#include "practice/topics/money.h"
#include "practice/topics/preys.h"
#include "practice/topics/progress.h"
#include "practice/topics/wardrobe.h"
#include "practice/topics/weekly_tasks.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

constexpr std::size_t kResultsKept = 23;
constexpr int kAllBlessings = 8, kShieldingAmongWeaponSkills = 5;

/// The latest first.
struct BattleResults {
  static constexpr const char* kKeptAs = "battleResults";
  std::vector<event::RecentDeath> deaths;
  std::vector<event::RecentKill> kills;
};
DESCRIBE(BattleResults, deaths, kills)

template <class Result>
void remember(std::vector<Result>& results, Result latest) {
  results.insert(results.begin(), std::move(latest));
  if (results.size() > kResultsKept) results.pop_back();
}

/// What the other topics last told him of his values, so that the pages agree with his skills window.
struct Told {
  std::tuple<event::LevelChange, event::SoulChange, event::StaminaChange, event::RegenerationChange,
             event::OfflineTrainingChange, event::MagicLevelChange, event::BaseMagicLevelChange, event::BlessingsChange,
             event::FlatDamageHealingChange, event::AttackInfoChange, event::ConvertedDamageChange,
             event::ImbuementsChange, event::DefenseInfoChange, event::CombatAbsorbValuesChange,
             event::ForgeBonusesChange>
      latest;
  std::map<Skill, event::SkillLevel> skills;

  template <class Message>
  const Message& of() const {
    return std::get<Message>(latest);
  }
  int blessings() const { return std::popcount(of<event::BlessingsChange>().blessings); }

  void take(const MessageKind& kind, const void* body) {
    const auto keep = [&]<class Message>(Message& kept) {
      const bool isIt = &kind == &kindOf<Message>();
      if (isIt) kept = *static_cast<const Message*>(body);
      return isIt;
    };
    std::apply([&](auto&... kept) { (keep(kept), ...); }, latest);
    if (event::SkillChange change; keep(change))
      skills[change.skill] = {change.level, skills[change.skill].baseLevel, change.percent};
    if (event::BaseSkillChange change; keep(change)) skills[change.skill].baseLevel = change.level;
  }
};

std::uint16_t hundredths(double fraction) { return static_cast<std::uint16_t>(std::lround(fraction * 10'000)); }

event::CharacterGeneralStats generalStats(const Player& player, Told& told) {
  const int percentParts = player.dialect().has(Feature::GameLevelPercentU16) ? 100 : 1;
  event::CharacterGeneralStats page{
      {.level = player.level(),
       .levelPercent = static_cast<std::uint8_t>(told.of<event::LevelChange>().percent / percentParts),
       .baseXpGainRate = 100,
       .stamina = told.of<event::StaminaChange>().minutes,
       .maxHealth = player.maxHealth(),
       .mana = player.mana(),
       .soul = told.of<event::SoulChange>().soul,
       .speed = player.data.speed,
       .regeneration = static_cast<std::uint16_t>(told.of<event::RegenerationChange>().seconds),
       .offlineTraining = told.of<event::OfflineTrainingChange>().minutes,
       .magicLevel = told.of<event::MagicLevelChange>().level,
       .magicLevelPercent = static_cast<std::uint16_t>(told.of<event::MagicLevelChange>().percent * 100),
       .baseMagicLevel = told.of<event::BaseMagicLevelChange>().level}};
  for (std::size_t id = 0; id < page.skills.size(); ++id) page.skills[id] = told.skills[static_cast<Skill>(id)];
  return page;
}

event::CharacterCombatStats combatStats(const Told& told) {
  const auto& attack = told.of<event::AttackInfoChange>();
  const auto& converted = told.of<event::ConvertedDamageChange>();
  const auto& defence = told.of<event::DefenseInfoChange>();
  const auto& extras = told.of<event::ImbuementsChange>();
  event::CharacterCombatStats page{
      {attack.element, static_cast<std::uint16_t>(attack.attack),
       static_cast<std::uint8_t>(hundredths(converted.share) / 100),
       static_cast<CombatElement>(converted.convertedElement), static_cast<std::uint16_t>(defence.defence),
       static_cast<std::uint16_t>(defence.armour), static_cast<std::uint8_t>(told.blessings())},
      defence.mitigation * 100,
      {{{0, hundredths(extras.critChance)},
        {0, hundredths(extras.critDamage)},
        {0, hundredths(extras.lifeLeech)},
        {0, hundredths(extras.manaLeech)}}},
      {{Skill::Fatal, hundredths(extras.onslaught)},
       {Skill::Dodge, hundredths(defence.dodge)},
       {Skill::Momentum, hundredths(told.of<event::ForgeBonusesChange>().momentum)},
       {Skill::Transcendence, hundredths(told.of<event::ForgeBonusesChange>().transcendence)}}};
  for (const auto& [element, share] : told.of<event::CombatAbsorbValuesChange>().absorbs)
    page.reductions.push_back({element, static_cast<std::int16_t>(hundredths(share))});
  return page;
}

// All bonuses come from equipment here. Each stands in the field that clients label so, whatever its name.

event::CyclopediaCharacterOffenceStats offenceStats(const Told& told) {
  const auto& attack = told.of<event::AttackInfoChange>();
  const auto& converted = told.of<event::ConvertedDamageChange>();
  const auto& extras = told.of<event::ImbuementsChange>();
  event::CyclopediaCharacterOffenceStats page;
  page.damage.flatDamage = page.damage.flatDamageBase = told.of<event::FlatDamageHealingChange>().bonus;
  page.damage.weaponAttack = page.damage.weaponSkillLevel = attack.attack;
  page.damage.weaponElementType =
      converted.share > 0 ? converted.convertedElement : static_cast<double>(attack.element);
  page.damage.weaponElementDamage = converted.share;
  page.leech.lifeLeechTotal = page.leech.lifeLeechBase = extras.lifeLeech;
  page.leech.manaLeechTotal = page.leech.manaLeechImbuement = extras.manaLeech;
  page.bonus.onslaught = page.bonus.onslaughtBase = extras.onslaught;
  page.critical.critChanceTotal = page.critical.critChanceFlat = extras.critChance;
  page.critical.critDamageTotal = page.critical.critDamageFlat = extras.critDamage;
  return page;
}

event::CyclopediaCharacterDefenceStats defenceStats(const Told& told) {
  const auto& defence = told.of<event::DefenseInfoChange>();
  event::CyclopediaCharacterDefenceStats page;
  page.defense = page.defenseEquipment = defence.defence;
  page.defenseSkillType = kShieldingAmongWeaponSkills;
  page.armor = defence.armour;
  page.mitigation = page.mitigationEquipment = defence.mitigation;
  page.dodgeTotal = page.dodgeBase = defence.dodge;
  for (const auto& [element, share] : told.of<event::CombatAbsorbValuesChange>().absorbs)
    page.resistances.push_back({element, share});
  return page;
}

event::CyclopediaCharacterMiscStats miscStats(const Told& told) {
  event::CyclopediaCharacterMiscStats page;
  page.momentumTotal = page.momentumBase = told.of<event::ForgeBonusesChange>().momentum;
  page.dodgeTotal = page.dodgeBase = told.of<event::DefenseInfoChange>().dodge;
  page.haveBlesses = told.blessings();
  page.totalBlesses = kAllBlessings;
  return page;
}

/// With all that it holds. A depot's own boxes cannot be picked up, and are not listed.
void list(const Item& item, std::vector<event::OwnedItem>& items) {
  const Wear* wear = item.findState<Wear>();
  if (item.has(ThingAttribute::Pickupable))
    items.push_back({item.id(), static_cast<std::uint32_t>(item.count()), wear ? wear->tier : std::nullopt});
  for (const Ref<Item>& inside : item.contents()) list(*inside, items);
}

class CharacterPages : public Topic {
  void start() override {
    hear(&CharacterPages::onRequest);
    game().entered.add([](Creature& creature) {
      if (Player* player = creature.player())
        player->told.add(
            [player](const MessageKind& kind, const void* body) { player->state<Told>().take(kind, body); });
    });
    game().killed.add([this](Creature& dead, Creature* by) {
      if (Player* victim = dead.player()) recordDeath(*victim, by == &dead ? nullptr : by);
    });
  }

  bool isMarked(Player& viewer, Player& seen) const {
    CreatureData data = seen.data;
    game().describingCreature(viewer, seen, data);
    return data.skull != Skull::None;
  }

  void recordDeath(Player& victim, Creature* by) const {
    const auto now = static_cast<std::uint32_t>(unixTime());
    remember(victim.state<BattleResults>().deaths,
             {now, fmt::format("Died at level {}{}.", victim.level(), by ? " by " + mention(*by) : "")});
    if (Player* killer = by ? by->player() : nullptr)
      remember(killer->state<BattleResults>().kills,
               {now, fmt::format("Killed {} at level {}.", victim.name(), victim.level()),
                isMarked(*killer, victim) ? "Justified" : "Unjustified"});
  }

  void onRequest(Player& player, const request::RequestCharacterInfo& request) {
    Told& told = player.state<Told>();
    switch (request.kind) {
      case CharacterInfo::GeneralStats:
        return player.send(generalStats(player, told));
      case CharacterInfo::CombatStats:
        return player.send(combatStats(told));
      case CharacterInfo::OffenceStats:
        return player.send(offenceStats(told));
      case CharacterInfo::DefenceStats:
        return player.send(defenceStats(told));
      case CharacterInfo::MiscStats:
        return player.send(miscStats(told));
      case CharacterInfo::RecentDeaths:
        return player.send(event::CharacterRecentDeaths{player.state<BattleResults>().deaths});
      case CharacterInfo::RecentKills:
        return player.send(event::CharacterRecentKills{player.state<BattleResults>().kills});
      case CharacterInfo::Items:
        return player.send(itemsOf(player));
      case CharacterInfo::Appearances:
        return player.send(appearancesOf(player));
      case CharacterInfo::StoreSummary:
        return player.send(storeSummaryOf(player));
      case CharacterInfo::Badges:
        return player.send(
            event::CharacterBadges{true,
                                   1,
                                   1,
                                   "Friend of Alderbrook",
                                   {{1, "Here from the first day"}, {4, "Explorer"}, {7, "Good neighbour"}}});
    }
  }

  event::CharacterItems itemsOf(Player& player) const {
    event::CharacterItems items;
    for (const Ref<Item>& worn : player.worn)
      if (worn && worn != player.purse()) list(*worn, items.inventory);
    const auto listContents = [](const Ref<Item>& holder, std::vector<event::OwnedItem>& into) {
      if (!holder) return;
      for (const Ref<Item>& item : holder->contents()) list(*item, into);
    };
    listContents(player.purse(), items.store);
    listContents(topic<Depots>().chest(player), items.depot);
    listContents(topic<Depots>().inbox(player), items.inbox);
    for (const auto& [id, amount] : topic<Depots>().stash(player)) items.stash.push_back({id, amount});
    return items;
  }

  event::CharacterAppearances appearancesOf(Player& player) const {
    const Outfit& look = player.data.outfit;
    const event::OutfitWindow offer = topic<Wardrobe>().offerFor(player);
    event::CharacterAppearances page{{look.head, look.body, look.legs, look.feet}};
    for (const auto& outfit : offer.outfits)
      if (outfit.state.value_or(0) == 0) page.outfits.push_back({outfit.lookType, outfit.name});
    for (const auto& mount : offer.mounts)
      if (mount.state.value_or(0) == 0) page.mounts.push_back({mount.lookType, mount.name});
    for (const auto& familiar : offer.familiars) page.familiars.push_back({familiar.lookType, familiar.name});
    return page;
  }

  event::ParseCyclopediaStoreSummary storeSummaryOf(Player& player) const {
    decltype(event::ParseCyclopediaStoreSummary::blessings) blessings;
    for (int number = 1; number <= Blessings::kCount; ++number)
      blessings.push_back({Blessings::nameOf(number), topic<Blessings>().has(player, number)});
    const auto owned = [&](ResourceType kind) {
      return static_cast<std::uint16_t>(std::min<std::uint64_t>(topic<Money>().balance(player, kind), 0xFFFF));
    };
    return {.storeXpBoost = Progress::boostSeconds(player),
            .blessings = std::move(blessings),
            .permanentPreySlots = boughtPreySlots(player),
            .preyWildcards = owned(ResourceType::PreyWildcards),
            .weeklyTaskExpansion = player.state<WeeklyExpansion>().isOwned,
            .instantRewardAccesses = owned(ResourceType::DailyRewardStreak)};
  }
};

}  // namespace

TOPIC(character_pages, CharacterPages)

}  // namespace qn::practice
