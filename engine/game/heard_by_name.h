#pragma once

#include "engine/game/session.h"

namespace qn {

/// What a script's handler of a server's message gets.
enum class MessageArguments {
  Fields,           // in their order
  PlayerAndFields,  // for messages about the player
  OneRecord
};

class ScriptMessageSlot final : public SlotFor<ServerMessage> {
 public:
  ScriptMessageSlot(Ref<Callable> handler, MessageArguments form) : handler_(std::move(handler)), form_(form) {}
  bool run(ServerMessage message) override {
    if (form_ == MessageArguments::OneRecord) return handler_->call(List{message.asValue()}).isTrue();
    List arguments;
    if (form_ == MessageArguments::PlayerAndFields) arguments.push_back(toValue(session().localPlayer()));
    for (const detail::Field& field : message.kind->fields())
      arguments.push_back(field.get(field.in(const_cast<void*>(message.body))));
    return handler_->call(arguments).isTrue();
  }
  Ref<Callable> given() override { return handler_; }

 private:
  Ref<Callable> handler_;
  MessageArguments form_;
};

/// For descriptions of classes: the signal of one kind of server message under a name.
template <class Event, MessageArguments kForm = MessageArguments::Fields>
constexpr SignalAccess heardByName() {
  return {[](const Member&, Object&) -> SignalBase& { return Session::heard<Event>(); },
          []() -> SlotList& { return Session::heard<Event>().every(); },
          [](Ref<Callable> handler) -> Ref<Slot> { return new ScriptMessageSlot(std::move(handler), kForm); }};
}

}  // namespace qn
