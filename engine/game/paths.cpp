#include "engine/game/paths.h"

#include <cmath>

#include "engine/game/approach.h"
#include "engine/game/world.h"

namespace qn {
namespace {

// The search radius around the start, in squares.
constexpr int kFarthest = 255;
// A step costs the ground's speed, but at least this much: the heuristic relies on it.
constexpr int kLeastCost = 100;

// Stairs are looked for no farther than this: the search goes all around.
constexpr int kFarthestStairs = 100;

bool isStairsColor(int minimapColor) { return minimapColor >= 210 && minimapColor <= 213; }

/// As far as the square is known.
bool leadsToOtherFloor(const World& world, const Position& position) {
  if (const Tile* tile = world.tile(position)) return tile->hasFloorChange();
  const auto square = world.exploredMap() ? world.exploredMap()->square(position) : std::nullopt;
  return square && isStairsColor(square->minimapColor);
}

/// Whether this holds for any stairs on the floor, up to two squares from the place. The rope spot below a hole counts
/// too: it has their colour, though nobody walks up there.
template <class Wanted>
bool hasStairsNear(const World& world, const Position& place, int floor, Wanted&& wanted) {
  for (int y = std::max(place.y - 2, 0); y <= place.y + 2; ++y)
    for (int x = std::max(place.x - 2, 0); x <= place.x + 2; ++x) {
      const Position there{static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y),
                           static_cast<std::uint8_t>(floor)};
      if ((isStairsColor(world.minimapColor(there)) || leadsToOtherFloor(world, there)) && wanted(there)) return true;
    }
  return false;
}

/// Whether stairs say by their colour that they lead the other way: 210 up, 211 and 212 down.
bool leadsElsewhere(const World& world, const Position& stairs, int floor) {
  const int color = world.minimapColor(stairs);
  return floor < stairs.z ? color == 211 || color == 212 : color == 210;
}

/// Stairs end at stairs that lead back, up to two squares further on. Where several lie near such an end, it belongs to
/// the nearest of those whose colour says the right way.
bool endsOnFloor(const World& world, const Position& stairs, int floor) {
  return hasStairsNear(world, stairs, floor, [&](const Position& end) {
    if (leadsElsewhere(world, stairs, floor) && leadsElsewhere(world, end, stairs.z)) return false;
    const auto misfit = [&](const Position& start) {
      const int x = start.x - end.x, y = start.y - end.y;
      return std::pair(leadsElsewhere(world, start, floor), x * x + y * y);
    };
    return !hasStairsNear(world, end, stairs.z, [&](const Position& other) { return misfit(other) < misfit(stairs); });
  });
}

constexpr int costOfStep(int ground, Direction direction) {
  return isDiagonal(direction) ? ground * 141 / 100 : ground;
}

/// A bucket queue: one list for each cost, used as a ring, since a step costs less than the number of lists.
class CostQueue {
 public:
  bool isEmpty() const { return count_ == 0; }
  void push(std::uint32_t cost, std::uint32_t square) {
    // A cost below the current one goes into the current bucket.
    lists_[std::max(cost, cost_) % kLists].push_back(square);
    ++count_;
  }
  std::uint32_t pop() {
    while (lists_[cost_ % kLists].empty()) ++cost_;
    std::vector<std::uint32_t>& next = lists_[cost_ % kLists];
    const std::uint32_t square = next.back();
    next.pop_back();
    --count_;
    return square;
  }
  /// Forgets everything and begins with one square.
  void begin(std::uint32_t cost, std::uint32_t square) {
    for (; count_ > 0; ++cost_) {
      count_ -= lists_[cost_ % kLists].size();
      lists_[cost_ % kLists].clear();
    }
    cost_ = cost;
    push(cost, square);
  }

