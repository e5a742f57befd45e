#pragma once

#include "engine/script/live_table.h"

namespace qn::game_bot {

/// Where a set's `storage` is kept: one file for each settings profile. Failures throw with a text for the player.
/// Other clients may write it too: each save keeps what they have changed since.
class StorageFile {
 public:
  StorageFile(const std::string& setName, int profile);

  /// Empty when there is no file yet.
  LiveTable read();
  /// The old file stays when this fails.
  void write(const LiveTable& storage);

 private:
  std::string folder_, path_;
  std::string own_;  // what this client has last read or stored
};

}  // namespace qn::game_bot
