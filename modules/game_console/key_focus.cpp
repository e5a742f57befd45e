/*
 * Steers keyboard focus back to the chat line. Each focus change in the root panel, the bottom
 * panel or the chat queues the same check, which either leaves the focus alone or sets it again
 * along that chain. Two handlers ahead of the others, one for keys and one for mouse presses, let
 * go of a text field in a side window.
 */
#include "modules/game_console/key_focus.h"

#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/text_edit.h"

namespace qn::game_console {

namespace {

TextEdit* focusedField() { return dynamic_cast<TextEdit*>(InputRouter::the().focusedWidget()); }

// The pointer resting on the focused field stands for a click into it.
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

void keepKeysInChat(Object* owner, GameInterface& screen, TextEdit& line) {
  Widget &game = screen.rootPanel(), &frame = screen.bottomPanel(), &chat = needed(line.parent());
  // Exempt as a dialog is a focused window directly under the root that is neither the bottom
  // panel nor a mini window. A mini window keeps the focus only through a field that was clicked.
  const auto takeBack = [&screen, &game, &frame, &chat, &line] {
    const auto* window = dynamic_cast<const WindowWidget*>(game.focusedChild());
    const bool isDialog = window && window != &frame && !dynamic_cast<const MiniWindow*>(window);
    if (isDialog || screen.isFocusHeld() || hasClickedIntoField()) return;
    game.focusChild(&frame, FocusReason::Other);
    frame.focusChild(&chat, FocusReason::Other);
    // While the line is hidden, the chat has no focused child.
    chat.focusChild(line.isShown() ? &line : nullptr, FocusReason::Other);
  };
  // In the next turn the focus has arrived where it goes.
  for (Widget* parent : {&game, &frame, &chat})
    connect(owner, parent->childFocusChanged, [&line, takeBack] { addEvent(&line, takeBack); });
  takeBack();

  const auto leave = [&chat](TextEdit& field) {
    field.clearFocus();
    chat.focus();
  };
  // Answers true only when it has left a field.
  const auto leaveByKey = [leave](Widget&, int key, int, int) {
    TextEdit* field = key == KeyEnter || key == KeyEscape ? fieldBesideMap() : nullptr;
    if (field) leave(*field);
    return field != nullptr;
  };
  connect(owner, game.keyPressed, leaveByKey, Order::First);
  const auto leaveByPress = [leave](Point at, MouseButton) {
    if (TextEdit* field = fieldBesideMap(); field && !field->containsPoint(at)) leave(*field);
  };
  connect(owner, Window::the().mousePressed, leaveByPress, Order::First);
}

}  // namespace qn::game_console
