#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/value.h"

namespace qn {

// How settings stand in their file:
//
//     volume: 80                  flags, numbers and null as they are
//     name: Anna                  a text as it is ...
//     code: "007"                 ... and in quotes when it could be read as something else
//     window:                     a record; an empty one is "{}"
//       x: 10
//     history: []                 a list, with its entries below
//       1: first
//     prices: {#}                 a record whose keys are numbers for scripts (see record_keys.h)
//       3031: 1

/// Only what a file can hold: tables of scripts as lists and records, no objects and functions.
Value storable(const Value& value);

std::string writeSettings(const Record& settings);

struct ReadSettings {
  Record settings;
  bool isWhole = true;  // false when some of the text is not as writeSettings writes it, and was left out
};
ReadSettings readSettings(std::string_view text);

}  // namespace qn
