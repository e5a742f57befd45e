#pragma once

#include <string>

#include "engine/modules/module.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// The picture behind everything else while no game runs, with the program's version.
class Background : public Module {
  OBJECT(Background)
 public:
  void init() override;
  void terminate() override;

  void show() { picture_->show(); }
  void hide() { picture_->hide(); }
  void hideVersionLabel() { version().hide(); }
  void setVersionText(const std::string& text) { version().setText(text); }

 private:
  void cover();
  Widget& version() const { return picture_->find("clientVersionLabel"); }
  Ref<Widget> picture_;
};

/// The largest part of a picture, from its middle, that has the shape of the widget it covers.
Rect coveringPart(Size picture, Size covered);

}  // namespace qn
