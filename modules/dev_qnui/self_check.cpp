/*
 * Tries the parser and its edits, the naming of new screens, the finding of nodes, the inspector
 * and the reference search, and returns a description of what failed; an empty list means that all
 * checks held. runSelfCheck passes one collector and one Stage through the groups in turn. A
 * failed check is noted and the run goes on, while an exception ends the remaining groups and is
 * noted as a failure itself. Some checks read the spell list's module and a loaded window style,
 * so the file tree and the layouts must be ready before the call.
 */
#include "modules/dev_qnui/self_check.h"

#include "engine/system/files.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/corelib/keybind/hotkey.h"
#include "modules/dev_qnui/drag.h"
#include "modules/dev_qnui/layout_files.h"
#include "modules/dev_qnui/names.h"
#include "modules/dev_qnui/references.h"

namespace qn::dev_qnui {

namespace {

// The text names the fault, not the expectation, since it is kept only when the check fails.
struct Checks {
  void operator()(bool holds, const char* what) {
    if (!holds) failed.emplace_back(what);
  }
  std::vector<std::string> failed;
};

// The details matter to the checks: the three blanks before 20 show whether untouched lines keep
// their spacing, and "Button" inside the @onClick block looks like a widget but must not become
// one. Pieces that the checks replace, such as "20\n" or "code\n", may occur only once, because
// replaceAll would change the other places as well.
const std::string kSample = R"(// A comment
Card < UIWidget
  height: 10

MainWindow
  id: sample

  Label
    id: first
    height:   20

