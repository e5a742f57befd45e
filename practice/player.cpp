/*
 * Turns a kept character into a creature of the running game and back. The constructor takes
 * health, mana, states and worn items out of the record, and character() writes their present
 * values over a copy of it. In between, the stored record still shows them as they were at the
 * start.
 */
#include "practice/player.h"

namespace qn::practice {

// Mana that was not kept begins full. maxMana() reads character_, which must therefore stay
// declared before mana_.
Player::Player(const Character& character, const ThingTypes& types)
    : Creature({.id = character.id,
                .name = character.name,
                .type = CreatureType::Player,
                .vocation = character.vocation,
                .healthPercent = 100,
                .direction = character.direction,
                .outfit = character.outfit,
                .speed = character.speed()},
               character.maxHealth()),
      character_(character),
      mana_(std::min(character.mana.value_or(maxMana()), maxMana())) {
  // A character who left the world dead comes back with full health.
  if (character.health.value_or(0) > 0) health_ = std::min(*character.health, maxHealth_);
  data.healthPercent = healthPercent(health_, maxHealth_);
  restoreStates(character.topics);
  for (const WornItem& each : character.worn)
    if (each.slot != InventorySlot::Other && static_cast<std::size_t>(each.slot) < kSlots)
      worn[static_cast<std::size_t>(each.slot)] = Item::restore(types, each.item);
}

Character Player::character() const {
  Character character = character_;
  character.outfit = data.outfit;
  character.position = position();
  character.direction = data.direction;
  character.health = health_;
  character.mana = mana_;
  character.topics = keptStates();
  // The copy still lists what was worn at the start.
  character.worn.clear();
  for (std::size_t slot = 0; slot < kSlots; ++slot)
    if (worn[slot]) character.worn.push_back({static_cast<InventorySlot>(slot), worn[slot]->kept()});
  return character;
}

// Other exceptions than a Refusal pass on to the caller.
bool Player::attempt(const std::function<void()>& deed) {
  try {
    deed();
    return true;
  } catch (const Refusal& refusal) {
    tell(MessageMode::Failure, refusal.what());
    return false;
  }
}

bool Player::carries(const Item& item) const {
  for (const Ref<Item>& each : worn)
    if (each && each->holds(item)) return true;
  return false;
}

std::int64_t Player::freeCapacity() const {
  // Signed, as the result falls below zero when his things weigh more than he can carry.
  std::int64_t free = std::int64_t{capacity()} * Item::kOunce;
  for (const Ref<Item>& each : worn)
    if (each && each != purse()) free -= each->weight();
  return free;
}

}  // namespace qn::practice
