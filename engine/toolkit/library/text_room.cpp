#include "engine/toolkit/library/text_room.h"

namespace qn {

void widenForText(Widget& widget, int spare) {
  constexpr int kLeastSpare = 6;  // a frame on both sides
  const Looks& looks = widget.looks();
  if (widget.text().empty() || looks.textWrap || looks.autoFit != AutoFit::None || widget.element()) return;
  const int offset = std::abs(looks.textOffset.x);
  const int needed = widget.textSize().width + (looks.textAlign & AlignHorizontalCenter ? 2 * offset : offset);
  if (needed + std::min(spare, kLeastSpare) > widget.width()) widget.setWidth(needed + spare);
}

}  // namespace qn
