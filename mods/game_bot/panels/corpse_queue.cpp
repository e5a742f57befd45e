/*
 * Works through remembered positions of containers lying on the map, nearest first. Each step
 * sorts the queue by distance from the character, then walks towards its front, opens it or gives
 * it up. The opening is stamped with the time, and onContainerOpen uses that stamp to link the
 * container that appears to the queue, take the front off and extend the wait for looting.
 */
#include "mods/game_bot/panels/corpse_queue.h"

#include "engine/game/world.h"
#include "engine/view/square_marks.h"
#include "mods/game_bot/functions/map_functions.h"
#include "mods/game_bot/functions/player_actions.h"

namespace qn::game_bot {
namespace {

constexpr int kMostTries = 5;
constexpr int kSeenWithin = 5, kFarthest = 25, kLongestWay = 20;  // squares
constexpr Color kQueued{0, 0, 255}, kNext{255, 165, 0};

// Null when the tile is unknown, or when what lies on top for use is no item or no container.
Item* corpseAt(const Position& position) {
  const Tile* tile = world().tile(position);
  auto* item = dynamic_cast<Item*>(tile ? tile->topUseThing() : nullptr);
  return item && item->has(ThingAttribute::Container) ? item : nullptr;
}

}  // namespace

void CorpseQueue::add(const Position& position) {
  Item* corpse = corpseAt(position);
  if (!corpse) return;
  SquareMarks::markItem(*corpse, kQueued);
  corpses_.push_back(position);
}

void CorpseQueue::drop() {
  if (Item* corpse = corpseAt(corpses_.front())) SquareMarks::markItem(*corpse, std::nullopt);
  corpses_.erase(corpses_.begin());
}

bool CorpseQueue::step() {
  if (corpses_.empty() || !looting_.isEnabled()) return false;
  if (isPlayerLeading(set_)) return true;
  const Position here = character().position();
  // Sorted anew at each step because the character moves; corpses equally far away keep the order
  // in which they were added.
  std::ranges::stable_sort(corpses_, {}, [&](const Position& corpse) { return stepsBetween(here, corpse); });
  const Position nearest = corpses_.front();
  const int distance = stepsBetween(here, nearest);
  // The argument becomes the result of step: true ends this turn, false leaves the character free
  // for something else.
  const auto giveUp = [this](bool isBusy) {
    drop();
    return isBusy;
  };

  if (nearest.z != here.z) return giveUp(true);
  // Walks and openings share this counter. The sixth turn without an opened container drops the
  // corpse and starts the next one at zero.
  if (tries_ >= kMostTries) {
    tries_ = 0;
    return giveUp(true);
  }
  if (distance > kFarthest) return giveUp(false);
  if (distance <= kSeenWithin) {
    Item* corpse = corpseAt(nearest);
    if (!corpse) return giveUp(true);
    SquareMarks::markItem(*corpse, kNext);
    if (distance <= 1) {
      open(*corpse);
      return true;
    }
  }
  if (!character().isWalking()) walkTo(nearest);
  return true;
}

void CorpseQueue::open(const Item& corpse) {
  ++tries_;
  openedAt_ = set_.now();
  openContainer(corpse);
  waitsUntil_ = std::max(waitsUntil_, set_.now() + 500);
}

void CorpseQueue::walkTo(const Position& position) {
  ++tries_;
  autoWalkAnyhow(position, kLongestWay,
                 {{.precision = 1},
                  {{.ignoreNonPathable = true}, 1},
                  {{.ignoreNonPathable = true}, 2},
                  {{.ignoreCreatures = true, .ignoreNonPathable = true}, 2}});
}

void CorpseQueue::onContainerOpen(Container& container, const Container* previous, bool isAttacking) {
  tries_ = 0;
  if (!isAttacking) return;
  // An opening long after the stamp is not taken for the corpse at the front, so that one stays
  // queued.
  if (hasOpenedWithin(500) && !corpses_.empty()) {
    // Eight items give 1000 + 800 = 1800 ms for looting; a later deadline already set is kept.
    waitsUntil_ = std::max<std::int64_t>(waitsUntil_, set_.now() + 1000 + 100 * std::ssize(container.items()));
    drop();
  }
  container.setField("autoLooting", previous ? previous->field("autoLooting") : hasOpenedWithin(3000));
}

}  // namespace qn::game_bot
