/*
 * Keeps the things of a square in a stack and answers what a click, a step or a shot meets there.
 * insert() and take() change the stack and with it the creature count, the thing's link to its
 * square and the validity of the cached facts. The queries for a top thing search the stack from
 * its end downwards. Walking, drawing and minimap properties come from facts(), which calls
 * workOutFacts() again after an item has come or gone.
 */
#include "engine/game/tile.h"

#include "engine/game/world.h"
#include "engine/protocol/step.h"

namespace qn {
namespace {

using enum ThingAttribute;

// From the ground up: insert() compares these values, so their order is the stacking order.
enum Layer { kGround, kBorder, kBottom, kItem, kCreature, kTop };

// The first match decides, so a type with several of these attributes gets the layer that is
// tested first.
Layer layerOf(const Thing& thing) {
  if (thing.isCreature()) return kCreature;
  const ThingType& type = thing.thingType();
  if (type.has(Ground)) return kGround;
  if (type.has(GroundBorder)) return kBorder;
  if (type.has(OnBottom)) return kBottom;
  return type.has(OnTop) ? kTop : kItem;
}

}  // namespace

Class& Tile::type() {
  static Class c =
      Class::of<Tile>("Tile", Object::type())
          .property("position", &Tile::position)
          .property("things", &Tile::things)
          .property("ground", &Tile::ground)
          .property("creatures", &Tile::creatures)
          .property("items", &Tile::items)
          .property("topThing", &Tile::topThing)
          .property("topLookThing", &Tile::topLookThing)
          .property("topUseThing", &Tile::topUseThing)
          .property("topMultiUseThing", &Tile::topMultiUseThing)
          .property("topMoveThing", &Tile::topMoveThing)
          .property("topCreature", &Tile::topCreature)
          .property("minimapColor", &Tile::minimapColor)
          .operation("isWalkable", &Tile::isWalkable)
          .operation("isPathable", &Tile::isPathable)
          .operation("isFullGround", &Tile::isFullGround)
          .operation("hasFloorChange", &Tile::hasFloorChange)
          .operation("hasElevation",
                     [](Tile& tile, std::optional<int> atLeast) { return tile.hasElevation(atLeast.value_or(1)); })
          .operation("canShoot", &Tile::canShoot)
          .operation("isTile", [](Tile&) { return true; })
          .signal(&Tile::thingAdded)
          .signal(&Tile::thingRemoved);
  return c;
}

// Compares addresses, not ids, so two equal items on one square each have their own position.
int Tile::stackPositionOf(const Thing& thing) const {
  const auto found = std::ranges::find(things_, &thing, &Ref<Thing>::get);
  return found == things_.end() ? -1 : static_cast<int>(found - things_.begin());
}

Item* Tile::ground() const {
  return !things_.empty() && layerOf(*things_[0]) == kGround ? static_cast<Item*>(things_[0].get()) : nullptr;
}

std::vector<Creature*> Tile::creatures() const {
  std::vector<Creature*> creatures;
  for (const Ref<Thing>& thing : things_)
    if (thing->isCreature()) creatures.push_back(static_cast<Creature*>(thing.get()));
  return creatures;
}

std::vector<Item*> Tile::items() const {
  std::vector<Item*> items;
  for (const Ref<Thing>& thing : things_)
    if (!thing->isCreature()) items.push_back(static_cast<Item*>(thing.get()));
  return items;
}

template <class Wanted>
Thing* Tile::topmost(Wanted&& wanted) const {
  for (auto thing = things_.rbegin(); thing != things_.rend(); ++thing)
    if (wanted(**thing)) return thing->get();
  return nullptr;
}

Thing* Tile::topThing() const {
  // What is drawn over the rest counts only if nothing else is here; then the last thing is taken.
  Thing* top = topmost([](const Thing& thing) { return layerOf(thing) != kTop; });
  return top || things_.empty() ? top : things_.back().get();
}

Thing* Tile::topLookThing() const {
  return topmost([](const Thing& thing) { return !thing.has(IgnoreLook); });
}

// Tries three steps: the highest item with ForceUse, then the highest of the ordinary item layer,
// then the highest non-creature, which may be the ground. None if only creatures are here.
Thing* Tile::topUseThing() const {
  if (Thing* forced = topmost([](const Thing& thing) { return !thing.isCreature() && thing.has(ForceUse); }))
    return forced;
  if (Thing* item = topmost([](const Thing& thing) { return layerOf(thing) == kItem; })) return item;
  return topmost([](const Thing& thing) { return !thing.isCreature(); });
}

Thing* Tile::topMultiUseThing() const {
  Thing* creature = topCreature();
  return creature ? creature : topUseThing();
}

Thing* Tile::topMoveThing() const {
  const auto isMoveable = [](const Thing& thing) { return thing.isCreature() || !thing.has(NotMoveable); };
  const Thing* character = World::the().character();
  // Without a character the pointer is null and excludes nothing. If the character stands over a
  // moveable item, the item is found; over fixed things only, the second search gives the
  // character.
  Thing* other = topmost([&](const Thing& thing) { return &thing != character && isMoveable(thing); });
  return other ? other : topmost(isMoveable);
}

Creature* Tile::topCreature() const {
  if (creatures_ == 0) return nullptr;
  return static_cast<Creature*>(topmost([](const Thing& thing) { return thing.isCreature(); }));
}

bool Tile::isTakenByOthers() const {
  if (creatures_ == 0) return false;
  const Creature* character = World::the().character();
  // A single creature is the character if the character's tile is this one; of two or more, at
  // least one is somebody else.
  return creatures_ > 1 || !character || character->tile() != this;
}

bool Tile::isWalkable(bool ignoreCreatures) const {
  return facts().hasGround && !facts().blocksWalking && (ignoreCreatures || creatures_ == 0);
}

bool Tile::canShoot(int distance) const {
  const LocalPlayer* character = World::the().character();
  return character && stepsBetween(character->position(), position_) <= distance &&
         World::the().isSightClear(character->position(), position_);
}

Tile::Facts Tile::workOutFacts() const {
  Facts facts{.known = true};
  for (const Ref<Thing>& thing : things_) {
    // Creatures add nothing to the facts, which is why insert() and take() leave the cache valid
    // for them.
    if (thing->isCreature()) continue;
    const ThingType& type = thing->thingType();
    const ThingRecord& record = type.record();
    if (type.has(Ground)) {
      facts.hasGround = true;
      facts.groundSpeed = record.groundSpeed;
    }
    facts.blocksWalking |= type.has(NotWalkable);
    facts.blocksPaths |= type.has(NotPathable);
    facts.blocksProjectiles |= type.has(BlockProjectile);
    facts.changesFloor |= type.has(FloorChange);
    facts.fullGround |= type.has(FullGround);
    if (type.has(Elevation)) ++facts.lifts;
    // Elevations add up from the ground upwards, but the sum is capped at kSpriteSize.
    facts.elevation = static_cast<std::uint16_t>(std::min(facts.elevation + record.elevation, kSpriteSize));
    // Later things overwrite earlier ones, so the highest with a colour other than 0 wins.
    if (record.minimapColor) facts.minimapColor = record.minimapColor;
  }
  return facts;
}

// A given position is used whatever the layer, capped at the end, so the stack need not be sorted
// by layer. Without one, the place moves down from the top past higher layers only: an item that
// joins ground, border, item and creature passes the creature and lands at 3, above the other
// item.
void Tile::insert(Ref<Thing> thing, std::optional<std::size_t> at) {
  if (thing->isCreature())
    ++creatures_;
  else
    facts_.known = false;
  thing->position_ = position_;
  thing->tile_ = this;
  auto place = things_.end();
  if (at)
    place = things_.begin() + std::min(*at, things_.size());
  else
    for (const Layer layer = layerOf(*thing); place != things_.begin() && layerOf(**(place - 1)) > layer;) --place;
  things_.insert(place, std::move(thing));
}

// The index must be below things_.size(). The thing keeps position_ as its last place, while its
// link to the square is cleared.
Ref<Thing> Tile::take(std::size_t at) {
  Ref<Thing> thing = std::move(things_[at]);
  things_.erase(things_.begin() + at);
  if (thing->isCreature())
    --creatures_;
  else
    facts_.known = false;
  thing->tile_ = {};
  return thing;
}

}  // namespace qn
