/*
 * Settles which buttons Enter and Escape press, falling back to the first button for Enter and the
 * last for Escape.
 */
#include "modules/game_modaldialog/dialog_rules.h"

namespace qn::game_modaldialog {

KeyButtons resolveModalButtons(const std::vector<event::Choice>& buttons, KeyButtons keys) {
  if (buttons.empty()) return keys;
  const auto exists = [&](std::uint8_t id) { return std::ranges::count(buttons, id, &event::Choice::id) > 0; };
  if (!exists(keys.enter)) keys.enter = buttons.front().id;
  if (!exists(keys.escape)) keys.escape = buttons.back().id;
  // Searched from the back: {3, 8} among 1, 2, 3 becomes {3, 3}, then {3, 2}.
  for (auto button = buttons.rbegin(); button != buttons.rend() && keys.escape == keys.enter; ++button)
    keys.escape = button->id;
  return keys;
}

}  // namespace qn::game_modaldialog
