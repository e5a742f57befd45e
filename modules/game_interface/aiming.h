#pragma once

#include "engine/game/thing.h"
#include "modules/game_interface/crosshair.h"

namespace qn::game_interface {

/// Target selection: the player has chosen an item, and clicks on what to use it with or on whom to offer it. Any other
/// click cancels, and so does Escape.
class Aiming {
 public:
  enum class Purpose { Use, Trade };

  /// The grabber is an unseen widget of the screen, to which the mouse belongs meanwhile.
  Aiming(Object* owner, Widget& screen, Widget& grabber);

  /// While the player aims already, the item takes the place of the other one. Nothing happens while somebody else,
  /// such as a menu, has the mouse.
  void start(Item& item, Purpose purpose);
  Item* item() const { return item_.get(); }
  /// Of the last start.
  std::optional<Purpose> purpose() const { return purpose_; }
  void end();
  /// The left button chooses what was under its press, any button ends it. False when the player does not aim.
  bool release(Point point, MouseButton button);

  /// With the item, on what the widget shows at this point.
  void hit(Widget& clicked, Point point, Purpose purpose) const;

 private:
  bool hit(const Thing* target, Purpose purpose) const;
  /// What a press at this point means, or none.
  Ref<Thing> targetAt(Point point) const;

  Widget *screen_, *grabber_;
  Ref<Item> item_;
  std::optional<Purpose> purpose_;
  /// Of a button, while the player aims.
  struct Press {
    MouseButton button;
    Ref<Thing> target;
  };
  std::optional<Press> pressed_;
  Crosshair crosshair_;
};

}  // namespace qn::game_interface
