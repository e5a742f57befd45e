#include "engine/toolkit/library/tree_view.h"

#include "engine/toolkit/toolkit_test.h"

namespace qn {
namespace {

class TreeViewTest : public ToolkitTest {
 protected:
  TreeViewTest() {
    LayoutLoader::the().importStyle(R"(
EntryButton < UIWidget
  height: 20
  UIWidget
    id: Icon
  UIWidget
    id: Title
  UIWidget
    id: Arrow
TreeCategory < UIWidget
  height: 20
  EntryButton
    id: Button
TreeSubCategory < UIWidget
  height: 20
  EntryButton
    id: Button
SubCategoryContainer < UIWidget
  visible: false
  layout:
    type: verticalBox
    fit-children: true
)");
    content = load("UIWidget\n  UIWidget\n    id: news\n  UIWidget\n    id: boss\n  UIWidget\n    id: bug\n");
    for (const Ref<Widget>& page : content->children()) page->hide();
    tree = make<TreeView>();
    root().addChild(tree);
    tree->setup(nullptr, content.get());
  }
  void fill() {
    tree->createFromArray({item("News", "news"),
                           {.text = "Monsters",
                            .callback = say("Monsters"),
                            .flags = {{"kind", 3}},
                            .subCategories = {item("Boss", "boss"), item("Bug", "bug")}},
                           {.text = "Boss rooms", .subCategories = {item("North", "news"), item("South", "bug")}}});
  }
  TreeItem item(const std::string& text, const std::string& page) {
    return {.text = text, .callback = say(text), .content = page};
  }
  std::function<void()> say(const std::string& text) {
    return [this, text] { heard += text + " "; };
  }
  Widget* entry(const std::string& category, const std::string& sub = {}) {
    Widget* found = tree->findCategoryByName(category);
    return sub.empty() ? found : tree->findSubCategoryByName(found, sub);
  }
  std::string takeHeard() { return std::exchange(heard, {}); }
  /// The entries that can be seen, and the pages.
  std::string seen() const {
    std::string texts;
    for (Widget* category : tree->categories()) {
      if (category->isVisible()) texts += category->find("Title").text() + " ";
      for (Widget* sub : tree->subCategories(category))
        if (sub->isVisible()) texts += "- " + sub->find("Title").text() + " ";
    }
    for (const Ref<Widget>& page : content->children())
      if (page->isShown()) texts += "| " + page->id();
    return texts;
  }

