// The rows of the gem mods. A mod's id is its place here; servers' gems and the sheets of icons
// (modules/game_wheel/pictures.py) name it by that, so no row may move.

#include <fmt/format.h>

#include "engine/base/translation_marker.h"
#include "rules/wheel_gems.h"

namespace qn::wheel {
namespace {

using enum BonusType;

// A penalty is fixed: a weakness of -2 stays the same at every tier, while a positive resistance
// rises.
ModEffect resist(std::string_view what, double percent) { return {Defense, std::string(what), percent, percent < 0}; }
// The amount is in steps, not points; stepsWorth() makes of it what the vocation gets, so one row
// serves all five.
ModEffect life(int steps) { return {Life, N_("Hit Points"), static_cast<double>(steps)}; }
ModEffect mana(int steps) { return {Mana, N_("Mana"), static_cast<double>(steps)}; }
ModEffect capacity(int steps) { return {Capacity, N_("Capacity"), static_cast<double>(steps)}; }

// The result is still a pattern: %s waits for the value of the tier, and %% stands for a percent
// sign. Fire at 2 gives "+%s%% Fire Resistance" and ten steps of life "+%s Hit Points". A fixed
// effect has its number written in and leaves no placeholder.
std::string lineOf(const ModEffect& effect) {
  const std::string name = effect.name + (effect.type == Defense ? " Resistance" : "");
  if (effect.isFixed) return fmt::format("{}%% {}", effect.base, name);
  const bool isAmount = effect.type == Life || effect.type == Mana || effect.type == Capacity;
  return (isAmount ? "+%s " : "+%s%% ") + name;
}

Mod plain(const ModEffect& first, const std::optional<ModEffect>& second = {}) {
  return {.first = first, .second = second, .tooltip = lineOf(first) + (second ? "\n" + lineOf(*second) : "")};
}

// Makes the 46 basic mods, 0 to 45, for every vocation alike. The order of the statements and of
// the names in kElements decides the ids, so both are as fixed as the rows.
std::vector<Mod> basicMods() {
  constexpr const char* kElements[] = {N_("Fire"), N_("Earth"), N_("Ice"), N_("Energy")};
  constexpr const char *kPhysical = N_("Physical"), *kHoly = N_("Holy"), *kDeath = N_("Death");
  std::vector<Mod> mods{plain(resist(kPhysical, 1)), plain(resist(kHoly, 1)), plain(resist(kDeath, 1))};
  for (const char* element : kElements) mods.push_back(plain(resist(element, 2)));  // 3 to 6
  mods.push_back(plain(resist(kHoly, 2), resist(kDeath, -1)));
  mods.push_back(plain(resist(kDeath, 2), resist(kHoly, -1)));
  // Each pair once, without regard to order: Fire with Earth, Ice and Energy are 9 to 11, Earth
  // with Ice and Energy 12 and 13, Ice with Energy 14.
  for (int one = 0; one < 4; ++one)  // 9 to 14
    for (int other = one + 1; other < 4; ++other)
      mods.push_back(plain(resist(kElements[one], 1.2), resist(kElements[other], 1.2)));
  // Here the order within a pair counts, as the first is raised and the second lowered: 15 is Fire
  // over Earth, 18 is Earth over Fire.
  for (int one = 0; one < 4; ++one)  // 15 to 26
    for (int other = 0; other < 4; ++other)
      if (one != other) mods.push_back(plain(resist(kElements[one], 3), resist(kElements[other], -2)));
  mods.push_back(plain(resist(N_("Mana Drain"), 3)));
  mods.push_back(plain(resist(N_("Life Drain"), 3)));
  mods.push_back(plain(life(10), capacity(10)));
  mods.push_back(plain({Mitigation, N_("Mitigation Multiplier"), 5}));  // 30
  mods.back().desc = N_("Increases your mitigation multiplicatively.");
  for (const auto amount : {life, mana, capacity}) mods.push_back(plain(amount(20)));
  // The amount changes slowest: life with the four elements is 34 to 37, mana 38 to 41, capacity
  // 42 to 45.
  for (const auto amount : {life, mana, capacity})  // 34 to 45
    for (const char* element : kElements) mods.push_back(plain(amount(10), resist(element, 1)));
  return mods;
}

Mod special(const char* name, double percent, const char* description) {
  Mod mod = plain({Special, name, percent});
  mod.desc = description;
  return mod;
}

// The tooltip names only the effect, so showDesc puts the description with the spell above it.
// Without that, two spells with the same kind of bonus would read alike.
Mod augment(const char* spell, const ModEffect& effect) {
  return {.first = effect,
          .tooltip = lineOf(effect),
          .desc = fmt::format("Aug. {}", spell),
          .showDesc = true,
          .subject = spell};
}
Mod damage(const char* spell, double percent) { return augment(spell, {Augment, N_("Base Damage"), percent}); }
Mod healing(const char* spell, double percent) { return augment(spell, {Augment, N_("Base Healing"), percent}); }
Mod critical(const char* spell, double percent) {
  return augment(spell, {Augment, N_("Critical Extra Damage"), percent});
}
// The seconds are the same at every tier and are kept only in the tooltip's first line. What grows
// is the effect beneath, 0.35 for each tier.
Mod cooldown(const char* spell, int seconds) {
  Mod mod = augment(spell, {Cooldown, N_("Momentum"), 0.35});
  mod.tooltip = fmt::format("-{}s Cooldown\n{}", seconds, mod.tooltip);
  return mod;
}

// Writes its own tooltip, because lineOf() would add a percent sign, and these are points: 100,
// 110, 120 and 150 by tier.
Mod mastery(Vocation vocation, int domain) {
  const std::string perk(revelationName(vocation, domain));
  return {.first = {Revelation, perk, 100},
          .tooltip = "+%s " + perk,
          .desc = N_("Revelation Mastery"),
          .showDesc = true,
          .subject = perk,
          .domain = domain};
}

// The place, and also the id, of the "Full Mend" row in flatSupremeMods(). It must follow that
// row.
constexpr int kOnlyForMages = 4;

std::vector<Mod> flatSupremeMods(Vocation vocation) {
  return {special(N_("Dodge"), 0.3, N_("Your chance to evade an attack completely.")),
          special(N_("Critical Extra Damage"), 2, N_("What a critical hit deals beyond an ordinary one.")),
          special(N_("Life Leech"), 2, N_("The share of your damage that returns to you as hit points.")),
          special(N_("Mana Leech"), 0.8, N_("The share of your damage that returns to you as mana.")),
          healing("Full Mend", 5),
          mastery(vocation, 0)};
}

/// The masteries of the vocation's own three revelation perks follow them.
struct Augments {
  // Each vocation owns a block of ids that holds its augments and then three masteries: 6 to 23,
  // 24 to 41, 42 to 58, 59 to 75 and 76 to 93. The blocks touch, so one more row in any but the
  // last would run into the next vocation's ids.
  int firstId;
  std::vector<Mod> mods;
};

Augments augmentsOf(Vocation vocation) {
  switch (vocation) {
    case Vocation::Knight:
      return {6,
              {cooldown("Avatar of Steel", 600), cooldown("Executioner's Throw", 2), cooldown("Battle Fury", 10),
               cooldown("Taunt", 1), damage("Front Sweep", 8), damage("Groundshaker", 7), damage("Fierce Berserk", 5),
               damage("Heavy Blow", 10), damage("Round Swing", 6), damage("Stomp", 7), critical("Flying Blade", 12),
               critical("Great Round Swing", 8), critical("Cleave", 10), healing("Bind Wounds", 10),
               healing("Second Wind", 8)}};
    case Vocation::Paladin:
      return {24,
              {cooldown("Avatar of Light", 600), cooldown("Divine Empowerment", 4), cooldown("Divine Dazzle", 3),
               cooldown("Swift Foot", 2), cooldown("Hawk Eye", 5), damage("Divine Caldera", 5),
               damage("Divine Grenade", 6), damage("Sun Dart", 8), damage("Phantom Spear", 10),
               critical("Strong Ethereal Spear", 12), critical("Sunburst", 8), critical("Winged Shot", 10),
               healing("Dawn Prayer", 8), healing("Last Rite", 6), healing("Greater Mend", 10)}};
    case Vocation::Sorcerer:
      return {42,
              {cooldown("Avatar of Storm", 600), cooldown("Sap Strength", 2), cooldown("Mana Ward", 2),
               damage("Energy Wave", 5), damage("Great Fire Wave", 5), damage("Thunderbolt", 8), damage("Meteor", 8),
               damage("Long Arc", 10), damage("Firestorm", 6), damage("Grave Touch", 10), critical("Tempest", 10),
               critical("Dragon's Breath", 8), critical("Crackling Wave", 8), critical("Flame Fan", 12)}};
    case Vocation::Druid:
      return {59,
              {cooldown("Avatar of Nature", 600), cooldown("Nature's Embrace", 5), cooldown("Twin Bursts", 2),
               damage("Strong Ice Wave", 8), damage("Terra Wave", 5), damage("Ice Lance", 8), damage("Earthquake", 6),
               critical("Blizzard", 10), critical("Stone Lance", 12), critical("Bramble Wave", 8),
               healing("Heal Friend", 5), healing("Mass Healing", 5), healing("Rescue Friend", 6),
               healing("Circle of Mending", 6)}};
    // Only the monk gets here, since modsOf() turns away whatever is not a wheel vocation.
    default:
      return {76,
              {cooldown("Avatar of Balance", 600), cooldown("Mystic Repulse", 2), cooldown("Wind Step", 2),
               cooldown("Still Water", 4), damage("Spiritual Outburst", 5), damage("Chained Penance", 6),
               damage("Flurry of Blows", 7), damage("Quick Jab", 10), damage("Thunder Palm", 8),
               critical("Sweeping Takedown", 8), critical("Crane Kick", 12), critical("Spiral Strike", 10),
               critical("Rising Dragon", 10), healing("Mass Spirit Mend", 5), healing("Mend Friend", 8)}};
  }
}

// Puts the supreme mods before the basic ones, each by rising id, as the search in findMod()
// needs. Every vocation ends with 23 supreme mods: mages have 6 + 14 + 3, the others 5 + 15 + 3.
// With the 46 basic ones that makes 69.
std::vector<Mod> allMods(Vocation vocation) {
  std::vector<Mod> all;
  const auto add = [&](std::vector<Mod> mods, int id, bool supreme) {
    for (Mod& mod : mods) {
      mod.id = id++;
      mod.supreme = supreme;
      all.push_back(std::move(mod));
    }
  };
  add(flatSupremeMods(vocation), 0, true);
  // Comes after the numbering, so that the mastery behind the removed row keeps id 5 and a gap
  // remains at 4. It must also come before anything else is added, though only the first places
  // matter to it.
  if (vocation != Vocation::Sorcerer && vocation != Vocation::Druid) all.erase(all.begin() + kOnlyForMages);
  Augments own = augmentsOf(vocation);
  // Starts at 1 because the mastery of domain 0 is already among the flat mods.
  for (int domain = 1; domain < kDomains; ++domain) own.mods.push_back(mastery(vocation, domain));
  add(std::move(own.mods), own.firstId, true);
  add(basicMods(), 0, false);
  return all;
}

}  // namespace

// Builds a vocation's list when it is first asked for and leaves it unchanged afterwards, so
// references to it and the pointers from findMod() stay valid. Place 0 is never filled and serves
// as the empty list for any other vocation.
const std::vector<Mod>& modsOf(Vocation vocation) {
  static std::vector<Mod> byVocation[kVocations + 1];
  if (!isWheelVocation(vocation)) return byVocation[0];
  std::vector<Mod>& mods = byVocation[static_cast<int>(vocation)];
  if (mods.empty()) mods = allMods(vocation);
  return mods;
}

}  // namespace qn::wheel
