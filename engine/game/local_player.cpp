#include "engine/game/local_player.h"

#include "engine/game/session.h"

namespace qn {
namespace {

template <auto Field>
auto value(LocalPlayer& player) {
  return player.values().*Field;
}
template <auto Field>
auto present(LocalPlayer& player) {
  return (player.values().*Field).value;
}
template <auto Field>
auto maximum(LocalPlayer& player) {
  return (player.values().*Field).maximum;
}
using V = LocalPlayer::Values;

}  // namespace

Class& LocalPlayer::type() {
  static Class c =
      Class::of<LocalPlayer>("LocalPlayer", Creature::type())
          .property("experience", &value<&V::experience>)
          .property("level", &value<&V::level>)
          .property("levelPercent", &value<&V::levelPercent>)
          .property("health", &present<&V::health>)
          .property("maxHealth", &maximum<&V::health>)
          .property("mana", &present<&V::mana>)
          .property("maxMana", &maximum<&V::mana>)
          .property("manaShield", &present<&V::manaShield>)
          .property("maxManaShield", &maximum<&V::manaShield>)
          .property("soul", &value<&V::soul>)
          .property("freeCapacity", &value<&V::freeCapacity>)
          .property("totalCapacity", &value<&V::totalCapacity>)
          .property("baseCapacity", &value<&V::baseCapacity>)
          .property("stamina", &value<&V::staminaMinutes>)
          .property("offlineTrainingTime", &value<&V::offlineTrainingMinutes>)
          .property("regenerationTime", &value<&V::regenerationSeconds>)
          .property("baseSpeed", &value<&V::baseSpeed>)
          .property("magicLevel", &value<&V::magicLevel>)
          .property("baseMagicLevel", &value<&V::baseMagicLevel>)
          .property("magicLevelPercent", &value<&V::magicLevelPercent>)
          .property("states", &value<&V::states>)
          .property("harmony", &value<&V::harmony>)
          .property("serene", &value<&V::serene>)
          .property("premium", &value<&V::premium>)
          .property("gameMaster", &value<&V::gameMaster>)
          .property("blessings", &value<&V::blessings>)
          .property("storeExpBoostTime", &value<&V::storeExpBoostSeconds>)
          .operation("getSkillLevel", [](LocalPlayer& player, Skill skill) { return player.skill(skill).level; })
          .operation("getSkillBaseLevel",
                     [](LocalPlayer& player, Skill skill) { return player.skill(skill).baseLevel; })
          .operation("getSkillLevelPercent",
                     [](LocalPlayer& player, Skill skill) { return player.skill(skill).percent; })
          .operation("hasState", &LocalPlayer::hasState)
          .operation("getResourceBalance", &LocalPlayer::resourceBalance)
          .operation("getTotalMoney", &LocalPlayer::totalMoney)
          .operation("getInventoryItem", &LocalPlayer::inventoryItem)
          .operation("getInventoryCount", &LocalPlayer::inventoryCount)
          .operation("isEquipped", &LocalPlayer::isEquipped)
          .operation("canWalk", &LocalPlayer::canWalk)
          .operation("preWalk", &LocalPlayer::preWalk)
          .operation("isPreWalking", &LocalPlayer::isPreWalking)
          .operation("isWalkedByServer", &LocalPlayer::isWalkedByServer)
          .operation("autoWalk", &LocalPlayer::autoWalkTo)
          .operation("stopAutoWalk", &LocalPlayer::stopAutoWalk)
          .operation("isAutoWalking", &LocalPlayer::isAutoWalking)
          .operation("lockWalk", [](LocalPlayer& player, std::optional<int> ms) { player.lockWalk(ms.value_or(200)); })
          .operation("isWalkLocked", &LocalPlayer::isWalkLocked)
          .signal(&LocalPlayer::experienceChanged)
          .signal(&LocalPlayer::levelChanged)
          .signal(&LocalPlayer::healthChanged)
          .signal(&LocalPlayer::manaChanged)
          .signal(&LocalPlayer::manaShieldChanged)
          .signal(&LocalPlayer::soulChanged)
          .signal(&LocalPlayer::freeCapacityChanged)
          .signal(&LocalPlayer::totalCapacityChanged)
          .signal(&LocalPlayer::baseCapacityChanged)
          .signal(&LocalPlayer::staminaChanged)
          .signal(&LocalPlayer::offlineTrainingChanged)
          .signal(&LocalPlayer::regenerationChanged)
          .signal(&LocalPlayer::speedChanged)
          .signal(&LocalPlayer::baseSpeedChanged)
          .signal(&LocalPlayer::magicLevelChanged)
          .signal(&LocalPlayer::baseMagicLevelChanged)
          .signal(&LocalPlayer::skillChanged)
          .signal(&LocalPlayer::baseSkillChanged)
          .signal(&LocalPlayer::statesChanged)
          .signal(&LocalPlayer::vocationChanged)
          .signal(&LocalPlayer::harmonyChanged)
          .signal(&LocalPlayer::sereneChanged)
          .signal(&LocalPlayer::blessingsChanged)
          .signal(&LocalPlayer::inventoryChanged)
          .signal(&LocalPlayer::teleported)
          .signal(&LocalPlayer::walkFinished)
          .signal(&LocalPlayer::walkCancelled)
          .signal(&LocalPlayer::autoWalkFailed);
  return c;
}

LocalPlayer::LocalPlayer(std::uint32_t id) : Creature(id) { data_.healthPercent = 100; }

const LocalPlayer::SkillValue& LocalPlayer::skill(Skill skill) const {
  static const SkillValue none;
  const auto number = static_cast<std::size_t>(skill);
  return number < skills_.size() ? skills_[number] : none;
}

std::optional<std::uint64_t> LocalPlayer::resourceBalance(ResourceType kind) const {
  const auto found = resources_.find(kind);
  return found == resources_.end() ? std::nullopt : std::optional(found->second);
}

std::uint64_t LocalPlayer::totalMoney() const {
  return resourceBalance(ResourceType::BankBalance).value_or(0) +
         resourceBalance(ResourceType::GoldEquipped).value_or(0);
}

Item* LocalPlayer::inventoryItem(InventorySlot slot) const {
  const auto number = static_cast<std::size_t>(slot);
  return number < inventory_.size() ? inventory_[number].get() : nullptr;
}

std::uint32_t LocalPlayer::inventoryCount(std::uint16_t itemId, int tier) const {
  const auto found = carried_.find({itemId, tier});
  return found == carried_.end() ? 0 : found->second;
}

bool LocalPlayer::isEquipped(std::uint16_t itemId, int tier) const {
  return std::ranges::any_of(
      inventory_, [&](const Ref<Item>& item) { return item && item->id() == itemId && item->tier() == tier; });
}

// The server says a value only when there is reason to, so every message is passed on, also one that changes nothing.

void LocalPlayer::on(const event::PlayerInfo& info) {
  values_.premium = info.premium;
  values_.gameMaster = info.gameMaster;
  values_.storeExpBoostSeconds = info.storeExpBoostTime;
  values_.stashAvailable = info.stashAvailable;
}

void LocalPlayer::on(const event::ExperienceChange& change) {
  experienceChanged(*this, values_.experience = change.experience);
}

void LocalPlayer::on(const event::LevelChange& change) {
  const int old = std::exchange(values_.level, change.level);
  values_.levelPercent = session().hasFeature(Feature::GameLevelPercentU16) ? change.percent / 100.0 : change.percent;
  levelChanged(*this, change.level, change.percent, old);
}

void LocalPlayer::on(const event::HealthChange& change) {
  values_.health = {change.health, change.maximum};
  // Who has anything left is not dead.
  if (change.maximum > 0) setHealthPercent((std::uint64_t(change.health) * 100 + change.maximum - 1) / change.maximum);
  healthChanged(*this, change.health, change.maximum);
}

void LocalPlayer::on(const event::ManaChange& change) {
  const Gauge old = std::exchange(values_.mana, {change.mana, change.maximum});
  manaChanged(*this, change.mana, change.maximum, old.value, old.maximum);
}

void LocalPlayer::on(const event::ManaShieldChange& change) {
  values_.manaShield = {change.shield, change.maximum};
  manaShieldChanged(*this, change.shield, change.maximum);
}

void LocalPlayer::on(const event::SoulChange& change) { soulChanged(*this, values_.soul = change.soul); }

void LocalPlayer::on(const event::FreeCapacityChange& change) {
  freeCapacityChanged(*this, values_.freeCapacity = change.free);
}

void LocalPlayer::on(const event::TotalCapacityChange& change) {
  totalCapacityChanged(*this, values_.totalCapacity = change.total);
}

void LocalPlayer::on(const event::BaseCapacityChange& change) {
  constexpr std::uint32_t kNone = 0xFFFFFFFF;
  values_.baseCapacity = change.base == kNone ? std::nullopt : std::optional(change.base);
  baseCapacityChanged(*this, change.base);
}

void LocalPlayer::on(const event::StaminaChange& change) {
  staminaChanged(*this, values_.staminaMinutes = change.minutes);
}

void LocalPlayer::on(const event::OfflineTrainingChange& change) {
  offlineTrainingChanged(*this, values_.offlineTrainingMinutes = change.minutes);
}

void LocalPlayer::on(const event::RegenerationChange& change) {
  if (change.seconds >= 0) regenerationChanged(*this, values_.regenerationSeconds = change.seconds);
}

void LocalPlayer::on(const event::SpeedChange& change) {
  setSpeed(change.speed);
  speedChanged(*this, change.speed);
}

void LocalPlayer::on(const event::BaseSpeedChange& change) {
  baseSpeedChanged(*this, values_.baseSpeed = change.speed);
}

void LocalPlayer::on(const event::MagicLevelChange& change) {
  values_.magicLevel = change.level;
  values_.magicLevelPercent = change.percent;
  magicLevelChanged(*this, change.level, change.percent);
}

void LocalPlayer::on(const event::BaseMagicLevelChange& change) {
  baseMagicLevelChanged(*this, values_.baseMagicLevel = change.level);
}

void LocalPlayer::on(const event::SkillChange& change) {
  const auto number = static_cast<std::size_t>(change.skill);
  if (number >= skills_.size()) return;
  skills_[number].level = change.level;
  skills_[number].percent = change.percent;
  skillChanged(*this, change.skill, change.level, change.percent);
}

void LocalPlayer::on(const event::BaseSkillChange& change) {
  const auto number = static_cast<std::size_t>(change.skill);
  if (number >= skills_.size()) return;
  baseSkillChanged(*this, change.skill, skills_[number].baseLevel = change.level);
}

void LocalPlayer::on(const event::StatesChange& change) {
  const std::uint64_t old = std::exchange(values_.states, change.states);
  statesChanged(*this, change.states, old);
}

void LocalPlayer::on(const event::VocationChange& change) {
  const Vocation old = vocation();
  setVocation(change.vocation);
  vocationChanged(*this, change.vocation, old);
}

void LocalPlayer::on(const event::HarmonyChange& change) {
  const int old = std::exchange(values_.harmony, change.harmony);
  harmonyChanged(*this, change.harmony, old);
}

void LocalPlayer::on(const event::SereneChange& change) {
  const bool old = std::exchange(values_.serene, change.serene);
  sereneChanged(*this, change.serene, old);
}

void LocalPlayer::on(const event::BlessingsChange& change) {
  const int old = std::exchange(values_.blessings, change.blessings);
  blessingsChanged(*this, change.blessings, old, change.visualState);
}

void LocalPlayer::on(const event::ResourcesBalanceChange& change) {
  const std::uint64_t old = std::exchange(resources_[change.type], change.balance);
  session().balanceChanged(change.balance, old, change.type);
}

void LocalPlayer::on(const event::InventoryChange& change) {
  const auto number = static_cast<std::size_t>(change.slot);
  if (number >= inventory_.size()) return;
  Ref<Item> item = change.item ? make<Item>(*change.item, Position::ofSlot(change.slot)) : nullptr;
  const Ref<Item> old = std::exchange(inventory_[number], item);
  inventoryChanged(*this, change.slot, item.get(), old.get());
}

void LocalPlayer::on(const event::UpdateInventoryItems& carried) {
  carried_.clear();
  for (const event::CarriedItem& item : carried.carried) carried_[{item.itemId, item.tier}] += item.count;
}

}  // namespace qn
