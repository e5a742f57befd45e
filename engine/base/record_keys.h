#pragma once

#include "engine/base/value.h"

namespace qn {

// In a Lua table the number 1 and the text "1" are different keys. A "numbered" record keeps them apart: a name that
// reads as a number is that number, and a text that could be mistaken for one is quoted.

/// Pairs of a key (a number or a text, each once) and a value: a list when the keys are 1 to n in any order, else a
/// record. Throws for a key of another kind.
Value tableOf(std::vector<std::pair<Value, Value>> pairs);

/// The number or text for which a name of this record stands.
Value keyOf(const Record& record, const std::string& name);

/// The other way round from tableOf, for a list or a record.
std::vector<std::pair<Value, Value>> pairsOf(const Value& table);

}  // namespace qn
