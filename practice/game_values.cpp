// Health, mana, money and the other values that all topics share: each has one setter, which tells the clients.

#include "engine/base/clock.h"
#include "engine/protocol/messages/player.h"
#include "practice/game.h"

namespace qn::practice {

namespace {

// The value is signed and wider than the result, so callers may pass a sum outside the range: with
// a maximum of 100, -5 becomes 0 and 130 becomes 100.
std::uint32_t within(std::int64_t value, std::uint32_t maximum) {
  return static_cast<std::uint32_t>(std::clamp<std::int64_t>(value, 0, maximum));
}

}  // namespace

// Raises no hook, so the callers decide whether this was a death. The creature's own player gets
// the exact numbers each time, while those around get a percentage, and only when it has changed.
void Game::storeHealth(Creature& creature, std::int64_t health) {
  creature.health_ = within(health, creature.maxHealth_);
  if (Player* player = creature.player()) player->send(event::HealthChange{creature.health_, creature.maxHealth_});
  const std::uint8_t percent = healthPercent(creature.health_, creature.maxHealth_);
  if (std::exchange(creature.data.healthPercent, percent) != percent)
    tell(creature.position(), event::CreatureHealthPercentChange{creature.id(), percent});
}

void Game::setHealth(Creature& creature, std::int64_t health) {
  if (creature.isDestroyed()) return;
  // Read before the change, so that setting 0 on one already at 0 does not raise killed again.
  const bool wasAlive = creature.health_ > 0;
  storeHealth(creature, health);
  if (wasAlive && creature.health_ == 0) killed(creature, nullptr);
}

void Game::damage(Hit hit) {
  CallStack stack;
  Creature& target = hit.target;
  const auto isGone = [&] { return target.isDestroyed() || target.health_ == 0; };
  // Handlers may lower the amount in this copy of the hit. They may also kill or destroy the
  // target, hence the second check.
  if (!isGone()) hurting(hit);
  if (isGone()) return;
  // With 30 health left, a hit of 50 becomes 30: the subtraction below cannot wrap around, and
  // hurt reports the real loss.
  hit.amount = std::min(hit.amount, target.health_);
  storeHealth(target, target.health_ - hit.amount);
  const bool isDeadly = target.health_ == 0;
  hurt(hit);
  // A hurt handler may have healed or destroyed the target. If it dealt the deadly blow itself
  // through damage, that inner call has raised killed already, and isDeadly keeps this one from
  // repeating it.
  if (isDeadly && target.health_ == 0 && !target.isDestroyed()) killed(target, hit.source);
}

void Game::heal(Creature& target, std::uint32_t amount, Creature* source) {
  if (target.isDestroyed() || target.health_ == 0) return;
  // At 90 of 100, healing by 30 counts as 10. At full health it is 0, and healed is raised all the
  // same.
  amount = std::min(amount, target.maxHealth_ - target.health_);
  storeHealth(target, target.health_ + amount);
  healed({target, amount, source, CombatElement::Healing});
}

void Game::setMana(Player& player, std::int64_t mana) {
  player.mana_ = within(mana, player.maxMana());
  player.send(event::ManaChange{player.mana_, player.maxMana()});
}

void Game::setMoney(Player& player, std::uint64_t money) {
  player.character_.money = money;
  player.send(event::ResourcesBalanceChange{money, ResourceType::BankBalance});
}

void Game::pay(Player& player, std::uint64_t price) {
  // Must come before the unsigned subtraction, which would otherwise wrap around to a huge
  // balance. Nothing has changed yet when this throws.
  if (price > player.money()) throw Refusal("You do not have enough money.");
  setMoney(player, player.money() - price);
}

void Game::setCondition(Player& player, PlayerState condition, bool on) {
  const auto bits = static_cast<std::uint64_t>(condition);
  const std::uint64_t all = on ? player.conditions_ | bits : player.conditions_ & ~bits;
  // The client gets the whole set of bits, not just the changed one, and nothing when the set
  // stays the same.
  if (std::exchange(player.conditions_, all) != all) player.send(event::StatesChange{all});
}

void Game::setLevel(Player& player, std::uint16_t level) {
  const std::uint16_t before = player.level();
  // Taken before the level moves the base speed. With base 120 and speed 150 it is 30, so a new
  // base of 125 gives 155; it is negative for one who is slowed.
  const int bonus = player.data.speed - player.baseSpeed();
  player.character_.level = std::max<std::uint16_t>(level, 1);
  if (player.level() == before) return;
  player.data.speed = static_cast<std::uint16_t>(std::max(player.baseSpeed() + bonus, 1));
  sendValues(player);
  levelChanged(player, before);
}

void Game::setPerks(Player& player, const Perks& perks) {
  player.character_.perks = perks;
  player.maxHealth_ = player.character_.maxHealth();
  storeHealth(player, player.health());
  setMana(player, player.mana());
}

void Game::setSpeed(Player& player, std::uint16_t speed) {
  player.data.speed = speed;
  player.send(event::SpeedChange{speed});
  tell(player.position(), event::CreatureSpeedChange{player.id(), speed});
}

void Game::setOutfit(Creature& creature, const Outfit& outfit) {
  creature.data.outfit = outfit;
  tell(creature.position(), event::CreatureOutfitChange{creature.id(), outfit});
}

std::int64_t Game::premiumSecondsOf(const Player& player) const {
  return std::max<std::int64_t>(roster_.premiumUntil(roster_.accountOf(player.id())) - unixTime(), 0);
}

void Game::sendInfo(Player& player) const {
  event::PlayerInfo info{.premium = premiumSecondsOf(player) > 0, .gameMaster = player.isGameMaster()};
  describingPlayer(player, info);
  player.send(info);
}

// Passes the present values through their setters, which sends them again and cuts health and mana
// to maximums that may have fallen.
void Game::sendValues(Player& player) {
  // He may have chosen his vocation since, and his health follows from it.
  player.character_.vocation = player.data.vocation;
  player.maxHealth_ = player.character_.maxHealth();
  player.send(event::VocationChange{player.vocation()});
  storeHealth(player, player.health());
  setMana(player, player.mana());
  setMoney(player, player.money());
  player.send(event::StatesChange{player.conditions()});
  setSpeed(player, player.data.speed);
  player.send(event::BaseSpeedChange{player.baseSpeed()});
}

}  // namespace qn::practice
