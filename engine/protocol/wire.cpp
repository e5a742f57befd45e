/*
 * Walks structs by their tables of fields, so that this code need not be repeated for each type.
 * Fields go in table order, and a conditional one is skipped if its owner says so.
 */
#include "engine/protocol/wire.h"

namespace qn {

void OutputMessage::addText(std::string_view text) {
  if (text.size() > 0xFFFF) throw BrokenMessage("a text is too long for a message");
  add(static_cast<std::uint16_t>(text.size()));
  addBytes(text);
}

void detail::writeFields(OutputMessage& out, std::span<const WireField> fields, const void* owner) {
  for (const WireField& field : fields)
    if (!field.travelsIn || field.travelsIn(owner)) field.write(out, field.in(const_cast<void*>(owner)));
}

void detail::readFields(InputMessage& in, std::span<const WireField> fields, void* owner) {
  // Asked just before each field, because the answer may depend on one read a moment ago, as with
  // ThingData's category.
  for (const WireField& field : fields)
    if (!field.travelsIn || field.travelsIn(owner)) field.read(in, field.in(owner));
}

void detail::writeElements(OutputMessage& out, std::span<const WireField> fields, const void* first, std::size_t count,
                           std::size_t stride) {
  for (std::size_t i = 0; i < count; ++i) writeFields(out, fields, static_cast<const char*>(first) + i * stride);
}

void detail::readElements(InputMessage& in, std::span<const WireField> fields, void* first, std::size_t count,
                          std::size_t stride) {
  // The elements must exist already; readFrom sizes the list first. The stride is in bytes, as the
  // type is unknown here.
  for (std::size_t i = 0; i < count; ++i) readFields(in, fields, static_cast<char*>(first) + i * stride);
}

}  // namespace qn
