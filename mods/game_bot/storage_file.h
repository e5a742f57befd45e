#pragma once

#include "engine/script/live_table.h"

namespace qn::game_bot {

/// Where a set's `storage` is kept: one file for each settings profile. Failures throw with a text for the player.
class StorageFile {
 public:
  StorageFile(const std::string& setName, int profile);

  /// Empty when there is no file yet.
  LiveTable read() const;
  /// The old file stays when this fails.
  void write(const LiveTable& storage) const;

 private:
  std::string folder_, path_;
};

}  // namespace qn::game_bot
