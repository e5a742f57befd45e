/*
 * Collects named things on floors of squares and turns them into the numbered stacks of a TownMap.
 * put() only notes what stands on a square; the shapes of walls and the borders of grounds are
 * worked out in finish(), from the neighbours. So the order in which squares are filled does not
 * matter, but finish() has to come after the last put(). The catalogue's rows say which things are
 * grounds, which join, and which ids their shapes start from.
 */
#include "tools/practice/canvas.h"

#include <algorithm>

#include "engine/base/text.h"

namespace qn::art {
namespace {

// Doors stand in walls that run west to east, or north to south.
constexpr const char* kClosedDoors[2] = {"closed door", "closed side door"};
constexpr const char* kOpenDoors[2] = {"open door", "open side door"};

struct Step {
  int x, y;
};
// North, east, south, west. Corner i lies between side i and the side after it, and addBorders()
// relies on both orders.
constexpr Step kSides[4] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
constexpr Step kCorners[4] = {{1, -1}, {1, 1}, {-1, 1}, {-1, -1}};

}  // namespace

Canvas::Canvas(const Catalogue& things, const std::vector<Row>& rows, int width, int height)
    : things_(things), width_(width), height_(height) {
  for (const Row& row : rows) {
    Kind& kind = kinds_[row.id()];
    kind.rank = row.number("rank");
    kind.border = row.number("border");
    kind.isGround = row.section == "Grounds";
    kind.joins = row.section == "Walls" || row.section == "Rocks";
    kind.hasWindows = row.has("window");
  }
}

Square& Canvas::at(int x, int y, int z) {
  // All places outside share one square, emptied at each call: what is written there is lost, and
  // a reference to it holds its content only until the next such call.
  if (!contains(x, y)) return outside_ = {};
  // Asking for a new floor makes it, even from isFree(), and finish() then writes it out too.
  auto& floor = floors_[z];
  if (floor.empty()) floor.resize(std::size_t(width_) * height_);
  return floor[std::size_t(y) * width_ + x];
}

std::uint16_t Canvas::id(std::string name) const {
  if (const auto number = toNumber(name)) return std::uint16_t(*number);  // one of several that share a name
  std::replace(name.begin(), name.end(), '_', ' ');
  return things_.item(name);
}

const Canvas::Kind& Canvas::kindOf(std::uint16_t id) const {
  static const Kind none;
  const auto found = kinds_.find(id);
  return found == kinds_.end() ? none : found->second;
}

// A second wall or ground replaces the first on its square, while other things pile up in the
// order they are put. Count and text are kept only for those.
void Canvas::put(const std::string& name, int x, int y, int z, int count, const std::string& text) {
  const std::uint16_t thing = id(name);
  Square& square = at(x, y, z);
  square.isKept = true;
  if (kindOf(thing).joins)
    square.joined = thing;
  else if (kindOf(thing).isGround)
    square.ground = thing;
  else
    square.items.push_back({thing, std::uint16_t(count), text, {}});
}

// A square is free if it has a ground, no wall except one with a door, and nothing that is marked
// as not walkable. An id without a definition does not block.
bool Canvas::isFree(int x, int y, int z) {
  const Square& square = at(x, y, z);
  if (square.ground == 0 || (square.joined != 0 && !isDoor(square.part))) return false;
  const auto blocks = [&](std::uint16_t id) {
    for (const ThingRecord& thing : things_.definitions().things[0])
      if (thing.id == id)
        return std::find(thing.attributes.begin(), thing.attributes.end(), ThingAttribute::NotWalkable) !=
               thing.attributes.end();
    return false;
  };
  return !blocks(square.ground) &&
         std::none_of(square.items.begin(), square.items.end(), [&](const MapItem& item) { return blocks(item.id); });
}

void Canvas::addJoined(MapStack& stack, int x, int y, int z) {
  const Square square = at(x, y, z);
  int near = 0;
  for (int side = 0; side < 4; ++side) {
    const int i = x + kSides[side].x, j = y + kSides[side].y;
    // The bits are 1 north, 2 east, 4 south and 8 west. Beyond the edge the wall is taken to go
    // on, so it gets no end there.
    if (!contains(i, j) || at(i, j, z).joined == square.joined) near |= 1 << side;
  }
  const bool runsNorth = (near & 5) && !(near & 10);
  const auto add = [&](int id) { stack.push_back({std::uint16_t(id), 0, "", {}}); };
  // The 16 plain shapes follow the wall's first id: 1000 with neighbours to the east and west
  // becomes 1000 + 2 + 8 = 1010. Windows follow at 16 and 17, doorways at 18 and 19, the second of
  // each for walls that run north.
  if (square.part == '#' || !kindOf(square.joined).hasWindows) return add(square.joined + near);
  add(square.joined + (square.part == 'o' ? 16 : 18) + runsNorth);
  if (isDoor(square.part)) add(things_.item((square.part == '+' ? kClosedDoors : kOpenDoors)[runsNorth]));
}

void Canvas::addBorders(MapStack& stack, int x, int y, int z) {
  const int rank = kindOf(at(x, y, z).ground).rank;
  if (rank == 0) return;
  const auto groundBeside = [&](Step step) { return at(x + step.x, y + step.y, z).ground; };
  // Lower neighbours first, so that higher ones grow over them.
  std::map<int, std::uint16_t> higher;
  for (const auto& steps : {kSides, kCorners})
    for (int i = 0; i < 4; ++i) {
      const std::uint16_t ground = groundBeside(steps[i]);
      if (kindOf(ground).rank > rank && kindOf(ground).border > 0) higher[kindOf(ground).rank] = ground;
    }
  for (const auto& [_, ground] : higher) {
    const int border = kindOf(ground).border;
    // From the border's first id come four sides, four outer corners and four inner ones. With
    // 200, a higher ground to the north and east gives 200, 201 and the inner corner 208; one that
    // touches only at the north-east gives 204.
    for (int i = 0; i < 4; ++i)
      if (groundBeside(kSides[i]) == ground) stack.push_back({std::uint16_t(border + i), 0, "", {}});
    for (int i = 0; i < 4; ++i) {
      const int sides = (groundBeside(kSides[i]) == ground) + (groundBeside(kSides[(i + 1) % 4]) == ground);
      if (sides == 0 && groundBeside(kCorners[i]) == ground)
        stack.push_back({std::uint16_t(border + 4 + i), 0, "", {}});
      if (sides == 2) stack.push_back({std::uint16_t(border + 8 + i), 0, "", {}});
    }
  }
}

// Builds the stack from the bottom up: ground, borders, wall and door, then the items.
MapStack Canvas::stackOf(int x, int y, int z) {
  const Square square = at(x, y, z);
  MapStack stack;
  if (square.ground != 0) stack.push_back({square.ground, 0, "", {}});
  addBorders(stack, x, y, z);
  if (square.joined != 0) addJoined(stack, x, y, z);
  stack.insert(stack.end(), square.items.begin(), square.items.end());
  return stack;
}

void Canvas::finish(TownMap& map) {
  std::map<std::string, std::uint16_t> known;
  std::vector<int> levels;
  // at() can add to floors_, so the loop goes over a copy of the levels.
  for (const auto& [z, _] : floors_) levels.push_back(z);
  for (int z : levels) {
    MapFloor floor{std::uint8_t(z), {}};
    for (int y = 0; y < height_; ++y)
      for (int x = 0; x < width_; ++x) {
        const MapStack stack = stackOf(x, y, z);
        if (stack.empty()) {
          floor.squares.push_back(0);
          continue;
        }
        OutputMessage bytes;
        writeTo(bytes, stack);
        // Equal stacks have equal bytes and are stored once. Places count from 1, since 0 marks an
        // empty square: place 1 is map.stacks[0]. The place is worked out before the stack is
        // added, so the two agree.
        const auto [place, isNew] = known.emplace(bytes.bytes(), map.stacks.size() + 1);
        if (isNew) map.stacks.push_back(stack);
        floor.squares.push_back(place->second);
      }
    map.floors.push_back(std::move(floor));
  }
}

}  // namespace qn::art
