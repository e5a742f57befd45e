/*
 * Runs template lists and search fields through whole pages: each test loads markup, acts on it
 * with keys, clicks or changed controller fields, and checks the visible text, the controller and
 * the log. Where a binding has to catch up, the test polls by calling BindingWatch's update
 * itself, so nothing depends on time. Warnings gather in the fixture's logged string, which must
 * be emptied between two checks of it in one test.
 */
#include "engine/graphics/keys.h"
#include "engine/html/html_test.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/search_field.h"

namespace qn {
namespace {

class TemplateListTest : public HtmlTest {
 protected:
  // The end is exclusive: offers(9998, 10'001) gives the ids 9998, 9999 and 10000, of which only
  // 9999 is new, being divisible by 3.
  static Value offers(int first, int end) {
    List offers;
    for (int id = first; id < end; ++id) offers.push_back(Record{{"id", id}, {"isNew", id % 3 == 0}});
    return offers;
  }
  // Looks up the widget under a point just inside the list's corner, so it tells what is in view
  // at the top, whatever the order of the row widgets.
  static std::string topText(const HtmlPage& page) {
    const Point top = findFirst(*page.root(), "list")->paddingRect().position();
    return InputRouter::widgetAt(*page.root(), top + Point(8, 10), true)->text();
  }
};

TEST_F(TemplateListTest, RowsFollowTheScrollingAtOnceAndTheSelectionGoesBothWays) {
  controller->set("offers", offers(0, 10'000));
  controller->set("chosen", 2);
  const Ref<HtmlPage> page = open(R"(<div style="width: 200px"><list style="height: 104px" *value="self.chosen">
      <div *for="let offer in self.offers; trackBy: offer.id"><span>{{offer.id}}/{{index}}</span>
        <checkbox *checked="offer.isNew" onchange="self.isTouched = true"></checkbox></div></list></div>)");
  auto& list = static_cast<ListView&>(*findFirst(*page->root(), "list"));
  EXPECT_EQ(list.selectedIndex(), 2u);
  // Ten thousand items must not mean ten thousand rows: only those near the visible part are
  // built.
  EXPECT_LT(findAll(list, "span").size(), 10u);
  list.focus();
  key(KeyEnd);
  EXPECT_EQ(topText(*page), "9995/9995");
  EXPECT_EQ(controller->field("chosen"), Value(9999));
  // Scrolling refills the checkboxes from isNew. Setting them that way must not count as a change
  // by the user, so onchange may not have run.
  EXPECT_TRUE(controller->field("isTouched").isNone());

  controller->set("offers", offers(9998, 10'001));
  BindingWatch::the().update();
  EXPECT_EQ(topText(*page), "9998/0");
  // The chosen value is the key 9999, not a position. In the new list that id stands at index 1,
  // and the selection moves there.
  EXPECT_EQ(list.selectedIndex(), 1u);
  EXPECT_EQ(logged, "");
}

TEST_F(TemplateListTest, SeesAScriptsTableChangeInPlace) {
  const Ref<HtmlPage> page = open(R"html(<div style="width: 200px">
      <list style="height: 104px"><div *for="let name in self.names">{{name}}</div></list>
      <button onclick="table.sort(self.names)">Sort</button></div><script>self.names = {"c", "b", "a"}</script>)html");
  EXPECT_EQ(topText(*page), "c");
  // Sorting leaves the controller with the same table of the same length, so only the comparison
  // of visible items can find the change.
  findFirst(*page->root(), "button")->click();
  BindingWatch::the().update();
  EXPECT_EQ(topText(*page), "a");
  EXPECT_EQ(logged, "");
}

/// As a module is: it describes what it has.
class Stash : public Object {
  OBJECT(Stash)
};
Class& Stash::type() {
  // The property "chosen" exists but is empty, which must not be reported as missing. "items"
  // builds a new list of 1000 at each read, long enough for the warning about copies.
  static Class c = Class::of<Stash>("Stash", Object::type())
                       .property("chosen", [](Stash&) { return Value(); })
                       .property("items", [](Stash&) { return std::vector<int>(1000); })
                       .operation("close", [](Stash&) {});
  return c;
}

TEST_F(TemplateListTest, TellsTheAuthorOnceWhatIsWrongWithTheController) {
  expectLog("Controller: Stash");
  const Ref<Stash> stash = make<Stash>();
  // The page is loaded twice, yet each misspelt name may be reported once. Three others must stay
  // silent: "chosen" is declared, "tab" is assigned by the page's own onchange, and "self.text" is
  // only a string.
  for (int i = 0; i < 2; ++i)
    HtmlLoader::the()
        .loadText(R"html(<div onclick="self:close() self:clsoe()"><p>{{self.chosen}} {{self.tab}} {{"self.text"}}</p>
            <p *if="self.chsoen == 1">{{self.chsoen}}</p><input onchange="self.tab = 1"></div>)html",
                  "/stash.html", stash.get(), &root())
        ->start();
  EXPECT_EQ(std::exchange(logged, {}),
            "Controller: Stash | stash.html:2: the controller has no \"chsoen\".\n"
            "Controller: Stash | stash.html:1: the controller has no \"clsoe\".\n");

  HtmlLoader::the().loadText(R"(<list><div *for="let i in self.items"></div></list>)", "/a.html", stash.get(), &root());
  // Twenty polls go well past the fifth copy, which shows that the warning is not repeated.
  for (int i = 0; i < 20; ++i) BindingWatch::the().update();
  EXPECT_EQ(logged,
            "Controller: Stash | a.html:1: self.items is made anew twenty times a second: keep it as a Value.\n");
}

TEST_F(TemplateListTest, ASearchFieldKeepsWhatIsTypedToItself) {
  const Ref<HtmlPage> page = open(R"(<div style="width: 200px"><input type="search" *value="self.search"></div>)");
  auto& field = static_cast<SearchField&>(*findFirst(*page->root(), "input"));
  std::vector<int> passed;
  connect(nullptr, page->root()->keyDown, [&](Widget&, int key, int) { passed.push_back(key); });
  click(field.rect().center());
  type(" \xC4w");
  key(KeyF1);
  // The typed letter stays in the field, while a key that types nothing, such as F1, still reaches
  // the page.
  EXPECT_THAT(passed, testing::Not(testing::Contains('W')));
  EXPECT_THAT(passed, testing::Contains(KeyF1));
  // Case, the leading space and the umlaut do not count in a search, but the letters do: "w" does
  // not find "v".
  EXPECT_TRUE(matchesSearch("K\xE4Wer", controller->field("search").text()));
  EXPECT_TRUE(matchesSearch("Kawer", field.text()));
  EXPECT_FALSE(matchesSearch("Kaver", field.text()));

  click(field.find("clearButton").rect().center());
  EXPECT_EQ(controller->field("search"), Value(""));
  // Clearing the field leaves it the one being written in; hiding the page ends that.
  EXPECT_EQ(SearchField::writtenIn(), &field);
  page->root()->hide();
  EXPECT_EQ(SearchField::writtenIn(), nullptr);
}

}  // namespace
}  // namespace qn
