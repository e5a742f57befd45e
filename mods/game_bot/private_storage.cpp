#include "mods/game_bot/private_storage.h"

#include "engine/system/data.h"
#include "mods/game_bot/own_values.h"

namespace qn::game_bot {
namespace {

/// What never leaves the player's computer. A "." leads into a record.
constexpr std::string_view kPrivate[] = {
    OwnValues::kKey,
    "BotServerChannel",   // whoever knows it hears the team, and counts as a friend
    "BOTserver.enabled",  // a new owner would join that team at once
    "playerList.friendList", "playerList.enemyList", "playerList.blackList", "newHealer.customPlayers",
};

struct Path {
  std::string_view first, rest;
  explicit Path(std::string_view path)
      : first(path.substr(0, path.find('.'))), rest(path.substr(std::min(path.size(), first.size() + 1))) {}
};

Value valueAt(const Value& table, std::string_view path) {
  const Path to(path);
  const Value& value = table.record().get(to.first);
  return to.rest.empty() ? value : valueAt(value, to.rest);
}

/// None removes it.
Value withValueAt(const Value& table, std::string_view path, const Value& value) {
  if (value.isNone() && valueAt(table, path).isNone()) return table;
  const Path to(path);
  Record record = table.record();
  const Value inner = to.rest.empty() ? value : withValueAt(record.get(to.first), to.rest, value);
  if (inner.isNone())
    record.remove(to.first);
  else
    record.set(to.first, inner);
  return record;
}

}  // namespace

std::optional<std::string> sharedStorage(const std::string& text, const std::string& own) {
  try {
    Value shared = jsonDecode(text);
    if (!shared.isRecord()) return std::nullopt;
    const Value kept = own.empty() ? Value() : jsonDecode(own);
    for (const std::string_view path : kPrivate) shared = withValueAt(shared, path, valueAt(kept, path));
    // What its owner has there now is what comes with it.
    return jsonEncode(withValueAt(shared, OwnValues::kBeginnings, Record()), 2);
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

}  // namespace qn::game_bot
