#pragma once

#include "engine/script/live_table.h"

namespace qn::game_bot {

class ScriptSet;

/// Keeps whether a route or a hunt is on, in the `enabled` of a record of the storage. All characters of a settings
/// profile share that, but each is led about only by what he was set on himself, and no longer after he has died.
class HuntSwitch {
 public:
  /// The record is asked for at each use, since scripts may replace it.
  HuntSwitch(ScriptSet& set, std::function<LiveTable()> record) : set_(set), record_(std::move(record)) {}

  /// As the present character has left it. The bot's window tells of the death that has switched it off.
  bool wasOn() const;
  void keep(bool on) const;
  /// Calls this when he dies while it is on; it must keep the switch off.
  void onDeath(Object* owner, std::function<void()> switchOff) const;

 private:
  ScriptSet& set_;
  std::function<LiveTable()> record_;
};

}  // namespace qn::game_bot
