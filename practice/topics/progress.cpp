/*
 * Turns fights into experience, levels, skills, soul and stamina, and tells the client about them.
 * A kill is split among the sharers, each share goes through the rates in gain, and addExperience
 * stores the total and sets the level; the level-change handler then sends level and rates.
 * Physical hits train skills through the same sendSkills that follows a change of gear. Growth
 * holds the character's values, and ThisVisit what the client was last told, which login clears
 * before it sends anything. A new Growth has to be made by growthOf, or the first magic level
 * stays 0.
 */
#include "practice/topics/progress.h"

#include "engine/base/clock.h"
#include "engine/protocol/messages/player.h"
#include "practice/stored_values.h"
#include "practice/topics/notices.h"
#include "practice/topics/parties.h"
#include "practice/weapon.h"

namespace qn::practice {
namespace {

constexpr int kFullStamina = 42 * 60, kRested = 40 * 60, kTired = 14 * 60;  // minutes
constexpr int kRestPerStamina = 3 * 60;                                     // seconds away for a minute of it
constexpr int kFullSoul = 100;
constexpr int kLastLowLevel = 8;

/// A trained value, and the tries towards its next level.
struct TrainingProgress {
  int level = 0;
  std::uint64_t tries = 0;
};
DESCRIBE(TrainingProgress, level, tries)

constexpr std::size_t kTrainedSkills = static_cast<std::size_t>(Skill::Fishing) + 1;
constexpr TrainingProgress kUntrained{10};

struct Growth {
  static constexpr const char* kKeptAs = "progress";
  std::uint64_t experience = 0;  // the level takes precedence: see Progress::experience
  // Indexed by the number of the skill. All seven are written out because an element left out
  // would start at level 0.
  std::array<TrainingProgress, kTrainedSkills> skills{kUntrained, kUntrained, kUntrained, kUntrained,
                                                      kUntrained, kUntrained, kUntrained};
  TrainingProgress magic;
  int soul = kFullSoul, stamina = kFullStamina;
  std::int64_t leftAt = 0;  // 0 while he plays
};
DESCRIBE(Growth, experience, skills, magic, soul, stamina, leftAt)

/// A skill as his client has it.
struct Shown {
  int level = 0, base = 0, percent = 0;
  friend bool operator==(const Shown&, const Shown&) = default;
};

struct ThisVisit {
  std::map<Skill, Shown> skills;
  std::optional<Shown> magic;
  std::int64_t staminaPaidUntil = 0;
  Ref<Event> boostEnding;
};

// 20 tries at level 10, 30 at 11. sendSkills asks for level 0 too, where the max keeps the cost at
// 20 instead of a negative number turned into a huge one.
std::uint64_t triesForSkill(int level) { return 20 + 10 * std::max(level - kUntrained.level, 0); }
std::uint64_t manaForMagic(int level) { return 200 * (level + 1ull); }

/// Whether it has risen.
bool advance(TrainingProgress& value, std::uint64_t tries, std::uint64_t (*needed)(int)) {
  const int before = value.level;
  // Left-over tries carry on, and one call can pass several levels: 55 tries at skill 10 take 20,
  // then 30, and end at 12 with 5. Afterwards the tries are below the cost, so the percentage is
  // below 100.
  for (value.tries += tries; value.tries >= needed(value.level); ++value.level) value.tries -= needed(value.level);
  return value.level > before;
}

Shown shown(const TrainingProgress& value, int bonus, std::uint64_t (*needed)(int)) {
  // The bonus moves the level and not the percentage, which belongs to the trained level: 5 of 20
  // tries at 10 with a bonus of 3 give 13, 10 and 25.
  return {std::max(value.level + bonus, 0), value.level, static_cast<int>(100 * value.tries / needed(value.level))};
}

// In percent. The bounds belong to the lower rate: 40 hours exactly give 100, 14 hours give 50,
// and no stamina gives nothing.
int staminaRate(int stamina) { return stamina > kRested ? 150 : stamina > kTired ? 100 : stamina > 0 ? 50 : 0; }
int lowLevelBonus(const Player& player) { return player.level() <= kLastLowLevel ? 50 : 0; }
int boostBonus(Player& player) { return Progress::boostSeconds(player) > 0 ? 50 : 0; }

/// Of a character who begins above level 1.
int firstMagicLevel(const Player& player) {
  const bool isMage = player.vocation() == Vocation::Sorcerer || player.vocation() == Vocation::Druid;
  return player.level() / (isMage ? 2 : 6);
}

/// Of one who has never played, it is made here.
Growth& growthOf(Player& player) {
  if (!player.findState<Growth>()) player.state<Growth>().magic.level = firstMagicLevel(player);
  return player.state<Growth>();
}

}  // namespace

TOPIC(progress, Progress)

void Progress::start() {
  game().entered.add([](Creature& creature) {
    if (Player* player = creature.player()) growthOf(*player);
  });
  game().levelChanged.add([this](Player& player, std::uint16_t) { onLevelChange(player); });
  game().describingPlayer.add(
      [](Player& player, event::PlayerInfo& info) { info.storeExpBoostTime = boostSeconds(player); });
  game().carriedChanged.add([this](Player& player) { sendSkills(player); });
  game().hurt.add([this](const Hit& hit) { onHurt(hit); });
  game().killed.add([this](Creature& dead, Creature* by) {
    if (by && by->player() && dead.monster) onKill(*by->player(), dead);
  });
  offer("addExperience",
        [this](const std::string& name, std::int64_t points) { addExperience(game().player(name), points); });
  offer("setStamina", [this](const std::string& name, int minutes) { setStamina(game().player(name), minutes); });
  offer("setSoul", [this](const std::string& name, int soul) { setSoul(game().player(name), soul); });
}

void Progress::login(Player& player) {
  Growth& growth = player.state<Growth>();
  const std::int64_t leftAt = std::exchange(growth.leftAt, 0);
  // An hour away gives 20 minutes. The clamp covers a clock that went back, and shortens a long
  // absence before the cast to int.
  const std::int64_t rested =
      leftAt ? std::clamp<std::int64_t>((unixTime() - leftAt) / kRestPerStamina, 0, kFullStamina) : 0;
  // Has to come before sendSkills, which would otherwise take the values of the last visit as
  // known and leave them out.
  player.state<ThisVisit>() = {};
  sendLevel(player);
  setSoul(player, growth.soul);
  setStamina(player, growth.stamina + static_cast<int>(rested));
  sendSkills(player);
  if (boostSeconds(player) > 0) boostChanged(player);
}

void Progress::logout(Player& player) { player.state<Growth>().leftAt = unixTime(); }

// Skills

SkillBonuses Progress::bonuses(Player& player) const {
  SkillBonuses all;
  addingBonuses(player, all);
  return all;
}

int Progress::skill(Player& player, Skill skill) const {
  const auto number = static_cast<std::size_t>(skill);
  const int trained = number < kTrainedSkills ? player.state<Growth>().skills[number].level : 0;
  return std::max(trained + bonuses(player).skills[skill], 0);
}

int Progress::magicLevel(Player& player) const {
  return std::max(growthOf(player).magic.level + bonuses(player).magicLevel, 0);
}

Skill Progress::weaponSkill(const Player& player) { return weaponOf(player).skill.value_or(Skill::Fist); }

void Progress::sendSkills(Player& player) const {
  const Growth& growth = player.state<Growth>();
  ThisVisit& told = player.state<ThisVisit>();
  SkillBonuses added = bonuses(player);

  for (std::size_t number = 0; number <= static_cast<std::size_t>(Skill::Transcendence); ++number) {
    const auto skill = static_cast<Skill>(number);
    const Shown now =
        shown(number < kTrainedSkills ? growth.skills[number] : TrainingProgress(), added.skills[skill], triesForSkill);
    // Stores the new values and compares the old in one step. A skill without an entry counts as
    // all zeros, so one that is 0 throughout is not sent even at login.
    if (std::exchange(told.skills[skill], now) == now) continue;
    player.send(
        event::SkillChange{skill, static_cast<std::uint16_t>(now.level), static_cast<std::uint8_t>(now.percent)});
    player.send(event::BaseSkillChange{skill, static_cast<std::uint16_t>(now.base)});
  }

  const Shown magic = shown(growth.magic, added.magicLevel, manaForMagic);
  // An empty optional equals no value, so at login the magic level is sent even when it is 0.
  if (std::exchange(told.magic, magic) == magic) return;
  player.send(
      event::MagicLevelChange{static_cast<std::uint16_t>(magic.level), static_cast<std::uint8_t>(magic.percent)});
  player.send(event::BaseMagicLevelChange{static_cast<std::uint16_t>(magic.base)});
}

void Progress::train(Player& player, Skill skill, std::uint64_t tries) {
  constexpr const char* kNames[] = {"fist fighting",     "club fighting", "sword fighting", "axe fighting",
                                    "distance fighting", "shielding",     "fishing"};
  const auto number = static_cast<std::size_t>(skill);
  TrainingProgress& trained = player.state<Growth>().skills.at(number);
  if (advance(trained, tries, triesForSkill)) {
    player.tell(MessageMode::Game, fmt::format("You advanced in {}.", kNames[number]));
    announceSkill(player, skill, trained.level);
  }
  sendSkills(player);
}

void Progress::trainMagic(Player& player, std::uint64_t manaSpent) {
  TrainingProgress& magic = player.state<Growth>().magic;
  if (advance(magic, manaSpent, manaForMagic)) {
    player.tell(MessageMode::Game, fmt::format("You advanced to magic level {}.", magic.level));
    announceSkill(player, std::nullopt, magic.level);
  }
  sendSkills(player);
}

void Progress::onHurt(const Hit& hit) {
  if (!hit.source || hit.element != CombatElement::Physical) return;
  if (Player* attacker = hit.source->player()) train(*attacker, weaponSkill(*attacker));
  // Not an else: in a fight between players one hit can train both of them.
  if (Player* target = hit.target.player(); target && shieldOf(*target) > 0) train(*target, Skill::Shielding);
}

// Experience

/// After the level was set directly, the experience is the minimum of that level.
std::uint64_t Progress::experience(Player& player) const {
  const std::uint64_t kept = player.state<Growth>().experience, first = experienceFor(player.level());
  return kept >= first && kept < experienceFor(player.level() + 1) ? kept : first;
}

void Progress::addExperience(Player& player, std::int64_t points) {
  constexpr std::uint16_t kHighestLevel = 5000;
  // Added with a sign and held at 0, because a loss greater than the total would wrap to a huge
  // number once unsigned.
  const auto total =
      static_cast<std::uint64_t>(std::max<std::int64_t>(static_cast<std::int64_t>(experience(player)) + points, 0));
  // Stored before setLevel, as onLevelChange asks experience() again: the old total would lie
  // outside the new level and be replaced by its minimum.
  player.state<Growth>().experience = total;
  const std::uint16_t before = player.level();
  std::uint16_t level = before;
  while (level < kHighestLevel && total >= experienceFor(level + 1)) ++level;
  while (total < experienceFor(level)) --level;
  // Without a new level onLevelChange does not run, so the new total is sent from here.
  if (level == before) return sendLevel(player);
  game().setLevel(player, level);
  player.tell(MessageMode::Game,
              fmt::format("You {} from level {} to level {}.", level > before ? "advanced" : "fell", before, level));
}

void Progress::onKill(Player& killer, const Creature& dead) {
  const std::vector<Player*> sharers = topic<Parties>().sharersWith(killer);
  // Each gets the same whole number, and the remainder is dropped: 100 among three is 33 each.
  // Without sharers the division is not reached.
  for (Player* player : sharers) gain(*player, dead.monster->experience / std::ssize(sharers));
}

void Progress::gain(Player& player, std::int64_t points) {
  const Growth& growth = player.state<Growth>();
  // The bonuses are added together, and the stamina multiplies them. At level 1, rested and
  // without a boost, 100 points become 100 * 150 * 150 / 10'000 = 225. Dividing last keeps the
  // fractions until the end.
  points = points * (100 + lowLevelBonus(player) + boostBonus(player)) * staminaRate(growth.stamina) / 10'000;
  if (points > 0) {
    player.tell(MessageMode::Exp, fmt::format("You gained {} experience point{}.", points, points == 1 ? "" : "s"));
    addExperience(player, points);
    setSoul(player, growth.soul + 1);
  }
  // A minute with a kill in it is a minute of hunting.
  if (std::int64_t& paidUntil = player.state<ThisVisit>().staminaPaidUntil; unixTime() >= paidUntil) {
    // More kills within these 60 seconds cost no stamina. The minute is also taken when the kill
    // gave no points.
    paidUntil = unixTime() + 60;
    setStamina(player, growth.stamina - 1);
  }
}

void Progress::onLevelChange(Player& player) {
  // Writes back what experience() makes of the total: one that belongs to the new level stays,
  // another becomes that level's minimum.
  player.state<Growth>().experience = experience(player);
  sendLevel(player);
  sendRates(player);
}

void Progress::sendLevel(Player& player) const {
  const std::uint64_t total = experience(player), first = experienceFor(player.level());
  const std::uint64_t whole = player.dialect().has(Feature::GameLevelPercentU16) ? 10'000 : 100;
  // experience() does not return less than `first`, so the unsigned difference cannot wrap. A
  // quarter of the way is 25, or 2500 for clients with the finer scale.
  const std::uint64_t done = whole * (total - first) / (experienceFor(player.level() + 1) - first);
  player.send(event::ExperienceChange{total});
  player.send(event::LevelChange{player.level(), static_cast<std::uint16_t>(done)});
}

void Progress::sendRates(Player& player) const {
  if (!player.dialect().has(Feature::GameExperienceBonus)) return;
  const auto send = [&](ExperienceRate kind, int percent) {
    player.send(event::ExperienceRateChange{kind, static_cast<std::uint16_t>(percent)});
  };
  send(ExperienceRate::Base, 100);
  send(ExperienceRate::XpBoost, boostBonus(player));
  send(ExperienceRate::LowLevel, lowLevelBonus(player));
  send(ExperienceRate::StaminaMultiplier, staminaRate(player.state<Growth>().stamina));
}

std::uint32_t Progress::boostSeconds(Player& player) {
  const std::int64_t end = player.state<StoredValues>().get(StoredValues::kBoostEnd);
  return static_cast<std::uint32_t>(std::max<std::int64_t>(end - unixTime(), 0));
}

void Progress::boostChanged(Player& player) {
  Ref<Event>& ending = player.state<ThisVisit>().boostEnding;
  // Without this, a changed boost would leave the earlier timer pending beside the new one.
  if (ending) ending->cancel();
  // When the timer fires it calls this method again. If nothing is left by then, no new timer is
  // set and the client is sent a boost of 0; if the end was moved, the rest is waited for.
  if (const std::int64_t left = boostSeconds(player); left > 0)
    ending = scheduleEvent(
        &player, [this, &player] { boostChanged(player); }, left * 1000);
  game().sendInfo(player);
  sendRates(player);
}

// Soul and stamina

int Progress::stamina(Player& player) const { return player.state<Growth>().stamina; }

int Progress::soul(Player& player) const { return player.state<Growth>().soul; }

void Progress::setSoul(Player& player, int soul) {
  player.send(
      event::SoulChange{static_cast<std::uint8_t>(player.state<Growth>().soul = std::clamp(soul, 0, kFullSoul))});
}

void Progress::setStamina(Player& player, int minutes) {
  // login and gain rely on the clamp: they pass sums that can lie above the maximum or below 0.
  const int stamina = player.state<Growth>().stamina = std::clamp(minutes, 0, kFullStamina);
  player.send(event::StaminaChange{static_cast<std::uint16_t>(stamina)});
  sendRates(player);
}

}  // namespace qn::practice
