#pragma once

#include "engine/graphics/painter.h"

namespace qn {

/// Text that can be read on any ground, with a dark edge around its letters.
void outlinedText(Painter& painter, const TextLayout& text, Point at, Color color);

/// Scales painted quads around a fixed point.
void enlarge(std::span<Vertex> quads, Point from, double scale);

}  // namespace qn
