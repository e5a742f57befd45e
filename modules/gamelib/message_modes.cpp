/*
 * Sorts the session's text messages by mode and passes them to the handlers registered for that
 * mode. C++ code and scripts register on the same signals, one for a mode, so both kinds hear the
 * same message. Nothing arrives until dispatchMessageModes has connected to the session.
 */
#include "modules/gamelib/message_modes.h"

#include <map>

#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "engine/script/script_host.h"

namespace qn {
namespace {

auto& registered(MessageMode mode) {
  // Never freed: it holds Lua functions, which cannot be released after the interpreter has closed.
  static auto* registry = new std::map<MessageMode, Signal<"onTextMessage", MessageMode, const std::string&>>;
  // The first request for a mode creates its empty signal. References into a std::map stay valid
  // as others are added, so a handler may register for another mode while this one is running.
  return (*registry)[mode];
}

/// Whatever a script's handler answers, the others get the message too.
class ScriptHandler final : public SlotFor<MessageMode, const std::string&> {
 public:
  explicit ScriptHandler(Ref<Callable> handler) : handler_(std::move(handler)) {}
  bool run(MessageMode mode, const std::string& text) override {
    const Value arguments[] = {toValue(mode), text};
    handler_->call(arguments);
    return false;
  }
  Ref<Callable> given() override { return handler_; }

 private:
  Ref<Callable> handler_;
};

void dispatch(const event::TextMessage& message) {
  const auto& handlers = registered(message.mode);
  if (handlers.handlers().isNone())
    error("Unhandled onTextMessage message mode {}: {}", static_cast<int>(message.mode), message.text);
  else
    handlers(message.mode, message.text);
}

}  // namespace

Ref<Slot> registerMessageMode(Object* owner, MessageMode mode, MessageModeHandler handler) {
  return connect(owner, registered(mode), std::move(handler));
}

void gamelib::dispatchMessageModes(Object* owner) {
  connect(
      owner, Session::heard<event::TextMessage>(), [](const event::TextMessage& message) { dispatch(message); },
      Order::First);
  ScriptHost::the().publish("registerMessageMode", [](MessageMode mode, Ref<Callable> handler) {
    // A null handler is refused at registration; once stored, it would fail only when the first
    // message came, in run.
    if (!handler) throw std::runtime_error("a message mode needs a function to call");
    registered(mode).add(new ScriptHandler(std::move(handler)), false);
    return true;
  });
  ScriptHost::the().publish("unregisterMessageMode", [](MessageMode mode, Ref<Callable> handler) {
    // Without a handler the answer is false and no signal is looked up.
    return handler && registered(mode).remove(handler.get());
  });
}

}  // namespace qn
