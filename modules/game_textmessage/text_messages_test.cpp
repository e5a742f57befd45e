#include "modules/game_textmessage/text_messages.h"

#include "modules/client_options/options.h"
#include "modules/game_console/console.h"
#include "modules/module_test.h"

namespace qn::game_textmessage {
namespace {

/// Writes down what reaches the chat.
class WrittenConsole : public Console {
 public:
  void setTextEditText(const std::string&) override {}
  void sendMessage(const std::string&) override {}
  bool hasTab(const std::string& name) const override { return name != "Loot" || hasLoot; }
  void addText(const Value& text, const MessageStyle&, const std::string& tab) override {
    written += tab + ": " + (text.isList() ? "loot" : text.text()) + "\n";
  }
  static inline std::string written;
  static inline bool hasLoot = false;
};

class TextMessagesTest : public ModuleTest {
 protected:
  TextMessagesTest() {
    static const ModuleDescriptor descriptor{"written_console", [] { return Ref<Module>(new WrittenConsole); }};
    [[maybe_unused]] static const bool isKnown = (ModuleLoader::the().add(descriptor, "/"), true);
    load({"game_interface", "game_textmessage", "written_console"});
    enter();
  }
  static std::string written() { return std::exchange(WrittenConsole::written, {}); }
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
    loaded<TextMessages>()->clear();
  }
}

TEST_F(TextMessagesTest, LootGoesToItsTabOnceThatIsOpen) {
  session().forceLogout();
  session().setClientVersion(1300);
  EXPECT_TRUE(messageStyle(MessageMode::Loot, 1300)->isLoot);
  EXPECT_FALSE(messageStyle(MessageMode::Loot, 860)->isLoot);
}

TEST(MessageStyles, StayAsLongAsTheyTakeToRead) {
  EXPECT_EQ(visibleTime(std::string(80, 'a')), 4000);
  EXPECT_EQ(visibleTime(std::string(81, 'a')), 4050);
}

}  // namespace
}  // namespace qn::game_textmessage
