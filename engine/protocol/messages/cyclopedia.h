/*
 * Carries the requests and answers for the bestiary, the bosses and their slots, the charms and
 * the houses. Creatures and bosses are named by a 16-bit race number, which links the overviews,
 * trackers, slots and charms to each other. Houses are named by a 32-bit number, and the outcome
 * of a house request has a record of its own, apart from the list of houses. Many bytes are codes
 * whose meaning of 0 changes from field to field, so read the note at each one before testing it.
 */
#pragma once

#include "engine/protocol/records.h"

// What the encyclopaedia knows of creatures, bosses, charms and houses.

namespace qn::request {

struct RequestBestiaryCategories {};
DESCRIBE(RequestBestiaryCategories)

/// A category by its name, or races by their numbers with the name "Result".
struct RequestBestiaryOverview {
  std::string name;
  bool search = false;
  // Used for the search by numbers; for a category the name is enough and this stays empty.
  std::vector<std::uint16_t> raceIds;
};
DESCRIBE(RequestBestiaryOverview, name, search, raceIds)

struct RequestBestiaryCreature {
  std::uint16_t raceId = 0;
};
DESCRIBE(RequestBestiaryCreature, raceId)

/// Creatures and bosses alike.
struct SetRaceTracking {
  std::uint16_t raceId = 0;
  bool tracked = false;
};
DESCRIBE(SetRaceTracking, raceId, tracked)

struct RequestBosstiaryInfo {};
DESCRIBE(RequestBosstiaryInfo)

struct RequestBossSlots {};
DESCRIBE(RequestBossSlots)

/// Race 0 empties the slot.
struct SendBossSlotAction {
  // Counted from 1, whereas the array in event::BossSlots is indexed from 0.
  std::uint8_t slot = 0;  // 1 or 2
  std::uint16_t raceId = 0;
};
DESCRIBE(SendBossSlotAction, slot, raceId)

/// 0 unlocks or upgrades, 1 binds, 2 clears, 3 resets all.
struct BuyCharmRune {
  std::uint8_t action = 0;
  // Signed and wider than the one-byte id in event::Charm, so a value from here need not fit
  // there.
  std::int16_t charmId = 0;
  std::uint16_t raceId = 0;
};
DESCRIBE(BuyCharmRune, action, charmId, raceId)

/// No town: the character's own houses, with those that he bids on or is offered.
struct RequestHouses {
  std::string town;
};
DESCRIBE(RequestHouses, town)

struct BidHouse {
  std::uint32_t houseId = 0;
  // 64 bits, like the bid amounts in HouseEntry. Passing it through a 32-bit number would cut
  // large sums.
  std::uint64_t limit = 0;
};
DESCRIBE(BidHouse, houseId, limit)

struct MoveOutHouse {
  std::uint32_t houseId = 0;
};
DESCRIBE(MoveOutHouse, houseId)

struct TransferHouse {
  std::uint32_t houseId = 0;
  std::string newOwner;
  std::uint64_t price = 0;
};
DESCRIBE(TransferHouse, houseId, newOwner, price)

struct CancelHouseTransfer {
  std::uint32_t houseId = 0;
};
DESCRIBE(CancelHouseTransfer, houseId)

struct AcceptHouseTransfer {
  std::uint32_t houseId = 0;
};
DESCRIBE(AcceptHouseTransfer, houseId)

struct RejectHouseTransfer {
  std::uint32_t houseId = 0;
};
DESCRIBE(RejectHouseTransfer, houseId)

}  // namespace qn::request

