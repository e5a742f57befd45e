/*
 * Reads, writes, moves and removes files below one folder. Each path goes through placeOf, which
 * cleans it with cleanPath and gives an empty place for one that leads outside; the methods then
 * fail. Writing puts the content into a new file beside the target and renames that over it, so
 * readers see either the old content or the new. The free functions at the end take places on disk
 * as they are and check no path.
 */
#include "engine/system/disk_folder.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <utility>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/write_failure.h"

namespace qn {

namespace fs = std::filesystem;

namespace {

// Owns a file descriptor, with a negative number for none. It cannot be copied, as two owners
// would close the same number twice.
class OpenFile {
 public:
  explicit OpenFile(int number) : number_(number) {}
  ~OpenFile() { close(); }
  OpenFile(const OpenFile&) = delete;
  OpenFile& operator=(const OpenFile&) = delete;

  int number() const { return number_; }
  bool isOpen() const { return number_ >= 0; }
  // The system may take only part of the content at once, so this goes on with the rest, and tries
  // again after a signal.
  bool write(std::string_view content) const {
    while (!content.empty()) {
      const ssize_t written = ::write(number_, content.data(), content.size());
      if (written < 0 && errno == EINTR) continue;
      if (written < 0) return false;
      content.remove_prefix(static_cast<std::size_t>(written));
    }
    return true;
  }
  // The number is given up before closing, so the destructor does not close it again. Closing
  // nothing counts as success.
  bool close() { return number_ < 0 || ::close(std::exchange(number_, -1)) == 0; }

