#include "engine/toolkit/library/text_room.h"

#include "engine/toolkit/layout_pass.h"

namespace qn {

void widenForText(Widget& widget, int spare) {
  constexpr int kLeastSpare = 10;  // a frame on both sides, and some air
  const ComputedStyle& looks = widget.looks();
  if (widget.text().empty() || looks.textWrap || looks.autoFit != AutoFit::None || widget.element()) return;
  const int given = LayoutPass::wish(widget).width;
  if (given < 0) return;  // it is as wide as its parent makes it
  const int offset = std::abs(looks.textOffset.x);
  const int needed = widget.textSize().width + (looks.textAlign & AlignHorizontalCenter ? 2 * offset : offset);
  if (needed + std::min(spare, kLeastSpare) > given) widget.setWidth(needed + spare);
}

}  // namespace qn
