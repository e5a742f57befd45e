#pragma once

#include <optional>
#include <string>

namespace qn::game_bot {

/// The text of a set's storage file as others may have it: without what concerns only the player and his team. That
/// part is taken from his own file, if he has one, so that he keeps it when a shared set replaces his. None when the
/// text is no storage.
std::optional<std::string> sharedStorage(const std::string& text, const std::string& own = "");

}  // namespace qn::game_bot
