/*
 * Turns the text of a "*for" attribute into the rule that repeats an element, and fills in the
 * values that a row sees. PageCompiler::repeated() cuts the text into clauses, resolves aliases to
 * slot numbers and compiles list, key, filter and row, each against the names within its reach.
 * RepeatRule::name() and rowValues() write the values in the same order as those names, so both
 * sides must change together.
 */
#include <algorithm>

#include "engine/html/page_compiler.h"

namespace qn {

namespace {

/// The rest behind a keyword and what has to follow it.
std::optional<std::string_view> after(std::string_view text, std::string_view keyword, char sign) {
  if (!text.starts_with(keyword)) return {};
  text.remove_prefix(keyword.size());
  const std::string_view rest = trim(text);
  // A blank has to follow the keyword itself, so "letter = x" does not pass for "let".
  if (sign == ' ') return rest.size() < text.size() ? std::optional(rest) : std::nullopt;
  return rest.starts_with(sign) ? std::optional(trim(rest.substr(1))) : std::nullopt;
}

struct Clauses {
  std::string item, list, key, filter;
  std::vector<std::pair<std::string, std::string>> aliases;  // name and source
};

// "let row in rows" gives the item "row" and the list "rows"; "let i = index" gives the alias "i"
// with the source "index". Clauses of another form are passed over. A later item, key or filter
// replaces an earlier one, while aliases add up.
Clauses clausesOf(std::string_view rule) {
  Clauses clauses;
  for (std::string_view clause : split(rule, ';')) {
    clause = trim(clause);
    auto name = after(clause, "local", ' ');
    if (!name) name = after(clause, "let", ' ');
    if (name) {
      const std::string_view word = leadingName(*name), rest = trim(name->substr(word.size()));
      if (word.empty()) continue;
      if (const auto list = after(rest, "in", ' ')) {
        clauses.item = word;
        clauses.list = *list;
      } else if (const auto source = after(rest, "", '=')) {
        clauses.aliases.emplace_back(word, *source);
      }
    } else if (const auto key = after(clause, "trackBy", ':')) {
      clauses.key = *key;
    } else if (const auto filter = after(clause, "if", ':')) {
      clauses.filter = *filter;
    }
  }
  return clauses;
}

}  // namespace

void RepeatRule::name(std::vector<Value>& all, std::size_t outer, const Value& item, std::size_t position,
                      std::size_t count) const {
  all.resize(outer + Count + aliases.size());
  // Taken after the resize, which may move the storage.
  Value* own = all.data() + outer;
  own[Item] = item;
  own[Index] = position;
  own[First] = position == 0;
  own[Last] = position + 1 == count;
  // Even and odd count rows from one, as CSS does: position 0 is odd.
  own[Even] = position % 2 == 1;
  own[Odd] = position % 2 == 0;
  // An alias may point to an earlier alias, which is already filled here. A negative slot stands
  // for an unknown source.
  for (std::size_t i = 0; i < aliases.size(); ++i) own[Count + i] = aliases[i] < 0 ? Value() : own[aliases[i]];
}

std::vector<Value> RepeatRule::rowValues(std::vector<Value> values, const Value& item, std::size_t position,
                                         std::size_t count) const {
  const std::size_t outer = values.size();
  name(values, outer, item, position, count);
  const auto own = values.begin() + static_cast<std::ptrdiff_t>(outer);
  // What stays is item, index and the aliases, exactly the names that repeated() adds to inRow.
  values.erase(own + First, own + Count);
  return values;
}

Ref<PagePart> PageCompiler::repeated(const HtmlNode& node, const std::string& text, const Surroundings& around) {
  Ref<PagePart> part = new PagePart;
  part->place = placeOf(node);
  const Clauses clauses = clausesOf(collapseBlanks(text));
  if (clauses.item.empty()) return part;  // nothing to repeat

  auto rule = std::make_unique<RepeatRule>();
  Surroundings inRow = around, inRule = around;
  // The order has to be that of the slots in name(). Key and filter see all six, the row only the
  // first two and the aliases.
  std::vector<std::string> own{clauses.item, "index", "first", "last", "even", "odd"};
  inRow.rowNames.insert(inRow.rowNames.end(), own.begin(), own.begin() + 2);
  for (const auto& [name, source] : clauses.aliases) {
    // Searching backwards lets the latest of equal names win. With only the six names, "index" is
    // 2 away from rend() and gets slot 1; an unknown source gets 0 - 1 = -1.
    const auto found = std::ranges::find(own.rbegin(), own.rend(), source);
    rule->aliases.push_back(static_cast<int>(own.rend() - found) - 1);
    own.push_back(name);
    inRow.rowNames.push_back(name);
  }
  inRule.rowNames.insert(inRule.rowNames.end(), own.begin(), own.end());

  rule->names = std::make_shared<const std::vector<std::string>>(inRow.rowNames);

  const std::string context = "Attribute Error[*for]: " + text;
  // The list is evaluated outside of the rows, so it cannot use their names.
  rule->list = expression(clauses.list, context, *part, around);
  if (!clauses.key.empty()) rule->key = expression(clauses.key, context, *part, inRule);
  if (!clauses.filter.empty()) rule->filter = expression(clauses.filter, context, *part, inRule);
  HtmlNode row = node;
  std::erase_if(row.attributes,
                [](const auto& attribute) { return attribute.first == "*for" || attribute.first == "onfinished"; });
  if (const std::string* finished = node.attribute("onfinished"))
    rule->finished = statements(*finished, {}, part->place, {"self"}, {});
  rule->row = element(row, inRow);
  // A filter that was given but yielded no expression cancels the repetition; a key in that state
  // does not.
  if (rule->list && !(rule->filter == nullptr && !clauses.filter.empty())) part->repeat = std::move(rule);
  return part;
}

}  // namespace qn
