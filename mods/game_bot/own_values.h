#pragma once

#include "engine/script/live_table.h"

namespace qn::game_bot {

class ScriptSet;

/// All characters of a settings profile share a set's storage and its rules. What one of them has chosen, switched on
/// or reached is his own all the same: each finds it as he left it. Scripts read and write it at its usual place; the
/// storage also keeps it for each character.
class OwnValues {
 public:
  /// The keys that lead to a value in the sandbox: {"storage", "_configs", "cavebot_configs", "selected"}.
  using Place = List;
  /// What a character finds who has left nothing there yet. What acts by itself begins with nothing, and then as the
  /// set fills it in at its very first start: another one's switches would throw his things away or leave him unhealed.
  enum class Newcomer { TakesWhatIsThere, BeginsWithNothing };

  /// Where the storage keeps them: by their places, and then by the characters with their servers.
  static constexpr const char* kKey = "_byCharacter";

  explicit OwnValues(ScriptSet& set);

  /// Puts this character's value there, which is his own from now on.
  void keep(const Place& place, Newcomer newcomer = Newcomer::TakesWhatIsThere);
  /// Before the storage is saved.
  void note() const;
  /// What each has there as of the last save.
  LiveTable ofAll(const Place& place) const;

 private:
  ScriptSet& set_;
  const std::string character_;
  std::vector<std::pair<Place, Newcomer>> places_;
};

}  // namespace qn::game_bot
