/*
 * Runs requests, downloads and WebSocket conversations as coroutines on the event loop's sockets,
 * and tells of them by signals. The public methods build a request from the limits and the current
 * headers, pass the work to start() and return its id. The work reports through ifRunning() while
 * it goes on and through finish() at its end, which removes its entry and so lets the last signal
 * come only once. Nothing here is locked, so calls belong on the thread that turns the event loop.
 */
#include "engine/system/web.h"

#include <boost/asio/bind_cancellation_slot.hpp>
#include <boost/asio/cancellation_signal.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/system/download_file.h"
#include "engine/system/web_connection.h"
#include "engine/system/web_socket.h"
#include "engine/system/web_transfer.h"

namespace qn {

namespace {

/// The longest text that any window reads; an endless answer ends here and not when the memory does.
constexpr std::uint64_t kLongestText = 100 * 1024 * 1024;

/// Decides when to tell of a transfer's progress: ten times a second and at its end.
class ProgressReport {
 public:
  // While the length is unknown it equals no count, so only the interval decides. The first 100 ms
  // stay silent too, as last_ begins at the start.
  bool isDue(std::uint64_t received, std::optional<std::uint64_t> length) {
    const std::int64_t now = freshMillis();
    if (now - last_ < 100 && received != length) return false;
    last_ = now;
    // Stays 0 for a length that is unknown or zero. 250,000 of 1,000,000 bytes give 25.
    percent = length.value_or(0) > 0 ? static_cast<int>(received * 100 / *length) : 0;
    // Bits per millisecond are kilobits per second: 250,000 bytes in 500 ms give 4000. The lower
    // bound of 1 prevents a division by zero.
    kilobitsPerSecond =
        static_cast<int>(received * 8 / static_cast<std::uint64_t>(std::max<std::int64_t>(now - start_, 1)));
    return true;
  }
  int percent = 0, kilobitsPerSecond = 0;

 private:
  std::int64_t start_ = freshMillis(), last_ = start_;
};

}  // namespace

Class& Web::type() {
  static Class c = Class::of<Web>("Web", Object::type());
  return c;
}

// Each operation is a coroutine with a weak reference to the service, which it may outlive. One that is no longer in
// `running` was cancelled and reports nothing.
struct Web::Private {
  struct Operation {
    asio::cancellation_signal stop;
    // Set for WebSockets only; the send and close methods ignore an operation without it.
    std::shared_ptr<WebSocket> socket;
  };
  std::map<int, std::shared_ptr<Operation>> running;
  int lastId = 0;
  std::map<std::string, std::string> headers;

  template <class Work>
  int start(Work work) {
    // Ids begin at 1 and are not reused. newId() draws from the same counter, so its ids never
    // meet these.
    const int id = ++lastId;
    auto operation = std::make_shared<Operation>();
    running.emplace(id, operation);
    auto whole = [id, work = std::move(work)]() mutable -> asio::awaitable<void> {
      co_await asio::post(asio::use_awaitable);  // the caller knows the id before anything is told of it
      co_await work(id);
    };
    // The handler holds the operation, because the stop signal must outlive the coroutine even
    // when cancel() has already dropped the entry.
    asio::co_spawn(EventLoop::the().sockets(), std::move(whole),
                   asio::bind_cancellation_slot(operation->stop.slot(), [operation](std::exception_ptr) {}));
    return id;
  }

  /// Deferred: a coroutine must not be stopped while it is running, nor after it has finished.
  static void stop(std::shared_ptr<Operation> operation) {
    // The posted function holds the operation until the signal is sent, as the map may have let go
    // of it by then.
    asio::post(EventLoop::the().sockets(), [operation] { operation->stop.emit(asio::cancellation_type::terminal); });
  }

  // Null when the service is gone or the operation was cancelled. Ask again before each signal,
  // since a handler of the previous one may have caused either.
  static Web* ifRunning(const Weak<Web>& web, int id) {
    return web && web->p_->running.contains(id) ? web.get() : nullptr;
  }
  // Only the first call for an id gets the service. The entry goes before the last signal is sent,
  // so a handler that calls cancel() with this id gets false.
  static Web* finish(const Weak<Web>& web, int id) { return web && web->p_->running.erase(id) ? web.get() : nullptr; }

  WebRequest request(const std::string& url, const WebLimits& limits) const {
    // The headers are copied, so later changes to them touch only later requests.
    WebRequest request{.url = url,
                       .headers = headers,
                       .timeout = limits.seconds > 0 ? std::chrono::seconds(limits.seconds) : kWebSilence,
                       .timeoutCoversAll = limits.coversAll};
    if (limits.mostBytes) request.mostBytes = *limits.mostBytes;
    return request;
  }

  /// An answer that is kept as a text.
  static asio::awaitable<void> fetch(Weak<Web> web, int id, WebRequest request) {
    HttpReply reply;
    // The caller can only lower the limit: 10 MB stays, 200 MB becomes kLongestText.
    request.mostBytes = std::min(request.mostBytes, kLongestText);
    const WebReceiver receiver{[&](std::string_view bytes) { reply.content += bytes; }};
    try {
      co_await transfer(request, receiver);
    } catch (const std::exception&) {
      // What arrived before the failure stays in the content and is reported with the error.
      std::tie(reply.error, reply.errorCode) = webFaultOf(std::current_exception());
    }
    if (Web* self = finish(web, id)) self->answered(id, reply);
  }

