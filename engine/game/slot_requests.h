#pragma once

#include <deque>
#include <functional>

#include "engine/game/container.h"

namespace qn {

namespace request {
struct BuyFromNpc;
struct EquipItem;
struct Move;
struct MoveToParentContainer;
struct OfferTrade;
struct OpenContainer;
struct OpenParentContainer;
struct QuickLoot;
struct SeekInContainer;
struct SellToNpc;
struct StowInStash;
struct Use;
struct UseInventoryItem;
struct UseInventoryItemWith;
struct UseWith;
}  // namespace request

/// A place that the player means. In a container that is the thing that lies there, in whichever slot it is by then.
class MeantPlace {
 public:
  explicit MeantPlace(const Position& place);
  /// None when the thing has gone. What was a free slot is one again, so that nothing lands in a bag.
  std::optional<Position> now() const;

 private:
  Position place_;
  Ref<Item> item_;
};

/// Requests name what lies in a container by its slot, and the server reads them when it has done all before: by then
/// something else may lie there. So a move or an offer that names a slot waits until the server has read what may
/// change slots, and names those of that moment. What the player goes on doing meanwhile holds up all that wait for a
/// second at most. If its thing has gone, or what that was dropped on, nothing is sent. All other requests go at once.
class SlotRequests {
 public:
  /// False for one that waits, or is dropped.
  bool mayAsk(const request::Move& move);
  bool mayAsk(const request::MoveToParentContainer& move);
  bool mayAsk(const request::OfferTrade& offer);

  /// After one of these, slots may hold other things.
  using Changes =
      boost::mp11::mp_list<request::Move, request::MoveToParentContainer, request::EquipItem, request::QuickLoot,
                           request::Use, request::UseWith, request::UseInventoryItem, request::UseInventoryItemWith,
                           request::BuyFromNpc, request::SellToNpc, request::StowInStash, request::OpenContainer,
                           request::OpenParentContainer, request::SeekInContainer>;
  void noteChange();
  /// Whether the server has not read all of them.
  bool isChanging() const;

  /// The server has read more: sends what has waited for that.
  void goOn();

 private:
  bool isNext(std::function<void()> send);
  /// For a request that names one item.
  template <class Request>
  bool isNextWithItem(const Request& request);

  struct Waiting {
    std::int64_t pinged;  // after what was asked before it
    std::function<void()> send;
  };
  std::deque<Waiting> waiting_;
  std::optional<std::int64_t> heldUpSince_;  // by what the player goes on doing
  std::int64_t changed_ = 0;                 // the ping after the latest change
  bool isSending_ = false;
};

}  // namespace qn
