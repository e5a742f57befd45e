#include "practice/player.h"

#include <cmath>

#include "engine/protocol/messages/containers.h"
#include "engine/protocol/messages/map.h"
#include "engine/protocol/messages/player.h"
#include "engine/protocol/messages/session.h"

namespace qn::practice {

constexpr std::uint32_t kHundredths = 100;
constexpr std::uint16_t kFullStamina = 42 * 60;  // minutes
constexpr std::uint8_t kSoul = 100;
constexpr std::uint16_t kBeginnersSkill = 10;

Player::Player(const Character& character, const ThingTypes& types)
    : Creature({.id = character.id(),
                .name = character.name,
                .type = CreatureType::Player,
                .vocation = character.vocation,
                .healthPercent = 100,
                .direction = character.direction,
                .outfit = character.outfit,
                .speed = character.speed()}),
      character_(character) {
  for (const WornItem& each : character.worn)
    if (each.slot != InventorySlot::Other && static_cast<std::size_t>(each.slot) < kSlots)
      worn[static_cast<std::size_t>(each.slot)] = Item::restore(types, each.item);
}

Character Player::character() const {
  Character character = character_;
  character.outfit = data.outfit;
  character.position = position();
  character.direction = data.direction;
  character.worn.clear();
  for (std::size_t slot = 0; slot < kSlots; ++slot)
    if (worn[slot]) character.worn.push_back({static_cast<InventorySlot>(slot), worn[slot]->kept()});
  return character;
}

bool Player::carries(const Item& item) const {
  for (const Ref<Item>& each : worn)
    if (each && each->holds(item)) return true;
  return false;
}

std::int64_t Player::freeCapacity() const {
  std::int64_t free = std::int64_t{character_.capacity()} * kHundredths;
  for (const Ref<Item>& each : worn)
    if (each) free -= each->weight();
  return free;
}

void Player::sendCarried() {
  send(event::FreeCapacityChange{static_cast<double>(freeCapacity()) / kHundredths});
  std::map<std::uint16_t, std::uint32_t> counts;
  const auto count = [&](const auto& self, const Item& item) -> void {
    counts[item.id()] += static_cast<std::uint32_t>(item.isStackable() ? item.count() : 1);
    for (const Ref<Item>& inside : item.contents()) self(self, *inside);
  };
  for (const Ref<Item>& each : worn)
    if (each) count(count, *each);
  event::UpdateInventoryItems carried;
  for (const auto& [id, pieces] : counts) carried.carried.push_back({id, 0, pieces});
  send(carried);
}

void Player::sendTime(int minute) {
  send(event::ChangeWorldTime{static_cast<std::uint8_t>(minute / 60), static_cast<std::uint8_t>(minute % 60)});
}

void Player::sendStatus() {
  send(event::PlayerInfo{.premium = true});
  send(event::VocationChange{character_.vocation});
  send(event::ExperienceChange{character_.experience()});
  send(event::LevelChange{character_.level, 0});
  send(event::HealthChange{character_.health(), character_.health()});
  send(event::ManaChange{character_.mana(), character_.mana()});
  send(event::SoulChange{kSoul});
  send(event::StaminaChange{kFullStamina});
  send(event::SpeedChange{data.speed});
  send(event::BaseSpeedChange{data.speed});
  send(event::MagicLevelChange{0, 0});
  send(event::BaseMagicLevelChange{0});
  for (auto skill = Skill::Fist; skill <= Skill::Fishing; skill = static_cast<Skill>(static_cast<int>(skill) + 1)) {
    send(event::SkillChange{skill, kBeginnersSkill, 0});
    send(event::BaseSkillChange{skill, kBeginnersSkill});
  }
  send(event::TotalCapacityChange{character_.capacity()});
  send(event::BaseCapacityChange{character_.capacity()});
  for (std::size_t slot = 0; slot < kSlots; ++slot)
    if (worn[slot]) send(event::InventoryChange{static_cast<InventorySlot>(slot), worn[slot]->data()});
  sendCarried();
}

}  // namespace qn::practice
