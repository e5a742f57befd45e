/*
 * Gives modules and scripts their web requests, downloads and WebSockets on top of Web, which does
 * the transfers. Each operation gets an id, under which wait() stores the callbacks and the code
 * that asked. Web's signals come back with that id and pass through forWaiting, which finds the
 * entry, drops it when it is over or its owner has ended, and calls the callback as that owner.
 * Pictures are shared: requests for one address wait for a single download, and the result is
 * remembered for the run.
 */
#include "engine/system/http.h"

#include <filesystem>

#include "engine/system/data.h"
#include "engine/system/download_file.h"

namespace qn {

namespace {

// Limits for pictures that servers name: of one, and of all that a run keeps. Each counts for a block of the disk at
// least, which limits their number too.
constexpr std::int64_t kLongestImage = 2 << 20, kRoomForImages = 512 << 20, kShortestImage = 64 << 10;

// A text goes out unquoted, so it is not turned into a JSON string; a record or number is encoded.
std::string bodyOf(const Value& data) {
  if (data.isNone()) return "";
  return data.isText() ? data.text() : jsonEncode(data);
}

// A reply marks success with an empty error text, while callbacks expect none.
HttpError errorOf(const std::string& text) { return text.empty() ? HttpError() : text; }

/// The decoded JSON; on failure the error, and the decoder's message as the value.
std::pair<Value, HttpError> decoded(const std::string& text) {
  try {
    // An empty body is no failure but an empty value, and a JSON null becomes the same, so
    // callbacks meet one kind of nothing.
    const Value content = text.empty() ? Value() : jsonDecode(text);
    return {content.isNull() ? Value() : content, std::nullopt};
  } catch (const std::exception& failure) {
    const std::string reason = failure.what();
    // Only the first 100 bytes are quoted, so a whole web page does not end up in the message.
    return {reason, "JSON ERROR: " + reason + " (" + text.substr(0, 100) + ")"};
  }
}

using Answer = std::function<void(const HttpReply&)>;

// The check is needed since calling an empty std::function throws. The content is passed on even
// when there is an error.
Answer asText(Http::TextAnswer answer) {
  return [answer = std::move(answer)](const HttpReply& reply) {
    if (answer) answer(reply.content, errorOf(reply.error));
  };
}

Answer asJson(Http::JsonAnswer answer) {
  return [answer = std::move(answer)](const HttpReply& reply) {
    if (!answer) return;
    // After a failed transfer the body is handed over as plain text, since decoding it would hide
    // the real error behind a JSON one.
    if (!reply.error.empty()) return answer(reply.content, reply.error);
    const auto [content, failure] = decoded(reply.content);
    answer(content, failure);
  };
}

}  // namespace

std::optional<std::string_view> objectTextIn(std::string_view reply) {
  const std::size_t first = reply.find('{'), last = reply.rfind('}');
  // In ok{"a":1}! the braces are at 2 and 8, which gives 7 characters. A closing brace that comes
  // before the first opening one counts as no object. The result points into the reply, which must
  // outlive it, and is not checked to be JSON.
  if (first == reply.npos || last == reply.npos || last < first) return std::nullopt;
  return reply.substr(first, last - first + 1);
}

Class& WebSocketHandle::type() {
  static Class c = Class::of<WebSocketHandle>("WebSocketHandle", Object::type())
                       .nameSpace()
                       .property("id", &WebSocketHandle::id)
                       .property("url", &WebSocketHandle::url)
                       .operation("send", &WebSocketHandle::send)
                       .operation("close", &WebSocketHandle::close);
  return c;
}

void WebSocketHandle::send(const Value& message) { Web::the().webSocketSend(id_, bodyOf(message)); }
void WebSocketHandle::close() { Web::the().webSocketClose(id_); }

Class& Http::type() {
  // Built once, at the first call. Scripts may write webSocket or WebSocket; both names lead to
  // the same method. Entries with a getter alone cannot be set by scripts.
  static Class c = Class::of<Http>("HTTP", Object::type())
                       .nameSpace()
                       .operation("get", &Http::get)
                       .operation("getJSON", &Http::getJSON)
                       .operation("post", &Http::post)
                       .operation("postJSON", &Http::postJSON)
                       .operation("download", &Http::download)
                       .operation("downloadImage", &Http::downloadImage)
                       .operation("webSocket", &Http::webSocket)
                       .operation("WebSocket", &Http::webSocket)
                       .operation("webSocketJSON", &Http::webSocketJSON)
                       .operation("WebSocketJSON", &Http::webSocketJSON)
                       .operation("cancel", &Http::cancel)
                       .operation("addCustomHeader", &Http::addCustomHeader)
                       .property("timeout", &Http::timeout, &Http::setTimeout)
                       .property(
                           "websocketTimeout", [](Http& http) { return http.webSocketTimeout_; },
                           [](Http& http, int seconds) { http.webSocketTimeout_ = seconds; })
                       .property("agent", &Http::agent, &Http::setAgent)
                       .property(
                           "enableTimeOut", [](Http& http) { return http.timeoutCoversAll_; },
                           [](Http& http, bool on) { http.timeoutCoversAll_ = on; })
                       .property("operations", &Http::operations)
                       .property("images", [](Http& http) { return http.images_; })
                       .property("imageId", [](Http& http) { return http.nextImage_; });
  return c;
}

Http& Http::the() {
  // Never freed, so it is not destroyed along with the statics when the program ends.
  static auto* http = new Ref<Http>(new Http);
  return **http;
}

Http::Http() : roomForImages_(kRoomForImages) {
  const CodeOwnerScope nobody(nullptr);  // it outlives the module that asks for it first
  Web& web = Web::the();
  // Replaces the zeros of the members with the defaults of Settings, and gives Web its first
  // headers.
  setSettings({});
  // An answer ends the operation, so its entry goes; progress, below, leaves it in place.
  connect(this, web.answered, [this](int id, const HttpReply& reply) {
    forWaiting(id, true, [&](const Waiting& waiting) { waiting.answer(reply); });
  });
  connect(this, web.downloadProgress, [this](int id, int percent, int speed) {
    forWaiting(id, false, [&](const Waiting& waiting) {
      if (waiting.progress) waiting.progress(percent, speed);
    });
  });
  // Makes a slot for one of the handlers, which the member pointer selects.
  const auto tell = [this](WebSocketHandlers::Handler WebSocketHandlers::*handler, bool isLast) {
    return [this, handler, isLast](int id, const std::string& message) {
      forWaiting(id, isLast, [&](const Waiting& waiting) {
        if (waiting.handlers.*handler) (waiting.handlers.*handler)(message, id);
      });
    };
  };
  connect(this, web.webSocketOpened, tell(&WebSocketHandlers::onOpen, false));
  // A failure does not remove the entry, so that onClose can still be told afterwards.
  connect(this, web.webSocketFailed, tell(&WebSocketHandlers::onError, false));
  connect(this, web.webSocketClosed, tell(&WebSocketHandlers::onClose, true));
  connect(this, web.webSocketMessage, [this](int id, const std::string& message) {
    forWaiting(id, false, [&](const Waiting& waiting) { takeMessage(id, waiting, message); });
  });
}

Record Http::operations() const {
  Record all;
  all.setNumbered(true);
  for (const auto& [id, waiting] : waiting_) all.append(std::to_string(id), waiting.description);
  return all;
}

// Callers start the operation first and store it here, which is in time because answers come
// later, from the event loop.
int Http::wait(int id, const char* type, const std::string& url, Waiting waiting) {
  waiting.description.set("type", type);
  waiting.description.set("url", url);
  waiting.description.set("json", waiting.isJson);
  // A weak reference, so that a pending request does not keep a module alive that has otherwise
  // ended.
  waiting.code = Weak<Object>(CodeOwnerScope::code());
  waiting_.insert_or_assign(id, std::move(waiting));
  return id;
}

template <class F>
void Http::forWaiting(int id, bool isLast, F function) {
  const auto found = waiting_.find(id);
  if (found == waiting_.end()) return;
  const Waiting waiting = found->second;  // what is called may cancel it
  // Operations begun while no code was running have no owner and are never orphans; only an owner
  // that was set and is gone makes one.
  const bool isOrphan = waiting.code.wasSet() && !waiting.code;
  // Removed before the call, so a callback that looks at the operations or cancels this id finds
  // it already over.
  if (isLast || isOrphan) waiting_.erase(found);
  if (isOrphan) {
    Web::the().cancel(id);
    return;
  }
  // Whatever the callback starts belongs to the same owner and ends with it.
  const CodeOwnerScope code(waiting.code.get());
  try {
    function(waiting);
  } catch (const std::exception& failure) {
    reportFailure("HTTP", failure);  // while it is known whose code has failed
  }
}

// A message that cannot be decoded goes to onError, or is dropped without one. The entry stays, so
// later messages still arrive.
void Http::takeMessage(int id, const Waiting& waiting, const std::string& message) {
  if (!waiting.handlers.onMessage) return;
  if (!waiting.isJson) return waiting.handlers.onMessage(message, id);
  const auto [content, error] = decoded(message);
  if (!error)
    waiting.handlers.onMessage(content, id);
  else if (waiting.handlers.onError)
    waiting.handlers.onError(*error, id);
}

int Http::get(const std::string& url, TextAnswer answer) {
  return wait(Web::the().get(url, limits()), "get", url, {.answer = asText(std::move(answer))});
}

int Http::getJSON(const std::string& url, JsonAnswer answer) {
  return wait(Web::the().get(url, limits()), "get", url, {.answer = asJson(std::move(answer)), .isJson = true});
}

int Http::post(const std::string& url, const Value& data, TextAnswer answer, std::optional<bool> checkContentLength) {
  // True just for what bodyOf encodes. postJSON passes true in any case, so a text given there
  // must already be JSON.
  const bool isJson = !data.isNone() && !data.isText();
  return wait(Web::the().post(url, bodyOf(data), limits(), isJson, checkContentLength.value_or(true)), "post", url,
              {.answer = asText(std::move(answer))});
}

int Http::postJSON(const std::string& url, const Value& data, JsonAnswer answer) {
  return wait(Web::the().post(url, bodyOf(data), limits(), true), "post", url,
              {.answer = asJson(std::move(answer)), .isJson = true});
}

// The answer gets the raw reply, neither decoded nor wrapped, so it must be a function that can be
// called.
int Http::postWithin(const WebLimits& limits, const std::string& url, const Value& data,
                     std::function<void(const HttpReply&)> answer) {
  return wait(Web::the().post(url, bodyOf(data), limits, true), "post", url,
              {.answer = std::move(answer), .isJson = true});
}

int Http::download(const std::string& url, const std::string& file, FileAnswer answer, Progress progress) {
  const auto tell = [answer = std::move(answer)](const HttpReply& reply) {
    if (answer) answer(reply.content, reply.checksum, errorOf(reply.error));
  };
  return wait(Web::the().download(url, file, limits()), "download", url,
              {.answer = tell, .progress = std::move(progress), .description = {{"file", file}}});
}

std::optional<int> Http::downloadImage(const std::string& url, ImageAnswer answer) {
  if (const auto known = images_.find(url); known != images_.end()) {
    // The callback runs before this method returns, and there is no id to cancel.
    if (answer) answer("/downloads/" + known->second, std::nullopt);
    return std::nullopt;
  }
  const auto tell = [answer = std::move(answer)](const HttpReply& reply) {
    if (answer) answer("/downloads/" + reply.content, errorOf(reply.error));
  };
  // This id has no transfer of its own; it stands for one requester, who can cancel it without
  // stopping the download for the others.
  const int id = wait(Web::the().newId(), "image", url, {.answer = tell});
  std::vector<int>& waiting = awaitedImages_[url];
  waiting.push_back(id);
  // Only the first request starts a download. Cancelled ids stay in the list until it ends, so a
  // later request joins it instead of starting a second one.
  if (waiting.size() == 1) fetchImage(url);
  return id;
}

void Http::fetchImage(const std::string& url) {
  const CodeOwnerScope nobody(nullptr);  // others may wait for it when whoever asked first has ended
  // The room can fall below zero: with 10 KiB left, a picture of 10 KiB counts as 64 and leaves
  // minus 54. Without the lower bound, the unsigned cast below would make a huge limit of that.
  const std::int64_t limit = std::clamp<std::int64_t>(roomForImages_, 0, kLongestImage);
  // The full limit is set aside at the start, so downloads that run at the same time cannot
  // together promise more than there is.
  roomForImages_ -= limit;
  const auto arrived = [this, url, limit](const HttpReply& reply) {
    // The reservation is returned, and a success then pays its real size: one of 100 KiB costs
    // 100, one of 10 KiB costs 64. A failure costs nothing, and its address is not remembered, so
    // the next request tries again.
    roomForImages_ += limit;
    if (reply.error.empty()) {
      std::error_code unknown;
      const auto size = std::filesystem::file_size(downloadFolder().placeOf(reply.content), unknown);
      // When the size cannot be read, the whole limit stays taken.
      roomForImages_ -= unknown ? limit : std::max(static_cast<std::int64_t>(size), kShortestImage);
      images_[url] = reply.content;
    }
    // The list is taken out before anyone is called, so a callback that asks for the address again
    // cannot change it during the loop. It exists here because downloadImage adds an id before it
    // calls fetchImage.
    const auto awaited = awaitedImages_.extract(url);
    // Requesters who have cancelled are passed over, since their ids are no longer waiting.
    for (const int id : awaited.mapped()) forWaiting(id, true, [&](const Waiting& waiting) { waiting.answer(reply); });
  };
  // A counter makes the name, so the server's address has no say in it; the first is
  // autoimage_1000.png.
  const std::string file = "autoimage_" + std::to_string(nextImage_++) + ".png";
  wait(Web::the().download(url, file, {timeout_, timeoutCoversAll_, static_cast<std::uint64_t>(limit)}), "image", url,
       {.answer = arrived, .description = {{"file", file}}});
}

Ref<WebSocketHandle> Http::webSocket(const std::string& url, WebSocketHandlers handlers, std::optional<int> timeout,
                                     bool isJson) {
  // A missing time-out and one below 1 both fall back to the general setting, so 0 means 15
  // seconds until that is changed.
  const int seconds = timeout.value_or(0) < 1 ? webSocketTimeout_ : *timeout;
  const int id =
      wait(Web::the().webSocket(url, seconds), "ws", url, {.handlers = std::move(handlers), .isJson = isJson});
  return make<WebSocketHandle>(id, url);
}

Ref<WebSocketHandle> Http::webSocketJSON(const std::string& url, WebSocketHandlers handlers,
                                         std::optional<int> timeout) {
  return webSocket(url, std::move(handlers), timeout, true);
}

bool Http::cancel(int id) {
  // Both places are asked, as a request for a picture is known here but has no transfer in Web.
  const bool wasAwaited = waiting_.erase(id) > 0;
  return Web::the().cancel(id) || wasAwaited;
}

// forWaiting notices an orphan only when something arrives for it; this also ends those that stay
// silent, such as an idle WebSocket.
void Http::cancelOrphans() {
  std::erase_if(waiting_, [](const auto& entry) {
    const bool isOrphan = entry.second.code.wasSet() && !entry.second.code;
    if (isOrphan) Web::the().cancel(entry.first);
    return isOrphan;
  });
}

Http::Settings Http::settings() const {
  // The order must follow the fields of Settings: the two time-outs are both numbers, so swapping
  // them would still compile. The headers are kept by Web alone.
  return {timeout_, webSocketTimeout_, agent_, Web::the().headers(), timeoutCoversAll_};
}

void Http::setSettings(const Settings& settings) {
  timeout_ = settings.timeout;
  webSocketTimeout_ = settings.webSocketTimeout;
  agent_ = settings.agent;
  // The agent is sent from these headers, not from the field above, so a caller that changes the
  // agent must change its header too.
  Web::the().setHeaders(settings.headers);
  timeoutCoversAll_ = settings.timeoutCoversAll;
}

void Http::addCustomHeader(const std::map<std::string, std::string>& headers) {
  for (const auto& [name, value] : headers) Web::the().addHeader(name, value);
}

// Keeps the value that scripts read and the header that is sent in step.
void Http::setAgent(const std::string& agent) {
  agent_ = agent;
  Web::the().addHeader("User-Agent", agent);
}

}  // namespace qn
