#pragma once

#include <string>
#include <vector>

#include "engine/game/creature.h"
#include "rules/vocations.h"

// What windows and scripts ask of creatures and players beyond what the world tells.

namespace qn {

/// The vocation before its promotion.
Vocation baseVocation(Vocation vocation);
/// "Elder Druid"; "Unknown Vocation" for a number that none has.
std::string vocationName(Vocation vocation);
/// The promoted vocation that a text speaks of, in whatever case: "a Knight", "mage".
Vocation vocationNamedIn(std::string_view text);
/// The wheel of progression knows the five base vocations; None for any other number.
Vocation wheelVocation(Vocation vocation);
/// How the wheel's exported codes begin: "K0" for knights, "N" for nobody.
std::string vocationCode(Vocation vocation);

/// What a player gets for his next unjustified kill too many.
inline Skull nextSkull(Skull skull) { return skull == Skull::Red || skull == Skull::Black ? Skull::Black : Skull::Red; }

// What a player's shield says of his party.

/// An invitation makes no member yet.
bool isInParty(const Creature& player);
bool isPartyLeader(const Creature& player);
bool isPartyMember(const Creature& player);
bool isPartySharedExperienceActive(const Creature& player);

/// Whether somebody of exactly this name is on the friends list.
bool hasVip(std::string_view name);

inline bool isMounted(const Creature& player) { return *player.outfit().mount > 0; }
/// Asks the server; nothing happens in versions without mounts.
void setMounted(bool on);

/// What the character wears, then what lies in open containers; sub-type -1 means any.
std::vector<Item*> carriedItems(std::uint16_t itemId, int subType = -1);
int carriedCount(std::uint16_t itemId);
/// Closes every container that is such an item; without a tier, of any. False when there was none.
bool closeContainersOf(std::uint16_t itemId, std::optional<int> tier = {});

/// Gives scripts the same as operations of creatures and players.
void publishPlayerQueries();

}  // namespace qn
