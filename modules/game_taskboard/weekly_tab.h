/*
 * Declares the cards of the weekly tab and the tab itself, which holds them together with the
 * header and the summary in one State. Full server data replaces that State, and kill updates
 * change cards within it. The DESCRIBE lists name the fields of each card, so a new field has to
 * be added there too.
 */
#pragma once

#include "modules/game_taskboard/board_part.h"
#include "modules/game_taskboard/helpers.h"
#include "modules/game_taskboard/week.h"

namespace qn::game_taskboard {

struct KillCard {
  int raceId = 0;
  std::string name, fullName;
  std::optional<Outfit> outfit;
  std::int64_t current = 0, total = 0;
  bool finished = false, showProgress = false, anyCreature = false;
};
DESCRIBE(KillCard, raceId, name, fullName, outfit, current, total, finished, showProgress, anyCreature)

struct DeliveryCard {
  // Kept as the server told it; itemType() is what limits the range.
  std::int64_t itemId = 0;
  // The caption is the item's name with its words capitalized.
  std::string itemName, caption;
  std::int64_t current = 0, total = 0;
  bool delivered = false, finished = false;
  // Tells the server which delivery is meant when the item is handed over.
  std::int64_t slotIndex = 0;
  bool canDeliver = false, showProgress = false;
};
DESCRIBE(DeliveryCard, itemId, itemName, caption, current, total, delivered, finished, slotIndex, canDeliver,
         showProgress)

struct DifficultyChoice {
  int id = 0;
  std::string name;
  int minLevel = 0;
  bool canSelect = false;
  // Set only while canSelect is false, to name the level that is needed.
  std::optional<std::string> tooltip;
};
DESCRIBE(DifficultyChoice, id, name, minLevel, canSelect, tooltip)

/// The week's kill and delivery tasks, and the choice of a difficulty with which each week begins.
class WeeklyTab : public BoardPart {
  OBJECT(WeeklyTab)
 public:
  using BoardPart::BoardPart;

  void onGameStart() override;
  // Without a header and choices, isDifficultyPending() is false until the next server data.
  void reset() override { state_ = {}; }
  void onSelected();
  /// He must choose a difficulty first. False while his level allows none.
  bool isDifficultyPending() const;

 private:
  void onServerData(const Value& header, const Value& monsters, const Value& items);
  void onKillUpdate(int raceId, std::int64_t kills, std::int64_t goal, std::optional<int> completed);
  void refreshSummary();
  void updateChoice();

  void selectDifficulty(const Value& id);
  void deliverItem(const Value& itemId, const Value& slotIndex);
  void addMenusToDeliveries();
  void showDeliveryMenu(std::uint16_t itemId, const std::string& itemName, Point at);
  void showInMarket(std::uint16_t itemId);

  // Replaced as a whole by reset() and onServerData(), so a new member is cleared along with the
  // others.
  struct State {
    std::optional<WeekHeader> header;
    WeekSummary summary;
    ShownList<KillCard> kills;
    ShownList<DeliveryCard> deliveries;
    ShownList<DifficultyChoice> difficulties;
    // isPending says that a choice is due. showsChoice says that it is on display, for which the
    // board must also be open with this tab active.
    bool isPending = false, showsChoice = false;
  } state_;
};

}  // namespace qn::game_taskboard
