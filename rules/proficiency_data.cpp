/*
 * Loads the perk entries of weapons from a decoded file and chooses an entry for a weapon. Reading
 * fills a map by id and an index of lower-case names. The lookups compose likely entry names from
 * a weapon's tier, class and hands and ask that index, going from the surest evidence to a plain
 * default. The profession of a weapon is then taken from the entry so chosen. The tables at the
 * top tie weapon types, class words, market categories and default ids together.
 */
#include "rules/proficiency_data.h"

#include <algorithm>

#include "engine/base/text.h"

namespace qn {
namespace {

using namespace weapon_type;

/// A name has the first that occurs in it: the specific ones stand before the general ones.
constexpr std::string_view kTiers[] = {"Siphoning Inferniarch",
                                       "Draining Inferniarch",
                                       "Rending Inferniarch",
                                       "Inferniarch",
                                       "Gilded Eldritch",
                                       "Eldritch",
                                       "Master Umbral",
                                       "Crude Umbral",
                                       "Umbral",
                                       "Grand Sanguine",
                                       "Sanguine",
                                       "Amber",
                                       "Soul",
                                       "Cobra",
                                       "Falcon",
                                       "Naga",
                                       "Lion",
                                       "Jungle",
                                       "Glooth",
                                       "Destruction"};

struct ClassWord {
  std::string_view word;
  int weaponType;
  std::string_view keywords;
};
// The first row with a fitting keyword wins, so the order decides mixed names: a "throwing knife"
// is a sword, since "knife" is tried before "throwing". Wands and rods have separate words but the
// same weapon type.
constexpr ClassWord kClassWords[] = {
    {"sword", kSword, "sword,blade,sabre,dagger,knife,slayer,chopper"},
    {"axe", kAxe, "axe,hatchet,cleaver"},
    {"club", kClub, "club,hammer,mace,staff,cudgel,flail,morningstar,sceptre"},
    {"bow", kBow, "bow,crossbow,arbalest"},
    {"throw", kThrown, "star,spear,javelin,throwing"},
    {"fist", kFist, "fist,brass knuckles,gloves"},
    {"wand", kWand, "wand"},
    {"rod", kWand, "rod"},
};

struct WeaponClass {
  std::string_view word;  // in the names of tier entries
  int marketCategory, defaultId;
};
constexpr int kWandsAndRods = 21;
// Slings, bows, thrown weapons and crossbows share this class, so their class alone does not tell
// them apart.
constexpr WeaponClass kDistance{"bow", 19, 13};
/// By weapon type.
constexpr std::optional<WeaponClass> kClasses[] = {
    {{"fist", 27, 14}}, {{"club", 18, 9}}, {{"axe", 17, 8}}, {{"sword", 20, 6}}, {{"wand", kWandsAndRods, 15}},
    std::nullopt,       kDistance,         kDistance,        kDistance,          kDistance};

// The bounds are the first and last weapon types, which makes the type a valid index. A shield has
// an empty place in the table and gives none, as does a missing type.
std::optional<WeaponClass> classOfType(std::optional<int> type) {
  return type && *type >= kFist && *type <= kCrossbow ? kClasses[*type] : std::nullopt;
}

// Rods have the class of wands, and only the item's name separates them.
std::string classWordOf(const WeaponClass& kind, std::string_view name) {
  return std::string(kind.word == "wand" && containsIgnoringCase(name, "rod") ? "rod" : kind.word);
}

// A number too large for an int counts as absent, because casting it would be undefined. Fractions
// are cut off.
std::optional<int> numberIn(const Record& record, std::string_view name) {
  const Value& value = record.get(name);
  if (!value.isNumber() || std::abs(value.number()) > INT32_MAX) return std::nullopt;
  return static_cast<int>(value.number());
}

std::optional<std::string> textIn(const Record& record, std::string_view name) {
  const Value& value = record.get(name);
  return value.isText() ? std::optional(value.text()) : std::nullopt;
}

/// A field of the wrong kind counts as absent.
ProficiencyLevel readLevel(const Record& level) {
  ProficiencyLevel read;
  for (const Value& each : level.get("Perks").list()) {
    const Record& perk = each.record();
    // The values follow the order of the fields in ProficiencyPerk, so a field added there needs
    // its value at the same place here.
    read.Perks.push_back({numberIn(perk, "Type").value_or(-1), perk.get("Value").number(), numberIn(perk, "SpellId"),
                          numberIn(perk, "AugmentType"), textIn(perk, "BestiaryName"), numberIn(perk, "DamageType"),
                          numberIn(perk, "ElementId"), numberIn(perk, "SkillId"), numberIn(perk, "Range")});
  }
  return read;
}

}  // namespace

bool ProficiencyData::read(const Value& file) {
  *this = {};
  const auto add = [this](const Record& record) {
    const std::optional<int> id = numberIn(record, "ProficiencyId");
    if (!id) return;
    // The assignment yields the stored entry, so the levels added next land in the map. A repeated
    // id replaces the earlier entry, and a repeated name leads to the last id read with it.
    ProficiencyEntry& entry = content_[*id] = {*id, textIn(record, "Name"), textIn(record, "Category")};
    for (const Value& level : record.get("Levels").list()) entry.Levels.push_back(readLevel(level.record()));
    if (entry.Name) nameIndex_[toLower(*entry.Name)] = *id;
  };
  for (const Value& each : file.list()) add(each.record());
  // The keys of a record are ignored, since each element carries its own id.
  for (const auto& [key, each] : file.record()) add(each.record());
  return file.isList() || file.isRecord();
}

const ProficiencyEntry* ProficiencyData::getContentById(int id) const {
  const auto found = content_.find(id);
  return found == content_.end() ? nullptr : &found->second;
}

int ProficiencyData::getPerkLaneCount(int id) const {
  const ProficiencyEntry* entry = getContentById(id);
  return entry ? static_cast<int>(entry->Levels.size()) : 0;
}

std::optional<int> ProficiencyData::idNamed(const std::string& name) const {
  const auto found = nameIndex_.find(toLower(name));
  return found == nameIndex_.end() ? std::nullopt : std::optional(found->second);
}

std::optional<int> ProficiencyData::findItemSpecificProficiency(std::string_view name, std::optional<int> weaponType,
                                                                bool isTwoHanded) const {
  if (name.empty()) return std::nullopt;
  // The space makes the name match from the start of a word: "reaper" fits "axe of old reaper",
  // but not "grimreaper".
  const std::string ending = " " + toLower(name);
  const std::optional<WeaponClass> kind = classOfType(weaponType);

  std::vector<std::string> prefixes;
  // Thrown weapons have no hands in their entry names, as in "throw - dart". They add no prefixes
  // and go straight on to the search by ending.
  if (weaponType == kThrown) {
    if (const auto id = idNamed("throw -" + ending)) return id;
  } else {
    if (kind) prefixes.push_back(kind->word == "bow" ? "distance" : classWordOf(*kind, name));
    // A staff may be listed as a club or as a caster's weapon, so both are tried. A one-handed
    // "oak staff" of type club asks for "club 1h oak staff", "club oak staff", "caster 1h oak
    // staff" and "caster oak staff", in this order.
    if (weaponType == kWand || containsIgnoringCase(name, "staff")) prefixes.push_back("caster");
  }
  for (const std::string& prefix : prefixes)
    for (const char* hands : {isTwoHanded ? " 2h" : " 1h", ""})
      if (const auto id = idNamed(prefix + hands + ending)) return id;

  // The last attempt takes the alphabetically first entry that ends with the item's name and whose
  // first word fits the class. If the class is not known, the ending is enough.
  for (const auto& [indexed, id] : nameIndex_) {
    if (!indexed.ends_with(ending)) continue;
    const std::string first = indexed.substr(0, indexed.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789"));
    if (!kind || first == kind->word || (weaponType == kWand && (first == "rod" || first == "caster"))) return id;
  }
  return std::nullopt;
}

// Composes a name such as "Cobra 1h sword" and looks it up. For "cobra sabre" without a type,
// "sabre" gives the class sword, "cobra" the tier, and one hand is assumed.
std::optional<int> ProficiencyData::getProficiencyIdByItemName(std::string_view name, std::optional<int> weaponType,
                                                               bool isTwoHanded) const {
  if (!weaponType) weaponType = weaponTypeOfClassWord(detectWeaponTypeFromName(name).value_or(""));
  const std::optional<WeaponClass> kind = classOfType(weaponType);
  if (name.empty() || !kind) return std::nullopt;
  const std::string tier(detectItemTier(name));
  // Bows and fist weapons are listed as two-handed and wands as one-handed, whatever the item
  // says. Only the other classes go by isTwoHanded.
  const bool takesBoth = kind->word == "bow" || kind->word == "fist" || (isTwoHanded && kind->word != "wand");
  // Bows of the plain Inferniarch tier are listed as "distance", while those of "Rending
  // Inferniarch" and its like keep "bow".
  const bool isPlainInferniarchBow = tier == "Inferniarch" && kind->word == "bow";
  return idNamed(tier + (takesBoth ? " 2h " : " 1h ") +
                 (isPlainInferniarchBow ? "distance" : classWordOf(*kind, name)));
}

int ProficiencyData::getProficiencyIdForItem(const WeaponFacts& weapon) const {
  // The weapon type alone is not enough to go on: without ids, categories and a name the fallback
  // is returned, even if no such entry is loaded.
  if (weapon.proficiencyIds.empty() && weapon.marketCategories.empty() && weapon.name.empty()) return kFallbackId;
  for (int id : weapon.proficiencyIds)
    if (id > 0 && content_.contains(id)) return id;

  const auto category = std::ranges::find_if(weapon.marketCategories, [](int each) { return each != 0; });
  // The first category other than 0 outweighs the weapon type here: a "twig" of type sword in
  // category 21 is looked up as a wand.
  const bool isWand = category != weapon.marketCategories.end() && *category == kWandsAndRods;
  const std::optional<int> type = isWand ? kWand : weapon.weaponType;
  if (const auto id = findItemSpecificProficiency(weapon.name, type, weapon.isTwoHanded)) return *id;
  if (const auto id = getProficiencyIdByItemName(weapon.name, type, weapon.isTwoHanded)) return *id;
  for (int each : weapon.marketCategories)
    if (const auto id = getProficiencyIdFromCategory(each); id && content_.contains(*id)) return *id;
  // A missing type compares as less than 0 and fails this test. The map is ordered by id, so the
  // last resort below is the lowest id loaded.
  if (type > 0 && content_.contains(getDefaultProficiencyId(*type))) return getDefaultProficiencyId(*type);
  return content_.empty() ? kFallbackId : content_.begin()->first;
}

std::string ProficiencyData::getWeaponProfessionType(const WeaponFacts& weapon) const {
  if (weapon.proficiencyIds.empty() && weapon.marketCategories.empty() && weapon.name.empty()) return "regular";
  // This comes before the lookup because crossbows share their class with bows, and the entry
  // found may be one for both.
  if (weapon.weaponType == kCrossbow || containsIgnoringCase(weapon.name, "crossbow")) return "crossbow";
  const int id = getProficiencyIdForItem(weapon);
  if (const ProficiencyEntry* entry = getContentById(id); id > 0 && entry && entry->Category) return *entry->Category;
  return weapon.isForKnights ? "knight" : "regular";
}

std::string_view detectItemTier(std::string_view name) {
  const auto* tier =
      std::ranges::find_if(kTiers, [&](std::string_view each) { return containsIgnoringCase(name, each); });
  // A name without a known tier counts as Sanguine, so a two-handed "great maul" would be looked
  // up as "Sanguine 2h club".
  return tier == std::end(kTiers) ? "Sanguine" : *tier;
}

std::optional<std::string_view> detectWeaponTypeFromName(std::string_view name) {
  for (const ClassWord& each : kClassWords)
    for (std::string_view keyword : split(each.keywords, ','))
      if (containsIgnoringCase(name, keyword)) return each.word;
  return std::nullopt;
}

std::optional<int> weaponTypeOfClassWord(std::string_view word) {
  const auto* found = std::ranges::find(kClassWords, word, &ClassWord::word);
  return found == std::end(kClassWords) ? std::nullopt : std::optional(found->weaponType);
}

std::optional<int> getProficiencyIdFromCategory(int marketCategory) {
  // Several weapon types share the distance category, but also its default id, so the first match
  // will do.
  for (const std::optional<WeaponClass>& kind : kClasses)
    if (kind && kind->marketCategory == marketCategory) return kind->defaultId;
  return std::nullopt;
}

// Takes either kind of number, as types end at 9 and the categories in the table begin at 17: 3 is
// the sword type and 20 the sword category, and both give 6. A number that is neither gives the
// fallback.
int getDefaultProficiencyId(int weaponTypeOrCategory) {
  if (const std::optional<WeaponClass> kind = classOfType(weaponTypeOrCategory)) return kind->defaultId;
  return getProficiencyIdFromCategory(weaponTypeOrCategory).value_or(ProficiencyData::kFallbackId);
}

}  // namespace qn
