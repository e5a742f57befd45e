#include "modules/game_console/key_focus.h"

#include <memory>

#include "engine/base/scoped_flag.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/mini_window.h"

namespace qn::game_console {

namespace {

TextEdit* focusedField() {
  Widget* focused = &root();
  while (focused->focusedChild()) focused = focused->focusedChild();
  return dynamic_cast<TextEdit*>(focused);
}

bool hasClickedIntoField() {
  const TextEdit* field = focusedField();
  return field && field->isHovered();
}

/// In a side window, such as the bot's, or none.
TextEdit* fieldBesideMap() {
  TextEdit* field = focusedField();
  return enclosing<MiniWindow>(field) ? field : nullptr;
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
  // What he types goes into a side window's field until he presses Enter, Escape, or the mouse anywhere else.
  const auto leave = [&screen](Widget& field) {
    field.clearFocus();
    screen.bottomPanel().focus();
  };
  const auto leaveByKey = [leave](Widget&, int key, int modifiers) {
    const Ref<TextEdit> field = key == KeyEnter || key == KeyEscape ? fieldBesideMap() : nullptr;
    if (!field) return false;
    leave(*field);
    field->keyPressed(*field, key, modifiers, 0);  // scripts hear it there
    InputRouter::the().endKey();
    return true;
  };
  connect(owner, screen.rootPanel().keyDown, leaveByKey, Order::First);
  // Enter leads to the chat also while a window has the keys that does nothing with it.
  const auto openByEnter = [&screen, &input](Widget&, int key, int modifiers, int heldMs) {
    const bool isPress = key == KeyEnter && modifiers == NoModifier && heldMs == 0;
    const bool isFree = screen.rootPanel().isVisible() && !focusedField();
    if (!isPress || !isFree || !dynamic_cast<WindowWidget*>(root().focusedChild())) return false;
    if (!input.isOpen() && !input.pressEnter()) return false;
    screen.rootPanel().focus();
    return true;
  };
  connect(owner, root().keyPressed, openByEnter);
  const auto notePress = [&screen, &input, leave](Point at, MouseButton) {
    if (TextEdit* field = fieldBesideMap(); field && !field->containsPoint(at)) leave(*field);
    const Widget* pressed = InputRouter::widgetAt(root(), at);
    if (pressed && pressed->isInside(&screen.bottomPanel())) input.turnTo(input.edit());
  };
  connect(owner, Window::the().mousePressed, notePress, Order::First);
  connect(owner, input.edit().visibilityChanged, takeBackSoon);
  takeBack();
}

}  // namespace qn::game_console
