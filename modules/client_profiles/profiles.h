#pragma once

#include <map>

#include "engine/base/event_loop.h"
#include "engine/modules/module.h"
#include "engine/system/json_file.h"

namespace qn {

/// Ten sets of what modules keep for the player. Each character has his own, unless `--profile 5` forces one; it is the
/// option "profile", and in force before any controller's onGameStart.
class Profiles : public Module {
  OBJECT(Profiles)
 public:
  void init() override;
  void terminate() override;

  /// Where a file of the present profile is.
  std::string getSettingsFilePath(const std::string& fileName) const;
  /// Once, shortly after the profile has changed in a game or with its start.
  Signal<"onReload"> reloadRequested;
  /// Whether this game's start has changed it: then that signal follows, and nobody need load before it.
  bool hasChangedAtStart() const { return hasChangedAtStart_; }

 private:
  void online();
  void setProfileOption(int profile);
  void setChangedAtStart(bool on);
  std::optional<int> getProfileFromSettings();
  std::optional<int> getProfileFromStartupArgument() const;
  void onProfileChange(bool isGameEnd);

  /// By the characters' names.
  JsonFile<std::map<std::string, Value>> file_{"/settings/profiles.json"};
  std::optional<int> forced_;  // by the command line, for this start only
  bool hasChangedAtStart_ = false;
  Ref<Event> reload_;
};

}  // namespace qn
