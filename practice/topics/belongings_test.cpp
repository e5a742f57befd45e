#include "practice/topics/belongings.h"

#include <gtest/gtest.h>

#include <random>

#include "engine/protocol/messages/containers.h"
#include "practice/test_game.h"

namespace qn::practice {
namespace {

TEST(BelongingsTest, WhateverIsMovedNothingIsMadeOrLost) {
  TestGame world;
  std::mt19937 random(1);
  const auto oneOf = [&](const auto&... choices) {
    const std::common_type_t<decltype(choices)...> all[] = {choices...};
    return all[random() % sizeof...(choices)];
  };
  const auto place = [&] {
    const auto number = static_cast<std::uint8_t>(random() % 4), slot = static_cast<std::uint8_t>(random() % 6);
    return oneOf(Position::inContainer(number, slot), Position::inContainer(number, slot),
                 Position::ofSlot(static_cast<InventorySlot>(random() % 12)),
                 at(4 + static_cast<int>(random() % 3), 1 + static_cast<int>(random() % 3)));
  };
  const int before = world.apples();
  int changes = 0;
  for (int i = 0; i < 20'000; ++i) {
    const ThingRef thing{place(), static_cast<std::uint8_t>(random() % 4),
                         oneOf(kApple, kApple, kBag, kBackpack, kSword, kChest), 0};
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
    ASSERT_EQ(world.apples(), before) << "after request " << i;
    changes += toValue(old) != toValue(world.ann->character());
  }
  EXPECT_GT(changes, 100);
}

TEST(BelongingsTest, WhatACharactersFileWearsNowhereIsNotThere) {
  TestGame world;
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
