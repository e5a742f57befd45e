/*
 * Builds the table of request kinds once, on first use.
 */
#include "engine/protocol/kind_table.h"

namespace qn {

std::span<const MessageKind> requestKinds() {
  static const std::span<const MessageKind> kinds = detail::makeKinds(Requests());
  return kinds;
}

}  // namespace qn
