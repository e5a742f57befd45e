#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/game/session.h"
#include "engine/html/binding_watch.h"
#include "engine/things/thing_types.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/interface.h"
#include "engine/view/classes.h"
#include "engine/view/creature_view.h"
#include "engine/view/item_view.h"
#include "modules/modulelib/controller.h"
#include "modules/module_test.h"

namespace qn::game_npctrade {
namespace {

// One row of the trade list, with the fields that the template reads from an entry. A null ptr is
// allowed and leaves the row without an item.
struct SampleOffer {
  Ref<Item> ptr;
  std::string name;
  int price = 0;
  double weight = 0;
};
// Makes the fields known by name, so a field added above must be added here too before the
// template can read it.
DESCRIBE(SampleOffer, ptr, name, price, weight)

struct SampleKeyword {
  int id;
  std::string text;
};
DESCRIBE(SampleKeyword, id, text)

/// Stands in for the module: what the window asks of it, with something to show.
class SampleTrader : public Controller {
  // unloadHtml is made public below, because the tests close the window themselves.
  OBJECT(SampleTrader)
 public:
  using Controller::unloadHtml;
  Widget& open() {
    // As the loader would, which knows the module's folder.
    return loadHtml("/modules/game_npctrade/templates/game_npctrader.html");
  }
  // The clip is 32 pixels wide and starts at (id + 1) * 32, so id -1 gives "0 0 32 32" and id 8
  // gives "288 0 32 32".
  std::string iconClip(int id) const { return std::to_string((id + 1) * 32) + " 0 32 32"; }
  // Collects the clicked words, each with a semicolon, so a word that came twice would show.
  void say(std::string word) { said += word + ";"; }
  // Serves the operations that the template names but these tests do not look into.
  void ignore() {}

  std::vector<SampleOffer> offers;
  // The ids run from -1, the lowest that iconClip can place, and their gap from 0 to 6 shows that
  // they are no positions in the list.
  std::vector<SampleKeyword> keywords{{-1, "sail"}, {0, "trade"}, {6, "yes"}, {7, "no"}, {8, "bye"}};
  // Tags and braces in the name must appear as they are, neither read as markup nor filled in as a
  // binding.
  std::string npc = "Obi <b>the</b> {{smith}}", said;
  int amount = 12;
  bool isTrading = true;
};
// Has to offer the names that the template uses, so a new binding there needs a line here. Just
// amount can also be written. The total price follows it, 12 * 15 = 180 at the start, while the
// weight is a fixed text that fits 12 pieces of 3 oz.
Class& SampleTrader::type() {
  static Class c = Class::of<SampleTrader>("SampleTrader", Controller::type())
                       .property("creatureName", [](SampleTrader& t) { return t.npc; })
                       .property("widthConsole", [](SampleTrader& t) { return t.isTrading ? 640 : 395; })
                       .property("isTradeOpen", [](SampleTrader& t) { return t.isTrading; })
                       .property("chatMode", [](SampleTrader&) { return std::string("Chat On"); })
                       .property("buttons", [](SampleTrader& t) { return t.keywords; })
                       .property("tradeItems", [](SampleTrader& t) { return t.offers; })
                       .property(
                           "amount", [](SampleTrader& t) { return t.amount; },
                           [](SampleTrader& t, int amount) { t.amount = amount; })
                       .property("totalPrice", [](SampleTrader& t) { return t.amount * 15; })
                       .property("totalWeight", [](SampleTrader&) { return std::string("36.00"); })
                       .operation("getIconClip", &SampleTrader::iconClip)
                       .operation("onConsoleTextClicked", &SampleTrader::say)
                       .operation("clearSearch", &SampleTrader::ignore)
                       .operation("executeTrade", &SampleTrader::ignore)
                       .operation("filterTradeList", &SampleTrader::ignore)
                       .operation("onAmountScrollBarChange", &SampleTrader::ignore)
                       .operation("onCloseNpcTrade", &SampleTrader::ignore)
                       .operation("onConsoleKeyPress", &SampleTrader::ignore)
                       .operation("onOptionsClick", &SampleTrader::ignore)
                       .operation("setTradeMode", &SampleTrader::ignore)
                       .operation("toggleChatMode", &SampleTrader::ignore)
                       .operation("onTradeListRendered", [](SampleTrader&) {})
                       .operation("onAmountInputChange", [](SampleTrader&, Value) {});
  return c;
}

class NpcWindowTest : public ModuleTest {
 protected:
  NpcWindowTest() {
    load({});
    root().setSize({1000, 640});
    trader = make<SampleTrader>();
    for (const char* name : {"Sword", "Plate armour", "Torch", "Rope", "Shovel", "Health potion", "Backpack", "Bread"})
      trader->offers.push_back({nullptr, name, 15, 3});
  }

