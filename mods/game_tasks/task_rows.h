#pragma once

#include "engine/base/value.h"
#include "engine/protocol/records.h"

namespace qn::game_tasks {

inline constexpr int kFullBar = 159;  // pixels

/// A task as the window lists it.
struct Task {
  std::int64_t id = 0;
  std::string name;
  Outfit outfit;
  std::int64_t kills = 0, experience = 0, points = 0;
  std::optional<std::int64_t> done;  // none: the player has not taken it

  bool isComplete() const { return done && *done >= kills; }
  int barWidth() const;
};

/// The player's tasks, then the others that the server offers. A record without an id is left out; any other member
/// that is missing or of a wrong kind reads as nothing.
std::vector<Task> readTasks(const Record& data);

}  // namespace qn::game_tasks
