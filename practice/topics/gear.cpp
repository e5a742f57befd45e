// What worn things do beyond their attack and armour, and the combat statistics that newer clients show.

#include <cmath>

#include "engine/protocol/messages/player.h"
#include "practice/topics/item_wear.h"
#include "practice/topics/progress.h"
#include "practice/weapon.h"

namespace qn::practice {
namespace {

using enum CombatElement;

/// Shares are fractions.
struct GearBonus {
  // Found by the first row with this id, so a second row for an item would have no effect.
  std::uint16_t item;
  int melee = 0, speed = 0;  // added to the skills of fist, club, sword and axe; to the base speed
  CombatElement element = Physical;
  double absorbed = 0, converted = 0;  // of that element
  double leech = 0, critical = 0;
};
constexpr GearBonus kGearBonuses[] = {
    {.item = 3050, .melee = 4},                             // power ring
    {.item = 3053, .speed = 60},                            // time ring
    {.item = 3556, .speed = 40},                            // boots of haste
    {.item = 3048, .absorbed = 0.2},                        // might ring
    {.item = 3081, .absorbed = 0.8},                        // stone skin amulet
    {.item = 3082, .element = LifeDrain, .absorbed = 0.2},  // garlic necklace
    {.item = 23544, .element = Fire, .absorbed = 0.08},     // ember boots
    {.item = 3417, .element = Ice, .absorbed = 0.1},        // frost shield
    {.item = 3276, .element = Fire, .converted = 0.3},      // fire blade
    {.item = 3277, .element = Ice, .converted = 0.3},       // frost blade
    {.item = 3084, .leech = 0.05},                          // amulet of life
    {.item = 3079, .critical = 0.1},                        // amulet of power
};
// An item of tier 3 thus gives 0.015.
constexpr double kForEachTier = 0.005, kCriticalDamage = 0.5;

/// What has been added to his speed, and what his client was last told.
struct AppliedGear {
  int speed = 0;
  std::map<std::type_index, Value> told;
};

/// Calls `use(bonus, slot)` for what he wears where it belongs: a ring in the hand does nothing.
template <class Use>
void forGearBonusesOf(const Player& player, Use use) {
  for (std::size_t index = 0; index < Player::kSlots; ++index) {
    const Ref<Item> item = player.worn[index];
    const auto slot = static_cast<InventorySlot>(index);
    const auto* bonus = item ? std::ranges::find(kGearBonuses, item->id(), &GearBonus::item) : std::end(kGearBonuses);
    if (bonus == std::end(kGearBonuses)) continue;
    const Equipment equipment = item->type().equipment();
    // A weapon counts in whichever slot it is; other gear only in its own.
    if (equipment.weaponType > 0 || equipment.clothSlot == index) use(*bonus, slot);
  }
}

double tierBonus(const Player& player, InventorySlot slot) {
  const Ref<Item>& item = player.worn[static_cast<std::size_t>(slot)];
  // An item without state of Wear, or with no tier in it, counts as tier 0.
  const Wear* wear = item ? item->findState<Wear>() : nullptr;
  return wear ? wear->tier.value_or(0) * kForEachTier : 0;
}

event::ImbuementsChange extrasOf(const Player& player) {
  event::ImbuementsChange extras{.onslaught = tierBonus(player, InventorySlot::Left)};
  forGearBonusesOf(player, [&](const GearBonus& bonus, InventorySlot) {
    extras.lifeLeech += bonus.leech;
    // An amulet of life gives 0.05 of life and 0.025 of mana.
    extras.manaLeech += bonus.leech / 2;
    extras.critChance += bonus.critical;
  });
  // Critical damage is fixed, however many items add to the chance.
  if (extras.critChance > 0) extras.critDamage = kCriticalDamage;
  return extras;
}

/// In percent, as some versions know them; the newer of these count leeched amounts in hundredths.
void addExtrasAsSkills(const Player& player, std::map<Skill, int>& skills) {
  if (!player.dialect().has(Feature::GameAdditionalSkills)) return;
  const auto percent = [](double share) { return static_cast<int>(std::lround(share * 100)); };
  // A life leech of 0.05 becomes 5 for older versions and 500 for the newer; mana at 0.025 is
  // rounded from 2.5 to 3, or sent as 250.
  const int parts = player.dialect().has(Feature::GameEnterGameShowAppearance) ? 100 : 1;
  const event::ImbuementsChange extras = extrasOf(player);
  skills[Skill::CriticalChance] += percent(extras.critChance);
  skills[Skill::CriticalDamage] += percent(extras.critDamage);
  // The chance is 100 as soon as there is any leech; only the amount varies.
  skills[Skill::LifeLeechChance] += extras.lifeLeech > 0 ? 100 : 0;
  skills[Skill::LifeLeechAmount] += percent(extras.lifeLeech * parts);
  skills[Skill::ManaLeechChance] += extras.manaLeech > 0 ? 100 : 0;
  skills[Skill::ManaLeechAmount] += percent(extras.manaLeech * parts);
}

// Derives the bonuses from the worn items each time instead of storing them. Progress asks for
// skill bonuses through a callback and each hit goes through absorb, while update brings speed and
// the statistics shown up to date whenever what he carries or his level changes. Only the speed
// already added and the messages last sent are remembered.
class Gear : public Topic {
  void start() override {
    topic<Progress>().addingBonuses.add([](Player& player, SkillBonuses& bonuses) {
      forGearBonusesOf(player, [&](const GearBonus& bonus, InventorySlot) {
        for (Skill skill : {Skill::Fist, Skill::Club, Skill::Sword, Skill::Axe}) bonuses.skills[skill] += bonus.melee;
      });
      addExtrasAsSkills(player, bonuses.skills);
    });
    game().carriedChanged.add([this](Player& player) { update(player); });
    // The level counts because a fifth of it is the flat damage.
    game().levelChanged.add([this](Player& player, std::uint16_t) { update(player); });
    game().hurting.add([this](Hit& hit) { absorb(hit); });
  }

