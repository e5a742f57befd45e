/*
 * Answers whether a key combination makes a step or a turn by searching the header's tables; the
 * letter tables count only while chat is off.
 */
#include "modules/game_walk/walk_keys.h"

#include <algorithm>
#include <span>

#include "engine/graphics/keys.h"

namespace qn::game_walk {

bool moves(const std::string& combo, ChatMode mode) {
  const auto isAmong = [&](std::span<const WalkKey> keys) {
    // The table's spelling goes through canonicalKeyCombo but combo is compared as it stands, so
    // callers must pass the canonical form.
    return std::ranges::any_of(keys, [&](const WalkKey& each) { return canonicalKeyCombo(each.key) == combo; });
  };
  return isAmong(kWalkKeys) || isAmong(kTurnKeys) ||
         (mode == ChatMode::Off && (isAmong(kWalkLetters) || isAmong(kTurnLetters)));
}

}  // namespace qn::game_walk
