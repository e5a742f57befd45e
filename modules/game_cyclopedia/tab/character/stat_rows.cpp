#include "modules/game_cyclopedia/tab/character/stat_rows.h"

#include "engine/base/text.h"
#include "modules/gamelib/combat_elements.h"
#include "modules/gamelib/skill_remarks.h"
#include "rules/spells.h"

namespace qn::game_cyclopedia {
namespace {

using NumberName = std::pair<double, const char*>;

constexpr NumberName kElementNames[] = {{0, "Physical"}, {1, "Fire"},       {2, "Earth"},       {3, "Energy"},
                                        {4, "Ice"},      {5, "Holy"},       {6, "Death"},       {7, "Healing"},
                                        {8, "Drowning"}, {9, "Life Drain"}, {10, "Mana Drain"}, {11, "Agony"}};
// The server numbers the skills in two ways.
constexpr NumberName kBonusSkillNames[] = {{1, "Magic Level"},    {6, "Shielding"},     {7, "Distance Fighting"},
                                           {8, "Sword Fighting"}, {9, "Club Fighting"}, {10, "Axe Fighting"},
                                           {11, "Fist Fighting"}, {13, "Fishing"}};
constexpr NumberName kWeaponSkillNames[] = {{0, "Fist Fighting"}, {1, "Club Fighting"},     {2, "Sword Fighting"},
                                            {3, "Axe Fighting"},  {4, "Distance Fighting"}, {5, "Shielding"},
                                            {6, "Fishing"},       {7, "Magic Level"},       {8, "Critical Hits"},
                                            {9, "Life Leech"},    {10, "Mana Leech"}};

struct AugmentType {
  int type;
  const char* name;
  bool isPercent;
  const char *sign = "+", *suffix = "";
};
constexpr AugmentType kAugmentTypes[] = {
    {1, "Mana Cost", false},          {2, "Base Damage", true},           {3, "Base Healing", true},
    {4, "Cooldown", false, "-", "s"}, {5, "Critical Extra Damage", true}, {6, "Life Leech", true},
    {7, "Mana Leech", true}};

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

  void header(const char* name) { rows.push_back({StatRow::Kind::Main, tr(name), {}}); }
  /// A total and the shares that it is made of. One of 0 is left out, unless shares need it above them.
  void total(Form form, const char* name, double value, std::initializer_list<Share> parts = {},
             std::optional<CombatElement> element = {}) {
    if (value != 0 || parts.size() > 0) rows.push_back({StatRow::Kind::Main, tr(name), form(value), element});
    shares(form, parts);
  }
  void shares(Form form, std::initializer_list<Share> parts) {
    for (const Share& part : parts) sub(tr(part.name), form(part.value));
  }
  void sub(std::string translatedName, std::string value) {
    rows.push_back({StatRow::Kind::Sub, std::move(translatedName), std::move(value)});
  }
  void byElement(const char* name, const std::vector<event::ElementValue>& values) {
    header(name);
    for (const auto& [element, value] : values)
      sub(tr("from %s", nameOf(kElementNames, static_cast<int>(element), "Unknown")), percentText(value));
  }
  void bySkill(const char* name, const std::vector<event::SkillBonus>& bonuses) {
    if (!bonuses.empty()) header(name);
    for (const auto& [skill, value] : bonuses)
      sub(tr("from %s", nameOf(kBonusSkillNames, skill, "Fighting Skill")), numberText(value));
  }
  void augments(const char* name, const std::vector<event::Augment>& augments) {
    if (!augments.empty()) header(name);
    for (const event::Augment& augment : augments) {
      const Spell* spell = spellById(augment.spellId);
      sub(spell ? spell->name : tr("Unknown Spell (%d)", augment.spellId), {});
      sub("     " + augmentText(augment), {});
    }
  }

