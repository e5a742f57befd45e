/*
 * Turns the state of the wheel into the texts and coloured lists that the window shows for a
 * slice, a domain or the promotion points. The wording comes from perk_table.h, goes through tr
 * and is then broken into lines by inLines, which also cuts what does not fit. Coloured lists
 * alternate between a text and its colour, and add is what keeps them in pairs. Nothing is stored
 * between calls. Texts that depend on the vocation stay empty until the state is loaded, because
 * the tables throw without a valid vocation.
 */
#include "modules/game_wheel/perk_texts.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/things/thing_types.h"
#include "modules/game_wheel/perk_table.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {

// In spellText, kLight marks what is reached and kDim what is not. kDark is the plain text of the
// lists and of the revelation details.
constexpr const char *kLight = "#C0C0C0", *kDim = "#707070", *kDark = "#3F3F3F";
constexpr const char* kStageMarker = "\xEF\xBF\xBD";

// Letters in a line of the panel and of a tooltip, then limits on the number of lines. kAllLines
// is just a limit that these texts do not come near.
constexpr std::size_t kPanelLetters = 29, kTooltipLetters = 65, kAllLines = 99, kShortLines = 4;
constexpr std::size_t kStageLetters = kPanelLetters - 2;  // after the marker

void add(List& list, std::string_view text, const char* color) { list.insert(list.end(), {Value(text), Value(color)}); }

/// In lines of so many letters. What goes on after the last one is cut, and ends in three dots.
std::string inLines(std::string_view text, std::size_t letters, std::size_t most = kAllLines) {
  // The table breaks its lines for a tooltip, which is wider than the panel, so those breaks go
  // first. A heading must therefore be added outside this function, or it would run into the text.
  const std::string flat = replaceAll(text, "\n", " ");
  std::string_view rest = flat;
  std::string lines;
  for (std::size_t line = 1; rest.size() > letters; ++line) {
    // The dots count as letters, and the cut may fall within a word. With 27 letters and two
    // lines, "You may attack while it lasts, though you deal only half of your damage" becomes
    // "You may attack while it" and "lasts, though you deal o...".
    if (line == most) return lines.append(rest.substr(0, letters - 3)) + "...";
    // The search begins one past the last letter, so a word that ends exactly at the edge stays on
    // the line. Without any space rfind gives npos, and min then breaks the word at the full
    // width.
    const std::size_t end = std::min(rest.rfind(' ', letters), letters);
    lines.append(rest.substr(0, end)) += '\n';
    // Drops the space at which the line was broken; it would otherwise open the next line.
    rest = trim(rest.substr(end));
  }
  return lines.append(rest);
}

std::string amountsText(Dedication kind, const Dedications& amounts) {
  const std::string health = fmt::format("+{} {}", groupThousands(amounts.health), tr("Hit Points"));
  const std::string mana = fmt::format("+{} {}", groupThousands(amounts.mana), tr("Mana"));
  switch (kind) {
    case Dedication::Health:
      return health;
    case Dedication::Mana:
      return mana;
    case Dedication::LifeMana:
      return health + "\n" + mana;
    case Dedication::Capacity:
      return fmt::format("+{} {}", groupThousands(amounts.capacity), tr("Capacity"));
    case Dedication::Mitigation:
      return groupThousands(fmt::format("{:.2f}% {}", amounts.mitigation, tr("Mitigation Multiplier")));
  }
  // Reached only by a value that is none of the enumerators.
  return {};
}

// The domain indexes the headings unchecked and must be from 0 to 3. The short form keeps the
// first three lines as they are laid out and squeezes all the rest into a fourth, which ends
// "Vessel Resonance matches t...".
std::string vesselText(int domain, bool fullMessage) {
  constexpr const char* kHeadings[] = {N_("Vessel Resonance Top Left"), N_("Vessel Resonance Top Right"),
                                       N_("Vessel Resonance Bottom Left"), N_("VR Bottom Right")};
  const std::string text =
      tr("Each level of Vessel\nResonance unlocks equivalent\nGem Mods in its domain. If the\nVessel Resonance "
         "matches\nthe gem quality, a damage\nand healing bonus is granted.");
  std::size_t lastLine = 0;
  // Finds the start of the fourth line. In a translation with fewer breaks find gives npos, and
  // npos + 1 is 0, so the search starts over and substr stays in range.
  for (std::size_t line = 1; line < kShortLines; ++line) lastLine = text.find('\n', lastLine) + 1;
  return tr(kHeadings[domain]) + "\n" +
         (fullMessage ? text : text.substr(0, lastLine) + inLines(text.substr(lastLine), kPanelLetters, 1));
}

