/*
 * Tests pages from their markup to the widgets. A test typically sets fields of a controller,
 * opens a template, then changes fields or acts as the player, and compares widgets, fields and
 * the log. A changed field reaches the widgets when look() updates the BindingWatch, so that call
 * stands between a change and its check. Faults in a template are logged and not thrown; many
 * tests therefore expect an empty log, and those that provoke a report announce it with
 * expectLog().
 */
#include "engine/html/foreign_markup.h"
#include "engine/html/html_test.h"
#include "engine/toolkit/library/combo_box.h"

namespace qn {
namespace {

/// An item of a list, as modules have them.
class Task : public Object {
  OBJECT(Task)
 public:
  Task(int id, std::string name) : id_(id), name_(std::move(name)) {}
  int id_;
  std::string name_;
  bool isOpen_ = true;
};
// The id can only be read by a template, the other two can be written as well. Setting a member
// directly sends no signal, so a page has to notice the change by itself.
Class& Task::type() {
  static Class c =
      Class::of<Task>("Task", Object::type())
          .property("id", [](Task& task) { return task.id_; })
          .property(
              "name", [](Task& task) { return task.name_; },
              [](Task& task, std::string name) { task.name_ = std::move(name); })
          .property(
              "isOpen", [](Task& task) { return task.isOpen_; }, [](Task& task, bool on) { task.isOpen_ = on; });
  return c;
}

class HtmlPageTest : public HtmlTest {
 protected:
  // The list holds references to the same tasks, so a test may change a task afterwards without
  // setting the list again.
  void setTasks(const std::vector<Ref<Task>>& tasks) { controller->set("tasks", toValue(tasks)); }
  static void look() { BindingWatch::the().update(); }
  // Joins the texts of all matches with ";", so that one comparison covers their number, their
  // order and their words: "0 Rat;1 Wolf;".
  static std::string shown(const Widget& in, std::string_view selector) {
    std::string all;
    for (Widget* widget : findAll(in, selector)) all += widget->text() + ";";
    return all;
  }
};

TEST_F(HtmlPageTest, FollowsTheControllersFields) {
  controller->set("kills", 3);
  controller->set("isReady", false);
  controller->set("share", "50%");
  // With kills at 3 the text gives 3 * 2 + 1 = 7, the input 3 * 20 = 60 and its maximum 3 * 100 =
  // 300.
  const Ref<HtmlPage> page = open(R"(<div style="width: 200px"><p id="text">{{self.kills}} of {{self.kills * 2 + 1}}</p>
      <div id="bar" *width="self.share" *background-color="self.kills > 5 and '#00ff00' or '#ff0000'" style="height: 5px"></div>
      <button id="claim" *enabled="self.isReady">Claim</button>
      <input id="most" type="number" *value="self.kills * 20" *max="self.kills * 100">
      <p id="hint" *if="not self.isReady">Not yet</p><p *if="self.isLate">Late</p><p id="below">Below</p></div>
      <script>self.started = self.kills + 1</script>)");
  // open() has already started the page, so the script has run: 3 + 1.
  EXPECT_EQ(controller->field("started"), Value(4));
  EXPECT_EQ(textOf(*page, "#text"), "3 of 7");
  // 50% of the 200 pixels around it.
  EXPECT_EQ(place(*page, "#bar").width, 100);
  EXPECT_EQ(findFirst(*page->root(), "#most")->get("value"), Value(60));
  EXPECT_EQ(findFirst(*page->root(), "#most")->get("maximum"), Value(300));
  EXPECT_FALSE(findFirst(*page->root(), "#claim")->isEnabled());
  // Taken while the hint still shows, to compare with once it is gone.
  const int below = place(*page, "#below").y;
  EXPECT_FALSE(findFirst(*page->root(), "Late")->isVisible());  // a field that nobody has set is no reason to show it

  controller->set("kills", 6);
  controller->set("isReady", true);
  controller->set("share", "0%");
  look();
  EXPECT_EQ(place(*page, "#bar").width, 0);
  // A plain number means pixels: 30 gives a width of 30, where "30%" would give 60.
  controller->set("share", 30);
  look();
  EXPECT_EQ(textOf(*page, "#text"), "6 of 13");
  EXPECT_EQ(place(*page, "#bar").width, 30);
  // 6 is more than 5, so the expression now chooses the green.
  EXPECT_EQ(findFirst(*page->root(), "#bar")->looks().background, (Color{0, 255, 0}));
  EXPECT_TRUE(findFirst(*page->root(), "#claim")->isEnabled());
  EXPECT_LT(place(*page, "#below").y, below);  // the hint gives up its room
  EXPECT_EQ(logged, "");
}

TEST_F(HtmlPageTest, CarriesThePlayersChangesBack) {
  controller->set("name", "Ada");
  controller->set("isSure", false);
  controller->set("level", "2");
  controller->set("easy", "Easy");
  // Covers what can be written back: a text, a checkbox, a checkbox through its label, and a
  // choice. "not self.isSure" is an expression and no field, so nothing can be written to it.
  const Ref<HtmlPage> page = open(R"(<div><input id="name" *value="self.name" onchange="self.heard = self.name">
      <checkbox id="sure" *checked="self.isSure">Sure</checkbox> <label id="label" for="sure">Really</label>
      <checkbox id="unsure" *checked="not self.isSure">Not sure</checkbox>
      <select id="level" *value="self.level" onchange="self.chosen = event.data">
        <option value="1">{{self.easy}} one</option><option value="2">Hard</option></select></div>)");
  EXPECT_TRUE(controller->field("chosen").isNone());  // what it begins with is no change
  // The field holds the option's value, "2", while the box shows the option's text.
  EXPECT_EQ(textOf(*page, "#level"), "Hard");
  findFirst(*page->root(), "#name")->setText("Eve");
  EXPECT_EQ(controller->field("name").text(), "Eve");
  EXPECT_EQ(controller->field("heard").text(), "Ada");  // the handler sees what was there before
  click(findFirst(*page->root(), "#sure")->rect().center());
  EXPECT_TRUE(controller->field("isSure").flag());
  // The label passes its click on to the checkbox, which turns it off again.
  click(findFirst(*page->root(), "#label")->rect().center());
  EXPECT_FALSE(controller->field("isSure").flag());
  look();
  // The expression is true before and after this click. The look has to check the box again
  // although its value has not changed.
  click(findFirst(*page->root(), "#unsure")->rect().center());  // the controller does not care
  look();
  EXPECT_TRUE(findFirst(*page->root(), "#unsure")->isChecked());
  // The option's text was made from self.easy. Its value "1" reaches the controller twice, through
  // the event's data and through the binding.
  page->root()->find<ComboBox>("level").setCurrentIndex(0);
  EXPECT_EQ(textOf(*page, "#level"), "Easy one");
  EXPECT_EQ(controller->field("chosen").text(), "1");
  EXPECT_EQ(controller->field("level").text(), "1");
  // The last look saw "2" as well, so the field alone shows no difference. The binding must still
  // put the widget right.
  controller->set("level", "2");  // not taken after all
  controller->set("name", "Bob");
  look();
  EXPECT_EQ(textOf(*page, "#level"), "Hard");
  EXPECT_EQ(textOf(*page, "#name"), "Bob");
  EXPECT_EQ(logged, "");
}

TEST_F(HtmlPageTest, FieldsKnowOfEachOther) {
  // The two inputs have different parents, which may each remember a focused child. The radios
  // form two groups by their names.
  const Ref<HtmlPage> page = open(R"(<div><div><input id="a"></div><div><input id="b"></div>
      <radio id="one" name="kind" checked>1</radio><radio id="two" name="kind">2</radio>
      <radio id="other" name="other">3</radio></div>)");
  auto field = [&](const char* selector) { return findFirst(*page->root(), selector); };
  EXPECT_FALSE(field("#a")->isFocused());
  click(field("#a")->rect().center());
  click(field("#b")->rect().center());
  // What is typed must arrive in the second field alone.
  type("x");
  EXPECT_FALSE(field("#a")->isFocused());
  EXPECT_EQ(field("#b")->text(), "x");

  click(field("#other")->rect().center());
  click(field("#two")->rect().center());
  // A second click on a chosen radio must not turn it off.
  click(field("#two")->rect().center());
  EXPECT_TRUE(field("#two")->isChecked() && field("#other")->isChecked() && !field("#one")->isChecked());
  // Checked by code and not by a click, which has to clear the others of its group too.
  field("#one")->setChecked(true);
  EXPECT_FALSE(field("#two")->isChecked());
  EXPECT_EQ(logged, "");
}

TEST_F(HtmlPageTest, KeepsARowForEachItem) {
  std::vector<Ref<Task>> tasks{make<Task>(1, "Rat"), make<Task>(2, "Wolf"), make<Task>(3, "Bear")};
  setTasks(tasks);
  controller->set("built", 0);
  // "trackBy" tells which row belongs to which item, "if" leaves items out, and "place" is the
  // item's index in the whole list.
  const Ref<HtmlPage> page = open(R"(<div><p>Tasks</p>
      <div class="task" *for="let task in self.tasks; let place = index; trackBy: task.id; if: task.isOpen"
           onclick="self.clicked = task.name" onfinished="self.built = self.built + 1">
        <span class="name">{{place}} {{task.name}}</span></div><p>End</p></div>)");
  Widget& all = *page->root();
  EXPECT_EQ(shown(all, ".name"), "0 Rat;1 Wolf;2 Bear;");
  const std::vector<Widget*> rows = findAll(all, ".task");
  // Kept to prove later that these very widgets are still in use and were not made anew.
  const Weak<Widget> first(rows[0]), last(rows[2]);
  // The click lands on the inner span and has to reach the handler of the row around it.
  click(findAll(all, ".name")[1]->rect().center());
  EXPECT_EQ(controller->field("clicked").text(), "Wolf");

  tasks[1]->isOpen_ = false;  // filtered out; the places still count it
  tasks[2]->name_ = "Cave bear";
  look();
  EXPECT_EQ(shown(all, ".name"), "0 Rat;2 Cave bear;");
  // The bear's row has moved up to second place and is the same widget as before.
  EXPECT_EQ(findAll(all, ".task")[1], last.get());

  std::swap(tasks[0], tasks[2]);  // the rows stay, and show the items at their places
  tasks.push_back(make<Task>(4, "Dragon"));
  setTasks(tasks);
  look();
  EXPECT_EQ(shown(all, ".name"), "0 Cave bear;2 Rat;3 Dragon;");
  EXPECT_EQ(findAll(all, ".task")[0], first.get());
  // The handler must take the item that the row shows now, not the one it was made for.
  click(findAll(all, ".name")[0]->rect().center());
  EXPECT_EQ(controller->field("clicked").text(), "Cave bear");
  EXPECT_EQ(shownItem(*first.get()), Value(tasks[0]));
  // The row for the dragon was inserted before the paragraph that follows the list.
  EXPECT_EQ(all.children().back()->text(), "End");

  controller->set("tasks", Value());
  look();
  EXPECT_EQ(findAll(all, ".task").size(), 3u);  // until a list comes back
  EXPECT_EQ(controller->field("built"), Value(3));
  // An empty list is an answer, unlike none at all: now the rows go.
  setTasks({});
  look();
  EXPECT_FALSE(findFirst(all, ".task"));
  EXPECT_EQ(logged, "");
}

TEST_F(HtmlPageTest, RowsInsideOfRowsKnowBoth) {
  controller->set("groups",
                  List{Record{{"name", "A"}, {"items", List{1, 2}}}, Record{{"name", "B"}, {"items", List{3}}}});
  // The inner "index" hides the outer one, which stays reachable as "g". "01 A2" is group 0, item
  // 1, the name A and the value 2.
  const Ref<HtmlPage> page = open(R"(<div><div *for="let group in self.groups; let g = index">
      <p *for="let item in group.items">{{g}}{{index}} {{group.name}}{{item}}</p></div></div>)");
  EXPECT_EQ(shown(*page->root(), "p"), "00 A1;01 A2;10 B3;");
  // The row of group B, as the second child.
  Widget* row = page->root()->children()[1].get();
  const Ref<Widget> added =
      page->append("<div><i *for='let item in group.items'>{{group.name}}{{item}}{{g}}</i></div>", *row);
  // Group B, its item 3, and g as 1: the added markup knows the names of the row it was put into.
  EXPECT_EQ(shown(*added, "i"), "B31;");  // as if it had stood there
  // One group fewer and more items in the one that stays. The value 5 comes twice and gets two
  // rows.
  controller->set("groups", List{Record{{"name", "C"}, {"items", List{1, 5, 5}}}});
  look();
  EXPECT_EQ(shown(*page->root(), "p"), "00 C1;01 C5;02 C5;");
  EXPECT_EQ(logged, "");
}

TEST_F(HtmlPageTest, HiddenPartsWaitUntilTheyAreSeen) {
  controller->set("isOpen", false);
  const Ref<HtmlPage> page =
      open(R"(<div><div *visible="self.isOpen"><p id="who">{{self.chosen.name}}</p></div></div>)");
  // self.chosen is not set, so working out its name would have left a report. An empty log shows
  // that the text was not evaluated.
  EXPECT_EQ(logged, "");  // there is nobody to name yet
  controller->set("chosen", Record{{"name", "Ferumbras"}});
  controller->set("isOpen", true);
  look();
  EXPECT_EQ(textOf(*page, "#who"), "Ferumbras");
}

TEST_F(HtmlPageTest, AForeignPageShowsSomePicturesAndNotThousands) {
  // 500 paragraphs with a different picture in each, so that no two can count as one.
  std::string markup;
  for (int i = 0; i < 500; ++i) markup += fmt::format("<p><img src='http://a.example/{}.png'></p>", i);
  const HtmlNode page = parseForeignHtml(markup);
  // A paragraph whose picture was left out has no children.
  const auto hasPicture = [](const HtmlNode& line) { return !line.children.empty(); };
  EXPECT_EQ(std::ranges::count_if(page.children, hasPicture), 32);
}

TEST_F(HtmlPageTest, ForeignTextsStayTexts) {
  // Holds markup, a binding and several notations for colors and formats. All of it has to be
  // shown letter for letter.
  const std::string evil = "<b onclick=\"self.hit=1\">x</b> {{self.hit}} {red, #ff0000} %s [color=#ff0000]y[/color]";
  controller->set("name", evil);
  // The one function of the controller that links in foreign markup may reach; it notes the number
  // it was given.
  controller->set("openContentLink", toCallable([](Object& self, int number) { self.set("opened", number); }));
  const Ref<HtmlPage> page =
      open(R"(<div><p id="a">{{self.name}}</p><p id="b" *text="self.name" *tooltip="self.name"></p>
      <div id="content"></div></div>)");
  EXPECT_EQ(textOf(*page, "#a"), evil);
  EXPECT_EQ(textOf(*page, "#b"), evil);
  EXPECT_EQ(findFirst(*page->root(), "#b")->field("tooltip").text(), evil);

  Widget& content = *findFirst(*page->root(), "#content");
  // Tries a script, a handler, bindings, a repeat and two links, and ends inside an open table.
  page->show(R"html(<script>self.hit = 1</script><p onclick="self.hit = 2" *text="self.name">{{self.name}}</p>
      <x-window id="a" *for="let a in self.b">kept</x-window><p><a href="self:openContentLink(7)">more</a>
      <a id="bad" href="self.hit = 3">less</a></p><table><tr><td>open)html",
             content);
  // Clicks everything there is, so that any handler that had been kept would set "hit".
  for (Widget* widget : findAll(content, ":node-all")) click(widget->rect().center());
  EXPECT_TRUE(controller->field("hit").isNone());
  // The link that calls openContentLink with a number works, while the one with other code has
  // left "hit" unset.
  EXPECT_EQ(controller->field("opened"), Value(7));
  EXPECT_EQ(content.children()[0]->text(), "{{self.name}}");
  // A panel that no template has made, so show() has to turn it into an element first.
  const Ref<Widget> panel = Widget::create("Panel", page->root());
  page->show("<p>said</p>", *panel);
  EXPECT_GT(panel->height(), panel->children()[0]->height());
  EXPECT_EQ(logged, "");
  // Names in angle brackets that are no known tags stay readable as text, but the "o:p" tags
  // vanish around their content.
  page->show("<Mira> asks:\njoin <Guild of X>? <o:p>yes</o:p>", content);
  EXPECT_EQ(content.children()[0]->text(), "<Mira> asks:\njoin <Guild of X>? yes");
  // The comma shows the markup first and gives the height after that, so heights can be compared
  // in lines.
  const auto heightOf = [&](const char* markup) { return page->show(markup, content), content.height(); };
  // In a message without paragraphs a line break in the text begins a new line.
  EXPECT_EQ(heightOf("1 < 2\n<b>3</b> > 2"), 2 * heightOf("1"));
  // Between paragraphs it adds nothing.
  EXPECT_EQ(heightOf("<p>1</p>\n<p>2</p>"), heightOf("<p>1</p><p>2</p>"));
  // A "br" with a line break right after it counts once: three lines, not four.
  EXPECT_EQ(heightOf("1<br>\n2\n3"), 3 * heightOf("1"));
  EXPECT_EQ(heightOf("<b>\n1<br>\n2\n</b>\n<!-- 3 -->\n<br>4"), 3 * heightOf("1"));
  EXPECT_EQ(heightOf("<p>1\n2</p>\n3\n4"), heightOf("<p>1</p>3<br>4"));
  // 30,000 angle brackets are above the limit of parseHtml, and the 9,000 nested elements below
  // are under it but far too deep.
  std::string angles(30'000, '<'), deep;  // and nothing brings it down
  page->show(angles += "b>", content);
  for (int i = 0; i < 9000; ++i) deep += "<div>";
  page->show(deep + "deep", content);
  deep.clear();
  // 40 times three tags, and a "tbody" that HTML adds to each table, nest 160 levels deep.
  for (int i = 0; i < 40; ++i) deep += "<table><tr><td>";
  page->show(deep + "deep", content);
  EXPECT_GT(content.height(), 0);
}

TEST_F(HtmlPageTest, ReportsWhatIsBrokenAndGoesOn) {
  for (const char* part : {"test.html", "[Script runtime error]"}) expectLog(part);
  controller->set("kills", 3);
  // Each of the first three paragraphs or buttons is broken in its own way, and the last paragraph
  // must work all the same.
  const Ref<HtmlPage> page = open(R"html(<style>p:hover { opacity: much }</style><div>
      <p id="bad" *text="self.kills +">x</p>
      <p id="worse">{{self.nobody.name}}</p>
      <button id="press" onclick="error('oops')" onfly="1">Press</button>
      <p id="open">{{self.kills</p><p id="good">{{self.kills}}</p></div>)html");
  ASSERT_TRUE(page);
  EXPECT_EQ(textOf(*page, "#good"), "3");
  // Braces that are not closed are no binding and stay as text.
  EXPECT_EQ(textOf(*page, "#open"), "{{self.kills");
  EXPECT_THAT(logged, testing::HasSubstr("test.html:2"));
  EXPECT_THAT(logged, testing::HasSubstr("\nAttribute Error[*text]: self.kills +\nWidget[#bad]:\n\n<p id=\"bad\""));
  EXPECT_THAT(logged, testing::HasSubstr("[Script runtime error]\nErro: "));
  EXPECT_THAT(logged, testing::HasSubstr("press Event onfly does not exist."));
  // The broken bindings are still there. A further look must not report them again.
  logged.clear();
  look();
  EXPECT_EQ(logged, "");  // once is enough
  click(findFirst(*page->root(), "#press")->rect().center());
  EXPECT_THAT(logged, testing::HasSubstr("Event Error[onclick]: error('oops')\nWidget[#press]:"));
  logged.clear();
  // A page with nothing to show gives none, and the reason names the file.
  EXPECT_FALSE(open("<!-- nothing -->"));
  EXPECT_THAT(Widget::failure(), testing::HasSubstr("/test.html"));
}

TEST_F(HtmlPageTest, EndsWithItsRoot) {
  // Lets earlier tests' bindings go first, so that the count below starts clean.
  look();
  const std::size_t before = BindingWatch::the().size();
  // The reference that open() returns ends with this statement, so from here on the root alone
  // keeps the page alive.
  Weak<HtmlPage> page(open("<div><p ondestroy='self.ended = 1'>{{self.name}}</p></div>"));
  ASSERT_TRUE(page);
  // One binding for the text; the "ondestroy" handler is not watched.
  EXPECT_EQ(BindingWatch::the().size(), before + 1);
  page->root()->destroy();
  look();
  EXPECT_FALSE(page);
  // The handler still reached the controller while the page was ending.
  EXPECT_EQ(controller->field("ended"), Value(1));
  EXPECT_EQ(BindingWatch::the().size(), before);
}

TEST_F(HtmlPageTest, RulesFindTheirElements) {
  expectLog("/test.html:4: ");
  const Ref<HtmlPage> page = open(R"(<style>
      :root { --mark: #010203 }
      .a .b { color: #111111 }  .a > .b { color: #222222 }  #c { color: var(--mark) }  p, .x { color: #333333 }
      .row:hover { background: #444444; color: #555555 }  [data=one] { opacity: 0.5 }  .a:hover .b { color: red }  .a > { color: red }  @media print { p { color: red } }
      .late { width: 33px }  i { color: #444444 !important
    </style><div><div class="a"><div><p class="b" id="1">t</p></div><p class="b" id="2">t</p></div>
      <p id="c" class="b">t</p><p id="3" data="one"> t </p><i id="4" style="color: red">Say (it)</i><div class="row" id="r"><p id="in">t</p><div><span id="deep">t</span></div></div></div>)");
  Widget& all = *page->root();
  auto color = [&](const char* id) { return findFirst(all, std::string("#") + id)->looks().color.text(); };
  // Two classes weigh more than the later rule for "p".
  EXPECT_EQ(color("1"), "#111111ff");
  // Both class rules match with equal weight, so the later one wins.
  EXPECT_EQ(color("2"), "#222222ff");
  // An id outweighs classes and tags, and the variable comes from ":root".
  EXPECT_EQ(color("c"), "#010203ff");
  EXPECT_EQ(color("3"), "#333333ff");
  EXPECT_EQ(findFirst(all, "#3")->looks().opacity, 0.5);
  InputRouter::the().moveMouse(findFirst(all, "#in")->rect().center());
  EXPECT_EQ(findFirst(all, "#r")->looks().background, Color::parse("#444444"));
  // The paragraph has a color of its own, while the span two levels down has none and takes that
  // of the row under the mouse.
  EXPECT_EQ(color("in"), "#333333ff");
  EXPECT_EQ(color("deep"), "#555555ff");
  // Rules of the template also hold for markup that is added later, and a script in it runs at
  // once.
  EXPECT_EQ(page->append("<div class='late'><script>self.late = 1</script></div>", all)->width(), 33);
  EXPECT_EQ(controller->field("late"), Value(1));
  // "!important" wins over the element's own style, even though its rule is still open where the
  // style sheet ends.
  EXPECT_EQ(color("4"), "#444444ff");
  // No selector matches this, so the element is found by its text.
  EXPECT_EQ(findFirst(all, "Say (it)")->id(), "4");
  EXPECT_THAT(logged, testing::HasSubstr("test.html:4: .a:hover .b"));
  EXPECT_THAT(logged, testing::HasSubstr("test.html:4: .a >: nothing stands behind"));
}

}  // namespace
}  // namespace qn
