#pragma once

#include "engine/base/value.h"

namespace qn {

// The keys of a script's table are numbers and texts, and the number 1 is not the text "1". A record keeps them apart
// by being numbered: a name of it that reads as a number then is that number, and a text that could be mistaken for one
// stands in quotes.

/// Pairs of a key (a number or a text, each once) and a value: a list when the keys are 1 to n in any order, else a
/// record. Throws for a key of another kind.
Value tableOf(std::vector<std::pair<Value, Value>> pairs);

/// The number or text for which a name of this record stands.
Value keyOf(const Record& record, const std::string& name);

/// The other way round from tableOf, for a list or a record.
std::vector<std::pair<Value, Value>> pairsOf(const Value& table);

}  // namespace qn
