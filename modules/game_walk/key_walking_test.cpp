/*
 * Checks how held keys join to one direction and what the walking module sends for them. The
 * fixture loads the game screen and the walking module and starts a game; the tests feed keys
 * through the input router, play the server's answers and compare the requests. sent() also
 * empties the record, so each comparison sees only what came since the last one, and a bare call
 * throws away what does not matter.
 */
#include "modules/game_walk/key_walking.h"

#include "engine/graphics/keys.h"
#include "engine/toolkit/input_router.h"
#include "modules/client_options/options.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_interface/game_interface.h"
#include "modules/module_test.h"

namespace qn::game_walk {
namespace {

TEST(HeldDirections, LeadTogether) {
  using enum Direction;
  struct Case {
    std::vector<Direction> pressed;
    Direction plainly, diagonally;
  };
  // In the last case East is the newest and North the next at a right angle to it; West, which is
  // opposite, does not count.
  const Case cases[] = {
      {{North, East}, East, NorthEast},
      {{West, South}, South, SouthWest},
      {{North, South}, South, South},
      {{NorthEast, North}, North, North},
      {{North, NorthEast}, NorthEast, NorthEast},
      {{West, North, East}, East, NorthEast},
  };
  for (const auto& [pressed, plainly, diagonally] : cases) {
    HeldDirections held;
    for (Direction direction : pressed) held.press(direction);
    EXPECT_EQ(held.direction(false), plainly);
    EXPECT_EQ(held.direction(true), diagonally);
    for (Direction direction : pressed) held.release(direction);
    EXPECT_FALSE(held.direction(true));
  }
}

class KeyWalkingTest : public ModuleTest {
 protected:
  KeyWalkingTest() {
    load({"game_interface", "game_walk"});
    play();
  }
  // The walk keys listen to the press, not to key down, so a repeat with 0 ms must follow for the
  // key to count as new.
  static void press(int key, int modifiers = 0) {
    InputRouter::the().pressKey(key, modifiers);
    InputRouter::the().repeatKey(key, modifiers, 0);
  }
  static void release(int key) { InputRouter::the().releaseKey(key, 0); }
  void finishStep() {
    bool isFinished = false;
    const Ref<Slot> hearing = connect(owner.get(), player().walkFinished, [&] { isFinished = true; });
    // Gives up after five seconds, so a step that never ends fails the test instead of hanging it.
    for (const auto end = freshMillis() + 5000; !isFinished && freshMillis() < end;) EventLoop::the().turn(5);
    // The handler writes to a local variable and must not outlive this call.
    hearing->disconnect();
  }
};

TEST_F(KeyWalkingTest, AHeldKeyWalksOnWithoutAPause) {
  player().setSpeed(1000);  // steps of 100 ms
  std::vector<std::int64_t> finished;
  connect(owner.get(), player().walkFinished, [&] { finished.push_back(freshMillis()); });
  std::vector<std::int64_t> asked;
  connect(owner.get(), session().walkAsked, [&] { asked.push_back(freshMillis()); });
  press(KeyRight);
  for (int step = 1; step <= 5; ++step) {  // the server agrees at once
    const auto before = asked.size();
    while (asked.size() == before || asked.size() < static_cast<std::size_t>(step)) EventLoop::the().turn(1);
    // Each answer confirms one square, so he is never held up by too many open steps.
    server(event::CreatureMove{kPlayer, at(100 + step, 100)});
  }
  release(KeyRight);
  ASSERT_GE(finished.size(), 4u);
  // Starts at the second step: after the first one, the key has been down for only 100 ms, and the
  // next waits until 130.
  for (std::size_t i = 1; i < 4; ++i) EXPECT_LE(asked[i + 1] - finished[i], 2);
}

TEST_F(KeyWalkingTest, AnAnswerTakesAHeldKeyOnAtOnce) {
  player().setSpeed(1000);
  press(KeyRight);
  pass(1000);
  EXPECT_EQ(std::ranges::count(sent(), '\n'), 3) << "so many are open at the most";
  server(event::CreatureMove{kPlayer, at(101, 100)});
  // The three requests were read above. One answer makes room for just one more.
  EXPECT_EQ(sent(), "walk {direction: 1}\n");
  release(KeyRight);
  server(event::CreatureMove{kPlayer, at(102, 100)});
  pass(1000);
  EXPECT_EQ(sent(), "");
}

TEST_F(KeyWalkingTest, AKeyThatIsReleasedDuringAStepAsksForNoOther) {
  press(KeyRight);
  EventLoop::the().turn(5);
  // A repeat with 250 ms keeps the key held but notes no next step, so after the release nothing
  // is left to ask for.
  InputRouter::the().repeatKey(KeyRight, 0, 250);
  release(KeyRight);
  EXPECT_EQ(sent(), "walk {direction: 1}\n");
  server(event::CreatureMove{kPlayer, at(101, 100)});
  finishStep();
  EXPECT_EQ(sent(), "");

  // Another key that is pressed meanwhile leads on.
  press(KeyRight);
  EventLoop::the().turn(5);
  // Pressed and released during the step, it is kept as the next one and goes out when the step
  // ends.
  press(KeyDown);
  release(KeyDown);
  release(KeyRight);
  EXPECT_EQ(sent(), "walk {direction: 1}\n");
  finishStep();
  EXPECT_EQ(sent(), "walk {direction: 2}\n");

  // Also while the first one is held on.
  server(event::CreatureMove{kPlayer, at(101, 101)});
  finishStep();
  press(KeyRight);
  EventLoop::the().turn(5);
  press(KeyDown);
  release(KeyDown);
  sent();
  finishStep();
  // The tap comes before the held key, although that one is still down.
  EXPECT_EQ(sent(), "walk {direction: 2}\n");
  release(KeyRight);
}

TEST_F(KeyWalkingTest, WithAModifierAKeyWalksWhereTheCombinationIsFree) {
  // This takes Ctrl+Z, so in the third case the letter sends nothing.
  const Ref<KeyAction> report = keybind().add(owner.get(), {"Dialogs", "Open Bugreport", "Ctrl+Z"});
  loaded<KeyWalking>()->setLettersWalk(true);
  keybind().setChatMode(ChatMode::Off);
  const struct {
    int key, modifiers;
    const char* sent;
  } cases[] = {
      {KeyRight, ShiftModifier, "walk {direction: 1}\n"},
      {KeyA, AltModifier, "walk {direction: 3}\n"},
      {KeyZ, CtrlModifier | PrimaryModifier, ""},
      {KeyUp, CtrlModifier | PrimaryModifier, "turn {direction: 0}\n"},
  };
  for (const auto& [key, modifiers, expected] : cases) {
    press(key, modifiers);
    release(key);
    EXPECT_EQ(sent(), expected) << key;
    pass(1000);
    // Puts him back at the start, and the second after it lets the lock of the teleport run out
    // before the next key.
    server(event::Teleport{at(100, 100), player().position()});
    pass(1000);
    sent();
  }
  keybind().setChatMode(ChatMode::On);
}

TEST_F(KeyWalkingTest, StopsWhereNothingCanBeWalkedOn) {
  lay(at(101, 100), kWall);
  auto& lastWalk = loaded<GameInterface>()->lastManualWalk;
  lastWalk = 0;
  press(KeyRight);
  release(KeyRight);
  EXPECT_EQ(sent(), "");
  // A step that is refused here does not count as a walk by hand.
  EXPECT_EQ(lastWalk, 0);

  // A hole: the square below it is known, and leads on.
  event::MapTiles below;
  below.tiles.push_back({at(101, 100, 8), {item(kGrass), item(kStairs)}});
  server(below);
  press(KeyRight);
  release(KeyRight);
  EXPECT_EQ(sent(), "walk {direction: 1}\n");
  // The request is out, but he waits for the server, as the square itself is not free.
  EXPECT_FALSE(player().isPreWalking());
  EXPECT_GT(lastWalk, 0);
}

TEST_F(KeyWalkingTest, AKeyThatIsPressedBeforeTheCornerDoesNotStopTheRun) {
  // The wall blocks East and also SouthEast, so the run goes on with the older key whether or not
  // diagonals are wanted.
  for (int y = 100; y < 105; ++y) lay(at(101, y), kWall);
  press(KeyDown);
  sent();
  press(KeyRight);
  finishStep();
  EXPECT_EQ(sent(), "walk {direction: 2}\n");
}

TEST_F(KeyWalkingTest, AKeyThatIsPressedAnewEndsAWayByClickAndIsTheNextStep) {
  player().setSpeed(1000);
  press(KeyRight);
  player().autoWalkTo(at(105, 105));
  finishStep();
  EXPECT_TRUE(player().isAutoWalking()) << "he holds the key since before";
  release(KeyRight);
  sent();
  press(KeyUp);
  release(KeyUp);
  EXPECT_FALSE(player().isAutoWalking());
  // At first only the way is stopped; the step itself follows when the lock is over.
  EXPECT_EQ(sent().find("walk {"), std::string::npos);
  server(event::WalkCancel{Direction::Invalid});
  // The lock lasts one step and 50 ms more, so this is long enough.
  pass(player().stepDuration(Direction::North) + 100);
  EXPECT_EQ(sent(), "walk {direction: 0}\n");
}

TEST_F(KeyWalkingTest, AKeyThatIsPressedOnTheStairsIsTheNextStep) {
  event::MapTiles below;
  for (int y = 100; y <= 102; ++y) below.tiles.push_back({at(101, y, 8), {item(kGrass)}});
  server(below);
  press(KeyRight);
  release(KeyRight);
  // One square and one floor is not far, so the key pressed during the lock is kept.
  server(event::Teleport{at(101, 100, 8), at(100, 100)});
  sent();
  press(KeyDown);
  release(KeyDown);
  EXPECT_EQ(sent(), "");
  pass(1000);
  EXPECT_EQ(sent(), "walk {direction: 2}\n");
}

TEST_F(KeyWalkingTest, TurnsOnceInAWhile) {
  // Key down sends the turn. The repeat follows at once, within the 150 ms for held keys, and must
  // not send a second one.
  InputRouter::the().pressKey(KeyUp, CtrlModifier | PrimaryModifier);
  InputRouter::the().repeatKey(KeyUp, CtrlModifier | PrimaryModifier, 0);
  EXPECT_EQ(sent(), "turn {direction: 0}\n");
  EXPECT_TRUE(player().isWalkLocked());
}

}  // namespace
}  // namespace qn::game_walk
