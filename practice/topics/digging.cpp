// A shovel turns loose stones into a hole, which leads to the floor below until it caves in.

#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kShovel = 3457, kPocketTool = 9596, kLooseStones = 593, kHole = 594;
constexpr int kCavesInAfter = 60'000;  // milliseconds

class Digging : public Topic {
  void start() override {
    // False leaves the use to other listeners; anything but one of the two tools on loose stones
    // ends there.
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      const Ref<Item>& stones = target.place.item;
      const bool isShovel = place.item->id() == kShovel || place.item->id() == kPocketTool;
      if (!isShovel || !stones || stones->id() != kLooseStones) return false;
      dig(player, target.place);
      return true;
    });
    // Only holes dug here count. When the square below is not free he is not taken down, and the
    // step is left to the others.
    game().stepping.add([this](Player& player, const Position& to) {
      const Position below{to.x, to.y, static_cast<std::uint8_t>(to.z + 1)};
      if (std::ranges::count(holes_, to) == 0 || !game().isFree(below)) return false;
      game().move(player, below);
      return true;
    });
  }

  void dig(Player& player, const Place& place) {
    if (!isNear(player.position(), place.square)) throw TooFar(place.square);
    // When the stones could not be changed, neither the square is noted nor a cave-in planned.
    if (!topic<Belongings>().become(player, place, kHole)) return;
    holes_.push_back(place.square);
    // The place is captured by value, since the caller's is gone when the event runs.
    scheduleEvent(
        this, [this, place] { caveIn(place); }, kCavesInAfter);
  }

  void caveIn(const Place& place) {
    std::erase(holes_, place.square);
    place.item->become(game().land().types().thingType(kLooseStones));
    game().itemChanged(place.square, *place.item);
  }

  // Squares of the open holes. dig() adds one and caveIn() takes it out 60 seconds later.
  std::vector<Position> holes_;
};

}  // namespace

TOPIC(digging, Digging)

}  // namespace qn::practice
