/*
 * Plays a login server on the local machine that replies to each login with prepared bytes, and
 * checks that an unusable answer gives the player a general text and the log the exact reason.
 */
#include "modules/client_entergame/protocol_login.h"
#include "modules/gamelib/server_key.h"
#include "modules/module_test.h"

namespace qn::client_entergame {
namespace {

struct ProtocolLoginTest : ModuleTest {
  ~ProtocolLoginTest() override { loginState().currentRsa.clear(); }
};

TEST_F(ProtocolLoginTest, TheLogTellsWhyAnAnswerCannotBeRead) {
  const RsaKey key = RsaKey::generate();
  load({});
  session().setProtocolVersion(860);
  ASSERT_TRUE(setServerKey(key.modulus()));

  std::string says;
  Ref<Connection> client;
  // Port 0 lets the system pick a free one, which listener.port() then tells.
  const Listener listener(0, [&](const Ref<Connection>& accepted) {
    client = accepted;
    client->onReceive = [&](InputMessage& message) {
      // Takes the key out of the login before replying, as the client expects an encrypted answer
      // by then.
      client->enableXtea(readAccountLogin(message.getBytes(message.unread()), key).xteaKey);
      OutputMessage answer;
      answer.addBytes(says);
      client->send(answer);
    };
    client->startReceiving();
  });
  // The lengths are given because the bytes contain a zero, where a plain literal would end.
  const struct {
    std::string_view answer;
    const char* fault;
  } cases[] = {{{"\x64\x02\x03\0Ann", 7}, "cannot be read: the message ends too early"},
               {{"\x14\x02\0Hi", 5}, "cannot be read: it has no list of characters"}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.fault);
    expectLog(each.fault);
    says = each.answer;
    std::string heard;
    const Ref<ProtocolLogin> login = make<ProtocolLogin>();
    login->answers.onLoginError = [&](const std::string& text) { heard = text; };
    login->login("127.0.0.1", listener.port(), {"ann", "secret"});
    // Well below the login's 20 seconds, so the text heard cannot come from the time limit.
    pass(1000);
    EXPECT_EQ(heard, "The server's answer cannot be read.");
    login->destroy();
  }
}

}  // namespace
}  // namespace qn::client_entergame
