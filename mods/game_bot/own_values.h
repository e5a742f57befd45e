#pragma once

#include "engine/script/live_table.h"

namespace qn::game_bot {

class ScriptSet;

/// What a set's tools keep for each character. All else in its storage is shared within the settings profile.
///
/// Scripts read and write such a value at its usual place. The storage also has it by the place and the character,
/// whose key is that of characterKey().
class OwnValues {
 public:
  /// The keys that lead to a value in the sandbox: {"storage", "_configs", "cavebot_configs", "selected"}.
  using Place = List;
  /// What a character finds there who is new to it.
  enum class Beginning { AsTheSetCame, Nothing };

  static constexpr const char* kKey = "_byCharacter";
  /// What came with the set, by its place. A storage without it is from a client that shared such values: each of its
  /// users who has none of his own gets a copy.
  static constexpr const char* kBeginnings = "_cameWithSet";

  /// "storage.autoEquip.1"
  static Place placeNamed(std::string_view name);

  explicit OwnValues(ScriptSet& set);

  /// Puts this character's value there, which is his own from now on, with all that is in it.
  void keep(const Place& place, Beginning beginning = Beginning::AsTheSetCame);
  /// The same for a record of settings. Each table holds defaults for what it lacks or has as another kind of value.
  LiveTable settings(const Place& place, std::span<const Value> defaults);
  /// Before the storage is saved.
  void note() const;
  /// What each has there as of the last save.
  LiveTable ofAll(const Place& place) const;

 private:
  Value beginningAt(const Place& place, const Value& present) const;
  void takeParts(const Place& place) const;

  ScriptSet& set_;
  const std::string character_;
  const bool wasShared_;  // until this start
  std::vector<Place> places_;
};

}  // namespace qn::game_bot
