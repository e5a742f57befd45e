/*
 * Registers the label under the name UIMessageLabel and draws its text with an outline, at the
 * label's own position and colour.
 */
#include "modules/game_textmessage/message_label.h"

#include "engine/view/outlined_text.h"

namespace qn::game_textmessage {

Class& MessageLabel::type() {
  static Class c = Class::of<MessageLabel>("UIMessageLabel", Label::type());
  return c;
}

void MessageLabel::paintText(Painter& painter) { outlinedText(painter, textLayout(), textPosition(), looks().color); }

}  // namespace qn::game_textmessage
