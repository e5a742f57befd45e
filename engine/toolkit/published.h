#pragma once

namespace qn {

class ScriptHost;

/// Gives scripts the widgets: rootWidget and the classes, g_widgets (see Interface), g_keyboard, g_tooltip and
/// g_effects, and the boxes that tell the player something or ask him (see library/message_box.h and
/// library/input_box.h).
void publishWidgets(ScriptHost& host);

}  // namespace qn
