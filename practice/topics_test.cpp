/*
 * Runs small worlds and checks what their handlers report and what their files keep. The
 * TopicsTest cases put requests or hits to a world in memory and collect the calls in a string or
 * a counter, so order and number are checked together. The KeptTest cases share a temporary folder
 * between worlds opened one after another, where only what was written can come back. Log lines
 * that a test provokes are announced beforehand with expectLog() or allowLog().
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <set>

#include "practice/accounts.h"
#include "practice/test_game.h"
#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

// A state to keep on players, items and the game alike. kKeptAs is its key in the "topics" of a
// character's file, as Bob's file below shows.
struct Visits {
  static constexpr const char* kKeptAs = "visits";
  int count = 0;
};
DESCRIBE(Visits, count)

/// Hears what walking hears, and forbids the west.
class Compass : public Topic {
 public:
  int heard = 0;

 private:
  void start() override {
    hear(&Compass::onTurn);
    // Heard twice on purpose: one turn that reaches the handlers counts 2.
    hear(&Compass::onTurn);
    claim(&Compass::claimTurn);
  }
  void onTurn(Player&, const request::Turn&) {
    // Counted before the throw, so that the second handler's count shows that the first one's
    // refusal did not stop it.
    ++heard;
    throw Refusal("This ends no other handler.");
  }
  bool claimTurn(Player&, const request::Turn& turn) {
    // Three outcomes: west is refused by throwing, east is claimed with true, and the rest is left
    // to the others with false.
    if (turn.direction == Direction::West) throw Refusal("Not there.");
    return turn.direction == Direction::East;
  }
};

// Only north passes the claim: both handlers hear it, which makes 2, and the character turns. West
// and east come later and would change the direction or the count if they got through.
TEST(TopicsTest, AllHearARequestThatNobodyClaims) {
  const auto compass = make<Compass>();
  TestGame world({compass});
  for (Direction direction : {Direction::North, Direction::West, Direction::East}) world.ask(request::Turn{direction});
  EXPECT_EQ(world.ann->data.direction, Direction::North);
  EXPECT_EQ(compass->heard, 2);
}

TEST(TopicsTest, AClaimedUseTakesThePlaceOfTheUsualOne) {
  TestGame world;
  Game& game = *world.game;
  std::string story;
  game.usingItemWith.add([&](Player& player, const Place& place, const Target& target) {
    // False leaves the sword to the usual use, which adds nothing to the story here.
    if (place.item->id() != kApple || !target.creature) return false;
    world.topics->get<Belongings>().take(player, place);
    game.heal(*target.creature, 1000, &player);
    return true;
  });
  game.healed.add([&](const Hit& hit) { story += fmt::format("healed {}, ", hit.amount); });
  game.usedWith.add([&](Player&, const Item& item, const Target&) { story += item.type().name(); });
  game.setHealth(*world.ann, 100);
  const int before = world.apples();
  for (std::uint16_t item : {kSword, kApple})
    world.ask(request::UseInventoryItemWith{item, {.creatureId = world.ann->id()}});
  // 1000 was asked for, but the hit tells what was really gained: 50, from 100 up to full health.
  // The use is reported after the handler has done its work.
  EXPECT_EQ(story, "healed 50, apple");
  EXPECT_EQ(world.apples(), before - 1);
}

// Each hit of 500 is lowered to 499 before it lands. The first leaves 1 of 500, shown as 1% and
// not 0%. The second can take only that 1 and kills. The third finds a dead troll and reports
// nothing.
TEST(TopicsTest, ACreatureIsKilledOnceAndByWhoHitItLast) {
  TestGame world;
  Game& game = *world.game;
  const auto troll = make<Creature>(CreatureData{.id = game.newId(), .healthPercent = 100}, 500);
  game.enter(troll, at(2, 2));
  std::string story;
  game.hurting.add([](Hit& hit) { hit.amount -= 1; });
  game.hurt.add(
      [&](const Hit& hit) { story += fmt::format("{} to {}%, ", hit.amount, hit.target.data.healthPercent); });
  game.killed.add([&](Creature&, Creature* by) { story += by->name(); });
  for (int i = 0; i < 3; ++i) game.damage({*troll, 500, world.ann.get()});
  EXPECT_EQ(story, "499 to 1%, 1 to 0%, Ann");
}

// The folder outlives each game that a test opens on it. It is made from place, so place has to be
// declared first.
struct KeptTest : testing::Test {
  TemporaryFolder place;
  DiskFolder folder{place.place()};

  KeptTest() { allowLog("There is no item"); }  // the small town lacks most of what characters own

  Ref<Game> open() {
    const auto types = make<ThingTypes>();
    types->setDefinitions(testDefinitions());
    const auto game = make<Game>(testTown(), types, folder);
    game->characters().read({"Ann", "Bob"});
    return game;
  }
  /// The contents of all that was set aside of a file.
  std::set<std::string> setAside(const std::string& file) const {
    // A set, so the same contents set aside several times count once.
    std::set<std::string> found;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.place()))
      if (entry.path().extension() == ".broken" && entry.path().string().starts_with(folder.placeOf(file)))
        found.insert(*readWhole(entry.path()));
    return found;
  }
  // Makes a new player from the character that the game has read, so what he owns and knows comes
  // from there.
  static Ref<Player> enter(Game& game, const std::string& name) {
    const auto player = make<Player>(*game.characters().named(name), game.land().types());
    game.enter(player, at(2, 2));
    return player;
  }
};

TEST_F(KeptTest, ValuesAndStatesOutlastTheWorld) {
  expectLog("is set aside as visits.broken");
  // "visits" is text where a record is expected, and no topic here reads "other". The first is set
  // aside under another key and the second stays as it is.
  folder.write("characters/Bob.json", R"({"name": "Bob", "id": 2000, "topics": {"visits": "many", "other": 1}})");
  {
    // The block lets go of the first game before the second one reads the folder. The name in
    // small letters finds Bob too.
    const Ref<Game> game = open();
    const Ref<Player> bob = enter(*game, "bob");
    bob->state<Visits>().count = 1;
    game->state<Visits>().count = 2;
    bob->worn[1] = game->newItem(kSword);
    bob->worn[1]->state<Visits>().count = 3;
    game->setHealth(*bob, 7);
    // More than 32 bits hold, so a narrower number anywhere on the way to the file and back would
    // show.
    game->setMoney(*bob, 5'000'000'000);
    game->save();
  }
  const Ref<Game> game = open();
  const Ref<Player> bob = enter(*game, "Bob");
  EXPECT_EQ(bob->id(), 2000u);
  // Ann is read first and has no file at the start, yet her number has to come after Bob's 2000.
  EXPECT_EQ(game->characters().named("Ann")->id, 2001u);
  EXPECT_EQ(bob->health(), 7u);
  EXPECT_EQ(bob->money(), 5'000'000'000u);
  EXPECT_EQ(bob->state<Visits>().count, 1);
  EXPECT_EQ(game->state<Visits>().count, 2);
  EXPECT_EQ(bob->worn[1]->state<Visits>().count, 3);
  EXPECT_EQ(bob->keptStates().get("visits.broken").text(), "many");
  EXPECT_TRUE(bob->keptStates().has("other"));
}

TEST_F(KeptTest, WhatPlayersLaidDownOutlastsTheWorld) {
  const auto topOf = [](const Game& game, const Position& at) { return game.land().square(at)->back(); };
  {
    const Ref<Game> game = open();
    game->addItem(at(3, 5), game->newItem(kSword));
    game->reach(at(6, 2))->back()->add(game->newItem(kSword));  // in the chest
    game->save();
  }
  {
    const Ref<Game> game = open();
    EXPECT_EQ(topOf(*game, at(6, 2))->contents().size(), 2u);
    ASSERT_EQ(topOf(*game, at(3, 5))->id(), kSword);
    // Taking something away has to last as well: the third world must show the bare grass and not
    // the sword again.
    game->removeItem(at(3, 5), *topOf(*game, at(3, 5)));
    game->save();
  }
  EXPECT_EQ(topOf(*open(), at(3, 5))->id(), kGrass);
}

TEST_F(KeptTest, ACharacterGoesOnWhereNothingCanBeWritten) {
  expectLog("cannot be opened");
  expectLog("Cannot write");
  // /dev/null is no folder, so nothing can be made below it, whatever rights the test runs with.
  folder = DiskFolder("/dev/null/world");
  const Ref<Game> game = open();
  Character ann = *game->characters().named("Ann");
  ann.level = 7;
  game->characters().save(ann);
  // Reading again finds no file for Ann. It must not put a fresh character in place of the one in
  // memory, or her level would be lost.
  game->characters().read({"Ann", "Bob"});  // as at each login
  EXPECT_EQ(game->characters().named("Ann")->level, 7);
}

TEST_F(KeptTest, WhatCannotBeReadIsSetAsideEachTime) {
  expectLog("cannot be read");
  // One text that is not JSON at all, and one that is but lacks everything expected.
  const std::set<std::string> damages = {"{ oops", "{}"};
  for (const std::string file : {"accounts.json", "characters/Ann.json"}) {
    for (const std::string& text : damages) {
      folder.write(file, text);
      const Accounts accounts(folder);
      open();
    }
    // Both texts must be found: the second damaged file may not overwrite the first one that was
    // set aside.
    EXPECT_EQ(setAside(file), damages) << file;
  }

  // The same while he plays.
  const Ref<Game> game = open();
  enter(*game, "Bob");
  // Spoilt behind the back of a running game: saving must set the damaged text aside before it
  // writes Bob over it.
  folder.write("characters/Bob.json", "{ oops");
  game->save();
  EXPECT_EQ(setAside("characters/Bob.json"), std::set<std::string>{"{ oops"});
}

}  // namespace
}  // namespace qn::practice
