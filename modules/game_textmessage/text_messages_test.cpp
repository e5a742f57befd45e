/*
 * Sends messages as the server would and compares what reaches the chat tabs and the labels over
 * the map. The fixture loads the game screen, the messages and the console and enters a game;
 * written and seen turn the results into plain strings. Tests of placing call pass before they
 * look, because the labels move by a timer and not at once. The last two tests need no game: they
 * call the functions for reading time and shortening directly.
 */
#include "modules/game_textmessage/text_messages.h"

#include "modules/client_options/options.h"
#include "modules/game_console/chat.h"
#include "modules/game_console/console.h"
#include "modules/game_interface/game_interface.h"
#include "modules/module_test.h"

namespace qn::game_textmessage {
namespace {

class TextMessagesTest : public ModuleTest {
 protected:
  TextMessagesTest() {
    load({"game_interface", "game_textmessage", "game_console"});
    // A time before each line would spoil the exact comparisons.
    setOption(&Options::showTimestampsInConsole, false);
    enter();
  }
  /// What has reached the chat since it was last asked.
  static std::string written() {
    // Reading empties the tabs, so a second call without a new message gives an empty string.
    std::string texts;
    for (const game_console::ChatTab* tab : loaded<Console>()->chat().tabs.all()) {
      for (const auto& line : tab->lines().all()) texts += tab->text() + ": " + line->shown.text + "\n";
      tab->lines().clear();
    }
    return texts;
  }
  /// The labels that are seen, with their texts.
  static std::string seen() {
    std::string texts;
    for (const char* id : {"privateLabel", "highCenterLabel", "middleCenterLabel", "lowCenterLabel", "statusLabel"})
      if (const Widget& label = loaded<TextMessages>()->ui().find(id); label.isVisible())
        texts += std::string(id) + ": " + label.text() + "\n";
    return texts;
  }
};

TEST_F(TextMessagesTest, EachModeHasItsPlaces) {
  using enum MessageMode;
  struct Case {
    MessageMode mode;
    const char *console, *screen;
  };
  const Case cases[] = {
      {Failure, "", "statusLabel: a\n"},
      {Warning, "Server Log: a\n", "lowCenterLabel: a\n"},
      {Look, "Server Log: a\n", "highCenterLabel: a\n"},
      {Status, "Server Log: a\n", "statusLabel: a\n"},
      {DamageOthers, "", ""},  // others' lines are not wanted
      {Red, "Local Chat: a\n", ""},
      {MonsterSay, "Local Chat: a\n", ""},  // of an old version
      {Potion, "", ""},
  };
  for (const auto& [mode, console, screen] : cases) {
    server(event::TextMessage{mode, "a"});
    EXPECT_EQ(written(), console) << int(mode);
    EXPECT_EQ(seen(), screen) << int(mode);
    // Otherwise the label of Status would still be seen in the case of DamageOthers, which expects
    // none.
    loaded<TextMessages>()->clear();
  }
}

TEST_F(TextMessagesTest, LootGoesToItsTabOnceThatIsOpen) {
  play(1300);
  server(event::TextMessage{MessageMode::Loot, "Loot of a rat: {3031|a coin}"});
  EXPECT_EQ(written(), "Server Log: Loot of a rat: a coin\n");
  loaded<Console>()->chat().channels.add("Loot", game_console::kLootChannel);
  server(event::TextMessage{MessageMode::Loot, "Loot of a rat: nothing"});
  // The first call of written has emptied the Server Log, so this also shows that the line goes to
  // the new tab alone.
  EXPECT_EQ(written(), "Loot: Loot of a rat: nothing\n");
  // In 860 loot has a style too, but its text is not read for item marks.
  EXPECT_FALSE(messageStyle(MessageMode::Loot, 860)->isLoot);
}

TEST_F(TextMessagesTest, AStatusStandsAboveAChatThatLiesOverTheMap) {
  auto& screen = *loaded<GameInterface>();
  screen.setViewMode(ViewMode::Full);
  server(event::TextMessage{MessageMode::Status, "a"});
  pass(1);
  const auto bottomOf = [](const Widget& widget) { return widget.rect().y + widget.rect().height; };
  const Widget& status = loaded<TextMessages>()->ui().find("statusLabel");
  EXPECT_LE(bottomOf(status), screen.bottomPanel().rect().y);
  // With the panel gone the status must sink below its upper edge, which proves that the panel had
  // held it up.
  screen.bottomPanel().hide();
  pass(1);
  EXPECT_GT(bottomOf(status), screen.bottomPanel().rect().y);
}

TEST_F(TextMessagesTest, MessagesKeepClearOfWhatComesOverTheMap) {
  server(event::TextMessage{MessageMode::Warning, "a"});
  server(event::TextMessage{MessageMode::Status, "b"});
  for (const char* id : {"lowCenterLabel", "statusLabel"}) {
    const Widget& label = loaded<TextMessages>()->ui().find(id);
    const auto isCoveredBy = [&](const Widget& other) { return other.rect().contains(label.rect().center()); };
    const auto cover = Widget::create("MainWindow", &root());
    cover->removeAnchors();
    // Reaches from 5 above the label's top to 25 below it, and so over the centre of a label lower
    // than 50. The check before pass makes sure of that.
    cover->setRect({label.rect().center().x - 30, label.rect().y - 5, 60, 30});
    const int before = label.rect().y;
    EXPECT_TRUE(isCoveredBy(*cover)) << id;
    pass(1);
    EXPECT_FALSE(isCoveredBy(*cover)) << id;
    cover->hide();
    pass(1);
    // Once the cover is hidden the label must return to its old height and not stay where it fled
    // to.
    EXPECT_EQ(label.rect().y, before) << id;
  }
}

TEST_F(TextMessagesTest, MessagesLieOverWindowsThatLeaveNoRoom) {
  const auto window = Widget::create("MainWindow", &root());
  window->removeAnchors();
  // Fills the whole root, so no free place is left for any label.
  window->setRect(root().rect());
  server(event::TextMessage{MessageMode::Warning, "a"});
  const auto isInFront = [&] {
    pass(1);
    // Of two children of the root, the one with the higher position lies in front.
    return root().childPosition(&loaded<TextMessages>()->ui()) > root().childPosition(window.get());
  };
  EXPECT_TRUE(isInFront());
  window->hide();
  EXPECT_FALSE(isInFront());
}

TEST(MessageStyles, StayAsLongAsTheyTakeToRead) {
  // Each character counts 50 milliseconds: 81 give 4050, while 5000 would give 250,000 and are
  // held to 10,000.
  EXPECT_EQ(visibleTime(std::string(80, 'a')), 4000);
  EXPECT_EQ(visibleTime(std::string(81, 'a')), 4050);
  EXPECT_EQ(visibleTime(std::string(5000, 'a')), 10'000);
}

TEST(MessageStyles, LongTextsAreCutOverTheMap) {
  const std::string start(490, 'a');
  // At most eight lines and 500 characters stay. 490 and " bcde" make 495, the next word would
  // make 505, so the cut falls on the space before it. In the fourth case 485 and the item make
  // 502: the item goes as a whole, although its name has a space where a cut would fit. A text
  // without spaces is cut at 500 sharp.
  const std::pair<std::string, std::string> cases[] = {
      {"one\ntwo", "one\ntwo"},
      {"1\n2\n3\n4\n5\n6\n7\n8\n9", "1\n2\n3\n4\n5\n6\n7\n8 ..."},
      {start + " bcde fghijklmn", start + " bcde ..."},
      {start.substr(5) + " {3031|gold coin} and more", start.substr(5) + " ..."},
      {std::string(600, 'a'), std::string(500, 'a') + " ..."},
  };
  for (const auto& [text, shown] : cases) EXPECT_EQ(shortened(text), shown);
}

}  // namespace
}  // namespace qn::game_textmessage
