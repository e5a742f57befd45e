/*
 * Builds the table of events once, on the first call.
 */
#include "engine/protocol/kind_table.h"

namespace qn {

std::span<const MessageKind> eventKinds() {
  static const std::span<const MessageKind> kinds = detail::makeKinds(Events());
  return kinds;
}

}  // namespace qn
