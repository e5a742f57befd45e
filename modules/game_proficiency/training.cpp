#include "modules/game_proficiency/training.h"

#include "engine/game/session.h"

namespace qn::game_proficiency {
namespace {

enum Action : std::uint8_t { kItemInfo, kAllWeapons };
constexpr int kHighestNumber = 10;  // of a level or a position

}  // namespace

const TrainingProgress& Training::of(int itemId) const {
  static const TrainingProgress untrained;
  const auto found = cacheList_.find(itemId);
  return found == cacheList_.end() ? untrained : found->second;
}

void Training::take(const event::WeaponProficiencyInfo& info) {
  Perks perks;
  for (const auto& [level, position] : info.perks)
    if (level <= kHighestNumber && position <= kHighestNumber) perks.emplace(level + 1, position + 1);
  TrainingProgress& trained = cacheList_[info.itemId];
  trained.exp = info.experience;
  if (awaited_.erase(info.itemId) > 0 || !perks.empty()) trained.perks = std::move(perks);
}

void Training::take(const event::WeaponProficiencyExperience& gained) {
  TrainingProgress& trained = cacheList_[gained.itemId];
  if (gained.experience > 0) trained.exp = gained.experience;
  hasUnusedPerk = gained.unusedPerk;
}

void Training::askAbout(int itemId) {
  session().send(request::SendWeaponProficiencyAction{kItemInfo, static_cast<std::uint16_t>(itemId)});
}

void Training::askAboutAll() { session().send(request::SendWeaponProficiencyAction{kAllWeapons}); }

void Training::apply(int itemId, const Perks& perks) {
  request::ApplyWeaponProficiency request{static_cast<std::uint16_t>(itemId)};
  for (const auto& [level, position] : perks) {
    request.levels.push_back(static_cast<std::uint8_t>(level - 1));
    request.positions.push_back(static_cast<std::uint8_t>(position - 1));
  }
  cacheList_[itemId].perks = perks;
  session().send(request);
}

void Training::askToConfirm(int itemId) {
  awaited_.insert(itemId);
  askAbout(itemId);
}

}  // namespace qn::game_proficiency
