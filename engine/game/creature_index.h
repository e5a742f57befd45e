#pragma once

#include <cstdint>
#include <vector>

#include "engine/game/creature.h"

namespace qn {

/// The creatures on the map in the order of their appearance. Their places lie side by side in one number each, so that
/// a search among thousands looks at none of them.
class CreatureIndex {
 public:
  void add(Creature& creature, const Position& position);
  void move(const Creature& creature, const Position& position) { places_[creature.slot_] = pack(position); }
  void remove(Creature& creature);

  std::vector<Creature*> all() const;
  /// Both corners belong to the range.
  std::vector<Creature*> inRange(const Position& lowest, const Position& highest) const;

 private:
  // Above each coordinate a bit stays free: it takes the borrow when one number is subtracted from another.
  static constexpr std::uint64_t kSpare = 1ull << 16 | 1ull << 33 | 1ull << 42;
  static constexpr std::uint64_t kEmpty = 255ull << 34;  // on no floor
  static std::uint64_t pack(const Position& p) { return p.y | std::uint64_t(p.x) << 17 | std::uint64_t(p.z) << 34; }
  void close();

  std::vector<std::uint64_t> places_;
  std::vector<Creature*> creatures_;  // none in the gaps that the gone leave
  std::size_t gaps_ = 0;
};

}  // namespace qn
