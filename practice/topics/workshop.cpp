/*
 * Draws rolls, searches and uses up what a player carries, and hands a starting backpack to one
 * named player. Rolls come from a queue that can be set from outside, and from chance once it is
 * empty. Everything carried is found by walking worn items and the bags in them.
 */
#include "practice/topics/workshop.h"

#include <random>

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kBackpack = 2854;

struct Gifts {
  static constexpr const char* kKeptAs = "workshopGifts";
  std::vector<std::string> given;
};
DESCRIBE(Gifts, given)

}  // namespace

void Workshop::start() {
  offer("setRolls", [this](const std::vector<int>& rolls) { setRolls_.assign(rolls.begin(), rolls.end()); });
}

// Set rolls are used up in order, as they were given and with no check of their range.
int Workshop::roll() {
  static std::minstd_rand dice(std::random_device{}());
  if (setRolls_.empty()) return std::uniform_int_distribution(0, 99)(dice);
  const int next = setRolls_.front();
  setRolls_.pop_front();
  return next;
}

std::vector<Ref<Item>> Workshop::carriedBy(const Player& player) {
  std::vector<Ref<Item>> all;
  for (const Ref<Item>& worn : player.worn)
    if (worn) all.push_back(worn);
  // By index, because the list grows while it is walked: the contents of each bag go to the end
  // and get their turn later, so bags within bags are reached too.
  for (std::size_t next = 0; next < all.size(); ++next) {
    const std::vector<Ref<Item>>& inside = all[next]->contents();
    all.insert(all.end(), inside.begin(), inside.end());
  }
  return all;
}

int Workshop::countOf(const Player& player, std::uint16_t itemId) {
  int count = 0;
  for (const Ref<Item>& item : carriedBy(player))
    if (item->id() == itemId) count += item->isStackable() ? item->count() : 1;
  return count;
}

Place Workshop::placeOf(Player& player, const Item& item) const {
  // Compared by address, so an equal item elsewhere in his bags does not match.
  return topic<Belongings>().findCarried(player, [&](const Item& each) { return &each == &item; });
}

void Workshop::useUp(Player& player, std::uint16_t itemId, int count) const {
  while (count > 0) {
    const Place place = topic<Belongings>().findCarried(player, itemId);
    // Seven from stacks of 5 and 3 takes 5, then 2. Whoever calls this checks countOf first, as
    // the loop takes items before it knows whether there are enough.
    const int taken = place.item->isStackable() ? std::min(count, place.item->count()) : 1;
    topic<Belongings>().take(player, place, taken);
    count -= taken;
  }
}

void Workshop::giveAtFirst(std::string gift, std::vector<KeptItem> items) {
  game().entered.add([this, gift, kept = KeptItem{kBackpack, 0, "", std::move(items)}](Creature& creature) {
    Player* player = creature.player();
    if (!player || player->name() != kPatron) return;
    std::vector<std::string>& given = player->state<Gifts>().given;
    const Ref<Item>& own = player->worn[static_cast<std::size_t>(InventorySlot::Back)];
    // With no backpack, or a full one, nothing is noted down, so the gift is tried again when he
    // next enters.
    if (std::ranges::count(given, gift) > 0 || !own || own->contents().size() >= own->capacity()) return;
    const ThingTypes& types = game().land().types();
    // Held back as a whole if the game data lack even one of the things.
    if (!std::ranges::all_of(kept.contents, [&](const KeptItem& item) { return types.thingType(item.id); })) return;
    given.push_back(gift);
    if (const Ref<Item> bag = Item::restore(types, kept)) own->add(bag);
  });
}

TOPIC(workshop, Workshop)

}  // namespace qn::practice
