#pragma once

#include "engine/base/object.h"
#include "practice/map_file.h"
#include "practice/topic_states.h"

namespace qn::practice {

class Player;

/// Anybody in the world. Where it stands, how it fares, and who is told of that, is up to Game.
class Creature : public Object, public TopicStates {
 public:
  /// It begins with the share of its health that the data say.
  explicit Creature(CreatureData data, std::uint32_t maxHealth = 100)
      : data(std::move(data)),
        health_(static_cast<std::uint32_t>(std::uint64_t{maxHealth} * this->data.healthPercent / 100)),
        maxHealth_(maxHealth) {}

  std::uint32_t id() const { return data.id; }
  const std::string& name() const { return data.name; }
  const Position& position() const { return position_; }
  std::uint32_t health() const { return health_; }
  std::uint32_t maxHealth() const { return maxHealth_; }
  /// Itself, when somebody plays it.
  virtual Player* player() { return nullptr; }

  CreatureData data;  // as clients see it

  // What the town says of an inhabitant; none for others.
  const MapCitizen* citizen = nullptr;
  const MapMonster* monster = nullptr;
  const MapSpawn* spawn = nullptr;

 private:
  friend class Game;
  friend class Player;
  Position position_;
  std::uint32_t health_, maxHealth_;
};

/// 0 only for the dead.
inline std::uint8_t healthPercent(std::uint64_t health, std::uint64_t maximum) {
  return static_cast<std::uint8_t>(maximum > 0 ? (health * 100 + maximum - 1) / maximum : 0);
}

}  // namespace qn::practice
