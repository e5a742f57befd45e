/*
 * Hands the session, the world, the thing types and the message channel to scripts. publishGame()
 * sets the globals, among them a table of functions that add and remove opcode handlers on the
 * session's channel. A script's handler is checked when it is registered; one for plain opcodes
 * then runs inside a wrapper that turns its failure into a broken message. JSON leaves through the
 * session or through a given connection.
 */
#include "engine/game/published.h"

#include "engine/game/session.h"
#include "engine/game/world.h"
#include "engine/protocol/connection.h"
#include "engine/protocol/raw_message.h"
#include "engine/script/script_host.h"

namespace qn {
namespace {

template <class Handler>
Handler handlerOf(const Value& callback) {
  // Refused while the script registers it, not when the first message arrives.
  if (!callback.isCallable()) throw std::runtime_error("Invalid callback.");
  return fromValue<Handler>(callback);
}

/// A script that cannot read its message leaves the rest of it unreadable too.
void registerOpcode(int opcode, const Value& given) {
  const auto callback = handlerOf<Ref<Callable>>(given);
  session().channel().registerOpcode(opcode, [=](Object* connection, InputMessage& message) {
    // Made anew for each message. A script may keep its reference after the call, so end() is
    // called on both ways out.
    const Ref<ReceivedMessage> received = make<ReceivedMessage>(message);
    try {
      const Value arguments[] = {connection, received.get()};
      callback->call(arguments);
    } catch (const std::exception& failure) {
      received->end();
      // Session::receive catches this outside its loop: what is left of the message is skipped,
      // and the open pings are given up.
      throw BrokenMessage(fmt::format("opcode {}: {}", opcode, failure.what()));
    }
    received->end();
  });
}

void sendExtendedJson(int opcode, const Value& table) {
  // The channel makes number and text; the function passed in only picks the way out. Here that is
  // the session, which sends nothing while offline.
  Channel::sendExtendedJson(opcode, table, [](std::uint8_t number, const std::string& text) {
    session().send(request::SendExtendedOpcode{number, text});
  });
}

void sendExtendedJsonOver(Connection& connection, int opcode, const Value& table) {
  Channel::sendExtendedJson(opcode, table, [&](std::uint8_t number, const std::string& text) {
    connection.send(request::SendExtendedOpcode{number, text});
  });
}

/// The channel as scripts know it.
Record protocolGame() {
  // The functions below outlive this call. They hold the channel itself, a member of the one
  // session that a static keeps.
  Channel& channel = session().channel();
  return {
      {"registerOpcode", toCallable(registerOpcode)},
      {"unregisterOpcode", toCallable([&](int opcode) { channel.unregisterOpcode(opcode); })},
      {"registerExtendedOpcode", toCallable([&](int opcode, const Value& callback) {
         channel.registerExtendedOpcode(opcode, handlerOf<Channel::TextHandler>(callback));
       })},
      {"unregisterExtendedOpcode", toCallable([&](int opcode) { channel.unregisterExtendedOpcode(opcode); })},
      {"registerExtendedJSONOpcode", toCallable([&](int opcode, const Value& callback) {
         channel.registerExtendedJsonOpcode(opcode, handlerOf<Channel::JsonHandler>(callback));
       })},
      {"unregisterExtendedJSONOpcode", toCallable([&](int opcode) { channel.unregisterExtendedJsonOpcode(opcode); })},
      {"sendExtendedJSONOpcode", toCallable(sendExtendedJson)},
  };
}

}  // namespace

void publishGame(ScriptHost& host) {
  host.setGlobal("g_session", &session());
  host.setGlobal("g_world", &world());
  host.setGlobal("g_types", &ThingTypes::the());
  host.setGlobal("ProtocolGame", protocolGame());
  Connection::type().setField("sendExtendedJSONOpcode", toCallable(sendExtendedJsonOver));
  // The handlers of opcodes get the session, and may answer through it.
  Session::type().setField("sendExtendedJSONOpcode", toCallable([](Session&, int opcode, const Value& table) {
                             sendExtendedJson(opcode, table);
                           }));
  for (Class* c : {&Thing::type(), &Item::type(), &Creature::type(), &LocalPlayer::type(), &Tile::type(),
                   &Container::type(), &ThingType::type(), &RawMessage::type()})
    host.publish(*c);
}

}  // namespace qn
