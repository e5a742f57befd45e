// A knight's spell that raises his fighting skills for a while.

#include "practice/topics/casting.h"
#include "practice/topics/progress.h"

namespace qn::practice {
namespace {

// Answers the cast of one spell by storing bonuses in the player's state, which a callback adds
// whenever Progress gathers skill bonuses, until a timer clears them.
constexpr std::string_view kWords = "utito tempo";
constexpr int kLasts = 10'000;  // milliseconds

struct Rage {
  std::map<Skill, int> bonuses;
  Ref<Event> ending;
};

class Fury : public Topic {
  void start() override {
    topic<Casting>().cast.add([this](const Cast& cast) {
      if (cast.spell.words == kWords) enrage(cast.caster);
    });
    topic<Progress>().addingBonuses.add([](Player& player, SkillBonuses& bonuses) {
      for (const auto& [skill, bonus] : player.state<Rage>().bonuses) bonuses.skills[skill] += bonus;
    });
  }

  void enrage(Player& player) {
    // Without the cancel, the timer of an earlier cast would end the new rage early.
    if (const Ref<Event> ending = std::exchange(player.state<Rage>(), {}).ending) ending->cancel();
    Rage rage;
    // Two fifths, rounded down: a skill of 84 gains 33.
    for (Skill skill : {Skill::Fist, Skill::Club, Skill::Sword, Skill::Axe})
      rage.bonuses[skill] = topic<Progress>().skill(player, skill) * 2 / 5;
    rage.ending = scheduleEvent(
        &player, [this, &player] { become(player, {}); }, kLasts);
    become(player, std::move(rage));
  }

  void become(Player& player, Rage rage) {
    // An empty rage ends it. The bonuses are looked at before the move, and the skills are sent
    // after it so that they show the change.
    game().setCondition(player, PlayerState::PartyBuff, !rage.bonuses.empty());
    player.state<Rage>() = std::move(rage);
    topic<Progress>().sendSkills(player);
  }
};

}  // namespace

TOPIC(fury, Fury)

}  // namespace qn::practice
