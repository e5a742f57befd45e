// What a set sees around its character, and the ways between places.

#include "mods/game_bot/functions/map_functions.h"

#include "engine/game/world.h"
#include "engine/toolkit/input_router.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/functions/player_actions.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_bot {
namespace {

using Path = std::vector<Direction>;

constexpr std::pair kStairsColors(210, 213);  // on the minimap
constexpr int kDefaultMaxSteps = 100, kDefaultShootingRange = 5;

bool isExactlyTrue(const Value& value) { return value == Value(true); }

// None while the game's interface is not loaded. The zoom functions need it to be there.
game_interface::GameMap* mapPanel() {
  auto* screen = loaded<GameInterface>();
  return screen ? &screen->mapPanel() : nullptr;
}

// Scripts may leave out the centre: then the first argument is the area and the character stands
// in the middle. getSpectators(true) so looks around him on all floors. A text is a pattern, which
// is turned by the direction of the creature at the centre; a mere position has none.
std::vector<Creature*> spectators(const Value& first, const Value& second) {
  const bool hasCentre = first.isTable() || first.isRecord() || first.isObject();
  const Creature* looking = first.isObject() ? fromValue<Creature*>(first) : hasCentre ? nullptr : &character();
  const Position centre = looking ? looking->position() : fromValue<Position>(first);
  const Value& area = hasCentre ? second : first;
  if (!area.isText()) return world().spectators(centre, isExactlyTrue(area));
  return world().spectatorsByPattern(centre, area.text(), looking ? looking->direction() : Direction::Invalid);
}

/// "x,y,z,d" for {position, d} and {x, y, z, d}; any other value as it is.
Value areaText(const Value& area) {
  // Both forms of the same area, {{100, 200, 7} as a position, 3} and {100, 200, 7, 3}, become
  // "100,200,7,3". A text has no parts and is returned unchanged.
  const List& parts = area.list();
  if (parts.size() == 2) return fromValue<Position>(parts[0]).text() + ',' + parts[1].asText();
  if (parts.size() != 4) return area;
  return join({parts[0].asText(), parts[1].asText(), parts[2].asText(), parts[3].asText()}, ",");
}

/// Brings a script's path parameters into the search's form, also in the script's own table.
Record searchParameters(const Value& given, const std::optional<Position>& destination = {}) {
  // Works on a copy and writes each change to the script's table too, which therefore stays
  // changed after the call.
  Record parameters = given.plain().record();
  const auto write = [&](const std::string& name, const Value& value) {
    parameters.set(name, value);
    if (given.isTable()) LiveTable(given).set(name, value);
  };
  // Flags become 1 and 0. Only names that are already there are written, so the record does not
  // grow while the loop goes through it.
  for (const auto& [name, value] : parameters)
    if (value.isFlag()) write(name, value.flag() ? 1 : 0);
  if (const Value& area = parameters.get("maxDistanceFrom"); area.isList()) write("maxDistanceFrom", areaText(area));
  if (destination) write("destination", destination->text());
  return parameters;
}

int maxStepsOf(const Value& given) { return given.isNumber() ? fromValue<int>(given) : kDefaultMaxSteps; }

Record findAllPaths(const Position& from, const Value& maxSteps, const Value& parameters) {
  return world().everyPath(from, maxStepsOf(maxSteps), searchParameters(parameters));
}

// Goes back from the destination: field 3 of a node is the step that led to it, field 4 the square
// before. For a way east and then north it gathers north, east, ends at the start, whose direction
// is missing or negative, and turns the list round. A destination that was not reached gives an
// empty path.
Path translateAllPathsToPath(const LiveTable& all, const Value& destination) {
  constexpr std::size_t kLongest = 512 * 512;  // a table that a script has changed may lead round in circles
  std::string place = destination.isText() ? destination.text() : fromValue<Position>(destination).text();
  Path path;
  while (path.size() < kLongest) {
    const Value node = all.get(place);
    const Value direction = node.isTable() ? LiveTable(node).get(3) : Value();
    if (!direction.isNumber() || direction.number() < 0) break;
    path.push_back(fromValue<Direction>(direction));
    place = LiveTable(node).get(4).text();
  }
  std::ranges::reverse(path);
  return path;
}

// None means that there is no way, which holds at once for a missing goal or one on another floor.
// An empty path is still an answer: walk() sends nothing for it and returns true.
std::optional<Path> findPath(const Position& from, const std::optional<Position>& to, const Value& maxSteps,
                             const Value& parameters) {
  if (!to || to->z != from.z) return std::nullopt;
  return findApproach(from, *to, maxStepsOf(maxSteps), Approach::fromScript(searchParameters(parameters, to)));
}

bool walk(const std::optional<Path>& path) {
  if (path && !path->empty()) session().send(request::AutoWalk{*path, Position{0, 0, 0}});
  return path.has_value();
}

/// Walks to where scripts send him. Macros send him there again and again, while the server may have led him further
/// than the client has seen: another way from the square where he is seen would take him past his goal.
class ScriptedWalk {
 public:
  bool operator()(const Value& to, const Value& maxSteps, const Value& parameters) {
    // A list alone is a ready path of directions. Forgetting the squares of the last walk makes
    // isUnderWay() false, so the next call with the earlier goal searches afresh.
    if (maxSteps.isNone() && parameters.isNone() && !to.plain().list().empty()) {
      way_.clear();
      return walk(fromValue<Path>(to));
    }
    const auto goal = fromValue<std::optional<Position>>(to);
    // The same goal again while he is on his way there: success, with no new search or request.
    if (goal && goal == goal_ && isUnderWay()) return true;
    const auto path = findPath(character().position(), goal, maxSteps, parameters);
    if (path && !path->empty()) {
      walk(path);
      goal_ = goal;
      // The square he starts from belongs to the way, since he is still seen there until the first
      // step. Two steps east from x = 100 give 100, 101 and 102.
      way_ = {character().position()};
      for (const Direction step : *path) way_.push_back(stepped(way_.back(), step));
      pinged_ = session().measurePing();
    }
    return path.has_value();
  }

