/*
 * Keeps the entries that scripts register by id, and the configs that single looks have instead.
 * setOverride merges a whole config in advance, so config only looks in one map and then in the
 * other. An id must therefore be registered before its overrides, which is why runCatalogue puts
 * the catalogue ahead of the folder "configs".
 */
#include "modules/gamelib/appearance_configs.h"

#include "engine/base/log.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"

namespace qn {

void AppearanceConfigs::add(int id, Record entry) {
  if (const Value& config = entry.get("config"); config.isTable())
    ScriptHost::the().setField(config, "isThingConfig", false);
  entries_[id] = std::move(entry);
}

Value AppearanceConfigs::entry(int id) const {
  const auto found = entries_.find(id);
  return found == entries_.end() ? Value() : Value(found->second);
}

bool AppearanceConfigs::setOverride(Look look, int id, const Value& changes) {
  const auto found = entries_.find(id);
  if (found == entries_.end()) return false;
  const Record registered = found->second.get("config").plain().record(), own = changes.plain().record();
  Record merged = registered;
  for (const auto& [key, value] : own) merged.set(key, value);
  merged.set("isThingConfig", true);
  // The registered hook moves to "__onAttach" or "__onDetach", where runHook finds it for the
  // third argument; the override's own hook can then call it.
  for (const std::string hook : {"onAttach", "onDetach"})
    if (own.has(hook) && registered.has(hook)) merged.set("__" + hook, registered.get(hook));
  // This is a merged copy: adding the id again later does not change it.
  overrides_[{look, id}] = std::move(merged);
  return true;
}

Value AppearanceConfigs::config(Look look, int id) const {
  if (const auto found = overrides_.find({look, id}); found != overrides_.end()) return found->second;
  const auto found = entries_.find(id);
  return found == entries_.end() ? Value() : found->second.get("config");
}

void runHook(const Record& config, const std::string& hook, Object& worn, Object& owner) {
  const Value arguments[] = {&worn, &owner, config.get("__" + hook)};
  if (Callable* function = config.get(hook).callable()) function->call(arguments);
}

void runCatalogue(const std::string& folder, const std::string& catalogue) {
  std::vector<std::string> scripts = Files::the().listFiles(folder + "/configs");
  scripts.insert(scripts.begin(), folder + "/" + catalogue);
  for (const std::string& script : scripts) {
    // Caught for each script, so the rest still run after a failure.
    try {
      if (script.ends_with(".lua")) ScriptHost::the().runFile(script);
    } catch (const std::exception& failure) {
      error("{}", failure.what());
    }
  }
}

const Value& valueAt(const Value& list, int place) {
  // Places count from 1, the vector from 0. A place outside the list is looked up as a record's
  // key: 3 as "3".
  if (place >= 1 && place <= std::ssize(list.list())) return list.list()[static_cast<std::size_t>(place - 1)];
  return list.record().get(std::to_string(place));
}

std::vector<DirectionOffset> directionOffsets(const Value& table, int x, int y) {
  std::vector<DirectionOffset> offsets;
  for (const Direction direction : {Direction::North, Direction::East, Direction::South, Direction::West}) {
    const Value& entry = valueAt(table, static_cast<int>(direction));
    // A direction without a table gets no offset at all, not one with the defaults.
    if (!entry.isList() && !entry.isRecord()) continue;
    const Value& onTop = valueAt(entry, 3);
    // {4, 8, true} gives 4, 8 and isOnTop; in {true} the first value is no number, so x and y are
    // the defaults.
    offsets.push_back({direction, valueAt(entry, 1).flag(), wholeOr(valueAt(entry, 1), x),
                       wholeOr(valueAt(entry, 2), y), onTop.isNone() ? std::nullopt : std::optional(onTop.isTrue())});
  }
  return offsets;
}

}  // namespace qn
