#include "modules/gamelib/skill_remarks.h"

#include <cmath>

#include "engine/base/translation_marker.h"
#include "engine/game/local_player.h"

namespace qn {

std::optional<SkillRemark> againstBase(int value, int base) {
  if (base <= 0 || value < 0) return std::nullopt;
  if (value == base) return SkillRemark();
  return SkillRemark{value > base ? text_colors::kGreen : text_colors::kRed,
                     fmt::format("{} {:+}", base, value - base)};
}

SkillRemark staminaRemark(int minutes, int version, bool isPremium) {
  const auto remark = [minutes](const char* color, const char* more = nullptr) {
    const std::string left = tr("You have %s hours and %s minutes left", minutes / 60, minutes % 60);
    return SkillRemark{Color::parse(color), more ? left + '\n' + tr(more) : left};
  };
  if (version < 1038 && minutes >= kRestedStamina)
    return remark(minutes > kRestedStamina ? "#89F013" : "orange",
                  N_("If you are premium player, you will gain 50%% more experience"));
  if (minutes > kRestedStamina && isPremium) return remark("green", N_("Now you will gain 50%% more experience"));
  if (minutes > kRestedStamina)
    return remark(
        "#89F013",
        N_("You will not gain 50%% more experience because you aren't premium player, now you receive only 1x "
           "experience points"));
  if (minutes > kTiredStamina) return remark("orange");
  if (minutes > 0) return remark("red", N_("You gain only 50%% experience and you don't may gain loot from monsters"));
  return remark("black", N_("You don't may receive experience and loot from monsters"));
}

std::string percentToGo(double percent) { return tr("You have %s percent to go", 100 - percent); }

double percentOf(double fraction) {
  constexpr double kRoundingError = 1e-6;  // 0.57 * 10000 is just below 5700
  return std::floor(fraction * 10000 + kRoundingError) / 100;
}

}  // namespace qn
