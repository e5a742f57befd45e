// How the character's steps are drawn ahead of the server.

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/game/session.h"
#include "engine/game/world.h"

namespace qn {
namespace {

// Milliseconds.
constexpr int kCorrection = 120;      // in which a step that the server refused is taken back
constexpr int kEarly = 20;            // by which the next step may be asked for before the last one has ended
constexpr int kLongestAnswer = 3000;  // after which no answer to a step is expected any more
constexpr int kLateAnswer = 500;      // by which one may come later than the ping tells

constexpr int kFewestOpenSteps = 3, kMostOpenSteps = 10;
constexpr int kStairsReach = 2;  // squares from the upper to the lower end of stairs

bool areStairs(const Position& from, const Position& to) {
  return std::abs(from.z - to.z) == 1 && stepsBetween(from, to) <= kStairsReach;
}

}  // namespace

bool LocalPlayer::isReady() const {
  return !isWalking() && !isWalkLocked() && !isDead() && std::ssize(openSteps_) < mostOpenSteps();
}

bool LocalPlayer::canWalk() const { return isReady() && clockMillis() >= nextStepAt_ && !isFarAhead(); }

/// As many as are on their way to the server and back, and two more.
int LocalPlayer::mostOpenSteps() const {
  const int underway = session().ping().value_or(0) / ownStepDuration(Direction::North);
  return std::clamp(underway + 2, kFewestOpenSteps, kMostOpenSteps);
}

/// After a refused step he takes the next ones singly until one succeeds: he is not drawn far beyond the obstacle.
bool LocalPlayer::isFarAhead() const { return askedSteps_ >= (wasRefused_ ? 1 : mostOpenSteps()); }

bool LocalPlayer::canWalk(Direction direction) const {
  const Tile* next = world().tile(stepped(drawnPosition(), direction));
  return canWalk() && next && next->isWalkable();
}

Position LocalPlayer::drawnPosition() const { return aheadOf(position()); }

Position LocalPlayer::aheadOf(Position position) const {
  for (Direction direction : openSteps_) position = stepped(position, direction);
  return position;
}

void LocalPlayer::preWalk(Direction direction) {
  if (!isReady() || direction >= Direction::Invalid) return;
  const Position from = drawnPosition();
  const int duration = ownStepDuration(direction);
  openSteps_.push_back(direction);
  data_.direction = direction;
  startStep(from, duration);
  awaitAnswer(kLongestAnswer);
}

int LocalPlayer::ownStepDuration(Direction direction) const {
  const Tile* ground = world().tile(drawnPosition());
  return qn::stepDuration(speed(), ground ? ground->groundSpeed() : 0, direction);
}

void LocalPlayer::awaitAnswer(int ms) {
  if (answerDue_) answerDue_->cancel();
  const auto giveUp = [this] {
    if (session().localPlayer() != this || (askedSteps_ == 0 && openSteps_.empty())) return;
    if (askedSteps_ > 0 && !isAutoWalking()) {
      // They may still wait in a line that has stopped: the server is not to take them when it goes on.
      session().send(request::StopWalk());
      stepsGivenUpAt_ = session().measurePing();
    }
    askedSteps_ = 0;
    dropSteps(openSteps_.size());
    walkCancelled(*this, Direction::Invalid);
  };
  answerDue_ = scheduleEvent(this, giveUp, ms);
}

bool LocalPlayer::mayAskStep() const {
  return !isWalkLocked() && clockMillis() >= nextStepAt_ && !isFarAhead() && session().hasRead(stepsGivenUpAt_);
}

void LocalPlayer::asked(const request::Walk& walk) {
  ++askedSteps_;
  nextStepAt_ = clockMillis() + ownStepDuration(walk.direction) - kEarly;
  walkedByServer_ = false;
  setLead({});
  awaitAnswer(kLongestAnswer);
}

void LocalPlayer::startStep(const Position& from, int duration) {
  glideFrom(from, duration);
  finishStepIn(duration);
}

void LocalPlayer::finishStepIn(std::int64_t ms) {
  if (stepEnd_) stepEnd_->cancel();
  stepEnd_ = scheduleEvent(
      this, [this] { walkFinished(*this); }, ms);
}

void LocalPlayer::shortenStep(double share) {
  const int left = static_cast<int>((nextStepAt_ + kEarly - clockMillis()) * share);
  if (left <= 0) return;
  nextStepAt_ = clockMillis() + left - kEarly;
  if (isWalking())
    startStep(drawnPosition(), left);
  else
    finishStepIn(left);
}

void LocalPlayer::dropSteps(std::size_t count) {
  if (count == 0) return;
  const Position from = drawnPosition();
  openSteps_.erase(openSteps_.begin(), openSteps_.begin() + count);
  startStep(from, kCorrection);
}

void LocalPlayer::arrive(const Position& from, int duration) {
  const auto step = stepBetween(from, position());
  const bool wasLed = isLed();
  // Others may push him.
  const Creature* target = session().attackedCreature();
  const bool isChasing =
      target && session().chaseMode() == ChaseMode::ChaseOpponent && stepsBetween(from, target->position()) > 1;
  walkedByServer_ = askedSteps_ == 0 && (wasLed || isChasing || session().followedCreature());
  if (step) countStep(*step);
  // On an earlier way, he may only pass there.
  const bool isThere = destination_ == position() && isOnNewWay();
  if (isThere) destination_.reset();
  if (isThere || !step) lead_ = {};
  const bool hasArrived = wasLed && !isLed();
  if (hasArrived) walkedByServer_ = false;  // the rest of this step is nothing that a key would have to stop
  drawStep(from, step, duration);
  // Who was pushed aside on the way has ended beside his destination. On a ladder, which has to be used, he waits.
  if (step && hasArrived && destination_ && destination_->z == position().z && isOnNewWay()) walkOnTo(*destination_);
}

void LocalPlayer::countStep(Direction step) {
  wasRefused_ = false;
  if (askedSteps_ > 0)
    --askedSteps_;
  else if (!lead_.way.empty() && lead_.way.front() == step)
    lead_.way.pop_front();
  if (lead_.thing && stepsBetween(position(), *lead_.thing) <= 1) lead_ = {};
}

void LocalPlayer::drawStep(const Position& from, std::optional<Direction> step, int duration) {
  if (step && !openSteps_.empty() && openSteps_.front() == *step) {
    openSteps_.pop_front();  // as it is drawn already
    return;
  }
  const Position drawn = aheadOf(from);
  openSteps_.clear();
  if (step) {
    data_.direction = *step;
    startStep(drawn, duration);
  } else {
    askedSteps_ = 0;
    if (!areStairs(from, position())) forgetDestination();
    glideFrom(drawn, 0);
    // The step that led over the stairs takes its time all the same.
    if (const std::int64_t left = nextStepAt_ - clockMillis(); left > 0) finishStepIn(left);
  }
}

void LocalPlayer::on(const event::WalkCancel& cancel) {
  askedSteps_ = std::max(askedSteps_ - 1, 0);
  wasRefused_ = true;
  if (askedSteps_ > 0) awaitAnswer(2 * session().ping().value_or(0) + kLateAnswer);
  nextStepAt_ = 0;
  const bool wasNext = !openSteps_.empty() && openSteps_.front() == cancel.direction;
  dropSteps(wasNext ? 1 : openSteps_.size());
  const bool isAboutThisWay = isOnNewWay();
  if (isAboutThisWay) lead_ = {};
  walkCancelled(*this, cancel.direction);
  if (isAboutThisWay) takeOtherWay();
}

void LocalPlayer::lockWalk(int ms) { walkLockedUntil_ = std::max(walkLockedUntil_, clockMillis() + ms); }

bool LocalPlayer::isWalkLocked() const { return clockMillis() < walkLockedUntil_; }

}  // namespace qn
