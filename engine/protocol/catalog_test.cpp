/*
 * Sends random messages through the catalog's writer and reader and compares the bytes. A sample
 * from randomMessage goes to echo, which takes the opcodes from the frame and lets Echo write down
 * what the reader hands over; equal bytes mean that both sides agree. The Catalog fixture does
 * this once for requests and once for events. The tests after it pin down error texts, access by
 * name, log lines and messages that cannot be written.
 */
#include "engine/protocol/catalog.h"

#include <gtest/gtest.h>

#include "engine/protocol/message_samples.h"

namespace qn {
namespace {

constexpr int kVersions[] = {740, 860, 980, 1100, 1290, 1410, 1525};

Dialect everything() {
  Dialect dialect = Dialect::of(1525);
  dialect.features.set();
  return dialect;
}

std::vector<Dialect> dialects() {
  std::vector<Dialect> all{everything()};
  for (int version : kVersions) all.push_back(Dialect::of(version));
  return all;
}

/// Reads every message of a direction and writes it again.
struct Echo {
  const Dialect& dialect;
  std::string bytes;
  void on(const auto& message) {
    OutputMessage out(dialect);
    writeMessage(out, message);
    bytes += out.bytes();
  }
};

std::string echo(std::string_view bytes, const Dialect& dialect, bool events) {
  Echo echo{dialect, {}};
  InputMessage in(bytes, dialect);
  // A reader that takes too few bytes leaves some behind, and the next round reads them as an
  // opcode, so the mistake shows.
  while (in.unread() > 0) {
    const auto opcode = in.get<std::uint8_t>();
    events ? readEvent(opcode, in, echo) : readRequest(opcode, in, echo);
  }
  return echo.bytes;
}

class Catalog : public testing::TestWithParam<bool> {
 protected:
  // Must stay above kinds, whose initializer reads it: members are initialized in the order of
  // their declaration.
  const bool events = GetParam();
  const std::span<const MessageKind> kinds = events ? eventKinds() : requestKinds();
  // The seed is fixed, so that a failing sample comes back on the next run.
  std::mt19937 random{860};
};
INSTANTIATE_TEST_SUITE_P(, Catalog, testing::Bool(),
                         [](const auto& info) { return info.param ? "Events" : "Requests"; });

TEST_P(Catalog, EveryMessageComesBackAsItWasSent) {
  for (const Dialect& dialect : dialects()) {
    for (const MessageKind& kind : kinds) {
      SCOPED_TRACE(fmt::format("{} in version {}", kind.name, dialect.version));
      const std::string sent = randomMessage(kind, dialect, random);
      // An empty sample leaves nothing to compare in this dialect. The last loop of the test makes
      // sure that no kind gives one when the features are all on.
      if (sent.empty()) continue;
      ASSERT_EQ(echo(sent, dialect, events), sent);
      // Two in one frame are two messages.
      ASSERT_EQ(echo(sent + sent, dialect, events), sent + sent);
    }
  }
  const Dialect dialect = everything();
  for (const MessageKind& kind : kinds) EXPECT_FALSE(randomMessage(kind, dialect, random).empty()) << kind.name;
}

TEST_P(Catalog, WhatIsCutOrChangedIsAnotherMessageOrABrokenOne) {
  const Dialect dialect = everything();
  const auto read = [&](std::string_view bytes) {
    try {
      echo(bytes, dialect, events);
      return true;
    } catch (const BrokenMessage&) {
      return false;
    }
  };
  for (const MessageKind& kind : kinds) {
    SCOPED_TRACE(kind.name);
    std::string bytes = randomMessage(kind, dialect, random);
    // Starts at 1, because an empty text holds no message and would be read without an error.
    for (std::size_t length = 1; length < bytes.size(); ++length)
      ASSERT_FALSE(read(std::string_view(bytes).substr(0, length))) << length << " of " << bytes.size();
    for (std::size_t i = 0; i < std::min<std::size_t>(bytes.size(), 200); ++i) {
      // The result of reading is ignored, since a changed byte may give another valid message. An
      // exception other than BrokenMessage would leave the lambda and fail the test. At index 0 it
      // is the opcode that changes.
      const char before = std::exchange(bytes[i], static_cast<char>(random()));
      read(bytes);
      bytes[i] = before;
    }
  }
}

struct Silent {
  void on(const auto&) {}
};

TEST(CatalogTest, ErrorsNameTheMessage) {
  Silent silent;
  const auto failure = [&](std::uint8_t opcode, std::string_view body) {
    InputMessage in(body);
    try {
      readEvent(opcode, in, silent);
    } catch (const BrokenMessage& broken) {
      return std::string(broken.what());
    }
    return std::string();
  };
  EXPECT_EQ(failure(kindOf<event::Turn>().opcode, "\1"), "onTurn (61): the message ends too early");
  EXPECT_EQ(failure(3, ""), "unknown opcode 3");
  // The market is unknown without its feature.
  EXPECT_EQ(failure(kindOf<event::MarketLeave>().opcode, ""),
            fmt::format("unknown opcode {}", kindOf<event::MarketLeave>().opcode));
}

TEST(CatalogTest, MessagesByNameAndInLogs) {
  const MessageKind* kind = findKind(eventKinds(), "onTalk");
  ASSERT_TRUE(kind);
  OutputMessage byName, byStruct;
  // The record leaves out level and channelId. They are written as the zeros that the struct has,
  // or the bytes would differ.
  EXPECT_TRUE(writeMessage(byName, *kind, Record{{"name", "Rook"}, {"mode", 1}, {"text", "hi"}}));
  event::Talk talk;
  talk.name = "Rook";
  talk.mode = MessageMode::Say;
  talk.text = "hi";
  EXPECT_TRUE(writeMessage(byStruct, talk));
  EXPECT_EQ(byName.bytes(), byStruct.bytes());
  EXPECT_EQ(logLine(talk), "onTalk {name: Rook, level: 0, mode: 1, text: hi, channelId: 0}");
  EXPECT_THROW(writeMessage(byName, *kind, "no record"), WrongKind);
  EXPECT_EQ(findKind(eventKinds(), "onNothing"), nullptr);

  request::LoginWorld login;
  login.account = "rook";
  login.password.value = "secret";
  login.sessionKey = Secret{"secret"};
  EXPECT_EQ(logLine(login).find("secret"), std::string::npos);
}

TEST(CatalogTest, AMessageThatCannotTravelLeavesThoseBesideItWhole) {
  OutputMessage out;
  writeMessage(out, request::Ping());
  // The text is longer than the 65,535 bytes that a two-byte length can state. The one byte left
  // afterwards is the opcode of Ping, so what Talk had begun is taken back.
  EXPECT_THROW(writeMessage(out, event::Talk{.name = "Rook", .text = std::string(70'000, 'x')}), BrokenMessage);
  EXPECT_EQ(out.size(), 1u);
}

TEST(CatalogTest, AMessageThatTheOtherSideDoesNotKnowIsNotSent) {
  OutputMessage old;
  // An unknown message is no error here: the result is false and the output stays empty.
  EXPECT_FALSE(writeMessage(old, request::SetMounted{true}));
  EXPECT_EQ(old.size(), 0u);
  const Dialect newer = Dialect::of(870);
  OutputMessage out(newer);
  EXPECT_TRUE(writeMessage(out, request::SetMounted{true}));
}

}  // namespace
}  // namespace qn