 private:
  static constexpr std::uint32_t kLists = 2048;
  std::array<std::vector<std::uint32_t>, kLists> lists_;
  std::uint32_t cost_ = 0;
  std::size_t count_ = 0;
};

/// What to make of a place out of sight where something stood last that had not always been there.
enum class Shut { Closed, Open };

/// Dijkstra's search over the squares around a start; A* when it has a destination.
class PathSearch {
 public:
  PathSearch(const World& world, const Position& from, int maxSteps, const PathOptions& options, Shut shut,
             const std::optional<Position>& towards = {}, bool seeksStairs = false)
      : world_(world),
        explored_(options.allowOnlyVisibleTiles ? nullptr : world.exploredMap()),
        options_(options),
        shut_(shut),
        from_(from),
        towards_(towards),
        seeksStairs_(seeksStairs),
        maxSteps_(maxSteps),
        reach_(std::clamp(maxSteps, 0, kFarthest) + 1),
        side_(2 * reach_ + 1) {
    for (int d = 0; d < 8; ++d) {
      const auto [dx, dy] = offsetOf(static_cast<Direction>(d));
      neighbours_[d] = dy * side_ + dx;
    }
    // Nodes carry the number of their search, so those of earlier searches need no clearing.
    if (nodes_.size() < static_cast<std::size_t>(side_ * side_)) nodes_.resize(side_ * side_);
    if (++search_ == 0) nodes_.assign(nodes_.size(), Node()), search_ = 1;
    const std::uint32_t start = indexOf(from);
    nodes_[start] = {.search = search_, .direction = Direction::Invalid};
    open_.begin(costLeft(from.x, from.y), start);
    hasMetShut_ = false;
  }

  /// By what was seen last. Only where that gives no way, it goes on through what was free once: a door may be open
  /// again by then, or a magic wall gone.
  template <class Search>
  static auto inTwoTurns(const Search& search) {
    auto found = search(Shut::Closed);
    return found || !hasMetShut_ ? found : search(Shut::Open);
  }

  /// The next square whose best way is known, or none when there is no other.
  std::optional<Position> next() {
    while (!open_.isEmpty()) {
      const std::uint32_t index = open_.pop();
      if (std::exchange(nodes_[index].isSettled, true)) continue;
      const Position here = positionOf(index);
      const bool isEnd = seeksStairs_ && here != from_ && leadsToOtherFloor(world_, here);
      if (nodes_[index].steps < maxSteps_ && !isEnd) lookAround(here, index);
      return here;
    }
    return std::nullopt;
  }

  /// A square to which a way leads.
  struct Reached {
    int cost;             // of the whole way
    Direction direction;  // of its last step; Invalid at the start
    Position before;      // where that began
  };
  Reached reached(const Position& position) const {
    const Node& node = nodes_[indexOf(position)];
    const auto [dx, dy] = offsetOf(node.direction);
    return {static_cast<int>(node.cost),
            node.direction,
            {static_cast<std::uint16_t>(position.x - dx), static_cast<std::uint16_t>(position.y - dy), position.z}};
  }

  /// Whether no way can end there, whatever lies around it.
  bool isClosed(const Position& position) const { return position != from_ && groundOf(position.x, position.y) == 0; }

  std::vector<Direction> pathTo(const Position& position) const {
    std::vector<Direction> path;
    for (Position at = position; at != from_; at = reached(at).before) path.push_back(reached(at).direction);
    std::ranges::reverse(path);
    return path;
  }

 private:
  struct Node {
    std::uint32_t search = 0;
    std::uint32_t cost = 0;    // of the best way so far
    std::uint16_t ground = 0;  // what a step onto it costs; 0: it is closed
    std::uint16_t steps = 0;
    Direction direction{};  // of the last step
    bool isSettled = false;
  };

  std::uint32_t indexOf(const Position& p) const { return (p.y - from_.y + reach_) * side_ + p.x - from_.x + reach_; }
  Position positionOf(std::uint32_t index) const {
    return {static_cast<std::uint16_t>(from_.x - reach_ + static_cast<int>(index) % side_),
            static_cast<std::uint16_t>(from_.y - reach_ + static_cast<int>(index) / side_), from_.z};
  }

  void lookAround(const Position& here, std::uint32_t index) {
    const Node node = nodes_[index];
    for (int d = 0; d < 8; ++d) {
      const std::uint32_t there = index + neighbours_[d];
      Node& next = nodes_[there];
      if (next.search == search_ && next.isSettled) continue;
      const auto direction = static_cast<Direction>(d);
      const auto [dx, dy] = offsetOf(direction);
      const int x = here.x + dx, y = here.y + dy;
      if (next.search != search_) next = {.search = search_, .cost = ~0u, .ground = groundOf(x, y)};
      if (next.ground == 0) continue;
      const std::uint32_t cost = node.cost + costOfStep(next.ground, direction);
      if (cost >= next.cost) continue;
      next.cost = cost;
      next.direction = direction;
      next.steps = static_cast<std::uint16_t>(node.steps + 1);
      open_.push(cost + costLeft(x, y), there);
    }
  }

