#include "practice/walking.h"

#include "engine/base/clock.h"
#include "engine/protocol/step.h"

namespace qn::practice {

constexpr std::size_t kMostWaiting = 5;    // steps that were asked for ahead of time
constexpr std::size_t kLongestWay = 1000;  // steps
constexpr std::int64_t kLate = 60;         // milliseconds by which a step may come late and not slow the next one

void Walking::on(Player& player, const request::Walk& walk) {
  player.way.clear();
  if (walk.direction >= Direction::Invalid || player.steps.size() >= kMostWaiting)
    return player.send(event::WalkCancel{walk.direction});
  player.steps.push_back(walk.direction);
  walkOn(player);
}

void Walking::on(Player& player, const request::AutoWalk& walk) {
  player.way.clear();
  if (walk.directions.empty() || walk.directions.size() > kLongestWay) return;
  // The way may begin where the character was a moment ago: it goes on from where it will be after the steps that wait.
  Position start = player.position(), along = walk.startPos;
  for (Direction direction : player.steps) start = stepped(start, direction);
  auto next = walk.directions.begin();
  if (walk.startPos != Position())
    while (along != start && next != walk.directions.end()) along = stepped(along, *next++);
  if (next == walk.directions.end()) return player.send(event::WalkCancel{walk.directions.front()});
  player.way.assign(next, walk.directions.end());
  walkOn(player);
}

void Walking::on(Player& player, const request::StopWalk&) {
  const bool wasWalking = !player.steps.empty() || !player.way.empty();
  player.steps.clear();
  player.way.clear();
  // The client may show a step that is not taken any more.
  if (wasWalking) player.send(event::WalkCancel{Direction::Invalid});
}

void Walking::on(Player& player, const request::Turn& turn) {
  if (turn.direction <= Direction::West) game_.turn(player, turn.direction);
}

void Walking::walkOn(Player& player) {
  if (player.nextStep || (player.steps.empty() && player.way.empty())) return;
  const std::int64_t now = clockMillis();
  if (now < player.readyAt) {
    player.nextStep = scheduleEvent(
        &player,
        [this, &player] {
          player.nextStep = nullptr;
          walkOn(player);
        },
        player.readyAt - now);
    return;
  }
  auto& waiting = player.steps.empty() ? player.way : player.steps;
  const Direction direction = waiting.front();
  waiting.pop_front();
  if (!step(player, direction)) {
    player.way.clear();
    player.send(event::WalkCancel{direction});
  }
  walkOn(player);
}

bool Walking::step(Player& player, Direction direction) {
  const Position from = player.position(), to = stepped(from, direction);
  if (direction >= Direction::Invalid || !game_.isFree(to)) return false;
  const int duration = stepDuration(player.data.speed, game_.land().groundSpeed(from), direction);
  player.readyAt = std::max(player.readyAt, clockMillis() - kLate) + duration;
  game_.move(player, game_.land().passage(to, false).value_or(to));
  return true;
}

}  // namespace qn::practice
