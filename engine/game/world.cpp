/*
 * Keeps the squares and creatures that the server tells of and applies its events to them. A
 * creature is moved by put(), which changes tile, index and drawing, and announced by tellOf()
 * afterwards, so that handlers find the map already changed. Creatures that leave the map stay in
 * known_ for a while and keep their object if they return, present_ holds those standing on a
 * tile, and gone_ remembers the order in which they left. Handlers can change the world in turn,
 * so things are held by Ref while signals go out.
 */
#include "engine/game/world.h"

#include "engine/base/log.h"

namespace qn {
namespace {

// Squares that a player sees around the character in each direction.
constexpr int kSeenX = 7, kSeenY = 5;
// More creatures out of sight than that are not remembered.
constexpr std::size_t kMostGone = 256;

// Checked before a tile may be made at a place that the server names. Handlers that merely look a
// tile up do without it, as they find nothing there.
bool isSquare(const Position& position) {
  if (position.isOnMap() && position.z <= kLowestFloor) return true;
  debug("The server speaks of a square at {}, where none can be.", position.text());
  return false;
}

EffectSource sourceOf(const ThingData& effect) { return effect.source ? **effect.source : EffectSource::Default; }

}  // namespace

// The description is built at the first call and shared by all later ones. The names in it differ
// from those of the methods, so renaming a method here does not change what callers by name have
// to use.
Class& World::type() {
  static Class c =
      Class::of<World>("World", Object::type())
          .operation("getTile", &World::tile)
          .operation("getTilesOfFloor", &World::tilesOfFloor)
          .operation("getCreature", &World::creature)
          .property("creatures", &World::creatures)
          .operation("getSpectators", &World::spectators)
          .operation("getSpectatorsInRange", &World::spectatorsInRange)
          .operation("everyPath", &World::everyPath)
          .operation("isSightClear", &World::isSightClear)
          .operation("getMinimapColor", &World::minimapColor)
          .operation("setTileThingSignals", &World::setTileThingSignals)
          .property("dayMinutes", &World::dayMinutes)
          .operation("createItem", [](World&, std::uint16_t id,
                                      std::optional<int> count) { return Item::create(id, count.value_or(1)); })
          .signal(&World::missileFlew)
          .signal(&World::textRose)
          .signal(&World::spoken)
          .nameSpace();
  return c;
}

World& World::the() {
  static Ref<World> world = make<World>();
  return *world;
}

// Finds those who stand on a tile. For someone remembered but out of sight it gives null, where
// knownCreature() still finds him.
Creature* World::creature(std::uint32_t id) const {
  Creature* creature = knownCreature(id);
  return creature && creature->tile() ? creature : nullptr;
}

Creature* World::knownCreature(std::uint32_t id) const {
  const auto found = known_.find(id);
  return found == known_.end() ? nullptr : found->second.get();
}

// Goes up one level only. Where the master is not known, the creature stands for itself.
const Creature& World::masterOrSelf(const Creature& creature) const {
  const Creature* master = knownCreature(creature.masterId());
  return master ? *master : creature;
}

// With 7 and 5 squares to each side this covers 15 by 11 squares, the own one included.
std::vector<Creature*> World::spectators(const Position& from, bool allFloors) const {
  return spectatorsInRange(from, allFloors, kSeenX, kSeenY);
}

std::vector<Creature*> World::spectatorsInRange(const Position& from, bool allFloors, int xRange, int yRange) const {
  // Near the edge of the map the range would leave the 16 bits of a coordinate: 3 - 7 becomes 0
  // here, where a plain conversion would wrap to 65532.
  const auto coordinate = [](int value) { return static_cast<std::uint16_t>(std::clamp(value, 0, 0xFFFF)); };
  // The highest floor has the smallest number, so it belongs in the lower corner of the box.
  const auto lowest = static_cast<std::uint8_t>(allFloors ? kHighestFloor : from.z);
  const auto highest = static_cast<std::uint8_t>(allFloors ? kLowestFloor : from.z);
  return present_.inRange({coordinate(from.x - xRange), coordinate(from.y - yRange), lowest},
                          {coordinate(from.x + xRange), coordinate(from.y + yRange), highest});
}

// The middle of the pattern lies on the given square. A cell of 1 counts in any direction, and one
// of the letters N, E, S and W only while that is the direction faced. The pattern is not turned.
std::vector<Creature*> World::spectatorsByPattern(const Position& from, std::string_view pattern,
                                                  Direction direction) const {
  std::vector<std::string_view> rows;
  std::size_t width = 0;
  for (std::string_view row : split(pattern, '\n')) {
    row = trim(row);
    // Blank lines are dropped, so line breaks around the pattern do not shift its middle.
    if (!row.empty()) rows.push_back(row);
    width = std::max(width, row.size());
  }
  const int xRange = static_cast<int>(width / 2), yRange = static_cast<int>(rows.size() / 2);
  // Directions past West have no letter. They fall back to 1, which counts anyway, so no lettered
  // cell matches.
  const char facing = direction <= Direction::West ? "NESW"[static_cast<int>(direction)] : '1';

  std::vector<Creature*> found = spectatorsInRange(from, false, xRange, yRange);
  std::erase_if(found, [&](const Creature* creature) {
    // Unsigned on purpose of the check below: a negative difference becomes huge and falls
    // outside. With an even width of 4 the range is 2, so x can reach 4, past the last column, and
    // counts as 0.
    const std::size_t x = creature->position().x - from.x + xRange, y = creature->position().y - from.y + yRange;
    const char cell = y < rows.size() && x < rows[y].size() ? rows[y][x] : '0';
    return cell != '1' && cell != facing;
  });
  return found;
}

// Empties the world and starts it with the new character, or with nobody if there is none. The
// tiles go first, while the old creatures are still known, so that their leaving can be told.
void World::begin(Ref<LocalPlayer> character) {
  CallStack stack;
  for (int z = kHighestFloor; z <= kLowestFloor; ++z)
    for (Tile* tile : tilesOfFloor(z)) forget(*tile);
  known_.clear();
  // Cleared after the tiles, because forgetting them has filled it again through leave().
  gone_.clear();
  character_ = std::move(character);
  // He is known before he stands anywhere, so the first move or map that names him finds this
  // object instead of making another.
  if (character_) known_[character_->creatureId()] = character_;
}

void World::on(const event::MapTiles& map) {
  CallStack stack;
  // A square that cannot exist is skipped, and the others of the same message still count.
  for (const event::TileContent& square : map.tiles)
    if (isSquare(square.pos)) setSquare(square.pos, square.things);
}

// Replaces all that lies on a square. Creatures and equal items keep their objects, and the
// signals for the tile wait until its new content is complete. An empty list means that the square
// is no longer known.
void World::setSquare(const Position& position, const std::vector<ThingData>& things) {
  if (things.empty()) {
    if (Tile* tile = this->tile(position)) forget(*tile);
    return;
  }
  // Creatures are told of their new outfits before anything on the map moves.
  std::vector<Ref<Creature>> creatures;
  // Holds one entry for each creature in the list, in the same order. The iterator further down
  // relies on this.
  for (const ThingData& thing : things)
    if (thing.creature) creatures.push_back(creatureOf(*thing.creature));

  Tile& tile = tiles_.findOrMake(position);
  // The old things are held here while the tile is emptied. Whatever is still in this list at the
  // end has gone from the square.
  std::vector<Ref<Thing>> before, added;
  while (!tile.things_.empty()) before.push_back(tile.take(tile.things_.size() - 1));

  std::vector<Arrival> arrivals;
  auto creature = creatures.begin();
  for (const ThingData& thing : things) {
    if (thing.creature) {
      // Who stood here before is put back without being told of again. Anyone else comes from
      // another tile or from out of sight and has to be announced later.
      if (std::erase(before, Ref<Thing>(*creature)) > 0)
        tile.insert(*creature, tile.things_.size());
      else
        arrivals.push_back(put(**creature, tile, tile.things_.size()));
      ++creature;
    } else if (thing.item) {
      // A thing that the server sends again keeps its object.
      const auto same = std::ranges::find_if(before, [&](const Ref<Thing>& old) {
        // Items match by their data. A match is taken out of the old ones, so of two equal items
        // in the new list the second needs an old object of its own or is made anew.
        return !old->isCreature() && static_cast<Item&>(*old).data() == *thing.item;
      });
      const Ref<Thing> item = same != before.end() ? *same : Ref<Thing>(make<Item>(*thing.item));
      tile.insert(item, tile.things_.size());
      if (same != before.end())
        before.erase(same);
      else
        added.push_back(item);
    }
  }

  // These are off the tile already, so handlers that hear of the removal see the new content.
  for (const Ref<Thing>& old : before) {
    tell(tile.thingRemoved, tile, *old);
    if (old->isCreature()) leave(static_cast<Creature&>(*old));
  }
  for (const Ref<Thing>& item : added) tell(tile.thingAdded, tile, *item);
  for (const Arrival& arrival : arrivals) tellOf(arrival);
  for (const ThingData& thing : things)
    if (thing.effect) effectShown(position, *thing.effect, sourceOf(thing));
  // Raised once for the whole square, after the signals for single things.
  tileChanged(tile);
}

void World::forget(Tile& tile) {
  // Removed from the ground up, so that handlers can tell this from the removal of a single thing.
  while (!tile.things_.empty()) {
    // The reference keeps the thing alive once the tile has let go of it, as the signal and
    // leave() still need it.
    const Ref<Thing> thing = tile.take(0);
    tell(tile.thingRemoved, tile, *thing);
    if (thing->isCreature()) leave(static_cast<Creature&>(*thing));
  }
  // Copied before the tile is removed, since the signal after it must not read from the tile any
  // more.
  const Position position = tile.position();
  tiles_.remove(position);
  tileForgotten(position);
}

void World::on(const event::AddThing& added) {
  CallStack stack;
  if (!isSquare(added.tile)) return;
  // An effect is not kept on the tile but merely announced, so it is shown even where no tile is
  // known.
  if (added.thing.effect) {
    effectShown(added.tile, *added.thing.effect, sourceOf(added.thing));
    return;
  }
  Tile* tile = this->tile(added.tile);
  if (!tile) return debug("The server adds a thing at {}, which is not known.", added.tile.text());
  // A value of 255 names no place in the stack, and the tile chooses one itself.
  const auto place = added.stackPos == 255 ? std::nullopt : std::optional<std::size_t>(added.stackPos);
  if (added.thing.creature) {
    const Ref<Creature> creature = creatureOf(*added.thing.creature);
    // Somebody who hears of it may have left the game.
    if (this->tile(added.tile) == tile) tellOf(put(*creature, *tile, place));
  } else if (added.thing.item) {
    const Ref<Thing> item = make<Item>(*added.thing.item);
    tile->insert(item, place);
    tell(tile->thingAdded, *tile, *item);
    tileChanged(*tile);
  }
}

// The server names a thing by its place in the stack, so this works only while both sides hold the
// same order. A place beyond the end is reported and changes nothing.
void World::on(const event::RemoveThing& removed) {
  CallStack stack;
  Tile* tile = this->tile(removed.tile);
  if (!tile || removed.stackPos >= tile->things_.size())
    return debug("The server removes thing {} at {}, which is not known.", removed.stackPos, removed.tile.text());
  const Ref<Thing> thing = tile->take(removed.stackPos);
  tell(tile->thingRemoved, *tile, *thing);
  if (thing->isCreature())
    leave(static_cast<Creature&>(*thing));
  else
    tileChanged(*tile);
}

// Gives the one object for this id, made at need, with the new data applied. Someone who returns
// before he is forgotten keeps his object and does not count as created again.
Ref<Creature> World::creatureOf(const CreatureData& data) {
  Ref<Creature>& known = known_[data.id];
  const bool isNew = !known;
  if (isNew) known = make<Creature>(data.id);
  // A copy, because handlers of the signals below may alter known_, which would leave the
  // reference into it hanging.
  const Ref<Creature> creature = known;
  creature->update(data);
  if (isNew) creature->created(*creature);
  return creature;
}

void World::on(const event::CreatureMove& move) {
  // Looks among the remembered ones too, since a move can bring someone back from out of sight.
  if (Creature* creature = knownCreature(move.creature))
    moveCreature(*creature, move.newPos);
  else
    debug("The server moves creature {}, which is not known.", move.creature);
}

void World::on(const event::Teleport& teleport) {
  if (character_ && teleport.newPos) moveCreature(*character_, *teleport.newPos);
}

// A known target square takes the creature. An unknown one makes it leave the map, except for the
// character, for whom a tile is made.
void World::moveCreature(Creature& creature, const Position& to) {
  CallStack stack;
  if (!isSquare(to)) return;
  // The character's steps drawn ahead are taken back here: arriving where he already stands is no
  // step, so his open steps are dropped. Any other creature has nothing to undo.
  if (creature.tile() && creature.position() == to) {
    // He has stepped back from a square of which this client has not heard.
    if (&creature == character_.get()) creature.arrive(to, 0);
    return;
  }
  Tile* tile = this->tile(to);
  // The server may move the character before it sends the map there.
  if (!tile && &creature == character_.get()) tile = &tiles_.findOrMake(to);
  if (tile) {
    tellOf(put(creature, *tile));
  } else if (Tile* before = creature.tile()) {
    // Held by reference, as the tile may have been one of the last owners and the creature is
    // still needed for the signals.
    const Ref<Thing> thing = before->take(before->stackPositionOf(creature));
    tell(before->thingRemoved, *before, creature);
    leave(creature);
  }
}

// Moves a creature to a tile and starts its glide, but raises none of the tile's signals. The
// caller passes the result to tellOf() once the map is in order.
World::Arrival World::put(Creature& creature, Tile& tile, std::optional<std::size_t> stackPosition) {
  const Ref<Tile> before = creature.tile();
  // Position, step and duration are taken before the move, because afterwards the creature answers
  // for its new square.
  const Position from = creature.position();
  const auto step = before ? stepBetween(from, tile.position()) : std::nullopt;
  const int duration = step ? creature.stepDuration(*step) : 0;

  if (before) before->take(before->stackPositionOf(creature));
  tile.insert(&creature, stackPosition);
  // The index of present creatures has to follow the tiles: who had a tile is moved in it, who had
  // none is added.
  if (before) {
    present_.move(creature, tile.position());
    creature.arrive(from, duration);
  } else {
    present_.add(creature, tile.position());
  }
  return {&creature, before, &tile, step.has_value()};
}

// Tells of a finished move: first the removal or the appearance, then the arrival on the tile,
// then the new position. A step is told last, and it implies an old tile, so that one can be used
// without a check.
void World::tellOf(const Arrival& arrival) {
  const auto& [creature, before, tile, isStep] = arrival;
  if (before)
    tell(before->thingRemoved, *before, *creature);
  else
    creature->appeared(*creature);
  tell(tile->thingAdded, *tile, *creature);
  creature->positionChanged(*creature, tile->position(), before ? std::optional(before->position()) : std::nullopt);
  if (isStep) creature->walked(*creature, before->position(), tile->position());
}

// Expects the creature to be off its tile already, and the caller to hold it until the signals are
// through.
void World::leave(Creature& creature) {
  present_.remove(creature);
  // An id is listed once. Leaving again moves it to the end, so the front is whoever has been gone
  // longest.
  std::erase(gone_, creature.creatureId());
  gone_.push_back(creature.creatureId());
  if (gone_.size() > kMostGone) {
    const auto oldest = known_.find(gone_.front());
    // With the 257th entry the oldest is forgotten, unless he is back on a tile or is the
    // character. His entry goes in any case, and he is listed anew when he next leaves.
    if (oldest != known_.end() && !oldest->second->tile() && oldest->second != character_.get()) known_.erase(oldest);
    gone_.pop_front();
  }
  creature.positionChanged(creature, std::nullopt, creature.position());
  creature.disappeared(creature);
}

// The common path for changes to a single creature. It reaches those out of sight as well, so they
// are up to date when they return, and an unknown id is reported without making a creature.
template <class Change>
void World::change(std::uint32_t id, Change&& change) {
  CallStack stack;
  if (Creature* creature = knownCreature(id))
    change(*creature);
  else
    debug("The server speaks of creature {}, which is not known.", id);
}

void World::on(const event::Turn& turn) {
  change(turn.creature, [&](Creature& creature) { creature.setDirection(turn.direction); });
}
void World::on(const event::CreatureHealthPercentChange& change) {
  // Needs this-> because the parameter hides the method of the same name, here and in the handlers
  // below.
  this->change(change.creature, [&](Creature& creature) { creature.setHealthPercent(change.percent); });
}
void World::on(const event::CreatureOutfitChange& change) {
  this->change(change.creature, [&](Creature& creature) { creature.setOutfit(change.outfit); });
}
void World::on(const event::CreatureSpeedChange& change) {
  this->change(change.creature, [&](Creature& creature) { creature.setSpeed(change.speed); });
}
void World::on(const event::SkullChange& change) {
  this->change(change.creature, [&](Creature& creature) { creature.setSkull(change.skull); });
}
void World::on(const event::ShieldChange& change) {
  this->change(change.creature, [&](Creature& creature) { creature.setShield(change.shield); });
}
void World::on(const event::EmblemChange& change) {
  this->change(change.creature, [&](Creature& creature) { creature.setEmblem(change.emblem); });
}
void World::on(const event::TypeChange& change) {
  this->change(change.creature, [&](Creature& creature) { creature.setCreatureType(change.type); });
}
void World::on(const event::IconChange& change) {
  this->change(change.creature, [&](Creature& creature) { creature.setNpcIcon(change.npcIcon); });
}
void World::on(const event::IconsChange& change) {
  this->change(change.creature, [&](Creature& creature) {
    creature.setIcon({change.icon, change.category, change.count});
  });
}

void World::on(const event::AnimatedText& text) {
  // The text is tied to a thing on the square, so on a square that is not known it is dropped.
  if (const Tile* tile = this->tile(text.pos)) textRose(tile->topMultiUseThing(), text.text);
}

void World::on(const event::Talk& talk) {
  const Tile* tile = talk.pos ? this->tile(*talk.pos) : nullptr;
  if (!tile) return;
  // The speaker is found by name among those on the square. If none matches, the words go to the
  // topmost usable thing there instead.
  for (Creature* creature : tile->creatures())
    if (creature->name() == talk.name) return void(spoken(creature, talk.text));
  spoken(tile->topMultiUseThing(), talk.text);
}

// The tile itself comes first, then what was explored earlier, if that is at hand. A square found
// in neither gives 0.
int World::minimapColor(const Position& position) const {
  if (const Tile* tile = this->tile(position)) return tile->minimapColor();
  const auto explored = explored_ ? explored_->square(position) : std::nullopt;
  return explored ? explored->minimapColor : 0;
}

bool World::isSightClear(const Position& from, const Position& to) const {
  return qn::isSightClear(from, to, [this](const Position& between) {
    const Tile* tile = this->tile(between);
    // A square that is not known does not block the sight.
    return tile && tile->blocksProjectile();
  });
}

}  // namespace qn
