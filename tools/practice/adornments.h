#pragma once

#include "tools/practice/picture.h"

// What surrounds a figure that stands in the middle of a picture of two by two squares. The direction counts from north
// to west, the turn runs from 0 to 1 through the animation.

namespace qn::art {

Picture wingsPicture(int direction, double turn);
Picture auraPicture(int direction, double turn);

}  // namespace qn::art
