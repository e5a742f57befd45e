/*
 * Plays server messages to the loaded modules and then looks at the widgets that come of them. The
 * fixture starts a game, builds messages for opening a bag, and finds the window and its slots by
 * their ids. All tests use container 0, so a second message for it changes the window that is
 * there already.
 */
#include "modules/game_containers/containers.h"

#include "engine/view/item_view.h"
#include "modules/game_containers/container_window.h"
#include "modules/module_test.h"

namespace qn::game_containers {
namespace {

struct ContainerWindowsTest : ModuleTest {
  ContainerWindowsTest() {
    load({"game_interface", "game_containers"});
    play(1525);
  }

  static event::ContainerOpen bag(int capacity, int swords) {
    return {.item = {kBag},
            .name = "bag",
            .capacity = static_cast<std::uint8_t>(capacity),
            .size = static_cast<std::uint16_t>(swords),
            .unlocked = true,
            .items = std::vector(static_cast<std::size_t>(swords), ItemData{kSword})};
  }
  static MiniWindow& window() { return root().find<MiniWindow>("container0"); }
  static ItemView& slot(int number) { return window().find<ItemView>("item" + std::to_string(number)); }
  // Takes 31 off the height for what surrounds the slots and counts 37 for a row: a height of 142
  // gives 3.
  static int rows() { return (window().height() - 31) / 37; }
};

// Four slots make a row, so nine swords need three. A larger container keeps those three, while
// one with 8 slots and no items shrinks to a single row. With openMaximized the capacity counts
// instead: 8 slots, two rows.
TEST_F(ContainerWindowsTest, OpensAsHighAsItsItemsAndKeepsItsHeightForALargerContainer) {
  server(bag(20, 9));
  EXPECT_EQ(rows(), 3);
  server(bag(24, 0));
  EXPECT_EQ(rows(), 3);
  server(bag(8, 0));
  EXPECT_EQ(rows(), 1);
  EXPECT_EQ(window().find("contentsPanel").children().size(), 8u);
  setOption(&Options::openMaximized, true);
  server(bag(8, 0));
  EXPECT_EQ(rows(), 2);
  // A minimized window stays so when its container is opened again; the new height shows once it
  // is maximized.
  window().minimize();
  server(bag(4, 0));
  EXPECT_EQ(window().height(), window().minimizedHeight());
  window().maximize();
  EXPECT_EQ(rows(), 1);
}

TEST_F(ContainerWindowsTest, CountsPagesWhateverTheServerSays) {
  // The page is first / capacity + 1: with 45 items, 20 to a page, index 20 is on page 2 of 3.
  // Exactly 20 items must not start a second page, and a capacity of 0 must not be divided by.
  const struct {
    int capacity, size, first;
    const char* label;
    bool previous, next;
  } cases[] = {{20, 0, 0, "Page 1 of 1", false, false},  {20, 20, 0, "Page 1 of 1", false, false},
               {20, 21, 0, "Page 1 of 2", false, true},  {20, 45, 20, "Page 2 of 3", true, true},
               {20, 45, 40, "Page 3 of 3", true, false}, {0, 0, 0, "Page 1 of 1", false, false}};
  for (const auto& [capacity, size, first, label, previous, next] : cases) {
    event::ContainerOpen open = bag(capacity, 0);
    open.hasPages = true;
    open.size = static_cast<std::uint16_t>(size);
    open.firstIndex = static_cast<std::uint16_t>(first);
    server(open);
    EXPECT_EQ(window().find("pageLabel").text(), label);
    EXPECT_EQ(window().find("prevPageButton").isShown(), previous) << label;
    EXPECT_EQ(window().find("nextPageButton").isShown(), next) << label;
  }
}

TEST_F(ContainerWindowsTest, AnUpdateReachesItsItemWhileSorted) {
  event::ContainerOpen open = bag(4, 1);
  open.items.push_back({kCoin, 50});
  server(open);
  loaded<ContainerWindows>()->onContainersMenuAction("sortAscByName");
  // The server counts in the container's slots, where the coins are in 1, though they are shown
  // first. The update has to find them there, and the shown slot has to keep the position 1 for
  // later moves.
  server(event::ContainerUpdateItem{0, 1, ItemData{kCoin, 49}});
  EXPECT_EQ(slot(0).itemCount(), 49);
  EXPECT_EQ(slot(0).slotPosition(), Position::inContainer(0, 1));
  EXPECT_EQ(slot(1).itemId(), kSword);
  // Sorting changes only what is shown, so nothing may go to the server.
  EXPECT_EQ(sent(), "");
}

TEST_F(ContainerWindowsTest, OptionsChangeTheSlotsAndLeaveTheWindow) {
  server(bag(20, 1));
  // A height set by hand reveals whether the window was made anew, for a new one would not have
  // it.
  window().setHeight(150);
  ASSERT_TRUE(slot(0).isDurationShown());
  setOption(&Options::showExpiryInContainers, false);
  EXPECT_FALSE(slot(0).isDurationShown());
  EXPECT_EQ(window().height(), 150);
}

TEST_F(ContainerWindowsTest, WindowsComeAndGoWithTheModuleAndTheGame) {
  server(bag(8, 1));
  // Holding the container allows a look at its field after the module has gone.
  const Ref<Container> container = session().container(0);
  ModuleLoader::the().unload("game_containers");
  EXPECT_TRUE(container->field("window").isNone());
  load({"game_containers"});
  pass(1);
  EXPECT_EQ(container->field("window"), Value(&window()));
  session().forceLogout();
  EXPECT_FALSE(root().descendantById("container0"));
}

}  // namespace
}  // namespace qn::game_containers
