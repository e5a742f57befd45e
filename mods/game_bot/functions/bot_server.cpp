// `BotServer`: the bots of a team tell each other things, by topic, over a relay.

#include "engine/base/event_loop.h"
#include "engine/base/ownership.h"
#include "engine/modules/application.h"
#include "engine/system/http.h"
#include "mods/game_bot/fields.h"
#include "mods/game_bot/functions/functions.h"

namespace qn::game_bot {

namespace {

constexpr int kMostDoublings = 4;  // of the wait before a reconnection

// `init` opens the socket, `receive` hands its messages to the listeners, and `closed` schedules
// another `init` until the attempts run out. The set's `_websockets` table marks which connection
// ids are open.
class BotServer : public Object {
  OBJECT(BotServer)
 public:
  explicit BotServer(ScriptSet& set) : set_(&set) {}

  void destroy() override {
    listeners_ = {};
    Object::destroy();
  }

 private:
  void init(const Value& name, const Value& channel) {
    if (name.asText().empty() || channel.asText().empty() || !name.isTrue() || !channel.isTrue())
      return set_->error("Invalid params for BotServer.init");
    if (socket_) return set_->error("BotServer is already initialized");
    if (url_.empty()) return set_->error("BotServer is off: no address of a team service is set");
    // A script may call this while a reconnection is waiting. Left alone, that one would run later
    // and report that the server is already initialized.
    cancelReconnection();
    if (std::exchange(channel_, channel) != channel) lastMessageId_ = 0;  // nothing that was said there before
    const CodeOwnerScope code(set_.get());                                // the connection ends with the set
    // `name` and `channel` are copied into the close handler because a reconnection needs them
    // again. A failed name lookup sets `stopReconnect_`, so `closed` then gives up instead of
    // retrying.
    const WebSocketHandlers handlers{
        .onMessage = [this](const Value& message, int id) { receive(message.record(), id); },
        .onClose = [this, name, channel](const Value&, int id) { closed(id, name, channel); },
        .onError = [this](const Value& text,
                          int) { stopReconnect_ |= text.text().find("resolve error") != std::string::npos; }};
    socket_ = fromValue<Ref<WebSocketHandle>>(set_->call("HTTP.webSocketJSON", url_, handlers, timeout_));
    // `receive` and `closed` take this entry as the sign that the connection is wanted. Once it is
    // gone, the next message cancels the connection.
    openSockets().set(socket_->id(), true);
    // After a reconnection to the same channel `lastMessageId_` still names the last message
    // delivered here. On another channel it is 0.
    socket_->send(Record{{"type", "init"}, {"name", name}, {"channel", channel}, {"lastMessage", lastMessageId_}});
  }

  // The waiting reconnection is cancelled in either case. The listeners stay when there was
  // neither a reconnection nor a socket to end.
  void terminate() {
    if (!cancelReconnection() && !socket_) return;
    // `socket_` is empty before the close begins, so `closed` finds that the id is not current and
    // schedules nothing.
    if (socket_) std::exchange(socket_, nullptr)->close();
    listeners_ = {};
  }

  // Needs an open socket: before `init`, or between a loss and the reconnection, the listener is
  // not added and an error is reported. Listeners added earlier survive a reconnection.
  void listen(const Value& topic, const Ref<Callable>& listener) {
    if (isOpen()) listeners_.child(topic).append(listener);
  }

  void send(const Value& topic, const Value& message) {
    if (isOpen()) socket_->send(Record{{"type", "message"}, {"topic", topic}, {"message", message}});
  }

  /// Reports an error when it is not.
  bool isOpen() const {
    if (!socket_) set_->error("BotServer is not initialized");
    return bool(socket_);
  }
  bool isCurrent(int id) const { return socket_ && socket_->id() == id; }
  LiveTable openSockets() const { return set_->names().child("_websockets"); }

  void receive(const Record& message, int id) {
    // A message from a replaced connection, or from one whose entry was taken out of the table,
    // ends that connection and reaches no listener.
    if (!isCurrent(id) || openSockets().get(id).isNone()) {
      openSockets().set(id, {});
      Http::the().cancel(id);
      return;
    }
    // `closed` clears this, so after a loss it takes a message, not just a new socket, to count as
    // connected. Retries that fail in between do not repeat the warning.
    wasConnected_ = true;
    const std::string& type = message.get("type").text();
    if (type == "ping") {
      ping_ = message.get("ping").number();
      socket_->send(Record{{"type", "ping"}});
    } else if (type == "message") {
      deliver(message);
    }
  }

  void deliver(const Record& message) {
    const Value &id = message.get("id"), &name = message.get("name"), &topic = message.get("topic");
    // Malformed messages are dropped before their id is noted.
    if (!id.isNumber() || !name.isText() || !topic.isText()) return;
    // Noted before the listeners run, so a message counts as received even if one of them throws.
    lastMessageId_ = id.whole();
    const Value& content = message.get("message");
    const List arguments{name, content.isNull() ? Value() : content, topic};
    try {
      // A message on "loot" goes to the listeners of "loot" and then to those of "*". One sent on
      // "*" itself must reach the latter just once. A listener that throws ends the delivery for
      // those after it.
      if (topic.text() != "*") tell(topic, arguments);
      tell("*", arguments);
    } catch (const std::exception& failure) {
      error("[BOT] BotServer listener of {}: {}", topic.text(), scriptMessage(failure));
    }
  }

