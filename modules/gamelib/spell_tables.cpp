// The spell catalogue as tables of scripts; spells.lua has their queries.

#include "engine/script/script_host.h"
#include "modules/gamelib/published.h"
#include "rules/spells.h"

namespace qn::gamelib {
namespace {

Record rowOf(const Castable& spell) {
  return {{"id", spell.id},
          {"name", spell.name},
          {"group", toValue(spell.group)},
          {"exhaustion", spell.exhaustion},
          {"vocations", toValue(spell.vocations)},
          {"level", spell.level},
          {"maglevel", spell.maglevel}};
}

Record spokenRowOf(const Spell& spell) {
  Record row{{"words", spell.words},
             {"type", spell.type},
             {"mana", spell.mana},
             {"soul", spell.soul},
             {"icon", spell.icon},
             {"clientId", spell.clientId},
             {"needTarget", spell.needTarget},
             {"parameter", spell.parameter},
             {"range", spell.range},
             {"premium", spell.premium},
             {"special", spell.special},
             {"source", spell.source}};
  for (auto& [column, value] : rowOf(spell)) row.append(column, std::move(value));
  if (!spell.description.empty()) row.append("description", spell.description);
  if (spell.needLearn) row.append("needLearn", true);
  return row;
}

Record settingsOf(const SpellProfile& profile) {
  return {{"iconFile", profile.iconFile},
          {"iconsForGameCooldown", profile.iconsForGameCooldown},
          {"iconSize", toValue(profile.iconSize)},
          {"iconSizeCooldown", toValue(profile.iconSizeCooldown)},
          {"spellListWidth", profile.spellListWidth},
          {"spellWindowWidth", profile.spellWindowWidth}};
}

}  // namespace

void publishSpells(ScriptHost& host) {
  Record settings, info;
  for (const SpellProfile& profile : spellProfiles()) {
    Record rows;
    for (const Spell& spell : profile.spells) rows.append(spell.name, spokenRowOf(spell));
    info.append(profile.name, std::move(rows));
    settings.append(profile.name, settingsOf(profile));
  }
  host.setGlobal("SpellInfo", info);
  host.setGlobal("SpelllistSettings", settings);
  host.setGlobal("SpellGroups", List(spellGroupNames().begin(), spellGroupNames().end()));

  std::map<int, Record> runes;
  for (const RuneSpell& rune : runeSpells()) runes[rune.itemId] = rowOf(rune);
  host.setGlobal("SpellRunesData", toValue(runes));

  std::map<int, std::string> vocations;
  for (int id = 0; id <= static_cast<int>(ServerVocation::ExaltedMonk); ++id)
    vocations[id] = serverVocationName(static_cast<ServerVocation>(id));
  host.setGlobal("VocationNames", toValue(vocations));

  const auto parseWords = [](std::string_view text) {
    const auto [spell, parameter] = spellSaid(text);
    return spell ? Record{{"id", spell->id}, {"parameter", toValue(parameter)}} : Record();
  };
  host.setGlobal(
      "Spells",
      Record{{"parseWords", toCallable(parseWords)},
             {"getSpellFormatedName", toCallable(formattedSpellWords)},
             {"isRuneSpell", toCallable([](const Value& id) { return isRuneSpell(static_cast<int>(id.whole())); })}});
}

}  // namespace qn::gamelib
