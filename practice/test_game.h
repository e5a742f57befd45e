#pragma once

#include "practice/test_town.h"
#include "practice/topic.h"

namespace qn::practice {

/// The town of test_town.h with one character beside its chest, and no client: for tests of rules alone.
struct TestGame {
  Ref<Game> game;
  std::unique_ptr<Topics> topics;
  Ref<Player> ann;
  Dialect dialect = Dialect::of(1525);  // which knows every request

  explicit TestGame(const std::vector<Ref<Topic>>& more = {}) {
    const Ref<ThingTypes> types = make<ThingTypes>();
    types->setDefinitions(testDefinitions());
    game = make<Game>(testTown(), types);
    topics = std::make_unique<Topics>(*game, more);
    Character character;
    character.name = "Ann";
    character.id = 1;
    character.worn = {{InventorySlot::Back, {kBackpack, 0, "", {{kApple, 50}, {kBag}, {kSword}, {kApple, 99}}}}};
    ann = make<Player>(character, *types);
    game->enter(ann, at(5, 2));
  }
  ~TestGame() { game->destroy(); }

  /// Ann asks for it.
  template <class Request>
  void ask(const Request& request) {
    OutputMessage out(dialect);
    writeMessage(out, request);
    InputMessage in(out.bytes(), dialect);
    topics->answer(*ann, in);
  }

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
