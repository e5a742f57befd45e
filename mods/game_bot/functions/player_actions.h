#pragma once

#include "engine/game/session.h"
#include "mods/game_bot/script_set.h"
#include "modules/game_interface/item_uses.h"

// What scripts and panels make the character do.

namespace qn::game_bot {

/// Throws outside a game, where no set runs.
inline LocalPlayer& character() { return needed(session().localPlayer()); }

void say(const std::string& text);
void sayToNpcs(const std::string& text);
/// By either of these two.
Signal<"said by the bot", const std::string&>& saidByBot();
void sayInChannel(std::uint16_t channel, const std::string& text);
/// The number of the open channel of this name, or the name of such a conversation; else none.
Value channelId(std::string_view name);

/// Without a count, the whole stack.
void moveItem(const Item& item, const Position& to, std::optional<int> count = {});
/// In a new window, or in that of another container.
void openContainer(const Item& item, const Container* inPlaceOf = nullptr);

// Rate-limited: false, and nothing is sent, until so many milliseconds have passed since the set's last spell or rune.

/// When that was, as scripts find it under the names `lastSpell` and `lastRuneUse`. What lies ahead is a variable of
/// theirs, such as `lastSpell = os.time()`, and counts for nothing.
std::int64_t timeOf(const ScriptSet& set, const char* stamp);

bool saySpell(ScriptSet& set, const std::string& words, double timeout);
bool useRune(ScriptSet& set, std::uint16_t itemId, const Thing* target, double timeout);

/// 100 for a character without mana.
int manaPercent(const LocalPlayer& player);

}  // namespace qn::game_bot
