#include "practice/topics/walking.h"

#include "engine/base/clock.h"
#include "engine/protocol/step.h"
#include "practice/pursuit.h"

namespace qn::practice {
namespace {

constexpr std::size_t kMostWaiting = 5;    // steps that were asked for ahead of time
constexpr std::size_t kLongestWay = 1000;  // steps
constexpr std::int64_t kLate = 60;         // milliseconds by which a step may come late and not slow the next one

/// Those that are still to be taken: first what was asked for one by one, then a whole way.
struct Steps {
  std::deque<Direction> single, way;
  std::function<void()> atEnd;  // of the way
  std::int64_t readyAt = 0;     // for the next one, in milliseconds of the clock
  Ref<Event> next;

  void leaveWay() {
    way.clear();
    atEnd = {};
  }
  void clear() {
    single.clear();
    leaveWay();
  }
};

}  // namespace

void Walking::start() {
  hear(&Walking::onWalk);
  hear(&Walking::onAutoWalk);
  hear(&Walking::onStop);
  hear(&Walking::onTurn);
  game().moved.add([](Creature& creature, const Position& from) {
    // After a teleport, the queued steps are no longer valid.
    if (creature.player() && !stepBetween(from, creature.position())) creature.state<Steps>().clear();
  });
}

void Walking::login(Player& player) { player.state<Steps>().clear(); }

bool Walking::isWalking(Player& player) const {
  const Steps& steps = player.state<Steps>();
  return !steps.single.empty() || !steps.way.empty() || steps.atEnd;
}

void Walking::walkAlong(Player& player, std::span<const Direction> way, std::function<void()> atEnd) {
  Steps& steps = player.state<Steps>();
  steps.way.assign(way.begin(), way.end());
  steps.atEnd = std::move(atEnd);
  walkOn(player);
}

void Walking::reachAnd(Player& player, const std::function<void()>& deed) {
  try {
    deed();
  } catch (const TooFar& far) {
    const auto step = stepTowards(game(), player, far.where);
    if (!step) throw;
    walkAlong(player, {&*step, 1}, [this, &player, deed] { reachAnd(player, deed); });
  }
}

void Walking::stop(Player& player) {
  // The client may show a step that is not taken any more.
  if (isWalking(player)) player.send(event::WalkCancel{Direction::Invalid});
  player.state<Steps>().clear();
}

void Walking::onWalk(Player& player, const request::Walk& walk) {
  Steps& steps = player.state<Steps>();
  steps.leaveWay();
  if (walk.direction >= Direction::Invalid || steps.single.size() >= kMostWaiting)
    return player.send(event::WalkCancel{walk.direction});
  steps.single.push_back(walk.direction);
  walkOn(player);
}

void Walking::onAutoWalk(Player& player, const request::AutoWalk& walk) {
  Steps& steps = player.state<Steps>();
  steps.leaveWay();
  if (walk.directions.empty() || walk.directions.size() > kLongestWay) return;
  // The way may begin where the character was a moment ago: it goes on from where it will be after the steps that wait.
  Position start = player.position(), along = walk.startPos;
  for (Direction direction : steps.single) start = stepped(start, direction);
  auto next = walk.directions.begin();
  if (walk.startPos != Position())
    while (along != start && next != walk.directions.end()) along = stepped(along, *next++);
  if (next == walk.directions.end()) return player.send(event::WalkCancel{walk.directions.front()});
  walkAlong(player, {next, walk.directions.end()});
}

void Walking::onTurn(Player& player, const request::Turn& turn) {
  if (turn.direction <= Direction::West) game().turn(player, turn.direction);
}

void Walking::walkOn(Player& player) {
  Steps& steps = player.state<Steps>();
  if (steps.next || player.isDestroyed() || !isWalking(player)) return;
  const std::int64_t now = clockMillis();
  if (now < steps.readyAt) {
    steps.next = scheduleEvent(
        &player,
        [this, &player] {
          player.state<Steps>().next = nullptr;
          walkOn(player);
        },
        steps.readyAt - now);
    return;
  }
  auto& waiting = steps.single.empty() ? steps.way : steps.single;
  if (waiting.empty()) {
    player.attempt(std::exchange(steps.atEnd, {}));
    return;
  }
  const Direction direction = waiting.front();
  waiting.pop_front();
  if (!step(player, direction)) {
    steps.leaveWay();
    player.send(event::WalkCancel{direction});
  }
  walkOn(player);
}

bool Walking::step(Player& player, Direction direction) {
  const Position from = player.position(), to = stepped(from, direction);
  if (direction >= Direction::Invalid || !game().isFree(to)) return false;
  bool isClaimed = false;
  if (!player.attempt([&] { isClaimed = game().stepping(player, to); }) || isClaimed) return false;
  const int duration = stepDuration(player.data.speed, game().land().groundSpeed(from), direction);
  std::int64_t& readyAt = player.state<Steps>().readyAt;
  readyAt = std::max(readyAt, clockMillis() - kLate) + duration;
  game().move(player, game().land().passage(to, false).value_or(to));
  return true;
}

TOPIC(walking, Walking)

}  // namespace qn::practice
