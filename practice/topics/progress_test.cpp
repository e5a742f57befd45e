/*
 * Plays one fight through the game's own events and checks that experience, level and fist skill
 * follow without a call to train or addExperience, then that a loss and a directly set level keep
 * experience and level in step.
 */
#include "practice/topics/progress.h"

#include <gtest/gtest.h>

#include "practice/test_game.h"

namespace qn::practice {
namespace {

TEST(Progress, FightsGiveExperienceLevelsAndSkill) {
  TestGame world;
  Progress& progress = world.topics->get<Progress>();
  Player& ann = *world.ann;
  const MapMonster race{.race = "Troll", .health = 20, .experience = 100};
  const auto troll = make<Creature>(CreatureData{.id = world.game->newId(), .healthPercent = 100}, race.health);
  troll->monster = &race;
  world.game->enter(troll, at(4, 2));

  // Twenty hits are twenty tries, just what fist needs from 10 to 11.
  for (std::uint32_t hit = 0; hit < race.health; ++hit) world.game->damage({*troll, 1, &ann});
  EXPECT_EQ(progress.experience(ann), 225u) << "half as much again for a beginner, and again for being rested";
  EXPECT_EQ(ann.level(), 3);
  EXPECT_EQ(progress.skill(ann, Skill::Fist), 11);
  EXPECT_EQ(progress.skill(ann, Skill::Sword), 10);

  progress.addExperience(ann, -1000);
  EXPECT_EQ(ann.level(), 1);
  world.game->setLevel(ann, 8);
  EXPECT_EQ(progress.experience(ann), experienceFor(8));
}

}  // namespace
}  // namespace qn::practice
