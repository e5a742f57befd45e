/*
 * Tells from the text of a line which calls it makes, what kind of change it is and which function
 * surrounds it. languageOf picks one of two constant tables by the file's ending; the table
 * carries the words, the signs and the function that finds names for its language. A line goes
 * through plain first, so that the same rules fit both languages, and then to kindOf and callsOf.
 * The calls are views into the line they were found in, so that line must outlive them.
 */
#include "modules/dev_qnui/source_language.h"

#include "modules/dev_qnui/names.h"

namespace qn::dev_qnui {

namespace {

/// The first row that a line fits gives its kind. Parts are looked for in lower case; calls follow an object.
struct KindRule {
  std::string_view kind;
  Words parts, calls;
  Words quietParts, quietCalls;  // they give the kind, and do not make the line relevant
};
const KindRule kKinds[] = {
    {"text", {"settext"}, {}, {"sethtml"}},
    {"visibility", {"setvisible"}, {"show", "hide"}},
    {"enabled/state", {"setenabled"}, {}, {}, {"enable", "disable"}},
    {"checked/on", {"setchecked", "seton"}},
    {"destroy", {"destroy", "remove"}},
    {"callback", {"callback", "connect", "onclick", "onchange", "onfocus"}},
};

// A word is a run of letters, so "done" is not "do", while "end)" still counts as "end".
int countWords(std::string_view line, const Words& wanted) {
  int count = 0;
  for (std::size_t start = 0, end = 0; start < line.size(); start = end + 1) {
    for (end = start; end < line.size() && isAsciiLetter(line[end]);) ++end;
    count += static_cast<int>(std::ranges::count(wanted, line.substr(start, end - start)));
  }
  return count;
}

// "local function a.b:c(x)" gives "a.b:c", a view into the line; "x = function()" gives nothing.
std::string_view declaredInLua(std::string_view line) {
  auto parts = words(line);
  if (!parts.empty() && parts[0] == "local") parts.erase(parts.begin());
  if (parts.size() < 2 || parts[0] != "function") return {};
  const auto end = std::ranges::find_if(parts[1], [](char c) { return !isNameCharacter(c) && c != '.' && c != ':'; });
  return {parts[1].begin(), end};
}

// Keeps a stack of named functions, each with the depth of its body. One declared at depth 0 has
// 1; its "end" brings the depth back to 0, below 1, and takes it off. Inner blocks go to 2 and
// back and leave it alone.
std::vector<std::string> luaFunctionNames(const Words& lines) {
  static const Words kOpenings{"function", "repeat", "do"}, kThen{"then"}, kClosings{"end", "until"};
  std::vector<std::string> names;
  std::vector<std::pair<std::string_view, int>> open;
  int depth = 0;
  for (std::string_view line : lines) {
    if (const std::string_view declared = declaredInLua(line); !declared.empty())
      open.emplace_back(declared, depth + 1);
    // Noted before the line's own words change the depth, so the line with the closing "end" still
    // belongs to the function.
    names.emplace_back(open.empty() ? "" : open.back().first);
    // The "then" of an "elseif" goes on with a block that is already counted and has no "end" of
    // its own.
    const bool isIf = afterBlanks(line).starts_with("if ") || contains(line, " if ");
    depth += countWords(line, kOpenings) + (isIf ? countWords(line, kThen) : 0) - countWords(line, kClosings);
    depth = std::max(depth, 0);
    while (!open.empty() && open.back().second > depth) open.pop_back();
  }
  return names;
}

/// What the text before a "{" outside of functions opens.
struct Scope {
  std::string name;
  bool isFunction = false;
};

// Without a bracket, "class Cart : public Widget" gives "Cart" and "namespace qn" an empty name.
// With one, the name begins after the last blank, "&" or "*": "Class& Shop::open(int a)" gives
// "Shop::open".
Scope scopeOf(std::string_view head) {
  const std::size_t bracket = head.find('(');
  if (bracket == head.npos) {
    const auto parts = words(head);
    const auto type = std::ranges::find_if(parts, [](auto word) { return word == "class" || word == "struct"; });
    return {type == parts.end() || type + 1 == parts.end() ? "" : std::string(leadingName(type[1]))};
  }
  const std::string_view before = head.substr(0, bracket);
  if (contains(before, "= ")) return {};  // a table, or a lambda that is kept
  return {std::string(before.substr(before.find_last_of(" &*") + 1)), true};
}

/// The position of the quote that ends the literal which begins here.
std::size_t literalEnd(std::string_view line, std::size_t at) {
  if (line[at] == '\'' && at > 0 && isNameCharacter(line[at - 1])) return at;  // 10'000
  std::size_t end = at + 1;
  while (end < line.size() && line[end] != line[at]) end += line[end] == '\\' ? 2 : 1;
  return end;
}

// Outside of functions, the text since the last ";" or brace gathers in head, and scopeOf judges
// it at the next "{". Inside a function only braces count, until the depth is 0 again, so blocks
// and lambdas keep the outer name.
std::vector<std::string> cppFunctionNames(const Words& lines) {
  std::vector<std::string> names(lines.size());
  std::vector<std::string> around;  // classes; empty for other braces
  std::string function, head;
  std::size_t headLine = 0;
  int depth = 0;  // inside the function
  for (std::size_t number = 0; number < lines.size(); ++number) {
    const std::string_view line = trim(lines[number]);
    if (depth > 0) names[number] = function;
    // A macro line without a semicolon would otherwise run into the next definition, and its
    // bracket would give the name. A blank line or a label such as "public:" stops that.
    if (line.empty() || line.starts_with('#') || line.ends_with(':')) head.clear();
    if (line.starts_with('#')) continue;
    // A signature can span lines; from this first one on, they get the name once its "{" is found.
    if (trim(head).empty()) headLine = number;
    for (std::size_t at = 0; at < line.size(); ++at) {
      const char c = line[at];
      if (c == '"' || c == '\'') {
        at = literalEnd(line, at);
      } else if (depth > 0) {
        depth += (c == '{') - (c == '}');
      } else if (c == '{') {
        const Scope scope = scopeOf(std::exchange(head, {}));
        if (!scope.isFunction) {
          around.push_back(scope.name);
          continue;
        }
        function = around.empty() || around.back().empty() ? scope.name : around.back() + "::" + scope.name;
        std::fill(names.begin() + headLine, names.begin() + number + 1, function);
        depth = 1;
      } else if (c == '}' || c == ';') {
        if (c == '}' && !around.empty()) around.pop_back();
        head.clear();
      } else {
        head += c;
      }
    }
    head += ' ';
  }
  return names;
}

// There is no fieldSetter, so "=" after a field sets it. Only childById makes an alias here; a
// name that receives a descendantById is not followed.
const SourceLanguage kLua{.comment = "--",
                          .joiner = "..",
                          .call = ':',
                          .lookups = {"childById", "descendantById", "findFirst", "findWidget"},
                          .aliasLookups = {"childById"},
                          .creations = {"createWidget"},
                          .keyOpening = "[",
                          .keyClosing = "]=",
                          .functionNames = luaFunctionNames};

const SourceLanguage kCpp{.comment = "//",
                          .joiner = "+",
                          .call = '.',
                          .lookups = {"find", "childById", "descendantById", "findWidget"},
                          .aliasLookups = {"find", "childById", "descendantById", "findWidget"},
                          .creations = {"create", "createNeeded", "openModal"},
                          .keyOpening = "{",
                          .keyClosing = ",",
                          .fieldSetter = "setField",
                          .functionNames = cppFunctionNames};

}  // namespace

const SourceLanguage* languageOf(std::string_view path) {
  if (path.ends_with(".cpp") || path.ends_with(".h")) return &kCpp;
  return path.ends_with(".lua") || path.ends_with(".html") ? &kLua : nullptr;
}

// "x->find<Label>(id)" becomes "x.find(id)": from each ">(" the cut goes back to the nearest "<".
// Each table exists once, so its address tells the language.
std::string SourceLanguage::plain(std::string_view line) const {
  if (this != &kCpp) return std::string(line);
  std::string text = replaceAll(line, "->", ".");
  for (std::size_t end = text.find(">("); end != text.npos; end = text.find(">(", end + 1)) {
    const std::size_t begin = text.rfind('<', end);
    if (begin == text.npos) continue;
    text.erase(begin, end + 1 - begin);
    end = begin;
  }
  return text;
}

// Lookups and creations win at once. Otherwise the first row that fits names the line, but a later
// row can still make it relevant: "a:enable()" alone is "enabled/state" and not relevant.
SourceLanguage::Kind SourceLanguage::kindOf(std::string_view line) const {
  if (!callsOf(line, lookups).empty()) return {"lookup", true};
  if (!callsOf(line, creations).empty()) return {"creation", true};
  const std::string lower = toLower(line);
  const auto fits = [&](const Words& parts, const Words& calls) {
    return std::ranges::any_of(parts, [&](std::string_view part) { return contains(lower, part); }) ||
           std::ranges::any_of(callsOf(lower, calls),
                               [&](const Call& c) { return c.before.ends_with('.') || c.before.ends_with(call); });
  };
  Kind kind{contains(lower, "setid") ? "creation" : "", false};
  for (const KindRule& rule : kKinds) {
    const bool isRelevant = fits(rule.parts, rule.calls);
    if (kind.name.empty() && (isRelevant || fits(rule.quietParts, rule.quietCalls))) kind.name = rule.kind;
    kind.isRelevant |= isRelevant;
  }
  if (kind.name.empty()) kind.name = "dynamic/unresolved";
  return kind;
}

// Goes on when a place is part of a longer name: "price" in "priceTag, price" is at 10.
std::size_t findWholeName(std::string_view line, std::string_view name, std::size_t from) {
  for (std::size_t at = line.find(name, from); at != line.npos; at = line.find(name, at + 1)) {
    const std::size_t end = at + name.size();
    if ((at == 0 || !isNameCharacter(line[at - 1])) && (end == line.size() || !isNameCharacter(line[end]))) return at;
  }
  return line.npos;
}

// The calls come in the order of the operations, not in that of the line.
std::vector<Call> callsOf(std::string_view line, const Words& operations) {
  std::vector<Call> calls;
  for (std::string_view name : operations)
    for (std::size_t at = findWholeName(line, name); at != line.npos; at = findWholeName(line, name, at + 1))
      if (const std::string_view rest = afterBlanks(line.substr(at + name.size())); rest.starts_with('('))
        calls.push_back({line.substr(0, at), afterBlanks(rest.substr(1))});
  return calls;
}

std::string_view Call::quotedArgument() const {
  if (!arguments.starts_with('"') && !arguments.starts_with('\'')) return {};
  const std::string_view text = arguments.substr(1, arguments.find(arguments[0], 1) - 1);
  return text.substr(text.starts_with('#'));
}

// In "if a == b then c = w:childById(" the first "=" begins "==", the second has no name before
// it, and the third gives "c".
std::string_view Call::assignedName() const {
  for (std::size_t at = before.find('='); at != before.npos; at = before.find('=', at + 1))
    if (const auto name = trailingName(trim(before.substr(0, at)));
        !name.empty() && !before.substr(at).starts_with("=="))
      return name;
  return {};
}

}  // namespace qn::dev_qnui
