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

/// Records the handlers that are connected to server messages during its lifetime.
class ListenerRecorder {
 public:
  struct Listener {
    const MessageKind* kind;
    Ref<SlotFor<ServerMessage>> slot;
  };
  ListenerRecorder() : outer_(std::exchange(current_, this)) {}
  ~ListenerRecorder() { current_ = outer_; }
  ListenerRecorder(const ListenerRecorder&) = delete;
  ListenerRecorder& operator=(const ListenerRecorder&) = delete;

  static bool isNoting() { return current_ != nullptr; }
  static void note(Listener listener) {
    if (current_) current_->all_.push_back(std::move(listener));
  }
  const std::vector<Listener>& all() const { return all_; }

 private:
  static inline ListenerRecorder* current_ = nullptr;
  ListenerRecorder* outer_;
  std::vector<Listener> all_;
};

/// `connect(this, Session::heard<event::Talk>(), [](const event::Talk& talk) { ... })`; the handler may take nothing.
template <class F, class Event>
Ref<Slot> connect(Object* owner, Heard<Event>& signal, F handler, Order order = Order::Last) {
  auto typed = [handler = std::move(handler)](const ServerMessage& message) mutable {
    if constexpr (std::is_invocable_v<F&, const Event&>)
      return handler(*static_cast<const Event*>(message.body));
    else
      return handler();
  };
  Ref<SlotFor<ServerMessage>> slot = new CodeSlot<decltype(typed), ServerMessage>(std::move(typed));
  slot->belongTo(owner);
  signal.add(slot, order == Order::First);
  ListenerRecorder::note({&kindOf<Event>(), slot});
  return slot;
}

}  // namespace qn