namespace qn::event {

struct BestiaryCategory {
  std::string name;
  std::uint16_t creatureCount = 0, unlockedCount = 0;
};
DESCRIBE(BestiaryCategory, name, creatureCount, unlockedCount)

struct BestiaryCategories {
  std::vector<BestiaryCategory> categories;
};
DESCRIBE(BestiaryCategories, categories)

struct BestiaryRace {
  std::uint16_t raceId = 0;
  // Test for completion with 4 or more and not with equality, as higher levels count as complete
  // too.
  std::uint8_t progressLevel = 0;  // 0 unknown, from 4 on complete
  std::uint16_t animusMasteryBonus = 0;
};
DESCRIBE(BestiaryRace, raceId, progressLevel, animusMasteryBonus)

struct BestiaryOverview {
  std::string name;
  std::vector<BestiaryRace> races;
  std::uint16_t animusMasteryCount = 0;
};
DESCRIBE(BestiaryOverview, name, races, animusMasteryCount)

struct BestiaryLoot {
  std::uint16_t itemId = 0;
  // stackable is a byte here and not a flag.
  std::uint8_t rarityClass = 0, stackable = 0;
};
DESCRIBE(BestiaryLoot, itemId, rarityClass, stackable)

struct BestiaryCreature {
  std::uint16_t raceId = 0;
  std::uint8_t occurrence = 0, difficulty = 0;
  std::uint32_t kills = 0, goal1 = 0, goal2 = 0, finalGoal = 0;
  std::uint8_t progressLevel = 0;
  std::uint32_t hitPoints = 0, experience = 0;
  std::uint16_t speed = 0, armour = 0;
  // Already in percent, so 1.5 is 1.5 percent; do not multiply it by 100 as for the fractions on
  // the character pages.
  double mitigation = 0;  // percent
  std::uint16_t charmPoints = 0;
  std::uint8_t attackMode = 0;
  // The element is known by position alone, so an entry must not be left out or moved. Check the
  // size before indexing with an element. Values are signed and may fall below 0.
  std::vector<std::int16_t> resistances;  // percent, in the order of CombatElement
  std::vector<BestiaryLoot> loot;
  std::string locationText;
  std::uint16_t animusMasteryCount = 0;
  // A value of 25 is 2.5 percent, so divide by 10 before showing it.
  std::uint16_t animusMasteryBonus = 0;  // tenths of a percent
};
DESCRIBE(BestiaryCreature, raceId, occurrence, difficulty, kills, goal1, goal2, finalGoal, progressLevel, hitPoints,
         experience, speed, armour, mitigation, charmPoints, attackMode, resistances, loot, locationText,
         animusMasteryCount, animusMasteryBonus)

struct TrackedRace {
  std::uint16_t raceId = 0;
  std::uint32_t kills = 0, goal1 = 0, goal2 = 0, finalGoal = 0;
  std::uint8_t state = 0;
};
DESCRIBE(TrackedRace, raceId, kills, goal1, goal2, finalGoal, state)

struct CyclopediaTracker {
  // Holds for the whole list, as a TrackedRace does not say which kind it is.
  std::uint8_t type = 0;  // 0 creatures, 1 bosses
  std::vector<TrackedRace> entries;
};
DESCRIBE(CyclopediaTracker, type, entries)

struct Boss {
  std::uint16_t raceId = 0;
  std::uint32_t kills = 0;
  std::uint8_t category = 0;
  std::uint8_t trackingState = 0;  // 1 when tracked
};
DESCRIBE(Boss, raceId, kills, category, trackingState)

struct BosstiaryInfo {
  std::vector<Boss> bosses;
};
DESCRIBE(BosstiaryInfo, bosses)

struct BossDetails {
  std::uint8_t category = 0;
  std::uint32_t kills = 0;
  std::uint16_t lootBonus = 0;
  std::uint8_t killBonus = 0;
  std::uint32_t removalPrice = 0;
};
DESCRIBE(BossDetails, category, kills, lootBonus, killBonus, removalPrice)

struct BossSlot {
  bool unlocked = false;
  // One number with two meanings, and 32 bits wide so that points fit, while race numbers
  // elsewhere take 16. Find out which one it holds before looking it up as a race.
  std::uint32_t bossField = 0;  // the race, or the points to show
  std::optional<BossDetails> details;
};
DESCRIBE(BossSlot, unlocked, bossField, details)

struct UnlockedBoss {
  std::uint16_t raceId = 0;
  std::uint8_t category = 0;
};
DESCRIBE(UnlockedBoss, raceId, category)

struct BossSlots {
  std::uint32_t bossPoints = 0, pointsForNextBonus = 0;
  std::uint16_t currentBonus = 0, nextBonus = 0;
  // Both slots are always present, locked ones included, so test unlocked and not the size.
  std::array<BossSlot, 2> slots{};
  std::uint16_t boostedRaceId = 0;
  std::optional<BossDetails> boostedDetails;
  // Sent beside the list and not derived from it; nothing here keeps the two in step.
  bool hasUnlockedBosses = false;
  std::vector<UnlockedBoss> unlockedBosses;
};
DESCRIBE(BossSlots, bossPoints, pointsForNextBonus, currentBonus, nextBonus, slots, boostedRaceId, boostedDetails,
         hasUnlockedBosses, unlockedBosses)

struct Charm {
  std::uint8_t id = 0;
  std::string name, description;
  bool unlocked = false, assigned = false;
  // Means something only while assigned is true; otherwise it may be just the default 0.
  std::uint16_t raceId = 0;
  std::uint32_t removeCost = 0, unlockPrice = 0;
  std::uint8_t tier = 0;
};
DESCRIBE(Charm, id, name, description, unlocked, assigned, raceId, removeCost, unlockPrice, tier)

struct CharmData {
  std::uint32_t charmPoints = 0;
  std::uint64_t resetAllCost = 0;
  std::vector<std::uint16_t> finishedRaceIds;
  std::vector<Charm> charms;
};
DESCRIBE(CharmData, charmPoints, resetAllCost, finishedRaceIds, charms)

/// How a house stands now; what never changes about it is in the game data (HouseFacts). Times are Unix times, 0: none.
struct HouseEntry {
  // These constants are shared by the class and are not passed to DESCRIBE, so they are no part of
  // the message. The value 1 has no name here, so a switch over state needs a default case.
  static constexpr std::uint8_t kAuctioned = 0, kRented = 2, kInTransfer = 3;
  static constexpr std::uint8_t kBidsElsewhere = 11;  // of selfCanBid

