#pragma once

#include <deque>

#include "engine/game/creature_index.h"
#include "engine/game/local_player.h"
#include "engine/game/paths.h"
#include "engine/game/tile_map.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/map.h"

namespace qn {

/// What the client knows of the map: squares, creatures, and the ways between them. Scripts know it as g_world.
class World : public Object {
  OBJECT(World)
 public:
  static World& the();

  /// None where nothing is known.
  Tile* tile(const Position& position) const { return tiles_.find(position); }
  /// Every known square of a floor, by rows.
  std::vector<Tile*> tilesOfFloor(int z) const { return tiles_.ofFloor(z); }
  /// None for one that is not on the map.
  Creature* creature(std::uint32_t id) const;
  /// In the order of their appearance, as everywhere below.
  std::vector<Creature*> creatures() const { return present_.all(); }
  /// The one that is played, or none.
  LocalPlayer* character() const { return character_.get(); }

  /// The creatures that are seen from a place, the character included.
  std::vector<Creature*> spectators(const Position& from, bool allFloors = false) const;
  std::vector<Creature*> spectatorsInRange(const Position& from, bool allFloors, int xRange, int yRange) const;
  /// Rows of "0", "1", and "N", "E", "S", "W" for one facing, the middle cell on the place.
  std::vector<Creature*> spectatorsByPattern(const Position& from, std::string_view pattern, Direction direction) const;

  /// The steps to a place on the same floor, or none.
  std::optional<std::vector<Direction>> findPath(const Position& from, const Position& to, int maxSteps,
                                                 const PathOptions& options = {}) const;
  /// The steps onto stairs nearby that lead towards a place on another floor, or none.
  std::optional<std::vector<Direction>> findStairs(const Position& from, const Position& to) const;
  /// For scripts, who name places as texts: every square that can be reached, up to the destination if there is one.
  /// "x,y,z" leads to {cost, 0, direction of the last step, place before}.
  Record everyPath(const Position& from, int maxDistance, const Value& options) const;

  bool isSightClear(const Position& from, const Position& to) const;
  /// 0 where nothing is known.
  int minimapColor(const Position& position) const;
  /// The source of paths and colours for squares that are out of sight.
  void setExploredMap(ExploredMap* map) { explored_ = map; }
  ExploredMap* exploredMap() const { return explored_.get(); }
  /// Tiles tell of things that come and go only while this is on.
  void setTileThingSignals(bool on) { tileThingSignals_ = on; }

  /// Minutes of the day as the server tells it.
  int dayMinutes() const { return dayMinutes_; }

  /// Forgets everything; the next game is played by this character.
  void begin(Ref<LocalPlayer> character);
  /// Also finds one that is out of sight now.
  Creature* knownCreature(std::uint32_t id) const;
  /// Of a summon its master, if he is known; of anybody else, himself.
  const Creature& masterOrSelf(const Creature& creature) const;

  // The server's messages. One about an unknown square or creature is logged and ignored.

  void on(const event::MapTiles& map);
  void on(const event::AddThing& added);
  void on(const event::RemoveThing& removed);
  void on(const event::CreatureMove& move);
  void on(const event::Teleport& teleport);
  void on(const event::Turn& turn);
  void on(const event::CreatureHealthPercentChange& change);
  void on(const event::CreatureOutfitChange& change);
  void on(const event::CreatureSpeedChange& change);
  void on(const event::SkullChange& change);
  void on(const event::ShieldChange& change);
  void on(const event::EmblemChange& change);
  void on(const event::TypeChange& change);
  void on(const event::IconChange& change);
  void on(const event::IconsChange& change);
  void on(const event::Missle& missile) { missileFlew(missile); }
  void on(const event::AnimatedText& text);
  void on(const event::Talk& talk);
  void on(const event::ChangeWorldTime& time) { dayMinutes_ = time.hour * 60 + time.minute; }

  /// For the map view and the minimap: what changed since they last looked. Creatures that come and go change nothing.
  Signal<"onTileChange", Tile&> tileChanged;
  Signal<"onTileForgotten", const Position&> tileForgotten;
  Signal<"onEffect", const Position&, int, EffectSource> effectShown;

  // For scripts. The thing is who speaks, or what stands highest where a number rises.
  Signal<"onMissle", const event::Missle&> missileFlew;
  Signal<"onAnimatedText", Thing*, const std::string&> textRose;
  Signal<"onStaticText", Thing*, const std::string&> spoken;

 private:
  void setSquare(const Position& position, const std::vector<ThingData>& things);
  void forget(Tile& tile);
  Ref<Creature> creatureOf(const CreatureData& data);
  /// To a square that is not known: out of sight.
  void moveCreature(Creature& creature, const Position& to);
  struct Arrival {
    Ref<Creature> creature;
    Ref<Tile> from, to;  // from none: it was out of sight
    bool isStep;
  };
  /// Without a place in the stack it stands on top of its kind.
  Arrival put(Creature& creature, Tile& tile, std::optional<std::size_t> stackPosition = {});
  void tellOf(const Arrival& arrival);
  void leave(Creature& creature);
  template <class Signal>
  void tell(const Signal& signal, Tile& tile, Thing& thing) const {
    if (tileThingSignals_) signal(tile, thing);
  }
  template <class Change>
  void change(std::uint32_t creature, Change&& change);

  TileMap tiles_;
  CreatureIndex present_;
  std::unordered_map<std::uint32_t, Ref<Creature>> known_;
  std::deque<std::uint32_t> gone_;  // the creatures that left most recently; they keep their objects if they return
  Ref<LocalPlayer> character_;
  Weak<ExploredMap> explored_;
  bool tileThingSignals_ = false;
  int dayMinutes_ = 12 * 60;
};

inline World& world() { return World::the(); }

}  // namespace qn
