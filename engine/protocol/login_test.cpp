/*
 * Checks the login messages mostly by writing them with one side's functions and reading them back
 * with the other's, so both sides must agree on the layout. One test compares literal bytes
 * instead, because a mistake made alike in writer and reader would survive a round trip. Account
 * logins start from one filled-in example and use a key pair that the tests share. Replies pass
 * through a recorder that turns them into text, so a single comparison covers content and order.
 */
#include "engine/protocol/login.h"

#include <gtest/gtest.h>

#include "engine/protocol/numbers.h"

namespace qn {
namespace {

// Made on first use and then kept, since generating an RSA key is slow. The key differs from run
// to run, so a test must decrypt before it compares.
const RsaKey& serverKey() {
  static const RsaKey key = RsaKey::generate();
  return key;
}

// Fills in every field, even those the version does not send, so that a test can tell a dropped
// field from a delivered one. The account consists of digits because versions with account numbers
// accept nothing else.
AccountLogin example(int version) {
  AccountLogin login;
  login.systemId = 2;
  login.protocolVersion = static_cast<std::uint16_t>(protocolVersionOf(version));
  login.clientVersion = static_cast<std::uint32_t>(version);
  login.contentRevision = 0x1234;
  login.definitionsSignature = 0xD1D2D3D4;
  login.spritesSignature = 0x51525354;
  login.xteaKey = {1, 2, 3, 4};
  login.account = "1234567";
  login.password = "secret";
  login.authenticatorToken = "0815";
  login.stayLogged = true;
  login.rendererVendor = "vendor";
  login.renderer = "renderer";
  login.rendererVersion = "3.3";
  return login;
}

TEST(LoginTest, TheFirstPacketOfVersion860) {
  // The writer gets the modulus alone, as a client would; the private half in serverKey() opens
  // the block further down.
  const auto key = RsaKey::ofPublic(serverKey().modulus());
  ASSERT_TRUE(key);
  const auto out = writeAccountLogin(example(860), Dialect::of(860), *key);
  ASSERT_TRUE(out);
  std::string bytes = out->bytes();
  // Opcode, two 16-bit and three 32-bit numbers make 17 readable bytes; one RSA block as long as
  // the key follows.
  ASSERT_EQ(bytes.size(), 1 + 2 + 2 + 4 + 4 + 4 + key->size());
  // Numbers travel low byte first: 860 is 0x035C and becomes 5C 03. The explicit length keeps the
  // zero byte from ending the string.
  EXPECT_EQ(bytes.substr(0, 13), std::string("\x01\x02\x00\x5C\x03\xD4\xD3\xD2\xD1\x54\x53\x52\x51", 13));
  std::string block = bytes.substr(17);
  ASSERT_TRUE(serverKey().decrypt(block));
  // One zero byte, 16 of XTEA key, 2 + 7 of account and 2 + 6 of password make 34. The leading
  // zero keeps the block, taken as a number, below the modulus.
  EXPECT_EQ(block.substr(0, 34), std::string("\0\1\0\0\0\2\0\0\0\3\0\0\0\4\0\0\0\7\0"
                                             "1234567\6\0secret",
                                             34));
}

TEST(LoginTest, TheServerReadsEveryVersion) {
  const struct {
    int version;
    bool encrypted, token, renderer;
  } cases[] = {{740, false, false, false}, {772, true, false, false}, {860, true, false, false},
               {971, true, false, false},  {980, true, false, false}, {986, true, false, false},
               {1002, true, false, false}, {1061, true, false, true}, {1074, true, true, true},
               {1525, true, true, true}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.version);
    const AccountLogin sent = example(c.version);
    const auto out = writeAccountLogin(sent, Dialect::of(c.version), serverKey());
    ASSERT_TRUE(out);
    const AccountLogin read = readAccountLogin(out->bytes(), serverKey());
    EXPECT_EQ(read.clientVersion, sent.clientVersion);
    EXPECT_EQ(read.protocolVersion, sent.protocolVersion);
    EXPECT_EQ(read.account, sent.account);
    EXPECT_EQ(read.password, sent.password);
    EXPECT_EQ(read.spritesSignature, sent.spritesSignature);
    // Without encryption no key is sent, and the reader leaves the field at its default.
    EXPECT_EQ(read.xteaKey, c.encrypted ? sent.xteaKey : XteaKey{});
    EXPECT_EQ(read.authenticatorToken, c.token ? sent.authenticatorToken : "");
    EXPECT_EQ(read.stayLogged, c.token);
    // Version 1061 delivers the renderer alone; the later ones deliver vendor and renderer as one
    // text, which the reader does not split again.
    EXPECT_EQ(read.renderer, !c.renderer ? "" : c.version < 1072 ? "renderer" : "vendor renderer");
  }
}

TEST(LoginTest, WhatDoesNotFitIsNotSent) {
  AccountLogin login = example(860);
  // A password as long as the whole block cannot fit: zero byte, key, account and the two lengths
  // already take 28 bytes.
  login.password = std::string(serverKey().size(), 'x');
  EXPECT_FALSE(writeAccountLogin(login, Dialect::of(860), serverKey()));
  login = example(772);
  login.account = "rook";  // this version has account numbers
  EXPECT_FALSE(writeAccountLogin(login, Dialect::of(772), serverKey()));
}

TEST(LoginTest, AStrangersPacketIsBroken) {
  const std::string bytes = writeAccountLogin(example(860), Dialect::of(860), serverKey())->bytes();
  EXPECT_THROW(readAccountLogin(bytes, RsaKey::generate()), BrokenMessage);
  // The cut falls inside the encrypted block as long as the key has more than 83 bytes, since 17
  // readable ones come first.
  EXPECT_THROW(readAccountLogin(bytes.substr(0, 100), serverKey()), BrokenMessage);
  EXPECT_THROW(readAccountLogin("", serverKey()), BrokenMessage);
}

TEST(LoginTest, TheWayIntoAWorld) {
  const WorldLogin sent{2, 860, {5, 6, 7, 8}};
  const WorldLogin read = readWorldLogin(writeWorldLogin(sent, serverKey())->bytes(), serverKey());
  EXPECT_EQ(read.protocolVersion, 860);
  EXPECT_EQ(read.xteaKey, sent.xteaKey);
}

/// Writes down what a reply says.
std::string heard(const OutputMessage& reply, int protocolVersion) {
  std::string all;
  LoginAnswers answers;
  answers.onLoginError = [&](const std::string& text) { all += "error " + text + "\n"; };
  answers.onMotd = [&](const std::string& text) { all += "motd " + text + "\n"; };
  answers.onSessionKey = [&](const std::string& text) { all += "key " + text + "\n"; };
  answers.onUpdateNeeded = [&](const std::string& text) { all += "update " + text + "\n"; };
  // Reads nothing from the message, so this suits opcodes without a body; bytes of a body would be
  // taken for the next opcodes.
  answers.onOpcode = [&](std::uint8_t opcode, InputMessage&) { all += fmt::format("opcode {}\n", opcode); };
  answers.onCharacterList = [&](const Value& characters, const Value& account, const std::string& layout) {
    for (const Value& entry : characters.list()) all += entry.asText() + "\n";
    all += account.asText() + layout + "\n";
  };
  InputMessage in(reply.bytes(), reply.dialect());
  readLoginAnswers(in, protocolVersion, answers);
  return all;
}

TEST(LoginTest, RepliesAreHeardInTheirOrder) {
  OutputMessage out(Dialect::plain());
  writeMotd(out, "1\nWelcome!");
  out.add(std::uint8_t{99});
  writeSessionKey(out, "k");
  writeLoginError(out, "Closed.");
  out.addBytes("\x1E");
  // Opcode 0x0D takes the zero byte after it and is heard as an error; 0x11 carries a text, here
  // "s" with its length 1.
  out.addBytes(std::string_view("\x0D\0\x11\1\0s", 6));
  EXPECT_EQ(heard(out, 860),
            "motd 1\nWelcome!\nopcode 99\nkey k\nerror Closed.\nerror Client needs update.\n"
            "error Invalid authenticator token.\nupdate s\n");
}

TEST(LoginTest, CharacterListsOfAllVersions) {
  const std::vector<CharacterEntry> characters = {{"Rook", "Practice", "127.0.0.1", 7172, {}},
                                                  {"Pawn", "Other", "10.0.0.1", 7173, 1}};
  // Rook has no preview state: 860 leaves the field out, the newer versions deliver 0. The status
  // 2 that is written arrives in 1078, while the older ones read 0.
  const struct {
    int client, protocol;
    std::string_view rook, account;
  } cases[] = {
      {860, 860, "worldPort: 7172}", "{status: 0, subStatus: 1, premDays: 7}"},
      {1010, 1010, "worldPort: 7172, previewState: 0}", "{status: 0, subStatus: 1, premDays: 7}"},
      {1011, 1011, "worldPort: 7172, previewState: 0}", "{status: 0, subStatus: 1, premDays: 7}"},
      {1078, 1078, "worldPort: 7172, previewState: 0}", "{status: 2, subStatus: 1, premDays: 7}"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.client);
    const Dialect dialect = Dialect::of(c.client);
    OutputMessage out(dialect);
    writeCharacterList(out, c.protocol, characters, {2, 1, 7});
    const std::string text = heard(out, c.protocol);
    EXPECT_EQ(text.find(fmt::format("{{name: Rook, worldName: Practice, worldIp: 127.0.0.1, {}", c.rook)), 0u) << text;
    EXPECT_NE(text.find(c.account), text.npos) << text;
  }
  // Days that stand for no count stay, and an end in the past is negative.
  const Dialect dialect = Dialect::of(1100);
  // With no characters, the account's line is all that is heard.
  for (const int days : {0, 65535, -3}) {
    OutputMessage out(dialect);
    writeCharacterList(out, 1100, {}, {0, 1, days});
    EXPECT_EQ(heard(out, 1100), fmt::format("{{status: 0, subStatus: 1, premDays: {}}}\n", days));
  }
  OutputMessage extended(dialect);
  // "level" is no field of CharacterEntry: this form carries whatever keys the records have.
  writeExtendedCharacterList(extended, List{Record{{"name", "Rook"}, {"level", 8}}}, Record{{"premDays", 1}}, "wide");
  EXPECT_EQ(heard(extended, 1100), "{name: Rook, level: 8}\n{premDays: 1}wide\n");
}

}  // namespace
}  // namespace qn
