#pragma once

#include "engine/script/live_table.h"
#include "engine/system/json_file.h"

namespace qn::game_bot {

/// Where a set's `storage` is kept: one file for each settings profile. Failures throw with a text for the player. So
/// does an entry that cannot be stored, after all others were.
class StorageFile {
 public:
  StorageFile(const std::string& setName, int profile);

  /// Empty when there is no file yet.
  LiveTable read();
  /// Has what has changed written in the background, within seconds.
  void keep(const LiveTable& storage);
  /// Now. The old file stays when this cannot be done.
  void write(const LiveTable& storage);

 private:
  /// Hands the storage to the file. Entries that cannot be stored stay there as they were; the answer names one.
  std::string take(const LiveTable& storage);

  // A crash of the client loses nothing, and nobody waits for the disk.
  JsonFile<Value> file_;
};

}  // namespace qn::game_bot
