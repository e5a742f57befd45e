#pragma once

#include <span>

#include "engine/protocol/messages/cyclopedia.h"
#include "engine/toolkit/widget.h"
#include "rules/bosses.h"

// What the tabs about creatures and bosses, and the trackers, show alike. The styles are in race_widgets.qnui.

namespace qn::game_cyclopedia {

inline constexpr const char* kImages = "/game_cyclopedia/images/";

/// As the game data spell it; "?" when they have no such race.
std::string raceName(std::uint32_t raceId);
/// As scripts give it, also as a text; none for what is no race's number.
std::optional<std::uint16_t> raceIdOf(const Value& value);
/// It walks on the spot in a creature view; one that the player has never met is a black shape.
void showRace(Widget& view, std::uint32_t raceId, bool isKnown = true);
/// A picture of this module.
void showImage(Widget& widget, const std::string& name);
/// In the colour of what the player can pay, or cannot.
void showPrice(Widget& label, const std::string& text, bool isCovered);
/// What he carries and has in the bank; 0 outside a game.
std::uint64_t totalMoney();

// Kills

/// How much of each of the three segments is filled, when a full one is `fit` wide.
std::array<int, 3> segmentWidths(int fit, std::uint32_t kills, const KillGoals& goals);
void showKillSegments(int fit, const std::array<Widget*, 3>& fills, std::uint32_t kills, const KillGoals& goals);
/// On the block's "ProgressBorder1" to "ProgressBorder3".
void showGoalTooltips(Widget& block, std::uint32_t kills, const KillGoals& goals);
/// All of a "KillProgress".
void showKillProgress(Widget& block, int fit, std::uint32_t kills, const KillGoals& goals);

// Bosses. An unknown category has a question mark and no goals.

KillGoals bossGoals(int category);
void showBossCategory(Widget& icon, int category);
/// On a "BossStars".
void showBossStars(Widget& stars, std::uint32_t kills, int category);

// Pages, counted from 1

inline int pageCount(std::size_t items, std::size_t perPage) {
  return static_cast<int>(std::max<std::size_t>((items + perPage - 1) / perPage, 1));
}
template <class T>
std::vector<T> itemsOfPage(const std::vector<T>& items, int page, std::size_t perPage) {
  const auto at = [&](int pages) { return items.begin() + std::min(items.size(), pages * perPage); };
  return {at(page - 1), at(page)};
}
/// On a "Pager".
void showPager(Widget& pager, int page, int pages);

}  // namespace qn::game_cyclopedia
