/*
 * Adds up what a plan grants and turns it into rows of text. convictionPerks counts slices and
 * vesselBonuses sums the mods of equipped gems; both return data, which the row functions format
 * through rowOf. summaryRows merges the two with dedications and revelations into one list of
 * groups. The results are computed afresh from the state, and the tag in bonusType decides which
 * sign and which group a bonus gets.
 */
#include "modules/game_wheel/perk_lists.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/placeholders.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "modules/game_wheel/mod_texts.h"
#include "modules/game_wheel/perk_table.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {

// Stands as a number in the value of a bonus that is a heading; rowOf shows an empty value for it.
constexpr int kHeading = -1;

/// Places 3 and 4 are kept for special perks that no slice has.
int placeOf(const Slice& slice) {
  // The number of a perk's kind sets its place in the list. Vessel slices are further split by
  // domain, so they are counted per domain, while slices of another kind count together across the
  // wheel.
  const int kind = static_cast<int>(slice.conviction);
  return isSpecial(slice.conviction) ? kind + 1
                                     : kind + 3 + (slice.conviction == Conviction::Vessel ? slice.domain : 0);
}

// The count is the number of slices that grant the perk. A special perk ignores it and has neither
// points nor a text for them, so its row shows a name without a value.
ConvictionPerk perkOf(Vocation vocation, const Slice& slice, int count) {
  constexpr const char* kVessels[] = {N_("VR Top Left"), N_("VR Top Right"), N_("VR Bottom Left"),
                                      N_("VR Bottom Right")};
  const Conviction kind = slice.conviction;
  const auto leech = [&](const std::string& name, double each) {
    return ConvictionPerk{kind, name, each * count, groupThousands(fmt::format("+{:.2f}%", each * count)), {}};
  };
  if (isSpecial(kind)) {
    const SpecialPerk& perk = specialPerk(vocation, kind);
    return {kind, std::string(perk.name), {}, {}, tr(perk.description)};
  }
  if (isSpell(kind)) {
    const SpellAugment& augment = spellAugment(vocation, kind);
    return {kind, augmentLabel(augment.spell), count, numeral(count), augmentTooltip(vocation, kind)};
  }
  if (kind == Conviction::LifeLeech) return leech(tr("Life Leech"), kLifeLeechPerSlice);
  if (kind == Conviction::ManaLeech) return leech(tr("Mana Leech"), kManaLeechPerSlice);
  if (kind == Conviction::Vessel) return {kind, tr(kVessels[slice.domain]), count, numeral(count), tr(kVesselTooltip)};
  // What is left is the skill boost. Its tooltip names the weapon skills for a knight and stays
  // empty for the other vocations.
  return {kind, tr(skillBoostName(vocation)), count * kSkillPerSlice, fmt::format("+{}", count * kSkillPerSlice),
          vocation == Vocation::Knight ? Value(tr(kWeaponSkills)) : Value()};
}

/// What all mods together add to one thing.
struct Total {
  // Also the key by which totalsOf adds: effects with the same label end in one total.
  std::string label;
  BonusType type;
  const Mod* mod;  // the first that added to it
  double value = 0;
};

// Decides what is summed together. A revelation gets a prefix, while augments and cooldowns go by
// their subject alone, so two mods for the same spell share a line.
std::string labelOf(const Mod& mod, const ModEffect& effect) {
  switch (effect.type) {
    case BonusType::Mitigation:
      return tr("Mitigation Mult.");
    case BonusType::Revelation:
      return "RM " + mod.subject;
    case BonusType::Augment:
    case BonusType::Cooldown:
      return mod.subject;
    default:
      return tr(effect.name);
  }
}

// Totals stand in the order in which their labels first appear among the equipped gems, and
// vesselBonuses keeps that order within its groups.
std::vector<Total> totalsOf(const WheelState& state) {
  std::vector<Total> totals;
  const auto add = [&](const Mod& mod, const ModEffect& effect, double value) {
    const std::string label = labelOf(mod, effect);
    auto total = std::ranges::find(totals, label, &Total::label);
    // A new total goes in at the end. The iterator is taken from insert because the vector may
    // have moved its elements.
    if (total == totals.end()) total = totals.insert(total, {label, effect.type, &mod});
    total->value += value;
  };
  for (const auto& [slice, carried] : state.equipedGemBonuses()) {
    const Mod* mod = state.mod(carried.bonusID, carried.supreme);
    // A bonus whose mod is not known adds nothing.
    if (!mod) continue;
    // A special bonus counts with its base, whatever its tier; other first effects take the value
    // the state computes.
    add(*mod, mod->first, mod->first.type == BonusType::Special ? mod->first.base : state.valueOf(carried, true));
    if (mod->second) add(*mod, *mod->second, state.valueOf(carried, false));
  }
  // Sums of doubles leave remnants, as 0.1 + 0.2 gives 0.30000000000000004. They would show in the
  // text and could keep opposite resistances from meeting at exactly 0, which vesselBonuses tests
  // for.
  for (Total& total : totals) total.value = raisedToTier(total.value, 0);  // to hundredths again
  return totals;
}

