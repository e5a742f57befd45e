#pragma once

#include "engine/protocol/messages/map.h"
#include "practice/land.h"
#include "practice/player.h"
#include "practice/sight.h"

namespace qn::practice {

/// Who stands where, and what each player is told of it: everything that changes on the map changes here.
class Game : public Object {
 public:
  Game(TownMap town, Ref<ThingTypes> types) : land_(std::move(town), std::move(types)) {}

  const Land& land() const { return land_; }
  const std::vector<Ref<Player>>& players() const { return players_; }
  /// None for one who is not in the game.
  Player* playerNamed(std::string_view name) const;
  Creature* creature(std::uint32_t id) const;
  Creature* creatureAt(const Position& at) const;
  bool isFree(const Position& at) const { return land_.isWalkable(at) && !creatureAt(at); }

  // Creatures

  /// A number for one that is no character.
  std::uint32_t newId() { return ++lastId_; }
  void enter(const Ref<Creature>& creature, const Position& at);
  void leave(Creature& creature);
  void move(Creature& creature, const Position& to);
  void turn(Creature& creature, Direction direction);
  /// Runs after a player has come to another square.
  std::function<void(Player&)> onPlayerMoved;

  // Items

  /// The square with items that a player may reach for; none where nothing is.
  Land::Square* reach(const Position& at) { return land_.ownSquare(at); }
  void addItem(const Position& at, const Ref<Item>& item);
  void removeItem(const Position& at, const Item& item);
  /// It became another type or another number of pieces.
  void itemChanged(const Position& at, const Item& item);

  // Messages

  /// To every player who sees the place.
  template <class T>
  void tell(const Position& at, const T& message) const {
    for (const Ref<Player>& player : players_)
      if (sees(player->position(), at)) player->send(message);
  }
  /// The whole map around a player, for a client that knows nothing yet.
  void sendMap(Player& player) const { sendSquares(player, player.position(), nullptr, true); }

 private:
  /// The squares that are seen from a place and not from the other: as they are, or as gone.
  void sendSquares(Player& player, const Position& from, const Position* butNot, bool withThings) const;
  std::vector<ThingData> thingsAt(const Position& at) const;
  /// Its place among the things of the square.
  std::uint8_t stackPosition(const Position& at, const Creature& creature) const;
  std::uint8_t stackPosition(const Position& at, std::size_t item) const;
  void stand(Creature& creature, const Position& at);
  void stepOff(Creature& creature);

  Land land_;
  std::vector<Ref<Player>> players_;
  std::unordered_map<std::uint32_t, Ref<Creature>> creatures_;
  std::unordered_map<Position, std::vector<Creature*>> standing_;  // in the order in which they came
  std::uint32_t lastId_ = 0x40000000;
};

}  // namespace qn::practice
