#pragma once

namespace qn {

class ScriptHost;

/// Gives scripts the widgets: rootWidget and the classes, g_widgets (see Interface), g_keyboard, and what the library
/// offers besides its classes.
void publishWidgets(ScriptHost& host);

}  // namespace qn