// Resistances, life, mana and capacity leave here as finished text. The other types keep a number
// as their value, and vesselRows adds the signs that these need.
VesselBonus bonusOf(const Total& total) {
  const std::string amount = groupThousands(total.value);
  const Mod& mod = *total.mod;
  switch (total.type) {
    case BonusType::Defense:
      // A negative amount brings its own minus, so a sign is added to positive ones alone. The two
      // spaces indent the line below the heading of the resistances.
      return {"defense", "  " + total.label, (total.value > 0 ? "+" : "") + amount + "%"};
    case BonusType::Life:
      return {"life", total.label, "+" + amount};
    case BonusType::Mana:
      return {"mana", total.label, "+" + amount};
    case BonusType::Capacity:
      return {"capacity", total.label, "+" + amount};
    case BonusType::Mitigation:
      return {"mitigation", total.label, total.value, tr(mod.desc)};
    case BonusType::Special:
      return {"special", total.label, total.value};
    case BonusType::Revelation:
      return {"revelation", total.label, total.value, modHeading(mod) + "\n" + mod.subject};
    default:
      return {"augment", total.label, total.value,
              modHeading(mod) + "\n" + fillPlaceholders(modTemplate(mod), List{amount})};
  }
}

// Zero stays without a sign, and a negative amount has its own.
std::string signedText(int amount) { return (amount > 0 ? "+" : "") + groupThousands(amount); }

PerkRow rowOf(const ConvictionPerk& perk) { return {perk.perk, perk.stringPoint.value_or(""), perk.tooltip}; }

PerkRow rowOf(const VesselBonus& bonus) {
  // Tests numbers only. A resistance of -1 arrives as the text "-1%" and is therefore not mistaken
  // for a heading.
  const bool isHeading = bonus.value.isNumber() && bonus.value.number() == kHeading;
  return {bonus.text.empty() ? "(Unknown)" : bonus.text,
          isHeading                ? ""
          : bonus.value.isNumber() ? groupThousands(bonus.value.number())
                                   : bonus.value.text(),
          bonus.tooltip};
}

/// Of the slices, and of the steps of basic mods.
Dedications summedDedications(const WheelState& state) {
  // Starts with what the slices give; the mods then add to hit points, mana and capacity, but not
  // to mitigation.
  Dedications totals = state.plan.dedications(state.vocation);
  const auto add = [&](const ModEffect& effect) {
    // The cast drops a fraction for each effect before it is added. A type other than life or mana
    // goes to capacity, so the sum relies on stepsWorth giving 0 for effects that are no
    // dedication.
    const int worth = static_cast<int>(stepsWorth(effect.type, state.vocation, effect.base));
    (effect.type == BonusType::Life   ? totals.health
     : effect.type == BonusType::Mana ? totals.mana
                                      : totals.capacity) += worth;
  };
  for (const auto& [slice, carried] : state.equipedGemBonuses()) {
    const Mod* mod = state.mod(carried.bonusID, carried.supreme);
    if (mod) add(mod->first);
    if (mod && mod->second) add(*mod->second);
  }
  return totals;
}

}  // namespace

// Groups the slices that grant a perk by their place and counts them, then builds one perk per
// place. A state that is not loaded gives an empty map.
std::map<int, ConvictionPerk> convictionPerks(const WheelState& state) {
  std::map<int, std::pair<const Slice*, int>> full;
  for (const Slice& each : slices()) {
    if (!state.isLoaded() || !grantsPerk(state.plan, each.id)) continue;
    // A place that is new to the map starts with a count of 0. Any of its slices can stand for the
    // rest, because perkOf reads only the conviction and, for vessels, the domain.
    auto& [slice, count] = full[placeOf(each)];
    slice = &each;
    ++count;
  }
  std::map<int, ConvictionPerk> perks;
  for (const auto& [place, found] : full) perks.emplace(place, perkOf(state.vocation, *found.first, found.second));
  return perks;
}

