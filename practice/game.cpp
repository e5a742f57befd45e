/*
 * Holds who and what is in the world and tells players of changes within their sight. creatures_
 * finds a creature by id, standing_ finds it by square, and players_ lists those to be told; enter
 * and leave keep the three in step, while a move touches only standing_. Messages name a thing by
 * its place in the square's stack, so that place is worked out while the thing is there: after it
 * was added or before it is taken away. The constructor restores the kept states and save writes
 * them.
 */
#include "practice/game.h"

#include <algorithm>

#include "engine/protocol/messages/actions.h"
#include "engine/protocol/step.h"

namespace qn::practice {
namespace {

struct Laid {
  static constexpr const char* kKeptAs = "laidItems";
  std::vector<LaidItems> squares;
};
DESCRIBE(Laid, squares)

}  // namespace

Game::Game(TownMap town, Ref<ThingTypes> types, const DiskFolder& folder)
    : folder_(folder),
      file_(folder, "world.json"),
      characters_(folder),
      database_(make<Database>(folder)),
      roster_(*database_, characters_),
      land_(std::move(town), std::move(types)) {
  file_.read([this](const Value& content) { restoreStates(fromValue<Record>(content)); });
  // The states have to be restored first, as the laid items are found among them.
  if (const Laid* kept = findState<Laid>()) land_.lay(kept->squares);
}

void Game::destroy() {
  database_->destroy();
  Object::destroy();
}

void Game::save() {
  for (const Ref<Player>& player : players_) characters_.save(player->character());
  // An empty list still replaces an earlier one, or items that are gone by now would lie there
  // again after the next start.
  if (auto laid = land_.laidItems(); !laid.empty() || findState<Laid>()) state<Laid>().squares = std::move(laid);
  if (const Record states = keptStates(); !states.isEmpty()) file_.write(states);
}

Player* Game::playerNamed(std::string_view name) const {
  for (const Ref<Player>& player : players_)
    if (equalsIgnoringCase(player->data.name, name)) return player.get();
  return nullptr;
}

Player& Game::player(std::string_view name) const {
  Player* player = playerNamed(name);
  if (!player) throw std::runtime_error(std::string(name) + " is not in the game");
  return *player;
}

Creature* Game::creature(std::uint32_t id) const {
  const auto found = creatures_.find(id);
  return found == creatures_.end() ? nullptr : found->second.get();
}

Creature* Game::creatureAt(const Position& at) const {
  const auto found = standing_.find(at);
  // stepOff removes a square's entry with the last creature on it, so a list that is found has a
  // front.
  return found == standing_.end() ? nullptr : found->second.front();
}

std::vector<Ref<Creature>> Game::creaturesInSight(const Position& from) const {
  std::vector<Ref<Creature>> found;
  for (const auto& [id, creature] : creatures_)
    if (sees(from, creature->position())) found.push_back(creature);
  // By floor, row, column and then id, so the order does not depend on how creatures_ keeps them.
  std::ranges::sort(found, {}, [](const Ref<Creature>& each) {
    return std::tuple(each->position().z, each->position().y, each->position().x, each->id());
  });
  return found;
}

bool Game::isSeen(const Position& at) const {
  return std::ranges::any_of(players_, [&](const Ref<Player>& player) { return sees(player->position(), at); });
}

// Squares as clients know them

ItemData Game::describe(const Item& item) const {
  ItemData data{.id = item.id(), .count = static_cast<std::uint16_t>(item.isStackable() ? item.count() : 0)};
  describingItem(item, data);
  return data;
}

ThingData Game::thingOf(const Item& item) const {
  ThingData thing{.category = 0};
  thing.item = describe(item);
  return thing;
}

ThingData Game::thingOf(Player& viewer, Creature& creature) const {
  ThingData thing{.category = 1};
  thing.creature = creature.data;
  describingCreature(viewer, creature, *thing.creature);
  return thing;
}

// From the bottom up: the items below creatures, the creatures in the order of their arrival, the
// other items. With three items, two of them below, and creatures A and B this gives item 0, item
// 1, A, B, item 2. Both stackPosition methods must count the same way: B is at 2 + 1 = 3 and item
// 2 at 2 + 2 = 4.
std::vector<ThingData> Game::thingsAt(Player& viewer, const Position& at) const {
  std::vector<ThingData> things;
  const Land::Square* square = land_.square(at);
  if (!square) return things;
  for (const Ref<Item>& item : *square) things.push_back(thingOf(*item));
  if (const auto found = standing_.find(at); found != standing_.end()) {
    auto above = things.begin() + static_cast<std::ptrdiff_t>(Land::belowCreatures(*square));
    // insert may move the whole vector, so the iterator is taken anew; the 1 puts the next
    // creature after this one.
    for (Creature* creature : found->second) above = things.insert(above, thingOf(viewer, *creature)) + 1;
  }
  return things;
}

// The creature must stand on that square: standing_.at throws where nobody does.
std::uint8_t Game::stackPosition(const Position& at, const Creature& creature) const {
  const auto& all = standing_.at(at);
  const std::size_t among = static_cast<std::size_t>(std::ranges::find(all, &creature) - all.begin());
  const Land::Square* square = land_.square(at);
  return static_cast<std::uint8_t>((square ? Land::belowCreatures(*square) : 0) + among);
}

std::uint8_t Game::stackPosition(const Position& at, std::size_t item) const {
  const auto found = standing_.find(at);
  const bool isAbove = found != standing_.end() && item >= Land::belowCreatures(*land_.square(at));
  return static_cast<std::uint8_t>(item + (isAbove ? found->second.size() : 0));
}

// Squares that are also in sight from butNot are left out, so a single step sends only the edge
// that differs. Without withThings a square goes out with an empty list.
void Game::sendSquares(Player& player, const Position& from, const Position* butNot, bool withThings) const {
  event::MapTiles map;
  for (const MapFloor& floor : land_.town().floors) {
    if (!seesFloor(from, floor.z)) continue;
    const int shift = shiftOf(from, floor.z);
    for (int y = from.y + shift - kSightY; y <= from.y + shift + kSightY; ++y)
      for (int x = from.x + shift - kSightX; x <= from.x + shift + kSightX; ++x) {
        const Position at{static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), floor.z};
        if ((butNot && sees(*butNot, at)) || !land_.square(at)) continue;
        map.tiles.push_back({at, withThings ? thingsAt(player, at) : std::vector<ThingData>()});
      }
  }
  if (!map.tiles.empty()) player.send(map);
}

