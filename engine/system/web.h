#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/class.h"

namespace qn {

/// What a request may take. Without a limit of its own, an answer in memory has that of the longest text that any
/// window reads, and a file has none.
struct WebLimits {
  int seconds = 0;         // for connecting; 0: a minute
  bool coversAll = false;  // they are for the whole transfer instead
  std::optional<std::uint64_t> mostBytes = {};
};

/// How a request has ended.
struct HttpReply {
  std::string error;     // empty when all went well
  int errorCode = 0;     // of a connection that failed; 0 when the server itself reports it
  std::string content;   // the body, also that of a failure; a download's path
  std::string checksum;  // the SHA-256 of a download
};
DESCRIBE(HttpReply, error, errorCode, content, checksum)

/// Requests, downloads and WebSockets. Each returns its id at once and answers by signal on the event loop. A time-out
/// covers connecting; after that, a connection ends when nothing moves on it for a minute. Scripts and modules use it
/// through Http (http.h).
class Web : public Object {
  OBJECT(Web)
 public:
  static Web& the();
  Web();
  ~Web() override;

  int get(const std::string& url, const WebLimits& limits);
  int post(const std::string& url, const std::string& body, const WebLimits& limits, bool isJson,
           bool checkContentLength = true);
  /// Into the downloads folder, which a name never leaves; "/downloads/" + the reported path opens it.
  int download(const std::string& url, const std::string& fileName, const WebLimits& limits);
  /// However it ends, unless it is cancelled: webSocketClosed comes once and last, after a failure too.
  int webSocket(const std::string& url, int timeoutSeconds);
  void webSocketSend(int id, const std::string& text);
  void webSocketClose(int id);
  /// For an operation that the caller keeps himself.
  int newId();
  /// Ends an operation without any further signal. False for one that is unknown or over.
  bool cancel(int id);

  void addHeader(const std::string& name, const std::string& value);
  const std::map<std::string, std::string>& headers() const;
  void setHeaders(std::map<std::string, std::string> headers);

  // Each begins with the operation's id.
  Signal<"onAnswer", int, const HttpReply&> answered;
  Signal<"onDownloadProgress", int, int, int> downloadProgress;  // percent, kilobits per second
  Signal<"onWsOpen", int, const std::string&> webSocketOpened;
  Signal<"onWsMessage", int, const std::string&> webSocketMessage;
  Signal<"onWsClose", int, const std::string&> webSocketClosed;
  Signal<"onWsError", int, const std::string&> webSocketFailed;

 private:
  struct Private;
  std::unique_ptr<Private> p_;
};

}  // namespace qn
