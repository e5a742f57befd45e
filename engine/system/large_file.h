#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace qn {

/// A file whose parts are read when they are needed, so that it costs the same to open whatever its size.
class LargeFile {
 public:
  LargeFile() = default;
  /// The same for bytes at hand.
  LargeFile(std::string bytes) : bytes_(std::move(bytes)), size_(bytes_.size()) {}
  /// By its path in the tree of Files; none when it cannot be read. In a package it is read whole.
  static std::optional<LargeFile> open(std::string_view path);
  /// The same for a place on disk.
  static std::optional<LargeFile> openAt(const std::string& place);

  std::size_t size() const { return size_; }
  /// Fewer bytes when the file ends before, which another program may have made shorter.
  std::string read(std::size_t at, std::size_t count) const;
  std::string read() const { return read(0, size_); }

 private:
  std::shared_ptr<const int> descriptor_;  // none: the bytes are at hand
  std::string bytes_;
  std::size_t size_ = 0;
};

}  // namespace qn
