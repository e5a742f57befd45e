/*
 * Replaces the label's own text painting with the outlined one, using the same layout, position
 * and colour.
 */
#include "engine/view/outlined_label.h"

#include "engine/view/outlined_text.h"

namespace qn {

Class& OutlinedLabel::type() {
  static Class c = Class::of<OutlinedLabel>("UIOutlinedLabel", Label::type());
  return c;
}

void OutlinedLabel::paintText(Painter& painter) { outlinedText(painter, textLayout(), textPosition(), looks().color); }

}  // namespace qn
