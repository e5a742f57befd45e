// Effects and missiles reach those who see them.

#include "practice/topic.h"

namespace qn::practice {
namespace {

/// A monster of so much health is a boss, and what it casts is of its area.
constexpr std::uint32_t kBossHealth = 1500;

/// Who caused an effect, from the viewer's point of view.
EffectSource sourceOf(Creature* cause, const Player& viewer) {
  if (!cause) return EffectSource::Default;
  if (cause->player()) return cause == &viewer ? EffectSource::Own : EffectSource::OtherPlayer;
  return cause->maxHealth() >= kBossHealth ? EffectSource::BossArea : EffectSource::Creature;
}

class Effects : public Topic {
  void start() override {
    game().showEffect.add([this](const Position& at, std::uint16_t effect, Creature* cause) {
      ThingData thing{.category = 2};
      thing.effect.emplace(effect);
      for (const Ref<Player>& player : game().players()) {
        if (!sees(player->position(), at)) continue;
        thing.source.emplace() = sourceOf(cause, *player);
        player->send(event::AddThing{at, 0, thing});
      }
    });
    game().showMissile.add([this](const Position& from, const Position& to, std::uint16_t missile, Creature* cause) {
      for (const Ref<Player>& player : game().players())
        if (sees(player->position(), from) || sees(player->position(), to))
          player->send(event::Missle{from, to, missile, {{sourceOf(cause, *player)}}});
    });
    offer("showEffect", [this](const Position& at, std::uint16_t effect, std::optional<std::uint32_t> source) {
      game().showEffect(at, effect, game().creature(source.value_or(0)));
    });
  }
};

}  // namespace

TOPIC(effects, Effects)

}  // namespace qn::practice
