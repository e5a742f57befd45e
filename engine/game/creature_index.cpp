/*
 * Keeps the positions of creatures in blocks of eight beside a list of pointers, so that a range
 * search compares plain numbers and follows no pointer. A creature's slot_ ties the two together:
 * slot 10 is lane 2 of block 1. Removal leaves a gap instead of shifting the others, so their
 * slots stay valid. A later add() closes the gaps once they exceed half of the list, and only then
 * do slots change.
 */
#include "engine/game/creature_index.h"

#include <bit>

namespace qn {

void CreatureIndex::setPlace(std::size_t slot, const Position& position) {
  Places& eight = places_[slot / 8];
  eight.x[slot % 8] = position.x;
  eight.y[slot % 8] = position.y;
  eight.z[slot % 8] = position.z;
}

void CreatureIndex::add(Creature& creature, const Position& position) {
  // This comes before the new slot is chosen, since closing the gaps renumbers the creatures.
  if (gaps_ > creatures_.size() / 2) closeGaps();
  creature.slot_ = creatures_.size();
  creatures_.push_back(&creature);
  // Slots 0, 8, 16 and so on open a new block, whose unused lanes lie on kNowhere.
  if (creature.slot_ % 8 == 0) places_.emplace_back();
  setPlace(creature.slot_, position);
}

// Needs a creature that is in the index. Its slot_ stays as it was, so move() must not follow
// until it is added again: that would bring the null pointer back into a range.
void CreatureIndex::remove(Creature& creature) {
  creatures_[creature.slot_] = nullptr;
  places_[creature.slot_ / 8].z[creature.slot_ % 8] = kNowhere;
  ++gaps_;
}

void CreatureIndex::closeGaps() {
  const std::vector<Creature*> creatures = all();
  creatures_.clear();
  places_.clear();
  // With no gaps counted, the calls of add() below cannot lead back here.
  gaps_ = 0;
  for (Creature* creature : creatures) add(*creature, creature->position());
}

std::vector<Creature*> CreatureIndex::all() const {
  std::vector<Creature*> creatures = creatures_;
  std::erase(creatures, nullptr);
  return creatures;
}

std::vector<Creature*> CreatureIndex::inRange(const Position& lowest, const Position& highest) const {
  // From 100 to 110 the width is 10: an x of 110 gives 10 and passes, 99 wraps to 65535 and fails.
  // The highest corner must not lie below the lowest, or the width itself wraps.
  const auto width = static_cast<std::uint16_t>(highest.x - lowest.x);
  const auto height = static_cast<std::uint16_t>(highest.y - lowest.y);
  const auto floors = static_cast<std::uint16_t>(highest.z - lowest.z);
  std::vector<Creature*> found;
  for (std::size_t i = 0; i < places_.size(); ++i) {
    // One unsigned comparison checks both bounds: a value below the range wraps around.
    const Places& eight = places_[i];
    const auto inside = (eight.x - lowest.x <= width) & (eight.y - lowest.y <= height) & (eight.z - lowest.z <= floors);
    // A matching lane has all its bits set, so two zero halves rule out the whole block at once.
    const auto halves = std::bit_cast<std::array<std::uint64_t, 2>>(inside);
    if ((halves[0] | halves[1]) == 0) continue;
    for (int lane = 0; lane < 8; ++lane)
      if (inside[lane]) found.push_back(creatures_[i * 8 + lane]);
  }
  return found;
}

}  // namespace qn
