#pragma once

#include <functional>

#include "engine/base/value.h"
#include "engine/system/disk_folder.h"

namespace qn::practice {

/// A JSON file of the world. One that cannot be read is set aside under a name of its own, and never overwritten.
class KeptFile {
 public:
  KeptFile(DiskFolder folder, std::string path) : folder_(std::move(folder)), path_(std::move(path)) {}

  /// False when there is none, or none any more: `take` throws for a content that makes no sense.
  bool read(const std::function<void(const Value&)>& take);
  /// Writes only what has changed. False when the content is not on the disk.
  bool write(const Value& content);

 private:
  DiskFolder folder_;
  std::string path_;
  std::string text_;         // as it was last read or written
  bool isInTheWay_ = false;  // neither readable nor movable
};

}  // namespace qn::practice
