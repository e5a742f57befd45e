/*
 * Plays requests of clients against a small test world and then counts what lies where. Most
 * requests go through ask, which acts for Ann. Where a test needs the raw message or another
 * player, it writes the request into an OutputMessage, reads it back as an InputMessage and hands
 * that to the topics' answer. The checks look at the items themselves, in the worn slots, in bags
 * and on the map, and not at what is sent back to the client.
 */
#include "practice/topics/belongings.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/protocol/messages/containers.h"
#include "engine/system/test_loop.h"
#include "practice/carried_count.h"
#include "practice/test_game.h"
#include "practice/topics/belongings.h"

namespace qn::practice {
namespace {

TEST(BelongingsTest, WhateverIsMovedNothingIsMadeOrLost) {
  TestGame world;
  // The fixed seed gives the same numbers on each run, so that a failure "after request i" comes
  // again at the same i.
  std::mt19937 random(1);
  // A choice that is listed twice is twice as likely. All choices are evaluated before one is
  // picked, so those not picked use up random numbers too.
  const auto oneOf = [&](const auto&... choices) {
    const std::common_type_t<decltype(choices)...> all[] = {choices...};
    return all[random() % sizeof...(choices)];
  };
  // Half of the places are in a container (number 0 to 3, slot 0 to 5), a quarter are worn slots
  // (0 to 11) and a quarter are squares with x from 4 to 6 and y from 1 to 3.
  const auto place = [&] {
    const auto number = static_cast<std::uint8_t>(random() % 4), slot = static_cast<std::uint8_t>(random() % 6);
    return oneOf(Position::inContainer(number, slot), Position::inContainer(number, slot),
                 Position::ofSlot(static_cast<InventorySlot>(random() % 12)),
                 at(4 + static_cast<int>(random() % 3), 1 + static_cast<int>(random() % 3)));
  };
  const int before = world.apples();
  int changes = 0;
  for (int i = 0; i < 20'000; ++i) {
    // Place and item id are drawn apart from each other, so a request can name something that does
    // not lie there. Such requests must not make or lose anything either.
    const ThingRef thing{place(), static_cast<std::uint8_t>(random() % 4),
                         oneOf(kApple, kApple, kBag, kBackpack, kSword, kChest), 0};
    // From 0 to 119, so that a request for no pieces at all occurs as well.
    const auto count = static_cast<std::uint16_t>(random() % 120);
    OutputMessage out;
    if (random() % 4 == 0)
      writeMessage(out, request::OpenContainer{thing, static_cast<std::uint8_t>(random() % 4)});
    else
      writeMessage(out, request::Move{thing, place(), count});
    const Character old = world.ann->character();
    InputMessage in(out.bytes());
    CallStack stack;
    world.topics->answer(*world.ann, in);
    // An assertion and not an expectation: it stops at the first request that breaks the sum, as
    // the later ones would only repeat the failure.
    ASSERT_EQ(world.apples(), before) << "after request " << i;
    changes += toValue(old) != toValue(world.ann->character());
  }
  // If all requests were refused, the sum of apples would hold too. This shows that enough of them
  // really changed what Ann has.
  EXPECT_GT(changes, 100);
}

// Bags within the bag are filled first, then its own free slots. Stacks that are already there
// stay as they are, and the room on them is all that is left.
void fill(const TestGame& world, Item& bag) {
  for (const Ref<Item>& inside : std::vector(bag.contents()))
    if (inside->isContainer()) fill(world, *inside);
  while (bag.contents().size() < bag.capacity()) bag.add(world.game->newItem(kSword));
}

TEST(BelongingsTest, FullBagsTakeWhatFitsOnTheirStacksAndThePurseTakesNothing) {
  TestGame world;
  Player& ann = *world.ann;
  // An empty bag with free slots. Apples would land in it if the purse were searched for room like
  // his other bags.
  ann.worn[static_cast<std::size_t>(InventorySlot::Purse)] = world.game->newItem(kBag);
  fill(world, *ann.worn[static_cast<std::size_t>(InventorySlot::Back)]);
  const std::uint64_t before = carriedCount(ann, kApple);
  world.game->addItem(at(5, 3), world.game->newItem(kApple, 60));
  // Source and target are the same square, and yet apples end up in his bags. Of the 60 lying
  // there 50 are taken, and room for one more remains.
  world.ask(request::Move{{at(5, 3), 1, kApple, 0}, at(5, 3), 60});
  EXPECT_EQ(carriedCount(ann, kApple), before + 50);
  EXPECT_EQ(Belongings::piecesWithRoom(ann, *world.game->newItem(kApple)), 1);

  // Of these five one fits, which makes 51, and four fall to the ground. The count of the whole
  // world therefore rises by five, but that of what Ann carries by one.
  const int all = world.apples();
  world.topics->get<Belongings>().give(ann, world.game->newItem(kApple, 5));
  EXPECT_EQ(carriedCount(ann, kApple), before + 51);
  EXPECT_EQ(world.apples(), all + 5);
  EXPECT_TRUE(ann.purse()->contents().empty());
}

TEST(BelongingsTest, WhatAHandHeldStaysWithItsOwner) {
  TestGame world;
  Player& ann = *world.ann;
  // A reference to the slot and not a copy of what it holds, so later checks see whatever is in
  // the hand by then.
  const Ref<Item>& hand = ann.worn[static_cast<std::size_t>(InventorySlot::Left)];
  Item& backpack = *ann.worn[static_cast<std::size_t>(InventorySlot::Back)];
  ann.worn[static_cast<std::size_t>(InventorySlot::Left)] = world.game->newItem(kSword);
  const auto takeInHand = [&](int container, int slot, std::uint16_t id) {
    const auto from = Position::inContainer(static_cast<std::uint8_t>(container), static_cast<std::uint8_t>(slot));
    world.ask(request::Move{{from, 0, id, 0}, Position::ofSlot(InventorySlot::Left), 100});
  };
  world.ask(request::OpenContainer{{at(6, 2), 1, kChest, 0}, 0});
  // The sword from the hand must not go into the chest in exchange, as the chest is not Ann's. The
  // chest ends up empty, and the sword is among the two that Ann carries.
  takeInHand(0, 0, kApple);
  EXPECT_EQ(hand->id(), kApple);
  EXPECT_TRUE((*world.game->land().square(at(6, 2)))[1]->contents().empty());
  EXPECT_EQ(carriedCount(ann, kSword), 2u);

  // An exchange needs no more room than there is.
  fill(world, backpack);
  world.ask(request::OpenContainer{{Position::ofSlot(InventorySlot::Back), 0, kBackpack, 0}, 1});
  // The apples from the hand take the slot that the sword leaves, so the full backpack stays
  // exactly full.
  takeInHand(1, 2, kSword);
  EXPECT_EQ(hand->id(), kSword);
  EXPECT_EQ(backpack.contents().size(), backpack.capacity());
}

TEST(BelongingsTest, HeWalksToWhatIsFarAndPutsItIntoTheBagOnWhichHeLetGo) {
  // Declared before the world, so that it is in place when the world is made and outlasts it.
  const HeldClock clock;
  TestGame world;
  // A reference of its own to the bag, which still finds it when it has changed its slot or lies
  // on the ground.
  const Ref<Item> bag = world.ann->worn[static_cast<std::size_t>(InventorySlot::Back)]->contents()[1];
  world.ask(request::OpenContainer{{Position::ofSlot(InventorySlot::Back), 0, kBackpack, 0}, 0});
  const auto dragSword = [&](const Position& from, std::uint8_t toSlot) {
    world.game->addItem(from, world.game->newItem(kSword));
    world.ask(request::Move{{from, 1, kSword, 0}, Position::inContainer(0, toSlot), 1});
  };
  dragSword(at(2, 3), 1);
  EXPECT_TRUE(bag->contents().empty());
  // On his way he takes the apples before it, and another thing lies in its slot.
  world.ask(request::Move{{Position::inContainer(0, 0), 0, kApple, 0}, Position::ofSlot(InventorySlot::Left), 50});
  passTime(5000);
  EXPECT_EQ(bag->contents().size(), 1u);

  // The bag is in slot 0 now, since the apples before it have gone. It is put down while the sword
  // is still to be fetched, so the second sword must not end up in it.
  dragSword(at(7, 3), 0);
  world.ask(request::Move{{Position::inContainer(0, 0), 0, kBag, 0}, world.ann->position(), 1});
  passTime(5000);
  EXPECT_EQ(bag->contents().size(), 1u) << "he has left it behind";
}

TEST(BelongingsTest, AHeapTakesNoMoreThanMessagesCanCount) {
  TestGame world;
  const Ref<Item>& hand = world.ann->worn[static_cast<std::size_t>(InventorySlot::Left)];
  const auto heap = [&] { return world.game->land().square(at(5, 3))->size(); };
  for (int thrown = 0; thrown < 300; ++thrown) {
    // Replaces whatever is in the hand, also a sword that stayed there because the throw was
    // refused.
    world.ann->worn[static_cast<std::size_t>(InventorySlot::Left)] = world.game->newItem(kSword);
    world.ask(request::Move{{Position::ofSlot(InventorySlot::Left), 0, kSword, 0}, at(5, 3), 1});
  }
  // The last throw was refused: the sword is still in the hand, and the heap has stayed below 255
  // although 300 were thrown.
  EXPECT_TRUE(hand);
  EXPECT_LT(heap(), 255u);
  world.game->addItem(at(5, 3), world.game->newItem(kApple, 10));
  world.ann->worn[static_cast<std::size_t>(InventorySlot::Left)] = world.game->newItem(kApple, 10);
  // These join the ten apples that lie there and add no further thing to the heap, so the limit
  // does not stop them.
  world.ask(request::Move{{Position::ofSlot(InventorySlot::Left), 0, kApple, 0}, at(5, 3), 10});
  EXPECT_FALSE(hand) << "there is a stack for them";
}

TEST(BelongingsTest, WhatACharactersFileWearsNowhereIsNotThere) {
  TestGame world;
  // Neither entry may become a worn backpack. Otherwise the request to use one would open it, and
  // Bob's list of open containers would not be empty.
  Character character{.name = "Bob",
                      .worn = {{InventorySlot::Other, {kBackpack}}, {InventorySlot{Player::kSlots}, {kBackpack}}}};
  const Ref<Player> bob = make<Player>(character, world.game->land().types());
  world.game->enter(bob, at(5, 3));
  OutputMessage out;
  writeMessage(out, request::UseInventoryItem{kBackpack});
  InputMessage in(out.bytes());
  CallStack stack;
  world.topics->answer(*bob, in);
  EXPECT_TRUE(bob->open.empty());
}

}  // namespace
}  // namespace qn::practice
