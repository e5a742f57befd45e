#pragma once

#include <memory>

#include "modules/game_wheel/state.h"
#include "modules/gamelib/character_file.h"

namespace qn::game_wheel {

/// A plan with a name.
struct Preset {
  std::optional<std::string> presetName;  // a file may lack it
  int availablePoints = 0;                // the total that it was made with
  Plan plan;
  std::vector<int> equipedGems;

  std::string name() const { return presetName.value_or("Unknown"); }
  /// With the gems that the character has.
  bool equals(const WheelState& state) const {
    return plan == state.plan && vesselsOf(equipedGems, state.atelierGems) == state.vessels();
  }
  Value asValue() const;
  static Preset ofValue(const Value& value);
};

struct StoredPreset {
  std::optional<std::string> exportString, name;
};
DESCRIBE(StoredPreset, exportString, name)
struct PresetFile {
  std::vector<StoredPreset> presets;
};
DESCRIBE(PresetFile, presets)

/// The presets of the character who plays, one of which is the current one, and the file that keeps them.
class Presets {
 public:
  ~Presets() { writeWaiting(); }

  const std::vector<std::shared_ptr<Preset>>& list() const { return list_; }
  /// None before the first wheel of a game, and in an empty list. One that only stands for the server's wheel is not
  /// listed yet.
  Preset* current() const { return current_.get(); }
  void choose(std::shared_ptr<Preset> listed) { current_ = std::move(listed); }
  bool isValidName(const std::string& name) const;

  /// It becomes the current one.
  void add(Preset preset);
  /// These two do nothing without a current one. After it, the first is.
  void removeCurrent();
  void renameCurrent(const std::string& name);
  void sortByName();

  // The character's own wheel

  /// The preset that the server's wheel belongs to becomes the current one: one that equals it, or the one that was in
  /// force, or one with the same points. No other may take it over, so without one a new preset stands for it.
  void chooseFor(const WheelState& state);
  /// The current one becomes a copy of it.
  void takeOver(const WheelState& state);
  /// The player applies the current one: it is listed from now on, and in force even before the server has answered.
  void putInForce();
  /// Which gems the character has decides what a code says about the vessels.
  void learnGems(const std::vector<Gem>& gems) { ownGems_ = gems; }
  void endGame();

  /// Empty outside a game.
  std::string codeOf(const Preset& preset) const;
  /// False outside a game, and when the file was damaged: that is set aside, and the list holds the default.
  bool load();
  bool save();
  /// Debounced: saves the presets as they are now, once a second has passed without another call. So a held button
  /// never waits for the disk.
  void saveSoon();

 private:
  void keepCurrent();
  std::vector<StoredPreset> stored() const;
  bool writeWaiting();

  std::vector<std::shared_ptr<Preset>> list_;
  std::shared_ptr<Preset> current_, inForce_;
  std::optional<std::vector<Gem>> ownGems_;  // unknown until his wheel has come
  CharacterFile<PresetFile> file_{"wheelOfDestiny.json"};
  std::vector<StoredPreset> waiting_;
  Ref<Event> writing_;
};

}  // namespace qn::game_wheel
