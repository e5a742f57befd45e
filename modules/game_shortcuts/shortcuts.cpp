/*
 * Lets a phone player choose one of several shortcut icons, which the game interface then asks for
 * and resets through the callbacks given to it. The choice is not stored apart: it is the checked
 * state of the icons' images, and at most one is checked by a tap. Without a phone no widgets are
 * loaded, and the methods that go through icons or setVisible then do nothing.
 */
#include "modules/game_shortcuts/shortcuts.h"

#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"

namespace qn {

Class& Shortcuts::type() {
  static Class c = Class::of<Shortcuts>("Shortcuts", Controller::type())
                       .operation("getShortcut", &Shortcuts::getShortcut)
                       .operation("resetShortcuts", &Shortcuts::resetShortcuts)
                       .operation("getPanel", &Shortcuts::panel)
                       .operation("show", [](Shortcuts& shortcuts) { shortcuts.setVisible(true); })
                       .operation("hide", [](Shortcuts& shortcuts) { shortcuts.setVisible(false); });
  return c;
}

MODULE(game_shortcuts, Shortcuts, 1015)

void Shortcuts::onInit() {
  // Leaves before any widget exists, which is why the methods below check hasUi.
  if (!isOnPhone()) return;
  loadUi("shortcuts");
  if (auto* screen = loaded<GameInterface>()) {
    screen->phoneControls.add(this, "shortcuts", 0, panel());
    // The interface reads the choice through the first callback and clears it through the second.
    screen->tapShortcuts.add(this, "shortcuts", 0, {[this] { return getShortcut(); }, [this] { resetShortcuts(); }});
  }
  for (const Ref<Widget>& icon : icons())
    connect(this, icon->clicked, [this, &image = icon->find("image")] {
      // Read before the reset clears it. A tap on the chosen icon thus switches it off, and a tap
      // on another moves the choice there.
      const bool wasChosen = image.isChecked();
      resetShortcuts();
      image.setChecked(!wasChosen);
    });
  followOption(this, &Options::rightJoystick, [this](bool isJoystickRight) {
    // The panel takes the side across from the joystick, so that the two do not overlap.
    const AnchorEdge side = isJoystickRight ? AnchorEdge::Left : AnchorEdge::Right;
    // Without this the anchor of the former side would remain, and the panel would be held at left
    // and right together.
    panel()->removeAnchors();
    for (AnchorEdge edge : {side, AnchorEdge::Bottom}) panel()->anchor(edge, "parent", edge);
  });
}

void Shortcuts::onGameEnd() {
  // A choice must not carry over into the next game.
  resetShortcuts();
  setVisible(false);
}

std::vector<Ref<Widget>> Shortcuts::icons() const {
  return hasUi() ? ui().find("shortcutIcons").children() : std::vector<Ref<Widget>>();
}

std::string Shortcuts::getShortcut() const {
  // The first checked icon wins, and its id is the answer; an empty text means that none is
  // chosen.
  for (const Ref<Widget>& icon : icons())
    if (icon->find("image").isChecked()) return icon->id();
  return {};
}

void Shortcuts::resetShortcuts() {
  for (const Ref<Widget>& icon : icons()) icon->find("image").setChecked(false);
}

void Shortcuts::setVisible(bool on) {
  if (hasUi()) ui().setVisible(on);
}

}  // namespace qn
