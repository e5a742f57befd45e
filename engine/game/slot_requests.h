#pragma once

#include <functional>
#include <map>

#include "engine/game/container.h"

namespace qn {

/// A place that the player means, which he has seen before it is asked for. In a container that is the thing there,
/// wherever it lies by then.
class MeantPlace {
 public:
  explicit MeantPlace(const Position& place);
  /// A free slot when the thing has gone, or when there was none: what is put there lands in no other bag.
  Position now() const;

 private:
  Position place_;
  Ref<Item> item_;
};

/// Requests name what lies in a container by its slot, and the server reads them when it has done all before. So while
/// a thing is on its way out of a container, or into it, a request that names a slot there waits for the answer.
class SlotRequests {
 public:
  /// Notes a move that was sent. What is used up or put on goes out of its slot, too.
  void expectMove(const ThingRef& thing, const Position& to, int count);
  /// Notes that corpses are to be emptied into whichever bags. What has come from there lies in front of all others.
  void expectLoot();
  bool mayGetLoot(const Position& slot) const;
  /// Notes that a window is to show another bag or page. A request that names a slot there means nothing any more.
  void expectTurn(int container);
  bool isTurning(const Position& slot) const;
  bool isMoving() const { return !openMoves_.empty(); }
  /// Whether something else may lie in this slot when the server reads the next request.
  bool mayChange(const Position& slot) const;
  /// Where to drop this thing for the same effect, whatever changes meanwhile. Only a bag, or a stack of its kind, has
  /// to be met; else it goes behind all others.
  Position placeFor(const ThingRef& thing, const Position& to) const;

  /// The highest is sent first. Of slots that is the last, since what happens there leaves those before it as they are.
  void wait(int order, std::function<void()> send) { waiting_.emplace(order, std::move(send)); }
  bool isWaiting() const { return !waiting_.empty(); }
  /// Sends all that has waited, as far as its slots are certain now.
  void goOn();

 private:
  struct OpenMove {
    Position from;      // of a whole thing, else none
    Position to;        // none when it goes into a bag
    std::uint16_t bag;  // the kind of that, else 0
    std::int64_t pinged;
  };
  static bool goesInto(const OpenMove& move, const Container& container);

  std::vector<OpenMove> openMoves_;
  std::optional<std::int64_t> lootPinged_;  // while that is open
  struct Turn {
    Ref<Container> before;
    std::int64_t pinged;
  };
  std::map<int, Turn> turning_;  // by their numbers
  std::multimap<int, std::function<void()>, std::greater<>> waiting_;
};

/// What lies in a slot of an open container; none for any other place.
Item* itemIn(const Position& slot);

}  // namespace qn
