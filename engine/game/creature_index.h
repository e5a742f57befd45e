#pragma once

#include <cstdint>
#include <vector>

#include "engine/game/creature.h"

namespace qn {

/// The creatures on the map in the order of their appearance. Their positions are stored contiguously, so that a range
/// search compares eight at once and touches only the creatures that it finds.
class CreatureIndex {
 public:
  void add(Creature& creature, const Position& position);
  void move(const Creature& creature, const Position& position) { setPlace(creature.slot_, position); }
  void remove(Creature& creature);

  std::vector<Creature*> all() const;
  /// Both corners belong to the range.
  std::vector<Creature*> inRange(const Position& lowest, const Position& highest) const;

 private:
  using Eight = std::uint16_t __attribute__((vector_size(16)));
  struct Places {
    Eight x{}, y{}, z = Eight{} + kNowhere;
  };
  static constexpr std::uint16_t kNowhere = 0xFFFF;  // no floor

  void setPlace(std::size_t slot, const Position& position);
  void closeGaps();

  std::vector<Places> places_;
  std::vector<Creature*> creatures_;  // null where a creature was removed
  std::size_t gaps_ = 0;
};

}  // namespace qn
