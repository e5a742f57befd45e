#pragma once

#include "engine/base/event_loop.h"
#include "engine/modules/module.h"

namespace qn {

/// Applies the options (see options.h) to the window, the mouse, the sound and the settings that all maps share. Other
/// modules follow their own options. Scripts also find the operations of the options window here.
class ClientOptions : public Module {
  OBJECT(ClientOptions)
 public:
  void init() override;

  /// Mutes everything, or brings back the volume from before.
  void toggleMute();

 private:
  void followWindow();
  void rescale();
  void rescaleSoon();
  void followCursors();
  void followMap();
  void followEffects();
  void followSound();

  Ref<Event> rescaling_;
  Ref<Object> preloading_;
  bool hasFocus_ = true, isRescaling_ = false;
  double scale_ = -1;  // that it has given the window; see Window::setScale
};

}  // namespace qn