  static asio::awaitable<void> fetchFile(Weak<Web> web, int id, WebRequest request, std::string name) {
    HttpReply reply;
    ProgressReport report;
    try {
      // Made inside the try, so that a file that cannot be created is reported like a failed
      // transfer.
      DownloadFile file(name);
      const WebReceiver receiver{[&](std::string_view bytes) { file.write(bytes); },
                                 [&](std::uint64_t received, std::optional<std::uint64_t> length) {
                                   if (!report.isDue(received, length)) return;
                                   if (Web* self = ifRunning(web, id))
                                     self->downloadProgress(id, report.percent, report.kilobitsPerSecond);
                                 }};
      co_await transfer(request, receiver);
      // A progress handler may have cancelled during the last bytes, and the stop comes only
      // later. Leaving here keeps such a download from being finished.
      if (!ifRunning(web, id)) co_return;
      reply.content = file.name();
      reply.checksum = file.finish();
    } catch (const std::exception&) {
      std::tie(reply.error, reply.errorCode) = webFaultOf(std::current_exception());
    }
    if (Web* self = finish(web, id)) self->answered(id, reply);
  }

  static asio::awaitable<void> talk(Weak<Web> web, int id, WebRequest request, std::shared_ptr<WebSocket> socket) {
    std::string error, reason;
    try {
      reason = co_await socket->run(
          request,
          [&] {
            if (Web* self = ifRunning(web, id)) self->webSocketOpened(id, "");
          },
          [&](const std::string& text) {
            if (Web* self = ifRunning(web, id)) self->webSocketMessage(id, text);
          });
    } catch (const std::exception&) {
      // An exception after we began to close is no failure; only the closing is told.
      if (!socket->isClosing()) error = webFaultOf(std::current_exception()).first;
    }
    // Whoever opens it again does so when it has closed, also after a failure.
    if (Web* self = ifRunning(web, id); self && !error.empty()) self->webSocketFailed(id, error);
    // Looked up anew, because a handler of webSocketFailed may have cancelled the operation or
    // released the service.
    if (Web* self = finish(web, id)) self->webSocketClosed(id, reason);
  }
};

Web& Web::the() {
  // Never deleted, so the destructor, which needs the event loop, does not run for it at the
  // program's exit.
  static auto* web = new Ref<Web>(new Web);
  return **web;
}

Web::Web() : p_(new Private) {}

Web::~Web() {
  // The coroutines may go on until their stop arrives, but find their weak reference empty and
  // stay silent.
  for (const auto& [id, operation] : p_->running) Private::stop(operation);
}

// Makes no entry in `running`, so cancel() returns false for such an id.
int Web::newId() { return ++p_->lastId; }

int Web::get(const std::string& url, const WebLimits& limits) {
  return p_->start(
      [web = Weak<Web>(this), request = p_->request(url, limits)](int id) { return Private::fetch(web, id, request); });
}

int Web::post(const std::string& url, const std::string& body, const WebLimits& limits, bool isJson,
              bool checkContentLength) {
  WebRequest request = p_->request(url, limits);
  request.isPost = true;
  request.body = body;
  request.bodyType = isJson ? "application/json" : "text/plain";
  request.checkLength = checkContentLength;
  return p_->start([web = Weak<Web>(this), request](int id) { return Private::fetch(web, id, request); });
}

int Web::download(const std::string& url, const std::string& fileName, const WebLimits& limits) {
  return p_->start([web = Weak<Web>(this), request = p_->request(url, limits), fileName](int id) {
    return Private::fetchFile(web, id, request, fileName);
  });
}

int Web::webSocket(const std::string& url, int timeoutSeconds) {
  auto socket = std::make_shared<WebSocket>(EventLoop::the().sockets().get_executor());
  const int id = p_->start([web = Weak<Web>(this), request = p_->request(url, {timeoutSeconds}), socket](int id) {
    return Private::talk(web, id, request, socket);
  });
  // The entry is sure to be there: the coroutine first posts itself to the loop, so it cannot have
  // finished yet.
  p_->running.at(id)->socket = socket;
  return id;
}

void Web::webSocketSend(int id, const std::string& text) {
  auto found = p_->running.find(id);
  if (found != p_->running.end() && found->second->socket) found->second->socket->send(text);
}

void Web::webSocketClose(int id) {
  auto found = p_->running.find(id);
  if (found == p_->running.end() || !found->second->socket) return;
  // An open one closes in its own time, and talk() then sends the signal.
  if (found->second->socket->isOpen()) return found->second->socket->close();
  cancel(id);
  // A cancelled operation reports nothing, so the promised webSocketClosed is sent from here, as
  // an event of its own.
  addEvent(this, [this, id] { webSocketClosed(id, ""); });
}

bool Web::cancel(int id) {
  auto found = p_->running.find(id);
  if (found == p_->running.end()) return false;
  // Takes its own reference before the entry is erased. Erasing at once silences the operation,
  // although it stops later.
  Private::stop(found->second);
  p_->running.erase(found);
  return true;
}

void Web::addHeader(const std::string& name, const std::string& value) {
  // A line break would begin another header, or another request.
  if ((name + value).find_first_of("\r\n") == std::string::npos) p_->headers[name] = value;
}
const std::map<std::string, std::string>& Web::headers() const { return p_->headers; }
void Web::setHeaders(std::map<std::string, std::string> headers) { p_->headers = std::move(headers); }

}  // namespace qn
