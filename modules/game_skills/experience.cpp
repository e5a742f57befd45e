/*
 * Works out how far the next level is, how fast the player nears it and what makes up the
 * experience rate. Samples give a speed, which experienceTooltip() turns into a forecast, while
 * ExperienceRates combines the reported percentages. An Experience object on the player holds the
 * samples, the rates and the end of the boost, and of() creates it at first use.
 */
#include "modules/game_skills/experience.h"

#include <cmath>

#include "engine/base/clock.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/durations.h"
#include "modules/gamelib/skill_remarks.h"

namespace qn::game_skills {

std::int64_t expForLevel(int level) {
  const double n = level;
  // Level 9 gives 12150 - 8100 + 2550 - 200 = 6400. The thirds are inexact in a double, so a sum
  // may land just under a whole number; rounding it instead of flooring would change those
  // results.
  return roundToWhole(std::floor(50 * n * n * n / 3 - 100 * n * n + 850 * n / 3 - 200));
}

std::int64_t expToAdvance(int level, std::int64_t experience) {
  // At level 8 with 5000 experience this is 6400 - 5000 = 1400. It is zero or negative when the
  // experience is ahead of the level.
  return expForLevel(std::clamp(level, 0, UINT16_MAX) + 1) - std::max<std::int64_t>(experience, 0);
}

void ExperienceSpeed::sample(std::uint64_t experience, double seconds) {
  constexpr std::size_t kMostSamples = 30;
  samples_.push_back({static_cast<double>(experience), seconds});
  // Taken kIntervalMs apart, 30 samples span 29 intervals, or 870 seconds.
  if (samples_.size() > kMostSamples) samples_.pop_front();
}

std::optional<double> ExperienceSpeed::perSecond() const {
  if (samples_.size() < 2) return std::nullopt;
  const double elapsed = samples_.back().seconds - samples_.front().seconds;
  // Only the oldest and newest samples count. If no time lies between them the speed is 0, which
  // avoids a division by zero.
  return elapsed > 0 ? (samples_.back().experience - samples_.front().experience) / elapsed : 0;
}

std::string experienceTooltip(std::int64_t needed, std::optional<double> perSecond, bool isInBattle) {
  if (needed <= 0) return {};
  const double speed = perSecond.value_or(0);
  // A speed under one point per hour gives no forecast, which also keeps zero out of the division.
  // With 12500 needed at 5000 per hour, the text says 2 hours and 30 minutes.
  if (const std::int64_t perHour = roundToWhole(std::floor(speed * 3600)); perHour > 0) {
    const double hours = static_cast<double>(needed) / static_cast<double>(perHour);
    return tr("%s of experience per hour", groupThousands(perHour)) + '\n' +
           tr("Next level in %d hours and %d minutes", std::floor(hours), std::floor((hours - std::floor(hours)) * 60));
  }
  return speed > 0 || !isInBattle ? tr("%s XP for next level", groupThousands(needed)) : "";
}

int ExperienceRates::of(ExperienceRate kind, int otherwise) const {
  const auto found = reported.find(kind);
  return found == reported.end() ? otherwise : found->second;
}

double ExperienceRates::total() const {
  double sum = base();
  for (const auto& [kind, percent] : reported)
    if (kind != ExperienceRate::Base && kind != ExperienceRate::StaminaMultiplier) sum += percent;
  // Bonuses add up, then stamina multiplies the sum: base 100, boost 50 and stamina 150 give 150 *
  // 150 / 100 = 225.
  return sum * stamina() / 100;
}

std::string ExperienceRates::explanation(std::int64_t boostSeconds, int staminaMinutes) const {
  std::vector<std::string> lines = {tr("Your current XP gain rate amounts to %d%%.", std::floor(total())),
                                    tr("Your XP gain rate is calculated as follows:"),
                                    tr("- Base XP gain rate %d%%", base())};
  if (const int bonus = of(ExperienceRate::Voucher); bonus > 0) lines.push_back(tr("- Voucher: %d%%", bonus));
  if (const int bonus = of(ExperienceRate::XpBoost); bonus > 0)
    lines.push_back(tr("- XP Boost: %d%% (%s h remaining)", bonus, durationText(boostSeconds)));
  if (const int bonus = of(ExperienceRate::LowLevel); bonus > 0) lines.push_back(tr("- Low Level Bonus: %d%%", bonus));
  const double multiplier = stamina() / 100.0;
  // Only the minutes above kRestedStamina count as time left for the bonus.
  const int bonusMinutes = std::max(staminaMinutes - kRestedStamina, 0);
  lines.push_back(groupThousands(
      multiplier > 1 ? tr("- Stamina multiplier: x%.1f (%s h remaining)", multiplier, durationText(60 * bonusMinutes))
                     : tr("- Stamina multiplier: x%.1f", multiplier)));
  return join(lines, "\n");
}

Experience& Experience::of(LocalPlayer& player) {
  static const Name kField = "experienceCounter";
  if (auto* kept = dynamic_cast<Experience*>(player.field(kField).object())) return *kept;
  const auto fresh = make<Experience>();
  player.setField(kField, fresh.get());
  // Starts the countdown from the boost time the player already has.
  fresh->noteBoost(player);
  return *fresh;
}

void Experience::noteBoost(const LocalPlayer& player) {
  // Stored as a moment, so the remainder can be worked out later without new messages. Widening
  // before the multiplication prevents an int overflow.
  boostEnd_ = clockMillis() + std::int64_t{player.values().storeExpBoostSeconds} * 1000;
}

std::int64_t Experience::boostSeconds() const { return std::max<std::int64_t>(boostEnd_ - clockMillis(), 0) / 1000; }

}  // namespace qn::game_skills
