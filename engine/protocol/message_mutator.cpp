/*
 * Produces messages for stress tests: they keep the layout of their kind, but some of their values
 * are extreme, misplaced or malformed. Learning stores whole messages by kind and single values by
 * field name, both in bounded lists. Making a message takes a learned or invented one as the base,
 * sometimes mixes in invented fields, spoils a copy and encodes it. Nothing has to be learned
 * first, as invention works without examples and merely gets more realistic with them.
 */
#include "engine/protocol/message_mutator.h"

#include <cmath>

#include "engine/protocol/message_samples.h"
#include "engine/system/data.h"

namespace qn {

namespace {

constexpr std::size_t kMostExamples = 24, kLongList = 300, kMostBytes = 60'000;

// What is too large for its field becomes the field's largest value, and -1 has all bits.
constexpr std::int64_t kWholes[] = {0,         0,         1,         -1,        -1,         100,
                                    101,       127,       128,       254,       255,        256,
                                    10'001,    32'768,    INT32_MAX, 1LL << 31, INT32_MIN,  1LL << 32,
                                    1LL << 53, INT64_MAX, INT64_MAX, INT64_MIN, UINT16_MAX, UINT32_MAX};
// 3e9 is beyond a signed 32-bit number and 1e19 beyond a signed 64-bit one, so conversions to
// whole numbers get tested along with infinities and NaN.
constexpr double kFractions[] = {0, -0.0, -1, 0.5, 1e-300, 3e9, -3e9, 1e19, 1e300, -1e300, INFINITY, -INFINITY, NAN};
constexpr std::string_view kDigits[] = {
    "0", "-1", "2147483648", "9223372036854775807", "99999999999999999999999", "1e999", "nan", ""};
// Mostly fragments that have a meaning to some parser: format signs, markup, colours, paths and
// brackets without their partner. The single zero byte needs its length given, or it would be an
// empty text.
constexpr std::string_view kTexts[] = {"",
                                       " ",
                                       "\n\n\n",
                                       std::string_view("\0", 1),
                                       "\xFF\x81\t\r",
                                       "%s%n%d%",
                                       "{}",
                                       "{",
                                       "}",
                                       "{a, #f00}",
                                       "{3031|a}",
                                       "[",
                                       "[color=#f00]",
                                       "<b><table><td>",
                                       "</div>",
                                       "<img src=",
                                       "<img src='http://a/b'>",
                                       "a\n12:00 b [9]: c",
                                       "&#99999999999;",
                                       "{{a}}",
                                       "../../a",
                                       "/",
                                       ":",
                                       ",",
                                       "\"",
                                       "(",
                                       "\\"};

// Counts the value itself and everything nested in it: a list of a number and an empty list has 3
// parts.
std::size_t countParts(const Value& value) {
  std::size_t count = 1;
  for (const Value& entry : value.list()) count += countParts(entry);
  for (const auto& [name, entry] : value.record()) count += countParts(entry);
  return count;
}

// Goes by the first two characters, so an empty object or a JSON array counts as ordinary text.
bool holdsJson(const Value& value) { return value.text().starts_with("{\""); }

/// A server's script writes the fields of JSON in an order that differs from run to run.
Value inOrder(Value value) {
  // Sorted and encoded anew, so that two texts differing just in field order become equal and
  // keep() sees a duplicate.
  if (holdsJson(value)) return jsonEncode(inOrder(jsonDecode(value.text())));
  if (value.isList())
    for (Value& entry : value.changeList()) entry = inOrder(entry);
  if (value.isRecord()) {
    for (auto& [name, entry] : value.changeRecord()) entry = inOrder(entry);
    std::ranges::sort(value.changeRecord(), {}, &Record::Entry::first);
  }
  return value;
}

// Repeats whole copies, so the result may be longer than asked: "abc" for 10 gives 12 characters.
// Empty text is replaced by "W", as the loop would not end otherwise.
std::string repeated(std::string_view text, std::size_t length) {
  std::string all;
  while (all.size() < length) all += text.empty() ? "W" : text;
  return all;
}

}  // namespace

// Skips duplicates. Once the list is full, a new value replaces a random old one, so memory stays
// bounded and late examples still get in.
void MessageMutator::keep(Examples& examples, const Value& value) {
  if (std::ranges::count(examples, value)) return;
  (examples.size() < kMostExamples ? examples.emplace_back() : examples[below(kMostExamples)]) = value;
}

void MessageMutator::learn(const MessageKind& kind, const Value& fields) {
  const Value ordered = inOrder(fields);
  keep(messages_[kind.name], ordered);
  learnFields("", ordered);
}

// Files single values under the nearest field name. Entries of lists and numbered records have no
// name of their own and take the one around them: 3 and 5 in {items: [{id: 3}, {id: 5}]} both go
// under "id".
void MessageMutator::learnFields(const std::string& name, const Value& value) {
  if (value.isNone() || holdsJson(value)) return;
  if (!value.isList() && !value.isRecord()) return keep(fields_[name], value);
  for (const Value& entry : value.list()) learnFields(name, entry);
  for (const auto& [field, entry] : value.record()) learnFields(value.record().isNumbered() ? name : field, entry);
}

Value MessageMutator::example(const std::string& name) {
  const auto known = fields_.find(name);
  return known == fields_.end() ? Value() : pick(known->second);
}

// Replaces random content by a learned value of the same type three times in four, else by a short
// text or small number. The string_view makes the type names compare by content, not by pointer.
void MessageMutator::makePlausible(const std::string& name, Value& value) {
  if (value.isList()) {
    for (Value& entry : value.changeList()) makePlausible(name, entry);
  } else if (value.isRecord()) {
    for (auto& [field, entry] : value.changeRecord()) makePlausible(field, entry);
  } else if (const Value known = example(name); known.kindName() == std::string_view(value.kindName()) && below(4)) {
    value = known;
  } else if (value.isText()) {
    value = fmt::format("Text {}", below(4));
  } else if (value.isNumber()) {
    value = below(below(2) ? 4 : 40);
  }
}

Value MessageMutator::invent(const MessageKind& kind, const Dialect& dialect) {
  // Most shapes have only empty lists.
  Value fields = randomShape(kind, dialect, random_);
  // Up to 11 more shapes are drawn, and the one with the most parts wins, provided it stays under
  // 300.
  for (std::size_t tries = below(12); tries > 0; --tries) {
    const Value other = randomShape(kind, dialect, random_);
    if (countParts(other) > countParts(fields) && countParts(other) < kLongList) fields = other;
  }
  makePlausible("", fields);
  return fields;
}

std::string MessageMutator::make(const MessageKind& kind, const Dialect& dialect) {
  // An empty result means that this dialect lacks the message.
  if (!kind.exists(dialect)) return {};
  const auto known = messages_.find(kind.name);
  Value fields = known == messages_.end() || below(8) == 0 ? invent(kind, dialect) : pick(known->second);
  if (below(4) == 0)
    for (const Value invented = invent(kind, dialect); const auto& [name, value] : invented.record())
      if (below(3) == 0) fields.changeRecord().set(name, value);

  const std::size_t parts = countParts(fields);
  for (int attempt = 0; attempt < 10; ++attempt) try {
      Value spoiled = fields;
      // Each part is hit with a chance of 1 in the picked number. For 30 parts the last two
      // choices are 11 and 30, about three hits or one; the + 1 keeps the chance valid for tiny
      // messages. Every attempt starts again from the unspoiled fields.
      spoil("", spoiled, pick(std::array<std::size_t, 5>{2, 4, 10, parts / 3 + 1, parts}), false);
      OutputMessage out(dialect);
      writeMessage(out, kind, spoiled);
      if (out.size() <= kMostBytes) return out.bytes();
    } catch (const std::runtime_error&) {
      // Too long for a message.
    }
  // Reached when ten attempts were all too long or could not be written.
  return randomMessage(kind, dialect, random_);
}

void MessageMutator::spoil(const std::string& name, Value& value, std::size_t rarity, bool isJson) {
  // Drawn once per value; nested values draw their own. Outside JSON a value keeps its type,
  // because the fields on the wire have fixed ones, whereas JSON may hold anything anywhere.
  const bool isHit = below(rarity) == 0;
  if (isHit && isJson && below(3) == 0) {
    value = pick(List{Null(), true, -1, 1e300, "text", List(), List{1, List()}, Record(), Record{{"a", 1}}});
  } else if (value.isList()) {
    if (isHit) spoilList(value.changeList());
    for (Value& entry : value.changeList()) spoil(name, entry, rarity, isJson);
  } else if (value.isRecord()) {
    Record& record = value.changeRecord();
    for (auto& [field, entry] : record) {
      if (record.isNumbered() && below(rarity) == 0) field = spoiledNumber(0).asText();
      spoil(record.isNumbered() ? name : field, entry, rarity, isJson);
    }
    // A field that is left out travels as its default, or as absent.
    if (isHit && !record.isEmpty() && below(2)) record.remove(std::string(record.begin()[below(record.size())].first));
  } else if (holdsJson(value) && !isJson && below(10)) {
    // Done even without a hit, since the values within draw their own. JSON inside JSON is not
    // unpacked again.
    value = spoiledJson(value.text());
  } else if (!isHit) {
    return;
  } else if (const Value known = example(name); known.kindName() == std::string_view(value.kindName()) && !below(6)) {
    value = known;
  } else if (value.isFlag()) {
    value = !value.flag();
  } else if (value.isNumber()) {
    value = spoiledNumber(value);
  } else if (value.isText()) {
    value = spoiledText(value.text());
  }
}

void MessageMutator::spoilList(List& list) {
  if (list.empty()) return;
  switch (below(5)) {
    case 0:
      return list.clear();
    case 1:
      return list.resize(below(list.size()) + 1);
    case 2:
      return std::swap(list.front(), list[below(list.size())]);
    case 3:
      return list.push_back(Value(pick(list)));
    default:
      // The first entry's size sets the target: with 5 parts it is 300 / 5 * 4 = 240 entries, with
      // 1 part the cap of 300 applies. Large entries thus do not multiply into a huge message.
      for (const std::size_t length = kLongList / countParts(list.front()) * 4;
           list.size() < std::min(length, kLongList);)
        list.push_back(Value(pick(list)));
  }
}

// Fractions mostly get a special fraction. Otherwise two in three results come from the table of
// whole numbers, and the rest are below 40 or at most 2 away from the old value, so 7 gives 5 to
// 9. The unsigned sum wraps at the limits, where a signed one would be undefined.
Value MessageMutator::spoiledNumber(const Value& number) {
  if (!number.isWhole() && below(4)) return pick(kFractions);
  if (below(3)) return pick(kWholes);
  // Just beyond the end of some table, or beside the true value.
  return below(2) ? below(40) : static_cast<std::uint64_t>(number.whole()) + below(5) - 2;
}

std::string MessageMutator::spoiledText(std::string text) {
  constexpr const char* kDigitSigns = "0123456789";
  const std::size_t at = below(text.size() + 1), digit = text.find_first_of(kDigitSigns, below(2) ? at : 0);
  // Swaps a whole run of digits, so "a 12 b" can become "a -1 b". If the run ends the text, the
  // count is huge and replace() stops at the end.
  if (digit != text.npos && below(2))
    return text.replace(digit, text.find_first_not_of(kDigitSigns, digit) - digit, pick(kDigits));
  switch (below(8)) {
    case 0:
      return text.substr(0, at);
    case 1: {
      const std::size_t length = below(8) ? 300 : 20'000;  // named, so that all compilers take the same course
      return repeated(below(2) ? pick(kTexts) : std::string_view(text), length);
    }
    case 2:
    case 3:
      return text.insert(at, pick(kTexts));
    case 4:
      return std::string(pick(kDigits));
    case 5:
      return "";
    default:
      return std::string(pick(kTexts));
  }
}

std::string MessageMutator::spoiledJson(const std::string& text) {
  try {
    Value content = jsonDecode(text);
    // The divisor of 1 to 8 varies the damage: 16 parts give a chance between 1 in 18 and 1 in 4.
    // The + 2 keeps small documents from being hit everywhere.
    spoil("", content, countParts(content) / (1 + below(8)) + 2, true);
    return jsonEncode(content);
  } catch (const std::exception&) {
    // Text that merely looks like JSON, or content that cannot be encoded, is passed on unchanged.
    return text;
  }
}

}  // namespace qn
