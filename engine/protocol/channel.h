#pragma once

#include <functional>
#include <map>

#include "engine/protocol/wire.h"

namespace qn {

class Object;

/// The side channel between modules and a server's scripts: opcodes of modules, texts, and JSON of any length. It
/// outlives connections; what is registered stays until it is removed.
///
/// A JSON text that is too long for one message travels in several, marked "S", "P" and "E" for start, part and end.
class Channel {
 public:
  using RawHandler = std::function<void(Object* connection, InputMessage& message)>;
  using TextHandler = std::function<void(Object* connection, int opcode, const std::string& text)>;
  using JsonHandler = std::function<void(Object* connection, int opcode, const Value& value)>;
  /// Puts one text on its way, to an extended opcode.
  using Send = std::function<void(std::uint8_t opcode, const std::string& text)>;

  /// A handler takes the whole message of that opcode. A second one replaces the first, which is logged.
  void registerOpcode(int opcode, RawHandler handler);
  void unregisterOpcode(int opcode);

  // These throw with a text for the caller: the opcode is not one, is taken, or is not registered.

  void registerExtendedOpcode(int opcode, TextHandler handler);
  void unregisterExtendedOpcode(int opcode);
  void registerExtendedJsonOpcode(int opcode, JsonHandler handler);
  void unregisterExtendedJsonOpcode(int opcode);
  static void sendExtendedJson(int opcode, const Value& table, const Send& send);

  /// True when a handler read the message.
  bool onOpcode(Object* connection, std::uint8_t opcode, InputMessage& message);
  /// Throws for a text that is no JSON, and for a part that has no start.
  void onExtendedOpcode(Object* connection, std::uint8_t opcode, const std::string& text);

  static constexpr std::size_t kLongestPiece = 65000;
  static constexpr std::size_t kLongestText = 16 << 20;  // what pieces may add up to

 private:
  std::map<int, RawHandler> raw_;
  std::map<int, TextHandler> texts_;
  std::map<int, JsonHandler> json_;
  std::map<int, std::string> pending_;  // texts of which pieces have come
};

}  // namespace qn
