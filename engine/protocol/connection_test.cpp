/*
 * Runs real connections over the loopback interface, with the listener and both ends in one event
 * loop. The fixture's listener stores the accepted side in server and starts its receiving, and
 * messages land in atServer and atClient. Since nothing blocks, the tests turn the loop until a
 * condition holds. They cover framing under each protection, closing, failure codes and malformed
 * frames; the last two check the encryption alone.
 */
#include "engine/protocol/connection.h"

#include <gtest/gtest.h>

#include <boost/asio/ip/tcp.hpp>

#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/session.h"
#include "engine/system/test_loop.h"

namespace qn {
namespace {

struct ConnectionTest : testing::Test {
  Ref<Connection> client = new Connection, server;
  std::vector<std::string> atServer, atClient;
  int error = 0;
  // Port 0 gives each test a free port of its own. The callback sets onReceive before it starts
  // receiving, so no message is missed.
  Listener listener{0, [this](Ref<Connection> accepted) {
                      server = accepted;
                      server->onReceive = [this](InputMessage& in) { atServer.emplace_back(in.getBytes(in.unread())); };
                      server->startReceiving();
                    }};

  ConnectionTest() {
    client->onReceive = [this](InputMessage& in) { atClient.emplace_back(in.getBytes(in.unread())); };
    client->onError = [this](const std::string&, int code) { error = code; };
  }
  ~ConnectionTest() override {
    // The handlers hold a pointer to the fixture, so both ends are closed before its members go
    // away.
    client->close();
    if (server) server->close();
  }

