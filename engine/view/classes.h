#pragma once

namespace qn {

/// Makes the views known to styles, layouts and scripts, and gives creatures and squares the operations by which
/// scripts mark them on the map. Called once, before any layout is loaded.
void addViewClasses();
/// Part of that: Effect, Missile and StaticText for scripts.
void publishPassingClasses();

}  // namespace qn
