#pragma once

#include "engine/protocol/messages/cyclopedia.h"
#include "modules/game_cyclopedia/tab.h"
#include "modules/game_mainpanel/docked_window.h"

namespace qn::game_cyclopedia {

/// The two side windows that count the kills of tracked creatures and bosses. They live beside the tabs, without a
/// page.
class Trackers : public Tab {
  OBJECT(Trackers)
 public:
  using Entries = std::vector<event::TrackedRace>;
  enum Kind { kBestiary, kBosstiary };

  /// In the order in which they came.
  const Entries& entries(Kind kind) const { return trackers_[kind].entries; }
  void setEntries(Kind kind, Entries entries);
  bool isTracked(std::uint16_t creature) const;
  /// At once, without waiting for the server. Bosses are tracked through their tab.
  void trackCreature(std::uint16_t raceId, bool isTracked, const std::optional<event::TrackedRace>& entry,
                     bool tellsServer = true);

 protected:
  void onGameStart() override;
  void onShow(Widget&) override {}

 private:
  struct Tracker {
    Ref<DockedWindow> window;  // none where the game's version has no such list
    Entries entries;
  };

  void buildWindow(Kind kind);
  void take(const event::CyclopediaTracker& list);
  void render(Kind kind);
  void toggle(Kind kind);
  void refreshBestiaryTracker();
  void refreshBosstiaryTracker();
  void scheduleBosstiaryTrackerRetry(std::optional<int> delay);
  bool openTrackedCreature(Kind kind, std::uint16_t raceId);
  bool onTrackerClick(Kind kind, std::uint16_t raceId, Point at, MouseButton button);

  /// The character's own; the first look at them stores the defaults.
  Record filters(Kind kind) const;
  void saveFilters(Kind kind, const Record& filters) const;
  void setTrackerFilter(Kind kind, const std::string& key, bool value);
  bool showMenu(Kind kind, std::optional<Point> at);

  std::array<Tracker, 2> trackers_;
  bool isBossListAwaited_ = false, isRetryScheduled_ = false;
};

}  // namespace qn::game_cyclopedia
