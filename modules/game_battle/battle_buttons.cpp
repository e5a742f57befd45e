/*
 * Hands out pooled creature buttons to all battle lists and turns mouse input on them into looks,
 * attacks, menus and map frames. get takes a button from the pool or makes one, and giveBack
 * strips it of its creature and returns it. The press handler remembers the creature, and the
 * release handler acts on that one. hovered_ is shared by all lists, and showFrame combines it
 * with the session's attacked and followed creature to pick one colour.
 */
#include "modules/game_battle/battle_buttons.h"

#include "engine/graphics/window.h"
#include "engine/protocol/messages/actions.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/keyboard.h"
#include "engine/view/creature_marks.h"
#include "modules/game_interface/game_interface.h"

namespace qn::game_battle {
namespace {

bool isOtherHeld(MouseButton button) {
  return Window::the().isButtonPressed(button == MouseButton::Left ? MouseButton::Right : MouseButton::Left);
}

/// On a phone the player may have chosen what this tap does: then it does the same as on the map.
bool answerTap(Creature& creature, Point point) {
  auto* screen = loaded<GameInterface>();
  const std::vector<TapShortcuts> panels = screen ? screen->tapShortcuts.entries() : std::vector<TapShortcuts>();
  const std::string chosen = panels.empty() ? "" : panels.front().chosen();
  return !chosen.empty() && chosen != "none" &&
         screen->processMouseAction({.point = point,
                                     .look = &creature,
                                     .use = &creature,
                                     .creature = &creature,
                                     .creatureAtPlace = &creature});
}

}  // namespace

void BattleButtons::destroy() {
  Object::destroy();
  for (const Ref<CreatureButton>& button : std::exchange(waiting_, {})) button->destroy();
}

Ref<CreatureButton> BattleButtons::create() {
  const auto made = Widget::create<CreatureButton>("BattleButton");
  if (!made) throw std::runtime_error(Widget::failure());
  CreatureButton& button = *made;
  button.setOn(true);
  connect(this, button.hoverChanged, [this, &button](bool isHovered) { onHoverChange(button, isHovered); });
  connect(this, button.mousePressed, [this, &button](Point, MouseButton pressed) {
    // The creature is noted at the press, because the button may serve another one by the time it
    // is released.
    pressed_ = Weak<Creature>(button.creature());
    // A press with no other button down begins a new click, so a cancellation left over from an
    // earlier one must not swallow its release.
    if (!isOtherHeld(pressed)) cancelNextRelease_ = false;
    return pressed == MouseButton::Right;  // or the window would show its own menu
  });
  connect(this, button.mouseReleased,
          [this, &button](Point point, MouseButton released) { return onMouseRelease(button, point, released); });
  return made;
}

Ref<CreatureButton> BattleButtons::get(Creature& creature) {
  if (waiting_.empty()) waiting_.push_back(create());
  const Ref<CreatureButton> button = std::move(waiting_.back());
  waiting_.pop_back();
  button->setup(creature, true);
  button->hide();  // until the list shows it
  showMarks(*button);
  return button;
}

void BattleButtons::giveBack(CreatureButton& button) {
  // The pool's reference comes first, so the button is still held when it loses its parent.
  waiting_.emplace_back(&button);
  InputRouter::the().reuse(button);
  button.setParent(nullptr);
  // Kept for showFrame at the end, when the button no longer knows its creature.
  const Ref<Creature> creature = button.creature();
  button.setCreature(nullptr);  // first, so that it leaves the frame alone
  button.resetState();
  if (hovered_.get() != &button) return;
  hovered_ = {};
  showFrame(*creature);
}

void BattleButtons::showMarks(CreatureButton& button) {
  button.setTarget(button.creature() == session().attackedCreature());
  button.setFollowed(button.creature() == session().followedCreature());
}

void BattleButtons::showFrame(Creature& creature) const {
  const bool isHovered = hovered_ && hovered_->creature() == &creature;
  std::optional<Color>& frame = CreatureMarks::change(creature).frame;
  // Attack outranks follow, and both outrank hovering, which gives white; a creature with none of
  // these loses its frame.
  if (&creature == session().attackedCreature())
    frame = CreatureButton::targetColor(isHovered);
  else if (&creature == session().followedCreature())
    frame = CreatureButton::followedColor(isHovered);
  else
    frame = isHovered ? std::optional(Color{255, 255, 255}) : std::nullopt;
}

void BattleButtons::onHoverChange(CreatureButton& button, bool isHovered) {
  // Leaving clears hovered_ only if it still names this button, for the next one may have been
  // entered already.
  if (isHovered)
    hovered_ = &button;
  else if (hovered_.get() == &button)
    hovered_ = {};
  button.setHovered(isHovered);
}

bool BattleButtons::onMouseRelease(CreatureButton& button, Point point, MouseButton released) {
  if (released != MouseButton::Left && released != MouseButton::Right) return false;
  if (std::exchange(cancelNextRelease_, false)) return false;
  const Ref<Creature> creature = pressed_.get();
  const Widget* room = button.parent() ? button.parent()->parent() : nullptr;
  // The release counts only if the creature still stands on a tile and the point lies inside the
  // widget two levels above the button.
  if (!creature || !creature->tile() || !button.isPressed() || !room || !room->containsPoint(point)) return false;

  // With both buttons held, releasing left finds right still down: that sends the look and sets
  // the flag, and the release of right then ends at the exchange above.
  cancelNextRelease_ = isOtherHeld(released);
  if (cancelNextRelease_ || (released == MouseButton::Left && InputRouter::the().modifiers() & ShiftModifier)) {
    session().send(request::Look{.thing = creature->reference(), .fromBattleList = true});
  } else if (released == MouseButton::Left) {
    if (answerTap(*creature, point)) return true;
    const bool isTarget = creature == session().attackedCreature();
    // A click on the target ends the attack, but the second press of a double click does not, or
    // it would undo the attack that the first has just begun.
    if (!isTarget || !InputRouter::the().isSecondPress()) session().attack(isTarget ? nullptr : creature.get());
  } else if (auto* screen = loaded<GameInterface>()) {
    screen->createThingMenu(point, nullptr, nullptr, creature.get());
  }
  return true;
}

}  // namespace qn::game_battle
