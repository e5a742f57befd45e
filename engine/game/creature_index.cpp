#include "engine/game/creature_index.h"

namespace qn {

void CreatureIndex::add(Creature& creature, const Position& position) {
  if (gaps_ > creatures_.size() / 2) close();
  creature.slot_ = creatures_.size();
  creatures_.push_back(&creature);
  places_.push_back(pack(position));
}

void CreatureIndex::remove(Creature& creature) {
  creatures_[creature.slot_] = nullptr;
  places_[creature.slot_] = kEmpty;
  ++gaps_;
}

void CreatureIndex::close() {
  std::erase(creatures_, nullptr);
  std::erase(places_, kEmpty);
  for (std::size_t i = 0; i < creatures_.size(); ++i) creatures_[i]->slot_ = i;
  gaps_ = 0;
}

std::vector<Creature*> CreatureIndex::all() const {
  std::vector<Creature*> creatures = creatures_;
  std::erase(creatures, nullptr);
  return creatures;
}

std::vector<Creature*> CreatureIndex::inRange(const Position& lowest, const Position& highest) const {
  const std::uint64_t low = pack(lowest), high = pack(highest) | kSpare;
  std::vector<Creature*> found;
  for (std::size_t i = 0; i < places_.size(); ++i)
    if ((((places_[i] | kSpare) - low) & (high - places_[i]) & kSpare) == kSpare) found.push_back(creatures_[i]);
  return found;
}

}  // namespace qn
