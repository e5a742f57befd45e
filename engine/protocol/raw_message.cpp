/*
 * Lets scripts write and read messages field by field. The typed operations pass through add and
 * take to writeTo and readFrom, while data and tables go to the self-describing form of
 * typed_values. Each class description is built once, on the first call of its type().
 */
#include "engine/protocol/raw_message.h"

#include "engine/base/class.h"
#include "engine/base/geometry.h"
#include "engine/protocol/records.h"
#include "engine/protocol/typed_values.h"

namespace qn {
namespace {

// The template argument fixes the width on the wire: 258 as std::uint16_t appends the bytes 2 and
// 1.
template <class T>
void add(RawMessage& raw, T value) {
  writeTo(raw.message, value);
}

template <class T>
T take(ReceivedMessage& received) {
  // readFrom throws BrokenMessage when too few bytes are left, so a script gets no half-read
  // value.
  T value{};
  readFrom(received.message(), value);
  return value;
}

}  // namespace

Class& RawMessage::type() {
  static Class c = [] {
    Class c =
        Class::of<RawMessage>("OutputMessage", Object::type())
            .operation("addU8", add<std::uint8_t>)
            .operation("addU16", add<std::uint16_t>)
            .operation("addU32", add<std::uint32_t>)
            .operation("addU64", add<std::uint64_t>)
            .operation("addString", add<std::string>)
            .operation("addPosition", add<Position>)
            .operation("addColor", add<Color>)
            .operation("addData", [](RawMessage& raw, Value value) { return writeTyped(raw.message, value.plain()); })
            .operation("addTable", [](RawMessage& raw, Value table) { writeTypedTable(raw.message, table.plain()); })
            .operation("getMessageSize", [](RawMessage& raw) { return raw.message.size(); });
    c.setField("create", toCallable([] { return make<RawMessage>(); }));
    return c;
  }();
  return c;
}

// There is no "create" here, as the object needs an InputMessage to point at. Every operation goes
// through message(), which throws once end() was called.
Class& ReceivedMessage::type() {
  static Class c =
      Class::of<ReceivedMessage>("InputMessage", Object::type())
          .operation("getU8", take<std::uint8_t>)
          .operation("getU16", take<std::uint16_t>)
          .operation("getU32", take<std::uint32_t>)
          .operation("getU64", take<std::uint64_t>)
          .operation("getString", take<std::string>)
          .operation("getPosition", take<Position>)
          .operation("getColor", take<Color>)
          .operation("getData", [](ReceivedMessage& received) { return readTyped(received.message()); })
          .operation("getTable", [](ReceivedMessage& received) { return readTypedTable(received.message()); })
          .operation("getUnreadSize", [](ReceivedMessage& received) { return received.message().unread(); });
  return c;
}

}  // namespace qn
