#include "modules/game_skills/readings.h"

#include <cmath>

namespace qn::game_skills {

std::optional<Remark> againstBase(int value, int base) {
  if (base <= 0 || value < 0) return std::nullopt;
  if (value == base) return Remark();
  return Remark{value > base ? kRaised : kAlert, fmt::format("{} {:+}", base, value - base)};
}

Remark staminaRemark(int minutes, int version, bool isPremium) {
  constexpr int kRested = 2400, kTired = 840;
  const auto remark = [minutes](const char* color, const char* more = nullptr) {
    const std::string left = tr("You have %s hours and %s minutes left", minutes / 60, minutes % 60);
    return Remark{Color::parse(color), more ? left + '\n' + tr(more) : left};
  };
  if (version < 1038 && minutes >= kRested)
    return remark(minutes > kRested ? "#89F013" : "orange",
                  "If you are premium player, you will gain 50%% more experience");
  if (minutes > kRested && isPremium) return remark("green", "Now you will gain 50%% more experience");
  if (minutes > kRested)
    return remark("#89F013",
                  "You will not gain 50%% more experience because you aren't premium player, now you receive only 1x "
                  "experience points");
  if (minutes > kTired) return remark("orange");
  if (minutes > 0) return remark("red", "You gain only 50%% experience and you don't may gain loot from monsters");
  return remark("black", "You don't may receive experience and loot from monsters");
}

Color capacityColor(const LocalPlayer::Values& values) {
  const std::uint32_t total = values.totalCapacity, base = values.baseCapacity.value_or(0);
  if (values.freeCapacity == 0) return kAlert;
  if (total == 0) return kPlain;
  if (base > 0 && base != UINT32_MAX && base != total) return kGood;
  return values.freeCapacity * 100 / total <= 20 ? kAlert : kPlain;
}

Color rateColor(double percent) {
  return Color::parse(percent == 0 ? "#ff4a4a" : percent > 100 ? "#00cc00" : percent < 100 ? "#ff9429" : "#ffffff");
}

bool isBelow(double value, double maximum, double percent) {
  return maximum > 0 && std::floor(value * 100 / maximum) < percent;
}

std::string percentToGo(int percent) { return tr("You have %s percent to go", 100 - percent); }

double percentOf(double fraction) {
  constexpr double kRoundingError = 1e-6;  // 0.57 * 10000 is just below 5700
  return std::floor(fraction * 10000 + kRoundingError) / 100;
}

}  // namespace qn::game_skills