  void tell(const Value& topic, Arguments arguments) const {
    // Scripts can replace this table through `_callbacks`, so the form of what it holds is checked
    // here.
    if (const Value listeners = listeners_.get(topic); listeners.isTable())
      for (const Value& listener : LiveTable(listeners).items())
        if (listener.isCallable()) listener.callable()->call(arguments);
  }

  void closed(int id, const Value& name, const Value& channel) {
    // Has to be read before the next line clears the entry.
    const bool wasOpen = !openSockets().get(id).isNone();
    openSockets().set(id, {});
    if (!wasOpen || !isCurrent(id)) return;
    if (std::exchange(wasConnected_, false)) set_->warn("BotServer disconnected");
    socket_ = nullptr;
    ping_ = 0;
    // Giving up resets both values, so a later `init` by a script starts with a full count of
    // attempts.
    if (stopReconnect_ || reconnectAttempts_ >= maxReconnectAttempts_) {
      stopReconnect_ = false;
      reconnectAttempts_ = 0;
      return;
    }
    // With a `reconnectDelay_` of 2000 the waits are 2000, 4000, 8000, 16000 and 32000, and stay
    // at 32000 from then on. The clamp also covers a negative count, which a script could set, and
    // the 64-bit product does not overflow.
    const std::int64_t delay =
        std::int64_t{reconnectDelay_} * (1 << std::clamp(reconnectAttempts_++, 0, kMostDoublings));
    reconnection_ = scheduleEvent(
        this, [this, name, channel] { init(name, channel); }, delay);
  }

  /// Whether one was waiting.
  bool cancelReconnection() {
    // The member is emptied first, so an event is cancelled here at most once.
    const Ref<Event> event = std::exchange(reconnection_, nullptr);
    if (event) event->cancel();
    return event && !event->isExecuted();
  }

  Ref<ScriptSet> set_;
  std::string url_ = Application::the().service("botServer");
  int timeout_ = 3;  // seconds
  double ping_ = 0;
  LiveTable listeners_;  // lists by topic
  std::int64_t lastMessageId_ = 0;
  Value channel_;
  bool wasConnected_ = true;  // at first too, so that a first connection that fails is reported
  bool stopReconnect_ = false;
  int reconnectAttempts_ = 0, maxReconnectAttempts_ = 10, reconnectDelay_ = 2000;
  Ref<WebSocketHandle> socket_;
  Ref<Event> reconnection_;
};

// The properties write straight to the private fields, so scripts can change the address, the
// timeout and the retry limits without a check. A new address or timeout counts from the next
// `init`.
Class& BotServer::type() {
  using S = BotServer;
  static Class c =
      Class::of<S>("BotServer", Object::type())
          .nameSpace()
          .property("url", &readField<&S::url_>, &writeField<&S::url_>)
          .property("timeout", &readField<&S::timeout_>, &writeField<&S::timeout_>)
          .property("ping", &readField<&S::ping_>, &writeField<&S::ping_>)
          .property("_callbacks", &readField<&S::listeners_>, &writeField<&S::listeners_>)
          .property("_lastMessageId", &readField<&S::lastMessageId_>, &writeField<&S::lastMessageId_>)
          .property("_wasConnected", &readField<&S::wasConnected_>, &writeField<&S::wasConnected_>)
          .property("_websocket", &readField<&S::socket_>, &writeField<&S::socket_>)
          .property("stopReconnect", &readField<&S::stopReconnect_>, &writeField<&S::stopReconnect_>)
          .property("reconnectAttempts", &readField<&S::reconnectAttempts_>, &writeField<&S::reconnectAttempts_>)
          .property("maxReconnectAttempts", &readField<&S::maxReconnectAttempts_>,
                    &writeField<&S::maxReconnectAttempts_>)
          .property("reconnectDelay", &readField<&S::reconnectDelay_>, &writeField<&S::reconnectDelay_>)
          .operation("init", &S::init)
          .operation("terminate", &S::terminate)
          .operation("listen", &S::listen)
          .operation("send", &S::send)
          .operation("isConnected", [](S& server) { return server.wasConnected_ && server.socket_; })
          .operation("hasListen", [](S& server, const Value& topic) { return !server.listeners_.get(topic).isNone(); })
          .operation("resetReconnect", [](S& server) { server.stopReconnect_ = true; });
  return c;
}

}  // namespace

// One object for each set: all scripts of a set share its connection and its listeners.
void addBotServer(ScriptSet& set) {
  const auto server = make<BotServer>(set);
  endWith(&set, *server);
  set.names().set("BotServer", server.get());
}

}  // namespace qn::game_bot
