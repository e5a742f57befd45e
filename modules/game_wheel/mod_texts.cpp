#include "modules/game_wheel/mod_texts.h"

#include <algorithm>
#include <set>

#include "engine/base/placeholders.h"
#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "modules/game_wheel/perk_texts.h"

namespace qn::game_wheel {

namespace {

bool hasMod(const WheelState& state, const Gem& gem, const auto& isWanted) {
  for (int slot = 0; slot <= gem.gemType; ++slot)
    if (const Mod* mod = state.modOf(gem, slot); mod && isWanted(*mod)) return true;
  return false;
}

}  // namespace

std::string modEffectText(const Mod& mod, Vocation vocation, int tier) {
  if (mod.first.type == BonusType::Cooldown && tier == 0) return mod.tooltip.substr(0, mod.tooltip.find('\n'));
  return fillPlaceholders(mod.tooltip, List{numberText(effectValue(mod.first, vocation, tier)),
                                            numberText(mod.second ? effectValue(*mod.second, vocation, tier) : 0)});
}

std::string modText(const Mod& mod, Vocation vocation, int tier) {
  return (mod.showDesc ? mod.desc + "\n" : "") + modEffectText(mod, vocation, tier);
}

std::string gemModText(const WheelState& state, const Gem& gem, int slot) {
  const Mod* mod = state.modOf(gem, slot);
  if (!mod) return "(Unkown)";
  const int tier = state.effectiveTier(gem, slot);
  return replaceAll(modText(*mod, state.vocation, tier), "Aug.", "Augmented") + " (" + numeral(tier + 1) + ")";
}

std::string shortModText(const std::string& text) {
  constexpr std::string_view kWord = "Cooldown";
  const std::size_t at = text.find(kWord);
  if (at == text.npos || trim(std::string_view(text).substr(at + kWord.size())).empty()) return text;
  return text.substr(0, at + kWord.size()) + "...";
}

bool mentions(const Mod& mod, std::string_view search) {
  return search.empty() || containsIgnoringCase(mod.tooltip, search) ||
         (mod.showDesc && containsIgnoringCase(mod.desc, search));
}

std::vector<const Mod*> listedMods(const WheelState& state, std::string_view filter, std::string_view search) {
  enum { All, Basic, Supreme, InVessel, FirstGrade };
  const auto chosen = std::ranges::find(kModFilters, filter) - kModFilters.begin();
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
  std::set<const Mod*> found;  // there are far fewer mods than gems
  if (!filter.search.empty())
    for (const Mod* mod : listedMods(state, "All", filter.search)) found.insert(mod);
  std::vector<Gem> listed;
  for (const Gem& gem : state.atelierGems) {
    if (filter.lockedOnly && !gem.locked) continue;
    if (filter.quality.value_or(gem.gemType) != gem.gemType) continue;
    if (filter.domain.value_or(gem.gemDomain) != gem.gemDomain) continue;
    if (filter.search.empty() || hasMod(state, gem, [&](const Mod& mod) { return found.contains(&mod); }))
      listed.push_back(gem);
  }
  return listed;
}

}  // namespace qn::game_wheel
