// Level, experience and skills. Nothing raises them yet.

#include "engine/protocol/messages/player.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kFullStamina = 42 * 60;  // minutes
constexpr std::uint8_t kSoul = 100;
constexpr std::uint16_t kBeginnersSkill = 10;

class Progress : public Topic {
  void start() override {
    game().levelChanged.add([](Player& player, std::uint16_t) { sendLevel(player); });
  }

  void login(Player& player) override {
    sendLevel(player);
    player.send(event::SoulChange{kSoul});
    player.send(event::StaminaChange{kFullStamina});
    player.send(event::MagicLevelChange{0, 0});
    player.send(event::BaseMagicLevelChange{0});
    for (auto skill = Skill::Fist; skill <= Skill::Fishing; skill = static_cast<Skill>(static_cast<int>(skill) + 1)) {
      player.send(event::SkillChange{skill, kBeginnersSkill, 0});
      player.send(event::BaseSkillChange{skill, kBeginnersSkill});
    }
  }

  static void sendLevel(Player& player) {
    player.send(event::ExperienceChange{experienceFor(player.level())});
    player.send(event::LevelChange{player.level(), 0});
  }
};

}  // namespace

TOPIC(progress, Progress)

}  // namespace qn::practice
