#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/class.h"

namespace qn {

/// The program's one tree of files under "/": the player's write folder, the work folder with its "data", "modules"
/// and "mods", and packages. Paths begin with "/", two separators in a row count as one, and no path leads outside.
/// Scripts know it as g_files.
class Files : public Object {
  OBJECT(Files)
 public:
  static Files& the();

  /// The folder of the program on disk, ending in a separator.
  const std::string& workFolder() const { return workFolder_; }
  void setWorkFolder(std::string path);
  /// Where the program writes, on disk, ending in a separator; and what it is named in the user's data location.
  const std::string& writeFolder() const { return writeFolder_; }
  bool setWriteFolder(const std::string& name);
  /// For tests: a write folder anywhere on disk.
  bool setWriteFolderAt(std::string path);

  /// Adds a disk folder to the tree, behind those that are there; false when it is missing.
  bool mount(const std::string& diskFolder, const std::string& at = "/");
  /// Mounts every package of this extension that lies in the program's own folders; downloads are never mounted.
  void mountPackages(std::string_view extension);

  bool exists(std::string_view path) const;
  bool isFolder(std::string_view path) const;
  /// None when it cannot be read.
  std::optional<std::string> read(std::string_view path) const;
  /// Into the write folder, whole or not at all: a failure, or the end of the program, leaves the old file.
  bool write(std::string_view path, std::string_view content);
  bool makeFolder(std::string_view path);
  bool removeFile(std::string_view path);
  /// With all that it holds.
  bool removeFolder(std::string_view path);

  /// Names of a folder's files and folders, in byte order; none for a folder that cannot be read.
  std::optional<std::vector<std::string>> list(std::string_view path) const;
  /// Full paths of all files below a folder, in byte order.
  std::vector<std::string> listFiles(std::string_view path) const;

  std::int64_t modificationTime(std::string_view path) const;
  /// The disk folder of the mount that provides a file or folder; empty when there is none.
  std::string diskFolderOf(std::string_view path) const;
  std::string sha256Of(std::string_view path) const;

  /// A name as code gives it ("images/a", "/images/a.png"): first beside the module whose code runs, then from the
  /// root; with the extension added when only that exists. Empty when there is no such file.
  std::string resolve(std::string_view name, std::string_view extension = "") const;

 private:
  std::string workFolder_, writeFolder_;
};

/// Writes a file anywhere on disk, whole or not at all.
bool writeWhole(const std::string& diskPath, std::string_view content);

}  // namespace qn