  Ref<Widget> content;
  Ref<TreeView> tree;
  std::string heard;
};

TEST_F(TreeViewTest, ChoosingAnEntryOpensItAndShowsItsContent) {
  fill();
  EXPECT_EQ(seen(), "News Monsters Boss rooms ");
  entry("News")->find("Button").click();
  EXPECT_EQ(seen(), "News Monsters Boss rooms | news");
  entry("Monsters")->find("Button").click();
  EXPECT_EQ(seen(), "News Monsters - Boss - Bug Boss rooms ");
  entry("Monsters", "Bug")->find("Button").click();
  EXPECT_EQ(seen(), "News Monsters - Boss - Bug Boss rooms | bug");
  EXPECT_FALSE(entry("Monsters")->find("Button").isChecked());
  tree->selectCategory(entry("Boss rooms"));
  EXPECT_EQ(seen(), "News Monsters Boss rooms - North - South ");
  tree->selectCategory(entry("Boss rooms"));
  EXPECT_EQ(seen(), "News Monsters Boss rooms ");
  EXPECT_EQ(takeHeard(), "News Monsters Bug ");
  tree->setAutoSelectFirstSubCategory(true);
  tree->selectCategory(entry("Monsters"));
  EXPECT_EQ(takeHeard(), "Monsters Boss ");
  EXPECT_EQ(seen(), "News Monsters - Boss - Bug Boss rooms | boss");
}

TEST_F(TreeViewTest, EntriesOfOneTitleHaveIdsOfTheirOwn) {
  for (int i = 0; i < 3; ++i) tree->addCategory({.text = "Daily Quests"});
  tree->addCategory({.text = "Button"});
  std::string ids;
  for (Widget* category : tree->categories()) ids += category->id() + " ";
  EXPECT_EQ(ids, "Daily_Quests Daily_Quests_2 Daily_Quests_3 Button_2 ");
}

TEST_F(TreeViewTest, FiltersShowWhatMatchesAndItsCategory) {
  fill();
  tree->filterByText("BOSS");
  tree->selectCategory(entry("Monsters"));
  EXPECT_EQ(seen(), "Monsters - Boss Boss rooms ");
  tree->selectCategory(entry("Boss rooms"));
  EXPECT_EQ(seen(), "Monsters Boss rooms - North - South ");
  tree->filterByFlag("kind", "3");  // a text is no number
  EXPECT_EQ(seen(), "");
  tree->filterByText("");
  tree->filterByFlag("kind", 3, true);
  EXPECT_EQ(seen(), "Monsters ");
  tree->addFlag(entry("News"), "kind", false);  // it is there now
  tree->filterByFlag("kind");
  EXPECT_EQ(seen(), "News Monsters ");
  tree->clearFilters();
  EXPECT_EQ(seen(), "News Monsters Boss rooms ");
}

TEST_F(TreeViewTest, EntriesMoveAndGo) {
  fill();
  EXPECT_TRUE(tree->repositionCategory(entry("Boss rooms"), -1));
  EXPECT_TRUE(tree->repositionSubCategory(entry("Monsters", "Boss"), 99));
  EXPECT_EQ(tree->children()[0].get(), entry("Boss rooms"));
  tree->openCategory(entry("Monsters"));
  EXPECT_EQ(seen(), "Boss rooms News Monsters - Bug - Boss ");
  tree->selectSubCategory(entry("Monsters", "Boss"));
  EXPECT_TRUE(tree->removeCategoryOrSubCategory("Monsters", "Boss"));
  EXPECT_EQ(tree->selectedSubCategory(), nullptr);
  EXPECT_TRUE(tree->removeCategoryOrSubCategory("Monsters", "Bug"));
  EXPECT_FALSE(entry("Monsters")->find("Arrow").isShown());
  EXPECT_FALSE(tree->removeCategoryOrSubCategory("Monsters", "Bug"));
  Widget& added = tree->addCategoryOrSubCategory("Maps", "Depths", {.callback = say("Depths")}, 0);
  EXPECT_EQ(&tree->addCategoryOrSubCategory("Maps", "Depths", {.callback = say("deeper")}), &added);
  takeHeard();
  tree->selectSubCategory(&added);
  EXPECT_EQ(takeHeard(), "deeper ");

  // A page that goes with its entry is never shown again.
  Ref<Widget> page = make<Widget>();
  content->addChild(page);
  tree->addCategory({.text = "Page", .content = Value(page.get())});
  tree->selectCategory(entry("Page"));
  EXPECT_TRUE(tree->removeCategoryOrSubCategory("Page", "", true));
  EXPECT_TRUE(page->isDestroyed());
  tree->selectCategory(entry("News"));
  tree->clearCategories();
  EXPECT_EQ(seen(), "");
}

TEST_F(TreeViewTest, ScriptsFindEntriesByTheirTitles) {
  fill();
  tree->call("addCategoryOrSubCategory", List{"Maps", "Depths", "bug", toCallable(say("Depths")), Value(), 1});
  tree->call("setCategoryAutoSelectFirstSubCategory", List{Value(entry("Maps")), true});
  EXPECT_EQ(tree->call("findAndSelectSubCategoryByName", List{"Maps", "North"}), Value(false));
  EXPECT_EQ(tree->call("findAndSelectSubCategoryByName", List{"Boss rooms", "South"}), Value(true));
  tree->selectCategory(entry("Maps"));
  EXPECT_EQ(seen(), "News Monsters Boss rooms Maps - Depths | bug");
  EXPECT_EQ(takeHeard(), "South Depths ");
}

}  // namespace
}  // namespace qn
