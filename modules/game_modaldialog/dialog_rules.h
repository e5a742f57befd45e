#pragma once

#include "engine/protocol/messages/dialogs.h"

namespace qn::game_modaldialog {

struct KeyButtons {
  std::uint8_t enter = 0, escape = 0;
  friend bool operator==(const KeyButtons&, const KeyButtons&) = default;
};

/// The buttons that the two keys stand for: ones that exist, and two different ones where there are two.
KeyButtons resolveModalButtons(const std::vector<event::Choice>& buttons, KeyButtons named);

}  // namespace qn::game_modaldialog
