#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>

#include "engine/game/local_player.h"

namespace qn::game_skills {

/// With so much experience a level begins. For some levels it is one less than the exact formula: scripts rely on it.
std::int64_t expForLevel(int level);
std::int64_t expToAdvance(int level, std::int64_t experience);

/// How fast experience has come over the last samples.
class ExperienceSpeed {
 public:
  static constexpr int kIntervalMs = 30'000;

  void sample(std::uint64_t experience, double seconds);
  /// None before the second sample.
  std::optional<double> perSecond() const;

 private:
  struct Sample {
    double experience, seconds;
  };
  std::deque<Sample> samples_;
};

/// What there is to say about the way to the next level; may be empty.
std::string experienceTooltip(std::int64_t needed, std::optional<double> perSecond, bool isInBattle);

/// The parts of the experience gain rate, in percent, as the server has reported them.
struct ExperienceRates {
  std::map<ExperienceRate, int> reported;

  int of(ExperienceRate kind, int otherwise = 0) const;
  int base() const { return of(ExperienceRate::Base, 100); }
  int stamina() const { return of(ExperienceRate::StaminaMultiplier, 100); }
  double total() const;
  /// How the total comes about, in several lines.
  std::string explanation(std::int64_t boostSeconds, int staminaMinutes) const;
};

/// It is kept with the character of one game: it outlasts a reload of the module, and never counts for the next one.
struct Experience : Object {
  static Experience& of(LocalPlayer& player);

  /// The server says only now and then how long a boost from the store still lasts.
  void noteBoost(const LocalPlayer& player);
  std::int64_t boostSeconds() const;

  ExperienceSpeed speed;
  ExperienceRates rates;

 private:
  std::int64_t boostEnd_ = 0;  // by the clock
};

}  // namespace qn::game_skills
