#pragma once

#include <functional>

#include "engine/game/tile.h"

namespace qn {

/// What the client knows of the map: squares, creatures, and the ways between them. Scripts know it as g_world.
class World : public Object {
  OBJECT(World)
 public:
  static World& the();

  /// None where nothing is known.
  Tile* tile(const Position& position) const;
  /// Every known square of a floor, by rows.
  std::vector<Tile*> tilesOfFloor(int z) const;
  Creature* creature(std::uint32_t id) const;
  const std::vector<Ref<Creature>>& creatures() const;

  /// The creatures that are seen from a place, in a stable order, the character included.
  std::vector<Creature*> spectators(const Position& from, bool allFloors = false) const;
  std::vector<Creature*> spectatorsInRange(const Position& from, bool allFloors, int xRange, int yRange) const;
  /// Rows of "0", "1", and "N", "E", "S", "W" for one facing, the middle cell on the place.
  std::vector<Creature*> spectatorsByPattern(const Position& from, std::string_view pattern, Direction direction) const;

  struct PathOptions {
    bool ignoreLastCreature = false, ignoreCreatures = false, ignoreNonPathable = false, ignoreNonWalkable = false;
    bool ignoreStairs = false, ignoreCost = false, allowUnseen = false, allowOnlyVisibleTiles = false;
  };
  /// The steps to a place, or none. Unseen squares are taken from the explored map.
  std::optional<std::vector<Direction>> findPath(const Position& from, const Position& to, int maxSteps,
                                                 const PathOptions& options = {}) const;
  /// Every square that can be reached: its cost and the step that leads into it.
  struct Reached {
    double cost;
    int direction;  // -1 at the start
    Position before;
  };
  std::unordered_map<Position, Reached> everyPath(const Position& from, int maxDistance, const PathOptions& options,
                                                  std::function<bool(const Position&)> arrived = {}) const;

  bool isSightClear(const Position& from, const Position& to) const;
  int minimapColor(const Position& position) const;
  /// Tiles tell of things that come and go only while this is on.
  void setTileThingSignals(bool on) { tileThingSignals_ = on; }

  /// Hour and minute of the day as the server tells it, and the light that follows.
  int dayMinutes() const { return dayMinutes_; }

  /// For the map view and the minimap: what changed since they last looked.
  Signal<"onTileChange", Tile&> tileChanged;
  Signal<"onTileForgotten", const Position&> tileForgotten;
  Signal<"onMissile", const Position&, const Position&, int> missileFlew;
  Signal<"onEffect", const Position&, int> effectShown;
  Signal<"onAnimatedText", const Position&, const std::string&> textFloated;

 private:
  friend class Session;
  bool tileThingSignals_ = false;
  int dayMinutes_ = 12 * 60;
  struct Private;
  std::unique_ptr<Private> p_;

 public:
  World();
  ~World() override;
};

}  // namespace qn
