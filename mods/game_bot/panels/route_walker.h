#pragma once

#include <set>

#include "mods/game_bot/panels/panel_parts.h"

namespace qn::game_bot {

/// Carries out a route, one command at a time, and yields to the player and to fights. The focused entry of the list is
/// the current command.
class RouteWalker {
 public:
  RouteWalker(ScriptSet& set, Widget& list) : set_(set), list_(&list) {}

  /// One for each entry of the list.
  void setCommands(std::vector<RouteCommand> commands);
  /// One run of the panel's macro. Function commands are given the control table.
  void run(const Value& control);

  /// The next wait command ends at this time in the place of its own.
  void waitUntil(double time) { waitTo_ = time; }
  /// False when there is no such label.
  bool gotoLabel(const std::string& name);
  /// Loot is given time to be taken out.
  void onContainerOpen(std::size_t items);

 private:
  enum class Outcome { Stay, MoveOn };

  bool isHeldUp() const;
  Outcome execute(const RouteCommand& command, const Value& control);
  Outcome goTo(const std::optional<Position>& target);
  Outcome attemptWalk(const Position& target, int distance);
  Outcome use(const RouteCommand& command);
  Outcome wait(const std::string& text);
  Outcome callFunction(const std::string& text, const Value& control);
  Outcome invalid(const std::string& command) const;

  ScriptSet& set_;
  Ref<Widget> list_;
  std::vector<RouteCommand> commands_;
  bool isArmed_ = false;    // nothing blocked it in the previous run either
  bool hasArrived_ = true;  // at the latest goto; otherwise the commands for that place are skipped
  bool hasJumped_ = false;  // during the function that runs
  int attempts_ = 0;        // on the current goto
  double waitTo_ = 0;       // 0: no wait has begun
  std::int64_t lootsUntil_ = 0;
  std::set<std::string> reportedWaits_;
};

}  // namespace qn::game_bot
