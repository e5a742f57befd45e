/*
 * Converts between tables with number or text keys and the program's lists and records, whose
 * names are texts. A record that has a number among its keys is marked as numbered, and the mark
 * decides how its names are read back.
 */
#include "engine/base/record_keys.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

namespace qn {

namespace {

// The whole text must be used up, so "12a" is not a number.
template <class Number>
bool readWhole(const std::string& text, Number& number) {
  const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
  return failure == std::errc() && end == text.data() + text.size();
}

// Quotes are tested first, then whole numbers, so "12" stays whole and "1.5" becomes a fraction.
Value numberedKey(const std::string& name) {
  if (name.size() >= 2 && name.starts_with('"') && name.ends_with('"')) return name.substr(1, name.size() - 2);
  if (std::int64_t whole = 0; readWhole(name, whole)) return whole;
  if (double number = 0; readWhole(name, number) && !std::isnan(number)) return number;
  return name;
}

std::string numberedName(const Value& key) {
  if (key.isWhole()) return std::to_string(key.whole());
  if (key.isNumber()) return fmt::format("{}", key.number());
  // Quotes are added just where reading back would give another key: the text 12 becomes "12" in
  // quotes, while abc stays bare.
  return numberedKey(key.text()) == key ? key.text() : '"' + key.text() + '"';
}

}  // namespace

Value tableOf(std::vector<std::pair<Value, Value>> pairs) {
  bool isList = true, hasNumbers = false;
  for (const auto& [key, value] : pairs) {
    if (!key.isText() && !key.isNumber()) throw std::runtime_error("a record's names must be texts or numbers");
    hasNumbers = hasNumbers || key.isNumber();
    // With each key given once, n whole keys between 1 and n must fill every place. Keys 3, 1, 2
    // make a list, and so does no pair at all.
    isList = isList && key.isWhole() && key.whole() >= 1 && key.whole() <= std::ssize(pairs);
  }
  if (isList) {
    List list(pairs.size());
    for (auto& [key, value] : pairs) list[static_cast<std::size_t>(key.whole() - 1)] = std::move(value);
    return list;
  }
  Record record;
  record.setNumbered(hasNumbers);
  for (auto& [key, value] : pairs) record.append(hasNumbers ? numberedName(key) : key.text(), std::move(value));
  return record;
}

Value keyOf(const Record& record, const std::string& name) {
  return record.isNumbered() ? numberedKey(name) : Value(name);
}

std::vector<std::pair<Value, Value>> pairsOf(const Value& table) {
  std::vector<std::pair<Value, Value>> pairs;
  for (const Value& entry : table.list()) pairs.emplace_back(pairs.size() + 1, entry);
  for (const auto& [name, entry] : table.record()) pairs.emplace_back(keyOf(table.record(), name), entry);
  return pairs;
}

}  // namespace qn
