#pragma once

#include "engine/view/map_view.h"
#include "modules/game_soundDebug/sound_looks.h"

namespace qn::game_soundDebug {

/// Rings on the game's map where the latest sounds were. Clicks pass through them.
class MapOverlay {
 public:
  ~MapOverlay();
  /// Over this map; hidden without one.
  void showOn(MapView* map);
  bool isShown() const { return widget_ && widget_->isShown(); }
  void update(const std::vector<SoundSnapshot::Burst>& events);

 private:
  Weak<Widget> widget_;
  Weak<MapView> map_;
  Pool markers_;
};

}  // namespace qn::game_soundDebug
