/*
 * Fits quads into a room with one scale for both directions, centres them and hands them to the
 * painter. The caller's quads are changed in place, so they must be built anew before each paint.
 */
#include "engine/view/scaled_picture.h"

#include <algorithm>

#include "engine/graphics/painter.h"
#include "engine/graphics/shaders.h"

namespace qn {

void ScaledPicture::paint(Painter& painter, const Rect& room, std::string_view shader) {
  if (room.isEmpty() || frame.isEmpty()) return;
  // A frame of 64 by 32 in a room of 100 by 100 gets scale 1.5625: it is 100 by 50, with top 25
  // below the room's.
  const float scale = std::min(static_cast<float>(room.width) / static_cast<float>(frame.width),
                               static_cast<float>(room.height) / static_cast<float>(frame.height));
  const float left = static_cast<float>(room.x) +
                     (static_cast<float>(room.width) - static_cast<float>(frame.width) * scale) / 2,
              top = static_cast<float>(room.y) +
                    (static_cast<float>(room.height) - static_cast<float>(frame.height) * scale) / 2;
  const std::uint8_t number = Shaders::the().numberOf(shader);
  for (Vertex& vertex : quads) {
    // Mirrors within the frame: from 0 to 32, x 4 becomes 28.
    const float x = isMirrored ? static_cast<float>(frame.x + frame.right()) - vertex.x : vertex.x;
    vertex.x = left + (x - static_cast<float>(frame.x)) * scale;
    vertex.y = top + (vertex.y - static_cast<float>(frame.y)) * scale;
    if (isSmooth) vertex.flags &= static_cast<std::uint8_t>(~Vertex::Sharp);
    // Number 0 leaves each vertex the shader it has.
    if (number) vertex.shader = number;
  }
  // Each quad begins with its left upper corner, also in a mirror.
  if (isMirrored)
    for (std::size_t i = 0; i + 3 < quads.size(); i += 4) {
      std::swap(quads[i], quads[i + 1]);
      std::swap(quads[i + 2], quads[i + 3]);
    }
  painter.quads(quads);
}

}  // namespace qn
