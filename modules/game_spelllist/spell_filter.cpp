/*
 * Picks the spells of a profile that meet every condition set in the filter, and sorts them by
 * name.
 */
#include "modules/game_spelllist/spell_filter.h"

namespace qn::game_spelllist {

bool SpellFilter::passes(const Spell& spell) const {
  // Only the caster is reduced to its base, so the chosen vocation must be a base one itself.
  const auto isChosen = [this](ServerVocation caster) { return baseVocation(caster) == vocation; };
  if (level && spell.level > *level) return false;
  if (ownVocation && !spell.isFor(*ownVocation)) return false;
  if (vocation && std::ranges::none_of(spell.vocations, isChosen)) return false;
  if (group && !spell.group.contains(*group)) return false;
  return !premium || spell.premium == *premium;
}

// The pointers lead into the profile's own spells and are good only as long as those stay in
// place.
std::vector<const Spell*> listedSpells(const SpellProfile& profile, const SpellFilter& filter) {
  std::vector<const Spell*> listed;
  for (const Spell& spell : profile.spells)
    if (filter.passes(spell)) listed.push_back(&spell);
  std::ranges::sort(listed, {}, &Spell::name);
  return listed;
}

}  // namespace qn::game_spelllist
