#pragma once

#include <string>

#include "engine/toolkit/widget.h"

// What the player wants pictures of, and the page on which he says so. Every tick is a setting.

namespace qn::game_notifications {

struct ScreenshotEvent {
  int type;  // as the server numbers it
  const char* label;
  bool isOnAtFirst = false;

  /// Of its setting, and a part of its files' names.
  std::string key() const;
};

/// The events' numbers, by their names in scripts: LEVEL_UP is 7.
Record screenshotTypes();
/// None unless the player wants a picture of this.
const ScreenshotEvent* wantedEvent(int type);
bool capturesOnlyMap();

/// Puts the events back to their defaults, also on the page if there is one.
void resetEvents(Widget* page);
Ref<Widget> makeScreenshotPage(Widget& parent);

}  // namespace qn::game_notifications
