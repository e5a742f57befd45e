#pragma once

#include "modules/game_cyclopedia/tab.h"
#include "modules/game_cyclopedia/tab/bosstiary/boss_list.h"
#include "modules/modulelib/tracking_choices.h"

namespace qn::game_cyclopedia {

/// All bosses with the player's kills, and which of them his tracker shows.
class BosstiaryTab : public Tab {
  OBJECT(BosstiaryTab)
 public:
  using Entries = std::vector<event::TrackedRace>;

  /// Turns to its page, now and when the next list has come.
  void showTracked(std::uint16_t raceId);
  void track(std::uint16_t raceId, bool isTracked, bool tellsServer = true);
  /// The server's list for the tracker, with what the player has chosen since.
  Entries withChoices(const Entries& reported);

 protected:
  void onGameStart() override;
  void onShow(Widget& page) override;

 private:
  void load(std::vector<event::Boss> bosses);
  std::optional<event::TrackedRace> entryOf(std::uint16_t raceId) const;
  const Entries& tracked() const;

  void search(const std::string& text);
  /// What the boxes and the search leave.
  void filterBosses();
  void changePage(bool previous, bool next);
  /// False when it is not among those that are listed.
  bool focusRace(std::uint16_t raceId);
  /// Ends the search, and ticks the boxes that hide it.
  void unhide(event::Boss boss);

  std::vector<BossRecord> listed() const;
  int pages() const;
  void readjustPages();
  void showPage();
  void addBoss(const BossRecord& record);

  std::vector<BossRecord> bosses_;  // sorted
  std::string search_;
  int page_ = 1;
  std::optional<std::uint16_t> pendingRaceId_;
  TrackingChoices choices_;
};

}  // namespace qn::game_cyclopedia
