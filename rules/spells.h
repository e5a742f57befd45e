#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/geometry.h"
#include "rules/vocations.h"

// The spells of the game, for the client and the practice world. Rows never change and stay where they are.

namespace qn {

/// Casting a spell makes all spells of its groups wait.
enum class SpellGroup : std::uint8_t { Attack = 1, Healing, Support, Special, Hindering, Stance, Storm, Virtue };

/// The first is that of group 1.
std::span<const std::string_view> spellGroupNames();
/// Empty for a number that no group has.
std::string_view spellGroupName(SpellGroup group);

/// What spoken spells and the spells of runes have in common. Times are milliseconds.
struct Castable {
  int id = 0;  // as in the server's cooldown messages
  std::string name;
  std::map<SpellGroup, int> group;  // one or two, each with the cooldown that it starts; the first is the primary one
  int exhaustion = 0;               // its own cooldown
  std::vector<ServerVocation> vocations;
  int level = 0, maglevel = 0;

  bool isFor(ServerVocation vocation) const;
  bool isFor(Vocation vocation) const { return isFor(translateVocation(vocation)); }
};

struct Spell : Castable {
  std::string words;  // in lower case
  std::string type;   // "Instant" or "Conjure"
  int mana = 0, soul = 0;
  std::string icon;  // a name, or empty
  int clientId = 0;  // its cell in the icon strips, and its number in the server's list of known spells
  bool needTarget = false;
  bool parameter = false;  // a name or text in double quotes follows the words
  int range = -1;          // squares; -1: it has none
  bool premium = false, special = false, needLearn = false;
  int source = 0;  // the item that it is made from, or 0
  std::string description;
};

struct RuneSpell : Castable {
  int itemId = 0;
};

/// A set of spells with its two strips of icons.
struct SpellProfile {
  std::string name;
  std::string iconFile, iconsForGameCooldown;
  Size iconSize, iconSizeCooldown;
  int spellListWidth = 0, spellWindowWidth = 0;  // for icons of 32 pixels
  std::vector<Spell> spells;

  Rect imageClip(int clientId) const { return {clientId * iconSize.width, 0, iconSize.width, iconSize.height}; }
  Rect imageClipCooldown(int clientId) const {
    return {clientId * iconSizeCooldown.width, 0, iconSizeCooldown.width, iconSizeCooldown.height};
  }
};

/// The first is "Default".
std::span<const SpellProfile> spellProfiles();
inline const SpellProfile& defaultSpellProfile() { return spellProfiles().front(); }
std::span<const RuneSpell> runeSpells();

// These search all profiles, and give none when nothing matches. Texts must be spelt exactly.

const SpellProfile* spellProfileNamed(std::string_view name);
const SpellProfile& profileOf(const Spell& spell);
const Spell* spellByName(std::string_view name);
const Spell* spellByWords(std::string_view words);
const Spell* spellById(int id);
const Spell* spellByClientId(int clientId);
const RuneSpell* runeSpellByItem(int itemId);
bool isRuneSpell(int id);

struct SaidSpell {
  const Spell* spell = nullptr;
  std::optional<std::string> parameter;  // all after the first double quote, in lower case; a closing quote stays
};
/// The spell that a player casts by saying this, in whatever case and with blanks around it.
SaidSpell spellSaid(std::string_view text);
/// Also those of a server's own, which begin like the known ones: "exura gran".
bool isLikeSpell(std::string_view text);
/// Typed words in lower case, with a quoted parameter closed. What is no spell stays as it is.
std::string formattedSpellWords(std::string_view text);

}  // namespace qn
