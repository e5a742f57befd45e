// Worn gear has slots for imbuements. A client that asks for their times is kept up to date.

#include "practice/topics/imbuements.h"

#include "practice/topic.h"
#include "practice/weapon.h"

namespace qn::practice {
namespace {

using enum InventorySlot;

// The durations below are in seconds, so tick() must be called ten times a second for them to run
// true.
constexpr int kTicksInSecond = 10;
constexpr std::uint32_t kMinute = 60, kHour = 3600;

/// Who begins with some, and on what he wears where.
constexpr const char* kFavoured = "Rowan";
// Each has the slot on the item, the picture and the seconds left. The two for Left go onto the
// same item.
constexpr std::pair<InventorySlot, event::ActiveImbuement> kFirstImbuements[] = {
    {Feet, {0, 5, 2 * kHour + 2 * kMinute}},
    {Left, {0, 3, 20 * kHour}},
    {Left, {1, 8, 150 * kMinute}},
    {Body, {0, 1, 45 * kMinute}}};

// Kept with the player so that the first imbuements are given once, and not at each entry.
struct HasBegun {
  static constexpr const char* kKeptAs = "firstImbuements";
  bool isGiven = false;
};
DESCRIBE(HasBegun, isGiven)

struct WatchedImbuements {
  bool isWanted = false;
  // The list sent last, in a form that can be compared.
  Value told;
};

// Depends on where the item is worn: a weapon has three slots in the left hand and one in the
// right, anything else in a hand has none. Clothing counts only in its own place.
std::uint8_t slotCount(const Item& item, InventorySlot wornAt) {
  const Equipment equipment = item.type().equipment();
  if (wornAt == Left || wornAt == Right) return !isWeapon(equipment) ? 0 : wornAt == Left ? 3 : 1;
  if (equipment.clothSlot != static_cast<int>(wornAt)) return 0;
  return wornAt == Head || wornAt == Body ? 2 : wornAt == Feet ? 1 : 0;
}

class Imbuements : public Topic {
  void start() override {
    hear(&Imbuements::onRequest);
    game().entered.add([](Creature& creature) {
      Player* player = creature.player();
      // The name is tested before the exchange, so only the favoured player is marked. He is
      // marked even if he wears nothing in these places, and gets nothing later.
      if (!player || player->name() != kFavoured || std::exchange(player->state<HasBegun>().isGiven, true)) return;
      for (const auto& [slot, imbuement] : kFirstImbuements)
        if (const Ref<Item>& item = player->worn[static_cast<std::size_t>(slot)])
          item->state<Imbued>().active.push_back(imbuement);
    });
    game().carriedChanged.add([this](Player& player) { sendIfNew(player); });
  }

  // A new client has not asked yet, so nothing is sent to it until it does.
  void login(Player& player) override { player.state<WatchedImbuements>() = {}; }

  void onRequest(Player& player, const request::RequestImbuementDurations& request) {
    // Forgetting the last list makes the answer go out even if nothing has changed since.
    player.state<WatchedImbuements>() = {request.wanted, {}};
    sendIfNew(player);
  }

  void tick() override {
    if (++ticks_ % kTicksInSecond != 0) return;
    for (const Ref<Player>& player : game().players())
      if (passSecond(*player)) sendIfNew(*player);
  }

  /// True when a client would show another time: it shows whole minutes until the last one.
  static bool passSecond(Player& player) {
    bool isShown = false;
    for (std::size_t slot = 0; slot < Player::kSlots; ++slot) {
      const Ref<Item>& item = player.worn[slot];
      // Time stands still for an item worn where it has no slots, and for all that is carried but
      // not worn.
      if (!item || !item->findState<Imbued>() || slotCount(*item, static_cast<InventorySlot>(slot)) == 0) continue;
      std::vector<event::ActiveImbuement>& active = item->state<Imbued>().active;
      for (event::ActiveImbuement& imbuement : active) {
        // Tested before the second is taken off: 120 becomes 119, so another minute shows, while
        // 119 becoming 118 changes nothing. Below 60 each second counts.
        isShown |= imbuement.duration < kMinute || imbuement.duration % kMinute == 0;
        if (imbuement.duration > 0) --imbuement.duration;
      }
      // Removed after the loop, because erasing within it would upset the iteration.
      std::erase_if(active, [](const event::ActiveImbuement& imbuement) { return imbuement.duration == 0; });
    }
    return isShown;
  }

  void sendIfNew(Player& player) {
    WatchedImbuements& tracking = player.state<WatchedImbuements>();
    if (!tracking.isWanted) return;
    event::UpdateImbuementTracker list;
    for (std::size_t index = 0; index < Player::kSlots; ++index) {
      const Ref<Item>& item = player.worn[index];
      if (!item) continue;
      const auto slot = static_cast<InventorySlot>(index);
      event::TrackedItem tracked{slot, game().describe(*item), slotCount(*item, slot)};
      if (tracked.imbuementSlots == 0) continue;
      if (const Imbued* imbued = item->findState<Imbued>()) tracked.active = imbued->active;
      list.items.push_back(std::move(tracked));
    }
    const Value now = toValue(list);
    // Stores the new list and compares the one before it, so changes to carried things that leave
    // the list alike send nothing.
    if (std::exchange(tracking.told, now) != now) player.send(list);
  }

  int ticks_ = 0;
};

}  // namespace

bool isImbued(const Item& item) {
  const Imbued* imbued = item.findState<Imbued>();
  return imbued && !imbued->active.empty();
}

std::vector<std::uint16_t> imbuementPictures(const Item& item) {
  const Equipment equipment = item.type().equipment();
  const auto slot = static_cast<InventorySlot>(equipment.clothSlot);
  // The item need not be worn here, so its usual place is assumed: the left hand for a weapon,
  // unless it belongs in the right. A weapon with pictures 3 and 8 in its first two slots gives 3,
  // 8, 0.
  std::vector<std::uint16_t> pictures(slotCount(item, isWeapon(equipment) && slot != Right ? Left : slot));
  if (const Imbued* imbued = item.findState<Imbued>())
    for (const event::ActiveImbuement& active : imbued->active)
      if (active.slotIndex < pictures.size()) pictures[active.slotIndex] = active.icon;
  return pictures;
}

TOPIC(imbuements, Imbuements)

}  // namespace qn::practice