std::string specialText(Vocation vocation, Conviction kind, bool fullMessage) {
  const SpecialPerk& perk = specialPerk(vocation, kind);
  return fmt::format("{}\n{}", perk.heading.empty() ? perk.name : perk.heading,
                     inLines(tr(perk.description), kPanelLetters, fullMessage ? 8 : kShortLines));
}

std::string effectOf(const AugmentStage& stage) {
  return stage.amount.empty() ? tr(stage.what) : fmt::format("{} {}", stage.amount, tr(stage.what));
}

// The heading and the stages follow different rules: the heading is lit by this slice alone, the
// stages by all slices that share the spell.
List spellText(const WheelState& state, const Slice& of) {
  const SpellAugment& augment = spellAugment(state.vocation, of.conviction);
  // Two granting slices light both stages on either slice, whichever of them was filled first.
  const auto reached = std::ranges::count_if(
      slices(), [&](const Slice& each) { return each.conviction == of.conviction && grantsPerk(state.plan, each.id); });
  List list;
  add(list, tr(augment.heading, augment.spell) + "\n", state.plan.isFull(of.id) ? kLight : kDim);
  for (int stage : {0, 1}) {
    add(list, kStageMarker, "white");
    add(list, ": " + inLines(effectOf(augment.stages[stage]), kStageLetters, 2) + (stage == 0 ? "\n" : ""),
        reached > stage ? kLight : kDim);
  }
  return list;
}

// With std::string::npos as the width nothing is wrapped, because no text is longer than that.
List stagesText(const SpellAugment& augment, std::size_t letters, const char* color) {
  List list;
  for (int stage : {0, 1}) {
    add(list, kStageMarker, "white");
    add(list, " " + inLines(effectOf(augment.stages[stage]), letters) + (stage == 0 ? "\n" : ""), color);
  }
  return list;
}

}  // namespace

// The array is a temporary, but the returned pointer leads to a string literal and stays valid. A
// count below 0 or above 4 throws.
const char* numeral(int count) { return std::array{"0", "I", "II", "III", "IV"}.at(count); }

bool grantsPerk(const Plan& plan, int id) { return plan[id] == slice(id).maxPoints(); }

std::string augmentLabel(std::string_view spell) { return tr("Aug. %s", spell); }

// Slices

std::string dedicationBonus(const WheelState& state, int id) {
  const Dedication kind = slice(id).dedication;
  return state.isLoaded() ? amountsText(kind, dedicationOf(kind, state.vocation, state.plan[id])) : "";
}

// Asks for the amounts of a single point, where dedicationBonus asks for those of the points now
// in the slice.
std::string dedicationTooltip(const WheelState& state, int id) {
  if (!state.isLoaded()) return {};
  const Dedication kind = slice(id).dedication;
  return (kind == Dedication::Mitigation ? tr("Increases your mitigation multiplicatively.") + "\n\n"
                                         : tr("Per promotion point:") + "\n") +
         amountsText(kind, dedicationOf(kind, state.vocation, 1));
}

// The order of the cases matters. Vessel and leech texts need no vocation and come before the
// check for a loaded state; everything after it reads the vocation's tables. What is neither
// special nor spell by the end is the skill boost.
Value convictionBonus(const WheelState& state, int id, bool fullMessage) {
  const Slice& of = slice(id);
  if (of.conviction == Conviction::Vessel) return vesselText(of.domain, fullMessage);
  const auto leech = [](double share, const std::string& name) {
    return groupThousands(fmt::format("+{:.2f}% {}", share, name));
  };
  if (of.conviction == Conviction::LifeLeech) return leech(kLifeLeechPerSlice, tr("Life Leech"));
  if (of.conviction == Conviction::ManaLeech) return leech(kManaLeechPerSlice, tr("Mana Leech"));
  if (!state.isLoaded()) return "";
  if (isSpecial(of.conviction)) return specialText(state.vocation, of.conviction, fullMessage);
  if (isSpell(of.conviction)) return spellText(state, of);
  const std::string text = fmt::format("+{} {}", kSkillPerSlice, tr(skillBoostName(state.vocation)));
  // One letter more than usual lets "Applies to sword, axe and club", which has exactly 30, stay
  // on one line.
  return state.vocation == Vocation::Knight ? text + "\n" + inLines(tr(kWeaponSkills), kPanelLetters + 1) : text;
}

