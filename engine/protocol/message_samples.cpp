#include "engine/protocol/message_samples.h"

#include "engine/base/one_line.h"

namespace qn {

namespace {

int below(std::mt19937& random, int end) { return std::uniform_int_distribution<int>(0, end - 1)(random); }

void fill(Value& value, std::mt19937& random) {
  if (value.isWhole()) {
    // Small numbers and the ends of every width.
    value = (std::int64_t{1} << below(random, 63)) - below(random, 3);
  } else if (value.isNumber()) {
    value = below(random, 4000) / 8.0;
  } else if (value.isFlag()) {
    value = below(random, 2) == 1;
  } else if (value.isText()) {
    std::string text(static_cast<std::size_t>(below(random, 20)), '\0');
    for (char& character : text) character = static_cast<char>(below(random, 256));
    value = inOneLine(std::move(text));  // names come back so
  } else if (value.isList()) {
    for (Value& entry : value.changeList()) fill(entry, random);
  } else if (value.isRecord()) {
    for (auto& [name, entry] : value.changeRecord()) fill(entry, random);
  }
}

}  // namespace

// Bytes that are mostly 0 read as nearly any message, with short lists and a choice of optional fields.
Value randomShape(const MessageKind& kind, const Dialect& dialect, std::mt19937& random) {
  for (int zeros = 4;; ++zeros) {
    std::string bytes(4096, '\0');
    for (char& byte : bytes)
      if (below(random, zeros) == 0) byte = static_cast<char>(1 + below(random, 3));
    InputMessage in(bytes, dialect);
    try {
      return readValue(kind, in);
    } catch (const BrokenMessage&) {
      // Once more, with fewer and shorter lists.
    }
  }
}

std::string randomMessage(const MessageKind& kind, const Dialect& dialect, std::mt19937& random) {
  if (!kind.exists(dialect)) return {};
  Value fields = randomShape(kind, dialect, random);
  fill(fields, random);
  OutputMessage out(dialect);
  writeMessage(out, kind, fields);
  return out.bytes();
}

}  // namespace qn
