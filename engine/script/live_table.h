#pragma once

#include <exception>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/convert.h"

namespace qn {

/// A reference to a Lua table, never a copy: what C++ writes here the script sees, and the other way round. Access is
/// raw, without metatables. Keys are texts or numbers; lists count from 1, as in Lua.
///
///     storage.child("_macros").set(name, true);
///
/// A list or record that is stored becomes a new table of the script's.
class LiveTable {
 public:
  /// A new, empty one.
  LiveTable();
  /// A script's table as it is, a list or record as a new one. Throws WrongKind for anything else.
  explicit LiveTable(const Value& table);

  /// Tables among the values stay the script's own.
  Value get(const Value& key) const;
  /// None removes the key.
  void set(const Value& key, const Value& value) const;
  /// The table under this key; an empty one takes the place of anything else there.
  LiveTable child(const Value& key) const;
  /// Every key with its value, in no order.
  std::vector<std::pair<Value, Value>> pairs() const;

  std::size_t length() const;
  List items() const;
  void append(const Value& value) const { set(length() + 1, value); }
  /// These two move the items that follow.
  void insert(std::size_t position, const Value& value) const;
  void remove(std::size_t position) const;

  const Value& asValue() const { return table_; }
  static LiveTable ofValue(const Value& value) { return LiveTable(value); }

 private:
  Value table_;
};

/// What went wrong in a script, with file and line, but without the calls that led there.
std::string scriptMessage(const std::exception& failure);
/// As scripts name the kind of a value: "nil", "string", "table".
const char* scriptTypeName(const Value& value);
/// As the interpreter's own "tostring" writes it.
std::string scriptText(const Value& value);

}  // namespace qn
