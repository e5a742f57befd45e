#pragma once

#include "engine/game/creature.h"

namespace qn {

/// One square of the map with what stands on it, from the ground up: the ground, its borders, what lies at the bottom,
/// items, creatures, and what is drawn over them.
class Tile : public Object {
  OBJECT(Tile)
 public:
  explicit Tile(const Position& position) : position_(position) {}

  const Position& position() const { return position_; }
  const std::vector<Ref<Thing>>& things() const { return things_; }
  /// -1 for a thing that is not here.
  int stackPositionOf(const Thing& thing) const;
  Item* ground() const;
  std::vector<Creature*> creatures() const;
  std::vector<Item*> items() const;

  // What a click means; each may be none.
  Thing* topThing() const;
  Thing* topLookThing() const;
  Thing* topUseThing() const;
  Thing* topMultiUseThing() const;  // what something is used with: a creature before any item
  Thing* topMoveThing() const;      // the player's own character only where nothing else is
  Creature* topCreature() const;

  /// One without ground can not be walked on.
  bool isWalkable(bool ignoreCreatures = false) const;
  bool isOccupied() const { return creatures_ > 0; }
  /// By somebody who is not the character.
  bool isTakenByOthers() const;
  bool isPathable() const { return !facts().blocksPaths; }
  bool hasFloorChange() const { return facts().changesFloor; }
  /// Whether at least so many of its things have an elevation.
  bool hasElevation(int atLeast = 1) const { return facts().lifts >= atLeast; }
  bool blocksProjectile() const { return facts().blocksProjectiles; }
  bool isFullGround() const { return facts().fullGround; }
  int groundSpeed() const { return facts().groundSpeed; }  // higher is slower; 0 without ground
  int minimapColor() const { return facts().minimapColor; }
  /// How much higher than the ground things are drawn, in pixels of a sprite.
  int elevation() const { return facts().elevation; }
  /// Line of fire from the character.
  bool canShoot(int distance) const;

  // Heard only while somebody asked for it (World::setTileThingSignals).
  Signal<"onAddThing", Tile&, Thing&> thingAdded;
  Signal<"onRemoveThing", Tile&, Thing&> thingRemoved;

 private:
  friend class World;
  /// Properties derived from its items, recomputed lazily after a change.
  struct Facts {
    bool known = false, hasGround = false, blocksWalking = false, blocksPaths = false, changesFloor = false;
    bool blocksProjectiles = false, fullGround = false;
    std::uint16_t groundSpeed = 0, minimapColor = 0, elevation = 0;
    std::uint8_t lifts = 0;
  };
  const Facts& facts() const {
    if (!facts_.known) facts_ = workOutFacts();
    return facts_;
  }
  Facts workOutFacts() const;
  /// The highest thing of which this holds, or none.
  template <class Wanted>
  Thing* topmost(Wanted&& wanted) const;

  /// At a stack position, or, without one, on top of its kind.
  void insert(Ref<Thing> thing, std::optional<std::size_t> at = {});
  Ref<Thing> take(std::size_t at);

  Position position_;
  std::vector<Ref<Thing>> things_;
  int creatures_ = 0;
  mutable Facts facts_;
};

}  // namespace qn
