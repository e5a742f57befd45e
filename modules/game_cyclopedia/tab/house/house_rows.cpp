/*
 * Turns the server's house entries and the known facts into rows, and filters, sorts and words
 * them for display. The rows come from houseRows; the other functions need no state beyond their
 * arguments. Times and amounts are converted here as well, with "?" or no value where there is
 * nothing to show.
 */
#include "modules/game_cyclopedia/tab/house/house_rows.h"

#include <fmt/format.h>

#include <charconv>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_cyclopedia {

std::vector<HouseRow> houseRows(const std::vector<event::HouseEntry>& entries, const std::vector<HouseFacts>& facts,
                                std::string_view ownName) {
  std::vector<HouseRow> rows;
  for (const event::HouseEntry& entry : entries) {
    const auto found = std::ranges::find(facts, entry.houseId, &HouseFacts::id);
    if (found == facts.end()) continue;
    // Ownership is judged by the entry's own name, before empty names in the row's copy are
    // replaced by "?".
    HouseRow& row = rows.emplace_back(HouseRow{*found, entry, equalsIgnoringCase(entry.owner, ownName)});
    for (std::string* name : {&row.now.owner, &row.now.bidName, &row.now.transferPlayer})
      if (name->empty()) name->push_back('?');
  }
  return rows;
}

bool passes(const HouseRow& house, HouseFilter filter) {
  // Guild halls and houses are never listed together.
  if (house.facts.isGuildHall != filter.guildHalls) return false;
  switch (filter.state) {
    case HouseFilter::Auctioned:
      return !house.isRented();
    case HouseFilter::Rented:
      return house.isRented() || house.isInTransfer();
    default:
      return true;
  }
}

void sortHouses(std::vector<HouseRow>& houses, HouseOrder order) {
  const auto number = [order](const HouseRow& house) -> std::uint64_t {
    switch (order) {
      case HouseOrder::Size:
        return house.facts.sqm;
      case HouseOrder::Rent:
        return house.facts.rent;
      case HouseOrder::Bid:
        return house.now.hightestBid;
      case HouseOrder::AuctionEnd:
        return house.now.bidEnd;
      default:
        return 0;
    }
  };
  std::ranges::stable_sort(houses, {}, [&](const HouseRow& house) {
    // False sorts before true, so houses without a bid go last; their end of 0 would otherwise
    // come first. This relies on Bid and AuctionEnd being the last orders. By name, all numbers
    // are 0 and the name decides.
    return std::tuple(order >= HouseOrder::Bid && !house.hasBid(), number(house), std::string_view(house.facts.name));
  });
}

std::vector<HouseAction> actionsFor(const HouseRow& house) {
  using enum HouseAction;
  if (house.isRented()) return house.isYourOwner ? std::vector{Transfer, MoveOut} : std::vector<HouseAction>();
  // Tested before the general transfer case, which would leave a player who isn't the owner
  // without actions.
  if (house.isOfferedToYou()) return {RejectTransfer, AcceptTransfer};
  if (house.isInTransfer()) return house.isYourOwner ? std::vector{CancelTransfer} : std::vector<HouseAction>();
  return {Bid};
}

std::string timeLeftText(std::int64_t seconds) {
  // Leftover seconds are dropped: 4259 seconds are 70 minutes, or "01h 10min".
  const std::int64_t minutes = std::max<std::int64_t>(seconds, 0) / 60;
  return fmt::format("{:02}h {:02}min", minutes / 60, minutes % 60);
}

std::string houseTime(std::int64_t time) {
  return time == 0 ? "?" : formatLocalTime(time, "%Y-%m-%d, %H:%M %Z").value_or("?");
}

std::optional<std::uint64_t> amountOf(std::string_view digits) {
  std::uint64_t amount = 0;
  const auto [end, failure] = std::from_chars(digits.data(), digits.data() + digits.size(), amount);
  // Parsing must reach the end, so "12a" fails, as do an empty text and a number beyond 64 bits.
  return failure == std::errc() && end == digits.data() + digits.size() ? std::optional(amount) : std::nullopt;
}

}  // namespace qn::game_cyclopedia
