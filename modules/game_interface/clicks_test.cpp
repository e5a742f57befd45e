/*
 * Sends presses, moves and releases of the mouse through the InputRouter to a map that the tests
 * fill, and compares the names of the requests that go out with the expected ones. A row of a
 * table runs through answerTo, which sets the scene, clicks and reads what was sent. HandTest
 * takes the click apart, so that the world can change between press and release. Options and
 * modules set in a test hold for its later lists too, so the order of the expect calls matters.
 */
#include "engine/protocol/messages/combat.h"
#include "modules/game_interface/item_uses.h"
#include "modules/game_interface/mouse_test.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_interface {
namespace {

constexpr MouseButton kLeft = MouseButton::Left, kRight = MouseButton::Right;
const std::vector<int> kPlain, kShift{KeyShift}, kCtrl{KeyCtrlCmd}, kAlt{KeyAltOpt}, kCtrlShift{KeyCtrlCmd, KeyShift};

class ClickTest : public MouseTest {
 protected:
  // One row of a table. Without a distance the target is two squares along x from the character; 0
  // is his own square.
  struct Case {
    std::uint32_t what;  // an item or a creature
    MouseButton button;
    std::vector<int> keys;
    // The names of the requests with one space between them, or an empty text where the click must
    // do nothing.
    const char* answer;
    int distance = 2;
    bool isOwnSummon = false;
    // An item that is laid first, beneath the target; 0 lays none.
    std::uint16_t standsOn = 0;
  };
  // The device type belongs to a singleton that outlives the test, so the phone of one test would
  // stay on for the next.
  ~ClickTest() override { SystemServices::the().setDeviceType(DeviceType::Desktop); }

  /// The names of the requests that a click on it sends, then "menu" or "aim".
  std::string answerTo(const Case& c) {
    play(1525);
    const Position place = at(100 + c.distance, 100);
    if (c.standsOn) lay(place, c.standsOn);
    // The number tells the kind: up to kBob it is a creature, above kGrass an item. kGrass itself
    // adds nothing, as the click then falls on the bare ground. A creature at distance 0 is not
    // brought, and the click meets the character himself.
    if (c.what <= kBob && c.distance > 0)
      bring(c.what, place);
    else if (c.what > kGrass)
      lay(place, static_cast<std::uint16_t>(c.what));
    if (c.isOwnSummon) World::the().tile(place)->topCreature()->setCreatureType(CreatureType::SummonOwn);
    // Lives until the function returns, so the keys are down for press and release alike.
    const Holding held(c.keys);
    const Point point = middleOf(place);
    InputRouter::the().moveMouse({0, 0});  // the clicks of two cases are no double click
    InputRouter::the().pressMouse(point, c.button);
    InputRouter::the().releaseMouse(point, c.button);
    std::string answer;
    const std::string requests = sent();
    // A request's name ends at the first space or bracket; what follows it, such as positions, is
    // not compared.
    for (std::string_view line : split(requests, '\n'))
      if (!line.empty()) answer += std::string(line.substr(0, line.find_first_of(" ({"))) + " ";
    answer += openMenu() ? "menu " : screen().isAiming() ? "aim " : "";
    // Takes off the last space. For an empty answer the size less one wraps round to the largest
    // number, and substr still gives an empty text.
    return answer.substr(0, answer.size() - 1);
  }

  // The creature must be the top one on its square. Its health falls to 0 before it is removed,
  // and 1 is its place in the stack, right above the ground.
  static void kill(const Position& place) {
    server(event::CreatureHealthPercentChange{World::the().tile(place)->topCreature()->creatureId(), 0});
    server(event::RemoveThing{place, 1});
  }

  // The square must be in view, since value() throws for one without a rectangle.
  static Point middleOf(const Position& place) {
    const Rect square = screen().mapPanel().tileRect(place).value();
    return {square.x + square.width / 2, square.y + square.height / 2};
  }