// Creatures

void Game::stand(Creature& creature, const Position& at) {
  creature.position_ = at;
  standing_[at].push_back(&creature);
}

void Game::stepOff(Creature& creature) {
  const auto found = standing_.find(creature.position_);
  std::erase(found->second, &creature);
  if (found->second.empty()) standing_.erase(found);
}

void Game::enter(const Ref<Creature>& creature, const Position& at) {
  creatures_[creature->id()] = creature;
  stand(*creature, at);
  // The creature already stands there, so it has a stack position. A player joins players_ only
  // after this loop and so is not told of himself.
  for (const Ref<Player>& viewer : players_)
    if (sees(viewer->position(), at))
      viewer->send(event::AddThing{at, stackPosition(at, *creature), thingOf(*viewer, *creature)});
  if (Player* player = creature->player()) players_.push_back(player);
  entered(*creature);
}

void Game::leave(Creature& creature) {
  // Erasing from creatures_ and players_ may drop the last other reference, so this one keeps the
  // creature until the end.
  const Ref<Creature> alive = &creature;
  // Makes a second call do nothing, even one from within leaving.
  if (creatures_.erase(creature.id()) == 0) return;
  leaving(creature);
  const Position at = creature.position_;
  std::erase_if(players_, [&](const Ref<Player>& player) { return player.get() == &creature; });
  // The one who leaves is off the list by now but still on the square, as stackPosition needs.
  tell(at, event::RemoveThing{at, stackPosition(at, creature)});
  stepOff(creature);
  creature.destroy();
}

