// A rope, used on a rope spot, leads to the floor above.

#include "engine/protocol/step.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kRope = 3003, kPocketTool = 9596, kRopeSpot = 386;

class Climbing : public Topic {
  void start() override {
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      const bool isRope = place.item->id() == kRope || place.item->id() == kPocketTool;
      if (!isRope || !target.place.isOnMap() || !isRopeSpot(target.place.square)) return false;
      climb(player, target.place.square);
      return true;
    });
  }

  /// Whoever or whatever stands on it.
  bool isRopeSpot(const Position& at) const {
    const Land::Square* square = game().land().square(at);
    return square && std::ranges::any_of(*square, [](const Ref<Item>& item) { return item->id() == kRopeSpot; });
  }

  void climb(Player& player, const Position& spot) {
    if (!isNear(player.position(), spot)) throw TooFar(spot);
    const Position hole{spot.x, spot.y, static_cast<std::uint8_t>(spot.z - 1)};
    for (Direction side : {Direction::South, Direction::East, Direction::West, Direction::North})
      if (const Position edge = stepped(hole, side); game().isFree(edge)) return game().move(player, edge);
    throw Refusal("There is no room above.");
  }
};

}  // namespace

TOPIC(climbing, Climbing)

}  // namespace qn::practice
