#pragma once

#include "modules/game_mainpanel/main_column_panel.h"
#include "modules/game_minimap/minimap.h"

namespace qn {

/// The window of the minimap, first in the main column, and what the character has explored: it is read when a game
/// starts, and saved every minute and when the game ends.
class MinimapWindow : public MainColumnPanel {
  OBJECT(MinimapWindow)
 public:
  /// Wherever it is shown just now.
  game_minimap::Minimap& minimap() const { return *minimap_; }

  /// Over the whole game screen, or back into the window and to the character. Where the player has moved the large map
  /// to, it opens again until he has gone elsewhere.
  void toggleFullMap();
  /// The encyclopaedia's map, where the server knows one.
  void openCyclopediaMap();
  /// Whoever has that map answers true.
  static inline Signal<"onCyclopediaMap"> cyclopediaMapWanted;

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;
  bool isShownElsewhere() const override { return minimap_->isFullView(); }

 private:
  void wireButtons();
  void followCharacter();
  void showFloor();
  void showTime(int minutes);

  Ref<game_minimap::Minimap> minimap_;
  std::optional<MapPoint> chosenCamera_;  // where he has left the full view
  MapPoint openedAt_, closedAt_;
  Ref<Slot> closing_;
};

}  // namespace qn
