#pragma once

#include "engine/base/event_loop.h"
#include "engine/modules/module.h"

namespace qn {

/// Carries the options (see options.h) into the window, the mouse, the sound and what all maps have in common. What
/// belongs to other modules, they follow themselves. Scripts also find the operations of the options window here.
class ClientOptions : public Module {
  OBJECT(ClientOptions)
 public:
  void init() override;

  /// Mutes everything, or brings back the volume from before.
  void toggleMute();

 private:
  void followWindow();
  void rescaleSoon();
  void followCursors();
  void followMap();
  void followEffects();
  void followSound();

  Ref<Event> rescaling_;
  Ref<Object> preloading_;
  bool hasFocus_ = true;
};

}  // namespace qn
