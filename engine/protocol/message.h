#pragma once

#include <span>
#include <type_traits>

#include "engine/protocol/wire.h"

namespace qn {

/// A type-erased description of one kind of message, for code that works by names and opcodes. The kinds are listed in
/// catalog.h.
struct MessageKind {
  const char* name;  // as scripts and tests say it
  std::uint8_t opcode;
  bool (*exists)(const Dialect& dialect);

  // A body is the message's struct.
  void* (*create)();
  void (*destroy)(void* body);
  std::span<const detail::WireField> (*wireFields)();
  std::span<const detail::Field> (*fields)();
};

/// What a server sends, and what a client does.
std::span<const MessageKind> eventKinds();
std::span<const MessageKind> requestKinds();

/// None for an unknown name.
const MessageKind* findKind(std::span<const MessageKind> kinds, std::string_view name);
/// None for an opcode that this dialect does not have.
const MessageKind* findKind(std::span<const MessageKind> kinds, std::uint8_t opcode, const Dialect& dialect);

/// What has just come, as a record: for logs and tests. Throws BrokenMessage.
Value readValue(const MessageKind& kind, InputMessage& in);

/// "onTurn {creature: 7, direction: 2}", for a log. Secrets are not shown.
std::string logLine(const MessageKind& kind, const Value& fields);

/// Reads a body whose opcode was read before. What fails names the message.
void readBody(const MessageKind& kind, InputMessage& in, void* body);
/// Appends opcode and body. False, and nothing written, when the other side's version does not know the message. Throws
/// BrokenMessage, with nothing written either, when it is too long for one.
bool writeBody(OutputMessage& out, const MessageKind& kind, const void* body);
BrokenMessage unknownOpcode(std::uint8_t opcode);

namespace detail {

template <class T>
inline const MessageKind* kindSlot = nullptr;
/// Fills in kindSlot for every struct of the catalog.
void linkKinds();

}  // namespace detail

template <class T>
const MessageKind& kindOf() {
  if (!detail::kindSlot<T>) detail::linkKinds();
  if (!detail::kindSlot<T>) throw std::logic_error("a message that the catalog lacks");
  return *detail::kindSlot<T>;
}

/// See writeBody.
template <class T>
bool writeMessage(OutputMessage& out, const T& message) {
  return writeBody(out, kindOf<T>(), &message);
}

/// The same with the fields as a record: `{"name", "Rook"}`. Throws for a field of another type.
bool writeMessage(OutputMessage& out, const MessageKind& kind, const Value& fields);

template <class T>
std::string logLine(const T& message) {
  const MessageKind& kind = kindOf<T>();
  return logLine(kind, detail::recordOf(kind.fields(), &message));
}

}  // namespace qn
