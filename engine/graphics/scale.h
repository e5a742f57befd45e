#pragma once

namespace qn {

/// Screen pixels for each unit of layouts: the window sets it; glyphs and pictures are made for it.
double screenScale();
void setScreenScale(double scale);

}  // namespace qn
