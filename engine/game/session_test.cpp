/*
 * Plays the server against the one shared session and checks what the player, scripts and the
 * server notice of it. Events go in through server(), time moves on by pass(), and sent() or
 * moved() tell what the client has sent since they were last asked. Signals are written as words
 * into one log, so a single comparison covers both what happened and in which order. Since session
 * and world are shared, a test that plays several games calls SetUp() again between them. Much of
 * it concerns late answers: which requests wait for a ping to come back, and what slots and
 * targets mean by then.
 */
#include "engine/game/session.h"

#include <fmt/format.h>

#include "engine/game/published.h"
#include "engine/game/test_game.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/combat.h"
#include "engine/protocol/messages/forge.h"
#include "engine/protocol/messages/loot.h"
#include "engine/protocol/messages/trade.h"
#include "engine/script/script_host.h"

namespace qn {
namespace {

struct SessionTest : TestGame {
  // Each signal adds a word and a space to the log. The end is logged as "end" only if the local
  // player still exists while gameEnded is raised, and as "nobody" otherwise, so the tests also
  // hold the session to removing him after its handlers have run.
  SessionTest() {
    connect(owner.get(), session().gameStarted, [this] { log += "start "; });
    connect(owner.get(), session().gameEnded, [this] { log += session().localPlayer() ? "end " : "nobody "; });
    connect(owner.get(), session().loggedOut, [this] { log += "logout "; });
    connect(owner.get(), session().connectionFailed,
            [this](const std::string&, int code) { log += std::to_string(code) + " "; });
  }
  void openBag(std::uint8_t container, std::vector<ItemData> items) {
    event::ContainerOpen open{.container = container, .item = {kBag}, .name = "bag", .capacity = 8};
    // The size has to be read before the next line moves the items away.
    open.size = static_cast<std::uint16_t>(items.size());
    open.items = std::move(items);
    server(open);
  }
  /// From which slot to which things were moved since the last call: "0>2 1>", the second one out of the bag.
  std::string moved() {
    std::vector<std::string> moves;
    // The lines below are views into this string, so it must live as long as they do.
    const std::string all = sent();
    for (const std::string_view line : split(all, '\n')) {
      const auto slot = [&](std::string_view place) {
        // Matches a slot of container 0, which is the one the callers open. Any other place, such
        // as the ground, gives an empty string, hence "2>" for a drop on the ground. One character
        // is taken, so slots above 9 would be cut short.
        const std::string named = fmt::format("{}: {{x: 65535, y: 256, z: ", place);
        const std::size_t at = line.find(named);
        return std::string(at == line.npos ? "" : line.substr(at + named.size(), 1));
      };
      // Other requests are left out of the result, but they are used up with it: a later sent() no
      // longer shows them.
      if (line.starts_with("move ")) moves.push_back(slot("{pos") + ">" + slot("toPos"));
    }
    return join(moves, " ");
  }
  // Reads the property that scripts see, which rises while an answer is late, and not the last
  // measured ping.
  static int lag() { return fromValue<int>(session().get("ping")); }
  std::string log;
};

TEST_F(SessionTest, StartsAndEndsOnceHoweverItEnds) {
  enter();
  server(event::GameStart());
  EXPECT_TRUE(session().isOnline());
  EXPECT_EQ(player().name(), "Ann");
  server(event::GameSessionEnd{1});
  // The line breaks after the game has ended, which must add neither a code nor a second end to
  // the log.
  session().fail("reset", 104);
  EXPECT_EQ(std::exchange(log, {}), "start end ");
  EXPECT_FALSE(session().localPlayer());
  EXPECT_TRUE(world().creatures().empty());

  // The connections made in the constructor outlast this, so the next game writes into the same
  // log. That is why each comparison before a SetUp() also empties it.
  SetUp();
  enter();
  // Without a word from the server, the code of the failure is told before the end.
  session().fail("reset", 104);
  EXPECT_EQ(std::exchange(log, {}), "start 104 end ");

  SetUp();
  enter();
  session().safeLogout();
  EXPECT_EQ(sent(), "safeLogout\n");
  // After a logout was asked for, the break counts as its success: "logout" stands where the code
  // 2 would.
  session().fail("closed", 2);  // how some servers say goodbye
  EXPECT_EQ(std::exchange(log, {}), "start logout end ");

  SetUp();
  // A game that never started does not end either, so the log stays empty.
  server(event::GameLoginError{"No such character."});
  EXPECT_EQ(log, "");
  EXPECT_FALSE(session().isOnline());
}

TEST_F(SessionTest, ABreakAfterARefusedLogoutIsNone) {
  enter();
  server(event::PingBack());
  session().safeLogout();
  // The answer that comes 1100 ms after the request shows that the logout was refused. The break
  // that follows is a failure again and logs its 2.
  pass(1100);
  server(event::PingBack());  // he is still there
  session().fail("closed", 2);
  EXPECT_EQ(std::exchange(log, {}), "start 2 end ");

  SetUp();
  enter();
  server(event::PingBack());
  // The line was silent for 3000 ms before he asked, so the break is no answer to the logout: both
  // the code and the logout are logged.
  pass(3000);  // the line is dead already
  session().safeLogout();
  session().fail("closed", 2);
  EXPECT_EQ(std::exchange(log, {}), "start 2 logout end ");

  SetUp();
  enter();
  server(event::PingBack());
  pass(1500);
  session().safeLogout();
  // The server is silent for 1500 ms before the request and 9000 ms after it, yet it ends the game
  // properly. No code may appear in the log.
  pass(9000);  // until the server has heard him
  server(event::PingBack());
  server(event::GameSessionEnd());
  EXPECT_EQ(log, "start logout end ");
}

TEST_F(SessionTest, ALineThatStandsIsTold) {
  enter();
  pass(50);
  // The ping is answered after 50 ms, and that is the lag.
  server(event::PingBack());
  EXPECT_EQ(lag(), 50);
  int told = 0;
  connect(owner.get(), session().pinged, [&](int ms) { told = ms; });
  // No answer comes for 9500 ms. The signal has to tell of the growing wait meanwhile, rather than
  // only once an answer is there.
  pass(9500);
  EXPECT_GT(told, 7000);
  EXPECT_GE(lag(), told);
  server(event::PingBack());
  pass(1000);
  // The first answer ends the long wait, and the second, 1000 ms later, has to bring the lag down
  // to 1000 or less.
  server(event::PingBack());
  EXPECT_LE(lag(), 1000) << "a second after it goes on";

  SetUp();
  enter();
  // No ping was ever answered here, so 10000 ms of silence prove nothing about the line.
  pass(10000);
  EXPECT_TRUE(session().isConnectionSound()) << "this server answers no pings";
}

TEST_F(SessionTest, NothingOfAnOldSessionReachesTheNext) {
  enter();
  session().setFeature(Feature::GameForceFirstAutoWalkStep, true);
  server(event::AddVip{.id = 7, .name = "Bea"});
  server(event::ContainerOpen{.container = 0, .item = {kBag}, .name = "bag", .capacity = 8});
  // A handler begins the next one at once; what the message of the old one still holds is not for it.
  auto again = connect(owner.get(), session().gameEnded, [this] { SetUp(); });
  // Both messages travel in one packet, so the handler sets up the new game while LoginSuccess is
  // still unread. If reading went on, the new session would get a local player from the old
  // packet.
  OutputMessage out(session().dialect());
  writeMessage(out, event::GameSessionEnd{1});
  writeMessage(out, event::LoginSuccess{2000, {}});
  InputMessage in(out.bytes(), session().dialect());
  session().receive(in);
  // Otherwise a later end of a game would call SetUp() once more.
  again->disconnect();
  EXPECT_FALSE(session().localPlayer());
  EXPECT_TRUE(session().vips().empty());
  EXPECT_TRUE(session().containers().empty());
  EXPECT_FALSE(session().hasFeature(Feature::GameForceFirstAutoWalkStep));
  enter();
  EXPECT_TRUE(session().isOnline());

  // The reference keeps the old player alive beyond SetUp(), so that whatever he still had planned
  // could run. Nothing of it may be sent in the new game.
  const Ref<LocalPlayer> old = &player();
  session().send(request::Walk{Direction::North});
  SetUp();
  sent();
  pass(5000);  // he gives up the step
  EXPECT_EQ(sent(), "");
}

TEST_F(SessionTest, AVersionBeginsWithItsOwnFeatures) {
  session().forceLogout();
  int heard = 0;
  connect(owner.get(), session().clientVersionChanged, [&](int version) {
    heard = version;
    // Asked inside the handler, because the features must already fit the new version when the
    // signal is raised: present for 1510, absent for 860.
    EXPECT_EQ(session().hasFeature(Feature::GameProficiency), version >= 1510);
  });
  session().setClientVersion(1510);
  EXPECT_EQ(heard, 1510);
  session().setClientVersion(860);
  EXPECT_EQ(heard, 860);
}

TEST_F(SessionTest, SpeaksWithScriptsByName) {
  enter();
  publishGame(ScriptHost::the());
  // Throws the compiler's message if the text is wrong, so that a mistake in a script is not taken
  // for a result of the session.
  const auto run = [](std::string_view text) {
    const auto compiled = ScriptHost::the().compile(text, "test");
    if (!compiled.function) throw std::runtime_error(compiled.error);
    return compiled.function->call({});
  };
  // The fields arrive as separate arguments in the order of the event: "Bea", 8, "hi" and the x of
  // 100 make "Bea8hi100".
  run("g_session.onTalk = function(name, level, mode, text, channel, pos) heard = name .. level .. text .. pos.x end");
  server(event::Talk{.name = "Bea", .level = 8, .text = "hi", .pos = Position{100, 101, 7}});
  EXPECT_EQ(run("return heard"), Value("Bea8hi100"));

  session().setFeature(Feature::GameForgeConvergence, true);
  // This event arrives as one table, whose lists count from 1.
  run("g_session.onOpenForge = function(forge) heard = forge.fusionItems[1].tier end");
  server(event::OpenForge{.fusionItems = {{.tier = 3}}});
  EXPECT_EQ(run("return heard"), Value(3));

  server(event::AddThing{{101, 100, 7}, 255, creature(7)});
  ScriptHost::the().setGlobal("rat", Value(world().creature(7)));
  EXPECT_EQ(run("return g_session.joinChannel(9)"), Value(true));
  // The same object takes the form that each request wants: the id 7 for attack and inviteToParty,
  // a reference with position and stack place for look. The last call passes only the item id, and
  // the sub type keeps its default.
  run("g_session.attack(rat) g_session.look(rat) g_session.inviteToParty(rat) g_session.useInventoryItem(266)");
  EXPECT_EQ(
      sent(),
      "joinChannel {channelId: 9}\n"
      "attack {creature: 7}\n"
      "look {thing: {pos: {x: 101, y: 100, z: 7}, stackPos: 1, itemId: 0, creatureId: 7}, fromBattleList: false}\n"
      "inviteToParty {creature: 7}\n"
      "useInventoryItem {itemId: 266, subType: -1}\n");
  EXPECT_EQ(run("return g_session.getAttackedCreature() == rat"), Value(true));
  EXPECT_EQ(run("return g_session.requestWheel(rat)"), Value(false));  // not in this version

  // Objects of the world tell themselves what concerns them.
  run("told = ''"
      "for _, name in ipairs {'onSpellsChange', 'onManaChange', 'onContainerOpen'} do"
      "  g_session[name] = function() told = told .. 'twice' end "
      "end "
      "LocalPlayer.onSpellsChange = function(player, spells) told = told .. player:getId() .. #spells end "
      "g_world.onStaticText = function(thing, text) told = told .. thing:getName() .. text end");
  // If the session raised these signals as well, "twice" would be in the result. Expected are the
  // player's id 1000, the number of spells 2, and then the name and text of the rat.
  server(event::SpellsChange{{5, 6}});
  server(event::ManaChange{10, 40});
  server(event::Talk{.name = "Rat", .text = "Meep", .pos = Position{101, 100, 7}});
  EXPECT_EQ(run("return told"), Value("10002RatMeep"));
  EXPECT_EQ(run("return g_session.getLocalPlayer():getManaPercent()"), Value(25));
  server(event::AddVip{.id = 4, .name = "Ann"});
  EXPECT_EQ(run("return g_session.getVips()[4][1]"), Value("Ann"));
  for (std::uint8_t number : {2, 0, 1})
    server(event::ContainerOpen{.container = number, .item = {kBag}, .name = "bag"});
  EXPECT_EQ(run("local bags = '' "
                "for number, bag in pairs(g_session.getOpenContainers()) do bags = bags .. number .. bag:getName() end "
                "return bags"),
            Value("0bag1bag2bag"));
  session().forceLogout();
  // Offline, a request is refused with false instead of raising an error in the script.
  EXPECT_EQ(run("return g_session.joinChannel(9)"), Value(false));
}

TEST_F(SessionTest, KeepsContainersAndWhatIsWorn) {
  enter();
  server(event::InventoryChange{InventorySlot::Left, ItemData{kSword, 1}});
  openBag(2, {{kCoin, 50}, {kSword, 1}});
  Container* bag = session().container(2);
  ASSERT_TRUE(bag);
  // The reference keeps the coins alive after the server has removed them, so they can still be
  // asked below.
  const Ref<Item> coins = bag->item(0);
  EXPECT_EQ(coins->count(), 50);
  EXPECT_EQ(session().findPlayerItem(kSword), player().inventoryItem(InventorySlot::Left));
  EXPECT_EQ(session().findPlayerItem(kCoin), coins.get());

  std::string heard;
  connect(owner.get(), bag->itemAdded, [&](int slot, Item&) { heard += "add" + std::to_string(slot); });
  connect(owner.get(), bag->sizeChanged, [&](int size) { heard += "size" + std::to_string(size); });
  // The sword goes in at slot 0 and pushes the coins from 0 to 1. The item is told before the new
  // size.
  server(event::AddItem{2, 0, {kSword, 1}});
  EXPECT_EQ(heard, "add0size3");
  EXPECT_EQ(coins->position(), Position::inContainer(2, 1));  // it has moved
  EXPECT_EQ(session().find(coins->reference()), coins.get());
  server(event::ContainerUpdateItem{2, 1, ItemData{kCoin, 60}});
  EXPECT_EQ(bag->item(1), coins.get());  // the same stack
  EXPECT_EQ(coins->count(), 60);
  // Once removed, the coins have no container and are not in place, but whoever holds them can
  // still read their name.
  server(event::RemoveItem{2, 1});
  EXPECT_EQ(bag->size(), 2);
  EXPECT_FALSE(session().isInPlace(*coins));
  EXPECT_FALSE(coins->container());
  EXPECT_EQ(coins->name(), "gold coin");

  // A page with room for one item: the coin added at slot 0 leaves no room for the sword, which
  // must lose its container though no message removes it.
  event::ContainerOpen page{.container = 3, .item = {kBag}, .capacity = 1, .size = 1, .hasPages = true};
  page.items = {{kSword, 1}};
  server(page);
  const Ref<Item> pushedOff = session().container(3)->item(0);
  server(event::AddItem{3, 0, {kCoin, 1}});
  EXPECT_FALSE(pushedOff->container());  // it is on the next page now

  // A slot that is not there and a container that is not open are ignored. The open bag keeps its
  // two items.
  server(event::RemoveItem{2, 200});
  server(event::ContainerUpdateItem{2, 9, std::nullopt});
  server(event::AddItem{5, 0, {kSword, 1}});
  server(event::ContainerClose{5});
  EXPECT_EQ(bag->size(), 2);
}

TEST_F(SessionTest, ThingsStayThemselvesWhenTheirPageIsToldAgain) {
  enter();
  const auto open = [](std::vector<ItemData> items) {
    event::ContainerOpen open{.container = 0, .item = {kBag}, .name = "bag", .capacity = 8, .hasPages = true};
    open.size = static_cast<std::uint16_t>(items.size());
    open.items = std::move(items);
    server(open);
    return session().container(0);
  };
  const ItemData bag{kBag}, sword{kSword, 1}, coins{kCoin, 9};
  // The two bags are alike, so only their order tells them apart when the page comes again. With
  // coins put in front, the old bag 0 must be found at slot 1 and the old bag 1 at slot 2, as the
  // same objects.
  const std::vector<Ref<Item>> old = open({bag, bag, sword})->items();
  EXPECT_EQ(open({coins, bag, bag, sword})->items()[1], old[0]);  // loot came
  EXPECT_EQ(session().container(0)->item(2), old[1].get());
  EXPECT_EQ(session().find(old[1]->reference()), old[1].get());
  EXPECT_EQ(open({bag, bag, sword})->items(), old);  // and went
  EXPECT_EQ(open({bag, bag})->item(1), old[1].get());
  EXPECT_FALSE(session().isInPlace(*old[2]));

  const std::vector<Ref<Item>> bags = open({bag, bag, bag, bag})->items();
  // Four equal bags give no hint which of them has left. The move that was sent does: when three
  // remain, it is bag 2 that is missing, and 0, 1 and 3 stay who they were.
  session().send(request::Move{bags[2]->reference(), at(101, 100), 1});
  EXPECT_EQ(open({coins, bag, bag, bag, bag})->item(3), bags[2].get());  // loot comes first
  EXPECT_EQ(open({coins, bag, bag, bag})->items(),
            (std::vector{session().container(0)->items()[0], bags[0], bags[1], bags[3]}));
}

TEST_F(SessionTest, MovesGoOneAfterAnotherAndNameTheSlotsOfThatMoment) {
  enter();
  server(event::PingBack());
  openBag(0, {{kSword, 1}, {kCoin, 5}, {kBag}, {kBag}});
  const std::vector<Ref<Item>> items = session().container(0)->items();
  // Names the thing by the slot it has now. The session has to remember which thing was meant, as
  // the slot may be another by the time the move is sent.
  const auto drop = [&](int thing, const Position& to) {
    session().send(request::Move{items[thing]->reference(), to, 1});
  };
  // Removes the item in that slot, or none for -1, then answers the ping and returns the moves
  // that this released.
  const auto answer = [&](int gone) {
    if (gone >= 0) server(event::RemoveItem{0, static_cast<std::uint8_t>(gone)});
    server(event::PingBack());
    return moved();
  };
  // Slots 0 to 3 hold the sword, the coins and two bags. The first move goes at once and the next
  // four wait. When the sword has gone, its second move is dropped, the coins are at 0 and the
  // last bag at 2: "0>2". Then that bag is dropped from slot 2: "2>". With it gone, the last move
  // has no target left.
  drop(0, at(101, 100));
  EXPECT_EQ(moved(), "0>");
  drop(0, at(101, 100));  // once more
  drop(1, items[3]->position());
  drop(3, at(101, 100));
  drop(1, items[3]->position());
  EXPECT_EQ(moved(), "");
  EXPECT_EQ(answer(0), "0>2") << "the sword has gone; what was dropped on is the same bag";
  EXPECT_EQ(answer(-1), "2>");
  EXPECT_EQ(answer(2), "") << "the bag that is meant has gone";

  drop(2, at(101, 100));
  session().send(request::Use{items[1]->reference()});
  EXPECT_TRUE(sent().ends_with("itemId: 107, creatureId: 0}}\n")) << "all other requests go at once";
}

TEST_F(SessionTest, AMoveIntoAWindowThatTurnsMeansWhatWasSeenThere) {
  enter();
  lay(at(101, 100), kSword);
  server(event::PingBack());
  openBag(0, {{kCoin, 1}, {kBag}});
  const ThingRef sword = world().tile(at(101, 100))->topMoveThing()->reference();
  session().send(request::OpenParentContainer{0});
  session().send(request::Move{sword, session().container(0)->slotPosition(1), 1});
  // The other window has a bag at slot 1 as well, so neither the slot nor the kind of the item
  // shows the difference. The sword must not be put into a bag he has not seen.
  server(
      event::ContainerOpen{.container = 0, .item = {kBag}, .name = "chest", .capacity = 8, .items = {{kBag}, {kBag}}});
  server(event::PingBack());
  EXPECT_EQ(moved(), "");
}

TEST_F(SessionTest, LootOnItsWayMovesWhatIsMeantInABag) {
  enter();
  session().setFeature(Feature::GameThingQuickLoot, true);
  lay(at(101, 100), kSword);
  server(event::PingBack());
  openBag(0, {{kBag}, {kCoin, 5}});
  const Ref<Item> bag = session().container(0)->item(0), coins = session().container(0)->item(1);
  const request::Move intoBag{world().tile(at(101, 100))->topMoveThing()->reference(), bag->position(), 1};
  // Loot may arrive in the open bag and shift its slots, so the move and the trade offer that name
  // a slot have to wait.
  session().send(request::QuickLoot{2});
  sent();
  session().send(intoBag);
  session().send(request::OfferTrade{bag->reference(), 7});
  EXPECT_EQ(sent(), "");
  session().send(request::Use{coins->reference()});
  EXPECT_TRUE(sent().starts_with("use ")) << "in a fight, this cannot wait";
  // Each sword put in at slot 0 shifts the bag by one, from 0 to 1 and then to 2. The move
  // therefore goes from the ground to slot 2, and the trade offer, one answer later, names slot 2
  // as well.
  server(event::AddItem{0, 0, {kSword, 1}});
  server(event::PingBack());
  EXPECT_EQ(sent(), "") << "what he has used since may change slots, too";
  server(event::AddItem{0, 0, {kSword, 1}});
  server(event::PingBack());
  EXPECT_EQ(moved(), ">2");
  server(event::PingBack());
  EXPECT_TRUE(sent().starts_with("offerTrade {item: {pos: {x: 65535, y: 256, z: 2}"));
}

TEST_F(SessionTest, WhatHeGoesOnUsingHoldsUpHisMovesForASecond) {
  enter();
  server(event::PingBack());
  openBag(0, {{kCoin, 5}, {kSword, 1}, {kBag, 1}});
  const ThingRef coins = session().container(0)->item(0)->reference();
  session().send(request::Use{coins});
  for (const int slot : {1, 2})
    session().send(request::Move{session().container(0)->item(slot)->reference(), at(101, 100), 1});
  std::vector<int> movedAt;
  // In each turn he uses the coins again before the answer comes, so there is always a newer use
  // unanswered. The moves must not wait for that without end.
  for (int now = 100; now <= 5000; now += 100) {
    session().send(request::Use{coins});
    pass(100);
    server(event::PingBack());
    if (!moved().empty()) movedAt.push_back(now);
  }
  // The first answer comes at 100, so a wait of 1000 ms ends at 1100. The second move follows
  // within 300 ms instead of waiting another second.
  EXPECT_THAT(movedAt, testing::ElementsAre(1100, testing::Le(1400))) << "from the first answer on";
}

TEST_F(SessionTest, ALateRefusalMeansTheTargetBefore) {
  enter();
  server(event::PingBack());
  for (std::uint32_t id : {7, 8}) server(event::AddThing{at(102, 100), 255, creature(id)});
  session().attack(world().creature(7));
  session().attack(world().creature(8));
  // Neither attack has been answered yet, so this refusal can only mean creature 7, and creature 8
  // stays the target. After both answers, the same message means creature 8.
  server(event::AttackingCreatureChange{0});
  EXPECT_EQ(session().attackedCreature(), world().creature(8));
  for (int answered = 0; answered < 2; ++answered) server(event::PingBack());
  server(event::AttackingCreatureChange{0});
  EXPECT_FALSE(session().attackedCreature());

  session().attack(world().creature(7));
  // The attack and this ping share one time. A single answer must be enough for the next refusal
  // to count.
  session().measurePing();  // in the same millisecond
  server(event::PingBack());
  server(event::AttackingCreatureChange{0});
  EXPECT_FALSE(session().attackedCreature());
}

TEST_F(SessionTest, AMessageThatCanNotBeReadEndsNothing) {
  expectLog("The server's message can not be read");
  enter();
  // None of these can be read to the end. Such a message is logged, and the game goes on.
  for (const std::string& bytes : {std::string("\xff"), std::string("\x39\xff\xff"), std::string("\x3c\x01", 2)}) {
    InputMessage in(bytes, session().dialect());
    session().receive(in);
  }
  EXPECT_TRUE(session().isOnline());
}

TEST_F(SessionTest, WhatWaitsForAnAnswerThatCanNotBeReadGoesOn) {
  expectLog("The server's message can not be read");
  enter();
  server(event::PingBack());
  const std::int64_t pinged = session().measurePing();
  EXPECT_FALSE(session().hasAnswered(pinged));
  // Even a message that can not be read may hold the answer, so it has to release what waits for
  // this ping.
  InputMessage in("\xff\x1d", session().dialect());
  session().receive(in);
  EXPECT_TRUE(session().hasAnswered(pinged));
  // This server has answered a ping before, so here 10000 ms of silence do mean that the line is
  // bad.
  pass(10000);
  EXPECT_FALSE(session().isConnectionSound());
}

TEST_F(SessionTest, WhoStepsBackAfterAStepThatWasNotReadStandsWhereHeIs) {
  enter();
  session().send(request::Walk{Direction::South});
  // He is drawn on his way south before the server agrees. The server then names the place where
  // he stands already, so nothing moves, but the step drawn ahead must still be taken back.
  player().preWalk(Direction::South);
  server(event::CreatureMove{kPlayer, player().position()});
  EXPECT_EQ(player().drawnPosition(), player().position());
}

}  // namespace
}  // namespace qn
