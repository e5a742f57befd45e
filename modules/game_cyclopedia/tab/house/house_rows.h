#pragma once

#include "engine/protocol/messages/cyclopedia.h"
#include "engine/things/thing_record.h"

namespace qn::game_cyclopedia {

/// A house as it is built, and as it stands now.
struct HouseRow {
  HouseFacts facts;
  event::HouseEntry now;
  bool isYourOwner = false;

  bool isRented() const { return now.state == event::HouseEntry::kRented; }
  bool isInTransfer() const { return now.state == event::HouseEntry::kInTransfer; }
  bool isOfferedToYou() const { return now.hasTransferOwner > 0; }
  bool hasBid() const { return now.bidEnd > 0; }
  bool isYourBid() const { return now.bidHolderLimit > 0; }
};
DESCRIBE(HouseRow, facts, now, isYourOwner)

/// Houses without facts are left out.
std::vector<HouseRow> houseRows(const std::vector<event::HouseEntry>& entries, const std::vector<HouseFacts>& facts,
                                std::string_view ownName);

/// What is listed.
struct HouseFilter {
  enum State { AllStates = 1, Auctioned, Rented };
  State state = AllStates;
  bool guildHalls = false;  // in place of houses
};
bool passes(const HouseRow& house, HouseFilter filter);

enum class HouseOrder { Name = 1, Size, Rent, Bid, AuctionEnd };
/// Ascending, equal ones by name. By bid and end, those without a bid come last.
void sortHouses(std::vector<HouseRow>& houses, HouseOrder order);

enum class HouseAction { Bid, MoveOut, Transfer, CancelTransfer, AcceptTransfer, RejectTransfer };
/// From right to left.
std::vector<HouseAction> actionsFor(const HouseRow& house);

/// "01h 05min", and never less than nothing.
std::string timeLeftText(std::int64_t seconds);
/// Local, followed by the zone's name; "?" for 0.
std::string houseTime(std::int64_t time);

/// None for what does not fit.
std::optional<std::uint64_t> amountOf(std::string_view digits);

}  // namespace qn::game_cyclopedia
