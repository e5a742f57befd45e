#pragma once

#include <random>

#include "engine/protocol/message.h"

namespace qn {

/// The fields of a message of this kind, with small values, short lists and some of what is optional.
Value randomShape(const MessageKind& kind, const Dialect& dialect, std::mt19937& random);

/// The bytes of a random valid message of this kind, opcode first, for tests and fuzzers. Empty when the dialect lacks
/// it.
std::string randomMessage(const MessageKind& kind, const Dialect& dialect, std::mt19937& random);

}  // namespace qn