void Game::move(Creature& creature, const Position& to) {
  const Position from = creature.position_;
  if (from == to || creature.isDestroyed()) return;
  // Without a direction this is no step: the creature keeps the way it faces, and a mover gets a
  // Teleport below.
  const auto direction = stepBetween(from, to);
  if (direction) creature.data.direction = *direction;
  Player* mover = creature.player();

  // A walking player must receive the square before the move that puts him there.
  if (mover) sendSquares(*mover, to, &from, true);
  // A stack position holds only while the creature stands on the square, so the old one is read
  // before stepOff and the new one after stand.
  const std::uint8_t before = stackPosition(from, creature);
  stepOff(creature);
  stand(creature, to);
  const std::uint8_t now = stackPosition(to, creature);
  for (const Ref<Player>& player : players_) {
    if (player == mover) continue;
    const bool sawIt = sees(player->position(), from), seesIt = sees(player->position(), to);
    if (sawIt && seesIt)
      player->send(event::CreatureMove{creature.id(), to});
    else if (sawIt)
      player->send(event::RemoveThing{from, before});
    else if (seesIt)
      player->send(event::AddThing{to, now, thingOf(*player, creature)});
  }
  if (mover) {
    if (direction)
      mover->send(event::CreatureMove{creature.id(), to});
    else
      mover->send(event::Teleport{to, from});
    sendSquares(*mover, from, &to, false);
  }
  moved(creature, from);
}

void Game::turn(Creature& creature, Direction direction) {
  creature.data.direction = direction;
  tell(creature.position_, event::Turn{creature.id(), direction});
}

void Game::marksChanged(Creature& creature) const {
  for (const Ref<Player>& viewer : players_) {
    if (!sees(viewer->position(), creature.position())) continue;
    // Described anew for each viewer, since marks may depend on who looks. It has to be a copy, as
    // the thing it comes from ends with this statement.
    const CreatureData data = *thingOf(*viewer, creature).creature;
    viewer->send(event::SkullChange{data.id, data.skull});
    viewer->send(event::ShieldChange{data.id, data.shield});
    viewer->send(event::EmblemChange{data.id, data.emblem.value});
  }
}

// Items

namespace {

// Compares addresses and not ids; the square's size as a result means that the item does not lie
// there.
std::size_t indexOf(const Land::Square& square, const Item& item) {
  return static_cast<std::size_t>(std::ranges::find(square, &item, &Ref<Item>::get) - square.begin());
}

}  // namespace

Ref<Item> Game::newItem(std::uint16_t id, int count) const {
  const Ref<ThingType> type = land_.types().thingType(id);
  if (!type) throw std::runtime_error("there is no item " + std::to_string(id));
  return make<Item>(type, type->has(ThingAttribute::Stackable) ? count : 1);
}

void Game::addItem(const Position& at, const Ref<Item>& item) {
  // Comes first, because the stack position follows from the index that this gives.
  const std::size_t index = land_.add(at, item);
  tell(at, event::AddThing{at, stackPosition(at, index), thingOf(*item)});
}

void Game::removeItem(const Position& at, const Item& item) {
  Land::Square& square = *land_.ownSquare(at);
  const std::size_t index = indexOf(square, item);
  if (index == square.size()) return;
  // Told while the item still lies there, so that its place is counted as clients know it.
  tell(at, event::RemoveThing{at, stackPosition(at, index)});
  square.erase(square.begin() + static_cast<std::ptrdiff_t>(index));
}

void Game::itemChanged(const Position& at, const Item& item) {
  // The item has changed but not moved, so one place serves for both messages: clients drop the
  // old look and get the new one there.
  const std::size_t index = indexOf(*land_.ownSquare(at), item);
  const std::uint8_t place = stackPosition(at, index);
  tell(at, event::RemoveThing{at, place});
  tell(at, event::AddThing{at, place, thingOf(item)});
}

}  // namespace qn::practice