  UIWidget
    id: second
    layout:
      type: verticalBox
    @onClick: |
      Button
      # still code
)";

void checkParser(Checks& check) {
  const Qnml sample = Qnml::parse(kSample);
  const Nodes children = widgetChildren(needed(sample.root()));
  check(sample.serialize() == kSample, "writing back changes the text");
  check(sample.root()->tag == "MainWindow" && sample.styleDefs().size() == 1, "main widget or style not recognised");
  check(children.size() == 2 && widgetChildren(*children[1]).empty(), "a block's content was taken for widgets");
  // at() throws if a child is missing, which the caller records; the check above only notes a
  // wrong count and does not stop.
  const MarkupNode &first = *children.at(0), &second = *children.at(1);
  // Whether the edit puts one piece of the sample in the place of another, and changes nothing else.
  const auto turns = [&](std::string_view from, std::string_view to, auto edit) {
    Qnml edited = sample;
    return !edit(edited) && edited.serialize() == replaceAll(kSample, from, to);
  };
  check(turns("height:   20", "height: 30", [&](Qnml& d) { return d.setProperty(first, "height", "30"); }),
        "changing a property touches other lines");
  check(turns("code\n", "code\n    width: 5\n", [&](Qnml& d) { return d.setProperty(second, "width", "5"); }),
        "a new property does not follow the block");
  check(
      turns("    layout:\n      type: verticalBox\n", "", [&](Qnml& d) { return d.removeProperty(second, "layout"); }),
      "removing a property does not take exactly its lines");
  check(Qnml(sample).setProperty(second, "@onClick", "x").has_value(), "a block was overwritten");
  check(turns("code\n", "code\n\n  Button\n    id: b\n    anchors.top: prev.bottom\n",
              [&](Qnml& d) {
                return d.addChildWidget(sample.root(), "Button", "b", {{"anchors.top", "prev.bottom"}});
              }),
        "a child of the main widget is misplaced");
  // Label is indented by 2, so its child goes to 4. Its properties already count as children,
  // hence the blank line.
  check(turns("20\n", "20\n\n    Button\n", [&](Qnml& d) { return d.addChildWidget(&first, "Button", "", {}); }),
        "a child of a child is misplaced");
  // The piece starts with the blank line above Label; the one below stays and parts the id from
  // the next widget.
  check(turns("\n  Label\n    id: first\n    height:   20\n", "", [&](Qnml& d) { return d.removeNode(&first); }),
        "removing a widget does not take exactly its block");
  check(!Qnml::parse("Card < UIWidget\n  height: 1\n").root(), "a style library has a main widget");
}

void checkNewScreens(Checks& check) {
  check(screenIdFromPath("/game_idle/idle_panel.qnui") == "idlepanel" &&
            screenIdFromPath("/x/MyWindow.qnui") == "MyWindow",
        "a screen's id does not follow its file");
  // Underscores are dropped from the file's name, so this one leaves nothing to use.
  check(screenIdFromPath("/x/__.qnui") == "newScreen" && screenIdFromPath("") == "newScreen", "no id to fall back on");
  const Qnml screen = Qnml::parse(Qnml::skeleton("MainWindow", "newScreen", "newScreen"));
  check(screen.root() && idOf(*screen.root()) == "newScreen", "the skeleton does not parse");
}

void checkIdentity(Checks& check) {
  const Qnml sample = Qnml::parse(kSample);
  const auto isSameIn = [&](const std::string& text) {
    const NodeRef first{{0}};
    return sameNodeIdentity(resolveRef(sample, first), resolveRef(Qnml::parse(text), first));
  };
  // A reference counts children and not lines, so a blank line at the top must not matter. In the
  // swapped file below, place 0 holds the UIWidget in place of the Label.
  check(isSameIn("\n" + kSample), "a widget is lost when lines move");
  check(!isSameIn("MainWindow\n  UIWidget\n    id: second\n  Label\n    id: first\n"),
        "a reordered file goes unnoticed");
  check(!isSameIn(replaceAll(kSample, "first", "other")), "another id goes unnoticed");
}

void checkGuards(Checks& check, const Stage& stage) {
  // Nothing has been opened on this stage yet, and the checks depend on that.
  check(!Drag::begin(nullptr, nullptr, {}, false), "a drag starts without a widget");
  const Mapping mapping = stage.nodeForWidget(root());
  check(!mapping.node && !mapping.document && mapping.error == "preview is closed", "a closed stage maps a widget");
}

void checkInspector(Checks& check, const Stage& stage) {
  const Ref<Widget> panel = make<Widget>(), button = Widget::createNeeded("UIButton", panel.get());
  panel->setId("panel");
  button->setId("closeButton");
  button->setRect({143, 69, 32, 20});
  // Four different numbers, so that a mixed-up side would show in the details below.
  button->setMargin({1, 2, 3, 4});
  const auto facts = factsOf(button.get(), stage);
  check(summaryText(facts).starts_with("QNUI Runtime Widget\nClass: UIButton\nId: closeButton\n"
                                       "Path: root > panel > closeButton\nRect: x=143 y=69 w=32 h=20\n"),
        "the summary is wrong");
  check(contains(detailsText(facts), "Margins: top=1 right=2 bottom=3 left=4\nAnchors: none"), "the details are wrong");
  const auto sections = sectionsOf(facts.value());
  check(sections.size() == 4 && sections[0].title == "IDENTITY" && sections[3].title == "SOURCE", "wrong sections");
  // The button covers x from 143 and y from 69, at 32 by 20, so (150, 70) lies just inside its
  // corner and (1, 1) outside.
  check(findGlobalWidgetAt(*panel, {150, 70}) == button.get() && !findGlobalWidgetAt(*panel, {1, 1}), "wrong hit test");
  panel->destroy();
  // The Ref still holds the button after its panel is destroyed, so it can be asked about at all.
  check(!factsOf(button.get(), stage), "a destroyed widget is described");
  check(KeyPair{"Ctrl+Alt+I", "F8"}.has("F8") && !KeyPair{"F8", ""}.has("Ctrl+Alt+I"),
        "the inspector's keys are misread");

  const Rect viewport{0, 0, 800, 600}, widget{390, 290, 20, 20};
  // The right edge is 388 + 400 = 788 and the lower one 208 + 380 = 588, both 12 short of the
  // viewport: the lower right corner, well below the cursor at y = 100.
  check(chooseInspectorPanelRect({400, 100}, widget, viewport) == Rect{388, 208, 400, 380},
        "the panel takes a wrong corner");
  // With the cursor near each corner in turn, the choice has to move away from it every time.
  for (const Point cursor : {Point{20, 20}, {780, 20}, {20, 580}, {780, 580}})
    check(isInspectorPanelRectValid(chooseInspectorPanelRect(cursor, widget, viewport), cursor, {}, viewport),
          "the panel leaves the viewport or lies under the cursor");
}

void checkFinder(Checks& check) {
  const auto areasIn = [](const char* file, const char* text, const char* id, const char* style) {
    std::string areas;
    for (const Reference& r : scanSource(file, text, id, style).references)
      areas += r.functionName + ": " + r.area + "; ";
    return areas;
  };
  // The id stands only in the last line, outside the function, so the createWidget line can be
  // tied to the widget just by its style "Row". The areas are expected in the order of the lines.
  check(areasIn("a.lua",
                "function fill(key)\n  local row = g_widgets.createWidget('Row', list)\n  row:childById(key)\n"
                "  row.price = 1\nend\n['widget7'] = 1,",
                "widget7", "Row") ==
            "fill: creation; fill: dynamic child mapping; fill: runtime attribute; module scope: metadata mapping; ",
        "a script's lines are misread");
  check(areasIn("a.cpp", "void Shop::open() {\n  auto& ok = ui->find<Button>(\"buy\");\n  ok.hide();  // buy\n}", "buy",
                "Button") == "Shop::open: direct runtime id; Shop::open: direct runtime id; ",
        "C++ lines are misread");

  // The source puts the widget in /modules/game_spelllist, which is what makes the layout line
  // there a primary one.
  WidgetFacts facts{.id = "spellList", .styleName = "ListView", .source = "/modules/game_spelllist/spelllist.qnui:1"};
  const References found = discoverScriptReferences(facts);
  check(!found.qnuiSources.empty() && found.qnuiSources[0].primary, "the spell list's layout line is not found");
  // The C++ sources need not lie in the file tree at run time, so their check is made only where
  // they do.
  if (Files::the().exists("/modules/game_spelllist/spell_list.cpp"))
    check(!found.references.empty() && found.references[0].functionName.starts_with("SpellList::"),
          "the spell list's code is not found");
  // The same widget without its id: the search returns before it scans a script, and has to say
  // that references may exist all the same.
  facts.id = kUnknown;
  const References nameless = discoverScriptReferences(facts);
  check(nameless.references.empty() && nameless.dynamicPossible, "a widget without id is searched for");
  check(!LayoutLoader::the().styleClass("QnuiScriptReferencesWindow").empty(), "the references have no window");
}

}  // namespace

std::vector<std::string> runSelfCheck(StatusLine& status) {
  Checks check;
  Stage stage(status);
  try {
    checkParser(check);
    checkNewScreens(check);
    checkIdentity(check);
    checkGuards(check, stage);
    checkInspector(check, stage);
    checkFinder(check);
  } catch (const std::exception& failure) {
    check(false, failure.what());
  }
  // Comes after the try block, so it is made even when a group has thrown. The path must turn up
  // in the caller's status line, which the stage shares.
  const std::string missing = "/dev_qnui/no-such-file.qnui";
  check(!stage.readDocument(missing) && !stage.document() && contains(status.text(), missing),
        "a missing file is not reported");
  return check.failed;
}

}  // namespace qn::dev_qnui
