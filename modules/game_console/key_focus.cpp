#include "modules/game_console/key_focus.h"

#include <memory>

#include "engine/graphics/keys.h"
#include "engine/toolkit/library/mini_window.h"

namespace qn::game_console {

namespace {

bool hasClickedIntoField() {
  const Widget* focused = &root();
  while (focused->focusedChild()) focused = focused->focusedChild();
  return dynamic_cast<const TextEdit*>(focused) && focused->isHovered();
}

}  // namespace

void keepKeysInChat(Object* owner, GameInterface& screen, Widget& input) {
  std::vector<Weak<Widget>> panels;  // what comes later may be a dialog
  for (const Ref<Widget>& child : screen.rootPanel().children())
    if (!dynamic_cast<WindowWidget*>(child.get())) panels.emplace_back(child);

  const auto isTakingBack = std::make_shared<bool>(false);  // its own changes need no answer
  const auto takeBack = [&screen, &input, panels, isTakingBack] {
    Widget &frame = screen.bottomPanel(), &line = needed(input.parent());
    const Widget* holder = screen.rootPanel().focusedChild();
    const bool isIdle = !holder || dynamic_cast<const MiniWindow*>(holder) ||
                        std::ranges::find(panels, holder, &Weak<Widget>::get) != panels.end();
    *isTakingBack = true;
    if (isIdle && frame.isShown() && !screen.isFocusHeld() && !hasClickedIntoField())
      screen.rootPanel().focusChild(&frame, FocusReason::Other);
    frame.focusChild(&line, FocusReason::Other);
    line.focusChild(input.isShown() ? &input : nullptr, FocusReason::Other);
    *isTakingBack = false;
  };
  // In the next turn the focus has arrived where it goes.
  const auto takeBackSoon = [&input, takeBack, isTakingBack] {
    if (!*isTakingBack) addEvent(&input, takeBack);
  };
  for (Widget* parent : {&screen.rootPanel(), &screen.bottomPanel(), input.parent()})
    connect(owner, parent->childFocusChanged, takeBackSoon);
  connect(owner, screen.focusRefused, takeBackSoon);
  takeBack();
}

void passKeysOn(TextEdit& line, Widget& screen) {
  Widget& around = needed(line.parent());
  around.setKeyRepeatDelay(screen.keyRepeatDelay());
  connect(&line, around.keyDown, [&line, &screen](int key, int modifiers) {
    const bool isForLine = key == KeyEnter || line.uses(key, modifiers);
    return !isForLine && screen.keyDown(screen, key, modifiers);
  });
  connect(&line, around.keyPressed,
          [&screen](int key, int modifiers, int ticks) { return screen.keyPressed(screen, key, modifiers, ticks); });
  // He may have turned to another field since the key went down.
  connect(&line, root().keyUp,
          [&screen](int key, int modifiers) { return !screen.hasKeys() && screen.keyUp(screen, key, modifiers); });
}

}  // namespace qn::game_console
