#pragma once

#include <string>

#include "modules/modulelib/controller.h"

namespace qn {

/// Loads the game's data files whenever the client version changes, and tells the player when there are none: the
/// version is 0 then, and nobody can log in.
class GameThings : public Controller {
  OBJECT(GameThings)
 public:
  /// Whether the data for the present version are there.
  bool isLoaded() const { return isLoaded_; }
  /// From now on the two files of older versions have this name in "/data/things", whatever the version.
  void setFileName(std::string name) { fileName_ = std::move(name); }

 protected:
  void onInit() override;

 private:
  void load();

  bool isLoaded_ = false;
  std::string fileName_;
};

}  // namespace qn
