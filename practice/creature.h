#pragma once

#include "engine/base/object.h"
#include "engine/protocol/records.h"

namespace qn::practice {

class Player;

/// Anybody in the world. Where it stands, and who sees it, is up to Game.
class Creature : public Object {
 public:
  explicit Creature(CreatureData data) : data(std::move(data)) {}

  std::uint32_t id() const { return data.id; }
  const Position& position() const { return position_; }
  /// Itself, when somebody plays it.
  virtual Player* player() { return nullptr; }

  CreatureData data;  // as clients see it

 private:
  friend class Game;
  Position position_;
};

}  // namespace qn::practice
