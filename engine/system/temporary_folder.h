#pragma once

#include <unistd.h>

#include <filesystem>
#include <stdexcept>
#include <string>

namespace qn {

/// For tests: an empty folder that goes with the object. Processes that the test has started leave it alone.
class TemporaryFolder {
 public:
  TemporaryFolder() {
    if (!::mkdtemp(place_.data())) throw std::runtime_error("no temporary folder");
  }
  ~TemporaryFolder() {
    std::error_code ignored;
    if (::getpid() == owner_) std::filesystem::remove_all(place_, ignored);
  }
  TemporaryFolder(const TemporaryFolder&) = delete;

  const std::string& place() const { return place_; }

 private:
  std::string place_ = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
  const int owner_ = ::getpid();
};

}  // namespace qn
