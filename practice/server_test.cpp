#include "practice/server.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/protocol/messages/actions.h"
#include "engine/protocol/messages/containers.h"
#include "practice/test_client.h"
#include "practice/test_town.h"

namespace qn::practice {
namespace {

const Position kTemple = at(2, 2);

struct ServerTest : testing::Test {
  HeldClock clock;
  TestFolder folder;
  Ref<Server> server = open();

  // The small town lacks most of what the characters own, which is logged each time.
  ServerTest() { allowLog("There is no item"); }

  Ref<Server> open() { return make<Server>(Server::Options{folder.place(), folder.place() + "/made", 0}); }
  ~ServerTest() override { server->destroy(); }

  Position positionOf(const std::string& name) {
    const Player* player = server->game().playerNamed(name);
    return player ? player->position() : Position();
  }
  /// The text by which the world refuses, or "" when it answers otherwise.
  template <class Request>
  static std::string refusal(TestClient& client, const Request& request) {
    client.send(request);
    client.ask(request::Ping(), "pingBack");
    const Value* text = client.last("onTextMessage");
    return text ? text->record().get("text").text() : "";
  }
  static ThingRef on(const Position& at, std::uint16_t id) { return {at, 255, id, 0}; }

  /// What a login server answers, one word for each part.
  std::string logIn(const std::string& account, const std::string& password, int version = 860) {
    std::string answer;
    const Ref<Connection> line = make<Connection>();
    line->setDialect(Dialect::of(version));
    line->onConnect = [&] {
      AccountLogin login{.protocolVersion = static_cast<std::uint16_t>(protocolVersionOf(version)),
                         .clientVersion = static_cast<std::uint32_t>(version),
                         .xteaKey = newXteaKey(),
                         .account = account,
                         .password = password};
      line->send(*writeAccountLogin(login, line->dialect(), server->key()));
      if (line->dialect().has(Feature::GameLoginPacketEncryption)) line->enableXtea(login.xteaKey);
      line->startReceiving();
    };
    line->onReceive = [&](InputMessage& in) {
      readLoginAnswers(in, protocolVersionOf(version),
                       {.onLoginError = [&](const std::string& text) { answer += text; },
                        .onMotd = [&](const std::string&) { answer += "motd "; },
                        .onCharacterList =
                            [&](const Value& characters, const Value&, const std::string&) {
                              for (const Value& each : characters.list()) {
                                answer += each.record().get("name").text() + " ";
                                EXPECT_EQ(each.record().get("worldPort").whole(), server->port());
                              }
                            }});
    };
    line->connect(kHost, server->port());
    turnUntil([&] { return !answer.empty(); });
    line->close();
    return answer;
  }
};

TEST_F(ServerTest, TheLoginServerListsTheCharactersOfWhoKnowsThePassword) {
  server->conditions.motd = "1\nHello";
  EXPECT_EQ(logIn(kAccount, kPassword),
            "motd Sorrel Rowan Mira Tam Wren Joss Warden Aldric Linnet Corvin Hazel Tenzo ");
  EXPECT_EQ(logIn(kAccount, "guess"), "The account name or the password is wrong.");
  EXPECT_EQ(logIn("nobody", kPassword), "The account name or the password is wrong.");
  EXPECT_EQ(logIn(kAccount, kPassword, 1600), "This world is for clients of the versions 7.40 to 15.25.");
  server->conditions.loginError = "Closed today.";
  EXPECT_EQ(logIn(kAccount, kPassword), "Closed today.");
  server->conditions = {};
  for (int version : {740, 980, 1010, 1098, 1332, 1525}) {
    EXPECT_EQ(logIn(version < 840 ? kAccountNumber : kAccount, kPassword, version),
              "Sorrel Rowan Mira Tam Wren Joss Warden Aldric Linnet Corvin Hazel Tenzo ")
        << version;
    EXPECT_TRUE(TestClient(server->port(), "Rowan", version).hasEntered()) << version;
  }
}

TEST_F(ServerTest, AWorldThatCannotBeEnteredSaysWhy) {
  const auto answer = [&](const std::string& character, const std::string& password, const char* message) {
    TestClient client(server->port(), character, 860, password);
    const Value fields = client.waitFor(message);
    return fields.record().get("message").text();
  };
  EXPECT_EQ(answer("Rowan", "guess", "onGameLoginError"), "The account name or the password is wrong.");
  EXPECT_EQ(answer("Hild", kPassword, "onGameLoginError"), "This character does not belong to your account.");
  server->conditions.places = 0;
  EXPECT_EQ(answer("Rowan", kPassword, "onLoginWait"), "The world is full. You are on the waiting list.");
  server->conditions.worldError = "Closed today.";
  EXPECT_EQ(answer("Rowan", kPassword, "onGameLoginError"), "Closed today.");
}

TEST_F(ServerTest, StepsTakeTheirTimeAndWallsStopThem) {
  TestClient rowan(server->port(), "Rowan");
  ASSERT_TRUE(rowan.hasEntered());
  EXPECT_EQ(positionOf("Rowan"), kTemple);
  EXPECT_TRUE(rowan.last("onChangeWorldTime"));
  const auto start = freshMillis();
  for (int i = 0; i < 3; ++i) rowan.send(request::Walk{Direction::South});  // the third into the wall
  const Value cancelled = rowan.waitFor("onWalkCancel");
  EXPECT_EQ(cancelled.record().get("direction").whole(), 2);
  EXPECT_EQ(positionOf("Rowan"), at(2, 3));
  EXPECT_GE(freshMillis() - start, 300);

  // A teleport cancels the queued steps.
  for (int i = 0; i < 3; ++i) rowan.send(request::Walk{Direction::North});
  ASSERT_TRUE(turnUntil([&] { return positionOf("Rowan") != at(2, 3); }));
  server->game().move(*server->game().playerNamed("Rowan"), at(5, 3));
  turnUntil([] { return false; }, 800);
  EXPECT_EQ(positionOf("Rowan"), at(5, 3));
  server->game().move(*server->game().playerNamed("Rowan"), at(2, 3));
  rowan.ask(request::Ping(), "pingBack");

  // Stairs lead down, where the rest of the way means nothing, and a ladder up again.
  rowan.heard.clear();
  rowan.send(request::AutoWalk{{Direction::East, Direction::NorthEast, Direction::South}, at(2, 3)});
  const Value jumped = rowan.waitFor("onTeleport");
  EXPECT_EQ(fromValue<Position>(jumped.record().get("newPos")), at(4, 3, 8));
  EXPECT_EQ(refusal(rowan, request::Use{on(at(4, 2, 8), kLadder)}), "");
  EXPECT_EQ(positionOf("Rowan"), at(4, 3));
}

TEST_F(ServerTest, PlayersOfTwoVersionsSeeAndHearEachOther) {
  TestClient rowan(server->port(), "Rowan");
  ASSERT_TRUE(rowan.hasEntered());
  rowan.heard.clear();
  TestClient mira(server->port(), "Mira", 1525);
  ASSERT_TRUE(mira.hasEntered());
  const Value came = rowan.waitFor("onAddThing");
  EXPECT_EQ(came.record().get("thing").record().get("creature").record().get("name").text(), "Mira");
  mira.send(request::Walk{Direction::North});
  const Value moved = rowan.waitFor("creatureMove");
  EXPECT_EQ(fromValue<Position>(moved.record().get("newPos")), at(2, 1));

  mira.send(request::Talk{"Good day!"});
  EXPECT_EQ(rowan.waitFor("onTalk").record().get("text").text(), "Good day!");
  rowan.heard.clear();
  mira.send(request::TalkPrivately{MessageMode::PrivateTo, "rowan", "psst"});
  EXPECT_EQ(rowan.waitFor("onTalk").record().get("text").text(), "psst");
  EXPECT_EQ(refusal(mira, request::TalkPrivately{MessageMode::PrivateTo, "Nobody", "psst"}),
            "Nobody of that name is in the game.");
  mira.send(request::SafeLogout());
  EXPECT_FALSE(mira.waitFor("onGameSessionEnd").isNone());
  EXPECT_FALSE(rowan.waitFor("onRemoveThing").isNone());
}

TEST_F(ServerTest, EachViewerIsToldHisOwnOfACreature) {
  server->game().describingCreature.add([](Player& viewer, Creature& creature, CreatureData& data) {
    if (viewer.name() == "Rowan" && creature.name() == "Mira") data.shield = Shield::WhiteBlue;
  });
  TestClient rowan(server->port(), "Rowan"), tam(server->port(), "Tam");
  ASSERT_TRUE(rowan.hasEntered() && tam.hasEntered());
  for (TestClient* viewer : {&rowan, &tam}) {
    viewer->ask(request::Ping(), "pingBack");
    viewer->heard.clear();
  }
  TestClient mira(server->port(), "Mira");
  const auto shield = [](TestClient& viewer) {
    return fromValue<event::AddThing>(viewer.waitFor("onAddThing")).thing.creature->shield;
  };
  EXPECT_EQ(shield(rowan), Shield::WhiteBlue);
  EXPECT_EQ(shield(tam), Shield::None);
}

TEST_F(ServerTest, BelongingsAreMovedWithinTheRulesAndKept) {
  const Position back = Position::ofSlot(InventorySlot::Back), left = Position::ofSlot(InventorySlot::Left);
  {
    TestClient rowan(server->port(), "Rowan");
    ASSERT_TRUE(rowan.hasEntered());
    Player& player = *server->game().playerNamed("Rowan");
    const Ref<Item> backpack = player.worn[3];
    const auto applesCarried = [&] { return backpack->contents().front()->count(); };
    ASSERT_EQ(applesCarried(), 10);

    // He walks up to it first.
    const Value chest = rowan.ask(request::OpenContainer{on(at(6, 2), kChest), {}}, "onContainerOpen");
    EXPECT_TRUE(isNear(player.position(), at(6, 2)));
    EXPECT_EQ(chest.record().get("items").list().size(), 1u);
    rowan.ask(request::OpenContainer{on(back, kBackpack), {}}, "onContainerOpen");

    // Two apples from the chest join those in the backpack; the chest is told to have three.
    rowan.ask(request::Move{on(Position::inContainer(0, 0), kApple), Position::inContainer(1, 0), 2},
              "onContainerUpdateItem");
    EXPECT_EQ(applesCarried(), 12);
    // More than there are: all.
    rowan.ask(request::Move{on(Position::inContainer(0, 0), kApple), back, 60'000}, "onRemoveItem");
    // Dropped, and seen on the ground.
    rowan.ask(request::Move{on(left, kSword), at(5, 3), 1}, "onAddThing");

    server->game().addItem(at(5, 1), new Item(server->game().land().types().thingType(kAnvil)));
    const struct {
      request::Move move;
      const char* refusal;
    } cases[] = {
        {{on(back, kBackpack), Position::inContainer(1, 2), 1}, "It cannot lie in itself."},
        {{on(at(6, 2), kChest), back, 1}, "You cannot move this."},
        {{on(at(5, 1), kAnvil), left, 1}, "It is too heavy for you."},
        {{on(back, kBackpack), Position::ofSlot(InventorySlot::Head), 1}, "You cannot wear it there."},
        {{on(back, kBackpack), at(4, 5), 1}, "You cannot throw there."},  // behind the wall
        {{on(back, kApple), left, 1}, "That is not possible."},           // it is no apple
        {{on(Position::inContainer(9, 0), kApple), left, 1}, "That is not possible."},
        {{on(at(40, 40), kApple), left, 1}, "You are too far away."},
        {{on(back, kBackpack), Position{65535, 200, 0}, 1}, "That is not possible."},
    };
    for (const auto& [move, expected] : cases) EXPECT_EQ(refusal(rowan, move), expected);

    // Who walks away leaves the chest closed.
    rowan.heard.clear();
    server->game().move(player, at(2, 3));
    EXPECT_EQ(rowan.waitFor("onContainerClose").record().get("container").whole(), 0);
    EXPECT_TRUE(player.open.contains(1));
  }
  server->destroy();
  server = open();
  TestClient rowan(server->port(), "Rowan");
  ASSERT_TRUE(rowan.hasEntered());
  EXPECT_EQ(positionOf("Rowan"), at(2, 3));
  const Player& player = *server->game().playerNamed("Rowan");
  EXPECT_FALSE(player.worn[6]);
  int apples = 0;
  for (const Ref<Item>& item : player.worn[3]->contents())
    if (item->id() == kApple) apples += item->count();
  EXPECT_EQ(apples, 15);
}

TEST_F(ServerTest, DoorsOpenAndChairsTurn) {
  TestClient rowan(server->port(), "Rowan");
  ASSERT_TRUE(rowan.hasEntered());
  Player& player = *server->game().playerNamed("Rowan");
  server->game().move(player, at(4, 3));
  EXPECT_FALSE(server->game().land().isWalkable(at(4, 4)));
  EXPECT_EQ(refusal(rowan, request::Use{on(at(4, 4), kClosedDoor)}), "");
  server->game().move(player, at(4, 4));
  EXPECT_EQ(refusal(rowan, request::Use{on(at(4, 4), kOpenDoor)}), "Somebody stands in the way.");
  EXPECT_EQ(refusal(rowan, request::Rotate{on(at(4, 5), kChair)}), "");
  const Value greeting = rowan.ask(request::TalkInChannel{MessageMode::Say, 0, "Hi Hild!"}, "onTalk");
  EXPECT_EQ(greeting.record().get("text").text(), "Hello, Rowan.");
  EXPECT_EQ(refusal(rowan, request::Look{on(at(4, 5), kTurnedChair)}), "You see a chair.");
  EXPECT_EQ(refusal(rowan, request::Rotate{on(at(4, 4), kOpenDoor)}), "You cannot turn this.");
}

TEST_F(ServerTest, BrokenBytesEndTheirOwnLineAlone) {
  for (const char* part : {"A client is sent away", "The connection ends"}) allowLog(part);
  TestClient rowan(server->port(), "Rowan"), mira(server->port(), "Mira");
  ASSERT_TRUE(rowan.hasEntered() && mira.hasEntered());
  OutputMessage broken;
  broken.addBytes("\x2C\xFF\xFFno such text");
  rowan.line->send(broken);
  EXPECT_TRUE(turnUntil([&] { return rowan.isOver; }));
  EXPECT_FALSE(mira.ask(request::Ping(), "pingBack").isNone());

  // The character waits for its player to come back.
  EXPECT_TRUE(server->game().playerNamed("Rowan"));
  TestClient again(server->port(), "Rowan");
  EXPECT_TRUE(again.hasEntered());
  TestClient third(server->port(), "Rowan");
  EXPECT_TRUE(third.hasEntered());
  EXPECT_EQ(again.waitFor("onGameLoginError").record().get("message").text(),
            "This character has logged in elsewhere.");
  EXPECT_EQ(server->game().players().size(), 2u);
}

}  // namespace
}  // namespace qn::practice
