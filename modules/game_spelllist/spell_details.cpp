/*
 * Turns a spell into the texts that describe it. detailsOf fills every field as a finished string,
 * translating where needed, so that the caller has only to show them.
 */
#include "modules/game_spelllist/spell_details.h"

#include "engine/base/translate.h"

namespace qn::game_spelllist {
namespace {

std::string secondsText(int ms) { return numberText(ms / 1000.0) + 's'; }

/// A promoted vocation is left out when its base vocation is listed.
std::string vocationText(const Spell& spell) {
  std::vector<std::string> names;
  for (ServerVocation vocation : spell.vocations) {
    // A base vocation is its own base and never drops out here.
    if (const ServerVocation base = baseVocation(vocation); base != vocation && spell.isFor(base)) continue;
    const std::string_view name = serverVocationName(vocation);
    names.push_back(name.empty() ? "?" : tr(name));
  }
  return join(names, ", ");
}

}  // namespace

SpellDetails detailsOf(const Spell& spell) {
  // The spell's own cooldown comes first, so the cooldowns number one more than the groups.
  std::vector<std::string> groups, cooldowns = {secondsText(spell.exhaustion)};
  for (const auto& [group, ms] : spell.group) {
    // A group without a name is skipped in both lists, which keeps their order alike.
    if (spellGroupName(group).empty()) continue;
    // Attack has its own translation key, since other languages may need a different word for the
    // noun.
    groups.push_back(tr(group == SpellGroup::Attack ? "Attack (noun)" : spellGroupName(group)));
    cooldowns.push_back(secondsText(ms));
  }
  return {.name = spell.name,
          .formula = spell.words,
          .vocation = vocationText(spell),
          .group = join(groups, " / "),
          .type = tr(spell.type),
          .cooldown = join(cooldowns, " / "),
          .level = std::to_string(spell.level),
          .mana = fmt::format("{} / {}", spell.mana, spell.soul),
          .premium = spell.premium ? tr("yes") : tr("no"),
          .description = spell.description.empty() ? "-" : tr(spell.description)};
}

}  // namespace qn::game_spelllist
