/*
 * Names the mouse buttons and wheel directions, with None as zero.
 */
#pragma once

namespace qn {

enum class MouseButton { None, Left, Right, Middle, Fourth, Fifth };
enum class MouseWheel { None, Up, Down };

}  // namespace qn
