// The whole way into a game, over a real connection to a server as small as can be.

#include "engine/game/published.h"
#include "engine/game/test_game.h"
#include "engine/protocol/connection.h"
#include "engine/protocol/login.h"
#include "engine/script/script_host.h"

namespace qn {
namespace {

// Client and server live in one thread and share the event loop, so nothing happens on either side
// unless waitFor() or a test turns it. The port is chosen by the system, hence listener->port()
// everywhere.
struct WorldLoginTest : testing::Test {
  // The client gets only the public half, made from the modulus; the server reads with the whole
  // key.
  static void SetUpTestSuite() { session().setServerKey(*RsaKey::ofPublic(key().modulus())); }
  static const RsaKey& key() {
    // Made once for all tests, so the key the session was given stays the one the server reads
    // with.
    static const RsaKey key = RsaKey::generate();
    return key;
  }

  WorldLoginTest() {
    session().setClientVersion(860);
    connect(owner.get(), session().gameStarted, [this] { log += "start "; });
    connect(owner.get(), session().gameEnded, [this] { log += "end "; });
    // The session's state at the moment of failure tells the two apart: still connecting means the
    // game was never reached.
    connect(owner.get(), session().connectionFailed,
            [this] { log += session().isConnecting() ? "refused " : "lost "; });
  }
  ~WorldLoginTest() override {
    owner->destroy();
    session().forceLogout();
    if (client) client->close();
  }

  // Only the first message is read with the RSA key. It brings the XTEA key, and its handler then
  // gives way to the one for ordinary requests.
  void accept(const Ref<Connection>& accepted) {
    client = accepted;
    client->setDialect(session().dialect());
    client->onReceive = [this](InputMessage& message) {
      client->enableXtea(readWorldLogin(message.getBytes(message.unread()), key()).xteaKey);
      client->onReceive = [this](InputMessage& message) { answer(message); };
    };
    client->startReceiving();
  }
  void answer(InputMessage& message) {
    // The kind is looked up in the dialect of this end, so it has to match what the client writes
    // with.
    const MessageKind* kind = findKind(requestKinds(), message.get<std::uint8_t>(), client->dialect());
    const Value fields = readValue(*kind, message);
    if (kind->name == std::string("ping")) client->send(event::PingBack());
    if (kind->name == std::string("talk")) said = fields.record().get("text").text();
    if (kind->name != std::string("loginWorld")) return;
    login = fields.record().get("characterName").text();
    // The id is that of the creature sent below, which is how the client knows its own character.
    client->send(event::LoginSuccess{1000, {{std::uint8_t(Feature::GameWingsAurasEffectsShader), true}}});
    Dialect switched = client->dialect();
    switched.set(Feature::GameWingsAurasEffectsShader);
    // Switched only after LoginSuccess has gone out in the old dialect, since the client learns of
    // the feature from that very message. The outfit below is written in the new one; switched
    // earlier or later, the two ends would read different fields.
    client->setDialect(switched);
    event::AddThing player{{100, 100, 7}, 0, {.category = 1}};
    player.thing.creature = CreatureData{.id = 1000, .name = "Ann"};
    player.thing.creature->outfit.shader = "glow";
    client->send(event::MapTiles{{{{100, 100, 7}, {player.thing}}}});
    client->send(event::GameStart());
  }
  void enter() {
    session().loginWorld(
        {.account = "1", .worldHost = "127.0.0.1", .worldPort = listener->port(), .characterName = "Ann"});
    // Anything in the log ends the wait too, so a failed login does not take the full five
    // seconds.
    EXPECT_TRUE(waitFor([this] { return session().isOnline() || !log.empty(); }));
  }
  template <class Condition>
  static bool waitFor(Condition condition) {
    // The condition is asked before the first turn and once more after the time is up, so a result
    // of the last turn still counts.
    for (const auto end = freshMillis() + 5000; !condition() && freshMillis() < end;) EventLoop::the().turn(10);
    return condition();
  }

  const Ref<Object> owner = make<Object>();
  std::string log, login, said;
  Ref<Connection> client;
  std::unique_ptr<Listener> listener =
      std::make_unique<Listener>(0, [this](const Ref<Connection>& accepted) { accept(accepted); });
};

TEST_F(WorldLoginTest, EntersPlaysAndNoticesALostLine) {
  enter();
  EXPECT_EQ(login, "Ann");
  ASSERT_TRUE(session().isOnline());
  EXPECT_EQ(*session().localPlayer()->outfit().shader, "glow");  // a feature that only the server switches
  EXPECT_EQ(session().localPlayer()->position(), (Position{100, 100, 7}));
  // Has a value only once the server's PingBack has come in.
  EXPECT_TRUE(waitFor([] { return session().ping().has_value(); }));
  EXPECT_TRUE(session().isConnectionSound());

  // Scripts may send what they put together themselves.
  publishGame(ScriptHost::the());
  // The opcode comes in as the script's argument, so the text holds no number that depends on the
  // version. The server reads the bytes as an ordinary talk request.
  const auto script = ScriptHost::the().compile(
      "local raw = OutputMessage.create() raw:addU8(...) raw:addString('by hand') "
      "g_session.getConnection():send(raw)",
      "test");
  const Value opcode = kindOf<request::Talk>().opcode;
  script.function->call({&opcode, 1});
  EXPECT_TRUE(waitFor([this] { return !said.empty(); }));
  EXPECT_EQ(said, "by hand");

  client->close();
  EXPECT_TRUE(waitFor([] { return !session().isOnline(); }));
  EXPECT_EQ(log, "start lost end ");
  // The server switched the feature for its own game; it must not leak into the next.
  EXPECT_FALSE(session().hasFeature(Feature::GameWingsAurasEffectsShader));
}

TEST_F(WorldLoginTest, ACancelledOrRefusedLoginIsNoGame) {
  session().loginWorld({.worldHost = "127.0.0.1", .worldPort = listener->port()});
  EXPECT_TRUE(session().isConnecting());
  session().cancelLogin();
  // Gives a late callback of the cancelled connection the time to show itself in the log.
  for (int i = 0; i < 20; ++i) EventLoop::the().turn(5);
  EXPECT_EQ(log, "");
  EXPECT_FALSE(session().connection());

  // The port is read before the listener goes; afterwards nobody answers there and the attempt is
  // refused.
  const int port = listener->port();
  listener = nullptr;
  session().loginWorld({.worldHost = "127.0.0.1", .worldPort = port});
  EXPECT_TRUE(waitFor([this] { return !log.empty(); }));
  EXPECT_EQ(log, "refused ");
}

}  // namespace
}  // namespace qn
