#pragma once

#include "engine/protocol/messages/cyclopedia.h"
#include "modules/game_cyclopedia/tab.h"

namespace qn::game_cyclopedia {

/// The player's boss points, today's boosted boss, and the two slots for bosses whose loot is to be better.
class BossSlotsTab : public Tab {
  OBJECT(BossSlotsTab)
 public:
  struct Unlocked {
    std::uint16_t bossId = 0;
    std::uint8_t category = 0;
    std::string name;
  };

 protected:
  void onGameStart() override;
  void onShow(Widget& page) override;

 private:
  // Slots are 1 and 2.
  Widget& panelOf(int slot) const { return page().find(slot == 1 ? "LeftBase" : "RightBase"); }
  void load(const event::BossSlots& info);
  void showBoosted(const event::BossSlots& info);
  /// Shows one of the panel's three parts under a title.
  Widget& showPart(int slot, std::string_view id, const std::string& title);
  void showLocked(int slot, std::uint32_t points);
  void showChoice(int slot);
  void showActive(int slot, std::uint32_t raceId, const event::BossDetails& details);
  std::string removalText(int slot) const;
  // Their buttons
  void showSelection(int slot);
  void showRemoval(int slot);
  void listBosses(int slot);
  void select(int slot);
  void remove(int slot);

  std::vector<Unlocked> unlockBosses_;  // by name
  std::uint64_t removalPrices_[2] = {};
};
DESCRIBE(BossSlotsTab::Unlocked, bossId, category, name)

}  // namespace qn::game_cyclopedia
