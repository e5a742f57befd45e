/*
 * Turns the wishes of scripts and panels into messages that the session sends. Speech through say
 * and sayToNpcs is announced by saidByBot before it goes out, so that listeners can tell it from
 * the player's own words. Spells and runes must first pass takeTurn, which keeps its timestamps
 * among the set's script names, where scripts can read and change them.
 */
#include "mods/game_bot/functions/player_actions.h"

#include "engine/base/record_keys.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "modules/game_console/console.h"

namespace qn::game_bot {
namespace {

constexpr int kFirstWithNpcMode = 810;  // client version

/// A rate limit: whether `timeout` has passed since the named timestamp, which is then set to now.
bool takeTurn(ScriptSet& set, const char* stamp, double timeout) {
  // A turn is free again exactly at the timeout: with a stamp of 5000 and a timeout of 1000, 5999
  // is refused and 6000 passes. A refusal leaves the stamp alone, so asking often does not put off
  // the next turn.
  if (static_cast<double>(timeOf(set, stamp)) + timeout > static_cast<double>(set.now())) return false;
  set.names().set(stamp, set.now());
  return true;
}

}  // namespace

std::int64_t timeOf(const ScriptSet& set, const char* stamp) {
  const std::int64_t time = set.names().get(stamp).whole();
  return time > set.now() ? 0 : time;
}

Signal<"said by the bot", const std::string&>& saidByBot() {
  static Signal<"said by the bot", const std::string&> signal;
  return signal;
}

void say(const std::string& text) {
  saidByBot()(text);
  session().send(request::Talk{text});
}

void sayToNpcs(const std::string& text) {
  if (session().clientVersion() < kFirstWithNpcMode) return say(text);
  saidByBot()(text);
  session().send(request::TalkInChannel{MessageMode::NpcTo, 0, text});
}

void sayInChannel(std::uint16_t channel, const std::string& text) {
  session().send(request::TalkInChannel{MessageMode::Channel, channel, text});
}

Value channelId(std::string_view name) {
  if (auto* console = loaded<Console>())
    for (const auto& [id, title] : pairsOf(console->get("channels")))
      if (equalsIgnoringCase(title.text(), name)) return id;
  return {};
}

void moveItem(const Item& item, const Position& to, std::optional<int> count) {
  // Held between 1 and 65535 before it is cut to 16 bits: 0 becomes 1, and 70000 becomes 65535
  // where the bare cast would give 4464.
  const auto pieces = static_cast<std::uint16_t>(std::clamp(count.value_or(item.count()), 1, 0xFFFF));
  session().send(request::Move{item.reference(), to, pieces});
}

void openContainer(const Item& item, const Container* inPlaceOf) {
  request::OpenContainer open{item.reference(), std::nullopt};
  if (inPlaceOf) open.container = static_cast<std::uint8_t>(inPlaceOf->number());
  session().send(open);
}

bool saySpell(ScriptSet& set, const std::string& words, double timeout) {
  if (words.empty() || !takeTurn(set, "lastSpell", timeout)) return false;
  say(words);
  return true;
}

bool useRune(ScriptSet& set, std::uint16_t itemId, const Thing* target, double timeout) {
  if (!takeTurn(set, "lastRuneUse", timeout)) return false;
  if (target) WantedItem{itemId}.useOn(*target);
  return true;
}

int manaPercent(const LocalPlayer& player) {
  const Gauge& mana = player.values().mana;
  // Widened first, as a hundred times any mana above 42,949,672 no longer fits 32 bits. The
  // division rounds down, so 199 of 200 gives 99.
  return mana.maximum <= 1 ? 100 : static_cast<int>(std::uint64_t{mana.value} * 100 / mana.maximum);
}

}  // namespace qn::game_bot
