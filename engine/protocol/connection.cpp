/*
 * Carries messages over TCP as frames, with optional encryption and a checksum or running number.
 * Connection is a thin front; the work is done by its Link, which pending socket operations share,
 * so it can outlive the Connection. Sending goes from send through frame into waiting and from
 * there to the socket in write. Receiving goes from read into arrived, then deliver cuts out
 * frames, open unwraps them and handle calls onReceive. Setting owner to null marks the Link as
 * closed and silences the handlers. Listener accepts sockets and puts them into new connections.
 */
#include "engine/protocol/connection.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/write.hpp>
#include <boost/crc.hpp>

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"
#include "engine/base/log.h"
#include "engine/protocol/raw_message.h"
#include "engine/system/host_connection.h"

namespace qn {

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;

namespace {

// A frame: the size of the rest in three bytes, a byte of flags, a checksum or sequence number if there is one, then
// the message. An encrypted message starts with a byte that counts its padding bytes.
constexpr std::uint32_t kEncrypted = 1, kChecked = 2, kNumbered = 4;
constexpr std::size_t kHeader = 4, kBlock = 8;
// The most that the size in a header may say. Encryption adds at most 8 bytes, the count and up to
// 7 of padding, and the checksum or number adds 4.
constexpr std::size_t kLongestFrame = Connection::kLongestMessage + sizeof(std::uint32_t) + kBlock;

constexpr std::size_t kReadAtOnce = 64 * 1024;
constexpr std::size_t kLongestBacklog = 16 << 20;  // a peer that reads no more
constexpr int kSilenceMs = 30'000;                 // without a byte, the connection counts as lost
constexpr int kLingerMs = 2000;                    // for the last bytes to arrive
constexpr int kAcceptRetryMs = 1000;               // pause after a failed accept

std::uint32_t checksum(std::string_view bytes) {
  boost::crc_32_type crc;
  crc.process_bytes(bytes.data(), bytes.size());
  return crc.checksum();
}

// Moves the caller's view past the number. memcpy is used because the bytes need not be aligned.
template <class T>
T take(std::string_view& bytes) {
  T number;
  if (bytes.size() < sizeof number) throw BrokenMessage("a message shorter than its own frame");
  std::memcpy(&number, bytes.data(), sizeof number);
  bytes.remove_prefix(sizeof number);
  return number;
}

error_code errorOf(std::exception_ptr failure) {
  try {
    std::rethrow_exception(failure);
  } catch (const boost::system::system_error& error) {
    return error.code();
  }
}

}  // namespace

// Callbacks of the socket hold a shared_ptr to this, so the buffers below stay in place until the
// operations that use them are done.
struct Connection::Link : std::enable_shared_from_this<Link> {
  explicit Link(Connection* connection, tcp::socket s) : owner(connection), socket(std::move(s)) {}

  enum class State { Idle, Connecting, Connected, Closed };

  Connection* owner;  // none once it is closed
  tcp::socket socket;
  State state = State::Idle;
  // failed lets just the first failure be reported, receiving remembers that startReceiving was
  // called, and reading is true while a read is pending.
  bool failed = false, receiving = false, reading = false;

  std::string waiting, writing;        // frames queued, and frames being written
  std::string arrived;                 // not yet a whole message
  std::array<char, kReadAtOnce> room;  // for the next read

  std::optional<XteaKey> key;
  bool checked = false, numbered = false;
  // Each direction counts for itself from 0, and just the messages that carry a number.
  std::uint32_t nextSent = 0, nextReceived = 0;

  std::int64_t lastHeard = 0;
  Ref<Event> silenceWatch;
  std::uint64_t messages = 0, bytes = 0;

  // Handlers run as events of the loop: there the clock is right, and what they destroy is safe.
  void later(std::function<void()> then) {
    // Asked now and again when the event runs, because an earlier event may close the connection
    // in between.
    if (owner)
      addEvent(owner, [self = shared_from_this(), then = std::move(then)] {
        if (self->owner) then();
      });
  }

  void connect(const std::string& host, int port) {
    // Set at once, so isConnecting is true right after the call and a second connect is ignored.
    state = State::Connecting;
    watchSilence();
    asio::co_spawn(socket.get_executor(), reach(host, std::to_string(port)),
                   [self = shared_from_this(), awaited = OutsideWork()](std::exception_ptr failure) {
                     if (!self->owner) return;
                     if (failure) return self->fail(errorOf(failure));
                     // Done before onConnect is queued, so that handler can already send.
                     self->opened();
                     self->later([self] {
                       if (const auto handler = self->owner->onConnect) handler();
                     });
                   });
  }

