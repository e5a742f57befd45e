// The temple and the depot are resting areas.

#include "engine/protocol/messages/rewards.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

// Tells a client whether its player stands in a temple or depot of the town. Login sends the state
// in any case; afterwards each move compares his present place with what the client was last told,
// and send runs on a change.
struct Rest {
  bool isInside = false;  // as his client was told
};

class Resting : public Topic {
  void start() override {
    game().moved.add([this](Creature& creature, const Position&) {
      if (Player* player = creature.player(); player && isInside(*player) != player->state<Rest>().isInside)
        send(*player);
    });
  }

  void login(Player& player) override { send(player); }

  bool isInside(const Player& player) {
    const Position& at = player.position();
    return std::ranges::any_of(game().land().town().places, [&](const MapPlace& place) {
      return at.z == place.from.z && at.x >= place.from.x && at.x <= place.to.x && at.y >= place.from.y &&
             at.y <= place.to.y && (place.kind == "temple" || place.kind == "depot");
    });
  }

  void send(Player& player) {
    // Stored and sent together, so that the next move compares with what the client knows.
    const bool inside = player.state<Rest>().isInside = isInside(player);
    player.send(event::RestingArea{inside, 0, inside ? "Resting Area (no active bonus)" : ""});
  }
};

}  // namespace

TOPIC(resting, Resting)

}  // namespace qn::practice
