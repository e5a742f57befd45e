/*
 * Checks three pure conversions without network or window: how a typed host becomes a request to a
 * login service, how a service's answer becomes the character list, and how the message of the day
 * is split.
 */
#include "modules/client_entergame/account_characters.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"

namespace qn::client_entergame {
namespace {

// What the address itself says wins: its port 8443 beats the 80 given beside it, and its "http"
// holds although mayBePlain is false. Port 443 means encryption even where plain is allowed.
TEST(AccountCharacters, AServiceIsFoundByWhatPlayersWrite) {
  const struct {
    const char* host;
    int port;
    bool mayBePlain;
    std::string found;
  } cases[] = {
      {"example.org", 0, false, "https example.org 443 /"},
      {"example.org", 0, true, "http example.org 80 /"},
      {"example.org", 443, true, "https example.org 443 /"},
      {"https://example.org:8443/login.php?a=b", 80, true, "https example.org 8443 /login.php?a=b"},
      {"http://example.org/login", 8080, false, "http example.org 8080 /login"},
  };
  for (const auto& c : cases) {
    const HttpLoginRequest at = loginServiceAt(c.host, c.port, c.mayBePlain);
    EXPECT_EQ((at.isSecure ? "https " : "http ") + at.host + " " + std::to_string(at.port) + " " + at.path, c.found);
  }
}

TEST(AccountCharacters, AnAnswerOfAServiceBecomesTheSameList) {
  HttpLoginAnswer answer;
  // That is 259140 seconds, a minute short of three days, and premDays is still 3: a day that has
  // begun counts whole.
  answer.session = {{"premiumuntil", std::to_string(unixTime() + 3 * 86400 - 60)}};
  answer.worlds = {Record{{"id", 3},
                          {"name", "Vega"},
                          {"externaladdressprotected", "vega.example.org"},
                          {"externalportprotected", 7172},
                          {"previewstate", "1"}}};
  // Ann's world id is the text "3" and the world's is the number 3, yet they must match. Bob's
  // world 4 is not listed, so he stays in the list without a world name.
  answer.characters = {Record{{"worldid", "3"}, {"name", "Ann"}, {"ismaincharacter", true}},
                       Record{{"worldid", 4}, {"name", "Bob"}}};
  AccountCharacters characters = charactersFrom(answer);
  markPreviews(characters.characters);
  EXPECT_EQ(characters.account, (Record{{"status", ""}, {"subStatus", 1}, {"premDays", 3}}));
  const Record &ann = characters.characters[0].record(), &bob = characters.characters[1].record();
  EXPECT_EQ(ann.get("worldName"), Value("Vega, Preview"));
  EXPECT_EQ(ann.get("worldPort"), Value(7172));
  EXPECT_TRUE(ann.get("main").flag());
  EXPECT_TRUE(bob.get("worldName").isNone());

  answer.session = {{"premiumuntil", 0}};
  EXPECT_EQ(charactersFrom(answer).account.get("subStatus"), Value(0));
}

TEST(AccountCharacters, TheMessageOfTheDayHasANumber) {
  EXPECT_EQ(DailyMessage::parse("12\nHello\nyou").number, 12);
  // Only the first line break separates number and text; later ones stay.
  EXPECT_EQ(DailyMessage::parse("12\nHello\nyou").text, "Hello\nyou");
  EXPECT_EQ(DailyMessage::parse("Hello").number, 0);
}

}  // namespace
}  // namespace qn::client_entergame
