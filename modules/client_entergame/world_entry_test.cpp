/*
 * Checks that choosing another character takes the player into the world as that character, even
 * when the line to the server has gone silent.
 */
#include "modules/client_entergame/character_list.h"
#include "modules/client_entergame/enter_game.h"
#include "modules/module_test.h"

namespace qn::client_entergame {
namespace {

struct WorldEntryTest : ModuleTest {
  WorldEntryTest() { load({"client_entergame"}); }

  /// Plays Ann, whose line has been silent for this long when the player chooses Bob.
  void chooseAfter(int silence) {
    // This setting is the test's evidence that Bob was entered; left over from an earlier round,
    // it would let the next one pass without him.
    settings().remove("last-used-character");
    openSession();
    enter();
    server(event::PingBack());
    pass(silence);
    CharacterList& list = loaded<EnterGame>()->characterList();
    list.create({.characters = {character("Ann"), character("Bob")}});
    list.choose({"Bob", "Vega"});
    list.doLogin();
  }
  static Record character(const char* name) {
    return {{"name", name}, {"worldName", "Vega"}, {"worldIp", "127.0.0.1"}, {"worldPort", 1}};
  }
  static std::string entered() { return settings().get("last-used-character", ""); }
};

TEST_F(WorldEntryTest, ADeadLineKeepsNobodyFromAnotherCharacter) {
  for (int silence : {6000, 3000}) {
    chooseAfter(silence);
    pass(3000);
    EXPECT_EQ(entered(), "Bob") << silence;
  }
  chooseAfter(3000);  // the line still counts as sound
  EXPECT_TRUE(session().isOnline());
  // Here the line fails only after the choice was made, and Bob must be entered all the same.
  session().fail("timed out", 110);
  pass(100);
  EXPECT_EQ(entered(), "Bob");
}

}  // namespace
}  // namespace qn::client_entergame
