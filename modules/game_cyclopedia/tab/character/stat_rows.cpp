/*
 * Turns the server's numbers on offence, defence and other stats into rows of finished text, so
 * that they can be tested without widgets. offenceRows(), defenceRows() and miscRows() each fill
 * Column objects from top to bottom and hand over their rows. Order carries meaning: a Sub row
 * belongs to the nearest Main row above it, so shares must be written straight after their total
 * or header. Names stay English in the tables and calls and are translated as a row is built,
 * while percentText() and augmentText() shape the values.
 */
#include "modules/game_cyclopedia/tab/character/stat_rows.h"

#include "engine/base/text.h"
#include "engine/base/translation_marker.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/combat_elements.h"
#include "modules/gamelib/skill_remarks.h"
#include "rules/spells.h"

namespace qn::game_cyclopedia {
namespace {

using NumberName = std::pair<double, const char*>;

// The keys are doubles so that one lookup serves all three tables. Small whole numbers are exact
// in a double, so comparing for equality finds them.
constexpr NumberName kElementNames[] = {{0, N_("Physical")},   {1, N_("Fire")},        {2, N_("Earth")},
                                        {3, N_("Energy")},     {4, N_("Ice")},         {5, N_("Holy")},
                                        {6, N_("Death")},      {7, N_("Healing")},     {8, N_("Drowning")},
                                        {9, N_("Life Drain")}, {10, N_("Mana Drain")}, {11, N_("Agony")}};
// The server numbers the skills in two ways.
constexpr NumberName kBonusSkillNames[] = {
    {1, N_("Magic Level")},   {6, N_("Shielding")},     {7, N_("Distance Fighting")}, {8, N_("Sword Fighting")},
    {9, N_("Club Fighting")}, {10, N_("Axe Fighting")}, {11, N_("Fist Fighting")},    {13, N_("Fishing")}};
// Used for the skill behind the defence value, while bySkill() reads the table above. The two must
// not be mixed: 8 is Sword Fighting there but Critical Hits here, and a mistake would show a wrong
// name without any error.
constexpr NumberName kWeaponSkillNames[] = {
    {0, N_("Fist Fighting")},     {1, N_("Club Fighting")}, {2, N_("Sword Fighting")}, {3, N_("Axe Fighting")},
    {4, N_("Distance Fighting")}, {5, N_("Shielding")},     {6, N_("Fishing")},        {7, N_("Magic Level")},
    {8, N_("Critical Hits")},     {9, N_("Life Leech")},    {10, N_("Mana Leech")}};

// With isPercent the value is a fraction and is shown times 100. The sign is fixed text that does
// not depend on the value, and the suffix is used for plain amounts only.
struct AugmentType {
  int type;
  const char* name;
  bool isPercent;
  const char *sign = "+", *suffix = "";
};
// Cooldown is the one type that is shown as a reduction and with a unit.
constexpr AugmentType kAugmentTypes[] = {
    {1, N_("Mana Cost"), false},          {2, N_("Base Damage"), true},           {3, N_("Base Healing"), true},
    {4, N_("Cooldown"), false, "-", "s"}, {5, N_("Critical Extra Damage"), true}, {6, N_("Life Leech"), true},
    {7, N_("Mana Leech"), true}};

// A number missing from the table gets the name in `otherwise`. Both are passed in English and
// translated here, so callers must not translate them first.
std::string nameOf(std::span<const NumberName> names, double number, const char* otherwise) {
  const auto found = std::ranges::find(names, number, &NumberName::first);
  return tr(found == names.end() ? otherwise : found->second);
}

/// Writes rows into a column. Names are given in English.
class Column {
 public:
  using Form = std::string (*)(double);
  struct Share {
    const char* name;
    double value;
  };

