/*
 * Looks up paths in an ordered list of disk folders: a search takes the first folder that has the
 * path, a listing merges them all. Lookups share the lock, changes to the list take it alone.
 * While a SameNames exists, remembered top-level names spare lookups in folders that cannot have
 * the path.
 */
#include "engine/system/file_tree.h"

#include <sys/stat.h>

#include <filesystem>
#include <mutex>

namespace qn {

namespace fs = std::filesystem;

namespace {

std::string withSeparator(std::string folder) {
  if (!folder.ends_with('/')) folder += '/';
  return folder;
}

// Adds to what is there already, so several folders can fill one set; names read before an error
// stay in it.
template <class Names>
bool addNames(const std::string& place, Names& names) {
  std::error_code failed;
  fs::directory_iterator each(place, failed);
  for (; !failed && each != fs::directory_iterator(); each.increment(failed)) names.insert(each->path().filename());
  return !failed;
}

}  // namespace

FileTree& FileTree::the() {
  static auto* tree = new FileTree;  // never freed: settings are still written while the program ends
  return *tree;
}

bool FileTree::add(const std::string& folder, bool isFirst) {
  std::error_code failed;
  if (!fs::is_directory(folder, failed)) return false;
  const std::unique_lock lock(mutex_);
  folders_.insert(isFirst ? folders_.begin() : folders_.end(), {withSeparator(folder), {}});
  return true;
}

void FileTree::remove(const std::string& folder) {
  const std::unique_lock lock(mutex_);
  // Places are compared as text with the separator added, so "/a" removes what was added as "/a/".
  std::erase_if(folders_, [place = withSeparator(folder)](const Folder& each) { return each.place == place; });
}

bool FileTree::Folder::mayHave(std::string_view path) const {
  // Only the first part of the path is checked: for "/data/a.png" that is "data". The root "/" has
  // no such part and always passes.
  return !names || path.size() < 2 || names->contains(path.substr(1, path.find('/', 1) - 1));
}

std::optional<FileTree::Found> FileTree::find(std::string_view path) const {
  if (!path.starts_with('/')) return std::nullopt;
  const std::shared_lock lock(mutex_);
  struct stat state {};
  for (const Folder& folder : folders_) {
    if (!folder.mayHave(path)) continue;
    // The place ends in a separator, so the path's leading one is dropped.
    std::string place = folder.place + std::string(path.substr(1));
    if (::stat(place.c_str(), &state) == 0) return Found{folder.place, std::move(place), S_ISDIR(state.st_mode)};
  }
  return std::nullopt;
}

std::optional<std::set<std::string>> FileTree::list(std::string_view path) const {
  if (!path.starts_with('/')) return std::nullopt;
  const std::shared_lock lock(mutex_);
  std::set<std::string> names;
  bool isThere = false;
  for (const Folder& folder : folders_)
    if (folder.mayHave(path) && addNames(folder.place + std::string(path.substr(1)), names)) isThere = true;
  return isThere ? std::optional(std::move(names)) : std::nullopt;
}

FileTree::SameNames::SameNames() {
  const std::unique_lock lock(the().mutex_);
  // Index 0 is left out, so the folder searched first is always asked on disk.
  for (std::size_t i = 1; i < the().folders_.size(); ++i)
    addNames(the().folders_[i].place, the().folders_[i].names.emplace());
}

FileTree::SameNames::~SameNames() {
  const std::unique_lock lock(the().mutex_);
  for (Folder& folder : the().folders_) folder.names.reset();
}

}  // namespace qn
