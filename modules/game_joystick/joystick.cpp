/*
 * Turns a finger held on the phone's pad into a stream of directions. A press stores the touch and
 * starts steer, which schedules itself again until the button is up or the pad is out of sight.
 * Moves only update the stored touch, and the next repeat reads it. Off the phone no UI is loaded,
 * so the other methods check for it first.
 */
#include "modules/game_joystick/joystick.h"

#include "engine/graphics/window.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

using namespace game_joystick;

namespace {
// Also the longest that a move of the finger waits before it is read.
constexpr int kRepeatMs = 20;
}

Class& Joystick::type() {
  static Class c = Class::of<Joystick>("Joystick", Controller::type())
                       .operation("addOnJoystickMoveListener", &Joystick::setListener)
                       .operation("getPanel", &Joystick::panel)
                       .operation("show", [](Joystick& joystick) { joystick.setVisible(true); })
                       .operation("hide", [](Joystick& joystick) { joystick.setVisible(false); });
  return c;
}

MODULE(game_joystick, Joystick, 1015)

void Joystick::onInit() {
  if (!isOnPhone()) return;
  loadUi("joystick");
  Widget& pad = *panel();
  if (auto* screen = loaded<GameInterface>()) screen->phoneControls.add(this, "joystick", 0, &pad);
  connect(this, pad.mousePressed, [this](Point point, MouseButton button) {
    if (button != MouseButton::Left) return false;
    // The touch is stored first, because steer reads it at once.
    touchAt(point);
    steer();
    return true;
  });
  connect(this, pad.mouseMoved, [this](Point point, Point) {
    touchAt(point);
    return true;
  });
  connect(this, pad.mouseReleased, [this](Point, MouseButton button) {
    if (button != MouseButton::Left) return false;
    letGo();
    return true;
  });
  followOption(this, &Options::rightJoystick, [&pad](bool isRight) {
    const AnchorEdge side = isRight ? AnchorEdge::Right : AnchorEdge::Left;
    // The anchors of the other side must go, or the pad would be held at both edges when the
    // option changes.
    pad.removeAnchors();
    for (AnchorEdge edge : {side, AnchorEdge::Bottom}) pad.anchor(edge, "parent", edge);
  });
}

void Joystick::onGameStart() {
  if (!hasUi()) return;
  panel()->raise();
  panel()->show();
}

void Joystick::onGameEnd() {
  if (!hasUi()) return;
  letGo();
  panel()->hide();
}

void Joystick::setVisible(bool on) {
  // Hiding the pad in the middle of a press is enough to stop the walking: the next repeat finds
  // it invisible and lets go.
  if (hasUi()) ui().setVisible(on);
}

void Joystick::touchAt(Point point) {
  const Rect pad = panel()->rect();
  // May leave the range from 0 to 1 when the finger slides off: on a pad 200 wide, a point 250
  // from its left edge gives 1.25. Those who use it cope with that.
  touch_ = {static_cast<double>(point.x - pad.x) / pad.width, static_cast<double>(point.y - pad.y) / pad.height};
}

void Joystick::steer() {
  if (!hasUi()) return;
  // The release may never come to the pad: a window opens, or it is hidden.
  if (!Window::the().isButtonPressed(MouseButton::Left) || !panel()->isVisible()) return letGo();
  // A second press may come while a repeat is pending; without this, two chains would run side by
  // side.
  if (repeat_) repeat_->cancel();
  repeat_ = scheduleEvent(
      this, [this] { steer(); }, kRepeatMs);
  placeKnob(knobOffset(touch_));
  const Listener listener = listener_;  // it may set another
  if (const auto direction = directionOf(touch_); direction && listener) listener(*direction, true);
}

void Joystick::letGo() {
  if (repeat_) repeat_->cancel();
  // No offset puts the knob back in the middle.
  placeKnob({});
}

void Joystick::placeKnob(Point offset) {
  Widget& knob = ui().find("pointer");
  knob.setMargin(&Borders::left, offset.x);
  knob.setMargin(&Borders::top, offset.y);
}

}  // namespace qn
