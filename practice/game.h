#pragma once

#include "engine/protocol/messages/map.h"
#include "practice/game_hooks.h"
#include "practice/land.h"
#include "practice/player.h"
#include "practice/roster.h"
#include "practice/sight.h"

namespace qn::practice {

/// The state that all topics share, such as positions and health. It only changes here, and the players are told of
/// each change.
class Game : public Object, public GameHooks, public TopicStates {
 public:
  /// Without a folder nothing is saved.
  Game(TownMap town, Ref<ThingTypes> types, const DiskFolder& folder = {});

  void destroy() override;

  /// Where the world keeps its files.
  const DiskFolder& folder() const { return folder_; }
  /// All that there are, also those who do not play now.
  Characters& characters() { return characters_; }
  Database& database() const { return *database_; }
  /// Their accounts and present names.
  Roster& roster() { return roster_; }
  /// Until his account's premium time ends; 0 for a free account.
  std::int64_t premiumSecondsOf(const Player& player) const;
  /// Saves the characters who are playing, what they have laid down, and the topics' states of the world.
  void save();

  const Land& land() const { return land_; }
  const std::vector<Ref<Player>>& players() const { return players_; }
  /// None for one who is not in the game.
  Player* playerNamed(std::string_view name) const;
  /// The same for operations of tests: throws.
  Player& player(std::string_view name) const;
  Creature* creature(std::uint32_t id) const;
  Creature* creatureAt(const Position& at) const;
  /// Those that can be seen from a place, row by row.
  std::vector<Ref<Creature>> creaturesInSight(const Position& from) const;
  /// Whether any player sees it.
  bool isSeen(const Position& at) const;
  bool isFree(const Position& at) const { return land_.isWalkable(at) && !creatureAt(at); }

  // Creatures

  /// A number for one that is no character.
  std::uint32_t newId() { return ++lastId_; }
  void enter(const Ref<Creature>& creature, const Position& at);
  void leave(Creature& creature);
  void move(Creature& creature, const Position& to);
  void turn(Creature& creature, Direction direction);
  void setOutfit(Creature& creature, const Outfit& outfit);
  /// Tells all who see it of its skull, shield and emblem anew (see describingCreature).
  void marksChanged(Creature& creature) const;

  // Values: they stay between 0 and their maximum.

  /// Through `hurting`, `hurt` and `killed`. It does nothing to the dead, and shows nothing but the health.
  void damage(Hit hit);
  void heal(Creature& target, std::uint32_t amount, Creature* source = nullptr);
  /// Neither a hit nor a healing. It wakes the dead, and 0 kills.
  void setHealth(Creature& creature, std::int64_t health);
  void setMana(Player& player, std::int64_t mana);
  void setMoney(Player& player, std::uint64_t money);
  /// From the bank. Throws a Refusal when that is not enough.
  void pay(Player& player, std::uint64_t price);
  void setCondition(Player& player, PlayerState condition, bool on);
  /// With the health, mana, capacity and speed that follow from it.
  void setLevel(Player& player, std::uint16_t level);
  /// With the health and mana that follow from them.
  void setPerks(Player& player, const Perks& perks);
  void setSpeed(Player& player, std::uint16_t speed);

  // Items on the map; the topic Belongings moves them anywhere.

  /// One that lies nowhere yet. Throws for an id that the game's data lack.
  Ref<Item> newItem(std::uint16_t id, int count = 1) const;
  /// What clients are told of it.
  ItemData describe(const Item& item) const;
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
  /// All of his values.
  void sendValues(Player& player);
  /// What his account and his surroundings allow him (see describingPlayer).
  void sendInfo(Player& player) const;

 private:
  /// The squares that are seen from a place and not from the other: as they are, or as gone.
  void sendSquares(Player& player, const Position& from, const Position* butNot, bool withThings) const;
  std::vector<ThingData> thingsAt(Player& viewer, const Position& at) const;
  ThingData thingOf(const Item& item) const;
  ThingData thingOf(Player& viewer, Creature& creature) const;
  /// Its place among the things of the square.
  std::uint8_t stackPosition(const Position& at, const Creature& creature) const;
  std::uint8_t stackPosition(const Position& at, std::size_t item) const;
  void stand(Creature& creature, const Position& at);
  void stepOff(Creature& creature);
  void storeHealth(Creature& creature, std::int64_t health);

  DiskFolder folder_;
  KeptFile file_;
  Characters characters_;
  Ref<Database> database_;
  Roster roster_;
  Land land_;
  std::vector<Ref<Player>> players_;
  std::unordered_map<std::uint32_t, Ref<Creature>> creatures_;
  std::unordered_map<Position, std::vector<Creature*>> standing_;  // in the order in which they came
  std::uint32_t lastId_ = 0x40000000;
};

}  // namespace qn::practice
