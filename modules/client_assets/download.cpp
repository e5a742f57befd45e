/*
 * Carries one install from its first request to its end. Replies and delayed steps are wrapped by
 * whileActive(), which drops them once the object is destroyed. There are two ways out: finish()
 * logs, destroys and reports, while destroy() alone tells the caller nothing. The window's Cancel
 * button takes the first.
 */
#include "modules/client_assets/download.h"

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/system/archives.h"
#include "engine/system/files.h"

namespace qn::client_assets {

// The cut form is as long as kShortened: 58 + 3 + 59 = 120. A message of 150 bytes passes
// unchanged unless it names SHA-256; one of 200 keeps only its two ends, below the notice.
std::string userFacingError(const std::string& message) {
  constexpr std::size_t kLongest = 180, kShortened = 120, kHead = 58, kTail = 59;
  if (message.size() <= kLongest && message.find("SHA-256") == message.npos) return message;
  return tr("Unable to download client assets.\nSee the console for full details.") + "\n" +
         (message.size() <= kShortened ? message
                                       : message.substr(0, kHead) + "..." + message.substr(message.size() - kTail));
}

Failure checkDownload(const std::string& name, const std::string& expected, const std::string& actual) {
  if (expected.empty() || expected == actual) return std::nullopt;
  return fmt::format("Invalid SHA-256 for {}. Expected {}, got {}.", name, expected, actual);
}

// The folder is chosen from this->config because the parameter of that name has been moved from by
// then. This needs config to be declared before folder in the class.
Download::Download(int version, Config config, Done ended)
    : version(version),
      label(versionLabel(version)),
      config(std::move(config)),
      folder(this->config.installInWorkDir ? Files::the().work() : Files::the().written()),
      ended_(std::move(ended)),
      window_(make<DownloadWindow>([this] { finish(tr("Download canceled.")); })) {}

void Download::destroy() {
  Http::the().cancel(request_);
  window_->destroy();
  Object::destroy();
}

void Download::finish(const Failure& failure) {
  if (isDestroyed()) return;
  const Failure told = failure ? Failure(userFacingError(*failure)) : std::nullopt;
  if (failure)
    error("[client_assets] {}", *failure);
  else
    logInfo("Asset download finished.");
  // The callback is taken out first and called last, when isDestroyed() already holds, so it may
  // start another download. It may also drop the last reference to this object, so no member is
  // touched after it.
  const Done ended = std::exchange(ended_, {});
  destroy();
  ended(told);
}

void Download::heartbeat(const std::string& message) {
  constexpr int kBetween = 5000;  // ms
  if (lastHeartbeat_ && clockMillis() - *lastHeartbeat_ < kBetween) return;
  lastHeartbeat_ = clockMillis();
  logInfo("{}", message);
}

// Must stand above its callers, as its return type is deduced from the body. The Ref keeps the
// object in memory for as long as a reply is pending, so that isDestroyed() can still be asked.
template <class Answer>
auto Download::whileActive(Answer answer) {
  return [self = Ref<Download>(this), answer = std::move(answer)](const auto&... reply) {
    if (!self->isDestroyed()) answer(reply...);
  };
}

void Download::request(const std::function<int(Http&)>& start) {
  // Http is shared, so the destructor puts the old timeout back on every way out, an exception
  // included.
  struct OwnTimeout {
    int before = Http::the().timeout();
    ~OwnTimeout() { Http::the().setTimeout(before); }
  } restored;
  Http::the().setTimeout(config.timeout);
  request_ = start(Http::the());
}

void Download::getText(const std::string& address, Http::TextAnswer answer) {
  request([&](Http& http) { return http.get(address, whileActive(std::move(answer))); });
}

void Download::getJson(const std::string& address, Http::JsonAnswer answer) {
  request([&](Http& http) { return http.getJSON(address, whileActive(std::move(answer))); });
}

void Download::getFile(const std::string& address, const std::string& name, Http::FileAnswer answer,
                       Http::Progress progress) {
  // A signed URL has a query behind the file name, with characters that a file name cannot have.
  const std::string file = fmt::format("asset-downloads/{}/{}", version, name.substr(0, name.find('?')));
  request([&](Http& http) {
    return http.download(address, file, whileActive(std::move(answer)), whileActive(std::move(progress)));
  });
}

void Download::step(std::function<void()> work, int ms) { scheduleEvent(this, whileActive(std::move(work)), ms); }

bool Download::extract(const std::string& name, const std::string& into, const std::string& prefix, bool stripsPrefix,
                       bool isExtra, const std::string& top) const {
  return extractDownload(name, folder, into, prefix, stripsPrefix,
                         {top, [&](const std::string& path) { return mayWrite(path, isExtra); }});
}

bool Download::mayWrite(const std::string& path, bool isExtra) const {
  // Refused even among game data: complete() writes the identifier after all else, and one that
  // arrived early could make a partial install look whole.
  if (cleanPath(path) == "/" + identifierPath(version)) return false;
  if (!isExtra || !isTrusted(folder, path)) return true;
  logWarning("{} is left out: the client would run or trust it.", path);
  return false;
}

}  // namespace qn::client_assets
