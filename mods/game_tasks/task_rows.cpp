/*
 * Turns the server's record into rows for the window and works out how far each progress bar is
 * filled.
 */
#include "mods/game_tasks/task_rows.h"

#include <algorithm>
#include <unordered_set>

namespace qn::game_tasks {
namespace {

std::int64_t amountOf(const Value& value) { return std::max<std::int64_t>(value.whole(), 0); }

Outfit outfitOf(const Record& look) {
  const auto read = [&]<class T>(T& field, const char* name) {
    // A number that the field's type cannot hold leaves the default, rather than being cut to
    // another value.
    if (const std::int64_t number = look.get(name).whole(); std::in_range<T>(number)) field = static_cast<T>(number);
  };
  Outfit outfit;
  read(outfit.type, "type");
  read(outfit.auxType, "auxType");
  read(outfit.head, "head");
  read(outfit.body, "body");
  read(outfit.legs, "legs");
  read(outfit.feet, "feet");
  read(outfit.addons, "addons");
  return outfit;
}

}  // namespace

int Task::barWidth() const {
  if (isComplete()) return kFullBar;
  // `kills` is above 0 here: readTasks lets no count be negative, so a taken task with 0 kills is
  // already complete. With 10 of 25 the bar is 63 pixels, cut down from 63.6.
  return done ? static_cast<int>(kFullBar * static_cast<double>(*done) / static_cast<double>(kills)) : 0;
}

std::vector<Task> readTasks(const Record& data) {
  std::vector<Task> tasks;
  std::unordered_set<std::int64_t> listed;
  // Taken tasks go first: when both lists hold an id, the second insert fails and the entry with
  // `done` stays.
  for (const bool areTaken : {true, false})
    for (const Value& entry : data.get(areTaken ? "playerTasks" : "allTasks").list()) {
      const Record& task = entry.record();
      if (!task.get("id").isWhole() || !listed.insert(task.get("id").whole()).second) continue;
      tasks.push_back({task.get("id").whole(), task.get("name").text(), outfitOf(task.get("looktype").record()),
                       amountOf(task.get("kills")), amountOf(task.get("exp")), amountOf(task.get("taskPoints")),
                       areTaken ? std::optional(amountOf(task.get("done"))) : std::nullopt});
    }
  return tasks;
}

}  // namespace qn::game_tasks