  std::vector<StatRow> rows;
};

constexpr Column::Form kPlain = numberText, kPercent = percentText;

void addDamage(Column& column, const event::DamageStats& s) {
  const auto element = static_cast<CombatElement>(std::clamp<std::int64_t>(roundToWhole(s.weaponElementType), 0, 255));
  column.total(kPlain, "Flat Damage and healing", s.flatDamage,
               {{"From Character Level", s.flatDamageBase}, {"From Wheel of destiny", s.flatDamageWheel}});
  column.total(kPlain, "Attack Value", s.weaponAttack,
               {{"From Flat Bonus", s.weaponFlatModifier},
                {"From Magic Level", s.weaponDamage},
                {"From Equipment", s.weaponSkillLevel},
                {"From Combat Tactics", s.weaponSkillModifier}},
               element);
  column.total(kPercent, "Converted Damage", s.weaponElementDamage, {}, element);
}

void addLeech(Column& column, const event::LeechStats& s) {
  column.total(kPercent, "Life Leech", s.lifeLeechTotal,
               {{"From Equipment", s.lifeLeechBase},
                {"From Imbuements", s.lifeLeechImbuement},
                {"From Wheel of Destiny", s.lifeLeechWheel},
                {"From Event Bonus", s.lifeLeechEventBonus}});
  column.total(kPlain, "Life Gain on hit", s.lifeGainHit);
  column.total(kPlain, "Life Gain on kill", s.lifeGainKill);
  column.total(kPercent, "Mana Leech", s.manaLeechTotal,
               {{"From Base", s.manaLeechBase},
                {"From Equipment", s.manaLeechImbuement},
                {"From Wheel", s.manaLeechWheel},
                {"From Event", s.manaLeechEventBonus}});
  column.total(kPlain, "Mana Gain on hit", s.manaGainHit);
  column.total(kPlain, "Mana Gain on kill", s.manaGainKill);
}

void addBonuses(Column& column, const event::BonusStats& s) {
  column.total(kPercent, "Onslaught", s.onslaught,
               {{"From Equipment", s.onslaughtBase},
                {"From Amplification", s.onslaughtBonus},
                {"From Event Bonus", s.onslaughtEventBonus}});
  column.header("Damage against Specific Targets");
  column.shares(kPercent, {{"against Powerful Foes", s.damagePowerfulFoes}});
  for (const auto& [name, value] : s.damageSpecificTargets)
    column.sub(tr("against %s", name.empty() ? tr("Unknown") : name), percentText(value));
  column.bySkill("Auto-Attack Extra Damage", s.extraDamageSkills);
  column.bySkill("Extra Spell Damage", s.extraDamageSpells);
  column.bySkill("Extra Spell Healing", s.extraHealingSpells);
}

// Servers fill the fields "Equipament" and "Flat" crosswise.
void addCritical(Column& column, const event::CriticalStats& s) {
  column.header("Critical Hit");
  column.total(kPercent, "Chance", s.critChanceTotal,
               {{"from flat Bonus", s.critChanceEquipament},
                {"from Equipment", s.critChanceFlat},
                {"from Imbuement", s.critChanceImbuement},
                {"from Wheel of destiny", s.critChanceWheel},
                {"from Concoction", s.critChanceConcoction}});
  column.byElement("Critical Chance by Type", s.damageElements);
  column.shares(kPercent, {{"from Offensive Runes", s.offensiveRuneDamage}, {"from Auto Attack", s.autoAttackDamage}});
  column.total(kPercent, "Extra damage", s.critDamageTotal,
               {{"from flat Bonus", s.critDamageEquipament},
                {"from Equipment", s.critDamageFlat},
                {"from Imbuement", s.critDamageImbuement},
                {"from Wheel of destiny", s.critDamageWheel},
                {"from Concoction", s.critDamageConcoction}});
  column.byElement("Critical Damage by Type", s.critDamageElements);
  column.shares(kPercent,
                {{"from Offensive Runes", s.critDamageOffensiveRunes}, {"from Auto Attack", s.critDamageAutoAttack}});
}

void addReach(Column& column, const event::ReachStats& s) {
  column.total(kPercent, "Cleave", s.cleavePercent);
  if (!s.weaponAccuracy.empty()) column.header("Distance Fighting Accuracy");
  for (const auto& [range, chance] : s.weaponAccuracy) column.sub(tr("Range %d", range), percentText(chance));
  if (std::ranges::any_of(s.perfectShotDamage, [](double damage) { return damage > 0; }))
    column.header("Perfect Shot Damage Bonus");
  for (std::size_t i = 0; i < s.perfectShotDamage.size(); ++i)
    if (s.perfectShotDamage[i] > 0) column.sub(tr("from Range %d", i + 1), "+" + numberText(s.perfectShotDamage[i]));
  column.total(kPercent, "Damage Against Targets \nAbove 95%% hit points", s.damageHighHp);
  column.total(kPercent, "Damage Against Targets \nBelow 30%% hit points", s.damageLowHp);
  column.total(kPercent, "Armor Penetration", s.armorPenetration);
  column.byElement("Elemental Pierce", s.elementalPierce);
}

}  // namespace

