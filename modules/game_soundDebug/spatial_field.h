#pragma once

#include "engine/view/creature_view.h"
#include "modules/game_soundDebug/sound_looks.h"

namespace qn::game_soundDebug {

/// The squares around the character, with the items that sound and the events of his floor.
class SpatialField {
 public:
  explicit SpatialField(Widget& window);
  void update(const SoundSnapshot& snapshot, bool isOverlayShown);
  void clear(const char* summary = "Map and radar markers follow positional audio.");

 private:
  void layFloor();
  void showItem(Widget& card, const SoundSnapshot::Anchor& item) const;
  void showEvent(Widget& burst, const SoundSnapshot::Burst& event) const;
  void applyTheme(double masterActivity, std::size_t events, std::size_t items);
  /// What lies beyond the grid stands on its edge: the result is then the tooltip's line about that.
  const char* centerOn(Widget& widget, Size size, const Position& place, int bias = 0) const;

  Ref<Widget> stage_, grid_, pulse_, core_, summary_;
  Ref<CreatureView> player_;
  Pool tiles_, bursts_, items_;
  Position listener_;
  int tile_ = 0;  // pixels
};

}  // namespace qn::game_soundDebug
