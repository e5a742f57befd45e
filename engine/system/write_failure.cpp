/*
 * Logs failed writes, remembers what the player should hear of, and raises signals for it. Other
 * threads come in through writeInBackground, which posts its report to the event loop, because the
 * remembered values have no lock.
 */
#include "engine/system/write_failure.h"

#include <algorithm>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <filesystem>

#include "engine/base/event_loop.h"
#include "engine/base/log.h"
#include "engine/system/disk_folder.h"

namespace qn {

Signal<"onDiskRefused", const std::string&>& diskRefused() {
  // Never deleted, so it can still be used while other static objects are destroyed at exit.
  static auto* signal = new Signal<"onDiskRefused", const std::string&>;
  return *signal;
}

Signal<"onFileSetAside">& fileSetAside() {
  static auto* signal = new Signal<"onFileSetAside">;
  return *signal;
}

namespace {
std::string lastRefusal;
std::vector<std::string> setAside;
}  // namespace

const std::string& lastDiskRefusal() { return lastRefusal; }
std::vector<std::string> takeFilesSetAside() { return std::exchange(setAside, {}); }

void reportSetAside(const std::string& place) {
  setAside.push_back(place);
  fileSetAside()();
}

void reportWriteFailure(const std::string& place, std::error_code failure) {
  error("Cannot write {}: {}", place, failure.message());
  constexpr int kForThePlayer[] = {ENOSPC, EDQUOT, EFBIG, EROFS, EACCES, EPERM, ENOTDIR, EIO};
  // Other failures, such as ENOENT, end with the log line.
  if (std::ranges::count(kForThePlayer, failure.value()) == 0) return;
  lastRefusal = fmt::format("{}: {}", std::filesystem::path(place).parent_path().string(), failure.message());
  diskRefused()(lastRefusal);
}

bool writeInBackground(const std::string& place, std::string_view content) {
  const std::error_code failure = tryWriteWhole(place, content);
  // The lambda holds copies, since the caller's place may be gone when it runs.
  if (failure) boost::asio::post(EventLoop::the().sockets(), [=] { reportWriteFailure(place, failure); });
  return !failure;
}

}  // namespace qn
