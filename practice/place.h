#pragma once

#include "practice/creature.h"
#include "practice/hook.h"
#include "practice/item.h"

namespace qn::practice {

/// Where an item lies, or could: in a container, worn, or else on a square of the map.
struct Place {
  Ref<Item> container;
  InventorySlot slot = InventorySlot::Other;
  Position square;
  Ref<Item> item;  // what lies there, or none

  bool isOnMap() const { return !container && slot == InventorySlot::Other; }
};

/// What he reaches for is out of his reach. See Walking::reachAnd.
class TooFar : public Refusal {
 public:
  explicit TooFar(const Position& where) : Refusal("You are too far away."), where(where) {}
  Position where;
};

/// What an item is used with: a creature in sight, or else the item of the place. On the map it may be far away.
struct Target {
  Ref<Creature> creature;
  Place place;
};

}  // namespace qn::practice
