/*
 * Turns the server's combat messages into rows of the skills panel. Each show() formats its values
 * through writeNumber() or writeShare(), which also report to setFilled() whether the row has
 * something to say. The set of filled ids and the wish for each group are the shared state from
 * which showRows() derives what is visible. Since both are remembered and hidden rows are written
 * too, a group can be switched off and on again without a new message.
 */
#include "modules/game_skills/combat_rows.h"

#include "modules/game_skills/readings.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/combat_elements.h"

namespace qn::game_skills {
namespace {

struct GroupRows {
  const char* separator;
  std::vector<std::string_view> ids;
};

/// The defence rows begin with the resistances, in the order of CombatElement.
const GroupRows& rowsOf(StatGroup group) {
  // Indexed by the numeric value of StatGroup, so the entries must stay in the order of that enum.
  // The ids are literals and live as long as the program, which the views kept in filled_ rely on.
  static const GroupRows all[] = {
      {"separadorOnOffenceInfoChange",
       {"damageHealing", "attackValue", "convertedDamage", "convertedElement", "lifeLeech", "manaLeech", "criticalHit",
        "criticalChance", "criticalExtraDamage", "onslaught"}},
      {"separadorOnDefenseInfoChange",
       {"physicalResist", "fireResist", "earthResist", "energyResist", "IceResist", "HolyResist", "deathResist",
        "HealingResist", "drowResist", "lifedrainResist", "manadRainResist", "defenceValue", "armorValue",
        "mantraValue", "mitigation", "dodge", "damageReflection"}},
      {"separadorOnForgeBonusesChange", {"momentum", "transcendence", "amplification"}},
  };
  return all[static_cast<std::size_t>(group)];
}
// The number of resistance ids that open the defence list, from physicalResist to manadRainResist.
// It must change together with that list, or absorb values would run on into defenceValue.
constexpr std::size_t kResistances = 11;

}  // namespace

bool hasCombatStatistics() { return session().clientVersion() >= 1412; }

// Nothing is filled yet, so this hides all the rows and separators until messages arrive. The
// panel must already contain every widget named in the table.
CombatRows::CombatRows(Widget& panel) : panel_(&panel) {
  for (StatGroup group : kStatGroups) showRows(group);
}

void CombatRows::setWanted(StatGroup group, bool on) {
  isWanted_[static_cast<std::size_t>(group)] = on;
  showRows(group);
}

// The separator stands for its group: showRows() makes it visible only when at least one row of
// the group is.
bool CombatRows::showsAny(StatGroup group) const { return panel_->find(rowsOf(group).separator).isShown(); }

void CombatRows::showRows(StatGroup group) {
  // Below the client version that has these statistics no group counts as wanted, whatever the
  // player chose.
  const bool isWanted = isWanted_[static_cast<std::size_t>(group)] && hasCombatStatistics();
  bool any = false;
  for (std::string_view id : rowsOf(group).ids) {
    const bool isShown = isWanted && filled_.contains(id);
    panel_->find(id).setVisible(isShown);
    any |= isShown;
  }
  panel_->find(rowsOf(group).separator).setVisible(any);
}

// Keeps the id itself as a view, so callers must pass a literal or an id from the table, never a
// temporary string. The group is laid out anew only when the row's state really changes, which
// spares work on repeated messages.
void CombatRows::setFilled(std::string_view id, bool on) {
  const bool hasChanged = on ? filled_.insert(id).second : filled_.erase(id) > 0;
  if (!hasChanged) return;
  for (StatGroup group : kStatGroups)
    if (std::ranges::count(rowsOf(group).ids, id) > 0) showRows(group);
}

// Zero empties the row, which hides it; the text is still written.
void CombatRows::writeNumber(std::string_view id, std::uint32_t number, const std::string& tooltip) {
  setFilled(id, number != 0);
  SkillRow& row = panel_->find<SkillRow>(id);
  row.setValue(std::to_string(number), kPlain);
  row.explain(tooltip);
}

// Takes a fraction and writes it as a percentage with a plus sign before positive values. A
// negative value is drawn in kNegative even when the caller gives a colour.
void CombatRows::writeShare(std::string_view id, double fraction, const std::string& tooltip,
                            std::optional<Color> color) {
  const double percent = percentOf(fraction);
  // A fraction under 0.0001, which is a hundredth of a percent, counts as nothing: 0.00005 hides
  // the row. The absolute value keeps penalties such as -0.05 visible, and the second test drops
  // what percentOf() turns into zero.
  setFilled(id, std::abs(fraction) >= 0.0001 && percent != 0);
  SkillRow& row = panel_->find<SkillRow>(id);
  row.setValue((percent > 0 ? "+ " : "") + groupThousands(percent) + '%',
               percent < 0 ? kNegative : color.value_or(kPlain));
  row.explain(tooltip);
}

// Offence

void CombatRows::show(const event::FlatDamageHealingChange& flat) {
  writeNumber("damageHealing", flat.bonus,
              tr("This flat bonus is the main source of your character's power, added \n"
                 "to most of the damage and healing values you cause."));
}

void CombatRows::show(const event::AttackInfoChange& attack) {
  writeNumber("attackValue", attack.attack,
              tr("This is your character's basic attack power whenever you enter a \n"
                 "fight with a weapon or your fists. It does not apply to any spells \n"
                 "you cast. The attack value is calculated from the weapon's attack\n"
                 "value, the corresponding weapon skill, combat tactics, the bonus \n"
                 "received from the Revelation Perks and the player's level. The \n"
                 "value represents the average damage you would inflict on a\n"
                 "creature which had no kind of defence or protection."));
  // An element without a look clears the icon, so that the picture from an earlier message does
  // not linger.
  const ElementLook* element = elementLook(attack.element);
  panel_->find("attackValue")
      .find("icon")
      .change(&ComputedStyle::image, element ? Image::load(element->picture) : nullptr);
}

void CombatRows::show(const event::ConvertedDamageChange& converted) {
  // Must come first, since the element row below takes over whether this one is filled.
  writeShare("convertedDamage", converted.share);
  // Servers send either the number of the element or a second share.
  const auto element = std::ranges::find(elementLooks(), converted.convertedElement,
                                         [](const ElementLook& look) { return static_cast<double>(look.element); });
  // A value of 0.25 equals no element's number and is written as a share; one that equals an
  // element's number exactly goes on to be shown by name.
  if (element == elementLooks().end()) return writeShare("convertedElement", converted.convertedElement);
  // A name has no amount that could be zero, so this row is filled just when the converted share
  // is.
  setFilled("convertedElement", filled_.contains("convertedDamage"));
  panel_->find<SkillRow>("convertedElement").setValue(tr(element->name), kPlain);
}

void CombatRows::show(const event::ImbuementsChange& imbued) {
  writeShare("lifeLeech", imbued.lifeLeech,
             tr("You get +%s%% of the damage dealt as hit points", percentOf(imbued.lifeLeech)));
  writeShare("manaLeech", imbued.manaLeech,
             tr("You get +%s%% of the damage dealt as mana", percentOf(imbued.manaLeech)));
  writeShare("criticalChance", imbued.critChance,
             tr("Critical Hits deal more damage than normal attacks. They have a chance to be \n"
                "triggered during combat, inflicting additional damage beyond the standard amount."));
  // The tooltip needs both values, the chance and the damage, though the row itself shows only the
  // damage.
  writeShare("criticalExtraDamage", imbued.critDamage,
             tr("You have a +%s%% chance to cause +%s%% extra damage.", percentOf(imbued.critChance),
                percentOf(imbued.critDamage)));
  writeShare("onslaught", imbued.onslaught,
             tr("You have a +%s%% chance to trigger Onslaught, granting you 60%% increased damage for all attacks.",
                percentOf(imbued.onslaught)));
  // This row gets no value here. It is filled while the chance or the extra damage is, and so must
  // be settled after both have been written.
  setFilled("criticalHit", filled_.contains("criticalChance") || filled_.contains("criticalExtraDamage"));
}

// Defence

void CombatRows::show(const event::DefenseInfoChange& defence) {
  writeNumber("defenceValue", defence.defence,
              tr("This is your protection against all physical attacks in close combat \n"
                 "as well as all distance physical attacks. The higher the defence value, \n"
                 "the less damage you will take from melee physical hits. The defence\n"
                 "value is calculated from your shield and/or weapon\n"
                 "defence and the corresponding skill. Careful! \n"
                 "Your defence value protects you only from hits of two creatures\nin a single round."));
  writeNumber("armorValue", defence.armour,
              tr("This shows how well your armor protects you from all physical\nattacks."));
  writeNumber("mantraValue", defence.mantra,
              tr("Mantra is a special bonus stat granted by certain monk equipment.\n"
                 "It improves your monk-specific abilities and combat effectiveness."));
  writeShare("mitigation", defence.mitigation,
             tr("Mitigation reduces most of the damage you take and varies based\n"
                "on your shielding skill, equipped weapon, chosen combat tactics \n"
                "and any mitigation multipliers acquired in your Wheel of Destiny."));
  writeShare("dodge", defence.dodge,
             tr("When attacked, you have a +%s%% chance to trigger Dodge, which \nwill fully mitigate the damage.",
                percentOf(defence.dodge)));
  // Has no tooltip; the empty default also replaces any text the row had.
  writeShare("damageReflection", defence.damageReflection);
}

void CombatRows::show(const event::CombatAbsorbValuesChange& absorbed) {
  for (std::size_t element = 0; element < kResistances; ++element) {
    // An element that the message leaves out counts as zero, so a resistance that has ended loses
    // its row instead of keeping the old value.
    const auto found = absorbed.absorbs.find(static_cast<CombatElement>(element));
    // The loop number serves both as the CombatElement and as the place in the defence list, which
    // is why the two orders must agree.
    writeShare(rowsOf(StatGroup::Defence).ids[element], found == absorbed.absorbs.end() ? 0 : found->second, {}, kGood);
  }
}

// Miscellaneous

void CombatRows::show(const event::ForgeBonusesChange& bonuses) {
  writeShare("momentum", bonuses.momentum,
             tr("During combat, you have a +%s%% chance to trigger Momentum,\n"
                "which reduces all spell cooldowns by 2 seconds.",
                percentOf(bonuses.momentum)));
  // The row and its tooltip take the percentage from the same function, so the two agree. Percent
  // signs meant as text are doubled, because tr() fills in placeholders.
  writeShare("transcendence", bonuses.transcendence,
             tr("During combat, you have a +%s%% chance to trigger\n"
                "Transcendence, which transforms your character into a vocation-\n"
                "specific avatar for 7 seconds. While in this form, you will benefit\n"
                "from a 15%% damage reduction and guaranteed critical hits that \n"
                "deal an additional 15%% damage.",
                percentOf(bonuses.transcendence)));
  writeShare("amplification", bonuses.amplification,
             tr("Effects of tiered items are amplified by +%s%%.", percentOf(bonuses.amplification)));
}

}  // namespace qn::game_skills
