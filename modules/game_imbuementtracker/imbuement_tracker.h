#pragma once

#include "modules/game_mainpanel/side_window.h"

namespace qn {

namespace event {
struct TrackedItem;
}

/// What the character wears that can be imbued, and how long each imbuement lasts. The server is asked for these times
/// exactly while the window is open: whoever else has asked for them goes back to isOpen() afterwards.
class ImbuementTracker : public SideWindow {
  OBJECT(ImbuementTracker)
 public:
  /// By its key, such as "showLessThan1h"; false for an unknown one.
  bool getFilter(const std::string& key) const;
  /// Flips it. False, and nothing happens, for an unknown one.
  bool setFilter(const std::string& key);

 protected:
  ServedGames servedGames() const override { return {.minVersion = 1100}; }
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onOpen() override { requestDurations(); }
  void onClose() override { requestDurations(); }

 private:
  void requestDurations() const;
  void showItems(const std::vector<event::TrackedItem>& items);
  void showFilterMenu();
};

}  // namespace qn
