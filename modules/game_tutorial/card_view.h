#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"

namespace qn::game_tutorial {

/// One card on the screen: its details slide up under the mouse, and its start button turns into a confirmation. It
/// does without any part that the template lacks.
class CardView : public Object {
 public:
  explicit CardView(Widget& card);

  void showAtRest();
  void showChosen();
  /// The card and its parts by name, for scripts.
  Record widgets() const;

 private:
  void holdBackConfirmation();
  void watchHover(Widget& part);
  void followHover();
  void slideTo(int target);
  void placeDetails(int top);

  Weak<Widget> card_, details_, belowHead_, startArea_, selectButton_, confirmArea_, confirmButton_, highlight_;
  Ref<Event> settling_, slide_, arming_;
};

}  // namespace qn::game_tutorial