std::string percentText(double fraction) {
  const double percent = percentOf(fraction);
  return (percent > 0 ? "+ " : "") + numberText(percent) + "%";
}

std::string augmentText(const event::Augment& augment) {
  const auto* known = std::ranges::find(kAugmentTypes, augment.type, &AugmentType::type);
  if (known == std::end(kAugmentTypes))
    return fmt::format("+{:.1f} {}", augment.value, tr("Augment Type %d", augment.type));
  const std::string amount = known->isPercent ? numberText(percentOf(augment.value)) + "%"
                                              : fmt::format("{:.1f}{}", augment.value, known->suffix);
  return known->sign + amount + " " + tr(known->name);
}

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
  left.total(kPlain, "Defence Value", s.defense,
             {{"From Equipment", s.defenseEquipment}, {"From Wheel", s.defenseWheel}});
  left.sub(nameOf(kWeaponSkillNames, s.defenseSkillType, "Fighting Skill"), numberText(s.shieldingSkill));
  left.total(kPlain, "Armor Value", s.armor);
  left.total(kPercent, "Mitigation", s.mitigation,
             {{"From Shielding", s.mitigationShield},
              {"From Combat Tactics", s.mitigationCombatTactics},
              {"From Base", s.mitigationBase},
              {"From Equipment", s.mitigationEquipment},
              {"From Wheel", s.mitigationWheel}});
  left.total(kPercent, "Dodge", s.dodgeTotal,
             {{"From Base", s.dodgeBase}, {"From Amplification", s.dodgeBonus}, {"From Wheel", s.dodgeWheel}});
  left.total(kPlain, "Magic Shield Capacity", s.magicShieldCapacity, {{"Flat", s.magicShieldCapacityFlat}});
  left.shares(kPercent, {{"Percent", s.magicShieldCapacityPercent}});
  left.total(kPlain, "Reflect Physical", s.reflectPhysical);

  std::map<CombatElement, double> resistances;
  for (const auto& [element, value] : s.resistances) resistances[element] = value;
  right.header("Resistances");
  for (const ElementLook& look : elementLooks()) {
    const double percent = resistances[look.element] * 100;
    right.rows.push_back({StatRow::Kind::Main, "     " + tr(look.name), fmt::format("{:+.2f}%", percent), look.element,
                          percent > 0   ? kRaisedStat
                          : percent < 0 ? kLoweredStat
                                        : Color{0xff, 0xff, 0xff}});
  }
  return {left.rows, right.rows};
}

StatColumns miscRows(const event::CyclopediaCharacterMiscStats& s) {
  Column left;
  left.total(kPercent, "Momentum", s.momentumTotal,
             {{"from Equipment", s.momentumBase},
              {"from Amplification", s.momentumBonus},
              {"from Wheel", s.momentumWheel},
              {"from Event Bonus", s.momentumEvent}});
  left.total(kPercent, "Dodge", s.dodgeTotal,
             {{"from Equipment", s.dodgeBase},
              {"from Amplification", s.dodgeBonus},
              {"from Wheel", s.dodgeWheel},
              {"from Event Bonus", s.dodgeEvent}});
  left.total(kPercent, "Damage Reflection", s.damageReflectionTotal,
             {{"from Equipment", s.damageReflectionBase},
              {"from Amplification", s.damageReflectionBonus},
              {"from Event Bonus", s.damageReflectionEvent}});
  left.rows.push_back(
      {StatRow::Kind::Main, tr("Blessings"), numberText(s.haveBlesses) + "/" + numberText(s.totalBlesses)});
  left.augments("Weapon Proficiency Spell Augments", s.weaponProficiencyAugments);
  left.augments("Wheel of Destiny Spell Augments", s.wheelAugments);
  left.augments("Equipment Spell Augments", s.equippedAugments);
  return {left.rows, {}};
}

}  // namespace qn::game_cyclopedia
