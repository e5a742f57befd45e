#pragma once

#include "engine/script/script_host.h"

namespace qn::corelib {

/// Publishes the engine's services under the names by which scripts know them.
void publishServices(ScriptHost& host);

/// "Keybind" and its constants: the actions, presets and hotkeys of keybind/ as scripts know them.
void publishKeybind(ScriptHost& host);

/// What the library's Lua files need of the engine and do not show to other scripts: a table that each of them gets.
Value libraryFunctions(ScriptHost& host);

}  // namespace qn::corelib
