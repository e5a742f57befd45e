#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "engine/base/ref_counted.h"

namespace qn {

class Value;
class Object;
class Record;
using List = std::vector<Value>;
using Arguments = std::span<const Value>;

/// Anything that can be called with values: a handler, a script's function, an operation.
class Callable : public RefCounted {
 public:
  /// Throws when what it runs fails.
  virtual Value call(Arguments arguments) = 0;
  /// Equal for two references to one function.
  virtual const void* identity() const { return this; }
};

/// A reference to a Lua table: later changes by the script are seen here too.
class ScriptTable : public RefCounted {
 public:
  /// Its present content, as a list when its keys are 1 to n, else as a record. Throws when it contains itself.
  virtual Value content() const = 0;
  /// Equal for two references to one table.
  virtual const void* identity() const = 0;
};

/// JSON's null, which is neither a missing value nor false.
struct Null {
  friend bool operator==(Null, Null) { return true; }
};

/// What travels between C++, scripts, layouts, settings and JSON. None, null, false, 0 and the empty text are
/// five things. Lists and records are copied when one of their holders changes them.
class Value {
 public:
  Value() = default;
  Value(Null null) : data_(null) {}
  Value(bool flag) : data_(flag) {}
  template <class T>
  requires std::is_integral_v<T> Value(T number) : data_(static_cast<std::int64_t>(number)) {}
  Value(double number) : data_(number) {}
  Value(const char* text) : data_(std::string(text)) {}
  Value(std::string_view text) : data_(std::string(text)) {}
  Value(std::string text) : data_(std::move(text)) {}
  Value(List list);
  Value(Record record);
  Value(Ref<Object> object);
  Value(Object* object);
  Value(Ref<Callable> callable);
  Value(Ref<ScriptTable> table);

  bool isNone() const { return data_.index() == 0; }
  bool isNull() const { return std::holds_alternative<Null>(data_); }
  bool isFlag() const { return std::holds_alternative<bool>(data_); }
  bool isWhole() const { return std::holds_alternative<std::int64_t>(data_); }
  bool isNumber() const { return isWhole() || std::holds_alternative<double>(data_); }
  bool isText() const { return std::holds_alternative<std::string>(data_); }
  bool isList() const { return std::holds_alternative<std::shared_ptr<List>>(data_); }
  bool isRecord() const { return std::holds_alternative<std::shared_ptr<Record>>(data_); }
  bool isObject() const { return std::holds_alternative<Ref<Object>>(data_); }
  bool isCallable() const { return std::holds_alternative<Ref<Callable>>(data_); }
  bool isTable() const { return std::holds_alternative<Ref<ScriptTable>>(data_); }

  /// Neither none, null nor false: what a handler answers to end a signal, what a condition takes as true.
  bool isTrue() const { return !isNone() && !isNull() && !(isFlag() && !std::get<bool>(data_)); }

  // A value of another type reads as 0, false or empty. For conversions that throw, see convert.h.
  bool flag() const;
  double number() const;
  std::int64_t whole() const;
  const std::string& text() const;
  const List& list() const;
  const Record& record() const;
  Object* object() const;
  Callable* callable() const;
  ScriptTable* table() const;

  /// For changing in place; the value becomes a list or record when it was none.
  List& changeList();
  Record& changeRecord();

  /// A script's table as a plain list or record; any other value as it is.
  Value plain() const;

  /// As people and logs read it: whole numbers without point, a text as it is.
  std::string asText() const;
  /// "a text", "a list": for messages.
  const char* kindName() const;

  /// By value for flags, numbers, texts, lists and records; by identity for objects, functions and tables. A
  /// flag never equals a number, nor a number a text.
  friend bool operator==(const Value& a, const Value& b);

 private:
  std::variant<std::monostate, Null, bool, std::int64_t, double, std::string, std::shared_ptr<List>,
               std::shared_ptr<Record>, Ref<Object>, Ref<Callable>, Ref<ScriptTable>>
      data_;
};

/// Named values in the order in which they were added.
class Record {
 public:
  using Entry = std::pair<std::string, Value>;

  Record() = default;
  Record(std::initializer_list<Entry> entries) : entries_(entries) {}

  /// The value of this name, or none.
  const Value& get(std::string_view name) const;
  bool has(std::string_view name) const { return find(name) != nullptr; }
  /// Replaces the value of this name, or adds it at the end.
  void set(std::string_view name, Value value);
  /// Adds without looking for the name: for readers that meet each name once.
  void append(std::string name, Value value) { entries_.emplace_back(std::move(name), std::move(value)); }
  bool remove(std::string_view name);

  /// Whether the names are numbers, as the keys of some C++ maps: scripts then see numbers. Elsewhere, as in JSON,
  /// names are always texts.
  bool isNumbered() const { return isNumbered_; }
  void setNumbered(bool on) { isNumbered_ = on; }

  bool isEmpty() const { return entries_.empty(); }
  std::size_t size() const { return entries_.size(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }
  /// The same names with equal values, in any order.
  friend bool operator==(const Record& a, const Record& b);

 private:
  const Value* find(std::string_view name) const;
  std::vector<Entry> entries_;
  bool isNumbered_ = false;
};

}  // namespace qn