 private:
  bool isUnderWay() const {
    // Standing on one of these squares is not enough: either the server is walking him, or the
    // ping sent after the request has no answer yet, so the server may not have taken up the walk.
    if (std::ranges::find(way_, character().position()) == way_.end()) return false;  // he was led off, as by a chase
    return character().isWalkedByServer() || (session().ping() && !session().hasAnswered(pinged_));
  }

  std::optional<Position> goal_;
  std::vector<Position> way_;  // the squares of the latest one
  std::int64_t pinged_ = 0;    // after it was sent
};

Tile* tileUnderCursor() {
  auto* screen = loaded<GameInterface>();
  const Point pointer = InputRouter::the().pointer();
  // The map itself must be the topmost widget there. Over a window or an icon there is no tile.
  if (!screen || InputRouter::widgetAt(screen->rootPanel(), pointer) != &screen->mapPanel()) return nullptr;
  return screen->mapPanel().tileAt(pointer);
}

// A neighbouring square whose tile is not known counts as blocked, like one that cannot be walked
// on.
bool isTrapped(const Creature& creature) {
  for (int direction = 0; direction < 8; ++direction) {
    const Tile* tile = world().tile(stepped(creature.position(), static_cast<Direction>(direction)));
    if (tile && tile->isWalkable()) return false;
  }
  return true;
}

}  // namespace

Creature* creatureInSight(std::uint32_t id, bool allFloors) {
  for (Creature* creature : world().spectators(character().position(), allFloors))
    if (creature->creatureId() == id) return creature;
  return nullptr;
}

Creature* creatureNamed(std::string_view name, bool allFloors, bool playersOnly) {
  for (Creature* creature : world().spectators(character().position(), allFloors))
    if (equalsIgnoringCase(creature->name(), name) && (creature->isPlayer() || !playersOnly)) return creature;
  return nullptr;
}

// The square ahead is tried first, as he most likely went that way, then all eight neighbours.
// When none has a colour of stairs, the one ahead is the answer, so the caller gets a square in
// any case.
Position passageBeside(const Position& square) {
  const auto isStairs = [](const Position& at) {
    const int color = world().minimapColor(at);
    return color >= kStairsColors.first && color <= kStairsColors.second;
  };
  const Position ahead = stepped(square, character().direction());
  if (isStairs(ahead)) return ahead;
  for (int direction = 0; direction < 8; ++direction)
    if (const Position beside = stepped(square, static_cast<Direction>(direction)); isStairs(beside)) return beside;
  return ahead;
}

// Unlike the scripts' autoWalk, this remembers no goal: each call searches again and sends a new
// request when the path has steps.
bool autoWalk(const Position& to, int maxSteps, const Approach& approach) {
  return walk(findApproach(character().position(), to, maxSteps, approach));
}

// Stops at the first approach with a path, so the order of the list is the order of preference and
// at most one walk is sent.
bool autoWalkAnyhow(const Position& to, int maxSteps, std::initializer_list<Approach> approaches) {
  return std::ranges::any_of(approaches, [&](const Approach& each) { return autoWalk(to, maxSteps, each); });
}

void addMapFunctions(ScriptSet& set) {
  set.define("getMapView", mapPanel);
  set.define("zoomIn", [] { needed(mapPanel()).zoomIn(); });
  set.define("zoomOut", [] { needed(mapPanel()).zoomOut(); });

  set.define("getSpectators", [](const Value& first, const Value& second) { return spectators(first, second); });
  set.define("getCreatureById", [](const Value& id, const Value& allFloors) {
    // Anything but a number finds nobody. The cast gives both returns the same type, which the
    // lambda needs.
    if (!id.isNumber()) return static_cast<Creature*>(nullptr);
    return creatureInSight(fromValue<std::uint32_t>(id), isExactlyTrue(allFloors));
  });
  for (const auto& [function, players] : {std::pair("getCreatureByName", false), std::pair("getPlayerByName", true)})
    set.define(function, [players = players](const Value& name, const Value& allFloors) {
      return name.isText() ? creatureNamed(name.text(), isExactlyTrue(allFloors), players) : nullptr;
    });

  set.define("findAllPaths", findAllPaths);
  set.define("translateAllPathsToPath", translateAllPathsToPath);
  set.define("findPath", findPath);
  // The walk's memory lives in this function, so every set has its own goal, and one set's call
  // does not pass for a repetition of another's.
  set.define("autoWalk",
             [walk = ScriptedWalk()](const Value& to, const Value& maxSteps, const Value& parameters) mutable {
               return walk(to, maxSteps, parameters);
             });

  set.define("getTileUnderCursor", tileUnderCursor);
  set.define("canShoot", [](const Position& position, std::optional<int> distance) {
    const Tile* tile = world().tile(position);
    return tile && tile->canShoot(distance.value_or(kDefaultShootingRange));
  });
  set.define("_passageBeside", passageBeside);
  // Without a creature the question is about the character himself.
  set.define("isTrapped", [](Creature* creature) { return isTrapped(creature ? *creature : character()); });
}

}  // namespace qn::game_bot
