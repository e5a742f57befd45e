#pragma once

namespace qn {

class ScriptHost;

/// Gives scripts the library's boxes ("displayInfoBox" and its kin, "alert"), g_tooltip, g_effects, and the directions
/// in which a table sorts.
void publishLibrary(ScriptHost& host);

}  // namespace qn
