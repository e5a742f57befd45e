// What bars a way and what clears it: a heap of items, a wild growth, a field, a locked door; runes and a key.

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kDisintegrateRune = 3197, kWildGrowth = 2130, kPuff = 3;
constexpr std::uint16_t kKey = 2956, kLockedDoor = 5007, kUnlockedDoor = 5008;
constexpr std::uint16_t kFieldRemover = 3148, kFields[] = {105, 2118, 2122};
constexpr std::size_t kMostItemsUnderFoot = 9;

class Obstacles : public Topic {
  void start() override {
    game().stepping.add([this](Player&, const Position& to) {
      const Land::Square* square = game().land().square(to);
      // One item of a square is its ground. Corpses do not count: a fight would wall its winner in.
      const auto isLitter = [](const Ref<Item>& item) { return item->has(ThingAttribute::Pickupable); };
      // Eight loose items and the ground make 9, which may still be entered; a ninth loose item
      // bars the square.
      if (square && 1 + std::size_t(std::ranges::count_if(*square, isLitter)) > kMostItemsUnderFoot)
        throw Refusal("There is not enough room.");
      return false;
    });
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      // All three tools work only on an item that lies on the map, not on one that is carried.
      if (!target.place.item || !target.place.isOnMap()) return false;
      if (place.item->id() == kDisintegrateRune) return disintegrate(player, place, target.place), true;
      if (place.item->id() == kFieldRemover) return removeField(player, place, target.place.square), true;
      // A key used on anything but this door gives false, so the use does not count as handled.
      return place.item->id() == kKey && turnKey(player, target.place);
    });
  }

  void disintegrate(Player& player, const Place& rune, const Place& place) {
    // Wild growth is the one immovable thing that the rune clears. This is checked before the rune
    // is taken, so a refusal costs nothing.
    if (place.item->id() != kWildGrowth && place.item->has(ThingAttribute::NotMoveable))
      throw Refusal("You cannot destroy this.");
    topic<Belongings>().take(player, rune);
    // The whole stack goes, not a single piece.
    topic<Belongings>().take(player, place, place.item->count());
    game().showEffect(place.square, kPuff, &player);
  }

  void removeField(Player& player, const Place& rune, const Position& at) {
    const Land::Square& items = needed(game().land().square(at));
    // Searches the whole square, so the player need not have aimed at the field itself. The first
    // field found is the one removed.
    const auto field = std::ranges::find_first_of(items, kFields, {}, &Item::id);
    if (field == items.end()) throw Refusal("There is no field.");
    // Picked out of the list before anything is taken, as taking the field changes that list.
    const Place place{.square = at, .item = *field};
    topic<Belongings>().take(player, rune);
    topic<Belongings>().take(player, place);
    game().showEffect(at, kPuff, &player);
  }

  bool turnKey(Player& player, const Place& door) {
    const bool isLocked = door.item->id() == kLockedDoor;
    // Comes before the checks that throw, so that other things are not answered with a refusal
    // about doors.
    if (!isLocked && door.item->id() != kUnlockedDoor) return false;
    if (!isNear(player.position(), door.square)) throw TooFar(door.square);
    // Holds for locking and unlocking alike.
    if (game().creatureAt(door.square)) throw Refusal("Somebody stands in the way.");
    return topic<Belongings>().become(player, door, isLocked ? kUnlockedDoor : kLockedDoor);
  }
};

}  // namespace

TOPIC(obstacles, Obstacles)

}  // namespace qn::practice