  // The texts are taken by value, since the coroutine goes on after the caller's strings are gone.
  asio::awaitable<void> reach(std::string host, std::string port) {
    // One deadline for both steps: time spent on finding the addresses is missing for connecting.
    const auto deadline = HostClock::now() + std::chrono::milliseconds(kSilenceMs);
    const auto addresses = co_await addressesOf(host, port, deadline);
    // The connection may have been closed while the addresses were looked up; then the socket must
    // not be opened again.
    if (owner) co_await connectToFirst(socket, addresses, deadline);
  }

  void opened() {
    state = State::Connected;
    error_code ignored;
    // Small messages go out at once instead of waiting to be joined with later ones.
    socket.set_option(tcp::no_delay(true), ignored);
    watchSilence();
    write();
  }

  void fail(error_code e) { fail(e.message(), networkErrorCode(e)); }
  void fail(std::string description, int code) {
    // A read and a write can fail for the same reason, but onError is called once. From here on
    // isConnected is false, although the socket closes later.
    if (std::exchange(failed, true)) return;
    later([this, description = std::move(description), code] {
      // The handler may drop the last reference to the connection, which is still needed for
      // close.
      const Ref<Connection> alive = owner;
      // Called before close, so the handler still sees whether the connection was being set up.
      if (const auto handler = owner->onError) handler(description, code);
      alive->close();
    });
  }

  void watchSilence() {
    lastHeard = freshMillis();
    if (silenceWatch) silenceWatch->cancel();
    awaitSilence(kSilenceMs);
  }
  void awaitSilence(std::int64_t ms) {
    // The timer is not moved when bytes arrive; it checks lastHeard when it fires. If the last
    // byte came after 20 seconds, it fires at 30, finds 20 seconds left and waits until 50. It
    // holds a weak pointer, so it does not keep a finished link alive.
    silenceWatch = scheduleEvent(
        owner,
        [self = weak_from_this()] {
          const auto link = self.lock();
          if (!link || !link->owner) return;
          const std::int64_t rest = link->lastHeard + kSilenceMs - freshMillis();
          if (rest > 0) return link->awaitSilence(rest);
          link->fail("no answer", kTimedOut);
        },
        ms);
  }

  // Sending

  void frame(std::string_view message) {
    std::string payload;
    std::uint32_t flags = 0;
    if (key) {
      flags |= kEncrypted;
      // Fills the count byte and the message up to whole blocks of 8. A message of 7 bytes needs
      // no padding, one of 8 needs 7 bytes and becomes 16.
      const std::size_t padding = (kBlock - (1 + message.size()) % kBlock) % kBlock;
      payload.reserve(1 + message.size() + padding);
      payload += static_cast<char>(padding);
      payload += message;
      payload.append(padding, '\0');
      xteaEncrypt(payload, *key);
      // From here on the size and the checksum are those of the encrypted bytes. payload is
      // declared outside the block because this view points into it.
      message = payload;
    }
    std::uint32_t guard = 0;
    // The number wins when both are enabled, as a frame has room for one of them.
    if (numbered) {
      flags |= kNumbered;
      guard = nextSent++;
    } else if (checked) {
      flags |= kChecked;
      guard = checksum(message);
    }
    const bool guarded = numbered || checked;
    const std::uint32_t size = static_cast<std::uint32_t>(message.size() + (guarded ? sizeof guard : 0));
    // The size is in the low 24 bits and the flags are above it. The message "a" with a checksum
    // and no key has size 5 and flags 2, on a little-endian machine the bytes 05 00 00 02.
    const std::uint32_t header = size | flags << 24;
    waiting.append(reinterpret_cast<const char*>(&header), sizeof header);
    if (guarded) waiting.append(reinterpret_cast<const char*>(&guard), sizeof guard);
    waiting += message;
  }

  void write() {
    // One write at a time: two at once could mix their bytes, and writing must not change while
    // the socket reads from it. What is queued meanwhile goes out together in the next write.
    if (!writing.empty() || waiting.empty() || state == State::Connecting) return;
    writing.swap(waiting);
    asio::async_write(socket, asio::buffer(writing), [self = shared_from_this()](error_code e, std::size_t) {
      self->writing.clear();
      if (e) return self->fail(e);
      self->write();
      // After close, the sending side is shut down once the last queued bytes are out.
      if (!self->owner && self->writing.empty()) self->endSending();
    });
  }

  // Receiving