  void login(Player& player) override {
    // A new client knows nothing yet, so all is sent again. The speed stays, as it records what
    // data.speed already contains.
    player.state<AppliedGear>().told.clear();
    update(player);
  }

  void absorb(Hit& hit) {
    Player* player = hit.target.player();
    if (!player) return;
    forGearBonusesOf(*player, [&](const GearBonus& bonus, InventorySlot slot) {
      if (bonus.absorbed == 0 || bonus.element != hit.element) return;
      // Each item takes its share of what the one before has left: 100 against a might ring and a
      // stone skin amulet falls to 16, in either order.
      hit.amount -= static_cast<std::uint32_t>(std::lround(hit.amount * bonus.absorbed));
      topic<ItemWear>().useCharge(*player, slot);
    });
  }

  void update(Player& player) {
    int speed = 0;
    forGearBonusesOf(player, [&](const GearBonus& bonus, InventorySlot) { speed += bonus.speed; });
    // Only the change is applied, so speed from other sources stays. Adding a time ring to boots
    // of haste goes from 40 to 100, hence 60 more; taking it off gives -60.
    if (const int more = speed - std::exchange(player.state<AppliedGear>().speed, speed))
      game().setSpeed(player, static_cast<std::uint16_t>(std::max(player.data.speed + more, 1)));
    sendStatistics(player);
  }

  void sendStatistics(Player& player) const {
    using enum InventorySlot;
    event::ConvertedDamageChange converted;
    event::CombatAbsorbValuesChange absorbed;
    forGearBonusesOf(player, [&](const GearBonus& bonus, InventorySlot) {
      // There is room for one conversion, so the last slot that has one wins.
      if (bonus.converted > 0) converted = {bonus.converted, static_cast<double>(bonus.element)};
      // Combines shares as absorb does: 0.2 and then 0.8 make 0.2 + 0.8 * 0.8 = 0.84, not 1.
      if (bonus.absorbed > 0) absorbed.absorbs[bonus.element] += bonus.absorbed * (1 - absorbed.absorbs[bonus.element]);
    });
    const Weapon weapon = weaponOf(player);
    const auto shield = static_cast<std::uint32_t>(shieldOf(player)),
               armour = static_cast<std::uint32_t>(armorOf(player));

    sendIfNew(player, event::FlatDamageHealingChange{player.level() / 5u});
    sendIfNew(player, event::AttackInfoChange{static_cast<std::uint32_t>(weapon.attack), weapon.element});
    sendIfNew(player, converted);
    sendIfNew(player, extrasOf(player));
    // With shield 30 and armour 50, mitigation is 80 / 2000 = 0.04.
    sendIfNew(player, event::DefenseInfoChange{.defence = shield,
                                               .armour = armour,
                                               .mitigation = (shield + armour) / 2000.0,
                                               .dodge = tierBonus(player, Body)});
    sendIfNew(player, absorbed);
    sendIfNew(player,
              event::ForgeBonusesChange{tierBonus(player, Head), tierBonus(player, Leg), tierBonus(player, Feet)});
  }

  template <class Message>
  static void sendIfNew(Player& player, const Message& message) {
    // Comparing as Value works for all message types alike, and storing and comparing in one step
    // keeps the record in line with what was sent.
    const Value now = toValue(message);
    if (std::exchange(player.state<AppliedGear>().told[typeid(Message)], now) != now) player.send(message);
  }
};

}  // namespace

TOPIC(gear, Gear)

}  // namespace qn::practice
