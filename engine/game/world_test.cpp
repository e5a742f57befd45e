/*
 * Sends the server's messages into a running game and checks what the world then knows, signals
 * and answers. A test builds its scene with server() and lay() around the player at 100,100,7,
 * then asks for creatures, stacks, paths or sight. The messages of a test build on each other, so
 * their order matters. Where a creature or thing must stay the same object, the test holds a Ref
 * and compares it later. Paths beyond the known squares are tried on small explored maps made up
 * for the purpose.
 */
#include "engine/game/world.h"

#include "engine/game/test_game.h"

namespace qn {
namespace {

struct WorldTest : TestGame {
  void SetUp() override {
    TestGame::SetUp();
    enter();
  }
  // Each name is followed by a space, the last one too, as the expected texts below show.
  static std::string names(const std::vector<Creature*>& creatures) {
    std::string names;
    for (const Creature* creature : creatures) names += creature->name() + " ";
    return names;
  }
  // One digit for each step: 0 is north, 1 east, 2 south, 3 west. An empty text is a path without
  // steps, "none" is no path at all.
  static std::string steps(const std::optional<std::vector<Direction>>& path) {
    if (!path) return "none";
    std::string steps;
    for (Direction direction : *path) steps += std::to_string(static_cast<int>(direction));
    return steps;
  }
};

// Known squares make a move a walk; an unknown one makes it a departure. The object outlasts both,
// as it is found again by its id.
TEST_F(WorldTest, ACreatureMovesAndLeavesAndIsTheSameWhenItReturns) {
  std::string heard;
  connectEvery(owner.get(), &Creature::appeared, [&](Creature& c) { heard += c.name() + " appears, "; });
  connectEvery(owner.get(), &Creature::disappeared, [&](Creature& c) { heard += c.name() + " leaves, "; });
  connectEvery(owner.get(), &Creature::walked,
               [&](const Position& from, const Position& to) { heard += from.text() + " to " + to.text() + ", "; });
  server(event::AddThing{at(103, 100), 255, creature(7)});
  const Ref<Creature> rat = world().creature(7);
  ASSERT_TRUE(rat);
  server(event::CreatureMove{7, at(104, 100)});
  EXPECT_EQ(world().tile(at(103, 100))->topCreature(), nullptr);
  EXPECT_EQ(rat->tile(), world().tile(at(104, 100)));
  // Nobody told a turn: the direction follows from the step from 103 to 104.
  EXPECT_EQ(rat->direction(), Direction::East);
  server(event::CreatureMove{7, at(300, 300)});  // out of sight
  EXPECT_EQ(heard, "Rat appears, 103,100,7 to 104,100,7, Rat leaves, ");
  EXPECT_FALSE(world().creature(7));
  // A creature that left keeps its last position, but has no tile and no place in a stack.
  EXPECT_EQ(rat->position(), at(104, 100));
  EXPECT_EQ(rat->stackPosition(), -1);

  server(event::AddThing{at(101, 100), 255, creature(7, "Old rat")});
  // The same object under a new name: what the server tells is written into the creature that is
  // already known.
  EXPECT_EQ(world().creature(7), rat.get());
  EXPECT_EQ(rat->name(), "Old rat");
  server(event::MapTiles{{{at(101, 100), {}}}});  // the square becomes unknown
  EXPECT_FALSE(rat->tile());
  EXPECT_FALSE(world().tile(at(101, 100)));
}

// The world remembers a limited number of those who left, the latest of them. The test pins that
// number only roughly: 255 later departures must not push the rat out, 300 must.
TEST_F(WorldTest, OnlyThoseWhoLeftLongAgoAreForgotten) {
  const auto visit = [](std::uint32_t id) {
    server(event::AddThing{at(101, 100), 255, creature(id)});
    const Ref<Creature> visitor = world().creature(id);
    // Place 1 is right above the ground, where the visitor stands alone.
    server(event::RemoveThing{at(101, 100), 1});
    return visitor;
  };
  const Ref<Creature> rat = visit(7);
  for (std::uint32_t id = 5000; id < 5255; ++id) visit(id);
  EXPECT_EQ(visit(7), rat);
  // Every return and departure makes the rat the latest again, so its wait starts anew.
  EXPECT_EQ(visit(7), rat);
  for (std::uint32_t id = 5000; id < 5300; ++id) visit(id);
  // Since rat still holds the old object, a new one cannot get the same address by chance, and the
  // comparison means something.
  EXPECT_NE(visit(7), rat);
}

// Between 32767 and 32768 the highest bit of a 16-bit coordinate changes. An order that took it
// for a sign would put 32768 first.
TEST_F(WorldTest, AFloorIsToldByRows) {
  // SetUp() has already entered a game around 100,100, so that one has to end first.
  session().forceLogout();
  TestGame::SetUp();
  enter(at(32768, 32768), 1);
  const std::vector<Tile*> tiles = world().tilesOfFloor(7);
  EXPECT_EQ(tiles.front()->position(), at(32767, 32767));
  EXPECT_EQ(tiles.back()->position(), at(32769, 32769));
}

// The new coin pushes the sword from place 1 to 2 and the creature to 3. Both must be matched with
// what was there, not made anew, or scripts would hear of a creature leaving that never moved.
TEST_F(WorldTest, ASquareThatIsToldAnewKeepsWhatStaysOnIt) {
  server(event::MapTiles{{{at(102, 100), {item(kGrass), item(kSword), creature(7)}}}});
  const Ref<Thing> sword = world().tile(at(102, 100))->things()[1];
  int left = 0;
  connectEvery(owner.get(), &Creature::disappeared, [&] { ++left; });
  server(event::MapTiles{{{at(102, 100), {item(kGrass), item(kCoin, 5), item(kSword), creature(7)}}}});
  EXPECT_EQ(world().tile(at(102, 100))->things()[2], sword);
  EXPECT_EQ(world().creature(7)->stackPosition(), 3);
  EXPECT_EQ(left, 0);
}

// Each message names a creature, a square, a floor or a place in the stack that does not exist.
// None may change anything: the player stays put and creature 8 never appears.
TEST_F(WorldTest, UnknownThingsAreHarmless) {
  server(event::CreatureMove{99, at(101, 100)});
  server(event::Turn{99, Direction::East});
  server(event::AddThing{at(500, 500), 0, item(kSword)});
  server(event::AddThing{at(0, 0, 255), 0, creature(8)});
  server(event::CreatureMove{kPlayer, at(0, 0, 255)});
  server(event::RemoveThing{at(100, 100), 77});
  EXPECT_EQ(player().position(), at(100, 100));
  EXPECT_EQ(names(world().creatures()), "Ann ");
}

TEST_F(WorldTest, ATileKnowsWhatAClickMeans) {
  const Position place = at(101, 101);
  // Laid in an order that differs from the stack below: the field comes last but lies right above
  // the grass, and the arch stays on top of the sword.
  for (std::uint16_t id : {kBag, kArch, kSword, kField}) lay(place, id);
  const Tile& tile = *world().tile(place);
  std::string stack;
  for (const Ref<Thing>& thing : tile.things()) stack += thing->thingType().name() + " ";
  EXPECT_EQ(stack, "grass fire field bag sword arch ");
  // The arch is higher, but a click goes to the sword.
  EXPECT_EQ(tile.topLookThing()->id(), kSword);
  EXPECT_EQ(tile.topUseThing()->id(), kSword);
  // The field may be stepped on, but paths avoid it.
  EXPECT_TRUE(tile.isWalkable());
  EXPECT_FALSE(tile.isPathable());
  server(event::AddThing{place, 255, creature(7)});
  EXPECT_EQ(tile.topMultiUseThing(), world().creature(7));
  EXPECT_EQ(tile.topUseThing()->id(), kSword);
  // The creature was added without a place of its own and still went under the arch.
  EXPECT_EQ(tile.things().back()->id(), kArch);
  EXPECT_FALSE(tile.isWalkable());
  EXPECT_TRUE(tile.isWalkable(true));
}

TEST_F(WorldTest, SpectatorsComeInTheOrderOfTheirAppearance) {
  // Names a to f stand at x = 97 to 102 in row 102, with ids from 10.
  for (int i = 0; i < 6; ++i) server(event::AddThing{at(97 + i, 102), 255, creature(10 + i, std::string(1, 'a' + i))});
  server(event::CreatureMove{11, at(98, 98)});
  server(event::RemoveThing{at(99, 102), 1});
  // Creature b has moved and c is gone. Moving does not change the order: b stays between a and d.
  EXPECT_EQ(names(world().spectators(at(100, 100))), "Ann a b d e f ");
  // Two squares each way reach from 98 to 102, so a at 97 drops out, while b at 98,98 is just
  // inside.
  EXPECT_EQ(names(world().spectatorsInRange(at(100, 100), false, 2, 2)), "Ann b d e f ");
  EXPECT_EQ(names(world().spectatorsInRange(at(0, 0), true, 5, 5)), "");

  // Blanks do not count, so this is three columns by five rows with the 1 on Ann. Facing south
  // adds the two squares below her, where d stands at 100,102; facing north adds two empty ones.
  // Without a facing only the 1 is left.
  const char* beam = "\n  0N0 \n 0N0\n W1E\n 0S0\n 0S0 \n";
  EXPECT_EQ(names(world().spectatorsByPattern(at(100, 100), beam, Direction::South)), "Ann d ");
  EXPECT_EQ(names(world().spectatorsByPattern(at(100, 100), beam, Direction::North)), "Ann ");
  EXPECT_EQ(names(world().spectatorsByPattern(at(100, 100), beam, Direction::Invalid)), "Ann ");
}

TEST_F(WorldTest, FindsTheWayAround) {
  const Position from = at(100, 100);
  EXPECT_EQ(steps(world().findPath(from, at(103, 100), 100)), "111");
  // Being there already is a path of no steps, not a failure.
  EXPECT_EQ(steps(world().findPath(from, from, 100)), "");
  EXPECT_EQ(steps(world().findPath(from, at(103, 100, 6), 100)), "none");
  // Three steps are needed and two are allowed.
  EXPECT_EQ(steps(world().findPath(from, at(103, 100), 2)), "none");
  for (int y = 99; y <= 101; ++y) lay(at(102, y), kWall);
  // Four diagonal steps round the end of the wall at 102,98 or 102,102 are as many as the straight
  // way would take.
  EXPECT_EQ(world().findPath(from, at(104, 100), 100)->size(), 4u);
  EXPECT_EQ(steps(world().findPath(from, at(102, 100), 100)), "none");
  EXPECT_EQ(steps(world().findPath(from, at(102, 100), 100, {.ignoreNonWalkable = true})), "11");

  // Fields and stairs are destinations, but not ways.
  for (std::uint16_t id : {kField, kStairs}) {
    // The field lies three squares to the west, the stairs three to the north, each on the
    // straight line to a destination one square farther.
    const Position place = at(id == kField ? 97 : 100, id == kField ? 100 : 97);
    lay(place, id);
    EXPECT_EQ(world().findPath(from, place, 100)->size(), 3u);
  }
  EXPECT_NE(steps(world().findPath(from, at(96, 100), 100)), "3333");
  EXPECT_EQ(steps(world().findPath(from, at(96, 100), 100, {.ignoreNonPathable = true})), "3333");
  EXPECT_NE(steps(world().findPath(from, at(100, 96), 100)), "0000");
  EXPECT_EQ(steps(world().findPath(from, at(100, 96), 100, {.ignoreStairs = true})), "0000");

  server(event::AddThing{at(100, 102), 255, creature(7)});
  EXPECT_EQ(steps(world().findPath(from, at(100, 102), 100)), "none");
  EXPECT_EQ(steps(world().findPath(from, at(100, 102), 100, {.ignoreLastCreature = true})), "22");
}

// Floor 7 is explored along row 100 and nowhere else, so the only way there is the row itself: 60
// steps from 100 to 160.
TEST_F(WorldTest, WaysOutOfSightComeFromTheExploredMap) {
  struct Corridor : ExploredMap {
    std::optional<ExploredSquare> square(const Position& p) const override {
      if (p.y != 100 || p.z != 7) return std::nullopt;
      return ExploredSquare{.isWalkable = true, .isPathable = true, .groundSpeed = 100, .minimapColor = 24};
    }
  };
  const Position far = at(160, 100);
  EXPECT_EQ(steps(world().findPath(at(100, 100), far, 100)), "none");
  EXPECT_EQ(world().findPath(at(100, 100), far, 100, {.allowUnseen = true})->size(), 60u);
  Ref<Corridor> corridor = make<Corridor>();
  world().setExploredMap(corridor.get());
  EXPECT_EQ(world().findPath(at(100, 100), far, 100)->size(), 60u);
  EXPECT_EQ(world().minimapColor(far), 24);
  // The explored map is left out of account, though it is set.
  EXPECT_EQ(steps(world().findPath(at(100, 100), far, 100, {.allowOnlyVisibleTiles = true})), "none");
  // The world holds the map only weakly; without this Ref it is gone, and the far squares are
  // unknown again.
  corridor = nullptr;
  EXPECT_EQ(steps(world().findPath(at(100, 100), far, 100)), "none");
}

// Two rows, 100 and 105, are joined by columns at 140 and 160. At x = 150 each row has one square
// whose kind the test chooses, so a path takes the straight row, goes round by the other, or finds
// nothing.
TEST_F(WorldTest, WhatWasFreeOnceIsOnlyTakenWhereThereIsNoOtherWay) {
  // Out of sight, a straight way and one around it: o(pen), s(hut, but it was free once), f(ield, likewise), w(all).
  struct Land : ExploredMap {
    char straight = 'o', around = 'o';
    std::optional<ExploredSquare> square(const Position& p) const override {
      if (p.z != 7 || p.y < 100 || p.y > 105) return std::nullopt;
      const bool isRow = p.y == 100 || p.y == 105;
      const char kind = p.x == 150 && isRow                 ? (p.y == 100 ? straight : around)
                        : isRow || p.x == 140 || p.x == 160 ? 'o'
                                                            : 'w';
      return ExploredSquare{.isWalkable = kind == 'o' || kind == 'f',
                            .isPathable = kind == 'o',
                            .groundSpeed = 100,
                            .minimapColor = 24,
                            .wasFree = kind != 'w'};
    }
  };
  const Ref<Land> land = make<Land>();
  world().setExploredMap(land.get());
  // Hides the fixture's steps(): this one gives the number of steps, 0 for no path.
  const auto steps = [&](char straight, char around) {
    land->straight = straight, land->around = around;
    const auto path = world().findPath(at(130, 100), at(170, 100), 200);
    return path ? static_cast<int>(path->size()) : 0;
  };
  EXPECT_EQ(steps('o', 'o'), 40);
  // Measured instead of written down, since only being equal to it matters below.
  const int detour = steps('w', 'o');
  EXPECT_GT(detour, 40);
  EXPECT_EQ(steps('s', 'o'), detour);
  EXPECT_EQ(steps('f', 'o'), detour);
  // With a wall on the other row, the shut square is taken after all.
  EXPECT_EQ(steps('s', 'w'), 40);
  // A shut square is preferred to a field, even at the price of the detour.
  EXPECT_EQ(steps('f', 's'), detour);
  // A field is not taken even where it is the only way.
  EXPECT_EQ(steps('f', 'w'), 0);
}

TEST_F(WorldTest, StairsAreTakenThatLeadTheRightWay) {
  // Each floor is a row of four squares, with the colours of its stairs: u(p), d(own), h(ole). He stands on the third.
  struct Land : ExploredMap {
    std::array<std::string_view, 3> floors;  // from 6 to 8
    std::optional<ExploredSquare> square(const Position& p) const override {
      if (p.z < 6 || p.z > 8 || p.y != 200 || p.x < 98 || p.x > 101) return std::nullopt;
      // The first index is the floor, counted from 6, the second the column, counted from x = 98.
      // He stands at x = 100: "33" leads to the first square, "1" to the last.
      const char kind = floors[p.z - 6][p.x - 98];
      const int color = kind == 'u' ? 210 : kind == 'd' ? 211 : kind == 'h' ? 212 : 24;
      return ExploredSquare{.isWalkable = true, .isPathable = true, .groundSpeed = 100, .minimapColor = color};
    }
  };
  struct Case {
    const char* name;
    std::array<std::string_view, 3> floors;
    std::string up, down;
  };
  // The expected steps follow from the neighbouring floors as well as from the colours. In the
  // last case both stairs of floor 7 look alike: floor 6 has its stairs at 99, beside those at 98,
  // and floor 8 has them at 101, right below the others.
  const Case cases[] = {
      {"a stairwell", {".d..", "u..d", "...u"}, "33", "1"},
      {"one with stairs above those down", {".d.u", "u..d", "...u"}, "33", "1"},
      {"only a cellar below other stairs", {"...u", "...d", "...u"}, "none", "1"},
      {"a ladder, and a hole above a rope spot", {"d...", "u..h", "...u"}, "33", "1"},
      {"all of one colour", {".u..", "u..u", "...u"}, "33", "1"},
  };
  const Ref<Land> land = make<Land>();
  world().setExploredMap(land.get());
  for (const Case& c : cases) {
    land->floors = c.floors;
    EXPECT_EQ(steps(world().findStairs(at(100, 200), at(100, 200, 6))), c.up) << c.name;
    EXPECT_EQ(steps(world().findStairs(at(100, 200), at(100, 200, 8))), c.down) << c.name;
  }
}

TEST_F(WorldTest, ScriptsGetEveryPathAsATable) {
  const Record parameters{{"ignoreCreatures", 0}, {"destination", "102,100,7"}, {"precision", 1}};
  const Record all = world().everyPath(at(100, 100), 5, parameters);
  // The start has cost 0, no last step and no place before it.
  EXPECT_EQ(all.get("100,100,7"), Value(List{0, 0, -1, ""}));
  // Two steps east at 100 each, the last one coming from 101,100.
  EXPECT_EQ(all.get("102,100,7"), Value(List{200, 0, 1, "101,100,7"}));
  EXPECT_TRUE(all.get("105,105,7").isNone());  // farther than the destination
  const Record around{{"destination", "102,100,7"}, {"marginMin", 3}, {"marginMax", 4}};
  // With margins around the same destination the search goes on beyond it, as far as the corner at
  // 105,105.
  EXPECT_FALSE(world().everyPath(at(100, 100), 5, around).get("105,105,7").isNone());
}

TEST_F(WorldTest, WallsEndTheLineOfSight) {
  lay(at(102, 101), kWall);
  EXPECT_TRUE(world().isSightClear(at(100, 100), at(105, 100)));
  // The line to 104,102 passes through its middle at 102,101, which is the wall.
  EXPECT_FALSE(world().isSightClear(at(100, 100), at(104, 102)));
  EXPECT_TRUE(world().isSightClear(at(100, 100), at(102, 101)));  // the wall itself is seen
  // The square is five away from the player, so a reach of 4 falls short although the sight is
  // clear.
  EXPECT_FALSE(world().tile(at(105, 100))->canShoot(4));
  EXPECT_TRUE(world().tile(at(105, 100))->canShoot(5));
}

}  // namespace
}  // namespace qn
