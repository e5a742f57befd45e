#pragma once

#include <string>
#include <vector>

namespace qn::updater {

/// What the update service wants changed.
struct Update {
  struct Entry {
    std::string path, checksum;
    bool isProgram = false;
  };
  std::string url;
  std::vector<Entry> entries;  // the program is the last
  bool needsRestart = false, needsReload = false;

  std::string addressOf(const Entry& entry) const;
};

/// Compares a reply with the client's files and program. Throws what the player is to be told of one that is a refusal,
/// makes no sense, is not signed with this key, or names a path outside the client's folder.
Update readUpdate(const std::string& reply, const std::string& publicKey, const std::string& program);

/// Puts the downloads of all entries in their places, or throws and leaves all as it was.
void installUpdate(const Update& update, const std::string& program);

}  // namespace qn::updater