  void open() {
    client->connect("127.0.0.1", listener.port());
    // Both are needed: the client may be connected before the event that hands over the server's
    // side has run.
    ASSERT_TRUE(turnUntil([&] { return client->isConnected() && server; }));
  }
  static OutputMessage message(std::string_view bytes) {
    OutputMessage out;
    out.addBytes(bytes);
    return out;
  }
};

TEST_F(ConnectionTest, MessagesArriveWholeAndInOrderUnderEveryProtection) {
  expectLog("too long to be sent");
  open();
  client->startReceiving();
  const std::string longest(65005, 'x');
  // Chosen for the padding under encryption: 7 bytes fill a block together with the count, 8 bytes
  // need 7 more, and 65,005 need 2.
  const std::vector<std::string> all = {"a", "1234567", "12345678", longest, "end"};
  const auto exchange = [&] {
    atServer.clear();
    atClient.clear();
    for (const std::string& bytes : all) {
      EXPECT_TRUE(client->send(message(bytes)));
      EXPECT_TRUE(server->send(message(bytes)));
    }
    turnUntil([&] { return atServer.size() == all.size() && atClient.size() == all.size(); });
    EXPECT_TRUE(atServer == all);
    EXPECT_TRUE(atClient == all);
  };
  exchange();
  for (Connection* side : {client.get(), server.get()}) side->enableChecksum();
  exchange();
  const XteaKey key = newXteaKey();
  for (Connection* side : {client.get(), server.get()}) side->enableXtea(key);
  exchange();
  // The server still sends checksums here. The flags in a frame tell the reader which of the two
  // it carries, so both directions can differ.
  client->enableSequencedPackets();  // each side when it likes
  exchange();
  server->enableSequencedPackets();
  exchange();
  // Five exchanges with five messages each.
  EXPECT_EQ(client->receivedMessages(), 25u);
  EXPECT_FALSE(client->send(message("")));
  EXPECT_FALSE(client->send(message(std::string(Connection::kLongestMessage + 1, 'x'))));
  EXPECT_EQ(error, 0);
}

TEST_F(ConnectionTest, ALastAnswerArrivesAlthoughTheServerClosesAtOnce) {
  open();
  client->startReceiving();
  client->send(message("login"));
  server->send(event::GameLoginError{std::string(60000, 'x')});
  server->close();
  ASSERT_TRUE(turnUntil([&] { return error != 0; }));
  // The answer is delivered before the end of the connection is reported, although the server
  // closed right after sending.
  ASSERT_EQ(atClient.size(), 1u);
  // One byte for the opcode, two for the length and 60,000 of text.
  EXPECT_EQ(atClient[0].size(), 60003u);
  EXPECT_EQ(error, kConnectionLost);
  EXPECT_FALSE(client->send(request::Talk{"hello?"}));
}

TEST_F(ConnectionTest, NothingIsHeardAfterClosing) {
  open();
  client->startReceiving();
  client->onReceive = [&](InputMessage&) {
    atClient.emplace_back();
    // Both messages may arrive in one read, so this also checks that deliver stops between two of
    // them.
    client->close();
  };
  server->send(message("one"));
  server->send(message("two"));
  // The condition does not come true, which gives the second message time to arrive if it were
  // going to.
  turnUntil([&] { return false; }, 50);
  EXPECT_EQ(atClient.size(), 1u);
  EXPECT_EQ(error, 0);
}

TEST_F(ConnectionTest, FailuresHaveTheirNumbers) {
  bool connecting = false;
  client->onError = [&](const std::string&, int code) {
    error = code;
    connecting = client->isConnecting();
  };
  int closedPort = 0;
  {
    Listener other(0, {});
    // A port that was just free and whose listener is gone after this block, so connecting to it
    // is refused.
    closedPort = other.port();
  }
  client->connect("127.0.0.1", closedPort);
  EXPECT_TRUE(client->isConnecting());
  ASSERT_TRUE(turnUntil([&] { return error != 0; }));
  EXPECT_EQ(error, kConnectionRefused);
  // onError is called before the connection closes, so its state is still the one in which it
  // failed.
  EXPECT_TRUE(connecting);
  EXPECT_FALSE(client->isConnecting());

  const Ref<Connection> silent = new Connection;
  silent->onError = [&](const std::string&, int code) { error = code; };
  silent->connect("127.0.0.1", listener.port());
  ASSERT_TRUE(turnUntil([&] { return silent->isConnected(); }));
  // Exactly the silence that is allowed. The connection succeeded, but not a byte came after it.
  passTime(30'000);
  EXPECT_EQ(error, kTimedOut);

  const Ref<Connection> nowhere = new Connection;
  nowhere->onError = [&](const std::string&, int code) { error = code; };
  nowhere->connect("no such host", 7171);
  EXPECT_TRUE(turnUntil([&] { return error == kAddressUnknown; }));
}

TEST_F(ConnectionTest, AStrangersBytesEndHisConnectionAlone) {
  expectLog("The connection ends");
  open();
  // Lengths are given because the texts contain zero bytes. The digits of the last one are added
  // separately, or the escape before them would swallow two of them. The first claims 16,777,215
  // bytes, and the third carries number 7 where 0 is due.
  const std::string strange[] = {
      std::string("\xFF\xFF\xFF\0", 4),          // far too long
      std::string("\5\0\0\2\0\0\0\0x", 9),       // a wrong checksum
      std::string("\4\0\0\4\7\0\0\0", 8),        // a running number ahead
      std::string("\2\0\0\2x", 5) + "y",         // shorter than its own checksum
      std::string("\x8\0\0\1", 4) + "12345678",  // encrypted without a key
  };
  for (const std::string& bytes : strange) {
    // Emptied so that the wait below sees the new connection and not the one from the round
    // before.
    server = nullptr;
    boost::asio::ip::tcp::socket socket(EventLoop::the().sockets());
    socket.connect({boost::asio::ip::make_address("127.0.0.1"), static_cast<std::uint16_t>(listener.port())});
    ASSERT_TRUE(turnUntil([&] { return bool(server); }));
    int failed = 0;
    server->onError = [&](const std::string&, int code) { failed = code; };
    socket.write_some(boost::asio::buffer(bytes));
    EXPECT_TRUE(turnUntil([&] { return failed != 0; }));
  }
  EXPECT_TRUE(atServer.empty());
  // The connection opened first has the same listener and is not touched by the failures of the
  // others.
  EXPECT_TRUE(client->isConnected());
}

TEST_F(ConnectionTest, AMessageThatItsReaderCannotUseIsLeftOut) {
  expectLog("A message was left out");
  open();
  server->onReceive = [&](InputMessage& in) {
    atServer.emplace_back();
    // Asks for more than the three bytes there are, which throws. The second message must reach
    // the handler all the same.
    in.getBytes(100);
  };
  client->send(message("one"));
  client->send(message("two"));
  EXPECT_TRUE(turnUntil([&] { return atServer.size() == 2; }));
  EXPECT_TRUE(server->isConnected());
}

TEST(EncryptionTest, XteaMatchesItsPublishedExample) {
  // Key 00010203 04050607 08090A0B 0C0D0E0F, text "ABCDEFGH", each as big-endian words.
  std::string bytes("DCBAHGFE");
  const XteaKey key = {0x00010203, 0x04050607, 0x08090A0B, 0x0C0D0E0F};
  xteaEncrypt(bytes, key);
  // Words are stored with the low byte first, so the bytes D0 F3 7D 49 are the word 497DF3D0, just
  // as "DCBA" is the word of "ABCD".
  EXPECT_EQ(bytes, "\xD0\xF3\x7D\x49\xB5\x2C\x61\x72");
  xteaDecrypt(bytes, key);
  EXPECT_EQ(bytes, "DCBAHGFE");
}

TEST(EncryptionTest, RsaKeysAsTexts) {
  const RsaKey key = RsaKey::generate();
  const auto again = RsaKey::ofPrivate(key.pem());
  ASSERT_TRUE(again);
  // The key read back from its text has to be the same one, which the modulus shows.
  EXPECT_EQ(again->modulus(), key.modulus());
  EXPECT_FALSE(RsaKey::ofPrivate("nonsense"));
  EXPECT_FALSE(RsaKey::ofPublic("12x"));
  EXPECT_FALSE(RsaKey::ofPublic(""));
  std::string tooShort = "x";
  // A text of one byte is refused rather than filled up.
  EXPECT_FALSE(key.encrypt(tooShort));
}

}  // namespace
}  // namespace qn
