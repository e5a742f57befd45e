#include "modules/game_walk/walk_keys.h"

#include <algorithm>
#include <span>

#include "engine/graphics/keys.h"

namespace qn::game_walk {

bool moves(const std::string& combo, ChatMode mode) {
  const auto isAmong = [&](std::span<const WalkKey> keys) {
    return std::ranges::any_of(keys, [&](const WalkKey& each) { return canonicalKeyCombo(each.key) == combo; });
  };
  return isAmong(kWalkKeys) || isAmong(kTurnKeys) ||
         (mode == ChatMode::Off && (isAmong(kWalkLetters) || isAmong(kTurnLetters)));
}

static bool isHeldBy(const char* name, const std::string& combo) {
  const auto holder = keybind().holders.find(name);
  return holder && holder->has(combo, keybind().chatMode());
}

bool isHotkey(const std::string& combo) {
  return isHeldBy("hotkeys", combo) || std::ranges::any_of(keybind().presets().hotkeys(keybind().chatMode()),
                                                           [&](const Hotkey& each) { return each.keys.has(combo); });
}

bool isOwnKey(const std::string& combo) {
  return isHotkey(combo) || isHeldBy("actionBars", combo) || isHeldBy("scripts", combo) ||
         keybind().isChosen(combo, keybind().chatMode());
}

}  // namespace qn::game_walk
