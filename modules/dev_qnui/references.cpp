/*
 * Searches the sources, layouts and styles for a widget's id and style name, and presents the
 * finds as plain text or as rows in a window. discoverScriptReferences lists the files once, picks
 * the layout lines that define the widget, then hands each source file in a known language to
 * scanSource and sorts what comes back. Both sorts put the widget's own module first, and the
 * output relies on that order for its roles and headings. No result is kept between calls, so each
 * call searches anew.
 */
#include "modules/dev_qnui/references.h"

#include "engine/system/files.h"
#include "modules/dev_qnui/names.h"
#include "modules/dev_qnui/source_language.h"

namespace qn::dev_qnui {

namespace {

constexpr const char *kOwnScope = "owner module", *kOtherScope = "other modules";

/// "/a/b.qnui:12" as its file and its line, which may be missing.
std::pair<std::string, std::string> splitSource(const std::string& source) {
  // Finds the last character that is not a digit. It must be a colon, so "/a/b2" comes back whole
  // with no line; an empty or all-digit text has no such character, which is tested before the
  // index is used.
  const std::size_t colon = source.find_last_not_of("0123456789");
  if (colon == source.npos || source[colon] != ':') return {source, {}};
  return {source.substr(0, colon), source.substr(colon + 1)};
}

// "/modules/game_x/y.qnui:3" and "/game_x/y.qnui:3" both give "/modules/game_x", as the short form
// lacks the leading folder. For any other source it is empty, and liesIn then holds for no file.
std::string moduleFolderOf(const std::string& source) {
  const std::string file = splitSource(source).first;
  if (file.starts_with("/modules/") || file.starts_with("/mods/")) return file.substr(0, file.rfind('/'));
  if (file.starts_with("/game_") || file.starts_with("/client_")) return "/modules" + file.substr(0, file.find('/', 1));
  return {};
}

// The added slash keeps "/modules/shop" from claiming files of "/modules/shop_extra".
bool liesIn(const std::string& file, const std::string& folder) {
  return !folder.empty() && file.starts_with(folder + "/");
}

bool isSearched(std::string_view path) {
  const std::string_view stem = path.substr(0, path.rfind('.'));
  return (languageOf(path) || path.ends_with(".qnui")) && !path.starts_with("/modules/dev_qnui/") &&
         !stem.ends_with("_test") && !stem.ends_with("_bench") && !stem.ends_with("_fuzz") &&
         !stem.ends_with("/testing");
}

/// Goes by the names alone: asking the file tree what each entry is would take as long as the whole search.
void gatherSearched(const std::string& folder, std::vector<std::string>& files) {
  // A name without a dot is taken for a folder, so a folder with a dot in its name is not entered.
  // When a listing gives nothing, the entry counts as empty and the search goes on.
  for (const std::string& name : Files::the().list(folder).value_or(std::vector<std::string>())) {
    std::string path = folder + "/" + name;
    if (!contains(name, "."))
      gatherSearched(path, files);
    else if (isSearched(path))
      files.push_back(std::move(path));
  }
}

std::vector<std::string> searchedFiles() {
  std::vector<std::string> files;
  for (const char* folder : {"/modules", "/mods", "/styles"}) gatherSearched(folder, files);
  return files;
}

bool isGiven(const std::string& name) { return !name.empty() && name != kUnknown; }

/// Empty when the line defines neither.
std::string_view definitionKind(std::string_view line, bool isTemplate, const std::string& style,
                                const std::string& id) {
  // The blank before the attribute keeps data-id="buy" from matching, and the closing quote does
  // the same for id="buyAll".
  if (isTemplate) return !id.empty() && contains(line, " id=\"" + id + '"') ? "id" : "";
  line = trim(line);
  if (!id.empty() && line.starts_with("id:") && trim(line.substr(3)) == id) return "id";
  // The "<" must follow the name directly or after blanks: for the style Card, "Card < UIWidget"
  // counts, but "CardBig < UIWidget" does not.
  return !style.empty() && line.starts_with(style) && afterBlanks(line.substr(style.size())).starts_with('<') ? "style"
                                                                                                              : "";
}

std::vector<LayoutSource> layoutSources(const std::vector<std::string>& files, std::string style, std::string id,
                                        const std::string& folder) {
  // A generic style is dropped, which leaves the id alone to search by. With neither left, the
  // test below skips every file.
  if (!isGiven(style) || isGenericStyle(style)) style.clear();
  if (!isGiven(id)) id.clear();
  std::vector<LayoutSource> sources;
  for (const std::string& file : files) {
    const bool isTemplate = file.ends_with(".html");
    if (!isTemplate && !file.ends_with(".qnui")) continue;
    const std::string text = Files::the().read(file).value_or("");
    // A cheap look at the whole text first, so that only files which mention one of the names are
    // split into lines.
    if ((id.empty() || !contains(text, id)) && (style.empty() || !contains(text, style))) continue;
    int number = 0;
    for (std::string_view line : split(text, '\n')) {
      ++number;
      if (const std::string_view kind = definitionKind(line, isTemplate, style, id); !kind.empty())
        sources.push_back({file, number, std::string(kind), liesIn(file, folder)});
    }
  }
  // False sorts before true, so negating `primary` brings the widget's own module to the front;
  // file and line then settle the order.
  std::ranges::sort(sources, {},
                    [](const LayoutSource& s) { return std::tuple(!s.primary, std::string_view(s.file), s.line); });
  return sources;
}

std::string nothingFound(const References& found) {
  return found.dynamicPossible ? "Static references not found.\nDynamic or unresolved references may exist."
                               : "No script references were found for this widget.";
}

Color confidenceColor(std::string_view confidence) {
  return Color::parse(confidence == "high" ? "#9fe09f" : confidence == "medium" ? "#f0d26a" : "#ff9d6e");
}

std::string subtitleOf(const WidgetFacts& facts, const References& found) {
  auto [file, line] = splitSource(facts.source);
  if (file == kUnknown && !found.qnuiSources.empty()) {
    file = found.qnuiSources[0].file;
    line = fmt::format("{} ({})", found.qnuiSources[0].line, found.qnuiSources[0].kind);
  }
  return fmt::format("Style: {} - {} - line {} - {}", facts.styleName, file, line.empty() ? kUnknown : line,
                     facts.path);
}

}  // namespace

std::vector<LayoutSource> scriptReferenceQnuiSources(const std::string& styleName, const std::string& id,
                                                     const std::string& preferredFolder) {
  return layoutSources(searchedFiles(), styleName, id, preferredFolder);
}

References discoverScriptReferences(const WidgetFacts& facts) {
  const std::vector<std::string> files = searchedFiles();
  const std::string folder = moduleFolderOf(facts.source);
  // Without an id, or with a warning on the widget, the text alone cannot settle the matter from
  // the start. Below, each scan is given the flag as it stands, and its answer replaces it.
  References found{.dynamicPossible = !isGiven(facts.id) || facts.warning != "none",
                   .qnuiSources = layoutSources(files, facts.styleName, facts.id, folder)};
  // The layout lines can still be found by the style, but the scripts are searched only for a
  // known id.
  if (!isGiven(facts.id)) return found;
  const std::string style = isGiven(facts.styleName) ? facts.styleName : "UIWidget";
  for (const std::string& file : files) {
    if (!languageOf(file)) continue;
    FileScan scan = scanSource(file, Files::the().read(file).value_or(""), facts.id, style, found.dynamicPossible);
    found.dynamicPossible = scan.dynamicPossible;
    for (Reference& reference : scan.references) {
      reference.scope = liesIn(file, folder) ? kOwnScope : kOtherScope;
      found.references.push_back(std::move(reference));
    }
  }
  // Sorting by scope first keeps each scope in one run, so that showReferences prints its heading
  // once. Within a scope, a lower `order` from the scan comes first.
  std::ranges::sort(found.references, {}, [](const Reference& r) {
    return std::tuple(r.scope != kOwnScope, r.order, std::string_view(r.file), r.line);
  });
  return found;
}

std::string referencesText(const WidgetFacts* facts, const References& found) {
  std::string text = "SCRIPT REFERENCES";
  if (facts && !found.qnuiSources.empty()) text += "\n\nQNUI DEFINITION\nStyle: " + facts->styleName;
  for (const LayoutSource& source : found.qnuiSources) {
    // Primary sources are sorted to the front, so a first source that is not primary means there
    // is none. Two such sources are then called "candidate context" and "style/id reuse". The
    // address tells the first one apart, which works because the loop goes by reference.
    const char* role = source.primary                     ? "primary context match"
                       : &source == &found.qnuiSources[0] ? "candidate context"
                                                          : "style/id reuse";
    text += fmt::format("\nRole: {}\nFile: {}\nLine: {}\nMatch: {}", role, source.file, source.line, source.kind);
  }
  if (found.references.empty()) text += "\n\n" + nothingFound(found);
  for (const Reference& r : found.references)
    text += fmt::format(
        "\n\nFile: {}\nFunction: {}\nLine: {}\nScope: {}\nArea: {}\nKind: {}\nConfidence: {}\nReason: {}\nContext:\n  "
        "{}",
        r.file, r.functionName, r.line, r.scope, r.area, r.kind, r.confidence, r.reason, r.context);
  return text;
}

// Expects an empty list, as rows are only added to it.
void showReferences(Widget& window, const WidgetFacts& facts, const References& found) {
  window.setText("Script References: " + facts.id);
  setTextAndTooltip(window.find("referencesSubtitle"), subtitleOf(facts, found));
  Widget& list = window.find("referencesList");
  const auto add = [&](const char* style, const std::string& text, const std::string& tooltip) {
    const Ref<Widget> label = Widget::createNeeded(style, &list);
    label->setText(text);
    label->setTooltip(tooltip);
  };
  if (found.references.empty()) add("QnuiScriptReferenceEmpty", nothingFound(found), nothingFound(found));
  const Reference* before = nullptr;
  for (const Reference& r : found.references) {
    // A heading is printed when its value differs from the row before or when a heading above it
    // was just printed; isNew carries that down from scope to area, file and function. If only the
    // function changes, one heading appears. If the area changes within the same file, the file
    // and function are named again below the new area.
    bool isNew = !before || before->scope != r.scope;
    if (isNew)
      add("QnuiScriptReferenceArea", toUpper(r.scope),
          r.scope == kOwnScope ? "References found in the module that owns the selected widget."
                               : "References found outside the owning module.");
    if ((isNew = isNew || before->area != r.area)) add("QnuiScriptReferenceArea", toUpper(r.area), r.reason);
    if ((isNew = isNew || before->file != r.file)) add("QnuiScriptReferenceFile", r.file, r.file);
    if (const std::string text = "Function: " + r.functionName; isNew || before->functionName != r.functionName)
      add("QnuiScriptReferenceFunction", text, text);
    const Ref<Widget> row = Widget::createNeeded("QnuiScriptReferenceRow", &list);
    Widget &summary = row->find("referenceSummary"), &context = row->find("referenceContext");
    summary.setText(fmt::format("[{}] line {} - {} - {}", r.confidence, r.line, r.kind, r.area));
    summary.change(&ComputedStyle::color, confidenceColor(r.confidence));
    summary.setTooltip(r.reason);
    context.setText(r.shortContext);
    context.setTooltip(r.context);
    before = &r;
  }
}

}  // namespace qn::dev_qnui
