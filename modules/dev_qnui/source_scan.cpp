/*
 * Finds the lines of one source text that concern a widget of a given id and style, and says for
 * each why and how surely. scanSource cuts the comments and takes a Scanner twice over the lines:
 * collectAliases learns which variables hold the widget or a possible parent, then classify puts a
 * line that passes a quick search under the first rule that fits. The Area of that rule picks the
 * fixed texts from kAreas. Classifying adds aliases too, so the lines must be taken in order.
 */
#include "modules/dev_qnui/source_scan.h"

#include <cstring>
#include <map>
#include <set>

#include "modules/dev_qnui/names.h"
#include "modules/dev_qnui/source_language.h"

namespace qn::dev_qnui {

namespace {

constexpr std::size_t kContextLength = 110;
constexpr std::string_view kGenericStyles[] = {"Item", "UIWidget", "Panel", "UILabel", "UIButton", "UIProgressBar"};
// Compared with the id in lower case. A bare name from this list is only a text match, unless a
// known parent stands before it.
constexpr std::string_view kGenericIds[] = {
    "button", "child", "content", "data",  "description", "icon",   "image",     "info", "item",
    "label",  "list",  "name",    "panel", "parent",      "row",    "separator", "slot", "status",
    "text",   "time",  "title",   "type",  "value",       "widget", "window"};
// With digits after them these are too common for a partial match, so "widget12" gets none.
constexpr std::string_view kNumberedIds[] = {"widget", "child", "item", "button", "label", "window", "panel"};
constexpr const char* kDynamic = "dynamic/unresolved";

/// In the order of Area. Without a kind, it is that of the line.
struct AreaFacts {
  const char *name, *confidence, *kind, *reason;
};
constexpr AreaFacts kAreas[] = {
    {"contextual runtime", "high", nullptr, "The generic child id is accessed through the parent alias "},
    {"direct runtime id", "high", nullptr, "The selected runtime id or a confirmed alias appears here."},
    {"creation", "high", "creation", "Created with the selected QNUI style."},
    {"child lookup", "high", "lookup", "The selected QNUI style owns this child lookup."},
    {"dynamic child mapping", kDynamic, kDynamic, "The child id is supplied by a runtime expression."},
    {"runtime attribute", "high", kDynamic, "A script field is assigned directly on the selected widget."},
    {"metadata mapping", "high", "metadata", "The selected id is used as a data or tooltip table key."},
    {"style reuse", "low", "style reuse",
     "The style is reused, but this line does not identify the selected instance."},
    {"mutation", "high", nullptr, "The selected QNUI style instance is mutated here."},
    {"text/token match", "low", "text/token match",
     "The generic id appears as a variable, table field, or text token without widget context."},
    {"unresolved match", kDynamic, kDynamic, "Only a partial identifier match was found."},
};

/// The beginning of an id that is enough for a partial match, in lower case; empty when none is.
std::string partialIdOf(const std::string& id) {
  const std::string_view word = std::string_view(id).substr(0, id.find_last_not_of("0123456789") + 1);
  // "healthBar1" has ten characters, of which six tenths are kept: "health". An id of six would
  // keep three, so the least is four.
  if (id.size() < 6 || (word != id && std::ranges::count(kNumberedIds, word))) return {};
  return toLower(id.substr(0, std::max<std::size_t>(4, id.size() * 6 / 10)));
}

// The searches that run over all sources.

bool holds(std::string_view text, std::string_view part) {
  // memmem finds an empty part in any text, so that is ruled out first.
  return !part.empty() && ::memmem(text.data(), text.size(), part.data(), part.size());
}

/// A style counts only in quotes; without them, "Button" is in nearly every file.
bool holdsQuoted(std::string_view text, std::string_view part) {
  // Starts at 1, since a quote must stand before the part. The closing quote is not checked:
  // "Slot" is also found in "SlotBig", and isQuoted decides later.
  for (std::size_t at = text.find(part, 1); at != text.npos; at = text.find(part, at + 1))
    if (text[at - 1] == '"' || text[at - 1] == '\'') return true;
  return false;
}

// Jumps to the first letter in either case and compares the rest in place, which spares a lowered
// copy of the text. In ASCII, 0x20 is the bit by which "A" and "a" differ.
bool holdsInAnyCase(std::string_view text, std::string_view lowerPart) {
  if (lowerPart.empty()) return false;
  for (const char first : {lowerPart[0], toUpper(lowerPart.substr(0, 1))[0]})
    for (std::size_t at = text.find(first); at != text.npos && at + lowerPart.size() <= text.size();
         at = text.find(first, at + 1)) {
      std::size_t same = 1;
      while (same < lowerPart.size() && (text[at + same] | 0x20) == (lowerPart[same] | 0x20)) ++same;
      if (same == lowerPart.size()) return true;
    }
  return false;
}

// What is known of the widget's names within one file. collectAliases must run before classify.
// The language, the id and the style are held by reference and must outlive the scanner.
class Scanner {
 public:
  Scanner(const SourceLanguage& language, const std::string& id, const std::string& styleName)
      : language_(language),
        id_(id),
        style_(styleName),
        partialId_(partialIdOf(id)),
        isGenericId_(std::ranges::count(kGenericIds, toLower(id))) {}

