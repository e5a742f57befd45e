#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "engine/base/name.h"
#include "engine/base/translation_marker.h"
#include "engine/base/value.h"

// The numbers that board and server agree on, and the board's tables.

namespace qn::game_taskboard {

enum class BountyAction : std::uint8_t { Reroll, Select, ClaimReward, ChangeDifficulty, Request, ClaimDaily };
enum class WeeklyAction : std::uint8_t { SelectDifficulty, DeliverItem, RefreshData };
enum class OfferType { Item, Mount, Outfit, ItemDouble, BonusPromotion, WeeklyExpansion };

/// One of the module's own.
std::string picturePath(std::string_view name);

// Bounties

constexpr int kRerollTokenCap = 10;

struct TalismanKind {
  const char *title, *icon;
  int firstValue, firstStep;  // hundredths of a percent: the server names no value before the first upgrade
};
constexpr TalismanKind kTalismans[] = {
    {N_("Damage Against\nCreatures"), "icon-bountyring-damageagainstmonster", 250, 50},
    {N_("Life Leech"), "icon-bountyring-lifeleech", 250, 50},
    {N_("More Loot"), "icon-bountyring-moreloot", 250, 50},
    {N_("Chance for Double\nBeast Scroll Progress"), "icon-bountyring-doublebestiarychance", 500, 100}};

std::string rarityBackdrop(std::int64_t rarity);

// The week

struct Difficulty {
  int id;
  const char* name;
  int minLevel, killTaskPoints;
};
constexpr Difficulty kDifficulties[] = {
    {1, N_("Beginner"), 8, 25}, {2, N_("Adept"), 30, 50}, {3, N_("Expert"), 150, 100}, {4, N_("Master"), 300, 200}};
constexpr int kDeliveryTaskPoints = 75, kDefaultTaskSlots = 6, kSoulsealsPerTask = 1, kWeeklyTrackerSlots = 9;
/// Completed tasks at the ends of the progress bar's sections.
constexpr std::array kWeeklyThresholds = {0, 4, 8, 12, 16, 18};
constexpr int kWeeklySections = kWeeklyThresholds.size() - 1;

// The shop

std::string offerBackdrop(OfferType type);

constexpr const char* kBonusTitle = N_("Bonus Promotion Point");
constexpr const char* kBonusDescription =
    N_("Earn up to 50 Promotion Points to spend in your Wheel of Destiny.\nAlready purchased %d / 50.");
constexpr const char* kBonusPicture = "icon_tasksystem_promotionpoint";

/// All of it as scripts know it: "BOUNTY_ACTION_REROLL". None for any other name.
Value constantNamed(Name name);

}  // namespace qn::game_taskboard