  // An empty value is what marks a main row as a header.
  void header(const char* name) { rows.push_back({StatRow::Kind::Main, tr(name), {}}); }
  /// A total and the shares that it is made of. One of 0 is left out, unless shares need it above them.
  void total(Form form, const char* name, double value, std::initializer_list<Share> parts = {},
             std::optional<CombatElement> element = {}) {
    // The number of shares decides, not their values. Cleave at 0 has no shares and vanishes,
    // while Mitigation at 0 still gets its row and five shares below it.
    if (value != 0 || parts.size() > 0) rows.push_back({StatRow::Kind::Main, tr(name), form(value), element});
    shares(form, parts);
  }
  void shares(Form form, std::initializer_list<Share> parts) {
    // Shares of 0 are written too.
    for (const Share& part : parts) sub(tr(part.name), form(part.value));
  }
  // Takes a translated name, unlike the other methods, because callers often build it from a
  // pattern and an argument.
  void sub(std::string translatedName, std::string value) {
    rows.push_back({StatRow::Kind::Sub, std::move(translatedName), std::move(value)});
  }
  void byElement(const char* name, const std::vector<event::ElementValue>& values) {
    // Written even for an empty list, since addCritical() adds fixed shares below it that would
    // otherwise fall under the previous total. The cast further down needs the values of
    // CombatElement to match the numbers in kElementNames.
    header(name);
    for (const auto& [element, value] : values)
      sub(tr("from %s", nameOf(kElementNames, static_cast<int>(element), N_("Unknown"))), percentText(value));
  }
  void bySkill(const char* name, const std::vector<event::SkillBonus>& bonuses) {
    // Nothing else is placed under this header, so an empty list leaves no trace.
    if (!bonuses.empty()) header(name);
    for (const auto& [skill, value] : bonuses)
      sub(tr("from %s", nameOf(kBonusSkillNames, skill, N_("Fighting Skill"))), groupThousands(value));
  }
  // Each augment takes two rows without values: the spell, then its effect, indented by spaces.
  void augments(const char* name, const std::vector<event::Augment>& augments) {
    if (!augments.empty()) header(name);
    for (const event::Augment& augment : augments) {
      // Null for a spell that the rules do not know; its number is then shown instead of a name.
      const Spell* spell = spellById(augment.spellId);
      sub(spell ? spell->name : tr("Unknown Spell (%d)", augment.spellId), {});
      sub("     " + augmentText(augment), {});
    }
  }

