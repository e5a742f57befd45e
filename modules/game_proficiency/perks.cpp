#include "modules/game_proficiency/perks.h"

#include <cmath>

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "rules/spells.h"

#include <fmt/format.h>
#include <algorithm>

// The cells of the sheets are drawn by pictures.py, in the order of these tables.

namespace qn::game_proficiency {
namespace {

constexpr int kCell = 64, kOverlayCell = 32, kSpellsInRow = 16;

/// The field that completes a perk's text, and picks its cell from a sheet of its own.
enum class Detail { None, DamageType, ElementId, SkillId, BestiaryName, Range, Spell };
enum Unit { kPoints, kShare };

struct PerkKind {
  const char *name, *description;
  Unit unit;
  Detail detail = Detail::None;
  const char* sheet = nullptr;  // none: its type's cell of "icons-0"
};
/// By type.
constexpr PerkKind kPerks[] = {
    {"Attack Damage", "+%s attack", kPoints},
    {"Defence", "+%s shield defence", kPoints},
    {"Weapon Defence", "+%s weapon defence", kPoints},
    {"Skill Bonus", "+%s %s", kPoints, Detail::SkillId, "icons-skills"},
    {"Magic Bonus", "+%s %s magic level", kPoints, Detail::DamageType, "icons-magic"},
    {"Spell Augment", "", kShare, Detail::Spell, "icons-spells"},
    {"Bestiary Damage", "+%s%% damage against %s", kShare, Detail::BestiaryName, "icons-bestiary"},
    {"Powerful Foe Damage", "+%s%% damage against bosses", kShare},
    {"Critical Hit Chance", "+%s%% critical hit chance", kShare},
    {"Elemental Critical Chance", "+%s%% critical hit chance for %s spells", kShare, Detail::ElementId, "icons-chance"},
    {"Rune Critical Chance", "+%s%% critical hit chance for runes", kShare},
    {"Melee Critical Chance", "+%s%% critical hit chance for blows", kShare},
    {"Critical Damage", "+%s%% critical damage", kShare},
    {"Elemental Critical Damage", "+%s%% critical damage for %s spells", kShare, Detail::ElementId, "icons-damage"},
    {"Rune Critical Damage", "+%s%% critical damage for runes", kShare},
    {"Melee Critical Damage", "+%s%% critical damage for blows", kShare},
    {"Mana Leech", "+%s%% mana leech", kShare},
    {"Life Leech", "+%s%% life leech", kShare},
    {"Mana on Hit", "+%s mana on hit", kPoints},
    {"Life on Hit", "+%s health on hit", kPoints},
    {"Mana on Kill", "+%s mana on kill", kPoints},
    {"Life on Kill", "+%s health on kill", kPoints},
    {"Perfect Shot", "+%s damage at range %s", kPoints, Detail::Range},
    {"Hit Chance", "+%s%% hit chance", kShare},
    {"Attack Range", "+%s range", kPoints},
    {"Skilled Blows", "%s%% of %s as extra damage of blows", kShare, Detail::SkillId, "icons-skill-blows"},
    {"Skilled Spells", "%s%% of %s as extra damage of spells", kShare, Detail::SkillId, "icons-skill-spells"},
    {"Skilled Healing", "%s%% of %s as extra healing", kShare, Detail::SkillId, "icons-skill-healing"},
    {"Armour Penetration", "+%s%% armour penetration", kShare},
    {"Pierce", "+%s%% %s pierce", kShare, Detail::DamageType, "icons-pierce"},
    {"First Strike", "+%s%% damage against unhurt foes", kShare},
    {"Finishing Strike", "+%s%% damage against weakened foes", kShare},
};

struct Cell {
  int key;
  const char* text;
  int column;
};
/// By the bit of the damage type.
constexpr Cell kElements[] = {
    {4, "Physical", 0},     {8, "Fire", 1},     {16, "Earth", 3},        {32, "Energy", 2},      {64, "Ice", 4},
    {128, "Holy", 6},       {256, "Death", 5},  {512, "Healing", 0},     {1024, "Drown", 0},     {2048, "Lifedrain", 0},
    {4096, "Manadrain", 0}, {8192, "Agony", 0}, {16384, "Undefined", 0}, {1048576, "Healing", 0}};
constexpr Cell kSkills[] = {{1, "Magic Level", 0},  {2, "Sword Fighting", 1}, {3, "Club Fighting", 2},
                            {4, "Axe Fighting", 3}, {5, "Fist Fighting", 4},  {6, "Distance Fighting", 5},
                            {7, "Shielding", 6},    {8, "Fishing", 7}};
constexpr int kCooldownAugment = 6;
constexpr Cell kAugments[] = {{2, "+%s%% base damage for %s", 0},      {3, "+%s%% healing for %s", 1},
                              {5, "+%s%% chain length for %s", 2},     {kCooldownAugment, "-%ss cooldown for %s", 3},
                              {14, "+%s%% life leech for %s", 4},      {15, "+%s%% mana leech for %s", 5},
                              {16, "+%s%% critical damage for %s", 6}, {17, "+%s%% critical hit chance for %s", 7}};
/// From the second cell on; the first is for all others.
constexpr std::string_view kBestiaryCategories[] = {
    "Aquatic",  "Bird",    "Construct", "Demon", "Dragon",  "Elemental", "Fey",    "Giant", "Human",
    "Humanoid", "Magical", "Mammal",    "Plant", "Reptile", "Slime",     "Undead", "Vermin"};

const PerkKind* kindOfPerk(int type) { return type >= 0 && type < std::ssize(kPerks) ? &kPerks[type] : nullptr; }

const Cell* cellOf(std::span<const Cell> cells, std::optional<int> key) {
  const auto found = std::ranges::find(cells, key.value_or(-1), &Cell::key);
  return found == cells.end() ? nullptr : &*found;
}

const Cell* detailOf(const ProficiencyPerk& perk, Detail detail) {
  if (detail == Detail::SkillId) return cellOf(kSkills, perk.SkillId);
  return cellOf(kElements, detail == Detail::ElementId ? perk.ElementId : perk.DamageType);
}

std::string describeAugment(const ProficiencyPerk& perk) {
  const Spell* spell = spellById(perk.SpellId.value_or(0));
  const Cell* augment = cellOf(kAugments, perk.AugmentType);
  if (!spell || !augment) return tr("Unknown spell augment");
  return tr(
      augment->text,
      augment->key == kCooldownAugment ? numberText(perk.Value / 1000) : formatFloatValue(perk.Value, true, perk.Type),
      spell->name);
}

}  // namespace

std::string proficiencyImage(std::string_view asset) {
  return "/modules/game_proficiency/images/" + std::string(asset);
}

std::string formatFloatValue(double value, bool isRounded, int perkType) {
  const PerkKind* kind = kindOfPerk(perkType);
  if (value == std::floor(value) && !(kind && kind->unit == kShare)) return fmt::format("{:.0f}", value);
  const double percent = value * 100;
  const int decimals = !isRounded                                       ? 2
                       : percent == std::floor(percent)                 ? 0
                       : percent == std::floor(10 * percent + 0.5) / 10 ? 1
                                                                        : 2;
  return fmt::format("{:.{}f}", percent, decimals);
}

PerkText getBonusNameAndTooltip(const ProficiencyPerk& perk) {
  const PerkKind* kind = kindOfPerk(perk.Type);
  if (!kind) return {tr("Empty"), tr("Empty")};
  const std::string name = tr(kind->name), value = formatFloatValue(perk.Value, false, perk.Type);
  switch (kind->detail) {
    case Detail::None:
      return {name, tr(kind->description, value)};
    case Detail::Spell:
      return {name, describeAugment(perk)};
    case Detail::Range:
      return {name, tr(kind->description, value, perk.Range.value_or(1))};
    case Detail::BestiaryName:
      return {name, tr(kind->description, value, perk.BestiaryName.value_or(tr("Unknown")))};
    default:
      const Cell* detail = detailOf(perk, kind->detail);
      return {name, tr(kind->description, value, tr(detail ? detail->text : "Unknown"))};
  }
}

PerkIcon getImageSourceAndClip(const ProficiencyPerk& perk) {
  const PerkKind* kind = kindOfPerk(perk.Type);
  if (!kind || !kind->sheet) return {proficiencyImage("icons-0"), {kind ? perk.Type * kCell : 0, 0}};
  PerkIcon icon{proficiencyImage(kind->sheet)};
  if (kind->detail == Detail::Spell) {
    if (const Spell* spell = spellById(perk.SpellId.value_or(0)))
      icon.offset = {spell->clientId % kSpellsInRow * kCell, spell->clientId / kSpellsInRow * kCell};
  } else if (kind->detail == Detail::BestiaryName) {
    const auto* found = std::ranges::find(kBestiaryCategories, perk.BestiaryName.value_or(""));
    if (found != std::end(kBestiaryCategories))
      icon.offset.x = static_cast<int>(found - kBestiaryCategories + 1) * kCell;
  } else if (const Cell* detail = detailOf(perk, kind->detail)) {
    icon.offset.x = detail->column * kCell;
  }
  return icon;
}

Point getAugmentIconClip(const ProficiencyPerk& perk) {
  const Cell* augment = cellOf(kAugments, perk.AugmentType);
  return {augment ? augment->column * kOverlayCell : 0, 0};
}

}  // namespace qn::game_proficiency
