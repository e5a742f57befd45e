// Effects and missiles reach those who see them.

#include "practice/topic.h"

namespace qn::practice {
namespace {

class Effects : public Topic {
  void start() override {
    game().showEffect.add([this](const Position& at, std::uint16_t effect, Creature*) {
      ThingData thing{.category = 2};
      thing.effect.emplace(effect);
      game().tell(at, event::AddThing{at, 0, thing});
    });
    game().showMissile.add([this](const Position& from, const Position& to, std::uint16_t missile, Creature*) {
      for (const Ref<Player>& player : game().players())
        if (sees(player->position(), from) || sees(player->position(), to))
          player->send(event::Missle{from, to, missile});
    });
    offer("showEffect", [this](const Position& at, std::uint16_t effect, std::optional<std::uint32_t> source) {
      game().showEffect(at, effect, game().creature(source.value_or(0)));
    });
  }
};

}  // namespace

TOPIC(effects, Effects)

}  // namespace qn::practice
