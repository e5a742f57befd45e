#pragma once

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

namespace qn {

/// Keeps other clients of the player from writing into a folder, for as long as one takes to read a file there, merge
/// it and write it.
class FolderLock {
 public:
  explicit FolderLock(const std::filesystem::path& folder)
      : number_(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    // A client that was stopped in the middle of it must not stop this one.
    for (int tries = 0; ::flock(number_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK && tries < 200; ++tries)
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  ~FolderLock() {
    if (number_ >= 0) ::close(number_);
  }
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;

 private:
  int number_;
};

}  // namespace qn
