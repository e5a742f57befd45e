#include "engine/protocol/wire.h"

namespace qn {

void OutputMessage::addText(std::string_view text) {
  if (text.size() > 0xFFFF) throw BrokenMessage("a text is too long for a message");
  add(static_cast<std::uint16_t>(text.size()));
  addBytes(text);
}

}  // namespace qn
