/*
 * Keeps one scale for the process, 1 until set; zero, negative or NaN becomes 1.
 */
#include "engine/graphics/scale.h"

namespace qn {

namespace {
double scale = 1;
}

double screenScale() { return scale; }
void setScreenScale(double value) { scale = value > 0 ? value : 1; }

}  // namespace qn
