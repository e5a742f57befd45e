/*
 * Sets the root widget, the interface and the keyboard as globals of the script host, then lets
 * the widget classes and the library publish themselves.
 */
#include "engine/toolkit/published.h"

#include "engine/script/script_host.h"
#include "engine/toolkit/classes.h"
#include "engine/toolkit/interface.h"
#include "engine/toolkit/keyboard.h"
#include "engine/toolkit/library/published.h"

namespace qn {

void publishWidgets(ScriptHost& host) {
  host.setGlobal("rootWidget", Value(&root()));
  host.setGlobal("g_widgets", Value(&Interface::the()));
  host.setGlobal("g_keyboard", Value(&keyboard()));
  publishWidgetClasses();
  publishLibrary(host);
}

}  // namespace qn
