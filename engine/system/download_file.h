#pragma once

#include <fstream>
#include <memory>
#include <string>
#include <string_view>

#include "engine/system/disk_folder.h"

namespace qn {

/// What this client downloads, for as long as it runs: another client may load something else under the same name. The
/// tree shows it in "/downloads".
DiskFolder downloadFolder();

/// A file that is being downloaded: it has a temporary name until it is complete.
class DownloadFile {
 public:
  /// Throws for a name that leads outside the downloads folder (names come from users and servers), and when the file
  /// cannot be written.
  explicit DownloadFile(std::string_view name);
  ~DownloadFile();
  DownloadFile(const DownloadFile&) = delete;
  DownloadFile& operator=(const DownloadFile&) = delete;

  void write(std::string_view bytes);
  /// Puts it in place and gives its SHA-256.
  std::string finish();
  /// Where it is in the downloads folder.
  const std::string& name() const { return name_; }

 private:
  std::string name_, place_, part_;
  std::ofstream file_;
  struct Checksum;
  std::unique_ptr<Checksum> checksum_;
};

}  // namespace qn
