#pragma once

#include <string>

#include "engine/base/event_loop.h"
#include "engine/modules/module.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// The picture behind everything else while no game runs, with sparks that drift over it and the program's version.
class Background : public Module {
  OBJECT(Background)
 public:
  void init() override;
  void terminate() override;

  void show();
  void hide();
  void hideVersionLabel() { version().hide(); }
  void setVersionText(const std::string& text) { version().setText(text); }

 private:
  void cover();
  void changeEffect();
  Widget& version() const { return picture_->find("clientVersionLabel"); }
  Ref<Widget> picture_;
  Ref<Event> nextEffect_;
  bool isFirstNext_ = true;  // of the two effects
};

namespace client_background {

/// The largest part of a picture, from its middle, that has the shape of the widget it covers.
Rect coveringPart(Size picture, Size covered);

}  // namespace client_background

}  // namespace qn