  // A missing widget gives a text of its own, so the comparison fails with a readable message
  // instead of a crash.
  static std::string textOf(Widget* widget) { return widget ? widget->text() : "(nothing)"; }
  Ref<SampleTrader> trader;
};

TEST_F(NpcWindowTest, ShowsWhatTheNpcSaysAndSells) {
  Widget& window = trader->open();
  EXPECT_EQ(textOf(trader->findWidget("h2")), trader->npc);
  ASSERT_EQ(trader->findWidgets(".offer").size(), 8u);
  // Nothing has been chosen yet, so this is the label of the first offer that the search meets.
  EXPECT_EQ(textOf(trader->findWidget("#infoLabel")), "15 gold, 3 oz");
  const std::vector<Widget*> keywords = trader->findWidgets(".keyword");
  ASSERT_EQ(keywords.size(), 5u);
  // The click goes through the input router at the middle of the word, so the test also covers the
  // layout and the way from the mouse to the operation.
  const Point bye = keywords[4]->rect().center();
  InputRouter::the().pressMouse(bye, MouseButton::Left);
  InputRouter::the().releaseMouse(bye, MouseButton::Left);
  EXPECT_EQ(trader->said, "bye;");

  const int wide = window.width();
  trader->isTrading = false;
  // The field was changed behind the template's back, so the bindings must be brought up to date
  // before the widgets are read.
  BindingWatch::the().update();
  EXPECT_FALSE(trader->findWidget(".trade")->isVisible());
  // The console shrinks from 640 to 395, and the window has to give up the same 245 pixels.
  EXPECT_EQ(window.width(), wide - 245);
  trader->unloadHtml();
  EXPECT_FALSE(trader->findWidget(".offer"));
}

/// To look at it after a change: PICTURES=folder modules-test --gtest_filter=NpcWindowTest.IsSeen
TEST_F(NpcWindowTest, IsSeen) {
  const TemporaryFolder forNobody;
  const char* wanted = std::getenv("PICTURES");
  // Without PICTURES the test still runs in full and writes to the temporary folder.
  const std::string folder = wanted ? wanted : forNobody.place();
  trader->npc = "Obi";
  // The version is set first, because the loading below asks the session for its dialect.
  session().setClientVersion(1525);
  ThingTypes::the().loadAppearances("/data/things/1525", session().dialect());
  // Takes every seventh id from 3264 to 3313, which gives the eight offers different items.
  for (std::size_t i = 0; i < trader->offers.size(); ++i)
    trader->offers[i].ptr = Item::create(static_cast<std::uint16_t>(3264 + i * 7));
  for (const double scale : {1.0, 2.0}) {
    // The window grows with the scale, 2000 by 1280 at scale 2, so the layout has the same 1000 by
    // 640 units and both pictures show the same arrangement.
    ASSERT_TRUE(Window::the().open({static_cast<int>(1000 * scale), static_cast<int>(640 * scale)}, true));
    Window::the().setScale(scale);
    Interface::the().showIn(Window::the());
    trader->open();
    Outfit outfit;
    outfit.type = 130, outfit.head = 20, outfit.body = 39, outfit.legs = 45, outfit.feet = 7;
    // The casts are not checked, so the template must keep these widgets a creature view and an
    // item view.
    static_cast<CreatureView*>(trader->findWidget("#creatureOutfit"))->setOutfit(outfit);
    static_cast<ItemView*>(trader->findWidget(".tradeCurrencyIcon"))->setItemId(3031);
    trader->findWidget("#playerMoneyDisplay")->setText("25,318");
    trader->findWidget("#tabBuy")->setEnabled(false);
    for (const char* line : {"12:31 talking to Obi",
                             "12:31 Obi says: Hello, hello, Annika! I buy and sell weapons, and "
                             "whoever needs a good blade comes to me.",
                             "12:32 Annika: trade", "12:32 Obi says: Of course, just browse through my wares."})
      Widget::create("WrappedLabel", trader->findWidget("#consoleBuffer"))->setText(line);
    // Lets the pending work run before the third offer is asked for its place, so that the mouse
    // lands on the row.
    EventLoop::the().turn();
    InputRouter::the().moveMouse(trader->findWidgets(".offer")[2]->rect().center());
    EXPECT_TRUE(Window::the().capture(folder + "/npc-window-" + numberText(scale) + ".png"));
    // The page and the window are closed before the next scale opens them anew.
    trader->unloadHtml();
    Window::the().close();
  }
}

}  // namespace
}  // namespace qn::game_npctrade
