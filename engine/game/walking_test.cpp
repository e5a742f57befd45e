/*
 * Plays the server against the character: server() hands in an event, pass() lets time run, and
 * sent() gives the requests written since it was last called, so a bare sent() discards what came
 * before. A step is drawn ahead and asked for, then answered by a CreatureMove, a Teleport or a
 * WalkCancel. The tests compare the square that the server has confirmed, the square drawn ahead
 * of it, the offset between squares and the signals counted by the fixture. Answers to pings
 * decide how many steps may be open and whether an answer belongs to the newest way.
 */
#include "engine/game/test_game.h"
#include "engine/protocol/messages/combat.h"

namespace qn {
namespace {

/// The character walks at 50 milliseconds a square on grass.
struct WalkingTest : TestGame {
  void SetUp() override {
    TestGame::SetUp();
    enter();
    // Step time falls as speed rises: 100 gives 1000 milliseconds and 200 gives 500, so 2000 gives
    // 50. The pauses of 60 and 70 below are chosen to outlast one such step.
    server(event::SpeedChange{2000});
    connect(owner.get(), player().walkFinished, [this] { ++finished; });
    connect(owner.get(), player().autoWalkFailed, [this] { ++failed; });
    connect(owner.get(), player().walkCancelled, [this] { ++cancelled; });
  }
  // The square is already the end of the step, and the offset points back from it: at the start of
  // a step from 100 to 101 the sum is 101 - 1 = 100.
  static void expectDrawnAt(double x, double y, double tolerance) {
    const Position square = player().drawnPosition();
    const auto [dx, dy] = player().walkOffset();
    EXPECT_NEAR(square.x + dx, x, tolerance);
    EXPECT_NEAR(square.y + dy, y, tolerance);
  }
  // Draws first, then asks. preWalk() silently does nothing while he still walks or has too many
  // steps open, so the result tells only whether the request was let through.
  bool step(Direction direction) {
    player().preWalk(direction);
    return session().send(request::Walk{direction});
  }
  int finished = 0, failed = 0, cancelled = 0;
};

TEST_F(WalkingTest, CreaturesGlideFromSquareToSquare) {
  server(event::AddThing{at(103, 100), 255, creature(7, "Rat", 100)});
  Creature& rat = *world().creature(7);
  EXPECT_EQ(rat.stepDuration(Direction::West), 1000);
  EXPECT_GT(rat.stepDuration(Direction::NorthWest), 1250);
  EXPECT_EQ(rat.walkOffset().x, 0);
  server(event::CreatureMove{7, at(104, 100)});
  // The rat belongs to square 104 at once, and the offset of -1 still draws it on 103.
  EXPECT_EQ(rat.walkOffset().x, -1);
  pass(100);
  const double before = rat.position().x + rat.walkOffset().x;
  EXPECT_GT(before, 103);
  EXPECT_LT(before, 104);
  server(event::CreatureMove{7, at(105, 100)});  // sooner than it can walk: it hurries, but does not jump
  // The new glide starts from the drawn place, not from square 104, so the sum stays the same
  // although the square has changed to 105.
  EXPECT_NEAR(rat.position().x + rat.walkOffset().x, before, 0.001);
  EXPECT_TRUE(rat.isWalking());
  // No single step leads from (105, 100) to (100, 105), so the duration is 0 and nothing glides.
  server(event::CreatureMove{7, at(100, 105)});  // no step
  EXPECT_FALSE(rat.isWalking());
  server(event::CreatureSpeedChange{7, 200});
  EXPECT_EQ(rat.stepDuration(Direction::West), 500);
}

TEST_F(WalkingTest, TheCharacterIsDrawnAheadOfTheServer) {
  for (int i = 0; i < 4; ++i) {
    // Without a measured ping the limit is 0 + 2, raised to the minimum of 3. The fourth request
    // fails, and the fourth preWalk() leaves him drawn at 103.
    EXPECT_EQ(step(Direction::East), i < 3) << i;
    expectDrawnAt(100 + i, 100, 0.2);
    pass(70);
  }
  EXPECT_EQ(player().position(), at(100, 100));
  EXPECT_EQ(player().drawnPosition(), at(103, 100));
  EXPECT_EQ(finished, 3);
  EXPECT_FALSE(player().canWalk());
  for (int x = 101; x <= 103; ++x) {
    // A confirmed step moves the square one further and takes the first open step away, so both
    // changes cancel out and the drawn place must not move at all.
    server(event::CreatureMove{kPlayer, at(x, 100)});
    expectDrawnAt(103, 100, 0);
  }
  EXPECT_FALSE(player().isPreWalking());
  // Steps that he asked for himself were still open when these moves came, so none of them counts
  // as the server's.
  EXPECT_FALSE(player().isWalkedByServer());
  EXPECT_TRUE(player().canWalk());
}

TEST_F(WalkingTest, OnASlowLineHeIsAsManyStepsAheadAsFitIntoThePing) {
  const auto run = [] {
    int steps = 0;
    // Asks before it draws, the other way round than step(). The pause of 60 lets the step of 50
    // end, as canWalk() is false while he is walking.
    for (; player().canWalk() && session().send(request::Walk{Direction::East}); pass(60)) {
      player().preWalk(Direction::East);
      ++steps;
    }
    return steps;
  };
  pass(250);
  server(event::PingBack());
  // A ping of 250 holds 250 / 50 = 5 steps, and two more make 7.
  EXPECT_EQ(run(), 7);
  const auto refuse = [](int steps) {
    for (int i = 0; i < steps; ++i) server(event::WalkCancel{Direction::East});
    // Longer than the 120 milliseconds in which a refused step is taken back, so that he stands
    // again before the next run.
    pass(150);
  };
  refuse(6);
  // One of seven requests is still open, and after a refusal a single open one is enough to hold
  // him.
  EXPECT_EQ(run(), 0) << "the last one is not answered yet";
  refuse(1);
  EXPECT_EQ(player().drawnPosition(), at(100, 100));
  EXPECT_EQ(run(), 1) << "he tries again";
  server(event::CreatureMove{kPlayer, at(101, 100)});
  // The successful step has lifted the limit of one, so the whole 7 are allowed again.
  EXPECT_EQ(run(), 7);
}

TEST_F(WalkingTest, WhoIsCuredDuringASlowStepEndsItSooner) {
  server(event::SpeedChange{20});  // a step takes 5 seconds
  step(Direction::East);
  pass(2500);
  // Half of the 5000 milliseconds is left. At ten times the speed these 2500 become 250, and he
  // goes on from the middle of the square.
  server(event::SpeedChange{200});
  expectDrawnAt(100.5, 100, 0.01);
  pass(200);
  // 200 of the 250 milliseconds have passed. The next step may be asked for 20 before the end, at
  // 230, but he is still walking then.
  EXPECT_FALSE(player().canWalk());
  pass(60);
  EXPECT_TRUE(player().canWalk());
  // The end planned for the slow step was cancelled when the step was shortened, so the signal
  // comes once.
  EXPECT_EQ(finished, 1);
}

TEST_F(WalkingTest, TheServersWordCountsAndNothingJumps) {
  step(Direction::East);
  pass(60);
  server(event::WalkCancel{Direction::East});
  // The refusal takes the open step away but starts the way back from where he was drawn, which
  // takes 120 milliseconds.
  expectDrawnAt(101, 100, 0.1);
  pass(130);
  expectDrawnAt(100, 100, 0);

  step(Direction::East);
  pass(60);
  server(event::CreatureMove{kPlayer, at(100, 99)});  // pushed, or drunk
  EXPECT_EQ(player().drawnPosition(), at(100, 99));
  // North is not the step that was drawn, so the open one is dropped and he glides from its end at
  // (101, 100) to the square that the server names.
  expectDrawnAt(101, 100, 0.1);
  pass(60);
  expectDrawnAt(100, 99, 0);

  step(Direction::East);
  // A jump is no step, so the open one is dropped and he is drawn at the new place without
  // gliding.
  server(event::Teleport{at(105, 105), at(100, 99)});
  EXPECT_EQ(player().position(), at(105, 105));
  expectDrawnAt(105, 105, 0);
}

TEST_F(WalkingTest, AnOwnStepAfterTheServersIsHisOwn) {
  server(event::CreatureMove{kPlayer, at(101, 100)});
  EXPECT_FALSE(player().isWalkedByServer()) << "he was pushed";
  player().autoWalkTo(at(105, 100));
  server(event::CreatureMove{kPlayer, at(102, 100)});
  EXPECT_TRUE(player().isWalkedByServer());
  pass(60);
  // Asking for a step of his own ends the server's lead, and with it the mark that the server
  // walks him.
  step(Direction::East);
  EXPECT_TRUE(player().isWalking());
  EXPECT_FALSE(player().isWalkedByServer());
  server(event::CreatureMove{kPlayer, at(103, 100)});
  // Longer than the 3000 milliseconds for which an answer is awaited. With no step open or asked
  // for, the timer must end without a signal.
  pass(5000);
  EXPECT_EQ(cancelled, 0);
}

TEST_F(WalkingTest, AStepOverStairsTakesItsTime) {
  step(Direction::East);
  // One floor down and one square east counts as stairs. The glide is cut off, but the 30
  // milliseconds until the next step may be asked for stay in force.
  server(event::Teleport{at(101, 100, 8), at(100, 100)});
  EXPECT_FALSE(player().isWalking());
  EXPECT_FALSE(player().canWalk());
  pass(60);
  EXPECT_EQ(finished, 1);
  EXPECT_TRUE(player().canWalk());
}

TEST_F(WalkingTest, StepsThatAreTakenBackAreNotTakenLater) {
  server(event::PingBack());
  for (int i = 0; i < 3; ++i) {
    step(Direction::East);
    pass(70);
  }
  // The wait was last renewed with the third step, at 140 milliseconds, so it ends at 3140, within
  // this pause.
  pass(3000);  // nothing passes the line
  EXPECT_EQ(player().drawnPosition(), at(100, 100));
  // Three steps are given up together, and the signal comes once for all of them.
  EXPECT_EQ(cancelled, 1);
  EXPECT_TRUE(sent().ends_with("stopWalk\n"));
  // New steps are held back until the server has read the stop, or it might still take the old
  // ones after it. That is known from the pings answered below.
  EXPECT_FALSE(session().send(request::Walk{Direction::East}));
  for (int answered = 0; answered < 2; ++answered) server(event::PingBack());
  EXPECT_TRUE(session().send(request::Walk{Direction::East}));
}

TEST_F(WalkingTest, StepsArePacedAndLocked) {
  EXPECT_TRUE(session().send(request::Walk{Direction::East}));
  EXPECT_FALSE(session().send(request::Walk{Direction::East}));  // a joystick asks every 20 milliseconds
  pass(60);
  EXPECT_TRUE(session().send(request::Walk{Direction::East}));
  pass(60);
  player().lockWalk(500);
  // The shorter lock must not cut the longer one: the later end counts.
  player().lockWalk(10);
  pass(30);
  EXPECT_FALSE(player().canWalk());
  EXPECT_FALSE(session().send(request::Walk{Direction::East}));
  pass(500);
  EXPECT_TRUE(session().send(request::Walk{Direction::East}));
  // A diagonal is a direction to walk in, but not one to turn to.
  EXPECT_FALSE(session().send(request::Turn{Direction::NorthEast}));
}

TEST_F(WalkingTest, AutoWalkFindsAnotherWayOrGivesUp) {
  EXPECT_TRUE(player().autoWalkTo(at(103, 100)));
  EXPECT_EQ(sent(), "autoWalk {directions: [1, 1, 1], startPos: {x: 100, y: 100, z: 7}}\n");
  expectDrawnAt(100, 100, 0.1);
  EXPECT_TRUE(player().isPreWalking());  // the first step begins at once
  server(event::CreatureMove{kPlayer, at(101, 100)});
  lay(at(102, 100), kWall);
  // The wall now stands in the old way, so the refusal makes him look for another one to the same
  // destination.
  server(event::WalkCancel{Direction::East});
  EXPECT_EQ(sent().substr(0, 22), "autoWalk {directions: ");
  server(event::CreatureMove{kPlayer, at(102, 99)});
  server(event::CreatureMove{kPlayer, at(103, 100)});
  EXPECT_FALSE(player().isAutoWalking());

  // No way ends on the wall, so this fails at once and is told by the signal as well as by the
  // result.
  EXPECT_FALSE(player().autoWalkTo(at(102, 100)));
  EXPECT_EQ(failed, 1);
  EXPECT_TRUE(player().autoWalkTo(at(100, 100)));
  player().stopAutoWalk();
  EXPECT_TRUE(sent().ends_with("stopWalk\n"));
}

TEST_F(WalkingTest, AWayBeginsWithoutAStopOnASlowLine) {
  pass(250);
  server(event::PingBack());
  // Looks every 10 milliseconds and stops at the first rest, so false means that he was found
  // walking each time.
  const auto isAtRestWithin = [](int ms) {
    for (; ms > 0 && player().isWalking(); ms -= 10) pass(10);
    return !player().isWalking();
  };
  ASSERT_TRUE(player().autoWalkTo(at(103, 100)));
  // A step takes 50 milliseconds, yet his movement has to fill the 250 until the first answer can
  // arrive.
  EXPECT_FALSE(isAtRestWithin(250));
  server(event::CreatureMove{kPlayer, at(101, 100)});
  EXPECT_FALSE(isAtRestWithin(30));
  server(event::CreatureMove{kPlayer, at(102, 100)});
  // The server is at 102 already, while he is drawn about a square behind it and catches up
  // without a halt.
  expectDrawnAt(101, 100, 0.3);
  server(event::CreatureMove{kPlayer, at(103, 100)});
  pass(60);

  // The same behind a step of his own.
  step(Direction::South);
  // The step south is not answered yet, so the way has to begin at its end, (103, 101).
  ASSERT_TRUE(player().autoWalkTo(at(100, 101)));
  pass(90);
  EXPECT_EQ(player().drawnPosition(), at(102, 101));
  EXPECT_FALSE(isAtRestWithin(150));
  session().send(request::StopWalk());  // as a key does
  EXPECT_TRUE(isAtRestWithin(60));
}

TEST_F(WalkingTest, ANewOrderForgetsTheOldDestination) {
  server(event::AddThing{at(105, 105), 255, creature(7)});
  Creature* rat = world().creature(7);
  // The second order relies on the first: the chase mode set there is still on, and without it an
  // attack leaves the destination alone. The teleport stands last because it moves him away from
  // (100, 100), where the others start.
  const std::function<void()> orders[] = {[&] {
                                            session().attack(rat);
                                            session().send(request::SetChaseMode{ChaseMode::ChaseOpponent});
                                          },
                                          [&] { session().attack(rat); },
                                          [&] { session().follow(rat); },
                                          [] {
                                            session().send(request::AutoWalk{{Direction::West}, at(100, 100)});
                                          },
                                          [] {
                                            session().send(request::Use{{at(106, 106), 0, kGrass}});
                                          },
                                          [] { session().cancelAttackAndFollow(); },
                                          [] { session().send(request::StopWalk()); },
                                          [] {
                                            server(event::Teleport{at(95, 95), at(100, 100)});
                                          }};
  for (const auto& order : orders) {
    ASSERT_TRUE(player().autoWalkTo(at(102, 100)));
    order();
    sent();
    // A refusal would make him look for another way if a destination were still set, so silence
    // shows that it was forgotten.
    server(event::WalkCancel{Direction::Invalid});
    EXPECT_EQ(sent(), "") << &order - orders;
  }
}

TEST_F(WalkingTest, WhoAttacksWithoutChasingGoesOnHisWay) {
  server(event::AddThing{at(105, 105), 255, creature(7)});
  ASSERT_TRUE(player().autoWalkTo(at(102, 100)));
  session().attack(world().creature(7));
  sent();
  server(event::WalkCancel{Direction::Invalid});
  EXPECT_EQ(sent(), "autoWalk {directions: [1, 1], startPos: {x: 100, y: 100, z: 7}}\n");
}

TEST_F(WalkingTest, StoppingAllEndsEveryWayOnWhichTheServerLeadsHim) {
  // Tells whether cancelling had a way to stop, by whether a stop is the first thing sent.
  const auto stop = [&] {
    sent();
    session().cancelAttackAndFollow();
    return sent().starts_with("stopWalk\n");
  };
  EXPECT_FALSE(stop());
  session().send(request::AutoWalk{{Direction::East, Direction::East}, at(100, 100)});
  EXPECT_TRUE(stop());
  // The stop before has ended the way already, so there is nothing left to stop.
  EXPECT_FALSE(stop());
  session().send(request::Use{{at(103, 100), 0, kGrass}});
  server(event::CreatureMove{kPlayer, at(101, 100)});
  EXPECT_TRUE(stop());
  session().send(request::Use{{at(103, 100), 0, kGrass}});
  server(event::CreatureMove{kPlayer, at(102, 100)});
  // From 102 the thing at 103 is one square away, which ends the server's lead.
  EXPECT_FALSE(stop());  // it is in his reach
  session().send(request::UseInventoryItemWith{kSword, {at(106, 100), 0, kGrass}});
  EXPECT_TRUE(stop());
}

TEST_F(WalkingTest, WhoIsPushedAsideReachesHisDestination) {
  ASSERT_TRUE(player().autoWalkTo(at(103, 100)));
  server(event::CreatureMove{kPlayer, at(101, 100)});
  // The push goes south, which is not the next step of the way, so two steps east still remain.
  // They end at (103, 101), one square south of the destination.
  server(event::CreatureMove{kPlayer, at(101, 101)});
  server(event::CreatureMove{kPlayer, at(102, 101)});
  sent();
  server(event::CreatureMove{kPlayer, at(103, 101)});
  EXPECT_EQ(sent(), "autoWalk {directions: [0], startPos: {x: 103, y: 101, z: 7}}\n");
  server(event::CreatureMove{kPlayer, at(103, 100)});
  EXPECT_FALSE(player().isAutoWalking());
}

TEST_F(WalkingTest, WhoRunsPastHisNewDestinationComesBack) {
  server(event::PingBack());
  ASSERT_TRUE(player().autoWalkTo(at(106, 100)));
  // This answer shows that the server has read the order. Until then its moves and refusals are
  // taken as part of an earlier way.
  server(event::PingBack());
  server(event::CreatureMove{kPlayer, at(101, 100)});
  player().stopAutoWalk();
  ASSERT_TRUE(player().autoWalkTo(at(102, 100)));
  sent();
  // All this comes before the server has read it.
  server(event::CreatureMove{kPlayer, at(102, 100)});
  // He has just been on the new destination, but still on the old way, so he did not count as
  // arrived there.
  server(event::CreatureMove{kPlayer, at(103, 100)});
  server(event::WalkCancel{Direction::Invalid});
  EXPECT_EQ(sent(), "");
  server(event::PingBack());
  // The same kind of refusal as before, now after the ping was answered: it concerns the new way
  // and sends him back west.
  server(event::WalkCancel{Direction::East});
  EXPECT_EQ(sent(), "autoWalk {directions: [3], startPos: {x: 103, y: 100, z: 7}}\n");
  server(event::PingBack());
  server(event::CreatureMove{kPlayer, at(102, 100)});
  EXPECT_FALSE(player().isAutoWalking());
}

TEST_F(WalkingTest, AfterThreeOtherWaysHeStandsAndIsTold) {
  ASSERT_TRUE(player().autoWalkTo(at(103, 100)));
  // The first three refusals each bring a new request. The fourth brings none and gives up with
  // the signal.
  for (int refused = 1; refused <= 4; ++refused) {
    sent();
    server(event::WalkCancel{Direction::East});  // for a reason that he does not see
    EXPECT_EQ(sent().starts_with("autoWalk"), refused < 4) << refused;
    EXPECT_EQ(failed, refused < 4 ? 0 : 1);
  }
  EXPECT_FALSE(player().isAutoWalking());
}

TEST_F(WalkingTest, WhoIsStoppedWhereHeIsLedPastComesBack) {
  server(event::PingBack());
  ASSERT_TRUE(player().autoWalkTo(at(106, 100)));
  server(event::PingBack());
  server(event::CreatureMove{kPlayer, at(101, 100)});
  sent();
  ASSERT_TRUE(player().autoWalkTo(at(101, 100)));
  // He stands on the destination already, so there is no way to send, but the old one has to be
  // stopped. The destination is kept in case he is led further.
  EXPECT_EQ(sent(), "stopWalk\n");
  server(event::CreatureMove{kPlayer, at(102, 100)});
  server(event::PingBack());
  server(event::WalkCancel{Direction::Invalid});
  EXPECT_EQ(sent(), "autoWalk {directions: [3], startPos: {x: 102, y: 100, z: 7}}\n");
}

TEST_F(WalkingTest, BesideWhoeverStandsAtTheDestinationTheWalkIsOver) {
  server(event::AddThing{at(102, 100), 255, creature(7)});
  EXPECT_TRUE(player().autoWalkTo(at(102, 100)));
  server(event::CreatureMove{kPlayer, at(101, 100)});
  sent();
  // He is already next to the occupied square, so this refusal ends the walk without another way
  // and without counting as a failure.
  server(event::WalkCancel{Direction::East});
  EXPECT_EQ(sent(), "");
  EXPECT_EQ(failed, 0);
  EXPECT_FALSE(player().isAutoWalking());
}

TEST_F(WalkingTest, AutoWalkGoesOverStairs) {
  lay(at(98, 100), kStairs);  // nobody knows where to
  lay(at(103, 100), kStairs);
  // Nothing on floor 8 is known yet, so no way can be found through either of the stairs.
  EXPECT_FALSE(player().autoWalkTo(at(105, 100, 8)));
  event::MapTiles cellar;
  for (int x = 103; x <= 106; ++x) cellar.tiles.push_back({at(x, 100, 8), {item(kGrass)}});
  cellar.tiles.push_back({at(105, 102, 8), {item(kGrass), item(kStairs)}});  // they end two squares further on
  server(cellar);
  sent();
  EXPECT_TRUE(player().autoWalkTo(at(106, 100, 8)));
  // The request covers the way up to the stairs, from 100 to 103. The rest has to wait until he is
  // on the other floor.
  EXPECT_EQ(sent(), "autoWalk {directions: [1, 1, 1], startPos: {x: 100, y: 100, z: 7}}\n");
  for (int x = 101; x <= 102; ++x) server(event::CreatureMove{kPlayer, at(x, 100)});
  // The landing is two squares from 102 and one floor away, which still counts as stairs, so the
  // destination survives the teleport.
  server(event::Teleport{at(104, 100, 8), at(102, 100)});
  pass(150);
  EXPECT_EQ(sent(), "autoWalk {directions: [1, 1], startPos: {x: 104, y: 100, z: 8}}\n");
}

}  // namespace
}  // namespace qn
