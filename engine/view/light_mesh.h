#pragma once

#include "engine/graphics/painter.h"
#include "engine/view/map_painter.h"

namespace qn {

/// Light over the picture of the map: a fine mesh of colours that multiply what is there (Renderer::setMultiplying).
class LightMesh {
 public:
  /// `ambient` is there without any lamp. The mesh lies on the squares, whose corner is at `originX`, `originY`, so
  /// that it does not crawl when the camera moves.
  void build(Quads& out, Size picture, double originX, double originY, Color ambient,
             std::span<const SeenLight> lights);

 private:
  /// The darkness at each point. Lamps reduce it by a factor, so that many together never overexpose.
  struct Dark {
    float r, g, b;
  };
  std::vector<Dark> dark_;
};

/// Without lamps, on a floor of the map; never darker than the share that the player wants.
Color ambientLight(int z, int minutes, double least);

}  // namespace qn
