#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/value.h"

namespace qn {

/// What the settings keep about each character's mini windows, by the windows' ids: "parentId" with "index" or
/// "position"; "height", "minimized", "closed", "spareRoom" and "locked", each as far as it was ever changed; and
/// "hiddenOverMap" of the main column's panels. Under "latest" stands the "window" that he opened last.
///
/// Outside a game nothing is known and nothing is kept.
class SavedWindows {
 public:
  static SavedWindows& the();

  /// Whose game it is, empty outside a game: the game sets this.
  std::function<std::string()> character;
  bool isInGame() const { return character && !character().empty(); }
  /// He has had windows before.
  bool knowsCharacter() const { return !windows().isEmpty(); }

  /// Empty for a window of which nothing is known.
  Record entry(const std::string& window) const;
  void merge(const std::string& window, const Record& values);
  void erase(const std::string& window, const std::vector<std::string>& keys);
  /// For every character, also outside a game.
  void forget(const std::string& window);

  /// A position or a height, whatever the file holds: 0 for what is none.
  static int number(const Value& value);

 private:
  Record windows() const;
  void keep(const std::string& window, Record entry);
};

}  // namespace qn
