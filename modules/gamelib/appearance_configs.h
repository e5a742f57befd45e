#pragma once

#include <cmath>
#include <map>
#include <optional>

#include "engine/base/convert.h"
#include "engine/protocol/numbers.h"

// What the catalogues of attached effects and of paperdolls have in common: scripts describe each entry by a record of
// settings and hooks, which owners of one look may have differently.

namespace qn {

/// The entries of one catalogue and their overrides.
class AppearanceConfigs {
 public:
  /// Whom an override is for: a category of things, and an id there.
  using Look = std::pair<int, int>;

  /// The entry's "config" stays the script's own table, and is marked as no override.
  void add(int id, Record entry);
  /// None for an id that is not registered.
  Value entry(int id) const;
  /// Lays the changes over a copy of the registered config. False for an id that is not registered.
  bool setOverride(Look look, int id, const Value& changes);
  /// The override for this look, or else the registered one, or none.
  Value config(Look look, int id) const;

 private:
  std::map<int, Record> entries_;
  std::map<std::pair<Look, int>, Record> overrides_;
};

/// Calls the config's "onAttach" or "onDetach", if it has one, with the hook that it replaced as the third argument.
void runHook(const Record& config, const std::string& hook, Object& worn, Object& owner);
/// Runs the catalogue in a module's folder, and then the overrides in its folder "configs". One that fails is logged.
void runCatalogue(const std::string& folder, const std::string& catalogue);

/// The value at a place of a script's list, from 1 on; the list may have gaps.
const Value& valueAt(const Value& list, int place);
inline int wholeOr(const Value& value, int otherwise) {
  return value.isNumber() ? fromValue<int>(std::trunc(value.number())) : otherwise;
}

/// An entry of a table of offsets by direction.
struct DirectionOffset {
  Direction direction;
  bool isOnlyOnTop;  // written {true}: it says nothing of the offset
  int x, y;
  std::optional<bool> isOnTop;
};
/// What an entry leaves out of its offset is x and y.
std::vector<DirectionOffset> directionOffsets(const Value& table, int x, int y);

}  // namespace qn