  std::uint32_t houseId = 0;
  std::uint8_t state = kAuctioned;
  OneLine owner, bidName, transferPlayer;
  std::uint32_t bidEnd = 0;
  std::uint64_t hightestBid = 0, bidHolderLimit = 0;
  // Here 0 means yes, so testing it like a flag turns the answer round. A freshly made entry
  // therefore reads as allowed to bid.
  std::uint8_t selfCanBid = 0;  // 0: he may, else the reason why not
  std::uint32_t paidUntil = 0;
  std::uint32_t time = 0;  // of the transfer
  std::uint64_t transferValue = 0;
  // Has the opposite sense of canAcceptTransfer: here 0 means no. Test this one first, because
  // canAcceptTransfer is also 0 in an entry without an offer.
  std::uint8_t hasTransferOwner = 0;   // above 0: it is offered to him
  std::uint8_t canAcceptTransfer = 0;  // 0: he may, else the reason why not
};
DESCRIBE(HouseEntry, houseId, state, owner, bidName, transferPlayer, bidEnd, hightestBid, bidHolderLimit, selfCanBid,
         paidUntil, time, transferValue, hasTransferOwner, canAcceptTransfer)

struct HouseList {
  std::vector<HouseEntry> houses;
};
DESCRIBE(HouseList, houses)

struct HouseActionResult {
  static constexpr std::uint8_t kBid = 1, kMoveOut = 2, kTransfer = 3, kCancel = 5, kAccept = 6, kReject = 7;
  // Only some codes have names, while the byte can hold 256 values, so treat an unnamed one as
  // something other than kDone.
  static constexpr std::uint8_t kDone = 0, kRefused = 1, kNoSuchCharacter = 4, kTooPoor = 17;

  std::uint32_t houseId = 0;
  // A fresh record has action 0, which matches no named action, but its code already reads as
  // done. Set both before passing it on.
  std::uint8_t action = 0, code = kDone;
};
DESCRIBE(HouseActionResult, houseId, action, code)

}  // namespace qn::event
