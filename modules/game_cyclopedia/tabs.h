#pragma once

#include <span>

#include "modules/game_cyclopedia/tab.h"

namespace qn::game_cyclopedia {

/// What the window shows beside a page, as bits.
enum Extra { kGold = 1, kCharmPoints = 2, kEchoes = 4, kTrackerButton = 8 };

struct TabKind {
  const char* key;  // also the id of its button
  const char* layout;
  Ref<Tab> (*make)();
  int extras = 0;
  const char* toolbarButton = "CyclopediaButton";  // is lit while the tab is shown
};

std::span<const TabKind> tabKinds();
/// Lives as the tabs do, but has no button and no page.
const TabKind& trackersKind();

}  // namespace qn::game_cyclopedia
