/*
 * Turns a perk into its name, its text and its cells in the picture sheets. The perk's Type is the
 * index of a row in kPerks, and that row names the field that completes the text and picks the
 * cell, mostly through the smaller tables. Text and picture are separate calls that share these
 * tables and keep no state. A type or key outside the tables leads to a fallback text or cell, not
 * to an error.
 */
#include "modules/game_proficiency/perks.h"

#include <cmath>

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "modules/gamelib/amounts.h"
#include "rules/spells.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/base/translation_marker.h"

// The cells of the sheets are drawn by pictures.py, in the order of these tables.

namespace qn::game_proficiency {
namespace {

constexpr int kCell = 64, kOverlayCell = 32, kSpellsInRow = 16;

/// The field that completes a perk's text, and picks its cell from a sheet of its own.
enum class Detail { None, DamageType, ElementId, SkillId, BestiaryName, Range, Spell };
// A share is stored as a fraction and shown times 100; points are plain amounts such as +3.
enum Unit { kPoints, kShare };

// The first %s of a description takes the amount, the second the detail. The place of a row is its
// type, so a row put in between would shift the types after it, their cells in "icons-0" and the
// spell augment, which kSpellAugment expects at 5.
struct PerkKind {
  const char *name, *description;
  Unit unit;
  Detail detail = Detail::None;
  const char* sheet = nullptr;  // none: its type's cell of "icons-0"
};
/// By type.
constexpr PerkKind kPerks[] = {
    {N_("Attack Damage"), N_("+%s attack"), kPoints},
    {N_("Defence"), N_("+%s shield defence"), kPoints},
    {N_("Weapon Defence"), N_("+%s weapon defence"), kPoints},
    {N_("Skill Bonus"), N_("+%s %s"), kPoints, Detail::SkillId, "icons-skills"},
    {N_("Magic Bonus"), N_("+%s %s magic level"), kPoints, Detail::DamageType, "icons-magic"},
    {N_("Spell Augment"), "", kShare, Detail::Spell, "icons-spells"},
    {N_("Bestiary Damage"), N_("+%s%% damage against %s"), kShare, Detail::BestiaryName, "icons-bestiary"},
    {N_("Powerful Foe Damage"), N_("+%s%% damage against bosses"), kShare},
    {N_("Critical Hit Chance"), N_("+%s%% critical hit chance"), kShare},
    {N_("Elemental Critical Chance"), N_("+%s%% critical hit chance for %s spells"), kShare, Detail::ElementId,
     "icons-chance"},
    {N_("Rune Critical Chance"), N_("+%s%% critical hit chance for runes"), kShare},
    {N_("Melee Critical Chance"), N_("+%s%% critical hit chance for blows"), kShare},
    {N_("Critical Damage"), N_("+%s%% critical damage"), kShare},
    {N_("Elemental Critical Damage"), N_("+%s%% critical damage for %s spells"), kShare, Detail::ElementId,
     "icons-damage"},
    {N_("Rune Critical Damage"), N_("+%s%% critical damage for runes"), kShare},
    {N_("Melee Critical Damage"), N_("+%s%% critical damage for blows"), kShare},
    {N_("Mana Leech"), N_("+%s%% mana leech"), kShare},
    {N_("Life Leech"), N_("+%s%% life leech"), kShare},
    {N_("Mana on Hit"), N_("+%s mana on hit"), kPoints},
    {N_("Life on Hit"), N_("+%s health on hit"), kPoints},
    {N_("Mana on Kill"), N_("+%s mana on kill"), kPoints},
    {N_("Life on Kill"), N_("+%s health on kill"), kPoints},
    {N_("Perfect Shot"), N_("+%s damage at range %s"), kPoints, Detail::Range},
    {N_("Hit Chance"), N_("+%s%% hit chance"), kShare},
    {N_("Attack Range"), N_("+%s range"), kPoints},
    {N_("Skilled Blows"), N_("%s%% of %s as extra damage of blows"), kShare, Detail::SkillId, "icons-skill-blows"},
    {N_("Skilled Spells"), N_("%s%% of %s as extra damage of spells"), kShare, Detail::SkillId, "icons-skill-spells"},
    {N_("Skilled Healing"), N_("%s%% of %s as extra healing"), kShare, Detail::SkillId, "icons-skill-healing"},
    {N_("Armour Penetration"), N_("+%s%% armour penetration"), kShare},
    {N_("Pierce"), N_("+%s%% %s pierce"), kShare, Detail::DamageType, "icons-pierce"},
    {N_("First Strike"), N_("+%s%% damage against unhurt foes"), kShare},
    {N_("Finishing Strike"), N_("+%s%% damage against weakened foes"), kShare},
};

// The key is matched with a field of the perk; the column counts cells, not pixels, and several
// keys may share one.
struct Cell {
  int key;
  const char* text;
  int column;
};
/// By the bit of the damage type.
constexpr Cell kElements[] = {{4, N_("Physical"), 0},      {8, N_("Fire"), 1},         {16, N_("Earth"), 3},
                              {32, N_("Energy"), 2},       {64, N_("Ice"), 4},         {128, N_("Holy"), 6},
                              {256, N_("Death"), 5},       {512, N_("Healing"), 0},    {1024, N_("Drown"), 0},
                              {2048, N_("Lifedrain"), 0},  {4096, N_("Manadrain"), 0}, {8192, N_("Agony"), 0},
                              {16384, N_("Undefined"), 0}, {1048576, N_("Healing"), 0}};
constexpr Cell kSkills[] = {{1, N_("Magic Level"), 0},  {2, N_("Sword Fighting"), 1}, {3, N_("Club Fighting"), 2},
                            {4, N_("Axe Fighting"), 3}, {5, N_("Fist Fighting"), 4},  {6, N_("Distance Fighting"), 5},
                            {7, N_("Shielding"), 6},    {8, N_("Fishing"), 7}};
// Its value is divided by 1000 to give seconds, while the other augments are shown as shares.
constexpr int kCooldownAugment = 6;
constexpr Cell kAugments[] = {
    {2, N_("+%s%% base damage for %s"), 0},      {3, N_("+%s%% healing for %s"), 1},
    {5, N_("+%s%% chain length for %s"), 2},     {kCooldownAugment, N_("-%ss cooldown for %s"), 3},
    {14, N_("+%s%% life leech for %s"), 4},      {15, N_("+%s%% mana leech for %s"), 5},
    {16, N_("+%s%% critical damage for %s"), 6}, {17, N_("+%s%% critical hit chance for %s"), 7}};
/// From the second cell on; the first is for all others.
constexpr std::string_view kBestiaryCategories[] = {
    "Aquatic",  "Bird",    "Construct", "Demon", "Dragon",  "Elemental", "Fey",    "Giant", "Human",
    "Humanoid", "Magical", "Mammal",    "Plant", "Reptile", "Slime",     "Undead", "Vermin"};

// None for a negative type or one past the table, so callers have to test the result.
const PerkKind* kindOfPerk(int type) { return type >= 0 && type < std::ssize(kPerks) ? &kPerks[type] : nullptr; }

// A missing key is searched as -1, which no table contains, so it ends like an unknown one. The
// result points into a constant table and stays valid.
const Cell* cellOf(std::span<const Cell> cells, std::optional<int> key) {
  const auto found = std::ranges::find(cells, key.value_or(-1), &Cell::key);
  return found == cells.end() ? nullptr : &*found;
}

// Anything but a skill or an element is read as a damage type, so callers have to deal with Spell,
// BestiaryName and Range beforehand.
const Cell* detailOf(const ProficiencyPerk& perk, Detail detail) {
  if (detail == Detail::SkillId) return cellOf(kSkills, perk.SkillId);
  return cellOf(kElements, detail == Detail::ElementId ? perk.ElementId : perk.DamageType);
}

// Needs both a known spell and a known augment. Type 2 with 0.05 says +5% base damage, and the
// cooldown with 2000 says -2s.
std::string describeAugment(const ProficiencyPerk& perk) {
  const Spell* spell = spellById(perk.SpellId.value_or(0));
  const Cell* augment = cellOf(kAugments, perk.AugmentType);
  if (!spell || !augment) return tr("Unknown spell augment");
  return tr(augment->text,
            groupThousands(augment->key == kCooldownAugment ? numberText(perk.Value / 1000)
                                                            : formatFloatValue(perk.Value, true, perk.Type)),
            spell->name);
}

}  // namespace

std::string proficiencyImage(std::string_view asset) {
  return "/modules/game_proficiency/images/" + std::string(asset);
}

std::string formatFloatValue(double value, bool isRounded, int perkType) {
  const PerkKind* kind = kindOfPerk(perkType);
  // A share of 1 must not leave here as "1": it goes on to become 100 percent.
  if (value == std::floor(value) && !(kind && kind->unit == kShare)) return fmt::format("{:.0f}", value);
  const double percent = value * 100;
  // Rounded output drops decimals that are not needed: 0.05 gives 5, 0.125 gives 12.5 and 0.1234
  // gives 12.34. Unrounded output keeps two, so 0.05 gives 5.00.
  const int decimals = !isRounded                                       ? 2
                       : percent == std::floor(percent)                 ? 0
                       : percent == std::floor(10 * percent + 0.5) / 10 ? 1
                                                                        : 2;
  return fmt::format("{:.{}f}", percent, decimals);
}

// The kind's detail decides what fills the second gap of the text: type 3 with Value 3 and SkillId
// 2 reads "+3 Sword Fighting".
PerkText getBonusNameAndTooltip(const ProficiencyPerk& perk) {
  const PerkKind* kind = kindOfPerk(perk.Type);
  if (!kind) return {tr("Empty"), tr("Empty")};
  const std::string name = tr(kind->name), value = groupThousands(formatFloatValue(perk.Value, false, perk.Type));
  switch (kind->detail) {
    case Detail::None:
      return {name, tr(kind->description, value)};
    // The value made above is not used here, as describeAugment formats its own with rounding on.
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
  // Kinds without a sheet of their own share one, ordered by type: type 8 is at 512. An unknown
  // type takes the first cell.
  if (!kind || !kind->sheet) return {proficiencyImage("icons-0"), {kind ? perk.Type * kCell : 0, 0}};
  PerkIcon icon{proficiencyImage(kind->sheet)};
  if (kind->detail == Detail::Spell) {
    // Sixteen spells to a row: clientId 35 is in column 3 of row 2, at 192, 128. An unknown spell
    // leaves the offset as it is.
    if (const Spell* spell = spellById(perk.SpellId.value_or(0)))
      icon.offset = {spell->clientId % kSpellsInRow * kCell, spell->clientId / kSpellsInRow * kCell};
  } else if (kind->detail == Detail::BestiaryName) {
    // "Bird" has index 1 and so the cell at 128, one further than its index because of the cell
    // for names not listed.
    const auto* found = std::ranges::find(kBestiaryCategories, perk.BestiaryName.value_or(""));
    if (found != std::end(kBestiaryCategories))
      icon.offset.x = static_cast<int>(found - kBestiaryCategories + 1) * kCell;
  } else if (const Cell* detail = detailOf(perk, kind->detail)) {
    icon.offset.x = detail->column * kCell;
  }
  return icon;
}

// An augment that is not listed gets the same cell as type 2, so the offset does not tell whether
// there is one; drawIcon decides that by the perk's type.
Point getAugmentIconClip(const ProficiencyPerk& perk) {
  const Cell* augment = cellOf(kAugments, perk.AugmentType);
  return {augment ? augment->column * kOverlayCell : 0, 0};
}

}  // namespace qn::game_proficiency
