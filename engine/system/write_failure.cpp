#include "engine/system/write_failure.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/system/disk_folder.h"

namespace qn {

Signal<"onDiskRefused", const std::string&>& diskRefused() {
  static auto* signal = new Signal<"onDiskRefused", const std::string&>;
  return *signal;
}

void reportWriteFailure(const std::string& place, std::error_code failure) {
  error("Cannot write {}: {}", place, failure.message());
  for (int reason : {ENOSPC, EDQUOT, EFBIG, EROFS, EACCES, EIO})
    if (failure.value() == reason) diskRefused()(failure.message());
}

bool writeInBackground(const std::string& place, std::string_view content) {
  const std::error_code failure = tryWriteWhole(place, content);
  if (failure) boost::asio::post(EventLoop::the().sockets(), [=] { reportWriteFailure(place, failure); });
  return !failure;
}

}  // namespace qn
