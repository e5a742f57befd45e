/*
 * Feeds layout text to the loader: first random texts, then one style name that two modules share.
 * The random test joins lines from a table into indented texts, loads them and forces layout and
 * drawing; it has no expectations of its own and passes if it gets to its end. The module test
 * loads two descriptors of one class and checks whose Row answers inside a module's code scope,
 * outside it, and after each unloading.
 */
#include <random>

#include "engine/modules/module_loader.h"
#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

/// Whatever a file holds, it gives widgets or a report.
TEST_F(ToolkitTest, NoTextBreaksTheLoader) {
  Log::the().setHook({});
  const LogLevel level = Log::the().minimumLevel();
  Log::the().setMinimumLevel(LogLevel::Fatal);
  // Some lines are harmful only together: "A < B" with "B < A" makes a circle of styles, and a
  // geometry handler that widens its own widget asks for layout again and again.
  const char* pieces[] = {"UIWidget",
                          "UITextEdit",
                          "A",
                          "B",
                          "A < UIWidget",
                          "B < A",
                          "A < B",
                          "B < B",
                          "id: a",
                          "id: b",
                          "size: 10 10",
                          "width: -5",
                          "height: 99999999999",
                          "anchors.top: prev.bottom",
                          "anchors.left: a.right",
                          "anchors.left: b.left",
                          "anchors.fill: next",
                          "anchors.centerIn: parent",
                          "anchors.right: a",
                          "layout: verticalBox",
                          "layout:",
                          "type: grid",
                          "fit-children: true",
                          "columns: -3",
                          "cell-size: 0 0",
                          "spacing: -100",
                          "$hover:",
                          "$!on on:",
                          "$",
                          "text: |",
                          "text: {a, red}",
                          "auto-fit: size",
                          "text-wrap: true",
                          "!text: self.id",
                          "!text: error()",
                          "@onSetup: self:destroy()",
                          "@onGeometryChange: self:setWidth(self:getWidth() + 1)",
                          "@onSetup: self:getParent():destroy()",
                          "color: var(x)",
                          "x: var(x)var(x)",
                          "opacity: 7",
                          "image-source: /nothing",
                          "font: none",
                          "margin: 1 2 3",
                          "margin: -90",
                          "padding: 50",
                          "children: 1",
                          "@onTextChange: self:setText(value .. 'x')",
                          "virtual-offset: 9 9",
                          ":",
                          "<",
                          "visible: false"};
  // The fixed seed gives the same 1500 texts in each run, so a failing round can be repeated.
  std::mt19937 random(3);
  for (int round = 0; round < 1500; ++round) {
    std::string text;
    std::size_t depth = 0;
    for (int line = 0; line < 14; ++line) {
      text += std::string(depth * 2, ' ') + pieces[random() % std::size(pieces)] + "\n";
      // The next line is at most one level deeper than this one, or falls back to any level above:
      // after depth 2 it is 0 to 3.
      depth = random() % (depth + 2);
    }
    if (random() % 4 == 0) LayoutLoader::the().importStyle(text);
    if (auto widget = load(text)) {
      // Layout is deferred, so asking for the size and painting are what make the passes run.
      widget->size();
      Interface::the().paint();
    }
    if (round % 20 == 0) root().destroyChildren();
  }
  Log::the().setMinimumLevel(level);
}

class RoomModule : public Module {
  OBJECT(RoomModule)
 public:
  void init() override {
    // In the module "first" this gives a Row with the text "first", which tells the test whose
    // style was used.
    LayoutLoader::the().importStyle("Row < UIWidget\n  text: " + name() + "\n");
    row = Widget::create("Row", &root());
  }
  std::string price() { return "12 gold"; }
  Ref<Widget> open() { return LayoutLoader::the().loadText("Row\n  !text: price()\n", &root(), name()); }
  Ref<Widget> row;
};

Class& RoomModule::type() {
  static Class c = Class::of<RoomModule>("RoomModule", Module::type())
                       .operation("price", &RoomModule::price)
                       .operation("open", &RoomModule::open);
  return c;
}

const ModuleDescriptor first{"first", [] { return Ref<Module>(new RoomModule); }};
const ModuleDescriptor second{"second", [] { return Ref<Module>(new RoomModule); }};

TEST_F(ToolkitTest, AModuleGetsItsOwnStylesAndNames) {
  expectLog("there is no style \"Row\"");
  auto& loader = ModuleLoader::the();
  loader.add(first, "/modules/first");
  loader.add(second, "/modules/second");
  ASSERT_TRUE(loader.load("first") && loader.load("second"));
  auto open = [&](const char* name) {
    // The scope ends only after open() has returned, so all of the loading counts as code of this
    // module.
    const CodeOwnerScope code(loader.find(name));
    return static_cast<RoomModule*>(loader.find(name))->open();
  };
  // The expression in the loaded text wins over the text of the style, and price() is found in the
  // module.
  EXPECT_EQ(open("first")->text(), "12 gold");
  {
    const CodeOwnerScope code(loader.find("first"));
    // The other module was loaded later, yet inside this scope the module's own style counts.
    EXPECT_EQ(Widget::create("Row", &root())->text(), "first");
  }
  EXPECT_EQ(Widget::create("Row", &root())->text(), "second");  // outside, the last one counts
  loader.unload("second");
  EXPECT_EQ(Widget::create("Row", &root())->text(), "first");
  loader.unload("first");
  // With both modules gone there is no Row left: create gives null and logs the message expected
  // at the top.
  EXPECT_FALSE(Widget::create("Row", &root()));
}

}  // namespace
}  // namespace qn