  void expect(const std::vector<Case>& cases) {
    // A failed row does not stop the others. The difference of the two addresses is the row's
    // index, counted from 0.
    for (const Case& c : cases) EXPECT_EQ(answerTo(c), c.answer) << "in case " << &c - cases.data();
  }
  // Mode 0 loots with the right button, 1 with Shift and the right button, 2 with the left.
  static void chooseClassic(int lootMode) {
    setOption(&Options::classicControl, true);
    setOption(&Options::lootControlMode, lootMode);
  }
};

TEST_F(ClickTest, RegularControls) {
  expect({{kGrass, kLeft, kPlain, "autoWalk"},
          {kNpc, kRight, kPlain, "menu"},
          {kSword, kRight, kShift, "look"},
          {kLever, kLeft, kCtrl, "use"},
          {kRune, kRight, kCtrl, "aim"},
          {kBag, kLeft, kCtrl, "openContainer"},
          {kBag, kLeft, kCtrlShift, "openContainer"},
          {kSword, kLeft, kCtrlShift, ""},
          {kRat, kLeft, kAlt, "attack"},
          {kNpc, kLeft, kAlt, ""},
          {kSword, MouseButton::Middle, kShift, ""}});
  setOption(&Options::talkOnRightClick, true);
  // Three squares is the farthest at which he talks; from the fourth on the same click opens the
  // menu.
  expect({{kNpc, kRight, kPlain, "talk", 3}, {kNpc, kRight, kPlain, "menu", 4}});
}

TEST_F(ClickTest, TheSmartLeftClick) {
  setOption(&Options::smartLeftClick, true);
  // His own summon is answered like bare ground, with "use autoWalk", while the same rat without
  // an owner is attacked.
  expect({{kGrass, kLeft, kPlain, "use autoWalk"},
          {kNpc, kLeft, kPlain, "talk"},
          {kRat, kLeft, kPlain, "attack"},
          {kRat, kLeft, kPlain, "use autoWalk", 2, true},
          {kLever, kLeft, kPlain, "use"},
          {kBag, kLeft, kPlain, "openContainer"},
          {kRune, kLeft, kPlain, "aim"},
          {kSword, kLeft, kPlain, "use move"},
          {kCorpse, kLeft, kPlain, "autoWalk"},
          {kCorpse, kLeft, kCtrl, "openContainer"},
          {kSword, kLeft, kCtrl, "menu"}});
  loadOrStandIn("game_quickloot");
  // The same click on the corpse only walked there before the module was loaded.
  expect({{kCorpse, kLeft, kPlain, "quickLoot"}});
}

TEST_F(ClickTest, ClassicControlsThatLootWithTheRightButton) {
  chooseClassic(0);
  expect({{kNpc, kRight, kPlain, "talk", 3},
          {kNpc, kRight, kPlain, "attack", 4},
          {kRune, kRight, kPlain, "aim"},
          {kCorpse, kRight, kPlain, "openContainer"},
          {kSword, kLeft, kShift, "look"},
          {kSword, kRight, kCtrl, "menu"},
          {kRat, kRight, kAlt, "attack"},
          {kCorpse, kLeft, kPlain, "autoWalk"}});
  loadOrStandIn("game_quickloot");
  // Only the corpse is looted; locker and bag still open. A player who stands on a corpse or a
  // ladder is not attacked, because the click then means what lies beneath him.
  expect({{kCorpse, kRight, kPlain, "quickLoot"},
          {kCorpse, kRight, kShift, "openContainer"},
          {kLocker, kRight, kPlain, "openContainer"},
          {kBag, kRight, kPlain, "openContainer"},
          {kBob, kRight, kPlain, "attack"},
          {kBob, kRight, kPlain, "quickLoot", 2, false, kCorpse},
          {kBob, kRight, kPlain, "use", 2, false, kLadder}});
}

TEST_F(ClickTest, ClassicControlsThatLootWithShift) {
  chooseClassic(1);
  expect({{kCorpse, kRight, kShift, "look"}, {kSword, kRight, kShift, "move"}, {kRat, kRight, kPlain, "attack"}});
  // An item that can be picked up is moved even from there, while the lever is only looked at.
  expect({{kSword, kRight, kShift, "move", 0}, {kLever, kRight, kShift, "look", 0}});  // under one's own feet
  loadOrStandIn("game_quickloot");
  expect({{kCorpse, kRight, kShift, "quickLoot"}, {kCorpse, kRight, kPlain, "openContainer"}});
}

TEST_F(ClickTest, ClassicControlsThatLootWithTheLeftButton) {
  chooseClassic(2);
  expect({{kCorpse, kLeft, kPlain, "openContainer"},
          {kSword, kLeft, kPlain, "move"},
          {kSword, kLeft, kPlain, "move", 0},
          {kGrass, kLeft, kPlain, "autoWalk"},
          {kLever, kRight, kPlain, "use"}});
  loadOrStandIn("game_quickloot");
  expect({{kCorpse, kLeft, kPlain, "quickLoot"}, {kLocker, kLeft, kPlain, "openContainer"}});
}

TEST_F(ClickTest, OnAPhoneAShortcutLastsUntilItFindsItsTarget) {
  SystemServices::the().setDeviceType(DeviceType::Mobile);
  std::string chosen;
  // Both functions hold a reference to the local variable, so the test sees when the screen takes
  // the choice back.
  screen().tapShortcuts.add(owner.get(), "test", 0, {[&] { return chosen; }, [&] { chosen.clear(); }});
  expect({{kGrass, kLeft, kPlain, "autoWalk"}, {kNpc, kLeft, kPlain, "talk"}, {kSword, kRight, kPlain, "menu"}});
  for (const char* shortcut : {"attack", "follow", "look", "use"}) {
    chosen = shortcut;
    // Nobody attacks himself, so this tap finds no target and must leave the choice in place for
    // the rat in the next line.
    if (chosen == "attack") expect({{kBob, kLeft, kPlain, "", 0}});  // oneself
    expect({{kRat, kLeft, kPlain, shortcut}});
    EXPECT_EQ(chosen, "");
    // The choice is used up now. Without the guard against double taps this one would count as a
    // plain tap on the rat.
    InputRouter::the().pressMouse(middleOf(at(102, 100)), kLeft);
    InputRouter::the().releaseMouse(middleOf(at(102, 100)), kLeft);
    EXPECT_EQ(sent(), "") << "a double tap";
  }
}

/// Smart left clicks beside him, one part after the other.
class HandTest : public ClickTest {
 protected:
  HandTest() { setOption(&Options::smartLeftClick, true); }
  // Must run before each round: moveBy shifts the hand, and the square's place on the screen is
  // known only once the game is set up.
  void begin() {
    pass(1000);
    play(1525);
    hand = middleOf(place);
  }
  void press() const { InputRouter::the().pressMouse(hand, kLeft); }
  // In hundredths of a square's width. With squares 32 wide, 60 moves the hand by 60 * 32 / 100 =
  // 19 and -45 by -14.
  void moveBy(int across) {
    hand.x += across * screen().mapPanel().tileRect(place)->width / 100;
    InputRouter::the().moveMouse(hand);
  }
  std::string release() {
    // Throws away what the press has sent, so that only the answer to the release is returned.
    sent();
    InputRouter::the().releaseMouse(hand, kLeft);
    return sent();
  }
  // The comma keeps the order: first the press, then the release whose requests decide the result.
  bool click() { return press(), release() != ""; }

