#pragma once

#include "engine/protocol/wire.h"

namespace qn {

// Self-describing values, for peers that share no fixed layout: a tag, then a flag, a number in as few bytes as it
// needs, a text, or a table of such keys and values. Colours and positions have no tag: readFrom and writeTo do those.

/// Appends one value. False, and nothing written, for what cannot travel (a function, an object): that is logged.
bool writeTyped(OutputMessage& out, const Value& value);
/// A number whose text makes no sense reads as none. Throws BrokenMessage for an unknown tag.
Value readTyped(InputMessage& in);

/// The same without the tag in front. A list travels as a table of its positions, counted from 1, and comes back as a
/// list; an entry that cannot travel is left out.
void writeTypedTable(OutputMessage& out, const Value& table);
Value readTypedTable(InputMessage& in);

}  // namespace qn