// The order is fixed: damage and healing, then the totals that are not resistances, then a heading
// with the resistances below it.
std::vector<VesselBonus> vesselBonuses(const WheelState& state) {
  std::vector<VesselBonus> list;
  if (const int bonus = state.damageAndHealing(); bonus > 0)
    list.push_back(
        {"damagehealing", tr("Damage and Healing"), signedText(bonus),
         tr("If the Vessel Resonance matches the gem quality in this domain, a\nbonus of +1 to all damage and "
            "healing is granted. This bonus is\nincreased by 1 for greater gems.\n\nRegardless of the match, "
            "gems will always grant mod bonuses\nbased on the Vessel Resonance.\n? Lesser gems match Dormant "
            "Vessels (VR I)\n? Regular gems match Awakened Vessels (VR II)\n? Greater gems match Radiant "
            "Vessels (VR III)")});
  const std::vector<Total> totals = totalsOf(state);
  for (const Total& total : totals)
    if (total.type != BonusType::Defense) list.push_back(bonusOf(total));
  if (std::ranges::count(totals, BonusType::Defense, &Total::type) > 0)
    list.push_back({"defense", tr("Resistances:"), kHeading});
  // Resistances that cancel out, such as +2 and -2, get no line, whereas the other types are
  // listed even at 0.
  for (const Total& total : totals)
    if (total.type == BonusType::Defense && total.value != 0) list.push_back(bonusOf(total));
  return list;
}

// Rows

std::array<std::string, 4> dedicationValues(const Dedications& totals) {
  // Callers pick these by position, so hit points, mana, capacity and mitigation must stay in this
  // order.
  return {signedText(totals.health), signedText(totals.mana), signedText(totals.capacity),
          groupThousands(fmt::format("{:.2f}%", totals.mitigation))};
}

PerkRows convictionRows(const WheelState& state) {
  PerkRows rows;
  // The map is sorted by place, which gives the rows their order.
  for (const auto& [place, perk] : convictionPerks(state)) rows.push_back(rowOf(perk));
  return rows;
}

PerkRows vesselRows(const WheelState& state) {
  PerkRows rows;
  for (const VesselBonus& bonus : vesselBonuses(state)) {
    std::string& value = rows.emplace_back(rowOf(bonus)).value;
    // These values are still bare numbers after rowOf, so 4 becomes "+4" here and "+4%" for an
    // augment or mitigation.
    if (bonus.bonusType == "revelation") value = "+" + value;
    if (bonus.bonusType == "augment" || bonus.bonusType == "mitigation") value = "+" + value + "%";
  }
  return rows;
}

// Leaves the info empty. The summary fills it with revelationDetails, the revelation panel with
// revelationSummary.
PerkRow revelationRow(Vocation vocation, int domain, int points) {
  return {std::string(revelationName(vocation, domain)), stageText(revelationStage(points))};
}

PerkRows summaryRows(const WheelState& state) {
  if (!state.isLoaded()) return {};
  const auto perks = convictionPerks(state);
  const auto bonuses = vesselBonuses(state);
  PerkRows rows;
  // Takes both ends of a range of Conviction values, so the groups below depend on the order of
  // that enum.
  const auto addPerks = [&](Conviction first, Conviction last) {
    for (const auto& [place, perk] : perks)
      if (perk.kind >= first && perk.kind <= last) rows.push_back(rowOf(perk));
  };
  const auto addBonuses = [&](std::string_view type) {
    for (const VesselBonus& bonus : bonuses)
      if (bonus.bonusType == type) rows.push_back(rowOf(bonus));
  };
  // Adds an empty row as a separator, unless the list is empty or already ends with one. A group
  // without rows therefore leaves no double gap.
  const auto endGroup = [&] {
    if (!rows.empty() && !rows.back().perk.empty()) rows.emplace_back();
  };

  int damage = state.damageAndHealing();
  // The bonus of each domain's revelation stage joins the one from the vessels, so the summary
  // shows a single figure.
  for (int domain = 0; domain < kDomains; ++domain)
    damage += damageAndHealingOfStage(revelationStage(state.plan.usedIn(domain)));
  if (damage > 0) rows.push_back({tr("Damage and Healing"), signedText(damage)});
  endGroup();

  // Unlike the dedication panel, the summary includes the steps of the mods here.
  const auto values = dedicationValues(summedDedications(state));
  rows.insert(rows.end(), {{tr("Hit Points"), values[0]},
                           {tr("Mana"), values[1]},
                           {tr("Capacity"), values[2]},
                           {tr("Mitigation Mult."), values[3], tr("Increase your mitigation multiplicatively.")}});
  // No group ends before this, so leech stands directly below the dedications.
  addPerks(Conviction::LifeLeech, Conviction::ManaLeech);
  endGroup();
  addPerks(Conviction::Special1, Conviction::Skill);
  endGroup();
  addPerks(Conviction::Spell1, Conviction::Spell5);
  // Augments from mods follow the spell perks in the same group.
  addBonuses("augment");
  endGroup();
  for (int domain : kRevelationOrder)
    rows.emplace_back(revelationRow(state.vocation, domain, state.plan.usedIn(domain))).info =
        revelationDetails(state, domain);
  addBonuses("revelation");
  endGroup();
  // The heading has the type "defense" too and so comes along, ahead of its resistances.
  addBonuses("defense");
  endGroup();
  addPerks(Conviction::Vessel, Conviction::Vessel);
  endGroup();
  return rows;
}

}  // namespace qn::game_wheel
