#pragma once

namespace qn {

class ScriptHost;

/// Gives scripts g_session, g_world and g_types, and the classes of what lives in the world.
void publishGame(ScriptHost& host);

}  // namespace qn
