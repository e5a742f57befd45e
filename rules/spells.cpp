/*
 * Answers questions about the spell tables: which spell has a given name, words or number, and
 * which one a player means by a typed line. Exact lookups go through hash maps that are built once
 * from all profiles, while runes and profiles are few and are searched in turn. Typed text is
 * lowered first, since the words are stored in lower case.
 */
#include "rules/spells.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/text.h"

namespace qn {
namespace {

template <class Key>
using SpellsBy = std::unordered_map<Key, const Spell*>;

// Its keys view the strings inside the spells and its values point at them, so the profiles must
// neither move nor change. With equal keys, emplace keeps the spell that came first.
struct Index {
  SpellsBy<std::string_view> name, words;
  SpellsBy<int> id, clientId;

  Index() {
    for (const SpellProfile& profile : spellProfiles())
      for (const Spell& spell : profile.spells) {
        name.emplace(spell.name, &spell);
        words.emplace(spell.words, &spell);
        id.emplace(spell.id, &spell);
        clientId.emplace(spell.clientId, &spell);
      }
  }
};

const Index& spellsBy() {
  static const Index index;
  return index;
}

template <class Key>
const Spell* find(const SpellsBy<Key>& spells, Key key) {
  const auto found = spells.find(key);
  return found == spells.end() ? nullptr : found->second;
}

}  // namespace

std::string_view spellGroupName(SpellGroup group) {
  const auto number = static_cast<std::size_t>(group);
  return number >= 1 && number <= spellGroupNames().size() ? spellGroupNames()[number - 1] : std::string_view();
}

bool Castable::isFor(ServerVocation vocation) const { return std::ranges::count(vocations, vocation) > 0; }

const SpellProfile* spellProfileNamed(std::string_view name) {
  const auto found = std::ranges::find(spellProfiles(), name, &SpellProfile::name);
  return found == spellProfiles().end() ? nullptr : &*found;
}

// Finds the owner by address, so a copied Spell gets the default profile. std::less orders even
// pointers into different vectors, which a plain < does not promise. Each profile needs at least
// one spell for front and back.
const SpellProfile& profileOf(const Spell& spell) {
  for (const SpellProfile& profile : spellProfiles())
    if (!std::less()(&spell, &profile.spells.front()) && !std::less()(&profile.spells.back(), &spell)) return profile;
  return defaultSpellProfile();
}

const Spell* spellByName(std::string_view name) { return find(spellsBy().name, name); }
const Spell* spellByWords(std::string_view words) { return find(spellsBy().words, words); }
const Spell* spellById(int id) { return find(spellsBy().id, id); }
const Spell* spellByClientId(int clientId) { return find(spellsBy().clientId, clientId); }

const RuneSpell* runeSpellByItem(int itemId) {
  const auto found = std::ranges::find(runeSpells(), itemId, &RuneSpell::itemId);
  return found == runeSpells().end() ? nullptr : &*found;
}

bool isRuneSpell(int id) { return std::ranges::count(runeSpells(), id, &RuneSpell::id) > 0; }

SaidSpell spellSaid(std::string_view text) {
  const std::string said = toLower(trim(text));
  const std::size_t quote = said.find('"');
  if (quote == std::string::npos) return {spellByWords(said)};
  const Spell* spell = spellByWords(trim(std::string_view(said).substr(0, quote)));
  if (!spell || !spell->parameter) return {};
  return {spell, said.substr(quote + 1)};
}

// Compares first words only: "exura gran" passes because "exura" is known. Empty text matches
// nothing.
bool isLikeSpell(std::string_view text) {
  const auto firstWord = [](std::string_view said) { return said.substr(0, said.find_first_of(" \"")); };
  const std::string said = toLower(trim(text));
  const auto& known = spellsBy().words;
  return std::ranges::any_of(known, [&](auto& spell) { return firstWord(spell.first) == firstWord(said); });
}

std::string formattedSpellWords(std::string_view text) {
  const std::string said = toLower(text);
  if (spellByWords(said)) return said;
  // The longest words first: those of one spell may begin those of another.
  for (std::size_t blank = said.rfind(' '); blank != std::string::npos && blank > 0;
       blank = said.rfind(' ', blank - 1)) {
    // For "exura sio "ann lee" the cut before "lee" finds nothing; the next leaves "exura sio",
    // which takes a parameter.
    const Spell* spell = spellByWords(std::string_view(said).substr(0, blank));
    if (!spell || !spell->parameter) continue;
    const std::string rest = said.substr(blank + 1);
    // Removes all quotes, then adds the closing one. Without an opening quote, only the case
    // changes.
    return rest.starts_with('"') ? spell->words + " \"" + replaceAll(rest, "\"", "") + '"' : said;
  }
  return std::string(text);
}

}  // namespace qn
