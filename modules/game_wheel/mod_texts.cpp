/*
 * Composes what is shown of a mod and searches mods and gems by the same wording. The text grows
 * in stages: the translated template, then the values of a tier, then the heading, then the grade
 * within a gem. Searches use the template and not the filled text, so a change of tier does not
 * change what is found.
 */
#include "modules/game_wheel/mod_texts.h"

#include <algorithm>
#include <set>

#include "engine/base/placeholders.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/toolkit/library/search_field.h"
#include "modules/game_wheel/perk_texts.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_wheel {

namespace {

// A gem has one slot more than its type number, so type 0 has slot 0 and type 2 has slots 0 to 2.
// Slots without a known mod are passed over.
bool hasMod(const WheelState& state, const Gem& gem, const auto& isWanted) {
  for (int slot = 0; slot <= gem.gemType; ++slot)
    if (const Mod* mod = state.modOf(gem, slot); mod && isWanted(*mod)) return true;
  return false;
}

}  // namespace

std::string modHeading(const Mod& mod, bool inLists) {
  const bool isAugment = mod.first.type == BonusType::Augment || mod.first.type == BonusType::Cooldown;
  if (isAugment) return inLists ? augmentLabel(mod.subject) : tr("Augmented %s", mod.subject);
  return mod.desc.empty() ? "" : tr(mod.desc);
}

std::string modTemplate(const Mod& mod) {
  std::string text = mod.tooltip;
  const auto say = [&](const ModEffect& effect) {
    // The name is replaced together with the word "Resistance", so that a translation can order
    // the two as its language needs.
    if (effect.type == BonusType::Defense)
      text = replaceAll(text, effect.name + " Resistance", tr("%s Resistance", tr(effect.name)));
    else if (effect.type != BonusType::Revelation)  // perks keep their names
      text = replaceAll(text, effect.name, tr(effect.name));
  };
  say(mod.first);
  if (mod.second) say(*mod.second);
  return mod.first.type == BonusType::Cooldown ? replaceAll(text, "Cooldown", tr("Cooldown")) : text;
}

std::string modEffectText(const Mod& mod, Vocation vocation, int tier) {
  const std::string text = modTemplate(mod);
  // A cooldown mod shows just its first line at tier 0. Without a line break find gives npos, and
  // substr then keeps the whole text.
  if (mod.first.type == BonusType::Cooldown && tier == 0) return text.substr(0, text.find('\n'));
  // Two values are passed even for a mod with one effect; the second is then 0.
  return fillPlaceholders(text, List{groupThousands(effectValue(mod.first, vocation, tier)),
                                     groupThousands(mod.second ? effectValue(*mod.second, vocation, tier) : 0)});
}

std::string modText(const Mod& mod, Vocation vocation, int tier, bool inLists) {
  return (mod.showDesc ? modHeading(mod, inLists) + "\n" : "") + modEffectText(mod, vocation, tier);
}

std::string gemModText(const WheelState& state, const Gem& gem, int slot) {
  const Mod* mod = state.modOf(gem, slot);
  if (!mod) return "(Unkown)";
  const int tier = state.effectiveTier(gem, slot);
  // Tiers count from 0 and grades from 1, so tier 0 reads "(I)".
  return modText(*mod, state.vocation, tier, false) + " (" + numeral(tier + 1) + ")";
}

std::string shortModText(const std::string& text) {
  const std::string word = tr("Cooldown");
  const std::size_t at = text.find(word);
  // Text that ends with the word, or has nothing but blanks after it, stays as it is and gets no
  // dots.
  if (at == text.npos || trim(std::string_view(text).substr(at + word.size())).empty()) return text;
  return text.substr(0, at + word.size()) + "...";
}

bool mentions(const Mod& mod, std::string_view search) {
  return matchesSearch(modTemplate(mod), search) || (mod.showDesc && matchesSearch(modHeading(mod), search));
}

std::vector<const Mod*> listedMods(const WheelState& state, std::string_view filter, std::string_view search) {
  // Must keep the order of kModFilters, because the position of the chosen name is compared with
  // these. "Grade III" is at 6, so it asks for tier 6 - 4 = 2. An unknown name yields 8 and asks
  // for tier 4, one above Grade IV.
  enum { All, Basic, Supreme, InVessel, FirstGrade };
  const auto chosen = std::ranges::find(kModFilters, filter) - kModFilters.begin();
  // Index 0 holds the basic mods and index 1 the supreme ones, so mod.supreme picks the map.
  const std::map<int, int> inVessels[] = {state.modsInVessels(false), state.modsInVessels(true)};
  const auto passes = [&](const Mod& mod) {
    switch (chosen) {
      case All:
        return true;
      case Basic:
        return !mod.supreme;
      case Supreme:
        return mod.supreme;
      case InVessel:
        return inVessels[mod.supreme].contains(mod.id);
      default:
        return state.tierOf(mod.id, mod.supreme) == chosen - FirstGrade;
    }
  };
  std::vector<const Mod*> listed;
  for (const Mod& mod : modsOf(state.vocation))
    if (passes(mod) && mentions(mod, search)) listed.push_back(&mod);
  return listed;
}

bool mentions(const WheelState& state, const Gem& gem, std::string_view search) {
  return hasMod(state, gem, [&](const Mod& mod) { return mentions(mod, search); });
}

std::vector<Gem> listedGems(const WheelState& state, const GemFilter& filter) {
  // Texts are searched once per mod, and gems are then matched by the address of their mods. This
  // needs WheelState::modOf to point at the same objects as the list that listedMods walks.
  std::set<const Mod*> found;  // there are far fewer mods than gems
  if (!filter.search.empty())
    for (const Mod* mod : listedMods(state, "All", filter.search)) found.insert(mod);
  std::vector<Gem> listed;
  for (const Gem& gem : state.atelierGems) {
    if (filter.lockedOnly && !gem.locked) continue;
    // A filter that is not set falls back to the gem's own value and so lets it pass; the same
    // holds for the domain below.
    if (filter.quality.value_or(gem.gemType) != gem.gemType) continue;
    if (filter.domain.value_or(gem.gemDomain) != gem.gemDomain) continue;
    // Without a search the mods are not looked at, so a gem whose mods are unknown is still
    // listed.
    if (filter.search.empty() || hasMod(state, gem, [&](const Mod& mod) { return found.contains(&mod); }))
      listed.push_back(gem);
  }
  return listed;
}

}  // namespace qn::game_wheel