  bool mayConcern(std::string_view text) const {
    return holds(text, id_) || holdsQuoted(text, style_) || holdsInAnyCase(text, partialId_);
  }
  // A line such as "a:hide()" shows neither id nor style and is found only through a variable that
  // holds the widget.
  bool mayUseAlias(std::string_view line) const {
    return !aliasIn(line, idAliases_).empty() || !widgetAliasIn(line).empty();
  }

  /// The first pass.
  void collectAliases(const Words& lines) {
    // Judged only after the last line: with a generic style such as "Panel", a variable counts
    // only if it also gets the id, and its setId may come later than its creation.
    std::set<std::string> created;
    for (std::string_view written : lines) {
      // plain copies the line, so lines that can hold neither call are passed over first.
      if (!holds(written, "setId") &&
          std::ranges::none_of(language_.creations, [&](auto word) { return holds(written, word); }))
        continue;
      const std::string line = language_.plain(written);
      for (const Call& call : callsOf(line, {"setId"}))
        if (call.quotedArgument() == id_ && exactness(line) != Match::None) insert(idAliases_, receiverOf(call));
      for (const Call& call : callsOf(line, language_.creations)) {
        const std::string name(call.assignedName()), style(call.quotedArgument());
        if (isQuoted(line, style_)) insert(created, name);
        // After "row = createWidget('Slot')", "row.item:show()" can be told from any other "item".
        // A later creation into the same name replaces the style.
        if (!name.empty() && !style.empty() && !isGenericStyle(style)) parentAliases_[name] = style;
      }
    }
    for (const std::string& name : created)
      if (!isGenericStyle(style_) || idAliases_.contains(name)) widgetAliases_.insert(name);
  }

  struct Finding {
    Area area;
    std::string detail = {};  // ends the reason
    bool isBareName = false;
  };

