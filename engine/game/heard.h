#pragma once

#include "engine/base/signal.h"
#include "engine/protocol/message.h"

namespace qn {

/// A message that came from the server, whatever its kind.
struct ServerMessage {
  const MessageKind* kind;
  const void* body;
  Value asValue() const { return detail::recordOf(kind->fields(), body); }
  static ServerMessage ofValue(const Value& value) { throw WrongKind("a message of the server", value); }
};

/// The signal of one kind of server message: all kinds share its code, since there are nearly two hundred.
class HeardSignal : public SignalFor<ServerMessage> {
 public:
  bool operator()(const ServerMessage& message) const { return raise(message.kind->name, every_, message); }
  SlotList& every() { return every_; }

 private:
  SlotList every_;
};

template <class Event>
class Heard : public HeardSignal {};

/// `connect(this, Session::heard<event::Talk>(), [](const event::Talk& talk) { ... })`; the handler may take nothing.
template <class F, class Event>
Ref<Slot> connect(Object* owner, Heard<Event>& signal, F handler, Order order = Order::Last) {
  auto typed = [handler = std::move(handler)](const ServerMessage& message) mutable {
    if constexpr (std::is_invocable_v<F&, const Event&>)
      return handler(*static_cast<const Event*>(message.body));
    else
      return handler();
  };
  Ref<Slot> slot = new CodeSlot<decltype(typed), ServerMessage>(std::move(typed));
  slot->belongTo(owner);
  signal.add(slot, order == Order::First);
  return slot;
}

}  // namespace qn
