/*
 * Values are turned into a tree of markup nodes and back, so that settings can be kept as text.
 * storable() reduces a value to what the text can hold, writeSettings builds the nodes, and
 * readSettings rebuilds the values. The text of a node tells the kinds apart: "[]", "{}" and "{#}"
 * mark a list, a record and a numbered record, and other nodes are records if they have children,
 * or else leaves. While reading, isWhole is only ever lowered, when something could not be kept.
 */
#include "engine/system/stored_values.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <unordered_set>

#include "engine/base/text.h"
#include "engine/system/data.h"
#include "engine/system/markup.h"

namespace qn {

namespace {

constexpr std::string_view kList = "[]", kRecord = "{}", kNumbered = "{#}";

bool isQuoted(std::string_view text) { return text.size() >= 2 && text.starts_with('"') && text.ends_with('"'); }

Value leafOf(std::string_view text) {
  if (text == "true") return true;
  if (text == "false") return false;
  if (text == "null") return Null{};
  if (isQuoted(text)) return text.substr(1, text.size() - 2);
  std::int64_t whole = 0;
  // The whole text must be used up: "12" is an integer, while "12.5" stops at the point and goes
  // on to toNumber, as does a number too large for 64 bits.
  if (auto [end, failed] = std::from_chars(text.data(), text.data() + text.size(), whole);
      failed == std::errc() && end == text.data() + text.size())
    return whole;
  if (auto number = toNumber(text)) return *number;
  return text;
}

std::string leafText(const Value& value) {
  if (value.isNumber()) return exactText(value);
  if (!value.isText()) return value.asText();  // true, false, null
  const std::string& text = value.text();
  // A text is written bare only if reading it gives the same text back. The text 12 would return
  // as a number, so it gets quotes; leafOf removes just the outer pair, so inner quotes need no
  // escape.
  const bool isPlain = !text.empty() && text != kList && text != kRecord && text != kNumbered && leafOf(text) == value;
  return isPlain ? text : '"' + text + '"';
}

MarkupNode nodeOf(std::string tag, const Value& value) {
  MarkupNode node{std::move(tag), "", true};
  if (value.isList()) {
    node.value = kList;
    // Reading ignores the tags 1, 2, 3 and goes by order alone.
    for (const Value& entry : value.list())
      node.children.push_back(nodeOf(std::to_string(node.children.size() + 1), entry));
  } else if (value.isRecord()) {
    if (value.record().isEmpty()) node.value = kRecord;
    // Comes after the check for empty, so that an empty numbered record keeps its mark.
    if (value.record().isNumbered()) node.value = kNumbered;
    for (const auto& [name, entry] : value.record()) node.children.push_back(nodeOf(name, entry));
  } else {
    node.value = leafText(value);
  }
  return node;
}

Value valueOf(const MarkupNode& node, bool& isWhole);

Record recordOf(const MarkupNode& node, bool& isWhole) {
  Record record;
  std::unordered_set<std::string_view> names;
  for (const MarkupNode& child : node.children) {
    // The first of two equal names wins; the second only lowers isWhole.
    if (child.isProperty && names.insert(child.tag).second)
      record.append(child.tag, valueOf(child, isWhole));
    else
      isWhole = false;
  }
  return record;
}

Value valueOf(const MarkupNode& node, bool& isWhole) {
  if (node.value == kList) {
    List list;
    for (const MarkupNode& child : node.children) list.push_back(valueOf(child, isWhole));
    return list;
  }
  if (node.value == kNumbered) {
    Record record = recordOf(node, isWhole);
    record.setNumbered(true);
    return record;
  }
  if (node.value == kRecord || !node.children.empty()) {
    // A node with both a text of its own and children keeps the children and loses the text.
    if (node.value != kRecord && !node.value.empty()) isWhole = false;
    return recordOf(node, isWhole);
  }
  return leafOf(node.value);
}

bool isStorable(const Value& value) {
  if (value.isNone() || value.isTable() || value.isObject() || value.isCallable()) return false;
  if (value.isNumber()) return std::isfinite(value.number());
  return std::ranges::all_of(value.list(), isStorable) &&
         std::ranges::all_of(value.record(), [](const Record::Entry& entry) { return isStorable(entry.second); });
}

}  // namespace

// What cannot be stored becomes none, and its container decides: the list 1, NaN, 3 becomes 1,
// null, 3, while a record drops the entry.
Value storable(const Value& given) {
  if (isStorable(given)) return given;  // long lists are not copied
  const Value value = given.plain();
  if (value.isObject() || value.isCallable()) return {};
  if (value.isNumber() && !std::isfinite(value.number())) return {};
  if (value.isList()) {
    List list;
    for (const Value& entry : value.list()) {
      Value kept = storable(entry);
      list.push_back(kept.isNone() ? Null{} : std::move(kept));  // the others keep their places
    }
    return list;
  }
  if (!value.isRecord()) return value;
  Record record;
  record.setNumbered(value.record().isNumbered());
  for (const auto& [name, entry] : value.record())
    if (Value kept = storable(entry); !kept.isNone()) record.append(name, std::move(kept));
  return record;
}

std::string writeSettings(const Record& settings) { return writeMarkup(nodeOf("", settings)); }

ReadSettings readSettings(std::string_view text) {
  ReadSettings read;
  // Set before recordOf, which can only lower it. A zero byte does not stop the reading.
  read.isWhole = text.find('\0') == text.npos;
  read.settings = recordOf(parseMarkup(text), read.isWhole);
  return read;
}

}  // namespace qn
