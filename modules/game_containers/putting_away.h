#pragma once

#include <optional>
#include <set>

#include "engine/game/container.h"
#include "engine/protocol/messages/actions.h"
#include "modules/game_interface/container_requests.h"

// Emptying a container, a corpse say, into the character's own.

namespace qn::game_containers {

/// Which of the open containers the character carries. The server tells only of which kind they are, so that counts
/// where nobody has seen them being opened.
class CarriedContainers {
 public:
  /// The request says where it lay; without one, it is another page, or the container around the previous one.
  void onOpen(const Container& container, const Container* previous, const game_interface::ContainerRequest* request);
  bool has(const Container& container) const { return !elsewhere_.contains(container.number()); }

 private:
  std::set<int> elsewhere_;  // by their numbers
};

/// An item goes into the obtain container that the server names for its market category, or for unassigned things, if
/// that is worn or open; else into the backpack. None for what lies in a carried one of that kind already.
///
/// Each move may change the slots of other items and of the bags, so ask when the last one has been answered.
std::optional<request::Move> moveToPutAway(const Item& item, const CarriedContainers& carried);

/// The items of the page on show that have somewhere to go. Containers stay unless they are asked for.
std::vector<Ref<Item>> itemsToPutAway(const Container& container, const CarriedContainers& carried,
                                      bool withContainers);

}  // namespace qn::game_containers
