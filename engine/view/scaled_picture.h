#pragma once

#include "engine/graphics/painter.h"

namespace qn {

/// Figures of the game in a widget: quads in sprite pixels, of which `frame` fills the widget's room as large as it
/// can.
struct ScaledPicture {
  Quads& quads;
  Rect frame;
  bool isMirrored = false, isSmooth = false;

  /// In the middle of the room, in its proportions.
  void paint(Painter& painter, const Rect& room, std::string_view shader = {});
};

}  // namespace qn
