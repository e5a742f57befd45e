/*
 * Hands items, premium days and boosts to players for other topics, and handles coin converters
 * and the premium scroll. Items are made by newItems() and go either to the store inbox or,
 * through addAll(), into the backpack and the containers in it. Both ways check the room for
 * everything before they put the first item, so a delivery is not left half done for want of
 * space. They report failure differently: sendToInbox() throws a Refusal, while addItems() and
 * addChargedItem() return false.
 */
#include "practice/topics/deliveries.h"

#include "engine/base/clock.h"
#include "practice/stored_values.h"
#include "practice/topics/belongings.h"
#include "practice/topics/item_wear.h"
#include "practice/topics/progress.h"
#include "practice/topics/walking.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kGoldConverter = 26378, kMagicGoldConverter = 31181, kPremiumScroll = 16101;
constexpr int kDaysOfScroll = 30, kMostAtOnce = 10'000;
constexpr std::uint32_t kUsualCharges = 100;
// A coin, and the one that a full stack of it turns into. The last in the chain has no entry of
// its own, so it can't be converted further.
constexpr std::pair<std::uint16_t, std::uint16_t> kNextCoin[] = {{3031, 3035}, {3035, 3043}};

std::optional<std::uint16_t> convertedTo(const Item& item) {
  for (const auto& [coin, next] : kNextCoin)
    if (item.id() == coin && item.count() == Item::kFullStack) return next;
  return {};
}

// Looks in the container itself first and then depth first in those inside it. Null means that
// none of them has room.
Item* withFreeSlot(Item& container) {
  if (container.contents().size() < container.capacity()) return &container;
  for (const Ref<Item>& inside : container.contents())
    if (Item* found = inside->isContainer() ? withFreeSlot(*inside) : nullptr) return found;
  return nullptr;
}

}  // namespace

TOPIC(deliveries, Deliveries)

void Deliveries::start() {
  game().usingItem.add([this](Player& player, const Place& place) {
    if (place.item->id() == kMagicGoldConverter) {
      // Coins on the map are not converted by a plain use, since the branch below looks only at
      // those in a container or worn.
      convertAll(player, place);
    } else if (const auto next = place.isOnMap() ? std::nullopt : convertedTo(*place.item)) {
      // Taken before the new coin is given, so that the space of the stack is free again.
      topic<Belongings>().take(player, place, Item::kFullStack);
      topic<Belongings>().give(player, game().newItem(*next));
    } else if (place.item->id() == kPremiumScroll) {
      topic<Belongings>().take(player, place);
      addPremiumDays(player, kDaysOfScroll);
      player.tell(MessageMode::Game, fmt::format("You have received {} days of premium time.", kDaysOfScroll));
    } else {
      return false;
    }
    return true;
  });
  game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
    if (place.item->id() != kGoldConverter) return false;
    // The order keeps convert() from reading a missing item. It returns false for anything but a
    // full stack of a coin in the table.
    if (target.place.isOnMap() || !target.place.item || !convert(player, place, target.place))
      throw Refusal("Use it on a hundred gold or platinum coins that you carry.");
    return true;
  });
}

// Counts the room of nested containers too: a backpack of 20 with 18 things, one of them a bag of
// 8 that holds 3, has 2 + 5 = 7 free.
int Deliveries::freeSlots(const Item& container) {
  int free = static_cast<int>(container.capacity()) - static_cast<int>(container.contents().size());
  for (const Ref<Item>& inside : container.contents()) free += freeSlots(*inside);
  return free;
}

std::vector<Ref<Item>> Deliveries::newItems(std::uint16_t itemId, int count) const {
  // Each entry of the result needs one slot. With a full stack of 100, a count of 250 gives stacks
  // of 100, 100 and 50, while 3 of something that doesn't stack give three items.
  const int stack = game().newItem(itemId)->isStackable() ? Item::kFullStack : 1;
  std::vector<Ref<Item>> items;
  for (; count > 0; count -= stack) items.push_back(game().newItem(itemId, std::min(count, stack)));
  return items;
}

bool Deliveries::addItems(Player& player, std::uint16_t itemId, int count) {
  // The count is limited before newItems() runs, so that a huge request doesn't create its items
  // first.
  return count > 0 && count <= kMostAtOnce && addAll(player, newItems(itemId, count));
}

