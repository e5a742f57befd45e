#pragma once

#include "engine/game/creature.h"

namespace qn {

/// One square of the map with what stands on it, from the ground up.
class Tile : public Object {
  OBJECT(Tile)
 public:
  explicit Tile(const Position& position) : position_(position) {}

  const Position& position() const { return position_; }
  const std::vector<Ref<Thing>>& things() const { return things_; }
  Item* ground() const;
  std::vector<Creature*> creatures() const;
  std::vector<Item*> items() const;

  // What a click means; each may be none.
  Thing* topThing() const;
  Thing* topLookThing() const;
  Thing* topUseThing() const;
  Thing* topMultiUseThing() const;
  Thing* topMoveThing() const;
  Creature* topCreature() const;

  bool isWalkable(bool ignoreCreatures = false) const;
  bool isPathable() const;
  bool hasFloorChange() const;
  bool hasElevation(int atLeast = 1) const;
  bool blocksProjectile() const;
  bool isFullGround() const;
  int minimapColor() const;
  /// How much higher than the ground things are drawn, in pixels of a sprite.
  int elevation() const;

  // Heard only while somebody asked for it (World::setTileThingSignals).
  Signal<"onAddThing", Tile&, Thing&> thingAdded;
  Signal<"onRemoveThing", Tile&, Thing&> thingRemoved;

 private:
  friend class World;
  Position position_;
  std::vector<Ref<Thing>> things_;
};

}  // namespace qn
