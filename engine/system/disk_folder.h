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

/// How long a write waits. `Surely`: until the file outlasts a power cut. `Soon`: not at all; for thousands of files
/// that can be fetched again.
enum class Keep { Surely, Soon };

/// A folder on disk that no path leads out of. Paths are Windows-1252 texts relative to it, with or without a leading
/// "/"; its own place on disk is in the system's bytes.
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
  /// Whole or not at all, with the folders on the way.
  bool write(std::string_view path, std::string_view content, Keep keep = Keep::Surely) const;
  bool makeFolder(std::string_view path) const;
  bool move(std::string_view from, std::string_view to) const;
  /// Gives a damaged file a name of its own, so that nothing is written over it, and logs that with the reason.
  bool setAside(std::string_view path, std::string_view reason) const;
  bool removeFile(std::string_view path) const;
  /// With all that it holds; never the folder itself.
  bool removeFolder(std::string_view path) const;

 private:
  std::string place_;
};

std::optional<std::string> readWhole(const std::string& place);

/// Writes a file anywhere on disk, whole or not at all, and logs why it could not: a failure, or the end of the program
/// at any moment, leaves the old file and nothing beside it.
bool writeWhole(const std::string& place, std::string_view content, Keep keep = Keep::Surely);
/// The same for other threads, which must not log: gives the reason of a failure.
std::error_code tryWriteWhole(const std::string& place, std::string_view content, Keep keep = Keep::Surely);

}  // namespace qn
