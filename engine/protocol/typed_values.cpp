/*
 * Writes values as a tag and their content, and reads them back. write and writeTable call each
 * other for nested tables, as read and readTable do, and pass the depth along so that both
 * directions stop at the same limit. A bare table starts at depth 1, where a tagged one arrives
 * too after its tag.
 */
#include "engine/protocol/typed_values.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>
#include <map>

#include "engine/base/log.h"
#include "engine/base/record_keys.h"

namespace qn {

namespace {

// These numbers, 1 to 8, are the bytes on the wire, so the order must stay as it is.
enum class Tag : std::uint8_t { Boolean = 1, U8, U16, U32, U64, NumberString, String, Table };

constexpr int kDeepest = 32;  // tables within tables

void addTag(OutputMessage& out, Tag tag) { out.add(static_cast<std::uint8_t>(tag)); }

void writeWhole(OutputMessage& out, std::uint64_t number) {
  if (number <= 0xFF) {
    addTag(out, Tag::U8);
    out.add(static_cast<std::uint8_t>(number));
  } else if (number <= 0xFFFF) {
    addTag(out, Tag::U16);
    out.add(static_cast<std::uint16_t>(number));
  } else if (number <= 0xFFFFFFFF) {
    addTag(out, Tag::U32);
    out.add(static_cast<std::uint32_t>(number));
  } else {
    addTag(out, Tag::U64);
    out.add(number);
  }
}

// The integer tags are unsigned, so -1 travels as text: tag, length and two characters, 5 bytes. A
// double without a fraction, such as 5.0, goes as an integer and comes back as one. The bound of
// 2^64 keeps the cast defined; NaN fails the comparisons and becomes text.
void writeNumber(OutputMessage& out, const Value& value) {
  const double number = value.number();
  if (value.isWhole() && value.whole() >= 0) {
    writeWhole(out, static_cast<std::uint64_t>(value.whole()));
  } else if (!value.isWhole() && number >= 0 && number < 0x1p64 && number == std::floor(number)) {
    writeWhole(out, static_cast<std::uint64_t>(number));
  } else {
    addTag(out, Tag::NumberString);
    out.addText(value.isWhole() ? std::to_string(value.whole()) : numberText(number));
  }
}

// Integers are tried first, since a double would lose the last digit of -9007199254740993. The
// whole text must be used up: "2.5" stops at the point and goes on to toNumber.
Value parseNumber(std::string_view text) {
  std::int64_t whole = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), whole);
  if (error == std::errc() && end == text.data() + text.size()) return whole;
  const std::optional<double> number = toNumber(text);
  return number ? Value(*number) : Value();
}

// Whole numbers above the largest that a value holds keep their size, not their last digits.
Value fromU64(std::uint64_t number) {
  return number <= INT64_MAX ? Value(static_cast<std::int64_t>(number)) : Value(static_cast<double>(number));
}

bool canTravel(const Value& value) {
  return value.isFlag() || value.isNumber() || value.isText() || value.isList() || value.isRecord();
}

void writeTable(OutputMessage& out, const Value& table, int depth);

bool write(OutputMessage& out, const Value& given, int depth) {
  const Value value = given.plain();
  // Checked before anything is appended, so that false leaves the message as it was.
  if (!canTravel(value)) {
    const std::string_view kind = value.kindName();  // "a function"
    // Drops the article. Without a blank, npos + 1 wraps to 0 and the whole name stays.
    error("Invalid data type {}", kind.substr(kind.find(' ') + 1));
    return false;
  }
  if (value.isFlag()) {
    addTag(out, Tag::Boolean);
    out.add(static_cast<std::uint8_t>(value.flag()));
  } else if (value.isNumber()) {
    writeNumber(out, value);
  } else if (value.isText()) {
    addTag(out, Tag::String);
    out.addText(value.text());
  } else {
    addTag(out, Tag::Table);
    writeTable(out, value, depth + 1);
  }
  return true;
}

void writeTable(OutputMessage& out, const Value& table, int depth) {
  if (depth > kDeepest) throw BrokenMessage("tables lie too deep in each other");
  const std::size_t start = out.size();
  std::size_t count = 0;
  // Holds the place of the count, which is known only after the entries that cannot travel have
  // dropped out.
  out.add(std::uint16_t{0});
  for (const auto& [key, value] : pairsOf(table)) {
    // The key is written before its value proves able to travel; if it is not, cutting back to
    // this size removes the key again.
    const std::size_t before = out.size();
    write(out, key, depth);
    if (write(out, value, depth))
      ++count;
    else
      out.bytes().resize(before);
  }
  // Cast to two bytes, 65536 entries would be announced as 0.
  if (count > 0xFFFF) throw BrokenMessage("a table is too long for a message");
  out.patch(start, static_cast<std::uint16_t>(count));
}

Value readTable(InputMessage& in, int depth);

Value read(InputMessage& in, int depth) {
  const auto tag = in.get<std::uint8_t>();
  switch (static_cast<Tag>(tag)) {
    case Tag::Boolean:
      return in.get<bool>();
    case Tag::U8:
      return in.get<std::uint8_t>();
    case Tag::U16:
      return in.get<std::uint16_t>();
    case Tag::U32:
      return in.get<std::uint32_t>();
    case Tag::U64:
      return fromU64(in.get<std::uint64_t>());
    case Tag::NumberString:
      return parseNumber(in.getText());
    case Tag::String:
      return in.getText();
    case Tag::Table:
      return readTable(in, depth + 1);
  }
  // What follows cannot be told apart any more.
  throw BrokenMessage(fmt::format("Unknown data type {}", tag));
}

Value readTable(InputMessage& in, int depth) {
  if (depth > kDeepest) throw BrokenMessage("tables lie too deep in each other");
  std::vector<std::pair<Value, Value>> pairs;
  std::map<std::pair<bool, std::string>, std::size_t> places;  // of each key: a later pair replaces an earlier one
  for (std::size_t count = in.get<std::uint16_t>(); count > 0; --count) {
    Value key = read(in, depth);
    // Keys other than numbers become texts. The flag in the map's key then keeps the number 4
    // apart from the text "4".
    if (!key.isNumber()) key = key.asText();
    // For a known key emplace changes nothing and returns the first place, so the later value
    // lands where the key first stood.
    const auto [place, isNew] = places.emplace(std::pair(key.isNumber(), key.asText()), pairs.size());
    if (isNew) pairs.emplace_back(std::move(key), Value());
    pairs[place->second].second = read(in, depth);
  }
  // Erased only after the loop, because places holds indices into pairs. A later none thus removes
  // an earlier value of the same key.
  std::erase_if(pairs, [](const auto& pair) { return pair.second.isNone(); });
  // An empty list and an empty record look alike on the wire; both come back as a record.
  return pairs.empty() ? Record() : tableOf(std::move(pairs));
}

}  // namespace

bool writeTyped(OutputMessage& out, const Value& value) { return write(out, value, 0); }
Value readTyped(InputMessage& in) { return read(in, 0); }
void writeTypedTable(OutputMessage& out, const Value& table) { writeTable(out, table.plain(), 1); }
Value readTypedTable(InputMessage& in) { return readTable(in, 1); }

}  // namespace qn
