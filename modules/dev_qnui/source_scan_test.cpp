/*
 * Gives scanSource short texts in both languages and compares what it finds, written out as one
 * string, with the expected one. The aliases, the order of the rules and the names of functions
 * are thus checked together through the one public call, without reading a file.
 */
#include "modules/dev_qnui/source_scan.h"

#include <gtest/gtest.h>

namespace qn::dev_qnui {
namespace {

TEST(SourceScan, ClassifiesLines) {
  struct Case {
    // found lists each reference as its line, then area, kind and confidence; it is empty when
    // nothing may be found.
    const char *file, *text, *id, *style, *found;
  };
  // Lines left out matter as much as those found: in the third case "b:hide()" is missing, because
  // in Lua descendantById makes no alias.
  const Case cases[] = {
      {"a.lua", "x = 'price' .. n -- price", "price", "Label", ""},
      {"a.lua", "w.price:setText(1)", "price", "Label", "1 direct runtime id/text/medium"},
      {"a.lua", "local a = w:childById('price')\na:hide()\nlocal b = w:descendantById('price')\nb:hide()", "price",
       "Label", "1 direct runtime id/lookup/high 2 direct runtime id/visibility/high 3 direct runtime id/lookup/high"},
      {"a.lua", "row = createWidget('Slot')\nrow.item:show()\nitem = 1\ncreateWidget('Item')", "item", "Item",
       "2 contextual runtime/visibility/high 3 text/token match/text/token match/low 4 style reuse/style reuse/low"},
      {"a.lua", "health:setText(1)\nhealth = 1", "healthBar1", "Label",
       "1 unresolved match/dynamic/unresolved/dynamic/unresolved"},
      {"a.lua", "widget:setText(1)", "widget12", "Label", ""},
      {"a.cpp", "x_ = &ui().find<Label>(\"price\");\nx_->setText(t);\nfind(\"price\" + n);", "price", "Label",
       "1 direct runtime id/lookup/high 2 direct runtime id/text/high"},
      {"a.cpp", "findWidget(\"#price\");\n  {\"price\", 3},", "price", "Label",
       "1 direct runtime id/lookup/high 2 metadata mapping/metadata/high"},
      {"a.cpp", "auto r = Widget::create<Row>(\"Slot\", p);\nr->setField(\"a\", 1);\nr->find(\"b\");\nr->destroy();",
       "s1", "Slot",
       "1 creation/creation/high 2 runtime attribute/dynamic/unresolved/high 3 child lookup/lookup/high "
       "4 mutation/destroy/high"},
  };
  for (const Case& c : cases) {
    std::vector<std::string> found;
    for (const Reference& r : scanSource(c.file, c.text, c.id, c.style).references)
      found.push_back(fmt::format("{} {}/{}/{}", r.line, r.area, r.kind, r.confidence));
    EXPECT_EQ(join(found, " "), c.found) << c.text;
  }
}

TEST(SourceScan, NamesTheEnclosingDefinition) {
  // The id stands in six lines. The second of them is inside a signature that spans two lines, and
  // the third has closing braces in quotes, which must not end Shop::open. The last comes after
  // the class and is outside again.
  const char* text = R"(namespace qn {
const char* kIds[] = {"buy"};
LISTED(shop, Shop)

Class& Shop::open(int a,
                  const char* id = "buy") {
  if (a == '}' || text == "}") { on([] { find("buy"); }); }
  find("buy");
}
class Cart : public Widget {
  OBJECT(Cart)
 public:
  void add() { find("buy"); }
};
const char* last = "buy";
})";
  std::vector<std::string> names;
  for (const Reference& r : scanSource("a.h", text, "buy", "Button").references) names.push_back(r.functionName);
  EXPECT_EQ(join(names, ", "), "module scope, Shop::open, Shop::open, Shop::open, Cart::add, module scope");
}

}  // namespace
}  // namespace qn::dev_qnui