  void read() {
    reading = true;
    socket.async_read_some(asio::buffer(room), [self = shared_from_this()](error_code e, std::size_t count) {
      self->reading = false;
      // After close the input is read and thrown away until the other side ends or the socket is
      // closed.
      if (!self->owner) {
        if (!e) self->read();
        return;
      }
      if (e) return self->fail(e);
      self->lastHeard = freshMillis();
      self->bytes += count;
      self->arrived.append(self->room.data(), count);
      // The next read is started by deliver, so arrived does not change while it is taken apart,
      // and a slow handler slows the reading down.
      self->later([self] { self->deliver(); });
    });
  }

  void deliver() {
    // A handler may close the connection and drop the last reference to it, so it is held until
    // the loop is done.
    const Ref<Connection> alive = owner;
    std::size_t at = 0;
    try {
      // owner and failed are looked at again before each message, as the handler of the one before
      // may have closed the connection.
      while (owner && !failed && arrived.size() - at >= kHeader) {
        std::uint32_t header;
        std::memcpy(&header, arrived.data() + at, sizeof header);
        const std::size_t size = header & 0xFFFFFF;
        // Checked before waiting for the rest, so a false size cannot make arrived grow without
        // end.
        if (size > kLongestFrame) throw BrokenMessage("a message longer than allowed");
        // The frame is incomplete; its bytes stay in arrived and the next read adds to them.
        if (arrived.size() - at - kHeader < size) break;
        const std::string message = open(header >> 24, std::string_view(arrived).substr(at + kHeader, size));
        at += kHeader + size;
        ++messages;
        handle(message);
      }
    } catch (const BrokenMessage& broken) {
      // Nothing that follows can be trusted.
      warning("The connection ends: {}", broken.what());
      fail(broken.what(), kConnectionLost);
    }
    // Removed once after the loop, which spares moving the remaining bytes for each message.
    arrived.erase(0, at);
    if (owner && !failed) read();
  }

  std::string open(std::uint32_t flags, std::string_view frame) {
    if (flags & kNumbered) {
      // The first numbered message must carry 0. One that is lost, repeated or moved breaks the
      // count and ends the connection.
      if (take<std::uint32_t>(frame) != nextReceived++) throw BrokenMessage("a message is missing before this one");
    } else if (flags & kChecked) {
      if (take<std::uint32_t>(frame) != checksum(frame)) throw BrokenMessage("a message with a wrong checksum");
    }
    std::string message(frame);
    if (!(flags & kEncrypted)) {
      if (key) throw BrokenMessage("a message that should be encrypted");
      return message;
    }
    if (!key || message.empty() || message.size() % kBlock != 0)
      throw BrokenMessage("a message that cannot be decrypted");
    xteaDecrypt(message, *key);
    const std::size_t padding = static_cast<unsigned char>(message.front());
    // The sender adds at most 7 bytes, so a larger count points to a wrong key. The check also
    // keeps the subtraction below from going under zero, as the message has at least 8 bytes.
    if (padding >= kBlock) throw BrokenMessage("a message encrypted with another key");
    // Cuts off the count and the padding: 16 bytes with a count of 7 give the 8 bytes after the
    // first.
    return message.substr(1, message.size() - 1 - padding);
  }

  void handle(const std::string& message) {
    // A copy, because the handler may replace onReceive while it runs.
    const auto handler = owner->onReceive;
    if (!handler) return;
    // Also a copy: if the handler sets another dialect, the message at hand is still read with the
    // old one.
    const Dialect dialect = owner->dialect_;
    InputMessage in(message, dialect);
    try {
      handler(in);
    } catch (const std::exception& failure) {
      warning("A message was left out: {}", failure.what());
    }
  }

  // Graceful close. Closing with unread input would reset the connection and lose what was sent last, so the sending
  // side is shut down first and input is discarded for a while.

