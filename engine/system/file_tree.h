#pragma once

#include <optional>
#include <set>
#include <shared_mutex>
#include <string>
#include <string_view>
#include <vector>

namespace qn {

/// The disk folders that Files joins into one tree, in the order in which they are searched. Paths are those of Files
/// in their clean form, in UTF-8. Any thread may ask.
class FileTree {
 public:
  static FileTree& the();

  /// Behind the others, or before them. False when there is no such folder.
  bool add(const std::string& folder, bool isFirst = false);
  void remove(const std::string& folder);

  struct Found {
    std::string folder, place;  // on disk; the folder ends in a separator
    bool isFolder = false;
  };
  /// What the first folder that has it gives for a path.
  std::optional<Found> find(std::string_view path) const;
  /// The names in a folder of the tree, from all that have it; none when nobody does.
  std::optional<std::set<std::string>> list(std::string_view path) const;

  /// Until the end of the block, all folders but the first are taken to keep the names at their top. Most of the
  /// thousands of looks for files at a program's start then need no disk.
  class SameNames {
   public:
    SameNames();
    ~SameNames();
    SameNames(const SameNames&) = delete;
    SameNames& operator=(const SameNames&) = delete;
  };

 private:
  struct Folder {
    std::string place;
    std::optional<std::set<std::string, std::less<>>> names;

    bool mayHave(std::string_view path) const;
  };
  mutable std::shared_mutex mutex_;
  std::vector<Folder> folders_;
};

}  // namespace qn
