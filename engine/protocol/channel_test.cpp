/*
 * Tests the channel without a network: what sendExtendedJson hands to its callback lands in sent,
 * and receive feeds texts back as if they had come from the other side. The JSON handler from
 * listen puts decoded texts into heard. The tests cover the sizes at which a text is split, pieces
 * out of order, both kinds of handlers on one opcode, and the errors of registering.
 */
#include "engine/protocol/channel.h"

#include <gtest/gtest.h>

namespace qn {
namespace {

struct ChannelTest : testing::Test {
  Channel channel;
  std::vector<std::string> sent, heard;

  void listen() {
    channel.registerExtendedJsonOpcode(
        215, [&](Object*, int, const Value& value) { heard.push_back(value.record().get("text").text()); });
  }
  void send(std::size_t length) {
    sent.clear();
    Channel::sendExtendedJson(215, Record{{"text", std::string(length, 'x')}},
                              [&](std::uint8_t, const std::string& text) { sent.push_back(text); });
  }
  void receive(const std::string& text) { channel.onExtendedOpcode(nullptr, 215, text); }
  static std::string errorOf(const std::function<void()>& call) {
    try {
      call();
    } catch (const std::exception& failure) {
      return failure.what();
    }
    // Stands for a call that did not throw, so a test can compare one string in either case.
    return "none";
  }
};

TEST_F(ChannelTest, LongTextsTravelInPieces) {
  listen();
  // The JSON around the text takes 11 bytes, so a case of 65,000 sends 64,989 letters.
  const std::size_t frame = std::string_view(R"({"text":""})").size();
  const struct {
    std::size_t size;
    // The first characters of what was sent, in order. The brace is the start of a JSON text that
    // went out whole.
    std::string marks;
  } cases[] = {{65000, "{"}, {65001, "SE"}, {130000, "SE"}, {130001, "SPE"}};
  for (const auto& c : cases) {
    send(c.size - frame);
    std::string marks;
    for (const std::string& piece : sent) marks += piece[0];
    EXPECT_EQ(marks, c.marks);
    for (const std::string& piece : sent) receive(piece);
    ASSERT_FALSE(heard.empty());
    EXPECT_EQ(heard.back().size(), c.size - frame);
  }
  EXPECT_EQ(heard.size(), 4u);
}

TEST_F(ChannelTest, PiecesWithoutAStartAreRefused) {
  listen();
  EXPECT_NE(errorOf([&] { receive("E}"); }), "none");
  // A start that is then dropped by a whole text, so the end that follows has nothing to complete.
  receive("S{\"text\":");
  receive(R"({"text":"whole"})");  // drops what came before
  EXPECT_NE(errorOf([&] { receive("E\"x\"}"); }), "none");
  EXPECT_EQ(heard, std::vector<std::string>{"whole"});
  EXPECT_EQ(errorOf([&] { receive("nonsense"); }).find("Invalid data in extended JSON opcode ("), 0u);
  receive("S{}");
  const std::string megabyte(1 << 20, ' ');
  EXPECT_NE(errorOf([&] {
              // Two bytes are pending and each round adds a mebibyte, so the sixteenth piece would
              // pass the limit of 16 MiB. Its exception ends the loop long before 100.
              for (int i = 0; i < 100; ++i) receive("P" + megabyte);
            }),
            "none");
}

TEST_F(ChannelTest, BothKindsOfHandlersHearOneText) {
  listen();
  std::string raw;
  channel.registerExtendedOpcode(215, [&](Object*, int, const std::string& text) { raw = text; });
  receive(R"({"text":"both"})");
  EXPECT_EQ(raw, R"({"text":"both"})");
  EXPECT_EQ(heard.back(), "both");
}

TEST_F(ChannelTest, ErrorsOfRegistering) {
  const auto handler = [](Object*, int, const std::string&) {};
  const auto add = [&](int opcode, Channel::TextHandler h) {
    return errorOf([&] { channel.registerExtendedOpcode(opcode, h); });
  };
  // Both arguments are wrong here, which fixes the order of the checks: the callback comes first.
  EXPECT_EQ(add(256, nullptr), "Invalid callback.");
  EXPECT_EQ(add(256, handler), "Invalid opcode. Range: 0-255");
  EXPECT_EQ(add(7, handler), "none");
  EXPECT_EQ(add(7, handler), "Opcode is already taken.");
  EXPECT_EQ(errorOf([&] { channel.unregisterExtendedOpcode(8); }), "Opcode is not registered.");
  // The empty callback does no harm, as the type of the value is refused before anything is sent.
  EXPECT_EQ(errorOf([&] { Channel::sendExtendedJson(1, "text", {}); }), "Invalid data type, should be table");
}

TEST_F(ChannelTest, ARawOpcodeKeepsItsLatestHandler) {
  expectLog("already registered");
  int first = 0, second = 0;
  InputMessage message("");
  // Without a handler the result is false, which tells the caller that the message is still
  // unread.
  EXPECT_FALSE(channel.onOpcode(nullptr, 61, message));
  channel.registerOpcode(61, [&](Object*, InputMessage&) { ++first; });
  channel.registerOpcode(61, [&](Object*, InputMessage&) { ++second; });
  EXPECT_TRUE(channel.onOpcode(nullptr, 61, message));
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
}

}  // namespace
}  // namespace qn
