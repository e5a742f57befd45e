#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/base/class.h"
#include "engine/system/web.h"

namespace qn {

/// None when all went well.
using HttpError = std::optional<std::string>;

/// From the first "{" to the last "}", since web servers put notices around their answers. None without both.
std::optional<std::string_view> objectTextIn(std::string_view reply);

/// What a WebSocket's user wants to hear, each with the operation's id. Whatever ends the connection, onClose is last.
struct WebSocketHandlers {
  using Handler = std::function<void(const Value& message, int id)>;
  Handler onOpen, onMessage, onClose, onError;
};
DESCRIBE(WebSocketHandlers, onOpen, onMessage, onClose, onError)

/// An open WebSocket, as its user holds it.
class WebSocketHandle : public Object {
  OBJECT(WebSocketHandle)
 public:
  WebSocketHandle(int id, std::string url) : id_(id), url_(std::move(url)) {}
  int id() const { return id_; }
  const std::string& url() const { return url_; }
  /// A text as it is, anything else as JSON.
  void send(const Value& message);
  void close();

 private:
  int id_;
  std::string url_;
};

/// The way of all modules and scripts to the web; scripts know it as HTTP. Each request returns its id at once and
/// answers through its callback, later and on the event loop:
///
///     Http::the().getJSON(url, [this](const Value& news, const HttpError& error) { ... });
///
/// A callback ends with the module or script set that gave it.
class Http : public Object {
  OBJECT(Http)
 public:
  static Http& the();
  Http();

  using TextAnswer = std::function<void(const std::string& body, const HttpError&)>;
  using JsonAnswer = std::function<void(const Value& content, const HttpError&)>;
  /// The path is relative to "/downloads/".
  using FileAnswer = std::function<void(const std::string& path, const std::string& sha256, const HttpError&)>;
  using ImageAnswer = std::function<void(const std::string& path, const HttpError&)>;
  using Progress = std::function<void(int percent, int kilobitsPerSecond)>;

  int get(const std::string& url, TextAnswer answer);
  int getJSON(const std::string& url, JsonAnswer answer);
  /// A text is sent as it is, anything else as JSON. Without the check, an answer may be shorter than it claims.
  int post(const std::string& url, const Value& data, TextAnswer answer, std::optional<bool> checkContentLength = {});
  int postJSON(const std::string& url, const Value& data, JsonAnswer answer);
  /// As JSON, with limits of its own.
  int postWithin(const WebLimits& limits, const std::string& url, const Value& data,
                 std::function<void(const HttpReply&)> answer);
  int download(const std::string& url, const std::string& file, FileAnswer answer, Progress progress = {});
  /// Once for each address; one that is there already answers at once and has no id. Servers choose the addresses, so
  /// a picture and all of a run have a limit.
  std::optional<int> downloadImage(const std::string& url, ImageAnswer answer);

  /// The time-out, in seconds, covers connecting.
  Ref<WebSocketHandle> webSocket(const std::string& url, WebSocketHandlers handlers, std::optional<int> timeout = {},
                                 bool isJson = false);
  /// The same with messages that are JSON.
  Ref<WebSocketHandle> webSocketJSON(const std::string& url, WebSocketHandlers handlers,
                                     std::optional<int> timeout = {});

  /// Nothing more is heard of the operation. False for one that is unknown or over.
  bool cancel(int id);
  /// Cancels the operations of modules and script sets that have ended.
  void cancelOrphans();
  /// Sent with every later request.
  void addCustomHeader(const std::map<std::string, std::string>& headers);

  /// Seconds given to each request that starts from now on.
  int timeout() const { return timeout_; }
  void setTimeout(int seconds) { timeout_ = seconds; }
  const std::string& agent() const { return agent_; }
  void setAgent(const std::string& agent);

  /// All of the above settings at once, for callers that have their own. The defaults are the initial values.
  struct Settings {
    int timeout = 2, webSocketTimeout = 15;
    std::string agent = "Mozilla/5.0";
    std::map<std::string, std::string> headers = {{"User-Agent", agent}};
    bool timeoutCoversAll = false;  // else connecting only
  };
  Settings settings() const;
  void setSettings(const Settings& settings);

 private:
  /// Whoever waits for an operation, and on whose behalf.
  struct Waiting {
    Weak<Object> code;
    std::function<void(const HttpReply&)> answer;
    Progress progress;
    WebSocketHandlers handlers;
    bool isJson = false;
    Record description = {};
  };
  WebLimits limits() const { return {timeout_, timeoutCoversAll_}; }
  int wait(int id, const char* type, const std::string& url, Waiting waiting);
  /// What scripts see of the operations that are under way, by their ids.
  Record operations() const;
  /// Calls the function with what waits under this id, unless it was cancelled or its code has ended.
  template <class F>
  void forWaiting(int id, bool isLast, F function);
  void takeMessage(int id, const Waiting& waiting, const std::string& message);
  void fetchImage(const std::string& url);

  std::map<int, Waiting> waiting_;
  std::map<std::string, std::string> images_;              // address to file name
  std::map<std::string, std::vector<int>> awaitedImages_;  // address to the requests for it
  std::int64_t roomForImages_;                             // bytes
  int nextImage_ = 1000;
  int timeout_ = 0, webSocketTimeout_ = 0;
  std::string agent_;
  bool timeoutCoversAll_ = false;
};

}  // namespace qn
