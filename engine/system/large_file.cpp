/*
 * Reads byte ranges of a regular file on disk with pread, which moves no file offset, so copies of
 * one LargeFile can share a descriptor; bytes in memory are served by the same call.
 */
#include "engine/system/large_file.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace qn {

std::optional<LargeFile> LargeFile::openAt(const std::string& place) {
  const int descriptor = ::open(place.c_str(), O_RDONLY | O_CLOEXEC);
  if (descriptor < 0) return std::nullopt;
  LargeFile file;
  file.descriptor_ = std::shared_ptr<const int>(new int(descriptor), [](const int* open) {
    ::close(*open);
    delete open;
  });
  // The shared pointer owns the descriptor by now, so the return below closes it too.
  struct stat state {};
  if (::fstat(descriptor, &state) != 0 || !S_ISREG(state.st_mode)) return std::nullopt;
  file.size_ = static_cast<std::size_t>(state.st_size);
  return file;
}

std::string LargeFile::read(std::size_t at, std::size_t count) const {
  if (!descriptor_) return at < size_ ? bytes_.substr(at, count) : "";
  std::string part(count, '\0');
  std::size_t done = 0;
  while (done < count) {
    const ssize_t more = ::pread(*descriptor_, part.data() + done, count - done, static_cast<off_t>(at + done));
    // Zero is the end of the file; an error also ends the loop, and what was read so far is
    // returned.
    if (more <= 0) break;
    done += static_cast<std::size_t>(more);
  }
  part.resize(done);
  return part;
}

}  // namespace qn
