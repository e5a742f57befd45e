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
  /// What was kept for all characters until now is where each of them goes on who has used the set, but not with a
  /// hunt, which may be another one's. A new character finds the choices that are there, and no switch, as at the set's
  /// very first start: another one's would throw his things away or leave him unhealed. Rules are like switches, but
  /// in a set that came from another player, its first user begins with those that came with it.
  enum class Kind { Choice, Switch, Rules, Hunt };

  /// Where the storage keeps them: by their places, and then by the characters with their servers. What an older client
  /// has left stands under the names alone. A server may get another address: who is new there goes on with what his
  /// namesake has elsewhere, but not with a hunt.
  static constexpr const char* kKey = "_byCharacter";

  /// "storage.autoEquip.1"
  static Place placeNamed(std::string_view name);

  explicit OwnValues(ScriptSet& set);

  /// Puts this character's value there, which is his own from now on, with all that is in it.
  void keep(const Place& place, Kind kind = Kind::Switch);
  /// The record of a tool's settings there, with these in place of what it lacks or holds as another kind of value.
  /// All characters share it, but for the `switches`, which act by themselves once they are on, and the `rules`.
  LiveTable settings(const Place& place, const LiveTable& switches, const LiveTable& shared, const LiveTable& rules);
  /// A tool has its record there, which stays when a script of the player's empties the storage.
  void reserve(const Place& place);
  bool isReserved(const Value& key) const { return std::ranges::count(reserved_, key) > 0; }
  /// Before the storage is saved.
  void note() const;
  /// What each has there as of the last save.
  LiveTable ofAll(const Place& place) const;

 private:
  bool isKept(const Place& place) const;
  /// What each already had of his own within a record that is now his as a whole.
  void keepInner(const std::string& prefix, const LiveTable& all) const;

  ScriptSet& set_;
  const std::string character_;
  const std::vector<std::string> users_;  // of the set, before this start
  std::vector<Place> places_;
  List reserved_{kKey};  // keys of the storage
};

}  // namespace qn::game_bot
