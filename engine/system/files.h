#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/class.h"
#include "engine/system/disk_folder.h"

namespace qn {

/// The virtual file system under "/": the player's write folder, the work folder with its "data", "modules" and "mods",
/// the same of what set-up generated, and packages, searched in this order. Paths begin with "/", two separators in a
/// row count as one, and no path leads outside. Scripts know it as g_files.
class Files : public Object {
  OBJECT(Files)
 public:
  static Files& the();

  /// The folder of the program on disk, ending in a separator. It is set once, at the start.
  const std::string& workFolder() const { return work_.place(); }
  void setWorkFolder(std::string place);
  /// Where the program writes, on disk, ending in a separator; and what it is named in the user's data location.
  const std::string& writeFolder() const { return written_.place(); }
  bool setWriteFolder(const std::string& name);
  /// For tests: a write folder anywhere on disk.
  bool setWriteFolderAt(std::string place);

  /// These two alone, without the rest of the tree: for what is installed beside the program, or must be the player's.
  const DiskFolder& work() const { return work_; }
  const DiskFolder& written() const { return written_; }

  /// Adds a disk folder to the tree, behind those that are there; false when it is missing.
  bool mount(const std::string& diskFolder);
  /// Mounts every package of this extension (".qnpkg") that lies directly in one of the program's own folders.
  /// Downloads and the write folder are never searched.
  void mountPackages(std::string_view extension);

  bool exists(std::string_view path) const;
  bool isFolder(std::string_view path) const;
  /// None when it cannot be read.
  std::optional<std::string> read(std::string_view path) const;
  /// Writes atomically into the write folder: a failure or a crash leaves the old file.
  bool write(std::string_view path, std::string_view content);
  bool makeFolder(std::string_view path);
  bool removeFile(std::string_view path);
  /// With all that it holds.
  bool removeFolder(std::string_view path);

  /// Names of a folder's files and folders, in byte order; none for a folder that cannot be read.
  std::optional<std::vector<std::string>> list(std::string_view path) const;
  /// Full paths of all files below a folder, in byte order. What several links lead to is entered once.
  std::vector<std::string> listFiles(std::string_view path) const;

  /// In milliseconds, 0 for a missing file: differs after every change.
  std::int64_t modificationTime(std::string_view path) const;
  /// The disk folder of the mount that provides a file or folder; empty when there is none.
  std::string diskFolderOf(std::string_view path) const;
  std::string sha256Of(std::string_view path) const;

  /// A name as code gives it ("images/a", "/images/a.png"): first beside the module whose code runs, then from the
  /// root; with the extension added when only that exists. Empty when there is no such file.
  std::string resolve(std::string_view name, std::string_view extension = "") const;

 private:
  /// The program's own folders on disk, as they are searched.
  std::vector<std::string> ownFolders() const;
  /// The path on disk, unless a package provides it. `treePath` is in PhysicsFS's form.
  std::string placeOf(const std::string& treePath) const;

  DiskFolder work_, written_;
};

}  // namespace qn
