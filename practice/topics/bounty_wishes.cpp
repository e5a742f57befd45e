// Bounty points open the slots of a character's preferred and unwanted creatures, and fill and clear their cells.

#include "engine/protocol/messages/tasks.h"
#include "practice/topics/money.h"
#include "practice/topics/task_board.h"

namespace qn::practice {
namespace {

// The order matters: onAction takes the range from kPrefer to kClearUnwanted as changes of a cell,
// and change takes what is from kClearPreferred on as clearing.
enum Action { kAsk, kBuySlot, kPrefer, kShun, kClearPreferred, kClearUnwanted };
// The price of slot n stands at n - 1, and the length of the table is the number of slots there
// can be.
constexpr std::uint32_t kSlotPrices[] = {0, 300, 600, 900, 1200}, kAssignCost = 10, kRemoveCost = 20;

class WishSlots : public Topic {
  void start() override { hear(&WishSlots::onAction); }

  void onAction(Player& player, const request::SendBountyPreferredAction& asked) {
    if (asked.action == kBuySlot) player.attempt([&] { buy(player, asked.slot); });
    if (asked.action >= kPrefer && asked.action <= kClearUnwanted) player.attempt([&] { change(player, asked); });

    // Read after the attempts, so the answer shows their outcome. An action that only asks goes
    // straight to this point.
    const std::vector<BountyWish>& open = player.state<BountyWishes>().slots;
    event::PreferredServerData data{.removeCost = kRemoveCost, .raceIds = taskRaces(topic<Bestiary>())};
    for (std::size_t i = 0; i < std::size(kSlotPrices); ++i) {
      // The open slots are a row from the first on, so the size of the list alone tells which are
      // locked. Locked ones are sent with an empty wish and their price.
      const bool isLocked = i >= open.size();
      const BountyWish wish = isLocked ? BountyWish() : open[i];
      data.slots.push_back({static_cast<std::uint8_t>(i + 1), isLocked, wish.preferred, wish.unwanted, kSlotPrices[i]});
    }
    player.send(data);
  }

  void buy(Player& player, std::size_t slot) {
    std::vector<BountyWish>& open = player.state<BountyWishes>().slots;
    // Slots are counted from 1, and the two checks together let just the next one through. With
    // two open, that is slot 3, for kSlotPrices[2] = 600 points.
    if (slot <= open.size() || slot > std::size(kSlotPrices)) throw Refusal("This slot cannot be unlocked.");
    if (slot > open.size() + 1) throw Refusal("Unlock the slots before it first.");
    charge(player, kSlotPrices[slot - 1]);
    open.emplace_back();
  }

  void change(Player& player, const request::SendBountyPreferredAction& asked) {
    BountyWishes& wishes = player.state<BountyWishes>();
    if (asked.slot < 1 || asked.slot > wishes.slots.size()) throw Refusal("This slot is locked.");
    BountyWish& wish = wishes.slots[asked.slot - 1];
    std::uint16_t& cell = asked.action == kPrefer || asked.action == kClearPreferred ? wish.preferred : wish.unwanted;
    const bool isClearing = asked.action >= kClearPreferred;
    // A cell of 0 is empty. Clearing needs a filled cell and choosing an empty one, so a creature
    // cannot be replaced without paying for its removal first.
    if (isClearing != (cell != 0)) throw Refusal(isClearing ? "This place is empty." : "This place is taken.");
    const std::uint16_t race = isClearing ? 0 : asked.raceId;
    // The race has to be one that tasks can ask for, and may not be wished for or shunned already.
    if (!isClearing &&
        (std::ranges::count(taskRaces(topic<Bestiary>()), race) == 0 || wishes.prefers(race) || wishes.shuns(race)))
      throw Refusal("You cannot choose this creature.");
    charge(player, isClearing ? kRemoveCost : kAssignCost);
    // Written after the charge, so that a refused payment leaves the cell as it was.
    cell = race;
  }

  void charge(Player& player, std::uint32_t price) {
    topic<Money>().spend(player, ResourceType::BountyPoints, price, "You do not have enough bounty points.");
  }
};

}  // namespace

TOPIC(bounty_wishes, WishSlots)

}  // namespace qn::practice
