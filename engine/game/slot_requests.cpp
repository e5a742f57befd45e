/*
 * Holds back moves and trade offers that name a container slot until the server has read what may
 * change slots, then sends them with the slots as they are by then. mayAsk() lets a request
 * through or queues a closure by isNext(); goOn() runs the queue from the front, and each closure
 * asks its MeantPlace where the thing is now. noteChange() keeps the ping by which hasRead() tells
 * the progress.
 */
#include "engine/game/slot_requests.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/trade.h"

namespace qn {
namespace {

constexpr int kLongestHoldUp = 1000;  // milliseconds

Item* itemIn(const Position& slot) {
  const Container* container = slot.isInContainer() ? session().container(slot.container()) : nullptr;
  return container ? container->item(slot.z) : nullptr;
}

}  // namespace

MeantPlace::MeantPlace(const Position& place) : place_(place), item_(itemIn(place)) {}

std::optional<Position> MeantPlace::now() const {
  if (item_) return session().isInPlace(*item_) ? std::optional(item_->position()) : std::nullopt;
  // Nothing lay there when it was meant. A slot that is still empty, or a place outside
  // containers, stays as it was; once something lies in the slot, the container gives a loose one.
  return itemIn(place_) ? session().container(place_.container())->looseSlot() : place_;
}

bool SlotRequests::mayAsk(const request::Move& move) {
  if (!move.thing.pos.isInContainer() && !move.toPos.isInContainer()) return true;
  return isNext([move, thing = MeantPlace(move.thing.pos), place = MeantPlace(move.toPos)] {
    const auto from = thing.now(), to = place.now();
    if (!from || !to) return;
    request::Move now = move;
    now.thing.pos = *from;
    now.toPos = *to;
    session().send(now);
  });
}

bool SlotRequests::mayAsk(const request::MoveToParentContainer& move) { return isNextWithItem(move); }
bool SlotRequests::mayAsk(const request::OfferTrade& offer) { return isNextWithItem(offer); }

template <class Request>
bool SlotRequests::isNextWithItem(const Request& request) {
  if (!request.item.pos.isInContainer()) return true;
  return isNext([request, item = MeantPlace(request.item.pos)] {
    const auto from = item.now();
    if (!from) return;
    Request now = request;
    now.item.pos = *from;
    session().send(now);
  });
}

bool SlotRequests::isNext(std::function<void()> send) {
  // While others wait, a new request joins them even if no change is pending, which keeps the
  // order. Those made while goOn() sends pass at once.
  if (isSending_ || (waiting_.empty() && !isChanging())) return true;
  waiting_.push_back({changed_, std::move(send)});
  return false;
}

void SlotRequests::noteChange() { changed_ = session().measurePing(); }

bool SlotRequests::isChanging() const { return !session().hasRead(changed_); }

void SlotRequests::goOn() {
  while (!waiting_.empty() && session().hasRead(waiting_.front().pinged)) {
    // What has been done since may change slots, too.
    if (!isChanging())
      heldUpSince_.reset();
    else if (!heldUpSince_)
      heldUpSince_ = clockMillis();
    // Counted from when a newer change was first seen pending here: seen at 5000, it returns at
    // 5999 and sends at 6000.
    if (heldUpSince_ && clockMillis() - *heldUpSince_ < kLongestHoldUp) return;
    const Waiting next = std::move(waiting_.front());
    waiting_.pop_front();
    isSending_ = true;
    next.send();
    isSending_ = false;
    if (!waiting_.empty()) waiting_.front().pinged = changed_;  // it waits for this one, too
  }
  if (waiting_.empty()) heldUpSince_.reset();
}

}  // namespace qn