  void close() {
    // Comes first, as events already queued check it and then leave the handlers alone.
    owner = nullptr;
    if (silenceWatch) silenceWatch->cancel();
    const bool connected = std::exchange(state, State::Closed) == State::Connected;
    error_code ignored;
    // Without a working connection there is nothing left to deliver, so the socket closes at once.
    if (!connected || failed) {
      socket.close(ignored);
      return;
    }
    // If a write is still running, its callback does this once the queue is empty.
    if (writing.empty()) endSending();
    if (!reading) read();
    // Ends the discarding of input even if the other side does not close. The callback also keeps
    // the link alive until then.
    scheduleEvent(
        nullptr,
        [self = shared_from_this()] {
          error_code ignored;
          self->socket.close(ignored);
        },
        kLingerMs);
  }
  void endSending() {
    error_code ignored;
    socket.shutdown(tcp::socket::shutdown_send, ignored);
  }
};

Class& Connection::type() {
  static Class c = Class::of<Connection>("Connection", Object::type())
                       .operation("close", &Connection::close)
                       .operation("isConnecting", &Connection::isConnecting)
                       .operation("send", [](Connection& connection, RawMessage* raw) {
                         // A missing message gives false, as does one that cannot be sent.
                         return raw && connection.send(raw->message);
                       });
  return c;
}

Connection::Connection() : link_(std::make_shared<Link>(this, tcp::socket(EventLoop::the().sockets()))) {}
Connection::~Connection() { close(); }

void Connection::connect(const std::string& host, int port) {
  // A connection is used once: after a failure or a close it is no longer Idle, and this does
  // nothing.
  if (link_->state == Link::State::Idle) link_->connect(host, port);
}
bool Connection::isConnecting() const { return link_->state == Link::State::Connecting; }
bool Connection::isConnected() const { return link_->state == Link::State::Connected && !link_->failed; }
void Connection::close() {
  // May be called repeatedly; destroy and the destructor rely on that.
  if (link_->owner) link_->close();
}
void Connection::destroy() {
  close();
  Object::destroy();
}

bool Connection::send(const OutputMessage& message) {
  if (!isConnected() || message.size() == 0) return false;
  if (message.size() > kLongestMessage) {
    error("A message of {} bytes is too long to be sent", message.size());
    return false;
  }
  link_->frame(message.bytes());
  link_->write();
  // Counts what is queued behind the running write. The result is still true, because the failure
  // is reported later through onError.
  if (link_->waiting.size() > kLongestBacklog) link_->fail("the other side no longer reads", kConnectionLost);
  return true;
}

void Connection::startReceiving() {
  if (std::exchange(link_->receiving, true) || !isConnected()) return;
  // Nothing was read until now, so the half minute of silence starts afresh.
  link_->watchSilence();
  link_->read();
}

void Connection::enableXtea(const XteaKey& key) { link_->key = key; }
void Connection::enableChecksum() { link_->checked = true; }
void Connection::enableSequencedPackets() { link_->numbered = true; }
std::uint64_t Connection::receivedMessages() const { return link_->messages; }
std::uint64_t Connection::receivedBytes() const { return link_->bytes; }

struct Listener::Waiting : std::enable_shared_from_this<Waiting> {
  explicit Waiting(const tcp::endpoint& at) : acceptor(EventLoop::the().sockets(), at) {}
  tcp::acceptor acceptor;
  Accepted accepted;

  void accept() {
    acceptor.async_accept([self = shared_from_this()](error_code e, tcp::socket socket) {
      // The listener has closed the acceptor, so this callback comes from the cancelled accept and
      // must not start another.
      if (!self->acceptor.is_open()) return;
      if (e) {
        // The client is still pending, so an immediate retry would fail too: the system may be out of sockets.
        warning("A client could not be let in: {}", e.message());
        scheduleEvent(
            nullptr, [self] { self->accept(); }, kAcceptRetryMs);
        return;
      }
      // As an event of the loop, like everything that a connection calls.
      addEvent(nullptr, [self, socket = std::make_shared<tcp::socket>(std::move(socket))] {
        // The listener may be gone since the event was queued. The client is then dropped, and its
        // socket closes with the last reference.
        if (!self->accepted) return;
        const Ref<Connection> connection = new Connection;
        connection->link_->socket = std::move(*socket);
        // The connection counts as connected before accepted sees it, so the callback can send and
        // start receiving.
        connection->link_->opened();
        self->accepted(connection);
      });
      // Does not wait for the event above, so further clients are let in meanwhile.
      self->accept();
    });
  }
};

Listener::Listener(int port, Accepted accepted, const std::string& address)
    : waiting_(
          std::make_shared<Waiting>(tcp::endpoint(asio::ip::make_address(address), static_cast<std::uint16_t>(port)))) {
  waiting_->accepted = std::move(accepted);
  waiting_->accept();
}

Listener::~Listener() {
  // Clients already queued as events find no callback and are dropped.
  waiting_->accepted = nullptr;
  error_code ignored;
  waiting_->acceptor.close(ignored);
}

// Asks the socket, which knows the real port when 0 was given.
int Listener::port() const { return waiting_->acceptor.local_endpoint().port(); }

}  // namespace qn
