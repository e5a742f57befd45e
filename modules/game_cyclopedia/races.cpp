/*
 * Fills the widgets that the creature tabs, the boss tabs and the trackers have in common:
 * creature views, prices, kill bars, boss icons, stars and pagers. The functions keep no state;
 * they look up the race or boss category by number and write the result into the widget they are
 * given. Kill bars are computed in segmentWidths, drawn by showKillSegments and completed with
 * texts by showKillProgress. Numbers that the game data do not know lead to a neutral display.
 */
#include "modules/game_cyclopedia/races.h"

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/things/thing_types.h"
#include "engine/view/creature_view.h"
#include "modules/gamelib/amounts.h"

namespace qn::game_cyclopedia {
namespace {

constexpr int kStepMs = 1000;
constexpr Color kCovered{0xc0, 0xc0, 0xc0}, kNotCovered{0xd3, 0x3c, 0x3c};
constexpr const char* kStars[] = {"bronze", "silver", "gold"};

}  // namespace

std::string raceName(std::uint32_t raceId) {
  const auto race = ThingTypes::the().race(static_cast<int>(raceId));
  return race ? race->name : "?";
}

std::optional<std::uint16_t> raceIdOf(const Value& value) {
  const auto number = toNumber(value.asText());
  // Written as a negated range so that a NaN, which fails both comparisons, is refused before the
  // cast. 65535 passes and 65536 does not; whether such a race exists is not checked.
  if (!number || !(*number >= 0 && *number <= UINT16_MAX)) return std::nullopt;
  return static_cast<std::uint16_t>(*number);
}

void showRace(Widget& widget, std::uint32_t raceId, bool isKnown) {
  auto& view = dynamic_cast<CreatureView&>(widget);
  const auto race = ThingTypes::the().race(static_cast<int>(raceId));
  // Clearing the view keeps a reused widget from showing the creature it had before.
  if (!race || !race->outfit) return view.clearOutfit();
  view.setOutfit(*race->outfit);
  view.walkInPlace(kStepMs);
  view.setOutfitShader(isKnown ? "" : "Outfit - cyclopedia-black");
}

void showImage(Widget& widget, const std::string& name) {
  widget.change(&ComputedStyle::image, Image::load(kImages + name));
}

void showPrice(Widget& label, const std::string& text, bool isCovered) {
  label.setText(text);
  label.change(&ComputedStyle::color, isCovered ? kCovered : kNotCovered);
}

std::uint64_t totalMoney() { return session().localPlayer() ? session().localPlayer()->totalMoney() : 0; }

// Kills

std::array<int, 3> segmentWidths(int fit, std::uint32_t kills, const KillGoals& goals) {
  std::array<int, 3> widths{};
  for (std::size_t i = 0; i < goals.size(); ++i) {
    const std::uint32_t from = i > 0 ? goals[i - 1] : 0, to = goals[i];
    // Without the second condition, equal goals would divide by zero and falling ones would wrap
    // around. With a fit of 60, 30 kills and goals of 25, 100 and 300, the first segment is full
    // at 60, the second gets 5 * 60 / 75 = 4 and the third stays 0. The product is taken in 64
    // bits, as kills times width can exceed 32.
    if (kills > from && to > from)
      widths[i] = static_cast<int>(std::int64_t{std::min(kills, to) - from} * fit / (to - from));
  }
  return widths;
}

void showKillSegments(int fit, const std::array<Widget*, 3>& fills, std::uint32_t kills, const KillGoals& goals) {
  const Ref<Image> image =
      Image::load(fmt::format("{}bestiary/{}", kImages, kills >= goals[2] ? "fill" : "progressbar-orange-small"));
  const auto widths = segmentWidths(fit, kills, goals);
  for (std::size_t i = 0; i < fills.size(); ++i) {
    Widget& fill = *fills[i];
    // The fill must have a parent, whose width stays 2 above that of a full segment however little
    // is filled.
    needed(fill.parent()).setWidth(fit + 2);
    fill.setVisible(widths[i] > 0);
    fill.setWidth(widths[i]);
    fill.change(&ComputedStyle::image, image);
  }
}

void showGoalTooltips(Widget& block, std::uint32_t kills, const KillGoals& goals) {
  // An unknown boss category has goals of 0, which 0 kills would already reach, so a last goal of
  // 0 never counts as complete.
  const bool isComplete = goals[2] > 0 && kills >= goals[2];
  for (std::size_t i = 0; i < goals.size(); ++i)
    block.find(fmt::format("ProgressBorder{}", i + 1))
        .setTooltip(fmt::format(" {} / {} {}", groupThousands(kills), groupThousands(goals[i]),
                                isComplete ? tr("(fully unlocked)") : ""));
}

void showKillProgress(Widget& block, int fit, std::uint32_t kills, const KillGoals& goals) {
  showKillSegments(fit, {&block.find("ProgressBack"), &block.find("ProgressBack33"), &block.find("ProgressBack55")},
                   kills, goals);
  showGoalTooltips(block, kills, goals);
  block.find("ProgressValue").setText(groupThousands(kills));
}

// Bosses

KillGoals bossGoals(int category) { return bossCategory(category) ? bossCategory(category)->goals : KillGoals{}; }

void showBossCategory(Widget& icon, int number) {
  const BossCategory* category = bossCategory(number);
  // The picture is found by the untranslated name; only the tooltip is translated.
  showImage(icon, "boss/icon_" + toLower(category ? category->name : "unknown"));
  if (!category) return icon.removeTooltip();
  icon.setTooltip(
      tr("%s\n\nFor unlocking a level, you will receive the following boss points:\nProwess: %d\nExpertise: "
         "%d\nMastery: %d",
         tr(category->name), category->points[0], category->points[1], category->points[2]));
}

void showBossStars(Widget& stars, std::uint32_t kills, int category) {
  // With 2 goals reached, bronze and silver are lit and gold is dark. An unknown category lights
  // none.
  const int reached = bossCategory(category) ? goalsReached(kills, bossGoals(category)) : 0;
  for (int i = 0; i < std::ssize(kStars); ++i)
    showImage(stars.find(kStars[i]), fmt::format("boss/icon_star_{}", i < reached ? kStars[i] : "dark"));
}

void showPager(Widget& pager, int page, int pages) {
  pager.find("PrevPageButton").setEnabled(page > 1);
  pager.find("NextPageButton").setEnabled(page < pages);
  pager.find("PageValue").setText(fmt::format("{} / {}", page, pages));
}

}  // namespace qn::game_cyclopedia
