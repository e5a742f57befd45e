#pragma once

#include "engine/toolkit/library/radio_group.h"
#include "modules/game_cyclopedia/tab.h"

namespace qn::game_minimap {
class Minimap;
class MinimapMark;
}  // namespace qn::game_minimap

namespace qn::game_cyclopedia {

/// The world from above: as a map, or as the pictures of the surface that the game data may bring.
class MapTab : public Tab {
  OBJECT(MapTab)
 protected:
  void onGameStart() override;
  void onShow(Widget& page) override;
  void onHide() override;

 private:
  game_minimap::Minimap& map() const;
  void wireControls(Widget& page);
  void loadMap();
  void loadMarks();

  void followCharacter();
  void changeFloor(int by);
  /// Towards a point of the compass, "n" or "north"; nothing for another name.
  void pan(std::string_view direction, int squares);
  void showFloor();
  void showCross();
  void loadSatelliteFloors();
  bool canShowSurface() const;
  void updateViewMode();

  void filterMark(game_minimap::MinimapMark& mark) const;
  void showMarksOf(const Widget& box, bool on);
  void showAllFlags(bool on);

  int virtualFloor_ = 7;
  std::uint16_t loadedFloors_ = 0;  // as bits
  std::optional<int> keptZoom_;     // the minimap's, while the tab keeps the marks in its place
  Ref<RadioGroup> views_;
};

}  // namespace qn::game_cyclopedia
