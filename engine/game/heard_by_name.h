#pragma once

#include "engine/game/session.h"

namespace qn {

/// Calls a script with the fields of a server's message as arguments, in their order. Messages about the player get the
/// player as their first argument.
class FieldsSlot final : public SlotFor<ServerMessage> {
 public:
  FieldsSlot(Ref<Callable> handler, bool isOfPlayer) : handler_(std::move(handler)), isOfPlayer_(isOfPlayer) {}
  bool run(ServerMessage message) override {
    List arguments;
    if (isOfPlayer_) arguments.push_back(toValue(session().localPlayer()));
    for (const detail::Field& field : message.kind->fields())
      arguments.push_back(field.get(field.in(const_cast<void*>(message.body))));
    return handler_->call(arguments).isTrue();
  }
  Ref<Callable> given() override { return handler_; }

 private:
  Ref<Callable> handler_;
  bool isOfPlayer_;
};

/// For descriptions of classes: the signal of one kind of server message under a name.
template <class Event, bool IsOfPlayer = false>
constexpr SignalAccess heardByName() {
  return {[](const Member&, Object&) -> SignalBase& { return Session::heard<Event>(); },
          []() -> SlotList& { return Session::heard<Event>().every(); },
          [](Ref<Callable> handler) -> Ref<Slot> { return new FieldsSlot(std::move(handler), IsOfPlayer); }};
}

}  // namespace qn
