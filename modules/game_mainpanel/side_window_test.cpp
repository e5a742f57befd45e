/*
 * Runs a small module with one side window through games, logouts and reloads, and checks the
 * window, its button and what the module hears. The module writes its calls into a text in the
 * order in which they come, so that a test compares the order as well as the number. The fixture
 * loads the game screen and the toolbar first, since window and button need them.
 */
#include "modules/game_mainpanel/side_window.h"

#include "engine/system/settings.h"
#include "engine/toolkit/library/saved_windows.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/module_test.h"

namespace qn::game_mainpanel {
namespace {

class Notes : public SideWindow {
 public:
  using SideWindow::button, SideWindow::window;
  // Static, because the module loader makes the object itself and there is no other way to hand it
  // a setting before onInit.
  static inline bool isOpenAtFirst = false;
  std::string heard;

 private:
  void onInit() override {
    loadWindow({.layout = "/notes",
                .buttonId = "notesButton",
                .tooltip = "Notes",
                .keyName = "Show/hide notes",
                .key = "Alt+N",
                .isOpenAtFirst = isOpenAtFirst});
    addTitleButton(TitleButton::Filter, [this](Point) { heard += "filter "; });
  }
  void onOpen() override { heard += "open "; }
  void onClose() override { heard += "close "; }
  void onGameStart() override { heard += "start "; }
};

class SideWindowTest : public ModuleTest {
 protected:
  SideWindowTest() {
    root().setSize({1200, 700});
    ModuleTest::load({"game_interface", "game_mainpanel"});
    // Gives saved windows a character during a game, and none outside it.
    SavedWindows::the().character = [] { return session().isOnline() ? "Ann" : ""; };
    Files::the().write("/notes.qnui", "MiniWindow\n  id: notesWindow\n  ContentsPanel\n");
    static const ModuleDescriptor descriptor{"notes", [] { return Ref<Module>(new Notes); }};
    // Registers the module once for all tests of the process; the comma turns the call into a
    // value for the static.
    [[maybe_unused]] static const bool isAdded = (ModuleLoader::the().add(descriptor, "/modules/notes"), true);
  }

  static Notes& load(bool isOpenAtFirst) {
    Notes::isOpenAtFirst = isOpenAtFirst;
    useModules({"notes"});
    return static_cast<Notes&>(*ModuleLoader::the().find("notes"));
  }
};

TEST_F(SideWindowTest, IsFoundAsItWasLeft) {
  Notes& notes = load(false);
  // Does nothing, which the missing "open" below proves.
  notes.toggle();  // there is no game
  play();
  play();
  // Two games, and a window that was never opened stays closed in both. Taking the text empties it
  // for the next step.
  EXPECT_EQ(std::exchange(notes.heard, ""), "start start ");

  notes.toggle();
  EXPECT_TRUE(notes.window().isVisible() && notes.window().column() && notes.button()->isOn());
  notes.window().setHeight(123);
  // Height and lock are changed so that the new module below can show that both were kept.
  notes.window().lock();
  session().forceLogout();
  EXPECT_FALSE(notes.window().parent() || notes.button()->isOn());
  EXPECT_EQ(std::exchange(notes.heard, ""), "open close ");

  ModuleLoader::the().unload("notes");
  // The button has gone together with the module that owned it.
  EXPECT_FALSE(loaded<Toolbar>()->getButton("notesButton"));
  play();
  Notes& again = load(false);
  // Loaded in the middle of a game, the window is restored by a deferred event, so a turn of the
  // loop has to pass.
  EventLoop::the().turn();
  // The window opens before onGameStart runs, as modules may rely on.
  EXPECT_EQ(again.heard, "open start ");
  EXPECT_EQ(again.window().height(), 123);
  EXPECT_FALSE(again.window().isDraggable());
}

TEST_F(SideWindowTest, TheButtonTellsTheKeyThatWorks) {
  Notes& notes = load(false);
  EXPECT_EQ(notes.button()->field("tooltip"), Value("Notes (Alt+N)"));
  const auto isOfNotes = [](const Ref<KeyAction>& action) { return action->name() == "Show/hide notes"; };
  const std::vector<Ref<KeyAction>> actions = keybind().actions();
  const Ref<KeyAction> key = *std::ranges::find_if(actions, isOfNotes);
  const auto setKey = [&](const char* combo) {
    keybind().setKey(*key, Keybind::Place::Primary, combo, ChatMode::On, keybind().presets().current());
  };
  setKey("Alt+X");
  EXPECT_EQ(notes.button()->field("tooltip"), Value("Notes (Alt+X)"));
  // With no combination left, the brackets go too.
  setKey("");
  EXPECT_EQ(notes.button()->field("tooltip"), Value("Notes"));
}

TEST_F(SideWindowTest, OpensAtFirstAndStaysClosedWhenTold) {
  Notes& notes = load(true);
  play();
  EXPECT_TRUE(notes.window().isVisible() && notes.window().column());
  play();
  EXPECT_TRUE(notes.button()->isOn());
  // Closes it through the title bar, past the module, and the button has to follow all the same.
  notes.window().find("closeButton").click();
  EXPECT_FALSE(notes.button()->isOn());
  // The window is no longer new to this character, so isOpenAtFirst has no more say.
  play();
  EXPECT_FALSE(notes.isOpen());
}

TEST_F(SideWindowTest, HasTheTitleButtonsThatItAskedFor) {
  Notes& notes = load(true);
  play();
  Widget& filter = notes.window().find("toggleFilterButton");
  EXPECT_FALSE(notes.window().find("contextMenuButton").isShown());
  // The menu button between them is hidden and leaves no gap, so Filter touches the lock button.
  EXPECT_EQ(filter.marginRect().right(), notes.window().find("lockButton").rect().x);
  filter.click();
  EXPECT_TRUE(notes.heard.ends_with("filter "));
}

}  // namespace
}  // namespace qn::game_mainpanel