  /// The second pass.
  std::optional<Finding> classify(std::string_view line, bool isRelevant) {
    const Match match = exactness(line);
    const bool hasIdAlias = !aliasIn(line, idAliases_).empty();
    const std::string_view widgetAlias = widgetAliasIn(line);
    // The name that receives the lookup is an alias for the lines that follow, whichever rule
    // below returns: after "a = w:childById('price')", "a:hide()" is a direct reference.
    if (match == Match::Quoted)
      for (const Call& call : callsOf(line, language_.aliasLookups))
        if (call.quotedArgument() == id_) insert(idAliases_, call.assignedName());

    // The first rule that fits wins, so the order matters. The parent must be asked before the
    // generic id, or "row.item:show()" would be a mere text match.
    if (isTableKey(line)) return Finding{Area::Metadata};
    if (const auto* parent = parentAliasIn(line))
      return Finding{Area::Contextual, fmt::format("\"{}\" ({}).", parent->first, parent->second)};
    const bool createsStyle = isQuoted(line, style_) && !callsOf(line, language_.creations).empty();
    // Must come before Creation, which would claim high confidence for a style that many widgets
    // share.
    if (createsStyle && isGenericStyle(style_) && widgetAlias.empty()) return Finding{Area::StyleReuse};
    if (isGenericId_ && match == Match::Name) return Finding{Area::Token};
    if (createsStyle) return Finding{Area::Creation};
    // A bare name without an alias to support it is marked, and scanSource then gives "medium"
    // instead of "high".
    if (match != Match::None || hasIdAlias) return Finding{Area::DirectId, {}, match == Match::Name && !hasIdAlias};
    if (!widgetAlias.empty()) {
      if (const auto lookups = callsOf(line, language_.lookups); !lookups.empty()) {
        const bool isQuoted = std::ranges::any_of(lookups, [](const Call& c) { return !c.quotedArgument().empty(); });
        return Finding{isQuoted ? Area::ChildLookup : Area::DynamicChild};
      }
      if (setsField(line, widgetAlias)) return Finding{Area::Attribute};
      if (isRelevant) return Finding{Area::Mutation};
    }
    // A partial match needs a relevant line: for "healthBar1", "health:setText(1)" is listed and
    // "health = 1" is not.
    if (isRelevant && holdsInAnyCase(line, partialId_)) return Finding{Area::Unresolved};
    return std::nullopt;
  }

  // The whole argument must be one name: "find(id)" fits, but "find('a')" and "find(id, 1)" do
  // not.
  bool looksUpByName(std::string_view line) const {
    return std::ranges::any_of(callsOf(line, language_.lookups), [](const Call& call) {
      const std::size_t length = leadingName(call.arguments).size();
      return length > 0 && afterBlanks(call.arguments.substr(length)).starts_with(')');
    });
  }

 private:
  enum class Match { None, Name, Quoted };

  // An empty alias would be found as a whole name in any line that begins with a blank.
  static void insert(std::set<std::string>& names, std::string_view name) {
    if (!name.empty()) names.emplace(name);
  }
  static bool isQuoted(std::string_view line, const std::string& text) {
    return contains(line, '"' + text + '"') || contains(line, '\'' + text + '\'');
  }
  static std::string_view aliasIn(std::string_view line, const std::set<std::string>& names) {
    const auto found =
        std::ranges::find_if(names, [&](const auto& name) { return findWholeName(line, name) != line.npos; });
    return found == names.end() ? std::string_view() : *found;
  }
  std::string_view widgetAliasIn(std::string_view line) const { return aliasIn(line, widgetAliases_); }

  std::string_view receiverOf(const Call& call) const {
    const std::string_view before = trim(call.before);
    return before.ends_with(language_.call) ? trailingName(trim(before.substr(0, before.size() - 1))) : "";
  }

  // A joiner after the closing quote makes the text the start of a longer id, so "'price' .. n"
  // does not match "price". Without quotes, the id counts only if all of it is a name.
  Match exactness(std::string_view line) const {
    if (!holds(line, id_)) return Match::None;
    for (const std::string& quoted : {'\'' + id_ + '\'', '"' + id_ + '"', "'#" + id_ + '\'', "\"#" + id_ + '"'})
      if (const std::size_t at = line.find(quoted); at != line.npos)
        return afterBlanks(line.substr(at + quoted.size())).starts_with(language_.joiner) ? Match::None : Match::Quoted;
    return leadingName(id_) == id_ && findWholeName(line, id_) != line.npos ? Match::Name : Match::None;
  }

  // "['price'] = 3" is compared as "["price"]=3", so one pattern fits different spacing and
  // quotes. The id loses its blanks as well, or one that has them could not match.
  bool isTableKey(std::string_view line) const {
    if (!afterBlanks(line).starts_with(language_.keyOpening)) return false;
    const std::string tight = replaceAll(replaceAll(trim(line), " ", ""), "'", "\"");
    return tight.starts_with(
        fmt::format("{}\"{}\"{}", language_.keyOpening, replaceAll(id_, " ", ""), language_.keyClosing));
  }

