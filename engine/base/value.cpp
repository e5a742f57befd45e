/*
 * Implements a value that holds one of several kinds of data, and a record of named values that
 * keeps their order. Reading a value as a kind that it is not gives false, zero, an empty content
 * or a null pointer. Lists and records may be shared between values; changeList and changeRecord
 * copy them first if they are, so a change stays with one value. Values hold records and records
 * hold values, so writing and comparing go down through both.
 */
#include "engine/base/value.h"

#include <cmath>

#include "engine/base/object.h"
#include "engine/base/text.h"

namespace qn {

Value::Value(List list) : data_(std::make_shared<List>(std::move(list))) {}
Value::Value(Record record) : data_(std::make_shared<Record>(std::move(record))) {}
Value::Value(Object* object) : Value(Ref<Object>(object)) {}
Value::Value(Ref<Object> object) {
  // A null reference leaves the value without an object, so one that counts as an object always
  // has one here. asText relies on this when it asks the object for its class.
  if (object) data_ = std::move(object);
}
Value::Value(Ref<Callable> callable) {
  if (callable) data_ = std::move(callable);
}
Value::Value(Ref<ScriptTable> table) {
  if (table) data_ = std::move(table);
}

bool Value::flag() const { return isFlag() && std::get<bool>(data_); }

double Value::number() const {
  // Beyond 2^53 a double cannot hold every whole number, so exact work needs whole().
  if (auto* whole = std::get_if<std::int64_t>(&data_)) return static_cast<double>(*whole);
  if (auto* number = std::get_if<double>(&data_)) return *number;
  return 0;
}

std::int64_t Value::whole() const {
  if (auto* whole = std::get_if<std::int64_t>(&data_)) return *whole;
  if (auto* number = std::get_if<double>(&data_)) return roundToWhole(*number);
  return 0;
}

const std::string& Value::text() const {
  // The result is a reference, so the fallback must live on after the call.
  static const std::string empty;
  auto* text = std::get_if<std::string>(&data_);
  return text ? *text : empty;
}

const List& Value::list() const {
  static const List empty;
  auto* list = std::get_if<std::shared_ptr<List>>(&data_);
  return list ? **list : empty;
}

const Record& Value::record() const {
  static const Record empty;
  auto* record = std::get_if<std::shared_ptr<Record>>(&data_);
  return record ? **record : empty;
}

Object* Value::object() const {
  auto* object = std::get_if<Ref<Object>>(&data_);
  return object ? object->get() : nullptr;
}

Callable* Value::callable() const {
  auto* callable = std::get_if<Ref<Callable>>(&data_);
  return callable ? callable->get() : nullptr;
}

ScriptTable* Value::table() const {
  auto* table = std::get_if<Ref<ScriptTable>>(&data_);
  return table ? table->get() : nullptr;
}

List& Value::changeList() {
  auto* list = std::get_if<std::shared_ptr<List>>(&data_);
  // Content of another kind is dropped and an empty list takes its place.
  if (!list) return *data_.emplace<std::shared_ptr<List>>(std::make_shared<List>());
  // Others hold this list too and would see the change, so this value goes on with a copy. The
  // copy is one level deep: inner lists stay shared until they are changed themselves.
  if (list->use_count() > 1) *list = std::make_shared<List>(**list);
  return **list;
}

Record& Value::changeRecord() {
  auto* record = std::get_if<std::shared_ptr<Record>>(&data_);
  if (!record) return *data_.emplace<std::shared_ptr<Record>>(std::make_shared<Record>());
  // As for lists, a shared record is copied before the caller may write to it.
  if (record->use_count() > 1) *record = std::make_shared<Record>(**record);
  return **record;
}

Value Value::plain() const { return table() ? table()->content() : *this; }

std::string Value::asText() const {
  if (isNone()) return "nil";
  if (isNull()) return "null";
  if (isFlag()) return flag() ? "true" : "false";
  // Written without a detour through double, which would lose digits of large numbers and give an
  // exponent from 1e15 on.
  if (isWhole()) return std::to_string(std::get<std::int64_t>(data_));
  if (isNumber()) return numberText(number());
  if (isText()) return text();
  if (isObject()) return object()->classOf().name().text();
  if (isCallable()) return "function";
  if (isTable()) return "table";
  // Inner values are written by the same method, texts without quotes: a record whose x is a list
  // of 1 and "a" gives "{x: [1, a]}".
  std::string out;
  if (isList()) {
    for (const Value& value : list()) out += (out.empty() ? "" : ", ") + value.asText();
    return "[" + out + "]";
  }
  for (const auto& [name, value] : record()) out += (out.empty() ? "" : ", ") + name + ": " + value.asText();
  return "{" + out + "}";
}

const char* Value::kindName() const {
  // The index is that of the alternative in data_, so these names must keep the order of its
  // types. Two of them are numbers.
  static constexpr const char* names[] = {"nothing", "null",     "a flag",    "a number",   "a number", "a text",
                                          "a list",  "a record", "an object", "a function", "a table"};
  return names[data_.index()];
}

bool operator==(const Value& a, const Value& b) {
  // Compared as 64-bit numbers, since 2^53 and 2^53 + 1 would be equal as doubles.
  if (a.isWhole() && b.isWhole()) return a.whole() == b.whole();
  if (a.isText() && b.isText()) return a.text() == b.text();
  if (a.isNumber() && b.isNumber()) return a.number() == b.number();
  // One shared list equals itself without a look at its elements.
  if (a.isList() && b.isList()) return &a.list() == &b.list() || a.list() == b.list();
  if (a.isRecord() && b.isRecord()) return &a.record() == &b.record() || a.record() == b.record();
  // Different Callable objects may stand for the same function, so their identities decide, not
  // their addresses.
  if (a.isCallable() && b.isCallable()) return a.callable()->identity() == b.callable()->identity();
  if (a.isTable() && b.isTable()) return a.table()->identity() == b.table()->identity();
  return a.data_ == b.data_;
}

const Value* Record::find(std::string_view name) const {
  for (const Entry& entry : entries_)
    if (entry.first == name) return &entry.second;
  return nullptr;
}

const Value& Record::get(std::string_view name) const {
  // Lets the caller have a reference even when the name is missing.
  static const Value none;
  const Value* found = find(name);
  return found ? *found : none;
}

void Record::set(std::string_view name, Value value) {
  // An entry that exists keeps its place and gets the new value; a new name goes to the end. The
  // cast is allowed because set works on a record that is not const.
  if (const Value* found = find(name))
    const_cast<Value&>(*found) = std::move(value);
  else
    append(std::string(name), std::move(value));
}

bool Record::remove(std::string_view name) {
  return std::erase_if(entries_, [&](const Entry& entry) { return entry.first == name; }) > 0;
}

// The order of the entries does not count. With equal sizes and no name twice, it is enough to
// find each entry of a in b.
bool operator==(const Record& a, const Record& b) {
  if (a.size() != b.size()) return false;
  for (std::size_t i = 0; i < a.size(); ++i) {
    const auto& [name, value] = a.entries_[i];
    const bool hasSamePlace = b.entries_[i].first == name;  // nearly always; a search for each would take long
    const Value* other = hasSamePlace ? &b.entries_[i].second : b.find(name);
    if (!other || !(*other == value)) return false;
  }
  return true;
}

}  // namespace qn
