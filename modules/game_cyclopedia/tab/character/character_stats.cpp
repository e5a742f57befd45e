// The page of level, skills and account, and the badges.

#include <cmath>

#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/progress_bar.h"
#include "modules/game_cyclopedia/tab/character/pages.h"
#include "modules/gamelib/amounts.h"
#include "modules/gamelib/durations.h"
#include "modules/gamelib/skill_remarks.h"

namespace qn::game_cyclopedia {
namespace {

constexpr double kStaminaBonus = 1.5;
// Caps the bonus minutes named in the tooltip, however far the stamina lies above the rested mark.
constexpr int kLongestStaminaBonus = 180;  // minutes
constexpr int kBadgeSize = 64;

// Returns the value widget so that a caller can go on with it, as the speed does with setOn.
// Without a colour the present one stays.
Widget& setCharacterSkillValue(Widget& page, std::string_view id, std::string text, std::optional<Color> color = {}) {
  Widget& value = page.find(id).find("value");
  value.setText(std::move(text));
  if (color) value.change(&ComputedStyle::color, *color);
  return value;
}

void setCharacterSkillPercent(Widget& page, std::string_view id, double percent, const std::string& tooltip,
                              std::optional<Color> color = {}) {
  auto& bar = page.find(id).find<ProgressBar>("percent");
  // The bar gets whole percents, rounded down, so it is not full before the level is: 99.9 shows
  // as 99.
  bar.setPercent(std::floor(percent));
  bar.setTooltip(tooltip);
  if (color) bar.change(&ComputedStyle::background, *color);
}

// The remark compares the level with its base and may be missing, in which case colour and row
// tooltip are left alone. A remark without text clears the tooltip with an empty Value.
void showSkill(Widget& page, std::string_view id, int level, int base, double percent) {
  const auto remark = againstBase(level, base);
  setCharacterSkillValue(page, id, std::to_string(level), remark ? std::optional(remark->color) : std::nullopt);
  setCharacterSkillPercent(page, id, percent, percentToGo(percent));
  if (remark) page.find(id).setTooltip(remark->tooltip.empty() ? Value() : Value(remark->tooltip));
}

// The stamina decides a factor on the sum of base rate and boost. With premium, minutes above the
// rested mark give 1.5. Otherwise it is 1 above the tired mark, 0.5 from that mark down, and 0
// when no stamina is left. A base of 100 with a boost of 50 thus gives 225, 150, 75 or 0.
void showGainRate(Widget& page, const event::GeneralStats& stats, bool isPremium) {
  // Negative below the rested mark, which the tests for more than zero treat like no bonus.
  const int bonusMinutes = isPremium ? std::min(stats.stamina - kRestedStamina, kLongestStaminaBonus) : 0;
  const double share = bonusMinutes > 0                ? kStaminaBonus
                       : stats.stamina > kTiredStamina ? 1
                       : stats.stamina > 0             ? 0.5
                                                       : 0;
  // The cast drops the fraction: 125 at half rate is 62, not 62.5.
  const auto rate = static_cast<int>((stats.baseXpGainRate + stats.xpBoost) * share);
  std::string tooltip =
      tr("Your current XP gain rate amounts to %d%%.\nYour XP gain rate is calculated as follows:\n- Base XP gain "
         "rate: %d%%",
         rate, stats.baseXpGainRate);
  if (stats.xpBoost > 0)
    tooltip += tr("\n- XP boost: %d%% (%s h remaining).", stats.xpBoost, durationText(stats.remainingXpBoost));
  // The factor is written out in the text, so it has to change together with kStaminaBonus.
  if (bonusMinutes > 0) tooltip += tr("\n- Stamina bonus: x1.5 (%s h remaining).", durationText(bonusMinutes * 60));
  if (share < 1) tooltip += tr("\n- Low stamina: %d%%.", share * 100);
  setCharacterSkillValue(page, "expGainRate", groupThousands(rate) + "%");
  page.find("expGainRate").setTooltip(tooltip);
}

// Joins two sources: experience, free capacity and premium come from the local player, the other
// figures from the answer. Without a local player the page stays as it is.
void loadCharacterGeneralStats(Widget& page, const event::CharacterGeneralStats& answer) {
  const LocalPlayer* player = session().localPlayer();
  if (!player) return;
  const event::GeneralStats& stats = answer.stats;
  const LocalPlayer::Values& own = player->values();
  // The answer counts stamina and training in minutes, while durationText takes seconds: 90
  // becomes 5400.
  const auto hours = [](int minutes) { return durationText(minutes * 60, DurationForm::ShortClock); };
  const std::pair<const char*, std::string> values[] = {
      {"level", groupThousands(stats.level)},
      {"experience", groupThousands(own.experience)},
      {"health", groupThousands(stats.maxHealth)},
      {"mana", groupThousands(stats.mana)},
      {"soul", std::to_string(stats.soul)},
      {"capacity", groupThousands(fmt::format("{:.0f}", std::floor(own.freeCapacity)))},
      {"food", durationText(stats.regeneration)},
      {"stamina", hours(stats.stamina)},
      {"trainer", hours(stats.offlineTraining)}};
  for (const auto& [id, text] : values) setCharacterSkillValue(page, id, text);
  setCharacterSkillValue(page, "speed", groupThousands(stats.speed)).setOn(stats.speed > 0);
  showGainRate(page, stats, own.premium);

  setCharacterSkillPercent(page, "level", stats.levelPercent, percentToGo(stats.levelPercent));
  const SkillRemark stamina = staminaRemark(stats.stamina, session().clientVersion(), own.premium);
  setCharacterSkillPercent(page, "stamina", 100.0 * stats.stamina / kFullStamina, stamina.tooltip, stamina.color);
  // Whole-number division, so the multiplication has to come first. The other way round, the
  // result would be 0 until the training is full.
  const int trained = 100 * stats.offlineTraining / kFullTraining;
  setCharacterSkillPercent(page, "trainer", trained, tr("You have %s percent", trained));

  // The magic level's progress comes in hundredths of a percent: 4550 is 45.5, and the bar shows
  // 45.
  showSkill(page, "magiclevel", stats.magicLevel, stats.baseMagicLevel, stats.magicLevelPercent / 100.0);
  // A skill's position in the answer is part of its row's id, "skillId0" being the first, so the
  // layout must have a row for each position.
  for (std::size_t id = 0; id < answer.skills.size(); ++id) {
    const auto& [level, base, percent] = answer.skills[id];
    showSkill(page, fmt::format("skillId{}", id), level, base, percent);
  }
}

void loadCharacterBadges(Widget& page, const event::CharacterBadges& answer) {
  const auto setFlag = [&page](const char* id, bool on, const char* yes, const char* no) {
    setCharacterSkillValue(page, id, tr(on ? yes : no), on ? text_colors::kGreen : text_colors::kRed);
  };
  setFlag("accountStatus", answer.premium == 1, N_("Premium"), N_("Free"));
  setFlag("accountOnline", answer.online == 1, N_("Online"), N_("Offline"));
  // A missing title and an empty one are treated alike.
  const std::string title = answer.loyaltyTitle.value_or("");
  setCharacterSkillValue(page, "loyaltyTitle", title.empty() ? tr("None (look)") : title);

  Widget& strip = page.find("ListBadge");
  // Cells are made anew with each answer. Without this a second one would add its badges to the
  // old ones.
  strip.destroyChildren();
  for (const event::Badge& badge : answer.badges) {
    // Made before its picture is known, because the sheet comes from the cell's own style.
    Widget& cell = *Widget::createNeeded("CharacterBadge", &strip);
    // One that the sheet lacks looks like the first.
    const Ref<Image> sheet = cell.looks().image;
    // Ids count from 1, and the badge must lie wholly on the sheet. Id 3 begins at pixel 128 and
    // needs a sheet at least 192 wide.
    const bool isOnSheet = sheet && badge.id >= 1 && badge.id * kBadgeSize <= sheet->size().width;
    cell.change(&ComputedStyle::imageClip, {isOnSheet ? (badge.id - 1) * kBadgeSize : 0, 0, kBadgeSize, kBadgeSize});
    cell.setTooltip(badge.name);
  }
}

}  // namespace

void setUpCharacterStats(Widget& page) {
  showAnswers(page, loadCharacterGeneralStats);
  showAnswers(page, loadCharacterBadges);
}

}  // namespace qn::game_cyclopedia
