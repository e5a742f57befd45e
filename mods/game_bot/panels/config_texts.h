#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/value.h"

// The texts in which the waypoints, looting and attacking panels keep their configs. Players edit them by hand.

namespace qn::game_bot {

/// Lower ids stand for an empty slot.
inline constexpr int kFirstItemId = 100;

/// What follows the first "name:" in the text.
std::optional<std::string> configName(std::string_view text);

/// One line of a route: "goto:100,200,7". Lines without a command of their own continue its text.
struct RouteCommand {
  enum class Kind { Goto, Use, UseWith, Wait, Say, Npc, Follow, Label, GotoLabel, Comment, Function };
  Kind kind;
  std::string text;

  std::string line() const;
  /// Its text as exactly one group of so many whole numbers, or none.
  std::optional<std::vector<int>> numbers(std::size_t count) const;
};
/// The code of a function may hold lines that look like a command: it ends where it compiles.
std::vector<RouteCommand> readRoute(std::string_view text, const std::function<bool(const std::string&)>& compiles);

/// What to loot, and into which kinds of containers.
struct LootList {
  std::vector<std::string> otherLines;  // such as the name
  std::vector<int> items, containers;

  static LootList read(std::string_view text);
  /// Each id once.
  std::string text() const;
};

/// Rules for creatures, each a line of JSON behind a name in lower case.
struct TargetList {
  struct Unreadable {
    std::string key, text, error;
  };
  std::optional<std::string> name;
  std::map<std::string, Value> rules;
  std::vector<Unreadable> unreadable;  // written back as they are, for the player to mend

  static TargetList read(std::string_view text);
  std::string text() const;
  /// In the place of any other rule of that key, whatever its case.
  void setRule(const std::string& key, Value rule);
};

}  // namespace qn::game_bot
