/*
 * Keeps the handlers that modules register for opcodes and passes incoming messages and texts to
 * them. JSON goes out through sendExtendedJson, which cuts a long text into marked pieces, and
 * comes in through onExtendedOpcode, which collects the pieces in pending_ until the end mark.
 * Pieces are kept per opcode and have to arrive in the order in which they were sent.
 */
#include "engine/protocol/channel.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/system/data.h"

namespace qn {

namespace {

void checkOpcode(int opcode) {
  if (opcode < 0 || opcode > 255) throw std::runtime_error("Invalid opcode. Range: 0-255");
}

template <class Handler>
void add(std::map<int, Handler>& handlers, int opcode, Handler handler) {
  // Checked before the opcode, so a call with both wrong reports the callback.
  if (!handler) throw std::runtime_error("Invalid callback.");
  checkOpcode(opcode);
  // emplace leaves an existing entry alone, so the first handler stays when this throws.
  if (!handlers.emplace(opcode, std::move(handler)).second) throw std::runtime_error("Opcode is already taken.");
}

template <class Handler>
void remove(std::map<int, Handler>& handlers, int opcode) {
  checkOpcode(opcode);
  if (!handlers.erase(opcode)) throw std::runtime_error("Opcode is not registered.");
}

// By value: a handler may remove itself.
template <class Handler>
Handler find(const std::map<int, Handler>& handlers, int opcode) {
  const auto found = handlers.find(opcode);
  return found == handlers.end() ? Handler() : found->second;
}

Value decode(int opcode, const std::string& text) {
  try {
    return jsonDecode(text);
  } catch (const std::exception& failure) {
    throw std::runtime_error(fmt::format("Invalid data in extended JSON opcode ({}): {}", opcode, failure.what()));
  }
}

}  // namespace

void Channel::registerOpcode(int opcode, RawHandler handler) {
  if (raw_.contains(opcode)) error("opcode {} already registered will be overriden", opcode);
  raw_[opcode] = std::move(handler);
}
void Channel::unregisterOpcode(int opcode) { raw_.erase(opcode); }

void Channel::registerExtendedOpcode(int opcode, TextHandler handler) { add(texts_, opcode, std::move(handler)); }
void Channel::unregisterExtendedOpcode(int opcode) { remove(texts_, opcode); }
void Channel::registerExtendedJsonOpcode(int opcode, JsonHandler handler) { add(json_, opcode, std::move(handler)); }
void Channel::unregisterExtendedJsonOpcode(int opcode) {
  remove(json_, opcode);
  // Otherwise a handler registered later could get the end of a text that began before its time.
  pending_.erase(opcode);
}

void Channel::sendExtendedJson(int opcode, const Value& table, const Send& send) {
  checkOpcode(opcode);
  const Value content = table.plain();
  // A record or a list encodes to a text that starts with a brace or a bracket, so the receiver
  // cannot take an unsplit text for a marked piece.
  if (!content.isRecord() && !content.isList()) throw std::runtime_error("Invalid data type, should be table");
  const std::string text = jsonEncode(content);
  const auto number = static_cast<std::uint8_t>(opcode);
  if (text.size() <= kLongestPiece) return send(number, text);
  for (std::size_t at = 0; at < text.size(); at += kLongestPiece) {
    // With 130,001 bytes, S takes the first 65,000, P the next 65,000 and E the last one. With
    // 130,000 the second piece already reaches the end and is E. The mark comes on top of the
    // 65,000.
    const char mark = at == 0 ? 'S' : at + kLongestPiece < text.size() ? 'P' : 'E';
    send(number, mark + text.substr(at, kLongestPiece));
  }
}

bool Channel::onOpcode(Object* connection, std::uint8_t opcode, InputMessage& message) {
  const RawHandler handler = find(raw_, opcode);
  if (handler) handler(connection, message);
  return bool(handler);
}

void Channel::onExtendedOpcode(Object* connection, std::uint8_t opcode, const std::string& text) {
  // Gets the text as it came, with its mark, even if it is just a piece.
  if (const TextHandler handler = find(texts_, opcode)) handler(connection, opcode, text);
  const JsonHandler handler = find(json_, opcode);
  if (!handler) return;

  const char mark = text.empty() ? '\0' : text.front();
  if (mark != 'S' && mark != 'P' && mark != 'E') {
    // A whole text shows that the rest of an unfinished one will not come.
    pending_.erase(opcode);
    return handler(connection, opcode, decode(opcode, text));
  }
  if (mark == 'S') {
    pending_[opcode] = text.substr(1);
    return;
  }
  const auto pending = pending_.find(opcode);
  if (pending == pending_.end())
    throw std::runtime_error(fmt::format("A part of a JSON text without its start (extended opcode {})", opcode));
  // Checked before appending, so the stored text stays within the limit. Dropping it means that
  // its later pieces are refused for lack of a start.
  if (pending->second.size() + text.size() > kLongestText) {
    pending_.erase(pending);
    throw std::runtime_error(fmt::format("A JSON text longer than allowed (extended opcode {})", opcode));
  }
  // From position 1, which skips the mark.
  pending->second.append(text, 1);
  if (mark == 'P') return;
  // Taken out before decoding, so nothing stays pending if that throws, and the handler may
  // receive or unregister on the same opcode.
  const std::string whole = std::move(pending->second);
  pending_.erase(pending);
  handler(connection, opcode, decode(opcode, whole));
}

}  // namespace qn
