#pragma once

#include "engine/toolkit/library/pointer_cursor.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// A push button: it plays a click sound, never takes the focus, and shows the hand cursor.
class Button : public Widget {
  OBJECT(Button)
 public:
  Button();

 protected:
  bool onMouseRelease(Point point, MouseButton button) override;
  void onHoverChange(bool hovered) override;
  void onGeometryChange(const Rect& now, const Rect& before) override;
  void onTextChange(const std::string&, const std::string&) override { makeRoom(); }

 private:
  void makeRoom();

  bool growsWithText_ = false;  // see widenForText
  PointerCursor cursor_;
};

}  // namespace qn
