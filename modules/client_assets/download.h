#pragma once

#include "engine/base/log.h"
#include "engine/system/http.h"
#include "modules/client_assets/download_window.h"
#include "modules/client_assets/places.h"

namespace qn::client_assets {

/// None when all went well.
using Failure = std::optional<std::string>;
using Done = std::function<void(const Failure&)>;

template <class... A>
void logInfo(fmt::format_string<A...> format, A&&... arguments) {
  info("[client_assets] {}", fmt::format(format, std::forward<A>(arguments)...));
}
template <class... A>
void logWarning(fmt::format_string<A...> format, A&&... arguments) {
  warning("[client_assets] {}", fmt::format(format, std::forward<A>(arguments)...));
}

/// What fits a box: of a long text, or one with digests, only its two ends.
std::string userFacingError(const std::string& message);

/// The install of one version, with its window. All asynchronous work goes through it, and no callback runs once it has
/// ended, so the steps may keep a plain reference to it and need not check for Cancel.
class Download : public Object {
 public:
  Download(int version, Config config, Done ended);
  /// Ends it without calling any callback.
  void destroy() override;
  void finish(const Failure& failure);

  const int version;
  const std::string label;
  const Config config;
  const DiskFolder folder;  // into which it installs
  Descriptor source;
  std::optional<std::string> identifier;  // its content, until all else is in place

  DownloadWindow& window() const { return *window_; }
  /// Logs that it is still alive, but only every few seconds.
  void heartbeat(const std::string& message);

  // One request at a time.
  void getText(const std::string& address, Http::TextAnswer answer);
  void getJson(const std::string& address, Http::JsonAnswer answer);
  /// Into the downloads of this version.
  void getFile(const std::string& address, const std::string& name, Http::FileAnswer answer, Http::Progress progress);
  /// Runs the work after a short delay, so that the window can show its status first.
  void step(std::function<void()> work, int ms = 50);

  /// Extracts from a downloaded archive. `isExtra`: files that are no game data may go anywhere, except where the
  /// client runs or trusts them.
  bool extract(const std::string& name, const std::string& into, const std::string& prefix, bool stripsPrefix,
               bool isExtra, const std::string& top = "") const;
  bool mayWrite(const std::string& path, bool isExtra) const;

 private:
  void request(const std::function<int(Http&)>& start);
  template <class Answer>
  auto whileActive(Answer answer);

  Done ended_;
  Ref<DownloadWindow> window_;
  int request_ = 0;
  std::optional<std::int64_t> lastHeartbeat_;
};

/// Why a download is not the one that was expected.
Failure checkDownload(const std::string& name, const std::string& expected, const std::string& actual);

}  // namespace qn::client_assets
