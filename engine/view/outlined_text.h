#pragma once

#include "engine/graphics/painter.h"

namespace qn {

/// Text that can be read on any ground, with a dark edge around its letters.
void outlinedText(Painter& painter, const TextLayout& text, Point at, Color color);

/// Makes what was painted larger, away from a place that stays.
void enlarge(std::span<Vertex> quads, Point from, double scale);

}  // namespace qn
