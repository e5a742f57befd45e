/*
 * Keeps experience and perks by weapon and matches the server's answers with the questions sent.
 * askAbout counts a question and take counts it off; apply marks those still open as outdated, so
 * that their answers cannot replace the perks just applied. As apply also clears the wish to
 * confirm, askToConfirm has to come after it.
 */
#include "modules/game_proficiency/training.h"

#include "engine/base/clock.h"
#include "engine/game/session.h"

namespace qn::game_proficiency {
namespace {

enum Action : std::uint8_t { kItemInfo, kAllWeapons };
constexpr int kHighestNumber = 10;  // of a level or a position
constexpr int kPatienceMs = 5000;   // for an answer

}  // namespace

// Looks up without adding an entry, so knows stays false for an unknown weapon.
const TrainingProgress& Training::of(int itemId) const {
  static const TrainingProgress untrained;
  const auto found = cacheList_.find(itemId);
  return found == cacheList_.end() ? untrained : found->second;
}

void Training::take(const event::WeaponProficiencyInfo& info) {
  Perks perks;
  // The message counts from 0: level 0 with position 1 is kept as level 1 with position 2.
  for (const auto& [level, position] : info.perks)
    if (level <= kHighestNumber && position <= kHighestNumber) perks.emplace(level + 1, position + 1);
  TrainingProgress& trained = cacheList_[info.itemId];
  trained.exp = info.experience;
  Questions& questions = questions_[info.itemId];
  if (questions.unanswered > 0) --questions.unanswered;
  // With two questions open at apply, the next two answers update the experience but not the
  // perks.
  if (questions.outdated > 0) return void(--questions.outdated);
  if (std::exchange(questions.isConfirming, false) || !perks.empty()) trained.perks = std::move(perks);
}

void Training::take(const event::WeaponProficiencyExperience& gained) {
  TrainingProgress& trained = cacheList_[gained.itemId];
  if (gained.experience > 0) trained.exp = gained.experience;
  hasUnusedPerk = gained.unusedPerk;
}

void Training::askAbout(int itemId) {
  if (!session().send(request::SendWeaponProficiencyAction{kItemInfo, static_cast<std::uint16_t>(itemId)})) return;
  Questions& questions = questions_[itemId];
  const std::int64_t now = clockMillis();
  // After a long silence, answers still missing are given up; otherwise their count would make
  // later answers look outdated.
  if (now - std::exchange(questions.lastTime, now) > kPatienceMs) questions.unanswered = questions.outdated = 0;
  ++questions.unanswered;
}

void Training::askAboutAll() { session().send(request::SendWeaponProficiencyAction{kAllWeapons}); }

void Training::apply(int itemId, const Perks& perks) {
  request::ApplyWeaponProficiency request{static_cast<std::uint16_t>(itemId)};
  for (const auto& [level, position] : perks) {
    request.levels.push_back(static_cast<std::uint8_t>(level - 1));
    request.positions.push_back(static_cast<std::uint8_t>(position - 1));
  }
  cacheList_[itemId].perks = perks;
  Questions& questions = questions_[itemId];
  questions.outdated = questions.unanswered;
  questions.isConfirming = false;
  session().send(request);
}

void Training::askToConfirm(int itemId) {
  askAbout(itemId);
  questions_[itemId].isConfirming = true;
}

}  // namespace qn::game_proficiency
