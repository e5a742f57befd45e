#include "modules/game_console/key_focus.h"

#include <memory>

#include "engine/base/scoped_flag.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/mini_window.h"

namespace qn::game_console {

namespace {

const TextEdit* focusedField() {
  const Widget* focused = &root();
  while (focused->focusedChild()) focused = focused->focusedChild();
  return dynamic_cast<const TextEdit*>(focused);
}

bool hasClickedIntoField() {
  const TextEdit* field = focusedField();
  return field && field->isHovered();
}

}  // namespace

void keepKeysInChat(Object* owner, GameInterface& screen, ChatInput& input) {
  std::vector<Weak<Widget>> panels;  // what comes later may be a dialog
  for (const Ref<Widget>& child : screen.rootPanel().children())
    if (!dynamic_cast<WindowWidget*>(child.get())) panels.emplace_back(child);

  const auto isTakingBack = std::make_shared<bool>(false);  // its own changes need no answer
  const auto takeBack = [&screen, &input, panels, isTakingBack] {
    Widget &game = screen.rootPanel(), &frame = screen.bottomPanel(), &panel = needed(input.edit().parent());
    const Widget* holder = game.focusedChild();
    const bool needsNoKeys = !holder || holder == &frame || dynamic_cast<const MiniWindow*>(holder) ||
                             std::ranges::find(panels, holder, &Weak<Widget>::get) != panels.end();
    const bool isIdle = needsNoKeys && !screen.isFocusHeld() && !hasClickedIntoField();
    const ScopedFlag takingBack(*isTakingBack);
    if (isIdle && frame.isShown()) game.focusChild(&frame, FocusReason::Other);
    frame.focusChild(&panel, FocusReason::Other);
    panel.focusChild(input.isOpen() ? &input.edit() : nullptr, FocusReason::Other);
    if (!input.isInTalk()) return;
    const InputRouter::InputScope byPlayer(InputRouter::the());  // who may hold a key to walk
    if (input.isOpen() && isIdle && game.hasKeys()) input.line().focus();
    if (!input.isOpen() && input.line().hasKeys()) game.focus();
  };
  // In the next turn the focus has arrived where it goes.
  const auto takeBackSoon = [&input, takeBack, isTakingBack] {
    if (!*isTakingBack) addEvent(&input.edit(), takeBack);
  };
  for (Widget* parent : {&screen.rootPanel(), &screen.bottomPanel(), input.edit().parent()})
    connect(owner, parent->childFocusChanged, takeBackSoon);
  connect(owner, screen.rootPanel().focusChanged, takeBackSoon);
  connect(owner, screen.focusRefused, takeBackSoon);
  const auto notePress = [&screen, &input](Point at, MouseButton) {
    const Widget* pressed = InputRouter::widgetAt(root(), at);
    if (pressed && pressed->isInside(&screen.bottomPanel())) input.turnTo(input.edit());
  };
  connect(owner, Window::the().mousePressed, notePress, Order::First);
  connect(owner, input.edit().visibilityChanged, takeBackSoon);
  // In the field of a side window, Enter and Escape end the writing.
  const auto leaveField = [&screen, &input](Widget&, int key, int, int) {
    const TextEdit* field = focusedField();
    const bool isLeft = (key == KeyEnter || key == KeyEscape) && field && field != &input.line();
    if (isLeft) screen.bottomPanel().focus();
    return isLeft;
  };
  connect(owner, screen.rootPanel().keyPressed, leaveField, Order::First);
  takeBack();
}

}  // namespace qn::game_console
