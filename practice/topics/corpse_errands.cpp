// Who opens a corpse from a few squares away walks up to it first.

#include "engine/protocol/messages/containers.h"
#include "practice/pursuit.h"
#include "practice/topics/belongings.h"
#include "practice/topics/containers.h"
#include "practice/topics/walking.h"

namespace qn::practice {
namespace {

constexpr int kFarthest = 3;  // squares

struct CorpseErrand {
  std::optional<request::OpenContainer> wanted;
};

// Claims a request for a distant corpse and keeps it as his errand. On a tick when he isn't
// walking, goOn() plans a single step from where he is, and opens the corpse once no step is left.
class CorpseErrands : public Topic {
  void start() override { claim(&CorpseErrands::onOpen); }

  bool onOpen(Player& player, const request::OpenContainer& open) {
    // A new request to open something drops the old errand, even when this handler then returns
    // false.
    player.state<CorpseErrand>().wanted.reset();
    const Position& at = open.item.pos;
    if (!at.isOnMap() || isNear(player.position(), at) || !isInReach(game(), player.position(), at, kFarthest))
      return false;
    if (!topic<Belongings>().findInSight(player, open.item).item->has(ThingAttribute::LyingCorpse)) return false;
    player.state<CorpseErrand>().wanted = open;
    return true;
  }

  void tick() override {
    for (const Ref<Player>& player : game().players())
      if (player->state<CorpseErrand>().wanted && !topic<Walking>().isWalking(*player))
        player->attempt([&] { goOn(*player); });
  }

  void goOn(Player& player) {
    // Taken out before anything can throw, so a failed attempt is not repeated on the next tick.
    // It is put back only if another step follows.
    const request::OpenContainer open = *std::exchange(player.state<CorpseErrand>().wanted, std::nullopt);
    if (const auto step = stepTowards(game(), player, open.item.pos)) {
      player.state<CorpseErrand>().wanted = open;
      return topic<Walking>().walkAlong(player, {&*step, 1});
    }
    // Looked up again, as the corpse may have changed or gone during the walk.
    topic<Containers>().open(player, topic<Belongings>().find(player, open.item).item, open.container);
  }
};

}  // namespace

TOPIC(corpse_errands, CorpseErrands)

}  // namespace qn::practice