Value convictionTooltip(const WheelState& state, int id) {
  const Conviction kind = slice(id).conviction;
  if (kind == Conviction::Vessel) return tr(kVesselTooltip);
  if (state.isLoaded() && isSpecial(kind)) return tr(specialPerk(state.vocation, kind).description);
  if (!state.isLoaded() || !isSpell(kind)) return "";
  const SpellAugment& augment = spellAugment(state.vocation, kind);
  // Must use the same width and number of lines as spellText, or a cut text could go without its
  // tooltip. It also relies on no effect ending in three dots of its own.
  const bool isCut = std::ranges::any_of(
      augment.stages, [](const auto& stage) { return inLines(effectOf(stage), kStageLetters, 2).ends_with("..."); });
  return isCut ? Value(stagesText(augment, std::string::npos, kDim)) : Value("");
}

List augmentTooltip(Vocation vocation, Conviction kind) {
  return stagesText(spellAugment(vocation, kind), kTooltipLetters, kDark);
}

// Domains

std::string revelationSummary(const WheelState& state, int domain) {
  if (!state.isLoaded()) return {};
  return fmt::format("{}\n{}", revelationName(state.vocation, domain),
                     inLines(tr(revelationPerk(state.vocation, domain).summary), kPanelLetters));
}

// Splits the details at the braces and adds each value as a piece of its own. Stages count from 1,
// so with none reached nothing turns white. At stage 1, "{20%/25%/30%}" gives a white "20%" and
// dark pieces for the rest.
List revelationDetails(const WheelState& state, int domain) {
  if (!state.isLoaded()) return {};
  const int reached = revelationStage(state.revelationPoints(domain));
  const std::string text = tr(revelationPerk(state.vocation, domain).details);
  // Views into text, which therefore has to live until the loop is done.
  std::string_view rest = text;
  List list;
  for (std::size_t open; (open = rest.find('{')) != rest.npos;) {
    const std::size_t close = rest.find('}');
    add(list, rest.substr(0, open), kDark);
    int stage = 0;
    for (std::string_view values = rest.substr(open + 1, close - open - 1); !values.empty();) {
      const std::string_view value = values.substr(0, values.find('/'));
      // Removes the value and its slash. The last value has no slash, and min keeps the prefix
      // within what is left.
      values.remove_prefix(std::min(value.size() + 1, values.size()));
      ++stage;
      // An empty value still counts as a stage, so the 7 of "{//7}" belongs to stage 3.
      if (value.empty()) continue;
      add(list, value, stage == reached ? "#ffffff" : kDark);
      if (!values.empty()) add(list, "/", kDark);
    }
    rest.remove_prefix(close + 1);
  }
  if (!rest.empty()) add(list, rest, kDark);
  return list;
}

std::string stageText(int stage) { return stage == 0 ? tr("Locked") : tr("Stage %d", stage); }

std::string pointsTooltip(const WheelState& state) {
  std::string text =
      tr("From level 51 onwards, you receive one promotion point with each level, of which you currently have %s.\n\n"
         "For each fully enhanced mod, you will receive another promotion point. This currently gives you %s out of a "
         "maximum of 69 points.\n\nCertain rare items and special game accomplishments can earn you bonus promotion "
         "points, of wich you currently have %s:",
         state.points, state.extraGemPoints(), state.scrollPoints);
  if (state.scrollPoints > 0) {
    text += "\n" + tr("You have received bonus promotion points by using the following items: ");
    // An item without a market name gets no line, though the total above still includes its
    // points.
    for (const auto& [item, points] : state.usedPromotionScrolls)
      if (const auto name = ThingTypes::the().marketName(item)) text += "\n" + tr("%s (%s points)", *name, points);
  }
  if (state.fromAchievementType > 0)
    text += "\n" + tr("You were rewarded 10 bonus promotion points for earning the achievement \"Path of Insight\".");
  return text;
}

}  // namespace qn::game_wheel
