/*
 * Keeps what the server says of the played character and passes it on to listeners. A handler of a
 * message stores the new value before it raises the signal, so a listener that reads values()
 * already sees the new state; an old value that the signal carries is taken before that. Most
 * numbers go to values_, while speed, vocation and the percentage of health go through the setters
 * of Creature into data_. Skills, balances, worn items and carried counts have containers of their
 * own, whose getters also answer for what is out of range or was not reported.
 */
#include "engine/game/local_player.h"

#include "engine/game/session.h"

namespace qn {

// With full health from the start, isDead() is false before the first HealthChange arrives.
LocalPlayer::LocalPlayer(std::uint32_t id) : Creature(id) { data_.healthPercent = 100; }

// Computed from the server's numbers, so setManaPercent() has no effect here. It rounds down: 1 of
// 200 gives 0, 50 of 200 gives 25. The product needs 64 bits, since 32 would overflow above
// 42949672 mana. Without a maximum it counts as full.
int LocalPlayer::manaPercent() const {
  const Gauge& mana = values_.mana;
  return mana.maximum > 0 ? static_cast<int>(std::uint64_t(mana.value) * 100 / mana.maximum) : 100;
}

const LocalPlayer::SkillValue& LocalPlayer::skill(Skill skill) const {
  static const SkillValue none;
  const auto number = static_cast<std::size_t>(skill);
  return number < skills_.size() ? skills_[number] : none;
}

std::optional<std::uint64_t> LocalPlayer::resourceBalance(ResourceType kind) const {
  const auto found = resources_.find(kind);
  return found == resources_.end() ? std::nullopt : std::optional(found->second);
}

// A balance that the server has not reported yet counts as 0, so the sum may be too low early on.
std::uint64_t LocalPlayer::totalMoney() const {
  return resourceBalance(ResourceType::BankBalance).value_or(0) +
         resourceBalance(ResourceType::GoldEquipped).value_or(0);
}

// Null for an empty slot and for a number beyond the 12 places. The inventory keeps the ownership,
// so a caller that stores the item needs a Ref of its own.
Item* LocalPlayer::inventoryItem(InventorySlot slot) const {
  const auto number = static_cast<std::size_t>(slot);
  return number < inventory_.size() ? inventory_[number].get() : nullptr;
}

// Counts exactly this tier: the default of 0 does not add up the higher ones.
std::uint32_t LocalPlayer::inventoryCount(std::uint16_t itemId, int tier) const {
  const auto found = carried_.find({itemId, tier});
  return found == carried_.end() ? 0 : found->second;
}

// Looks only at the worn items, while inventoryCount() relies on the server's list of what is
// carried.
bool LocalPlayer::isEquipped(std::uint16_t itemId, int tier) const {
  return std::ranges::any_of(
      inventory_, [&](const Ref<Item>& item) { return item && item->id() == itemId && item->tier() == tier; });
}

// The server says a value only when there is reason to, so every message is passed on, also one that changes nothing.

void LocalPlayer::on(const event::PlayerInfo& info) {
  // These four change without a signal from here.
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
  // With GameLevelPercentU16 the percentage comes in hundredths: 5025 is stored as 50.25. The
  // signal passes on the 5025 as it came.
  values_.levelPercent = session().hasFeature(Feature::GameLevelPercentU16) ? change.percent / 100.0 : change.percent;
  levelChanged(*this, change.level, change.percent, old);
}

void LocalPlayer::on(const event::HealthChange& change) {
  // Stored before setHealthPercent(), which may raise a signal of its own: its listeners then read
  // the new health too.
  values_.health = {change.health, change.maximum};
  // Any health above 0 shows as at least 1 percent, since 0 means dead.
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
  // The number for none becomes an empty optional here, but listeners get it unchanged and must
  // check for it themselves.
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
  // A negative time is neither stored nor passed on.
  if (change.seconds >= 0) regenerationChanged(*this, values_.regenerationSeconds = change.seconds);
}

void LocalPlayer::on(const event::SpeedChange& change) {
  // Read before setSpeed() overwrites it, for the ratio below.
  const int before = speed();
  setSpeed(change.speed);
  // From speed 200 to 250, the rest of the present step takes 0.8 of its time. A slower speed
  // leaves the running step alone. The divisor is above 0 here, since the old speed is never
  // negative.
  if (change.speed > before) shortenStep(static_cast<double>(before) / change.speed);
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
  // A skill beyond the 17 places is dropped without a signal, as it would write outside the array.
  if (number >= skills_.size()) return;
  // The base level stays as it is, since it has a message of its own.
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
  // Listeners can tell from both values what changed: from 1 to 3, the bit 2 was added.
  statesChanged(*this, change.states, old);
}

void LocalPlayer::on(const event::VocationChange& change) {
  // The setter raises no signal and keeps no old value, so it is fetched first.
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
  // The visual state is only passed on; who needs it later must remember it.
  blessingsChanged(*this, change.blessings, old, change.visualState);
}

void LocalPlayer::on(const event::ResourcesBalanceChange& change) {
  // The first report of a kind creates its entry with 0, so listeners get 0 as the old balance.
  // The signal is the session's, not the character's.
  const std::uint64_t old = std::exchange(resources_[change.type], change.balance);
  session().balanceChanged(change.balance, old, change.type);
}

void LocalPlayer::on(const event::InventoryChange& change) {
  const auto number = static_cast<std::size_t>(change.slot);
  // Numbers beyond the 12 places are ignored, which also protects the access below.
  if (number >= inventory_.size()) return;
  Ref<Item>& worn = inventory_[number];
  Ref<Item> old = worn;
  // With the same id the object in the slot stays and takes the new data, so references to it
  // remain good. Otherwise a new object replaces it, or null when the slot was emptied.
  if (old && change.item && old->data().id == change.item->id)
    old = old->update(*change.item);  // the same thing with fewer charges, say
  else
    worn = change.item ? make<Item>(*change.item, Position::ofSlot(change.slot)) : nullptr;
  // Held here together with the old item, so that both outlive the signal even if a listener
  // causes another change of this slot.
  const Ref<Item> now = worn;
  inventoryChanged(*this, change.slot, now.get(), old.get());
}

void LocalPlayer::on(const event::UpdateInventoryItems& carried) {
  // The message replaces the whole list, so what it does not name is no longer carried.
  carried_.clear();
  // Entries with the same id and tier add up: 3 and 4 give 7.
  for (const event::CarriedItem& item : carried.carried) carried_[{item.itemId, item.tier}] += item.count;
}

}  // namespace qn