  std::vector<StatRow> rows;
};

// The type Form picks the version of groupThousands that takes a double.
constexpr Column::Form kPlain = groupThousands, kPercent = percentText;

void addDamage(Column& column, const event::DamageStats& s) {
  // The element arrives as a plain number. It is rounded and held within 0 to 255 before the cast,
  // so 300 becomes 255 and -1 becomes 0.
  const auto element = static_cast<CombatElement>(std::clamp<std::int64_t>(roundToWhole(s.weaponElementType), 0, 255));
  column.total(kPlain, N_("Flat Damage and healing"), s.flatDamage,
               {{N_("From Character Level"), s.flatDamageBase}, {N_("From Wheel of destiny"), s.flatDamageWheel}});
  column.total(kPlain, N_("Attack Value"), s.weaponAttack,
               {{N_("From Flat Bonus"), s.weaponFlatModifier},
                {N_("From Magic Level"), s.weaponDamage},
                {N_("From Equipment"), s.weaponSkillLevel},
                {N_("From Combat Tactics"), s.weaponSkillModifier}},
               element);
  // Has no shares, so it disappears when nothing is converted, while the attack value above stays
  // even at 0.
  column.total(kPercent, N_("Converted Damage"), s.weaponElementDamage, {}, element);
}

// The leech totals are percentages and keep their rows at 0 because of their shares. The gains per
// hit and per kill are plain amounts and appear only when they are not 0.
void addLeech(Column& column, const event::LeechStats& s) {
  column.total(kPercent, N_("Life Leech"), s.lifeLeechTotal,
               {{N_("From Equipment"), s.lifeLeechBase},
                {N_("From Imbuements"), s.lifeLeechImbuement},
                {N_("From Wheel of Destiny"), s.lifeLeechWheel},
                {N_("From Event Bonus"), s.lifeLeechEventBonus}});
  column.total(kPlain, N_("Life Gain on hit"), s.lifeGainHit);
  column.total(kPlain, N_("Life Gain on kill"), s.lifeGainKill);
  column.total(kPercent, N_("Mana Leech"), s.manaLeechTotal,
               {{N_("From Base"), s.manaLeechBase},
                {N_("From Equipment"), s.manaLeechImbuement},
                {N_("From Wheel"), s.manaLeechWheel},
                {N_("From Event"), s.manaLeechEventBonus}});
  column.total(kPlain, N_("Mana Gain on hit"), s.manaGainHit);
  column.total(kPlain, N_("Mana Gain on kill"), s.manaGainKill);
}

void addBonuses(Column& column, const event::BonusStats& s) {
  column.total(kPercent, N_("Onslaught"), s.onslaught,
               {{N_("From Equipment"), s.onslaughtBase},
                {N_("From Amplification"), s.onslaughtBonus},
                {N_("From Event Bonus"), s.onslaughtEventBonus}});
  // Needs no condition, as the share for powerful foes always follows.
  column.header(N_("Damage against Specific Targets"));
  column.shares(kPercent, {{N_("against Powerful Foes"), s.damagePowerfulFoes}});
  for (const auto& [name, value] : s.damageSpecificTargets)
    column.sub(tr("against %s", name.empty() ? tr("Unknown") : name), percentText(value));
  column.bySkill(N_("Auto-Attack Extra Damage"), s.extraDamageSkills);
  column.bySkill(N_("Extra Spell Damage"), s.extraDamageSpells);
  column.bySkill(N_("Extra Spell Healing"), s.extraHealingSpells);
}

// Servers swap the fields "Equipament" and "Flat".
void addCritical(Column& column, const event::CriticalStats& s) {
  column.header(N_("Critical Hit"));
  column.total(kPercent, N_("Chance"), s.critChanceTotal,
               {{N_("from flat Bonus"), s.critChanceEquipament},
                {N_("from Equipment"), s.critChanceFlat},
                {N_("from Imbuement"), s.critChanceImbuement},
                {N_("from Wheel of destiny"), s.critChanceWheel},
                {N_("from Concoction"), s.critChanceConcoction}});
  column.byElement(N_("Critical Chance by Type"), s.damageElements);
  // These continue the list by type above, so they must stay directly behind it. The same holds
  // for the pair after the critical damage.
  column.shares(kPercent,
                {{N_("from Offensive Runes"), s.offensiveRuneDamage}, {N_("from Auto Attack"), s.autoAttackDamage}});
  column.total(kPercent, N_("Extra damage"), s.critDamageTotal,
               {{N_("from flat Bonus"), s.critDamageEquipament},
                {N_("from Equipment"), s.critDamageFlat},
                {N_("from Imbuement"), s.critDamageImbuement},
                {N_("from Wheel of destiny"), s.critDamageWheel},
                {N_("from Concoction"), s.critDamageConcoction}});
  column.byElement(N_("Critical Damage by Type"), s.critDamageElements);
  column.shares(kPercent, {{N_("from Offensive Runes"), s.critDamageOffensiveRunes},
                           {N_("from Auto Attack"), s.critDamageAutoAttack}});
}

void addReach(Column& column, const event::ReachStats& s) {
  column.total(kPercent, N_("Cleave"), s.cleavePercent);
  if (!s.weaponAccuracy.empty()) column.header(N_("Distance Fighting Accuracy"));
  for (const auto& [range, chance] : s.weaponAccuracy) column.sub(tr("Range %d", range), percentText(chance));
  // The list may hold nothing but zeros, so the header depends on the values and not on the
  // length.
  if (std::ranges::any_of(s.perfectShotDamage, [](double damage) { return damage > 0; }))
    column.header(N_("Perfect Shot Damage Bonus"));
  // The position gives the range, counted from 1: {0, 0, 12} yields the single row "from Range 3"
  // with "+12".
  for (std::size_t i = 0; i < s.perfectShotDamage.size(); ++i)
    if (s.perfectShotDamage[i] > 0)
      column.sub(tr("from Range %d", i + 1), "+" + groupThousands(s.perfectShotDamage[i]));
  column.total(kPercent, N_("Damage Against Targets \nAbove 95%% hit points"), s.damageHighHp);
  column.total(kPercent, N_("Damage Against Targets \nBelow 30%% hit points"), s.damageLowHp);
  column.total(kPercent, N_("Armor Penetration"), s.armorPenetration);
  column.byElement(N_("Elemental Pierce"), s.elementalPierce);
}

}  // namespace

std::string percentText(double fraction) {
  const double percent = percentOf(fraction);
  // The sign is chosen after percentOf() has rounded, so 0.00009 becomes 0 and gets no plus. A
  // negative number brings its own minus.
  return (percent > 0 ? "+ " : "") + groupThousands(percent) + "%";
}

// Type 4 with value 2 is formatted as "2.0s", and the sign and name make it "-2.0s Cooldown". Type
// 2 with 0.1 is a fraction and gives "+10% Base Damage". A type that is not in the table keeps its
// raw value with one decimal and shows its number.
std::string augmentText(const event::Augment& augment) {
  const auto* known = std::ranges::find(kAugmentTypes, augment.type, &AugmentType::type);
  if (known == std::end(kAugmentTypes))
    return groupThousands(fmt::format("+{:.1f} {}", augment.value, tr("Augment Type %d", augment.type)));
  const std::string amount = known->isPercent ? groupThousands(percentOf(augment.value)) + "%"
                                              : groupThousands(fmt::format("{:.1f}{}", augment.value, known->suffix));
  return known->sign + amount + " " + tr(known->name);
}

// The order of the calls is the order on the page: damage, leech and bonuses at the left, critical
// hits and reach at the right.
StatColumns offenceRows(const event::CyclopediaCharacterOffenceStats& stats) {
  Column left, right;
  addDamage(left, stats.damage);
  addLeech(left, stats.leech);
  addBonuses(left, stats.bonus);
  addCritical(right, stats.critical);
  addReach(right, stats.reach);
  return {left.rows, right.rows};
}

StatColumns defenceRows(const event::CyclopediaCharacterDefenceStats& s) {
  Column left, right;
  left.total(kPlain, N_("Defence Value"), s.defense,
             {{N_("From Equipment"), s.defenseEquipment}, {N_("From Wheel"), s.defenseWheel}});
  // Stands here to fall under Defence Value, as a further line below its shares. The server says
  // which skill it is, so the name is looked up.
  left.sub(nameOf(kWeaponSkillNames, s.defenseSkillType, N_("Fighting Skill")), groupThousands(s.shieldingSkill));
  left.total(kPlain, N_("Armor Value"), s.armor);
  left.total(kPercent, N_("Mitigation"), s.mitigation,
             {{N_("From Shielding"), s.mitigationShield},
              {N_("From Combat Tactics"), s.mitigationCombatTactics},
              {N_("From Base"), s.mitigationBase},
              {N_("From Equipment"), s.mitigationEquipment},
              {N_("From Wheel"), s.mitigationWheel}});
  left.total(
      kPercent, N_("Dodge"), s.dodgeTotal,
      {{N_("From Base"), s.dodgeBase}, {N_("From Amplification"), s.dodgeBonus}, {N_("From Wheel"), s.dodgeWheel}});
  left.total(kPlain, N_("Magic Shield Capacity"), s.magicShieldCapacity, {{N_("Flat"), s.magicShieldCapacityFlat}});
  // A separate call, because total() writes all its shares in one form, and this one is a
  // percentage beside a plain capacity. It must follow at once to stay under the same row.
  left.shares(kPercent, {{N_("Percent"), s.magicShieldCapacityPercent}});
  left.total(kPlain, N_("Reflect Physical"), s.reflectPhysical);

  // Collected by element so that the loop below can ask for any of them. If an element is sent
  // twice, the last value counts.
  std::map<CombatElement, double> resistances;
  for (const auto& [element, value] : s.resistances) resistances[element] = value;
  right.header(N_("Resistances"));
  // elementLooks() sets the rows and their order, not the server. An element without a value is
  // created in the map as 0 and still gets its row.
  for (const ElementLook& look : elementLooks()) {
    const double percent = resistances[look.element] * 100;
    // Pushed directly, since total() would hide a 0 and sets no colour. A resistance of 0.125
    // reads "+12.50%" in the raised colour, and 0 reads "+0.00%" in white.
    right.rows.push_back({StatRow::Kind::Main, "     " + tr(look.name),
                          groupThousands(fmt::format("{:+.2f}%", percent)), look.element,
                          percent > 0   ? kRaisedStat
                          : percent < 0 ? kLoweredStat
                                        : Color{0xff, 0xff, 0xff}});
  }
  return {left.rows, right.rows};
}

// Fills one column and returns the right one empty.
StatColumns miscRows(const event::CyclopediaCharacterMiscStats& s) {
  Column left;
  left.total(kPercent, N_("Momentum"), s.momentumTotal,
             {{N_("from Equipment"), s.momentumBase},
              {N_("from Amplification"), s.momentumBonus},
              {N_("from Wheel"), s.momentumWheel},
              {N_("from Event Bonus"), s.momentumEvent}});
  left.total(kPercent, N_("Dodge"), s.dodgeTotal,
             {{N_("from Equipment"), s.dodgeBase},
              {N_("from Amplification"), s.dodgeBonus},
              {N_("from Wheel"), s.dodgeWheel},
              {N_("from Event Bonus"), s.dodgeEvent}});
  left.total(kPercent, N_("Damage Reflection"), s.damageReflectionTotal,
             {{N_("from Equipment"), s.damageReflectionBase},
              {N_("from Amplification"), s.damageReflectionBonus},
              {N_("from Event Bonus"), s.damageReflectionEvent}});
  // Made of two numbers, which total() cannot write, and shown even when there are no blessings.
  left.rows.push_back(
      {StatRow::Kind::Main, tr("Blessings"), groupThousands(s.haveBlesses) + "/" + groupThousands(s.totalBlesses)});
  left.augments(N_("Weapon Proficiency Spell Augments"), s.weaponProficiencyAugments);
  left.augments(N_("Wheel of Destiny Spell Augments"), s.wheelAugments);
  left.augments(N_("Equipment Spell Augments"), s.equippedAugments);
  return {left.rows, {}};
}

}  // namespace qn::game_cyclopedia