 private:
  int number_;
};

/// Writes the content to a temporary file beside the old one.
bool writeBeside(const std::string& place, const std::string& beside, std::string_view content, Durability keep) {
  // A file without a name vanishes with the program. Not every file system has them.
  OpenFile file(::open(fs::path(place).parent_path().c_str(), O_TMPFILE | O_WRONLY | O_CLOEXEC, 0666));
  const bool nameless = file.isOpen();
  // The exclusive flag makes this fail if the name is taken, rather than write into another's
  // file.
  OpenFile named(nameless ? -1 : ::open(beside.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, 0666));
  OpenFile& out = nameless ? file : named;
  if (!out.isOpen()) return false;
  struct stat old {};
  // The new file replaces the old one, so it must take over its permissions or a private file
  // would get the default ones.
  if (::stat(place.c_str(), &old) == 0) ::fchmod(out.number(), old.st_mode & 0777);
  // Syncing comes before the file gets its final name; otherwise a power cut could leave that name
  // with incomplete content.
  if (!out.write(content) || (keep == Durability::Synced && ::fsync(out.number()) != 0)) return false;
  if (nameless) {
    // Linking by way of /proc gives the open file a name without special rights; the flag makes
    // the link lead to the file and not to the /proc entry.
    const std::string self = "/proc/self/fd/" + std::to_string(out.number());
    if (::linkat(AT_FDCWD, self.c_str(), AT_FDCWD, beside.c_str(), AT_SYMLINK_FOLLOW) != 0) return false;
  }
  return out.close();
}

}  // namespace

std::optional<std::string> cleanPath(std::string_view path) {
  // The length 2 makes the zero byte one of the characters searched for.
  if (path.find_first_of(std::string_view(":\0", 2)) != path.npos) return std::nullopt;
  std::vector<std::string_view> pieces;
  while (!path.empty()) {
    const std::size_t end = std::min(path.find_first_of("/\\"), path.size());
    const std::string_view piece = path.substr(0, end);
    // The last piece has no separator after it, so the step must not pass the end.
    path.remove_prefix(std::min(end + 1, path.size()));
    if (piece.empty() || piece == ".") continue;
    if (piece != "..") {
      pieces.push_back(piece);
    } else {
      // For "a/../.." the first ".." takes "a" away and the second finds nothing left: the path
      // leads outside.
      if (pieces.empty()) return std::nullopt;
      pieces.pop_back();
    }
  }
  std::string clean;
  for (std::string_view piece : pieces) (clean += '/') += piece;
  return clean.empty() ? "/" : clean;
}

// An empty place would become "/", the whole disk; only the default constructor makes a folder
// that is nowhere.
DiskFolder::DiskFolder(std::string place) : place_(std::move(place)) {
  if (!place_.ends_with('/')) place_ += '/';
}

// The clean path loses its leading "/" because place_ ends in one. Thus "/" gives place_ itself,
// which write and removeFolder refuse.
std::string DiskFolder::placeOf(std::string_view path) const {
  const auto clean = cleanPath(path);
  return clean && !place_.empty() ? place_ + toUtf8(clean->substr(1)) : "";
}

bool DiskFolder::exists(std::string_view path) const {
  std::error_code failed;
  const std::string place = placeOf(path);
  return !place.empty() && fs::exists(place, failed);
}

std::optional<std::string> DiskFolder::read(std::string_view path) const { return readWhole(placeOf(path)); }

bool DiskFolder::write(std::string_view path, std::string_view content, Durability keep) const {
  const std::string place = placeOf(path);
  if (place.empty() || place == place_) return false;
  std::error_code failed;
  // An error here needs no check: without the parent folder, writeWhole fails and reports it.
  fs::create_directories(fs::path(place).parent_path(), failed);
  return writeWhole(place, content, keep);
}

bool DiskFolder::makeFolder(std::string_view path) const {
  std::error_code failed;
  const std::string place = placeOf(path);
  if (place.empty()) return false;
  fs::create_directories(place, failed);
  // Asked of the disk because creating a folder that already exists reports that nothing was made.
  return fs::is_directory(place, failed);
}

// A file already at the new path is replaced, and missing parent folders are not created.
bool DiskFolder::move(std::string_view from, std::string_view to) const {
  const std::string old = placeOf(from), now = placeOf(to);
  return !old.empty() && !now.empty() && ::rename(old.c_str(), now.c_str()) == 0;
}

bool DiskFolder::setAside(std::string_view path, std::string_view reason) const {
  std::string aside;
  // Counts up from the current time until a name is free: "a.json" at second 1000 becomes
  // "a.json.1000.broken", or "a.json.1001.broken" if that exists.
  for (std::int64_t number = unixTime(); aside.empty() || exists(aside); ++number)
    aside = fmt::format("{}.{}.broken", path, number);
  if (!move(path, aside)) {
    error("{} cannot be read ({}), nor be kept aside", path, reason);
    return false;
  }
  error("{} cannot be read ({}); it is kept as {}", path, reason, aside);
  reportSetAside(fromUtf8(placeOf(aside)));
  return true;
}

bool DiskFolder::removeFile(std::string_view path) const {
  const std::string place = placeOf(path);
  return !place.empty() && ::unlink(place.c_str()) == 0;
}

bool DiskFolder::removeFolder(std::string_view path) const {
  std::error_code failed;
  const std::string place = placeOf(path);
  // Compared after cleaning, so "a/.." is refused just like "/".
  if (place.empty() || place == place_ || !fs::is_directory(place, failed)) return false;
  fs::remove_all(place, failed);
  return !failed;
}

std::optional<std::string> readWhole(const std::string& place) {
  OpenFile file(::open(place.c_str(), O_RDONLY | O_CLOEXEC));
  struct stat state {};
  // The open file is examined, not its name, so what is checked is also what is read. Folders and
  // devices give none.
  if (!file.isOpen() || ::fstat(file.number(), &state) != 0 || !S_ISREG(state.st_mode)) return std::nullopt;
  std::string content(static_cast<std::size_t>(state.st_size), '\0');
  std::size_t length = 0;
  while (length < content.size()) {
    const ssize_t got = ::read(file.number(), content.data() + length, content.size() - length);
    if (got < 0 && errno == EINTR) continue;
    if (got < 0) return std::nullopt;
    // The file became shorter after its size was taken; the resize below drops the unread rest.
    if (got == 0) break;
    length += static_cast<std::size_t>(got);
  }
  content.resize(length);
  return content;
}

// The process number keeps clients apart and the atomic counter the threads of one, as in
// "/x/a.json.4711-3.new".
std::string ownNameBeside(const std::string& place) {
  static std::atomic<int> count = 0;
  const std::string name = fmt::format("{}.{}-{}.new", place, ::getpid(), ++count);
  ::unlink(name.c_str());  // a killed program of the same process number may have left it
  return name;
}

std::error_code tryWriteWhole(const std::string& place, std::string_view content, Durability keep) {
  // Follow a symbolic link instead of replacing it.
  std::error_code notThere;
  const fs::path real = fs::canonical(place, notThere);
  // A place that does not exist yet has no canonical form and is used as given.
  const std::string target = notThere ? place : real.string();
  const std::string beside = ownNameBeside(target);
  if (writeBeside(target, beside, content, keep) && ::rename(beside.c_str(), target.c_str()) == 0) return {};
  // Kept before the unlink, which may change errno.
  const int reason = errno;
  ::unlink(beside.c_str());
  return {reason, std::generic_category()};
}

bool writeWhole(const std::string& place, std::string_view content, Durability keep) {
  const std::error_code failure = tryWriteWhole(place, content, keep);
  if (failure) reportWriteFailure(place, failure);
  return !failure;
}

}  // namespace qn