  /// Of "row.item:", where the id is generic.
  const std::pair<const std::string, std::string>* parentAliasIn(std::string_view line) const {
    if (!isGenericId_) return nullptr;
    for (const auto& alias : parentAliases_) {
      const std::string member = alias.first + "." + id_;
      const std::size_t at = findWholeName(line, member);
      // The member must be used further: "row.item:show()" fits and "row.item = 1" does not.
      const std::string_view rest = at == line.npos ? "" : afterBlanks(line.substr(at + member.size()));
      if (rest.starts_with(':') || rest.starts_with('.')) return &alias;
    }
    return nullptr;
  }

  // In Lua "a.x = 1" sets a field and "a.x == 1" does not; in C++ the member must be setField.
  // Later places are tried too, as in "b = a; a.x = 1".
  bool setsField(std::string_view line, std::string_view alias) const {
    for (std::size_t at = findWholeName(line, alias); at != line.npos; at = findWholeName(line, alias, at + 1)) {
      if (!line.substr(at + alias.size()).starts_with('.')) continue;
      const std::string_view member = line.substr(at + alias.size() + 1), name = leadingName(member);
      const std::string_view rest = afterBlanks(member.substr(name.size()));
      if (language_.fieldSetter.empty() ? rest.starts_with('=') && !rest.starts_with("==")
                                        : name == language_.fieldSetter)
        return true;
    }
    return false;
  }

  const SourceLanguage& language_;
  const std::string &id_, &style_, partialId_;
  const bool isGenericId_;
  std::set<std::string> idAliases_, widgetAliases_;
  std::map<std::string, std::string> parentAliases_;  // with their styles
};

}  // namespace

bool isGenericStyle(std::string_view styleName) { return std::ranges::count(kGenericStyles, styleName); }

FileScan scanSource(const std::string& file, std::string_view text, const std::string& id, const std::string& styleName,
                    bool isKnownDynamic) {
  const SourceLanguage* language = languageOf(file);
  FileScan scan{.dynamicPossible = isKnownDynamic};
  if (!language || id.empty()) return scan;
  Scanner scanner(*language, id, styleName);
  // A text without id, style or partial id can be dropped only when the dynamic question is
  // settled; otherwise its lines must still be searched for lookups by a variable.
  if (isKnownDynamic && !scanner.mayConcern(text)) return scan;

  Words lines = split(text, '\n');
  // Lines are shortened but not removed, so the index plus one stays the line's number in the
  // file.
  for (std::string_view& line : lines) line = line.substr(0, line.find(language->comment));
  scanner.collectAliases(lines);
  std::vector<std::string> functions;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const bool mayConcern = scanner.mayConcern(lines[i]) || scanner.mayUseAlias(lines[i]);
    if (!mayConcern && scan.dynamicPossible) continue;
    // In a template, this is where the widget is defined.
    if (file.ends_with(".html") && contains(lines[i], " id=\"" + id + '"')) continue;
    const std::string line = language->plain(lines[i]);
    const auto kind = mayConcern ? language->kindOf(line) : SourceLanguage::Kind();
    const auto finding = mayConcern ? scanner.classify(line, kind.isRelevant) : std::nullopt;
    if (!finding) {
      scan.dynamicPossible |= scanner.looksUpByName(line);
      continue;
    }
    scan.dynamicPossible |= finding->area == Area::DynamicChild || finding->area == Area::Unresolved;
    // This needs a pass over the whole file, so it waits for the first reference and is then kept.
    if (functions.empty()) functions = language->functionNames(lines);
    const AreaFacts& area = kAreas[static_cast<int>(finding->area)];
    const std::string context(trim(lines[i]));
    std::string shortContext = context;
    // 107 characters and three dots make up the 110.
    if (context.size() > kContextLength) shortContext.erase(kContextLength - 3).append("...");
    scan.references.push_back(
        {.file = file,
         .line = static_cast<int>(i) + 1,
         .functionName = functions[i].empty() ? "module scope" : functions[i],
         .kind = std::string(area.kind ? area.kind : kind.name),
         .confidence = finding->isBareName ? "medium" : area.confidence,
         .area = area.name,
         .context = context,
         .shortContext = shortContext,
         .reason = area.reason + finding->detail,
         .order = finding->area});
  }
  return scan;
}

}  // namespace qn::dev_qnui
