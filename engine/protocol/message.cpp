/*
 * Moves messages between bytes, structs and records of named fields, using the functions in a
 * MessageKind instead of the struct's type. Records pass through a temporary body, which readValue
 * fills from the wire and writeMessage fills from the record. Both rely on readBody and writeBody,
 * which name the message in a read error and undo a failed write.
 */
#include "engine/protocol/message.h"

#include <fmt/format.h>

namespace qn {

namespace {

/// A body of any kind.
class Body {
 public:
  explicit Body(const MessageKind& kind) : kind_(kind), body_(kind.create()) {}
  ~Body() { kind_.destroy(body_); }
  // A copy would destroy the same body twice.
  Body(const Body&) = delete;
  Body& operator=(const Body&) = delete;
  void* get() const { return body_; }

 private:
  const MessageKind& kind_;
  void* body_;
};

}  // namespace

const MessageKind* findKind(std::span<const MessageKind> kinds, std::string_view name) {
  for (const MessageKind& kind : kinds)
    if (kind.name == name) return &kind;
  return nullptr;
}

// The first kind with this opcode decides, so opcodes must be unique within one list.
const MessageKind* findKind(std::span<const MessageKind> kinds, std::uint8_t opcode, const Dialect& dialect) {
  for (const MessageKind& kind : kinds)
    if (kind.opcode == opcode) return kind.exists(dialect) ? &kind : nullptr;
  return nullptr;
}

std::string logLine(const MessageKind& kind, const Value& fields) {
  return fields.record().isEmpty() ? kind.name : fmt::format("{} {}", kind.name, fields.asText());
}

Value readValue(const MessageKind& kind, InputMessage& in) {
  const Body body(kind);
  readBody(kind, in, body.get());
  // The record is built before the body is destroyed.
  return detail::recordOf(kind.fields(), body.get());
}

void readBody(const MessageKind& kind, InputMessage& in, void* body) {
  try {
    detail::readFields(in, kind.wireFields(), body);
  } catch (const BrokenMessage& broken) {
    throw BrokenMessage(fmt::format("{} ({}): {}", kind.name, kind.opcode, broken.what()));
  }
}

bool writeBody(OutputMessage& out, const MessageKind& kind, const void* body) {
  if (!kind.exists(out.dialect())) return false;
  const std::size_t before = out.size();
  try {
    out.add(kind.opcode);
    detail::writeFields(out, kind.wireFields(), body);
  } catch (const BrokenMessage&) {
    out.bytes().resize(before);  // other messages may travel with it
    throw;
  }
  return true;
}

BrokenMessage unknownOpcode(std::uint8_t opcode) { return BrokenMessage(fmt::format("unknown opcode {}", opcode)); }

void detail::linkKinds() {
  // Called for the side effect of filling the slots; the returned lists are not needed.
  eventKinds();
  requestKinds();
}

bool writeMessage(OutputMessage& out, const MessageKind& kind, const Value& fields) {
  const Body body(kind);
  // Converted before anything is written, so a field of the wrong type leaves the output
  // untouched.
  detail::fieldsFrom(fields, kind.fields(), body.get());
  return writeBody(out, kind, body.get());
}

}  // namespace qn
