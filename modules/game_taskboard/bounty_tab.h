/*
 * Declares the cards for bounty tasks and talismans and the tab that fills them. The cards are
 * plain data with texts ready to show, and DESCRIBE names their fields. The tab keeps them in one
 * State, which full server data replaces as a whole, kill and balance updates change in place, and
 * reset() empties.
 */
#pragma once

#include "modules/game_taskboard/board_part.h"
#include "modules/game_taskboard/constants.h"
#include "modules/game_taskboard/helpers.h"

namespace qn::game_taskboard {

struct BountyCard {
  std::int64_t taskIndex = 0, raceId = 0;
  std::string name;
  std::optional<Outfit> outfit;
  std::int64_t current = 0, total = 0, rarity = 0;
  std::string backdrop, xp, points, reroll;
  bool isActive = false, isCompleted = false, canClaim = false;

  void setKills(std::int64_t kills, std::int64_t goal);
};
DESCRIBE(BountyCard, taskIndex, raceId, name, outfit, current, total, rarity, backdrop, xp, points, reroll, isActive,
         isCompleted, canClaim)

struct TalismanCard {
  // cost is the text to show, "-" once nothing is left to buy; price holds the number that is
  // compared with the balance.
  std::string icon, title, current, buttonText, cost;
  int statType = 0;
  bool isMaxed = false, upgradeable = false, showSeparator = false;
  std::string objection;  // why the button is grey
  std::int64_t price = 0;
};
DESCRIBE(TalismanCard, icon, title, current, buttonText, cost, statType, isMaxed, upgradeable, showSeparator, objection,
         price)

/// The bounties, of which one is hunted at a time, the tokens that reroll them, and the talismans.
class BountyTab : public BoardPart {
  OBJECT(BountyTab)
 public:
  using BoardPart::BoardPart;

  void onGameStart() override;
  void reset() override { state_ = {}; }
  void onBalance(ResourceType kind, std::uint64_t balance) override;
  void onSelected();
  /// The combo box shows the server's difficulty, and asks for nothing.
  void syncDifficultySelect();

 private:
  void onServerData(const Value& header, const Value& monsters, const Value& talismans);
  void onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed);
  // Expects the full list of tasks, since a list without an active one sets the tracker's slot
  // inactive.
  void updateTracker(const Value& monsters);

  void rerollMonsters();
  void claimReward();
  void claimDaily();
  void changeDifficulty(const Value& event);
  bool hasMostTokens() const;

  struct State {
    ShownList<BountyCard> tasks;
    ShownList<TalismanCard> talismans;
    // Difficulty 1 is also the default when the server's header names none.
    std::int64_t difficulty = 1, tokens = 0;
    bool isDailyOffered = false;
  } state_;
};

}  // namespace qn::game_taskboard
