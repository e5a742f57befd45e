/*
 * Starts small Lua scripts as a bot set inside a test client and checks what comes of them: Lua
 * values, the status label, the message list, files and log lines. A typical test writes files
 * below /bot/test, starts the set with startSet(), lets time go by with pass() and then asks the
 * running set through run() or text(). A log line that a step must cause is announced with
 * expectLog() before that step. The last three tests need no running set: they call the functions
 * that copy, update and unpack set folders and compare the files on disk.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <thread>

#include "engine/graphics/image.h"
#include "engine/graphics/png.h"
#include "engine/protocol/messages/combat.h"
#include "engine/system/data.h"
#include "engine/system/http.h"
#include "engine/system/test_certificate.h"
#include "mods/game_bot/set_folder.h"
#include "mods/game_bot/test_bot.h"
#include "modules/module_test.h"

namespace qn::game_bot {
namespace {

using testing::HasSubstr;

// Each test gets a client that is already in the game with the bot loaded, but starts its own set.
// Apart from talk() and files, the helpers need the bot module to stay loaded, since bot() looks
// it up anew at each call.
struct ScriptSetTest : ModuleTest {
  ScriptSetTest() {
    loadBot();
    play();
    pass(30);
  }

  /// As the running set's own code.
  Value run(const std::string& code) {
    // The reference holds the set for the whole call, even when the code makes the bot let go of
    // it, as a reload may. A set must be running here.
    const Ref<ScriptSet> set = bot().runningSet();
    const CodeOwnerScope running(set.get());
    return set->compile(code, "test")->call({});
  }
  // Through tostring() a missing value arrives as "nil" and a truth value as "true", so that
  // several results can be joined and compared as one text.
  std::string text(const std::string& expression) { return run("return tostring(" + expression + ")").text(); }
  std::string status() { return bot().ui().find("statusLabel").text(); }
  void talk(const std::string& words) { server(event::Talk{.name = "Ann", .text = words}); }
  static Bot& bot() { return *loaded<Bot>(); }

  Files& files = Files::the();
};

// A.LUA shows that the case of the ending does not matter. The text file and the editor's lock are
// no valid Lua, so the start would fail if either were run.
TEST_F(ScriptSetTest, LoadsItsFilesInOrderAndEachBeginsOnTheMainTab) {
  files.write("/bot/test/A.LUA", "order = 'A' setDefaultTab('Other') dofile('/sub/b.lua')");
  files.write("/bot/test/sub/b.lua", "order = order .. 'b'");
  files.write("/bot/test/notes.txt", "no script");
  files.write("/bot/test/.#main.lua", "an editor's lock");
  files.write("/bot/test/look.qnui", "Mine < BotLabel\n  !text: order .. tostring(getfenv)\n");
  ASSERT_TRUE(startSet("label = UI.createWidget('Mine')"));
  // A.LUA sets 'A' and its dofile adds 'b'; getfenv is absent and gives "nil". A second 'b' would
  // mean that the file in the subfolder was also run by itself.
  EXPECT_EQ(text("label:getText()"), "Abnil");
  // A.LUA has chosen the tab Other, yet the label made by the main script stands on the main tab:
  // the choice ends with the file that made it.
  EXPECT_EQ(text("label:getParent() == addTab('main')"), "true");
  EXPECT_TRUE(ScriptHost::the().global("order").isNone());
}

TEST_F(ScriptSetTest, WhatHisOwnCodeAssignsStaysWithIt) {
  // The note names a.lua and tool.lua as copied files. b.lua and the main script are not in it and
  // so count as the player's own code.
  files.write("/bot/test/copied_files.txt", "checksum a.lua\nchecksum tool.lua\n");
  files.write("/bot/test/a.lua", R"(
    function tool() return type(hp()) .. type(say) .. type(time) .. type(cap()) end
    function routeStep() return load('return hp .. count')() end)");
  files.write("/bot/test/tool.lua",
              "local old = cap function cap() return old() .. ' oz' end");  // as he has changed it
  files.write("/bot/test/b.lua", "hp, say, now, time, count = 100, nil, -1, 'long', 5");
  ASSERT_TRUE(startSet("function sum() return hp + count end"));
  pass(20);
  // a.lua still finds the bot's hp, say and time after b.lua has assigned its own. Its cap() gives
  // a text, because the replacement comes from tool.lua, which is in the note too.
  EXPECT_EQ(text("tool()"), "numberfunctionnumberstring");
  // In parts: 100 + 5 is 105, mana is still a function, time is 'long', now is -1, and routeStep()
  // joins 100 and 5 to 1005. Text compiled by load() thus sees the player's values even when a
  // copied file compiles it.
  EXPECT_EQ(text("sum() .. type(mana) .. time .. now .. routeStep()"), "105functionlong-11005");
}

TEST_F(ScriptSetTest, AnotherStorageWouldNotBeSaved) {
  // The common line "storage = storage or {}" assigns the same table again and must stay allowed;
  // only a different table is refused.
  ASSERT_TRUE(startSet("storage.limit = 50 storage = storage or {}"));
  expectLog("storage cannot be replaced");
  run("storage = {}");
  EXPECT_EQ(text("storage.limit"), "50");
}

// Every call of add() ends by choosing another tab. The next handler must not inherit that choice,
// or its label would land on Other.
TEST_F(ScriptSetTest, WhatIsAddedLaterStandsOnTheTabOfItsScriptOrOnTheOneInSight) {
  ASSERT_TRUE(startSet(R"(
    setDefaultTab("Mine")
    function add() UI.Label("later") setDefaultTab("Other") end
    button = UI.Button("Add", add)
    onTalk(add)
    schedule(10, add)
    macro(50, function(m) add() m.setOff() end)
    row = setupUI("BotButton")
    row.onClick = function() UI.Label("clicked") end)"));
  run("button:click()");
  talk("now");
  pass(200);
  // The button and the row make two; the click, the talk, the scheduled call and the single run of
  // the macro add one label each, which gives 2 + 4 = 6.
  EXPECT_EQ(text("#addTab('Mine'):getChildren()"), "6");
  EXPECT_EQ(text("panel == mainTab"), "true");
  // This handler was set on the widget directly and not handed to a bot function, so its label
  // goes to the tab that is selected at that moment, as the seventh child.
  run("tabs:selectTab(tabs:getTab('Mine')) row:click()");
  EXPECT_EQ(text("#addTab('Mine'):getChildren()"), "7");
}

// Unlike a default tab chosen in a handler, a panel assigned there lasts: the macro sees mainTab
// before the click and the new window after it.
TEST_F(ScriptSetTest, APanelThatAHandlerHasChosenIsThereForTheOthers) {
  ASSERT_TRUE(startSet(R"(
    macro(50, function() seen = panel end)
    button = UI.Button("Show", function() panel = UI.createWindow("MainWindow") window = panel end))"));
  pass(200);
  EXPECT_EQ(text("seen == mainTab"), "true");
  run("button:click()");
  pass(200);
  EXPECT_EQ(text("seen == window"), "true");
}

TEST_F(ScriptSetTest, AFileKeepsItsLettersUntilAScriptAsksForTheGames) {
  const std::string list = "\xEF\xBB\xBFJo\u00E3o \u0142";
  files.write("/friends.txt", list);
  // Reading and writing back must keep every byte, the mark at the start included. A conversion on
  // the way would spoil files that other programs share.
  ASSERT_TRUE(startSet("list = g_files.read('/friends.txt') g_files.write('/friends.txt', list)"));
  EXPECT_EQ(files.read("/friends.txt"), list);
  EXPECT_EQ(text("inGameLetters(list) .. inGameLetters('\\137\\195\\163')"), "Jo\xE3o l\x89\u00E3");
}

TEST_F(ScriptSetTest, AScriptFromAWebPageMayHaveItsBlanks) {
  // Blanks copied from web pages are no white space to Lua. Between words they must not break the
  // script, and inside a quoted text the no-break space becomes a plain one.
  ASSERT_TRUE(startSet("\u00A0\u00A0words =\u00A0\u200B'exura\u00A0gr\u00E3n'"));
  EXPECT_EQ(text("words"), "exura gr\xE3n");
}

TEST_F(ScriptSetTest, SaysWhyItDoesNotLoad) {
  // Errors of wrong arguments carry the place in the script and not one in the bot's own files. In
  // the last case storage.x contains itself, so saving it must stop at a depth limit instead of
  // descending forever.
  const std::pair<const char*, const char*> cases[] = {
      {"macro(0, print)", "main.lua:1: Invalid timeout for macro: 0"},
      {"macro(100, 'name')", "Invalid callback for macro: nil"},
      {"macro(100, 5, print)", "Invalid name or hotkey for macro"},
      {"callback('onFoo', print)", "Wrong callback type: onFoo"},
      {"importStyle(5)", "Invalid parameter for importStyle, should be string"},
      {"importStyle('../other/a.qnui')", "lies outside /bot/test"},
      {"dofile('../other/main.lua')", "lies outside /bot/test"},
      {"load('x = = 1')", "unexpected symbol"},
      {"UI.Label({})", "/bot/test/main.lua:1: expected a text"},
      {"UI.LabelAndTextEdit('Name')", "/bot/test/main.lua:1: attempt to index"},
      {"storage.x = {} storage.x.x = storage.x keepByCharacter('storage.x')", "a table is nested too deeply"},
  };
  for (const auto& [script, reason] : cases) {
    expectLog(reason);
    EXPECT_FALSE(startSet(script)) << script;
    EXPECT_THAT(status(), HasSubstr(reason));
  }
}

TEST_F(ScriptSetTest, ReportsMisuseAndGoesOn) {
  // Prepares what the cases below run into: F1 is taken, so 'f1' is a duplicate whatever its case,
  // and the folder c exists while the files looked for in it do not.
  ASSERT_TRUE(startSet(R"(
    hotkey('F1', print) Config.create('c')
    route = Config.setup('cavebot_configs', UI.Config(), 'json', function() end))"));
  const std::pair<const char*, const char*> cases[] = {
      {"hotkey('f1', print)", "Duplicated hotkey: F1"},
      {"hotkey('nokey', 'Mine', print)", "Invalid hotkey keys Mine"},
      {"delay(5)", "Invalid usage of delay function"},
      {"listen()", "listen: invalid name"},
      {"addIcon('', {})", "Invalid id for addIcon"},
      {"addIcon('a', {switchable = false})", "Invalid callback for addIcon"},
      {"UI.Button('Heal', heal).onClick()", "callback not set!"},
      {"addIcon('b', {}, heal).onClick()", "callback not set!"},
      {"loadScript(5)", "Invalid path for loadScript: 5"},
      {"loadScript('/none.lua')", "File /none.lua doesn't exist"},
      {"loadScript('HTTP://a')", "Invalid url for loadRemoteScript: HTTP://a"},
      {"doScreenshot('../up')", "Invalid file name for doScreenshot"},
      {"Config.load('c', 'x')", "Config /bot/test/c/x.cfg doesn't exist"},
      {"Config.save('c', 'x', 5)", "Invalid config value type: number, should be table"},
      {"Config.save('c', '../../x', {})", "lies outside /bot/test"},
      {"Config.save('main.lua', 'x', {})", "Can't create config dir: /bot/test/main.lua"},
      {"Config.save('c', 'x', {a = 1}, 'cfg')", "should be a list of text pairs"},
      {"BotServer.init('a', '')", "Invalid params for BotServer.init"},
      {"BotServer.send('a')", "BotServer is not initialized"},
  };
  for (const auto& [call, line] : cases) {
    expectLog(line);
    // A wrong call gives nil and raises no error, so the code after it in a player's script still
    // runs.
    EXPECT_TRUE(run(std::string("return ") + call).isNone()) << call;
  }
  // Nineteen calls have been reported, but the list holds no more than five messages at a time.
  EXPECT_EQ(bot().ui().find("messages").children().size(), 5u);
  pass(5100);
  EXPECT_TRUE(bot().ui().find("messages").children().empty());

  // For a player who was away, until he hunts again.
  run("route.setOn()");
  expectLog("The hunt has ended: he is hurt.");
  run("endHunt('he is hurt.') info('Mira has logged in')");
  EXPECT_EQ(text("route.isOn()"), "false");
  // Both messages show at first. After 5.1 seconds the one from info() has gone, while the reason
  // for the end of the hunt stays through further waiting, until the route is switched on again.
  for (std::size_t messages : {2u, 1u, 1u}) {
    EXPECT_EQ(bot().ui().find("messages").children().size(), messages);
    pass(5100);
  }
  run("route.setOn()");
  EXPECT_TRUE(bot().ui().find("messages").children().empty());
}

TEST_F(ScriptSetTest, MacrosKeepTheirPeriodAndTheirDelay) {
  ASSERT_TRUE(startSet(R"(
    fast, held = 0, 0
    macro(10, function() fast = fast + 1 end)
    slow = macro(100, function() held = held + 1 delay(1000) end))"));
  pass(1000);
  // A period of 10 does not mean 100 runs: 17 to 20 in 1000 ms is one run about every 50 to 60 ms.
  EXPECT_THAT(run("return fast").whole(), testing::AllOf(testing::Ge(17), testing::Le(20)));
  EXPECT_EQ(text("held"), "1");
  // The delay of 1000 outweighs the period of 100, so there was one run. Without the delay the
  // macro is overdue and runs within the next 10 ms.
  run("slow.delay = nil");
  pass(10);
  EXPECT_EQ(text("held"), "2");
}

// The first two runs fail and the third succeeds. A failed run must count as a run, or the macro
// would be tried again at each tick and fill the log.
TEST_F(ScriptSetTest, AFailingMacroWaitsForItsNextTimeAndLeavesNoMarker) {
  ASSERT_TRUE(startSet("tries = 0 macro(1000, function() tries = tries + 1 assert(tries > 2, 'not yet') end)"));
  expectLog("Macro:  execution error: ");
  pass(1150);
  EXPECT_EQ(text("tries"), "1");
  pass(2000);
  EXPECT_EQ(text("tries"), "3");
  // Makes the macro due at once, with the count reset so that it fails again. _currentExecution
  // must be nil afterwards, or later calls would be taken for part of this macro.
  run("tries = 0 _macros[1].lastExecution = 0");
  pass(10);
  EXPECT_EQ(text("tries .. tostring(_currentExecution)"), "1nil");
}

TEST_F(ScriptSetTest, WhatFailsIsShownWhereverItCameFromAndLoggedOnce) {
  // In a set, error() reports its text and returns: the assert after it is still reached, which is
  // why both "not now" and "broken button" are expected from the one handler.
  ASSERT_TRUE(startSet(R"lua(
    button = UI.Button("Press", function() error("not now", 0) assert(false, "broken button") end)
    layout = setupUI("BotButton\n  id: p\n  @onClick: assert(false, 'broken layout')"))lua"));
  expectLog("[BOT] not now");
  for (const char* widget : {"button", "layout"}) {
    expectLog(widget == std::string("button") ? "broken button" : "broken layout");
    // Repeats the same failure, which must not repeat the log line. The label shows the reason
    // without the traceback.
    for (int i = 0; i < 3; ++i) run(std::string(widget) + ":click()");
    EXPECT_THAT(status(), HasSubstr("broken"));
    EXPECT_THAT(status(), testing::Not(HasSubstr("traceback")));
  }
}

TEST_F(ScriptSetTest, ASetThatEndedTheGameWhileItStartedStaysOff) {
  ASSERT_TRUE(startSet("storage.count = (storage.count or 0) + 1"));
  pass(10'000);
  // The marker exists only while a set is starting. After ten seconds the start counts as survived
  // and the marker is gone.
  EXPECT_FALSE(files.exists("/bot.starting/test"));
  // Puts the marker back, as if the client had ended during the start. The next refresh() must
  // then leave the set off instead of ending the game again.
  files.write("/bot.starting/test", "1 0");
  bot().refresh();
  EXPECT_FALSE(bot().runningSet());
  EXPECT_THAT(status(), HasSubstr("The game ended while test was starting"));
  storeChoice({true, "test"});  // the player tries again
  bot().refresh();
  // The first start made it 1 and the refused one ran no code, so the player's new attempt makes
  // it 2.
  EXPECT_EQ(text("storage.count"), "2");
  // Leaving the game so soon after the start has the same effect as a crash: the set is not
  // started at the next login, which would otherwise log him out again and again.
  run("schedule(10, function() g_session.safeLogout() end)");
  pass(50);
  session().forceLogout();
  play();
  pass(30);
  EXPECT_FALSE(bot().runningSet());
}

// Saving compares three states: what this client last saved, what the file holds now and what is
// to be saved. Changes of both sides are kept.
TEST_F(ScriptSetTest, WhatAnotherClientHasChangedIsKept) {
  ASSERT_TRUE(startSet("Config.save('routes', 'a', {{'say', 'x'}})"));
  run("storage.mark, storage.own = 'old', 1 saveConfig()");
  const std::string storage = "/bot/test/storage/profile_1.json", route = "/bot/test/routes/a.cfg";
  files.write(storage, replaceAll(files.read(storage).value(), "old", "theirs"));
  files.write(route, "say:theirs\n" + files.read(route).value());
  run("storage.own = 2 saveConfig() Config.save('routes', 'a', {{'say', 'x'}, {'say', 'y'}})");
  EXPECT_THAT(files.read(storage).value(), testing::AllOf(HasSubstr("theirs"), HasSubstr("\"own\": 2")));
  // Both started from say:x. The other client put a line before it and this one a line after it,
  // so the result has all three, with the common line once.
  EXPECT_EQ(files.read(route), "say:theirs\nsay:x\nsay:y\n");
}

TEST_F(ScriptSetTest, ScheduledCallsRunByTheirTimeAndAChainEndsEachTick) {
  ASSERT_TRUE(startSet(R"(
    order, links = "", 0
    for _, ms in ipairs({300, 100, 200}) do schedule(ms, function() order = order .. ms end) end
    local function link() links = links + 1 schedule(0, link) end
    link())"));
  // The calls were scheduled as 300, 100, 200 but run by their time. A link scheduled with 0 waits
  // for the next tick; if it ran in the same one, the chain would never let the tick end.
  pass(400);
  EXPECT_EQ(text("order"), "100200300");
  EXPECT_LT(run("return links").whole(), 200);
}

TEST_F(ScriptSetTest, AFailingHandlerSilencesNoOther) {
  ASSERT_TRUE(startSet(R"(
    heard = ""
    first = onTalk(function() heard = heard .. 1 end)
    onTalk(function(_, _, _, text) assert(text ~= "bad", "second fails") end)
    onTalk(function(_, _, _, text) heard = heard .. 3 if text == "rest" then delay(500) end return true end))"));
  bool isHeardByOthers = false;
  connect(owner.get(), Session::heard<event::Talk>(), [&] { isHeardByOthers = true; });
  expectLog("second fails");
  // "bad" gives 13 although the second handler fails in between. "rest" gives 13 and puts the
  // third handler to rest for 500 ms, so "skipped" gives only 1.
  for (const char* words : {"bad", "rest", "skipped"}) talk(words);
  EXPECT_THAT(status(), HasSubstr("second fails"));
  // Both ways of calling remove() work, and removing a handler twice does no harm. After the rest
  // is over, "again" reaches only the third handler and adds the last 3.
  run("first.remove() first:remove()");
  pass(520);
  talk("again");
  EXPECT_EQ(text("heard"), "131313");
  // The third handler returned true, which must not keep the client's own listeners from the
  // event.
  EXPECT_TRUE(isHeardByOthers);
}

// Registers a handler for each name in _callbacks and notes how many arguments it gets. Each event
// appends one digit, so "22" also shows that neither handler was called twice.
TEST_F(ScriptSetTest, EveryEventCanBeHeard) {
  ASSERT_TRUE(startSet(R"(
    counts = {}
    for name in pairs(_callbacks) do callback(name, function(...) counts[name] = (counts[name] or "") .. #{...} end) end)"));
  server(event::SpellGroupCooldown{1, 2000});
  session().localPlayer()->healthPercentChanged(*session().localPlayer(), 50, 100);
  EXPECT_EQ(text("counts.onGroupSpellCooldown .. counts.onCreatureHealthPercentChange"), "22");
}

TEST_F(ScriptSetTest, LeavesNothingBehindAlsoWhenItReloadsItself) {
  runScript("modules.game_bot.count = 0");
  const std::string script = R"(
    local bot = modules.game_bot
    local function leave()
      bot.connect(g_session, {onTalk = function() bot.count = bot.count + 1 end})
    end
    leave()
    window = UI.createWindow("MainWindow")
    label = g_widgets.createWidget("Label", modules.game_interface.getRightPanel())
    function again() reload() leave() end)";
  ASSERT_TRUE(startSet(script));
  // Weak references, so that the test itself does not keep the two widgets alive.
  const Weak<Object> window = run("return window").object(), label = run("return label").object();
  // After reload() the old code still connects once more through leave(). That connection must go
  // as well.
  run("again()");
  pass(20);
  talk("once");
  // One talk counts once: only the handler of the newly started set is left. The counter lives in
  // the module and was set from outside the set, so the reload does not reset it.
  EXPECT_EQ(runScript("return modules.game_bot.count").whole(), 1);
  EXPECT_FALSE(window || label);
}

TEST_F(ScriptSetTest, WhatItChangesInTheClientEndsWithIt) {
  ASSERT_TRUE(startSet(R"(
    function table.concat() return mine end
    function string.mine(text) return text .. '!' end
    function player.getHealth() return mine end
    function modules.client_textedit.edit() return mine end)"));
  // The second run replaces functions that the first had replaced. What is restored later must be
  // the client's own functions and not those of the first run.
  run("reload()");
  pass(20);
  EXPECT_EQ(text("('a'):mine() .. tostring(player:getHealth())"), "a!nil");
  ASSERT_TRUE(startSet(""));
  // With an empty set, concat() joins to "12" again, string.mine is gone and the health is a
  // number.
  EXPECT_EQ(text("table.concat({1, 2}) .. tostring(string.mine) .. type(player:getHealth())"), "12nilnumber");
  EXPECT_EQ(text("type(modules.client_textedit.edit('a'))"), "userdata");
}

TEST_F(ScriptSetTest, APictureThatIsPaintedAnewIsShown) {
  const std::string file = "/bot/test/logo.png";
  for (const int side : {8, 9}) {
    const std::size_t bytes = static_cast<std::size_t>(side * side) * 4;
    files.write(file, writePng({{side, side}, std::vector<std::uint8_t>(bytes)}));
    // Two writes in quick succession could get the same file time. Setting it to a different
    // second for each picture makes the change visible for certain.
    std::filesystem::last_write_time(files.written().placeOf(file),
                                     std::filesystem::file_time_type(std::chrono::seconds(side)));
    EXPECT_EQ(Image::load("/bot/test/logo")->size(), Size(side, side));
  }
}

TEST_F(ScriptSetTest, AStoppedSetIsFreed) {
  // Each part holds the ballast or itself through another kind of registration: macro, handler,
  // pending call, container, icon, style expression and config. One that is not released would
  // keep its whole set.
  const std::string script = R"(
    ballast = {}
    for i = 1, 100000 do ballast[i] = i end
    local m; m = macro(100, "Mine", function() return m, ballast end)
    local h; h = onTalk(function() return h end)
    schedule(99999, function() return ballast end)
    UI.Container(function() return ballast end)
    addIcon("a", {hotkey = "F1"}, function() return ballast end)
    row = setupUI("UIWidget\n  !text: #ballast")
    Config.setup("c", UI.Config(), "json", function() return ballast end))";
  const auto memoryAfterLoads = [&](int count) {
    for (int i = 0; i < count; ++i) startSet(script), pass(20);
    // Several rounds, because Lua frees an object with a finalizer only in a cycle after the one
    // that ran it.
    for (int i = 0; i < 5; ++i) runScript("collectgarbage()");
    return ScriptHost::the().memoryInKilobytes();
  };
  // Two loads come first, so that what is created once and then kept does not count as growth.
  // Even at 8 bytes an entry the ballast is 800 KB, so two sets left behind out of ten would
  // exceed the limit.
  const int before = memoryAfterLoads(2);
  EXPECT_LT(memoryAfterLoads(10) - before, 1000);
}

// The refused reload is only logged; the start that is under way goes on and succeeds.
TEST_F(ScriptSetTest, AReloadWhileItLoadsIsRefused) {
  expectLog("Can't reload while the config is loading");
  EXPECT_TRUE(startSet("reload()"));
}

TEST_F(ScriptSetTest, StorageIsSavedAsItChanges) {
  ASSERT_TRUE(startSet(""));
  // JSON has no infinity, so rate cannot be written as it is. It must not keep gold from being
  // saved.
  run("storage.rate, storage.gold = 1 / 0, 5");
  pass(6000);
  EXPECT_THAT(files.read("/bot/test/storage/profile_1.json").value(), HasSubstr("\"gold\": 5"));
  run("storage.gold = 6");
  // A later save must not bring back a folder that the player has deleted.
  ASSERT_TRUE(files.removeFolder("/bot/test"));
  pass(6000);
  EXPECT_FALSE(files.isFolder("/bot/test"));
}

TEST_F(ScriptSetTest, StorageIsNeverLostToAFailure) {
  const std::string file = "/bot/test/storage/profile_1.json";
  ASSERT_TRUE(startSet("storage.gold = 5"));
  expectLog("expected a table");
  // Breaks the bot's own list, so that the tick itself fails and not a handler. The set is
  // stopped, but its storage is still written.
  run("table.insert(_scheduler, 5)");
  pass(20);
  EXPECT_FALSE(bot().runningSet());
  EXPECT_THAT(*files.read(file), HasSubstr("\"gold\": 5"));

  ASSERT_TRUE(startSet(""));
  expectLog("Error while saving bot storage");
  // A function cannot be stored, neither as a value nor as a key. The file keeps the last good
  // gold of 5 and takes the new food; the 6 comes after the save.
  run("storage.gold, storage.food, storage[print] = print, 7, 1 saveConfig() storage.gold = 6");
  EXPECT_THAT(*files.read(file), testing::AllOf(HasSubstr("\"gold\": 5"), HasSubstr("\"food\": 7")));

  bot().clear();
  files.write(file, "{broken");
  expectLog("Error while reading storage (" + file + ")");
  EXPECT_FALSE(startSet(""));
  // As the file could not be read, saving must leave it alone, so that the player can still repair
  // it by hand.
  bot().save();
  EXPECT_EQ(files.read(file), "{broken");
}

TEST_F(ScriptSetTest, ADeletedSetStaysDeletedAndNoOtherTakesItsPlace) {
  ASSERT_TRUE(startSet(""));
  ASSERT_TRUE(files.removeFolder("/bot/test"));
  files.write("/bot/another/main.lua", "");
  // Repeated, because a press must neither create the folder nor make the bot switch to the other
  // set.
  for (int press = 0; press < 3; ++press) {
    bot().ui().find("enableButton").click();
    EXPECT_FALSE(bot().runningSet());
    EXPECT_THAT(status(), HasSubstr("There is no folder /bot/test."));
  }
  EXPECT_FALSE(files.isFolder("/bot/test"));
}

TEST_F(ScriptSetTest, StorageKeepsNumbersAndTextsApartAsKeys) {
  ASSERT_TRUE(startSet(""));
  // JSON knows only texts as keys, so a number needs a written form of its own. The texts in
  // brackets look like such a form and must still come back as texts; the second table has a hole
  // at 2.
  run(R"(storage.t = {{[3031] = "a", ["3031"] = "b", ["[3031]"] = "c", ["[[3031]"] = "d", [-0.5] = "e", ["[x]"] = "f"},
                      {"g", nil, "h"}, {"i", "j"}})");
  bot().refresh();
  run("keyed, holed, list = storage.t[1], storage.t[2], storage.t[3]");
  EXPECT_EQ(
      text(R"(keyed[3031] .. keyed["3031"] .. keyed["[3031]"] .. keyed["[[3031]"] .. keyed[-0.5] .. keyed["[x]"] ..
                    holed[1] .. holed[3] .. table.concat(list))"),
      "abcdefghij");
}

TEST_F(ScriptSetTest, SlowWorkIsReportedWithItsPlace) {
  ASSERT_TRUE(startSet("macro(1000, 'Heavy', function() work() end).setOn()\nonTalk(function() work() end)"));
  // The scripts look up work when they call it, so it can be defined after the start. It lets 150
  // ms pass, and the line break in the script puts the two calls on different lines of the report.
  bot().runningSet()->define("work", [] { passTime(150); });
  expectLog("Slow macro (150ms): Heavy - /bot/test/main.lua:1");
  expectLog("Slow onTalk (150ms): /bot/test/main.lua:2");
  pass(1200);
  talk("hello");
}

TEST_F(ScriptSetTest, ConfigsTakeTheFormOfTheirValueAndBrokenOnesAreKept) {
  files.write("/bot/test/c/bad.json", "{oops");
  ASSERT_TRUE(startSet(R"(
    Config.save("c", "pairs", {{"goto", "1,2,3"}})
    Config.save("c", "forced", {{"goto", "1,2,3"}}, "json")
    Config.save("c", "record", {a = 1}))"));
  // A list of text pairs is saved as cfg unless json is asked for, and a record as json.
  EXPECT_EQ(files.read("/bot/test/c/pairs.cfg"), "goto:1,2,3\n");
  EXPECT_EQ(text("Config.load('c', 'forced')[1][2] .. Config.load('c', 'record').a"), "1,2,31");

  expectLog("Invalid json config (bad)");
  expectLog("it is kept as");
  // Saving over the unreadable file first puts it aside under another name. Config.list() does not
  // show that copy, but it is the second file in the folder.
  EXPECT_EQ(text("Config.save('c', 'bad', Config.load('c', 'bad'))"), "true");
  EXPECT_EQ(text("table.concat(Config.list('c'), ' ')"), "bad forced pairs record");
  EXPECT_EQ(files.read(files.listFiles("/bot/test/c")[1]), "{oops");
}

TEST_F(ScriptSetTest, ItsWebSettingsAreItsOwn) {
  // Taken before the set starts, to show that the client's own requests neither carry the set's
  // header nor use its timeout.
  const Http::Settings clients = Http::the().settings();
  ASSERT_TRUE(startSet("HTTP.timeout = 9 HTTP.setAgent('Mine') HTTP.addCustomHeader({Key = 'secret'})"));
  EXPECT_EQ(text("HTTP.getTimeout() .. HTTP.agent"), "9Mine");
  EXPECT_EQ(Http::the().settings().headers, clients.headers);
  EXPECT_EQ(Http::the().timeout(), clients.timeout);
}

TEST_F(ScriptSetTest, NoScriptReadsAPassword) {
  const Ref<Widget> field = Widget::createNeeded("PasswordTextEdit", &root());
  field->setId("secret");
  ASSERT_TRUE(
      startSet("field, seen = rootWidget.secret, '' field.onTextChange = function(_, a, b) seen = seen .. a .. b end"));
  for (const char* attempt :
       {"field:getText()", "field.text", "field:selectAll() or field:selectedText()",
        "modules.client_textedit.edit(field).text:getText()", "field:setPasswordMode(false) or field:getText()"}) {
    // Set anew for each attempt, so that onTextChange fires each time. Both the result of the
    // attempt and what the handler has collected must be empty.
    field->setText("swordfish");
    EXPECT_EQ(text(attempt) + text("seen"), "") << attempt;
  }
}

TEST_F(ScriptSetTest, ARemoteScriptRunsFromTheCacheWhileItsServiceIsDown) {
  const Certificate certificate;
  certificate.trust(files.writeFolder() + "trusted.pem");
  boost::asio::io_context context;
  // Port 0 lets the system choose a free one, which the script then gets in its address.
  boost::asio::ip::tcp::acceptor acceptor(context, {boost::asio::ip::make_address("127.0.0.1"), 0});
  const std::string script =
      fmt::format("HTTP.timeout = 60 loadScript('HTTPS://localhost:{}/a.lua', function() ready = remote end)",
                  acceptor.local_endpoint().port());
  const auto loadsRemote = [&] {
    startSet(script);
    // The answer comes from another thread, so this polls until the callback has run, with a limit
    // in case it never does.
    for (int i = 0; i < 6000 && text("ready") == "nil"; ++i) pass(10);
    return text("ready") == "7";
  };
  std::thread service([&] { certificate.answer(acceptor, "remote = 7"); });
  EXPECT_TRUE(loadsRemote());
  // The thread uses the acceptor and must have ended before that is closed. Afterwards nothing
  // listens on the port, and the second load can succeed only from the cache.
  service.join();
  acceptor.close();
  EXPECT_TRUE(loadsRemote());
}

TEST_F(ScriptSetTest, ShippedSetsAreCopiedOnlyWhereTheyAreMissing) {
  for (const char* file : {"/shipped/one/a.lua", "/shipped/one/deep/er/b.lua", "/shipped/two/a.lua"})
    files.write(file, "shipped");
  files.write("/shipped/one/empty.lua", "");
  files.write("/shipped/common/a.lua", "common");
  files.write("/shipped/common/c.lua", "common");
  files.write("/bot/two/mine.lua", "mine");
  copyMissingSets("/shipped");
  // The set's own a.lua wins over the common one, c.lua is added from the common files and the
  // empty file is left out. The folder two exists already and gets nothing, not even the common
  // files.
  EXPECT_THAT(files.listFiles("/bot/one"), testing::ElementsAre("/bot/one/a.lua", "/bot/one/c.lua",
                                                                "/bot/one/copied_files.txt", "/bot/one/deep/er/b.lua"));
  EXPECT_EQ(files.read("/bot/one/a.lua"), "shipped");
  EXPECT_FALSE(files.isFolder("/bot/common"));
  EXPECT_THAT(files.listFiles("/bot/two"), testing::ElementsAre("/bot/two/mine.lua"));
}

TEST_F(ScriptSetTest, ASetThatThePlayerHasNotChangedFollowsTheShippedOne) {
  const auto ship = [&](const std::string& version, std::initializer_list<const char*> names) {
    files.removeFolder("/shipped");
    for (const char* name : names) files.write(std::string("/shipped/") + name, version);
  };
  const auto contents = [&] {
    std::string all;
    // Drops the nine characters of "/bot/one/" and leaves out the note, whose checksums change
    // with each version.
    for (const std::string& path : files.listFiles("/bot/one"))
      if (!path.ends_with(".txt")) all += path.substr(9) + "=" + files.read(path).value_or("") + " ";
    return all;
  };
  ship("1", {"common/a.lua", "one/b.qnui", "one/dropped.lua", "one/route.cfg"});
  copyMissingSets("/shipped");
  files.write("/bot/one/added.lua", "mine");
  for (const char* version : {"2", "3"}) {
    ship(version, {"common/a.lua", "one/b.qnui", "one/deep/new.lua", "one/route.cfg"});
    // One file is already new while the note still describes the old version. Its checksum is
    // found in the new note, so it does not count as changed by the player and the update is
    // completed.
    files.write("/bot/one/b.qnui", version);  // the program has ended here
    updateSet("/shipped", "one");
    // dropped.lua is removed as no longer shipped. route.cfg is no code and stays at 1, and
    // added.lua is in no note and stays.
    EXPECT_EQ(contents(), fmt::format("a.lua={0} added.lua=mine b.qnui={0} deep/new.lua={0} route.cfg=1 ", version));
  }
  // The new version brings an added.lua, but the player has his own of that name. Nothing at all
  // is updated, since new scripts beside an old one need not fit together.
  ship("4", {"common/a.lua", "one/b.qnui", "one/deep/new.lua", "one/added.lua"});
  updateSet("/shipped", "one");
  EXPECT_EQ(contents(), "a.lua=3 added.lua=mine b.qnui=3 deep/new.lua=3 route.cfg=1 ");
  ship("4", {"common/a.lua", "one/b.qnui", "one/deep/new.lua"});
  // Its checksum is now in neither note, so one changed file holds back the whole update.
  files.write("/bot/one/b.qnui", "mine");
  updateSet("/shipped", "one");
  EXPECT_EQ(contents(), "a.lua=3 added.lua=mine b.qnui=mine deep/new.lua=3 route.cfg=1 ");

  files.removeFile("/bot/one/copied_files.txt");
  files.write("/bot/one/b.qnui", "3");
  updateSet("/shipped", "one");
  EXPECT_EQ(contents(), "a.lua=3 added.lua=mine b.qnui=3 deep/new.lua=3 route.cfg=1 ") << "nobody knows what it was";
}

TEST_F(ScriptSetTest, ADownloadReplacesASetOnlyWhenItIsWhole) {
  files.write("/bot/old/mine.lua", "mine");
  files.write("/bot/old/storage/profile_2.json", "{}");
  files.write("/good.zip", packZip({{"a.lua", "a"}, {"../out.lua", "b"}}));
  // The name a cannot be both a file and a folder, so install() fails while it still writes to the
  // work folder, before the old set is touched.
  files.write("/clash.zip", packZip({{"a", "file"}, {"a/b", "in a folder of that name"}}));
  files.write("/junk.zip", "junk");
  allowLog("/set/a/b");
  allowLog("../out.lua");
  allowLog("junk.zip");
  // These names would lead out of the folder of the sets or below one of them. They are refused
  // before the archive is read.
  for (const char* name : {"", "..", "a/b", "a\\b"}) EXPECT_ANY_THROW(unpackSet(name, "/good.zip")) << name;
  for (const char* archive : {"/clash.zip", "/junk.zip"}) EXPECT_ANY_THROW(unpackSet("old", archive)) << archive;
  const std::string ownStorage = "/bot/old/storage/profile_2.json";
  EXPECT_THAT(files.listFiles("/bot/old"), testing::ElementsAre("/bot/old/mine.lua", ownStorage));
  unpackSet("old", "/good.zip");
  // The new set replaces the old one as a whole, so mine.lua is gone. The storage of a profile
  // that the archive lacks is carried over.
  EXPECT_THAT(files.listFiles("/bot/old"), testing::ElementsAre("/bot/old/a.lua", ownStorage));
  EXPECT_FALSE(files.exists("/bot/out.lua") || files.exists("/out.lua"));
}

}  // namespace
}  // namespace qn::game_bot
