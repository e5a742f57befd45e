#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace qn {

/// A path in its one form: "/a/b". Either separator is read, "." and ".." are worked out, case is kept. None for a
/// path that leads above "/", and for one with a drive or a zero byte in it.
std::optional<std::string> cleanPath(std::string_view path);

/// Durability. `Synced` waits until the file would survive a power cut. `Unsynced` does not wait; it is for thousands
/// of files that can be fetched again.
enum class Durability { Synced, Unsynced };

/// A folder on disk from which no path can escape. Paths are Windows-1252 texts relative to it, with or without a
/// leading "/"; its own location on disk is in the system's encoding.
class DiskFolder {
 public:
  /// Nowhere: nothing exists in it and nothing can be written.
  DiskFolder() = default;
  explicit DiskFolder(std::string place);

  /// On disk, ending in a separator.
  const std::string& place() const { return place_; }
  /// Where a path of this folder is on disk; empty when it leads outside.
  std::string placeOf(std::string_view path) const;

  bool exists(std::string_view path) const;
  std::optional<std::string> read(std::string_view path) const;
  /// Writes atomically, and creates missing parent folders.
  bool write(std::string_view path, std::string_view content, Durability keep = Durability::Synced) const;
  bool makeFolder(std::string_view path) const;
  bool move(std::string_view from, std::string_view to) const;
  /// Renames a damaged file, so that it is not overwritten, and logs that with the reason.
  bool setAside(std::string_view path, std::string_view reason) const;
  bool removeFile(std::string_view path) const;
  /// With all that it holds; never the folder itself.
  bool removeFolder(std::string_view path) const;

 private:
  std::string place_;
};

std::optional<std::string> readWhole(const std::string& place);

/// For a file that is written beside another, to take its place: no other client uses the name.
std::string ownNameBeside(const std::string& place);

/// Writes a file anywhere on disk atomically, and logs any failure. A failure or a crash at any moment leaves the old
/// file and no temporary one.
bool writeWhole(const std::string& place, std::string_view content, Durability keep = Durability::Synced);
/// The same for other threads, which must not log: gives the reason of a failure.
std::error_code tryWriteWhole(const std::string& place, std::string_view content, Durability keep = Durability::Synced);

}  // namespace qn