  /// The heuristic. It overestimates slightly, so a path near the goal goes before others that might be barely shorter.
  std::uint32_t costLeft(int x, int y) const {
    if (!towards_) return 0;
    const int dx = std::abs(x - towards_->x), dy = std::abs(y - towards_->y);
    return (std::max(dx, dy) * kLeastCost +
            std::min(dx, dy) * (costOfStep(kLeastCost, Direction::NorthEast) - kLeastCost)) *
           21 / 20;
  }

  std::uint16_t groundOf(int x, int y) const {
    // The outermost squares count as blocked, and so does the edge of the world.
    if (std::abs(x - from_.x) >= reach_ || std::abs(y - from_.y) >= reach_) return 0;
    if (x < 0 || y < 0 || x >= 0xFFFF || y > 0xFFFF) return 0;
    const Position position{static_cast<std::uint16_t>(x), static_cast<std::uint16_t>(y), from_.z};
    if (options_.maxDistanceFrom &&
        stepsBetween(options_.maxDistanceFrom->first, position) > options_.maxDistanceFrom->second)
      return 0;
    const bool isLast = options_.destination == position;
    if (const Tile* tile = world_.tile(position)) {
      const bool ignoreCreatures = options_.ignoreCreatures || (isLast && options_.ignoreLastCreature);
      if (!ignoreCreatures && tile->isTakenByOthers()) return 0;
      return costOf(tile->isWalkable(true), tile->isPathable(), tile->hasFloorChange(), tile->groundSpeed(), isLast);
    }
    if (const auto square = explored_ ? explored_->square(position) : std::nullopt) {
      const bool isShut = !square->isWalkable && square->wasFree, isOpen = isShut && shut_ == Shut::Open;
      hasMetShut_ |= isShut;
      return costOf(square->isWalkable || isOpen, square->isPathable || isOpen, isStairsColor(square->minimapColor),
                    square->groundSpeed, isLast);
    }
    return options_.allowUnseen ? kDefaultGroundSpeed : 0;
  }

  std::uint16_t costOf(bool isWalkable, bool isPathable, bool changesFloor, int groundSpeed, bool isLast) const {
    if (!isWalkable && !options_.ignoreNonWalkable) return 0;
    if (!isPathable && !options_.ignoreNonPathable && !isLast) return 0;
    if (changesFloor && !options_.ignoreStairs && !isLast && !seeksStairs_) return 0;
    if (options_.ignoreCost) return kLeastCost;
    return static_cast<std::uint16_t>(
        std::clamp(groundSpeed > 0 ? groundSpeed : kDefaultGroundSpeed, kLeastCost, 1000));
  }

  const World& world_;
  const ExploredMap* explored_;
  const PathOptions& options_;
  const Shut shut_;
  const Position from_;
  const std::optional<Position> towards_;
  const bool seeksStairs_;             // they can be reached, but not crossed
  const int maxSteps_, reach_, side_;  // the window reaches one square beyond the ways
  std::array<int, 8> neighbours_;

  // Kept from one search to the next.
  static inline CostQueue open_;
  static inline std::vector<Node> nodes_;
  static inline std::uint32_t search_ = 0;
  static inline bool hasMetShut_ = false;
};

}  // namespace

std::optional<std::vector<Direction>> World::findPath(const Position& from, const Position& to, int maxSteps,
                                                      const PathOptions& options) const {
  if (from.z != to.z || !from.isOnMap()) return std::nullopt;
  PathOptions toThere = options;
  toThere.destination = to;
  return PathSearch::inTwoTurns([&](Shut shut) -> std::optional<std::vector<Direction>> {
    PathSearch search(*this, from, maxSteps, toThere, shut, to);
    for (auto reached = search.next(); reached; reached = search.next())
      if (*reached == to) return search.pathTo(to);
    return std::nullopt;
  });
}

