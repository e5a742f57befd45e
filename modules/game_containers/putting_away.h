#pragma once

#include <optional>
#include <set>

#include "engine/game/container.h"
#include "engine/protocol/messages/actions.h"

// Emptying a container, a corpse say, into the character's own.

namespace qn::game_containers {

/// Which of the open containers the character carries. The server tells only of which kind they are, so that counts
/// where nobody has seen them being opened.
class CarriedContainers {
 public:
  void onAsk(const Thing& thing);
  void onOpen(const Container& container, const Container* previous);
  bool has(const Container& container) const;

 private:
  struct Asked {
    int itemId;
    bool isCarried;
  };
  std::optional<Asked> asked_;
  std::set<int> elsewhere_;  // by their numbers
};

/// One move for each item of the page on show, the last slot first, so that none changes the slot of the next.
///
/// An item goes into the obtain container that the server names for its market category, or for unassigned things, if
/// that is worn or open; else into the backpack. What lies in a carried one of that kind already stays, and so do
/// containers unless they are asked for.
std::vector<request::Move> movesToPutAway(const Container& container, const CarriedContainers& carried,
                                          bool withContainers);

}  // namespace qn::game_containers
