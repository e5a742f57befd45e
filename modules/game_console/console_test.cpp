/*
 * Plays both sides of the chat, the player and the server, and checks what stands in the tabs and
 * what is sent. The fixture enters a game with the modules loaded; the tests then feed it events,
 * type lines or run scripts. Both shown() and sent() use up what they report, so a call whose
 * result is dropped clears the ground for the next check. Time moves by pass(), which the work
 * that the chat puts off, such as saving and joining channels again, has to be given before it is
 * checked.
 */
#include "modules/game_console/console.h"

#include "engine/game/world.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/resize_border.h"
#include "engine/view/map_effects.h"
#include "modules/game_console/chat.h"
#include "modules/game_console/saved_chat.h"
#include "modules/game_interface/game_interface.h"
#include "modules/module_test.h"

namespace qn::game_console {
namespace {

using enum MessageMode;

struct ConsoleTest : ModuleTest {
  ConsoleTest() {
    load({"game_interface", "game_textmessage", "game_walk", "game_console"});
    // The expected lines are compared whole, as "Ben: a", and a time in front of them would differ
    // from run to run.
    setOption(&Options::showTimestampsInConsole, false);
    play();
  }
  static Chat& chat() { return loaded<Console>()->chat(); }
  static ChatTabs& tabs() { return chat().tabs; }
  // The speaker has level 0 and stands at a fixed position, which a spoken line needs to appear on
  // the map. Channel 0 is assumed when a test names none.
  void hear(const std::string& name, MessageMode mode, const std::string& text, std::uint16_t channel = 0) {
    server(event::Talk{name, 0, mode, text, channel, Position{100, 101, 7}});
  }
  // The request has to come first, because it is what makes the tab current. The event alone, as
  // from a server that opens the tab by itself, leaves the player where he is.
  void talkTo(const std::string& name) {
    session().send(request::OpenPrivateChannel{name});
    server(event::OpenPrivateChannel{name});
  }
  // The server answers with id 9, the one that joinHelp() has already given to the tab it opened.
  void joinHelp() {
    chat().channels.joinHelp();
    server(event::OpenChannel{9, "Help"});
  }
  void answerPings() {
    // Pings sent earlier may still be waiting for their answers, so the server answers until this
    // last one is covered. Whatever was sent before it then counts as arrived.
    const std::int64_t last = session().measurePing();
    while (!session().hasAnswered(last)) server(event::PingBack{});
  }
  /// Loses the connection, and enters the game again after some milliseconds.
  void comeBack(std::int64_t away = 2500) {
    // The waiting time lies between the failure and the new session, so it is the length of the
    // absence that the chat sees. The default of 2500 ms is short enough for the conversations to
    // be kept; a test below uses 400'000 ms to have them dropped.
    session().fail("", 0);
    pass(away);
    openSession();
    enter();
  }
  /// All lines of all tabs, which are emptied.
  static std::string shown() {
    // Each line is preceded by its tab, as in "Guild| Ben: a", so that one comparison covers both
    // the wording and the place, and also shows that no other tab got the line.
    std::string texts;
    for (const ChatTab* tab : tabs().all()) {
      for (const auto& line : tab->lines().all()) texts += tab->text() + "| " + line->shown.text + "\n";
      tab->lines().clear();
    }
    return texts;
  }
  /// What the client sends for this request.
  template <class Request>
  std::string asSent(const Request& request) {
    // Sends the request for real and takes it out again. The line to be compared must therefore be
    // fetched with sent() before this call, and not within the same EXPECT_EQ, where the order of
    // the two is not fixed.
    session().send(request);
    return sent();
  }
};

TEST(TypedLines, LoseTheirCommands) {
  struct Case {
    const char *line, *text;
    const SpeakStyle* command;
    const char* receiver;
  };
  // A command counts in any case of letters but needs a space after it, so "#ywolves" stays text.
  // In "#y #w a" both are taken off and the whisper holds, whereas "#w #y a" loses just the first.
  // A receiver stands at the very start between two equal signs: "*Mira@ hi" and " *Mira* hi" are
  // left alone, as is "**loud**", which has no name between them.
  const Case cases[] = {
      {"#Y wolves", "wolves", &speak::kYell, ""}, {"#ywolves", "#ywolves", nullptr, ""},
      {"#y #w a", "a", &speak::kWhisper, ""},     {"#w #y a", "#y a", &speak::kWhisper, ""},
      {"#b  ", "", &speak::kBroadcast, ""},       {"*Mira* 2*3 ", "2*3", nullptr, "Mira"},
      {"@Old Tam@hi", "hi", nullptr, "Old Tam"},  {"*Mira@ hi", "*Mira@ hi", nullptr, ""},
      {" *Mira* hi", "*Mira* hi", nullptr, ""},   {"**loud**", "**loud**", nullptr, ""},
  };
  for (const Case& each : cases) {
    const TypedLine typed = readTypedLine(each.line);
    EXPECT_EQ(typed.text, each.text) << each.line;
    // Compares addresses: the command has to be one of the styles in speak itself, not an equal
    // copy.
    EXPECT_EQ(typed.command, each.command) << each.line;
    EXPECT_EQ(typed.receiver, each.receiver) << each.line;
  }
}

TEST(NpcLines, HaveNoMarkupButKeywords) {
  // A keyword ends at the next closing brace and loses its color and outer spaces: "{ town , red}"
  // becomes "town", at 2 with length 4, and "{x{y}" becomes "x{y", at 35 with length 3. Empty
  // braces vanish, and a brace that is not closed stays, as does the client's own event markup.
  const ColoredText marked = withKeywords("A { town , red}, [text-event]b[/text-event] {}{x{y} {open", false);
  EXPECT_EQ(marked.text, "A town, [text-event]b[/text-event] x{y {open");
  EXPECT_EQ(marked.events, (std::vector<std::pair<std::size_t, std::size_t>>{{2, 4}, {35, 3}}));
  // Neither the colon of the time nor the later ones in the sentence end the speaker's name. A
  // line that nobody has said has no statement.
  EXPECT_EQ(statementOf("09:05 Mira [8]: he said: go: "), "he said: go: ");
  EXPECT_EQ(statementOf("09:05 Welcome"), "");
}

// The tab opens with the request, under the name as typed, and a line sent before the answer
// already goes there. The answer corrects the name to "Mira" but must not touch what is being
// written by then, nor the line left behind in "Local Chat".
TEST_F(ConsoleTest, WhatThePlayerAsksForIsOpenAtOnce) {
  ChatInput& input = chat().input;
  input.setText("see you ");
  session().send(request::OpenPrivateChannel{"mIRA"});
  sent();
  input.setText("hi");
  chat().sending.sendInput();
  const std::string line = sent();
  EXPECT_EQ(line, asSent(request::TalkPrivately{PrivateTo, "mIRA", "hi"}));
  input.setText("how are");
  server(event::OpenPrivateChannel{"Mira"});
  EXPECT_EQ(tabs().current().text(), "Mira");
  EXPECT_EQ(input.edit().text(), "how are");
  EXPECT_EQ(tabs().local().line.text, "see you ");

  chat().channels.joinHelp();
  EXPECT_EQ(tabs().current().channelId, 9);
  // The player moves on before the server answers. The answer renames the tab with id 9 but does
  // not pull him back to it.
  tabs().serverLog().click({});
  server(event::OpenChannel{9, "Hilfe"});
  EXPECT_EQ(tabs().current().text(), "Server Log");
  EXPECT_EQ(tabs().ofChannel(9)->text(), "Hilfe");

  chat().channels.showList({{kOwnChannel, "Private Chat Channel"}});
  chat().channels.submitList();
  input.setText("the key is");
  server(event::OpenOwnPrivateChannel{kOwnChannel, "Ann's Channel"});
  EXPECT_EQ(tabs().current().text(), "Ann's Channel");
  EXPECT_EQ(input.edit().text(), "the key is");
}

TEST_F(ConsoleTest, WhoAsksForATalkSeesTheChatAndWritesThere) {
  loaded<GameInterface>()->setViewMode(ViewMode::Full);
  pass(1);
  chat().input.toggle();
  chat().floating.setHidden(true);
  // The server has not answered yet: the request by itself has to bring the chat back and open the
  // input.
  session().send(request::OpenPrivateChannel{"Wrem"});
  EXPECT_TRUE(chat().input.isOpen());
  EXPECT_FALSE(chat().floating.isHidden());
}

TEST_F(ConsoleTest, TalkFindsItsPlace) {
  // Id 0 is the channel that hear() uses by default, so the line of the channel case finds an open
  // tab.
  server(event::OpenChannel{0, "Guild"});
  struct Case {
    MessageMode mode;
    const char* tab;
    bool isOnMap;
  };
  // Without a tab in the table the line must not appear in any of them. Ben has no tab of his own,
  // so his private message falls to "Local Chat", and it is not shown on the map.
  const Case cases[] = {{Say, "Local Chat", true},          {MessageMode::Channel, "Guild", false},
                        {PrivateFrom, "Local Chat", false}, {NpcFrom, "NPCs", true},
                        {MonsterYell, nullptr, true},       {Spell, nullptr, true},
                        {Potion, nullptr, false},           {GamemasterBroadcast, "Server Log", false},
                        {RVRAnswer, nullptr, false}};
  for (const auto& [mode, tab, isOnMap] : cases) {
    MapEffects::the().clearTexts();
    hear("Ben", mode, "a");
    EXPECT_EQ(shown(), tab ? std::string(tab) + "| Ben: a\n" : "") << int(mode);
    // The flag stands for the number of texts on the map, one or none. This holds because the
    // texts of the round before were cleared.
    EXPECT_EQ(MapEffects::the().speeches().size(), isOnMap) << int(mode);
  }
  // The expected entry has to be announced before the message that causes it.
  expectLog("message in channel id 7 which is unknown");
  hear("Ben", MessageMode::Channel, "a", 7);
  expectLog("unhandled onTalk message mode 33: a");
  hear("Ben", Look, "a");
  EXPECT_EQ(shown(), "");
}

TEST_F(ConsoleTest, ALineStaysInTheTabInWhichItWasBegun) {
  const TextEdit& edit = chat().input.edit();
  talkTo("Mira");
  ChatTab& mira = tabs().current();
  chat().input.setText("my pin is");
  // Four things that could draw the player away from his half-written line: an NPC who speaks, a
  // channel that opens, a conversation that the server opens, and a line sent to somebody else. He
  // stays with Mira, and the text stays in the input.
  hear("Ann", NpcFrom, "Good bye.");
  server(event::OpenChannel{9, "Help"});
  server(event::OpenPrivateChannel{"Ben"});
  loaded<Console>()->sendMessage("*Ben* help!");  // as a hotkey does
  EXPECT_EQ(&tabs().current(), &mira);
  EXPECT_TRUE(tabs().named("Help")->isUnread());
  EXPECT_EQ(edit.text(), "my pin is");

  tabs().select(tabs().local());
  EXPECT_EQ(edit.text(), "");
  tabs().select(mira);
  // Goes two steps into the history and two back, after which the unsent line must stand there
  // again.
  for (const int step : {1, 1, -1, -1}) chat().input.recall(step);
  chat().input.toggle();
  EXPECT_FALSE(chat().input.isOpen());
  EXPECT_TRUE(chat().input.pressEnter()) << "the line is sent at once";
  EXPECT_EQ(edit.text(), "my pin is");
  sent();
  chat().sending.sendInput();
  const std::string line = sent();
  EXPECT_EQ(line, asSent(request::TalkPrivately{PrivateTo, "Mira", "my pin is"}));
}

// An NPC who speaks brings her tab forward here, as no line has been begun in Mira's. Mira's own
// message then does not take it away, and neither does "bye": the question after it still goes to
// the NPCs.
TEST_F(ConsoleTest, OnlyThePlayerLeavesTheNpcWhoSpeaksToHim) {
  for (const int version : {860, 1525}) {
    play(version);
    talkTo("Mira");
    hear("Ann", NpcFrom, "Do you want to buy this shield for 5000 gold?");
    hear("Mira", PrivateFrom, "Are you there?");
    for (const char* answer : {"yes", "bye", "shall we go?"}) {
      sent();
      loaded<Console>()->sendMessage(answer);
      const std::string line = sent();
      EXPECT_EQ(line, asSent(request::TalkPrivately{NpcTo, "NPCs", answer})) << version;
    }
    tabs().select(*tabs().withPartner("Mira"));
    // The NPCs' tab is now visible in the read-only half, so her next line need not switch the
    // player away from Mira.
    chat().readOnly.show(tabs().openNpcs());
    hear("Ann", NpcFrom, "Good bye.");
    EXPECT_EQ(tabs().current().text(), "Mira") << "he reads her beside it";
    chat().readOnly.close();
  }
}

TEST_F(ConsoleTest, ALineThatWasWrittenOverARecalledOneIsNotLost) {
  ChatInput& input = chat().input;
  for (const char* line : {"first", "second"}) loaded<Console>()->sendMessage(line);
  input.recall(1);
  input.setText("at the bridge");
  // As the recalled line was overwritten, this step starts anew from the latest entry and gives
  // "second", not "first". The step back then returns to "at the bridge", which was never sent.
  input.recall(1);
  EXPECT_EQ(input.edit().text(), "second");
  input.recall(-1);
  EXPECT_EQ(input.edit().text(), "at the bridge");
}

TEST_F(ConsoleTest, WhatIsWrittenIntoAScriptsLogIsSaidAloud) {
  // A tab marked as a log takes no lines, so what is typed there goes out as ordinary speech.
  runScript("modules.game_console.addTab('Finds', true).isLog = true");
  loaded<Console>()->sendMessage("exura");
  const std::string spell = sent();
  EXPECT_EQ(spell, asSent(request::TalkInChannel{Say, 0, "exura"}));
}

// Both the script's tab and the say mode belong to the game that has ended. The line at the end
// shows that a new game starts in normal speech.
TEST_F(ConsoleTest, TheNextCharacterFindsNothingOfTheLast) {
  runScript("modules.game_console.addTab('Ben', false)");
  chat().input.setSayMode({});
  play();
  EXPECT_FALSE(tabs().named("Ben"));
  loaded<Console>()->sendMessage("hi");
  const std::string line = sent();
  EXPECT_EQ(line, asSent(request::TalkInChannel{Say, 0, "hi"}));
}

TEST_F(ConsoleTest, AConversationOutlivesAShortLossOfTheConnection) {
  const auto names = [] {
    std::vector<std::string> all;
    for (const ChatTab* tab : tabs().all()) all.push_back(tab->text());
    return all;
  };
  server(event::OpenChannel{9, "Help"});
  server(event::OpenOwnPrivateChannel{kOwnChannel, "Ann's Channel"});
  talkTo("Ben");
  // Mira has no tab yet, so this line lands in "Local Chat", where it is still found at the end of
  // the test. Her tab is opened afterwards.
  hear("Mira", PrivateFrom, "The boss is at the mill");
  tabs().openPrivate("Mira").markUnread();
  chat().input.setText("I have it for yo");
  chat().input.setSayMode(1);
  // Moves the channel out of the order in which the tabs were opened, so that the comparison also
  // covers an order the player has made himself.
  tabs().bar().moveTab(tabs().named("Help"), -2);
  const std::vector<std::string> before = names();
  sent();
  for (const int breaks : {1, 1, 2}) {
    for (int lost = 0; lost < breaks; ++lost) comeBack();  // the second before the chat has begun the game
    pass(1);
    const std::string joined = sent();
    // The comparison is with a single request, so the channel is joined once even after two losses
    // in a row.
    EXPECT_EQ(joined, asSent(request::JoinChannel{9}));
    for (int times = 0; times < 2; ++times) server(event::OpenChannel{9, "Help"});  // one that the server opens itself
    EXPECT_EQ(names(), before);
    EXPECT_FALSE(tabs().ownChannel()) << "the guests have gone";
    EXPECT_EQ(chat().input.sayMode(), 1);
    EXPECT_TRUE(tabs().named("Mira")->isUnread());
    EXPECT_EQ(tabs().current().text(), "Ben");
    EXPECT_EQ(chat().input.edit().text(), "I have it for yo");
  }
  // The note in the own channel stands there once, although the connection was lost several times.
  EXPECT_EQ(shown(), "Local Chat| Mira: The boss is at the mill\nAnn's Channel| You are no longer in this channel.\n");

  // Two ways in which a return no longer continues the old game: an absence that is too long, and
  // another server.
  const std::function<void()> ends[] = {[&] { comeBack(400'000); },
                                        [&] {
                                          loginState().host = "other.example";
                                          comeBack();
                                        }};
  comeBack();
  server(event::OpenChannel{10, "Help"});  // at the login, and with another id
  pass(1);
  // The kept "Help" tab takes over the new id 10; a second one beside it would make eight.
  EXPECT_EQ(tabs().all().size(), 7u);
  EXPECT_EQ(tabs().ofChannel(10), tabs().named("Help"));
  for (const auto& end : ends) {
    // The round before has closed Ben's tab, so each way of ending needs it opened again.
    server(event::OpenPrivateChannel{"Ben"});
    end();
    pass(1);
    EXPECT_FALSE(tabs().named("Ben"));
  }
}

// The answered ping proves that "one" has arrived. After it comes "two", for which there is no
// such proof when the connection fails, so this line alone is marked.
TEST_F(ConsoleTest, AMessageThatIsSentIntoADeadLineIsMarked) {
  talkTo("Ben");
  loaded<Console>()->sendMessage("one");
  answerPings();
  pass(10);
  loaded<Console>()->sendMessage("two");
  comeBack();
  pass(1);
  EXPECT_EQ(shown(), "Ben| one\nBen| two (may not have arrived)\n");
}

TEST_F(ConsoleTest, ReportsEndWithTheConnection) {
  Reports& reports = chat().reports;
  reports.openWindow();
  root().find("text").setText("Tam blocks the depot");
  // Closing the window keeps what was written, and the next opening shows it. After the report was
  // sent and the connection lost, the window opens empty, as the last check shows.
  reports.closeWindow();
  reports.openWindow();
  EXPECT_EQ(root().find("text").text(), "Tam blocks the depot");
  root().find("buttonOk").click();
  reports.process("Dan", "Dan: Joss is rude");
  comeBack();
  pass(1);
  sent();
  loaded<Console>()->sendMessage("What did he say?");
  EXPECT_EQ(sent(), "") << "nobody would hear it";
  chat().reports.openWindow();
  EXPECT_EQ(root().find("text").text(), "");
}

TEST_F(ConsoleTest, AScriptMayKeepTheTableOfAChatThatHasEnded) {
  runScript("_G.kept = modules.game_console");
  ModuleLoader::the().unload("game_console");
  // Each call must fail as an error in the script, which pcall turns into false. Both go through
  // Console::chat(), which throws by now.
  runScript("for _, name in ipairs {'getConsole', 'isChatEnabled'} do assert(not pcall(kept[name])) end");
}

TEST_F(ConsoleTest, TheListOfChannelsOpensBeforeItsAnswer) {
  Channels& channels = chat().channels;
  // The window is there from the first click, so the second must not send another request while
  // the answer is awaited.
  for (int clicks = 0; clicks < 2; ++clicks) channels.askForList();
  const std::string requests = sent();
  EXPECT_EQ(requests, asSent(request::RequestChannelList{}));
  channels.listWindow()->find("openPrivateChannelWith").setText("Wren");
  channels.submitList();
  EXPECT_EQ(tabs().current().text(), "Wren");
  // The late answer fills a window that is still open, but must not open it again after the player
  // has chosen.
  server(event::ChannelList{});
  EXPECT_FALSE(channels.listWindow()) << "he has closed it";
  channels.askForList();
  server(event::ChannelList{});
  // The server's list is empty here, so both rows are added by the client.
  EXPECT_EQ(channels.listWindow()->find<ListView>("channelList").count(), 2u);
}

TEST_F(ConsoleTest, WhoIsExcludedWhileHeWritesSaysNothingElsewhere) {
  joinHelp();
  sent();
  chat().input.setText("he carries gold, wait");
  server(event::CloseChannel{9});
  // The tab stays for the sake of the unfinished line, but nothing more may leave it. What is
  // written there must not be said in "Local Chat" instead, where strangers would hear it.
  chat().input.insertText(" at the bridge");
  chat().sending.sendInput();
  loaded<Console>()->sendMessage("he stands at the depot");
  EXPECT_EQ(sent(), "");
  server(event::OpenChannel{9, "Help"});
  // With nothing begun and the player elsewhere, a channel he has seen loses its tab at once. In
  // the next step it is opened and closed unseen, and then the tab waits for him.
  tabs().select(tabs().local());
  server(event::CloseChannel{9});
  EXPECT_FALSE(tabs().named("Help"));
  server(event::OpenChannel{9, "Help"});
  server(event::CloseChannel{9});
  EXPECT_TRUE(tabs().named("Help")) << "he has not looked there yet";

  server(event::OpenChannel{1000, "Mira's Channel"});
  tabs().select(*tabs().ofChannel(1000));
  chat().input.setText("my pin is");
  // The server gives the same id to another channel. The line begun for Mira's guests must not
  // reach Joss's, so the old tab keeps its name and sends nothing.
  server(event::OpenChannel{1000, "Joss's Channel"});
  EXPECT_EQ(tabs().current().text(), "Mira's Channel");
  chat().sending.sendInput();
  EXPECT_EQ(sent(), "");
}

TEST_F(ConsoleTest, NobodyForgesALine) {
  // Line breaks in the name and in the text become spaces. Otherwise the second half would stand
  // as a line of its own and look as if Gerold had said it.
  hear("Ben\nGerold", Say, "hello\n12:01 Gerold: your password?");
  EXPECT_EQ(shown(), "Local Chat| Ben Gerold: hello 12:01 Gerold: your password?\n");
}

TEST_F(ConsoleTest, TheListsDecideWhoIsHeard) {
  TalkFilter& filter = chat().filter;
  filter.yelling = filter.privateMessages = true;
  // The two switches have no effect as yet; they apply to Ben once Cy is on a list, though Ben
  // himself is on neither.
  EXPECT_FALSE(filter.drops("Ben", Yell)) << "no list is in use";
  filter.ignore("Cy");
  filter.whitelist("cy");
  // Names match in any case of letters. Cy is on both lists, but the white list is not in use yet;
  // once it is, it outweighs the other and his yelling is heard.
  EXPECT_TRUE(filter.drops("CY", Say));
  EXPECT_TRUE(filter.drops("Ben", Yell) && filter.drops("Ben", PrivateFrom));
  EXPECT_FALSE(filter.drops("Ben", Say) || filter.drops("Ben", NpcFrom));
  EXPECT_FALSE(filter.drops("Gerold", GamemasterPrivateFrom));
  filter.useWhiteList = true;
  EXPECT_FALSE(filter.drops("Cy", Yell) || filter.drops(session().characterName(), Yell));
  server(event::AddVip{5, "Ben"});
  // Being a VIP is not enough, as allowVIPs has to be switched on as well.
  EXPECT_TRUE(filter.drops("Ben", PrivateFrom));
  filter.allowVIPs = true;
  EXPECT_FALSE(filter.drops("Ben", PrivateFrom));
}

TEST_F(ConsoleTest, WhomAnotherClientIgnoresIsIgnoredHereToo) {
  chat().filter.ignore("Cy");
  make<Config>("/config.qnml")->set("IgnorePlayers", List{"Cy", "Ben"});
  settings().mergeFromDisk();
  EXPECT_TRUE(chat().filter.drops("Ben", Say));
  chat().filter.ignore("Dan");
  // The new name is added to the list as merged from the disk. Writing back a list of the client's
  // own would lose Ben.
  EXPECT_EQ(settings().value("IgnorePlayers"), Value(List{"Cy", "Ben", "Dan"}));

  make<Config>("/config.qnml")->set("IgnoreYelling", true);
  chat().filter.ignore("Eve");
  settings().save();
  // The other client has changed the switch on the disk, and here it still has its old value.
  // Adding a name must save the names and leave the switch alone.
  EXPECT_TRUE(make<Config>("/config.qnml")->read<bool>("IgnoreYelling"));
}

TEST_F(ConsoleTest, WhatAnotherClientKeepsStays) {
  loaded<Console>()->sendMessage("a");
  make<Config>("/config.qnml")->merge(kSettingsNode, {{"messageHistory", List{"a", "b"}}, {"wasdMode", true}});
  settings().mergeFromDisk();
  loaded<Console>()->sendMessage("c");
  play();
  const Record& kept = settings().node(kSettingsNode);
  // The entry "b" was never typed in this client; it comes from the merge, and "c" is put behind
  // it. The new game in between must not write older settings over either value.
  EXPECT_EQ(kept.get("messageHistory"), Value(List{"a", "b", "c"}));
  EXPECT_TRUE(kept.get("wasdMode").flag());
}

TEST_F(ConsoleTest, EachServerHasItsOwnChannels) {
  server(event::OpenChannel{9, "Help"});
  const auto joinsAt = [&](const char* host) {
    session().forceLogout();
    loginState().host = host;
    openSession();
    enter();
    pass(1);
    return sent().find("joinChannel") != std::string::npos;
  };
  // The three calls build on each other: the first takes over the common list, the second must
  // find none of its own, and the third shows that the empty list of the second server has not
  // replaced that of the first.
  EXPECT_TRUE(joinsAt("one.example")) << "the first one takes over what was kept for all";
  EXPECT_FALSE(joinsAt("two.example"));
  EXPECT_TRUE(joinsAt("one.example"));
}

TEST_F(ConsoleTest, ACrashLosesNeitherChannelsNorHistory) {
  const auto channels = [] { return settings().node("lastChannelsOpen").get(session().characterName()); };
  server(event::OpenChannel{5, "Trade"});
  server(event::OpenChannel{9, "Help"});
  loaded<Console>()->sendMessage("hi");
  // The game goes on, so nothing here depends on an orderly end. A moment after the change the
  // settings must already hold it.
  pass(1);
  EXPECT_EQ(channels(), Value(Record{{"Trade", 5}, {"Help", 9}}));
  EXPECT_EQ(settings().node(kSettingsNode).get("messageHistory"), Value(List{"hi"}));
  server(event::CloseChannel{5});
  pass(1);
  EXPECT_EQ(channels(), Value(Record{{"Help", 9}}));
}

TEST_F(ConsoleTest, NamesakesNeverShareATab) {
  server(event::OpenChannel{5, "Trade"});
  server(event::OpenPrivateChannel{"Help"});
  server(event::OpenChannel{9, "Help"});
  // The first two names are also those of open channels, the others those of the client's fixed
  // tabs. Each time the line must go to the player of that name, and so he is looked up as a
  // partner and not by the title of a tab.
  for (const char* name : {"Trade", "Help", "Local Chat", "NPCs"}) {
    server(event::OpenPrivateChannel{name});
    tabs().select(*tabs().withPartner(name));
    loaded<Console>()->sendMessage("secret");
    const std::string line = sent();
    EXPECT_EQ(line, asSent(request::TalkPrivately{PrivateTo, name, "secret"}));
  }
  // A channel may have the name of a fixed tab, but must not take that tab over. Closing the
  // channel then leaves the real log open.
  server(event::OpenChannel{7, "Server Log"});
  EXPECT_FALSE(tabs().serverLog().channelId);
  server(event::CloseChannel{7});
  EXPECT_EQ(tabs().named("server log"), &tabs().serverLog());
}

TEST_F(ConsoleTest, AKeywordIsNoCommand) {
  // Typed by the player, these would be a broadcast and a private message to Ben. A clicked
  // keyword was written by somebody else and is sent to the NPCs as it stands.
  for (const char* keyword : {"#b hello", "*Ben* hello"}) {
    tabs().openNpcs().view().keywordClicked(keyword);
    const std::string line = sent();
    EXPECT_EQ(line, asSent(request::TalkPrivately{NpcTo, "NPCs", keyword}));
  }
}

TEST_F(ConsoleTest, TheNpcTabFollowsTheVersion) {
  play(810);
  EXPECT_FALSE(tabs().named("NPCs"));
  play(1525);
  EXPECT_TRUE(tabs().named("NPCs"));
}

TEST_F(ConsoleTest, OnlyAWorldThatTellsLocateOptionsOffersThem) {
  // The second round starts a new game without the options, so the button that the first has shown
  // must be off again.
  for (const bool tells : {true, false}) {
    play(1525);
    if (tells) server(event::LocateOptions{});
    EXPECT_EQ(root().find("exivaOption").isOn(), tells);
  }
}

TEST_F(ConsoleTest, WhoHasScrolledUpKeepsHisPlace) {
  LineView& view = tabs().local().view();
  const auto add = [&](int count) {
    while (count--) hear("Ben", Say, "a");
  };
  add(100);
  // Noted while the view is at its end; the check after it makes sure that the last line is really
  // visible there.
  const int bottom = view.pointOf(99, 0).y;
  EXPECT_TRUE(view.containsPoint(view.pointOf(99, 0)));
  view.parent()->find<ScrollBar>("consoleScrollBar").decrement(200);
  const Point read = view.pointOf(80, 0);
  add(5);
  // The tab holds 100 lines, so five new ones drop the five oldest, and the line that was number
  // 80 is now 75. It must stand at the same point, or the text would move under the reader's eyes.
  EXPECT_EQ(view.pointOf(75, 0), read);

  chat().readOnly.show(tabs().local());
  view.selectAll();
  setOption(&Options::consoleMaxLines, 2);
  EXPECT_EQ(view.selectedText(), "Ben: a\nBen: a") << "what is left of it";
  EXPECT_EQ(chat().readOnly.view().lines().size(), 2u);
  add(50);
  // With a limit of two there is nothing left to scroll, so the view follows the newest line
  // again.
  EXPECT_EQ(view.pointOf(1, 0).y, bottom);
}

TEST_F(ConsoleTest, ANarrowChatShowsATabBesideItsButtons) {
  auto& screen = *loaded<GameInterface>();
  screen.setViewMode(ViewMode::Full);
  talkTo("Bartholomew the Very Wise One");
  chat().readOnly.show(tabs().current());
  Widget& panel = screen.bottomPanel();
  // Takes the smallest width to which the player can drag the panel, together with a very long
  // name, as the hardest case for the tab and the buttons beside it.
  panel.setWidth(panel.find<ResizeBorder>("rightResizeBorder").minimum());
  pass(1);
  const Rect tab = tabs().current().rect();
  EXPECT_GT(tab.width, 60);
  EXPECT_LE(tab.right(), panel.find("nextChannelButton").rect().x);
  EXPECT_LE(panel.find("extendedViewHide").rect().right(), panel.rect().right());
}

TEST_F(ConsoleTest, SavingAppends) {
  hear("Ben", Say, "Gr\xFC\xDF dich");
  // The slash in the name of the world becomes an underscore, so the name cannot point into
  // another folder.
  for (int times = 0; times < 2; ++times) saveChat(tabs().local().lines(), "../W", "Ann", "T");
  const std::string text = Files::the().read("/.._W - Ann - T.txt").value_or("");
  // Two equal sections of n characters with a line break between them make 2n + 1, and the
  // division by two gives exactly n. The letters outside ASCII are one byte each in the chat and
  // UTF-8 in the file.
  const std::string section = text.substr(0, text.size() / 2);
  EXPECT_TRUE(section.starts_with("\nChannel saved at ") && section.ends_with("\nBen: Gr\u00FC\u00DF dich")) << text;
  EXPECT_EQ(text, section + "\n" + section);

  shown();
  // A folder with the name of the file makes reading fail. The tabs were emptied just before, so a
  // message that reports success would show.
  Files::the().makeFolder("/W - Ann - T.txt");
  expectLog("cannot be read");
  saveChat(tabs().local().lines(), "W", "Ann", "T");
  EXPECT_EQ(shown(), "") << "nothing says that it was saved";
}

TEST_F(ConsoleTest, ScriptsHaveTabsAndFilters) {
  // The tab is found as "finds" too, and the whole table of styles is accepted in place of one
  // style. The swallowed "secret" gives true and is missing from the history, which holds one
  // entry after the second, sent one.
  runScript(R"(
    local console = modules.game_console
    local tab = console.addTab("Finds", false)
    console.addText("a coin", console.SpeakTypesSettings, "finds", "")
    console.consoleTabBar:getTabPanel(tab):childById("consoleBuffer"):lastChild():setColoredText("{gold, #ffff00}")
    console.addPrivateText("b", console.SpeakTypesSettings.private, "Ben", false, "Ben")
    assert(console.SpeakTypes[MessageModes.NpcFrom].color == "#5FF7F7")
    local function swallow(line) return line == "secret" end
    console.addFilter(swallow)
    assert(console.sendMessage("secret") == true)
    console.removeFilter(swallow)
    assert(console.sendMessage("secret") == nil and #console.messageHistory == 1)
  )");
  EXPECT_EQ(shown(), "Local Chat| b\nFinds| gold\n");
}

}  // namespace
}  // namespace qn::game_console