  const Position place = at(102, 100), next = at(103, 100);
  Point hand;
};

TEST_F(HandTest, WhatHasGoneSinceThePressIsNotMeant) {
  begin();
  bring(kRat, place);
  press();
  kill(place);
  EXPECT_EQ(release(), "");

  begin();
  lay(place, kSword);
  press();
  server(event::RemoveThing{place, 1});
  moveBy(100);
  EXPECT_EQ(release(), "") << "nor does he drag it";
}

// The first click spends the rune on the rat. The second follows at once and must not start an
// attack by accident; the third counts again.
TEST_F(HandTest, AfterAHitTheSecondPressMeansNothing) {
  begin();
  bring(kRat, place);
  screen().startUseWith(*Item::create(kRune));
  EXPECT_TRUE(click());
  EXPECT_FALSE(click());
  EXPECT_TRUE(click());
}

TEST_F(HandTest, TheKeysOfThePressBelongToTheClick) {
  begin();
  bring(kBob, place);
  {
    // Shift is let go at the end of this block, before the button is, and the click must still be
    // a look.
    const Holding shift(kShift);
    press();
  }
  EXPECT_TRUE(release().starts_with("look"));
}

TEST_F(HandTest, OnAnotherFloorTheSecondPressMeansNothing) {
  for (const bool isLadder : {false, true}) {
    begin();
    if (isLadder) lay(place, kLever);
    EXPECT_TRUE(click());
    // The tiles of the lower floor come before the move, so that there is ground under the
    // character and under the hand when he arrives.
    event::MapTiles cellar;
    for (int x = 98; x <= 104; ++x) cellar.tiles.push_back({at(x, 100, 8), {item(kGrass)}});
    server(cellar);
    if (isLadder) lay(at(102, 100, 8), kLever);
    server(event::CreatureMove{kPlayer, at(100, 100, 8)});
    EXPECT_FALSE(click());
    EXPECT_TRUE(click());
  }
}

TEST_F(HandTest, AWayInsideTheSquareIsAClickThoughTheMapMoves) {
  for (const bool runs : {false, true}) {
    // With squares 32 wide and the middle at 16, the first way goes from 2 to 21 and stays inside,
    // so it is a click. The second goes from 30 to 49 and the third from 16 to 48, both into the
    // next square, so they are drags.
    for (const auto& [start, way, answer] : {std::tuple(-45, 60, "use"), {45, 60, "move"}, {0, 100, "move"}}) {
      begin();
      lay(place, kSword);
      moveBy(start);
      press();
      if (runs) {
        server(event::CreatureMove{kPlayer, at(101, 100)});
        // Only a part of the step is over, so the map is still sliding under the hand.
        pass(50);
      }
      moveBy(way);
      EXPECT_TRUE(release().starts_with(answer)) << runs << " " << start << " " << way;
    }
  }

  // The same short way as in the first row, but the step has ended by now. Another square lies
  // under the hand, and the release is a throw.
  begin();
  lay(place, kSword);
  moveBy(-45);
  press();
  server(event::CreatureMove{kPlayer, at(101, 100)});
  pass(1000);
  moveBy(60);
  EXPECT_TRUE(release().starts_with("move")) << "he throws it ahead";
}

// Bob stands where the button is released. Ground cannot be dragged, so the press decides: the
// character walks and does not attack.
TEST_F(HandTest, OnBareGroundEveryWayIsAClickOnWhatWasPressed) {
  begin();
  bring(kBob, next);
  press();
  moveBy(100);
  EXPECT_TRUE(release().find("autoWalk") != std::string::npos && !session().attackedCreature());
}

TEST_F(ClickTest, QuickClicksAtOnePlaceLeadHimOn) {
  play(1525);
  // He stands at x - 1 when x + 2 is clicked, so each click is three squares ahead and at the same
  // place on the screen. Every one must lead him on, though they are only 250 ms apart.
  for (int x = 101; x <= 105; ++x) {
    sent();
    InputRouter::the().pressMouse(middleOf(at(x + 2, 100)), kLeft);
    InputRouter::the().releaseMouse(middleOf(at(x + 2, 100)), kLeft);
    EXPECT_NE(sent().find("autoWalk"), std::string::npos) << x;
    server(event::CreatureMove{kPlayer, at(x, 100)});
    pass(250);
  }
}

TEST_F(ClickTest, ARuneForTheTargetTakesTheCrosshairOnlyWhenHeMeansIt) {
  play(1525);
  connect(owner.get(), root().keyPressed, [] { WantedItem{kRune}.useOnTarget(); });
  // A held time of 0 is a fresh press; a longer one is the repetition of a key that stays down.
  const auto key = [](int heldMs) { InputRouter::the().repeatKey(KeyF1, 0, heldMs); };
  session().attack(&bring(kRat, at(102, 100)));
  key(0);
  EXPECT_NE(sent().find("useInventoryItemWith"), std::string::npos);
  for (int answered = 0; answered < 3; ++answered) server(event::PingBack());
  server(event::AttackingCreatureChange{0});
  // With a target the rune would go to it, and the checks below would prove nothing.
  ASSERT_FALSE(session().attackedCreature());
  pass(2000);
  key(2000);
  EXPECT_FALSE(screen().isAiming()) << "he still holds it";
  key(0);
  EXPECT_TRUE(screen().isAiming());
  // Ends the aiming, which otherwise would keep mouse and keyboard grabbed in the shared router.
  InputRouter::the().pressKey(KeyEscape, 0);
}

TEST_F(ClickTest, AWalkEndsTheChase) {
  play();
  session().send(request::SetChaseMode{ChaseMode::ChaseOpponent});
  session().attack(&bring(kRat, at(103, 103)));
  EXPECT_TRUE(screen().processMouseAction({.place = at(98, 100)}));
  EXPECT_EQ(session().chaseMode(), ChaseMode::DontChase);
}

TEST_F(ClickTest, TheKeysSayHowMuchOfAStackIsMoved) {
  play();
  Item& coins = inBag({kCoin, 100});
  const auto moved = [&](const std::vector<int>& keys, bool movesStack) -> std::string {
    setOption(&Options::moveStack, movesStack);
    const Holding held(keys);
    screen().moveStackableItem(coins, at(101, 100));
    // The window has to go before the answer is returned, or the next call would find it and
    // report "asked" again.
    if (Widget* window = root().childById("countWindow")) return window->destroy(), "asked";
    const std::string request = sent();
    // Anything unexpected is returned whole, so that a failure shows the request itself.
    return request.ends_with("count: 100}\n") ? "all" : request.ends_with("count: 1}\n") ? "one" : request;
  };
  EXPECT_EQ(moved(kPlain, false), "asked");
  EXPECT_EQ(moved(kCtrl, false), "all");
  EXPECT_EQ(moved(kCtrlShift, false), "one");
  // The option swaps the first two: now it is Ctrl that asks.
  EXPECT_EQ(moved(kPlain, true), "all");
  EXPECT_EQ(moved(kCtrl, true), "asked");
}

}  // namespace
}  // namespace qn::game_interface
