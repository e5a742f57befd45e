/*
 * Turns the texts of routes, loot lists and target lists into structures, and the latter two back
 * into text. All three readers build on linesOf(), which cuts a line into its first word and the
 * value after a colon; in routes and target lists a line without a value continues the entry
 * before it. Loot lines with an unknown word and a value, and target rules that fail to decode,
 * are kept aside so that text() can write them again.
 */
#include "mods/game_bot/panels/config_texts.h"

#include <algorithm>
#include <set>

#include "engine/base/convert.h"
#include "engine/system/data.h"

namespace qn::game_bot {
namespace {

// Keys of target lists end only at a colon or caret, as they may contain spaces.
constexpr std::string_view kWhiteSpace = " \t\n\r\f\v", kWordEnds = " \t\n\r\f\v:^", kKeyEnds = ":^";
constexpr std::string_view kDigits = "0123456789";
constexpr auto kNowhere = std::string_view::npos;

/// In the order of RouteCommand::Kind.
constexpr std::string_view kCommands[] = {"goto",   "use",   "usewith",   "wait",    "say",     "npc",
                                          "follow", "label", "gotolabel", "comment", "function"};

struct Line {
  std::string_view whole, word;           // both from the word's start
  std::optional<std::string_view> value;  // when a colon follows the word
};

/// The lines that have a word: a run of any characters but these.
std::vector<Line> linesOf(std::string_view text, std::string_view wordEnds) {
  // "  goto:1,2,7" gives the word "goto" and the value "1,2,7", and whole loses the indentation.
  // In "say hi:x" the word ends at the space, so there is no value. The results are views into the
  // text, which has to outlive them.
  std::vector<Line> lines;
  for (std::string_view line : split(text, '\n')) {
    const std::size_t start = line.find_first_not_of(wordEnds);
    if (start == kNowhere) continue;
    line.remove_prefix(start);
    const std::size_t end = line.find_first_of(wordEnds);
    const bool hasValue = end != kNowhere && line[end] == ':';
    lines.push_back({line, line.substr(0, end), hasValue ? std::optional(line.substr(end + 1)) : std::nullopt});
  }
  return lines;
}

std::optional<int> itemIdIn(std::string_view text) {
  const auto number = toNumber(trim(text));
  return number && *number >= kFirstItemId ? std::optional(fromValue<int>(*number)) : std::nullopt;
}

}  // namespace

std::optional<std::string> configName(std::string_view text) {
  constexpr std::string_view kMark = "name:";
  // The first mark anywhere in the text counts, not only one at the start of a line. "name: Rats"
  // gives "Rats"; a mark with nothing but white space behind it gives no name.
  const std::size_t mark = text.find(kMark);
  const std::size_t start = mark == kNowhere ? kNowhere : text.find_first_not_of(kWhiteSpace, mark + kMark.size());
  if (start == kNowhere) return std::nullopt;
  return std::string(trim(text.substr(start, text.find('\n', start) - start)));
}

std::string RouteCommand::line() const { return std::string(kCommands[static_cast<int>(kind)]) + ':' + text; }

std::optional<std::vector<int>> RouteCommand::numbers(std::size_t count) const {
  std::vector<int> found;
  // Takes each run of digits, whatever stands between them: "100, 200, 7" gives 100, 200 and 7. A
  // minus sign is passed over too.
  for (std::size_t at = text.find_first_of(kDigits); at != kNowhere;) {
    const std::size_t end = text.find_first_not_of(kDigits, at);
    found.push_back(fromValue<int>(toNumber(std::string_view(text).substr(at, end - at)).value_or(0)));
    at = text.find_first_of(kDigits, end);
  }
  // The division allows for surplus numbers: with a count of 3, three to five are accepted and cut
  // to three, while two or six give nothing. The count must not be 0.
  if (found.size() / count != 1) return std::nullopt;
  found.resize(count);
  return found;
}

std::vector<RouteCommand> readRoute(std::string_view text, const std::function<bool(const std::string&)>& compiles) {
  std::vector<RouteCommand> commands;
  const std::vector<Line> lines = linesOf(text, kWordEnds);
  /// The first line from here on that is no part of the last command, a function.
  const auto endOfCode = [&](std::size_t from) {
    // Adds line after line to the function until it compiles. If it never does, the line at hand
    // counts as a command, so one broken function does not swallow the rest of the route.
    std::string code = commands.back().text;
    std::size_t end = from;
    while (!compiles(code)) {
      if (end == lines.size()) return from;  // it is broken
      code.append("\n").append(lines[end++].whole);
    }
    return end;
  };
  for (std::size_t i = 0, codeEnd = 0; i < lines.size(); ++i) {
    const Line& line = lines[i];
    const auto* known = line.value ? std::ranges::find(kCommands, line.word) : std::end(kCommands);
    const bool isInFunction = !commands.empty() && commands.back().kind == RouteCommand::Kind::Function;
    if (known != std::end(kCommands) && isInFunction && i >= codeEnd) codeEnd = endOfCode(i);
    // What is no command continues the last one if it has no colon value or belongs to a function.
    // Other lines are dropped, as are those before the first command.
    if (known != std::end(kCommands) && i >= codeEnd)
      commands.push_back({static_cast<RouteCommand::Kind>(known - kCommands), std::string(*line.value)});
    else if (!commands.empty() && (!line.value || isInFunction))
      commands.back().text.append("\n").append(line.whole);
  }
  return commands;
}

LootList LootList::read(std::string_view text) {
  LootList list;
  for (const Line& line : linesOf(text, kWordEnds)) {
    // A "container" line without a valid id yields nothing here and so ends up among otherLines.
    const auto container = line.word == "container" && line.value ? itemIdIn(*line.value) : std::nullopt;
    if (const auto item = itemIdIn(line.word))
      list.items.push_back(*item);
    else if (!container && line.value)
      list.otherLines.emplace_back(line.whole);
    else if (container && std::ranges::count(list.containers, *container) == 0)
      list.containers.push_back(*container);
  }
  return list;
}

std::string LootList::text() const {
  std::string text;
  for (const std::string& line : otherLines) text += line + '\n';
  const auto write = [&](const std::vector<int>& ids, const char* before) {
    // Only remembers what was written; the order is that of ids. Items may repeat after read(),
    // and are reduced to one each here.
    std::set<int> written;
    for (int id : ids)
      if (id >= kFirstItemId && written.insert(id).second) text += before + std::to_string(id);
  };
  write(items, "\n");
  write(containers, "\ncontainer:");
  return text;
}

TargetList TargetList::read(std::string_view text) {
  // Entries are gathered in full before any is decoded, since a rule's JSON may run over several
  // lines.
  std::vector<std::pair<std::string, std::string>> entries;
  for (const Line& line : linesOf(text, kKeyEnds)) {
    if (line.value)
      entries.emplace_back(line.word, *line.value);
    else if (!entries.empty())
      entries.back().second.append("\n").append(line.whole);
  }
  TargetList list;
  for (const auto& [key, value] : entries) {
    // One bad rule must not cost the others. The right side of the assignment is evaluated first,
    // so a failure leaves no empty rule under the key. Of two rules whose keys differ only in
    // case, the later wins.
    try {
      if (equalsIgnoringCase(key, "name"))
        list.name = value;
      else
        list.rules[toLower(key)] = jsonDecode(value);
    } catch (const std::exception& failure) {
      list.unreadable.push_back({key, value, failure.what()});
    }
  }
  return list;
}

std::string TargetList::text() const {
  std::string text = name ? "name:" + *name + '\n' : "";
  for (const auto& [key, rule] : rules) text += '\n' + key + ':' + jsonEncode(rule) + '\n';
  // Written with the key and text as they were read, so saving a change to one rule does not lose
  // a broken one.
  for (const Unreadable& entry : unreadable) text += '\n' + entry.key + ':' + entry.text + '\n';
  return text;
}

void TargetList::setRule(const std::string& key, Value rule) {
  // Both the broken and the valid entry of this name go first, or text() would write the name
  // twice.
  std::erase_if(unreadable, [&](const Unreadable& entry) { return equalsIgnoringCase(entry.key, key); });
  rules.erase(toLower(key));
  rules[key] = std::move(rule);
}

}  // namespace qn::game_bot
