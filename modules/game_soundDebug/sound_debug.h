#pragma once

#include "modules/game_soundDebug/map_overlay.h"
#include "modules/game_soundDebug/mix_view.h"
#include "modules/game_soundDebug/spatial_field.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// Shows what the sound system mixes at this moment, and where the sounds are. It only reads.
class SoundDebug : public Controller {
  OBJECT(SoundDebug)
 public:
  void toggle();
  void close();
  /// Takes a snapshot and shows it; the open window does so by itself.
  void update();
  void show(const SoundSnapshot& snapshot);

 protected:
  void onInit() override;
  void onTerminate() override { views_.reset(); }

 private:
  struct Views {
    explicit Views(Widget& window) : mix(window), field(window) {}
    game_soundDebug::MixView mix;
    game_soundDebug::SpatialField field;
    game_soundDebug::MapOverlay overlay;
  };
  bool isOpen() const { return views_ && window_ && window_->isShown(); }
  void followVisibility();
  void syncOverlayVisibility();
  void clearVisuals();

  Weak<Widget> window_, button_;
  std::unique_ptr<Views> views_;
  Ref<Event> tick_;
};

}  // namespace qn
