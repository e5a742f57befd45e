#pragma once

#include "engine/script/live_table.h"
#include "mods/game_bot/task.h"

namespace qn::game_bot {

struct RelayedEvent;

/// Brings the game's events and the keys to a set's handlers. It connects to a signal only when the set first asks for
/// it, so an event that no set wants costs nothing.
class EventRelay {
 public:
  explicit EventRelay(ScriptSet& set);
  /// Releases all references to the set.
  void end();

  static std::vector<const char*> eventNames();
  /// Gives what scripts get: a table with `remove`. Throws for an event that is not relayed.
  Value add(std::string_view event, Ref<Callable> handler);
  /// Macros and hotkeys hear the keys also when no handler does.
  void hearKeys();

 private:
  void hear(const RelayedEvent& event);
  /// Keys come as they are held, and to the hotkeys as the game uses them.
  void relay(const RelayedEvent& event, const LiveTable& handlers, Arguments arguments, const std::string& hotkey = {});
  LiveTable handlersOf(const RelayedEvent& event) const;

  ScriptSet& set_;
  std::vector<const RelayedEvent*> heard_;
  std::vector<Ref<Task>> handlers_;
};

}  // namespace qn::game_bot