std::optional<std::vector<Direction>> World::findStairs(const Position& from, const Position& to) const {
  if (from.z == to.z || !from.isOnMap()) return std::nullopt;
  const PathOptions options;
  const int floor = from.z + (to.z > from.z ? 1 : -1);
  return PathSearch::inTwoTurns([&](Shut shut) {
    PathSearch search(*this, from, kFarthestStairs, options, shut, {}, true);
    std::optional<Position> best;
    int leastCost = 0;  // cost so far plus the straight-line estimate to the destination
    for (auto here = search.next(); here; here = search.next()) {
      const int cost = search.reached(*here).cost;
      if (best && cost >= leastCost) break;
      if (*here == from || !leadsToOtherFloor(*this, *here) || !endsOnFloor(*this, *here, floor)) continue;
      const int whole = cost + stepsBetween(*here, to) * kLeastCost;
      if (!best || whole < leastCost) best = here, leastCost = whole;
    }
    return best ? std::optional(search.pathTo(*best)) : std::nullopt;
  });
}

Approach Approach::fromScript(const Record& parameters) {
  Approach approach;
  PathOptions& path = approach.options;
  boost::mp11::mp_for_each<boost::describe::describe_members<PathOptions, boost::describe::mod_public>>(
      [&](auto member) {
        const Value& value = parameters.get(member.name);
        if constexpr (std::is_same_v<decltype(path.*member.pointer), bool&>)
          path.*member.pointer = value.isNumber() ? value.number() != 0 : value.isTrue();
      });
  if (const Value& to = parameters.get("destination"); to.isText()) path.destination = Position::parse(to.text());
  if (const Value& area = parameters.get("maxDistanceFrom"); area.isText()) {
    const auto parts = split(area.text(), ',');
    path.maxDistanceFrom = {Position::parse(area.text()), static_cast<int>(toNumber(parts.back()).value_or(0))};
  }
  const auto either = [&](const char* name, const char* other) -> const Value& {
    return parameters.get(parameters.has(name) ? name : other);
  };
  const Value &least = either("marginMin", "minMargin"), &most = either("marginMax", "maxMargin");
  if (least.isNumber() && most.isNumber()) approach.margins = {fromValue<int>(least), fromValue<int>(most)};
  if (const Value& precision = parameters.get("precision"); precision.isNumber())
    approach.precision = fromValue<int>(std::floor(precision.number()));
  return approach;
}

std::optional<std::vector<Direction>> findApproach(const Position& from, const Position& to, int maxSteps,
                                                   const Approach& approach) {
  if (from.z != to.z || !from.isOnMap()) return std::nullopt;
  PathOptions options = approach.options;
  options.destination = to;
  return PathSearch::inTwoTurns([&](Shut shut) -> std::optional<std::vector<Direction>> {
    PathSearch search(world(), from, maxSteps, options, shut);

    // An end of a lower rank is better at any cost: the destination itself has 0, and so has all between the margins.
    const auto [least, most] = approach.margins.value_or(std::pair(0, std::max(approach.precision, 0)));
    const int bestRank = !approach.margins && search.isClosed(to) ? 1 : 0;
    if (least > most || bestRank > most || stepsBetween(from, to) - std::int64_t{most} > maxSteps) return std::nullopt;
    struct End {
      int rank, cost;
      std::uint16_t x, y;
      auto operator<=>(const End&) const = default;
    };
    std::optional<End> best;
    for (auto here = search.next(); here; here = search.next()) {
      if (best && best->rank == bestRank && search.reached(*here).cost > best->cost) break;
      const int distance = stepsBetween(*here, to);
      if (distance < least || distance > most) continue;
      const End end{approach.margins ? 0 : distance, search.reached(*here).cost, here->x, here->y};
      if (!best || end < *best) best = end;
    }
    return best ? std::optional(search.pathTo({best->x, best->y, from.z})) : std::nullopt;
  });
}

Record World::everyPath(const Position& from, int maxDistance, const Value& options) const {
  const Value given = options.plain();
  const PathOptions path = Approach::fromScript(given.record()).options;
  // With margins, the search must go on beyond the destination.
  const bool goesOn = given.record().has("marginMin") || given.record().has("minMargin");

  Record all;
  if (!from.isOnMap()) return all;
  PathSearch search(*this, from, maxDistance, path, Shut::Closed);
  for (auto here = search.next(); here; here = search.next()) {
    const auto [cost, direction, before] = search.reached(*here);
    const bool isStart = direction == Direction::Invalid;
    all.append(here->text(),
               List{cost, 0, isStart ? -1 : static_cast<int>(direction), isStart ? std::string() : before.text()});
    if (here == path.destination && !goesOn) break;
  }
  return all;
}

}  // namespace qn
