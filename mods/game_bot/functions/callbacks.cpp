// How scripts hear the game's events: `callback`, a shortcut for each event, and a few filters.

#include "mods/game_bot/event_relay.h"
#include "mods/game_bot/functions/functions.h"

namespace qn::game_bot {

namespace {

/// These hear an event only when it is about the set's own player, whom they leave out of the arguments.
constexpr std::pair<const char*, const char*> kOwnEvents[] = {
    {"onPlayerPositionChange", "onCreaturePositionChange"},
    {"onPlayerHealthChange", "onCreatureHealthPercentChange"},
    {"onPlayerInventoryChange", "onInventoryChange"},
};

Value listen(ScriptSet& set, const std::optional<std::string>& speaker, const Ref<Callable>& callback) {
  if (!speaker) {
    set.misuse("listen: invalid name");
    return {};
  }
  // name, level, mode, then text, channel and position
  const auto filter = [speaker, callback](Arguments talk) {
    if (talk.size() > 3 && equalsIgnoringCase(talk[0].text(), *speaker)) callback->call(talk.subspan(3));
  };
  return set.relay().add("onTalk", callback ? toCallable(filter).callable() : nullptr);
}

Value hearPlayer(ScriptSet& set, const char* event, const Ref<Callable>& callback) {
  const auto filter = [player = set.names().get("player"), callback](Arguments arguments) {
    if (!arguments.empty() && arguments[0] == player) callback->call(arguments.subspan(1));
  };
  return set.relay().add(event, callback ? toCallable(filter).callable() : nullptr);
}

}  // namespace

void addCallbackFunctions(ScriptSet& set) {
  set.define("callback",
             [&set](const Value& event, Ref<Callable> handler) { return set.relay().add(scriptText(event), handler); });
  for (const char* event : EventRelay::eventNames())
    set.define(event, [&set, event](Ref<Callable> handler) { return set.relay().add(event, handler); });
  set.define("listen", [&set](const std::optional<std::string>& speaker, Ref<Callable> callback) {
    return listen(set, speaker, callback);
  });
  for (const auto& own : kOwnEvents)
    set.define(own.first, [&set, &own](Ref<Callable> callback) { return hearPlayer(set, own.second, callback); });
}

}  // namespace qn::game_bot
