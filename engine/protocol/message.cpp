#include "engine/protocol/message.h"

#include <fmt/format.h>

namespace qn {

const MessageKind* findKind(std::span<const MessageKind> kinds, std::string_view name) {
  for (const MessageKind& kind : kinds)
    if (kind.name == name) return &kind;
  return nullptr;
}

const MessageKind* findKind(std::span<const MessageKind> kinds, std::uint8_t opcode, const Dialect& dialect) {
  for (const MessageKind& kind : kinds)
    if (kind.opcode == opcode) return kind.exists(dialect) ? &kind : nullptr;
  return nullptr;
}

std::string logLine(const MessageKind& kind, const Value& fields) {
  return fields.record().isEmpty() ? kind.name : fmt::format("{} {}", kind.name, fields.asText());
}

void readBody(const MessageKind& kind, InputMessage& in, void* body) {
  try {
    kind.read(in, body);
  } catch (const BrokenMessage& broken) {
    throw BrokenMessage(fmt::format("{} ({}): {}", kind.name, kind.opcode, broken.what()));
  }
}

BrokenMessage unknownOpcode(std::uint8_t opcode) { return BrokenMessage(fmt::format("unknown opcode {}", opcode)); }

void detail::linkKinds() {
  eventKinds();
  requestKinds();
}

bool writeMessage(OutputMessage& out, std::span<const MessageKind> kinds, std::string_view name, const Value& fields) {
  const MessageKind* kind = findKind(kinds, name);
  if (!kind) throw std::runtime_error(fmt::format("no message has the name \"{}\"", name));
  if (!kind->exists(out.dialect())) return false;
  out.add(kind->opcode);
  kind->writeValue(out, fields);
  return true;
}

}  // namespace qn
