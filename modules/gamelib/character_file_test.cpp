/*
 * Checks that a CharacterFile follows the character and the server through logins, starts from the
 * older file, and shares unsaved changes with a second object for the same file. The objects
 * outlive several logins here, so the switch happens inside them.
 */
#include "modules/gamelib/character_file.h"

#include "engine/system/files.h"
#include "modules/corelib/login_state.h"
#include "modules/module_test.h"

namespace qn::gamelib {
namespace {

using Prices = CharacterFile<std::map<std::string, int>>;

// Each logIn ends the running session first, and then sends the LoginSuccess on which a
// CharacterFile opens its file.
struct CharacterFileTest : ModuleTest {
  /// As far as a server's first word, which comes ahead of the game's start.
  void logIn(std::uint32_t playerId) {
    session().forceLogout();
    openSession();
    server(event::LoginSuccess{playerId, {}});
  }
};

TEST_F(CharacterFileTest, EachCharacterHasHisOwn) {
  Prices prices("prices.json");
  logIn(1);
  prices.change()["sword"] = 25;
  logIn(2);
  EXPECT_TRUE(prices->empty());
  prices.change()["sword"] = 80;
  logIn(1);
  EXPECT_EQ(prices->at("sword"), 25);
  logIn(2);
  EXPECT_EQ(prices->at("sword"), 80);
}

TEST_F(CharacterFileTest, EachServerHasItsOwnAndBeginsWithWhatWasKeptForAll) {
  // The path without a server, from which both servers below take their first content.
  Files::the().write("/characterdata/1/prices.json", R"({"rope": 5})");
  Prices prices("prices.json");
  const auto logInAt = [&](const char* host) {
    loginState().host = host;
    logIn(1);
  };
  logInAt("http://one.example/login?a=b");
  prices.change()["sword"] = 25;
  logInAt("two.example");
  EXPECT_EQ(*prices, (std::map<std::string, int>{{"rope", 5}}));
  prices.change().clear();
  // Only the case of the host differs, so this must lead back to the first server's file.
  logInAt("HTTP://One.example/login?a=b");
  EXPECT_EQ(prices->at("sword"), 25);
  EXPECT_EQ(prices->at("rope"), 5);
  // The emptied file counts as this server's own: "rope" must not come back from the older one.
  logInAt("two.example");
  EXPECT_TRUE(prices->empty());
  EXPECT_EQ(characterKey("Rowan"), "Rowan, two.example");
}

TEST_F(CharacterFileTest, ASuccessorFindsWhatIsNotSavedYet) {
  play();
  std::optional<Prices> predecessor("prices.json");
  predecessor->change()["sword"] = 25;
  Prices successor("prices.json");
  EXPECT_EQ(successor.change()["sword"], 25);

  successor.change()["sword"] = 80;
  successor.save();
  // Its end must not write the 25 over the 80 that the successor has saved.
  predecessor.reset();
  EXPECT_EQ(Prices("prices.json")->at("sword"), 80) << "the predecessor has written over it";
}

}  // namespace
}  // namespace qn::gamelib
