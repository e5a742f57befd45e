#include "modules/game_console/key_focus.h"

#include <memory>

#include "engine/toolkit/library/mini_window.h"
#include "engine/toolkit/text_edit.h"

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

}  // namespace qn::game_console
