#include "engine/system/merge.h"

#include <algorithm>
#include <map>
#include <unordered_map>
#include <unordered_set>

#include "engine/base/convert.h"
#include "engine/system/data.h"

namespace qn {

namespace {

/// Such as ids. Another list is a row of a table, and changes as a whole.
bool isListOfOneKind(const Value& value) {
  const auto isAlike = [&](const Value& entry) {
    return !entry.isList() && !entry.isRecord() && entry.isText() == value.list().front().isText();
  };
  return value.isList() && std::ranges::all_of(value.list(), isAlike);
}

/// With the names of all records in one order: scripts write them in another each time.
Value sorted(const Value& value) {
  if (value.isList()) {
    List list;
    for (const Value& entry : value.list()) list.push_back(sorted(entry));
    return list;
  }
  if (!value.isRecord()) return value;
  std::map<std::string, Value> entries;
  for (const auto& [name, entry] : value.record()) entries.emplace(name, sorted(entry));
  return toValue(entries);
}

/// The entries as texts. Equal ones are told apart by their number.
std::vector<std::string> textsOf(const List& list) {
  std::vector<std::string> texts;
  std::unordered_map<std::string, int> counts;
  for (const Value& entry : list) {
    std::string text = jsonEncode(sorted(entry));
    text += " " + std::to_string(++counts[text]);
    texts.push_back(std::move(text));
  }
  return texts;
}

/// Records that have kept their places, such as five profiles: none was added, removed or moved.
bool areChangedInPlace(const List& now, const std::vector<std::string>& texts, const std::vector<std::string>& old) {
  if (texts.size() != old.size() || !std::ranges::all_of(now, &Value::isRecord)) return false;
  for (std::size_t i = 0; i < texts.size(); ++i)
    if (texts[i] != old[i] && std::ranges::count(old, texts[i]) > 0) return false;
  return true;
}

Value mergedPlaces(const List& before, const List& ours, const List& theirs) {
  List both;
  for (std::size_t i = 0; i < ours.size(); ++i)
    both.push_back(merged(i < before.size() ? before[i] : Value(), ours[i], theirs[i]));
  return both;
}

Value mergedLists(const List& before, const List& ours, const List& theirs) {
  // Lists of ids in a list mean something by their places.
  if (ours.size() == theirs.size() && std::ranges::all_of(ours, isListOfOneKind) &&
      std::ranges::all_of(theirs, isListOfOneKind))
    return mergedPlaces(before, ours, theirs);
  using Texts = std::unordered_set<std::string>;
  const std::vector<std::string> old = textsOf(before), own = textsOf(ours), others = textsOf(theirs);
  if (areChangedInPlace(ours, own, old) && areChangedInPlace(theirs, others, old))
    return mergedPlaces(before, ours, theirs);
  List both;
  const Texts wasThere(old.begin(), old.end()), isOurs(own.begin(), own.end()), isTheirs(others.begin(), others.end());
  for (std::size_t i = 0; i < ours.size(); ++i)
    if (isTheirs.contains(own[i]) || !wasThere.contains(own[i])) both.push_back(ours[i]);
  for (std::size_t i = 0; i < theirs.size(); ++i)
    if (!isOurs.contains(others[i]) && !wasThere.contains(others[i])) both.push_back(theirs[i]);
  return both;
}

/// Scripts write an empty record as an empty list.
bool canBeRecord(const Value& value) { return value.isRecord() || (value.isList() && value.list().empty()); }

}  // namespace

Value merged(const Value& before, const Value& ours, const Value& theirs) {
  if (ours == before) return theirs;
  if (theirs == before || ours == theirs) return ours;
  if (ours.isList() && theirs.isList()) return mergedLists(before.list(), ours.list(), theirs.list());
  if (!canBeRecord(ours) || !canBeRecord(theirs)) return ours;
  Record both = ours.record();
  for (const Record* side : {&ours.record(), &theirs.record()})
    for (const auto& [name, value] : *side) {
      Value entry = merged(before.record().get(name), ours.record().get(name), theirs.record().get(name));
      entry.isNone() ? void(both.remove(name)) : both.set(name, std::move(entry));
    }
  return both;
}

}  // namespace qn
