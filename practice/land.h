#pragma once

#include <unordered_map>

#include "practice/item.h"
#include "practice/map_file.h"

namespace qn::practice {

/// What lies on a square and is no fixed part of the town, and its chests with what is in them.
struct LaidItems {
  Position at;
  std::vector<KeptItem> items;  // from the ground up
};
DESCRIBE(LaidItems, at, items)

/// The map with what lies on it. Creatures stand elsewhere: see Game.
///
/// Copy on write: equal squares share their items until one of them is changed.
class Land {
 public:
  using Square = std::vector<Ref<Item>>;  // from the ground up

  Land(TownMap town, Ref<ThingTypes> types);
  Land(const Land&) = delete;

  const TownMap& town() const { return town_; }
  const ThingTypes& types() const { return *types_; }

  /// None where nothing is.
  const Square* square(const Position& at) const;
  /// The same with items of its own, which may be changed.
  Square* ownSquare(const Position& at);
  /// Puts an item on top of its kind and gives its place in the square.
  std::size_t add(const Position& at, const Ref<Item>& item);
  /// The square on which an item lies, if it has been changed.
  std::optional<Position> positionOf(const Item& item) const;
  /// The squares on which this is different from the map, and the way to make them so again.
  std::vector<LaidItems> laidItems() const;
  void lay(const std::vector<LaidItems>& laid);
  /// How many of the items are drawn below creatures: those stand on them.
  static std::size_t belowCreatures(const Square& square);

  bool isWalkable(const Position& at) const;
  /// Whether an item can be thrown there: also onto tables, but not into walls or water.
  bool canHoldItems(const Position& at) const;
  /// Whether nobody fights there.
  bool isProtected(const Position& at) const;
  int groundSpeed(const Position& at) const;
  bool isSightClear(const Position& from, const Position& to) const;
  /// Where one comes who steps on stairs, or uses a ladder.
  std::optional<Position> passage(const Position& from, bool isUsed) const;

 private:
  const Square* mapSquare(const Position& at) const;

  TownMap town_;
  Ref<ThingTypes> types_;
  std::vector<Square> shared_;  // by the numbers of the town's stacks, less one
  std::unordered_map<Position, Square> own_;
  std::unordered_map<Position, const MapPassage*> passages_;
};

}  // namespace qn::practice
