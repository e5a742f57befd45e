#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/graphics/atlas.h"

namespace qn {

/// All that makes one picture: a colour, and the quads that are drawn over it in their order.
struct DrawList {
  /// Quads that follow each other with the same texture and shader.
  struct Batch {
    std::size_t first = 0, end = 0;  // vertices
    Atlas* atlas = nullptr;
    int page = -1;  // a texture of its own, 0 for the atlas's shared pages, -1 while all quads are plain
    std::uint8_t shader = 0;
    bool multiplies = false;
    float scale = 1;  // pixels for each unit
  };

  Color ground;
  Quads quads;
  std::vector<Rect> areas;  // for each quad, the pixels that it may touch
  std::vector<Batch> batches;

  void restart(Color color);
  /// Leaves out those that touch no pixel of a picture of this size.
  void add(std::span<const Vertex> more, Atlas& atlas, float scale, bool multiplies, Size picture);
};

/// Whether its sides, and those of its picture, run along the axes.
bool isUpright(const Vertex* quad);

}  // namespace qn
