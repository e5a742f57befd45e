// The supply stash is available to whoever stands beside a locker.

#include "practice/topic.h"

namespace qn::practice {
namespace {

// Both ends belong to the range, which makes four ids.
constexpr std::uint16_t kFirstLocker = 3497, kLastLocker = 3500;

class StashAccess : public Topic {
  void start() override {
    game().describingPlayer.add(
        [this](Player& player, event::PlayerInfo& info) { info.stashAvailable = isBesideLocker(player.position()); });
    // By now the player is on his new square, and from is the old one. Information is sent only
    // when the answer changes, not for each step along a row of lockers.
    game().moved.add([this](Creature& creature, const Position& from) {
      Player* player = creature.player();
      if (player && isBesideLocker(from) != isBesideLocker(player->position())) game().sendInfo(*player);
    });
  }

  bool isBesideLocker(const Position& at) const {
    const auto isLocker = [](const Ref<Item>& item) { return item->id() >= kFirstLocker && item->id() <= kLastLocker; };
    // Nine squares of one floor are searched, his own among them.
    for (int y = at.y - 1; y <= at.y + 1; ++y)
      for (int x = at.x - 1; x <= at.x + 1; ++x) {
        const Land::Square* square =
            game().land().square({static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), at.z});
        // Where the land has no square the pointer is null, and the search goes on.
        if (square && std::ranges::any_of(*square, isLocker)) return true;
      }
    return false;
  }
};

}  // namespace

TOPIC(stash_access, StashAccess)

}  // namespace qn::practice