void Deliveries::sendToInbox(Player& player, const std::map<std::uint16_t, int>& counts) {
  std::vector<Ref<Item>> items;
  for (const auto& [itemId, count] : counts) std::ranges::move(newItems(itemId, count), std::back_inserter(items));
  const Ref<Item> inbox = player.purse();
  // Reckons one slot for each new stack, without regard to stacks in the inbox that it might join.
  if (!inbox || inbox->contents().size() + items.size() > inbox->capacity())
    throw Refusal("There is not enough room in your store inbox.");
  for (const Ref<Item>& item : items) topic<Belongings>().put(player, {.container = inbox}, item);
}

void Deliveries::addBoost(Player& player, int seconds) {
  StoredValues& stored = player.state<StoredValues>();
  // Adds to a boost that still runs, or else starts from now. At time 900, 60 seconds more turn an
  // end of 1000 into 1060, and a past end of 800 into 960.
  stored.values[StoredValues::kBoostEnd] = std::max(stored.get(StoredValues::kBoostEnd), unixTime()) + seconds;
  topic<Progress>().boostChanged(player);
}

void Deliveries::takeToTemple(Player& player) {
  // Stopped first, so that steps still planned don't lead him on from the temple.
  topic<Walking>().stop(player);
  game().move(player, game().land().town().temple);
}

bool Deliveries::addChargedItem(Player& player, std::uint16_t itemId, std::uint32_t charges) {
  const Ref<Item> item = game().newItem(itemId);
  item->state<Wear>().charges = charges;
  return addAll(player, {item});
}

bool Deliveries::addAll(Player& player, const std::vector<Ref<Item>>& items) {
  const Ref<Item> backpack = player.worn[static_cast<std::size_t>(InventorySlot::Back)];
  std::int64_t weight = 0;
  for (const Ref<Item>& item : items) weight += item->weight();
  if (!backpack || freeSlots(*backpack) < std::ssize(items) || weight > player.freeCapacity()) return false;
  // The container is sought anew for each item, because the one before may have filled the last.
  for (const Ref<Item>& item : items) topic<Belongings>().put(player, {.container = withFreeSlot(*backpack)}, item);
  return true;
}

void Deliveries::addPremiumDays(Player& player, int days) {
  Roster& roster = game().roster();
  const std::int64_t account = roster.accountOf(player.id());
  roster.addPremiumDays(account, days);
  // Premium time belongs to the account, so all its characters in the game are told, not just the
  // one who got it.
  for (const Ref<Player>& each : game().players())
    if (roster.accountOf(each->id()) == account) game().sendInfo(*each);
}

bool Deliveries::convert(Player& player, const Place& converter, const Place& coins) {
  const auto next = convertedTo(*coins.item);
  if (!next) return false;
  Belongings& belongings = topic<Belongings>();
  belongings.take(player, coins, Item::kFullStack);
  belongings.give(player, game().newItem(*next));
  std::optional<std::uint32_t>& charges = converter.item->state<Wear>().charges;
  // A converter without a stored number counts as having 100, so its first use leaves 99. Raising
  // 0 to 1 before the subtraction keeps the unsigned number from wrapping around. At 0 the
  // converter is taken away.
  charges = std::max(charges.value_or(kUsualCharges), 1u) - 1;
  if (*charges == 0)
    belongings.take(player, converter);
  else
    belongings.changed(player, converter);
  return true;
}

void Deliveries::convertAll(Player& player, const Place& converter) {
  // findCarried() reports that nothing matches by a Refusal. Here that is the normal end of the
  // work, so it becomes an empty result.
  const auto findStack = [&]() -> std::optional<Place> {
    try {
      return topic<Belongings>().findCarried(player, [](const Item& item) { return convertedTo(item).has_value(); });
    } catch (const Refusal&) {
      return {};
    }
  };
  // The search is repeated after each conversion, so a stack of the next coin that fills up on the
  // way is converted as well. The loop also ends when the charges reach 0, since convert() has
  // then taken the converter from him.
  std::optional<Place> stack = findStack();
  if (!stack) throw Refusal("You carry no hundred gold or platinum coins.");
  while (stack && convert(player, converter, *stack) && converter.item->state<Wear>().charges > 0) stack = findStack();
}

}  // namespace qn::practice
