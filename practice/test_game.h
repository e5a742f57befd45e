#pragma once

#include "practice/rules.h"
#include "practice/test_town.h"

namespace qn::practice {

/// The town of test_town.h with one character beside its chest, and no client: for tests of rules alone.
struct TestGame {
  Ref<Game> game;
  std::unique_ptr<Rules> rules;
  Ref<Player> ann;

  TestGame() {
    const Ref<ThingTypes> types = make<ThingTypes>();
    types->setDefinitions(testDefinitions());
    game = make<Game>(testTown(), types);
    rules = std::make_unique<Rules>(*game);
    Character character;
    character.name = "Ann";
    character.worn = {{InventorySlot::Back, {kBackpack, 0, "", {{kApple, 50}, {kBag}, {kSword}, {kApple, 99}}}}};
    ann = make<Player>(character, *types);
    game->enter(ann, at(5, 2));
  }
  ~TestGame() { game->destroy(); }

  /// All that there are in this world.
  int apples() const {
    int count = 0;
    const auto add = [&](const auto& self, const Ref<Item>& item) -> void {
      if (!item) return;
      if (item->id() == kApple) count += item->count();
      for (const Ref<Item>& inside : item->contents()) self(self, inside);
    };
    for (const Ref<Item>& item : ann->worn) add(add, item);
    for (int z : {7, 8})
      for (int y = 0; y < 7; ++y)
        for (int x = 0; x < 9; ++x)
          for (const Ref<Item>& item : *game->land().square(at(x, y, z))) add(add, item);
    return count;
  }
};

}  // namespace qn::practice
