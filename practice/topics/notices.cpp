// Moments that a client may celebrate: a level, the first kill of a race, an achievement, a narrow escape.

#include "practice/topics/notices.h"

#include "engine/protocol/messages/hunting.h"
#include "engine/protocol/messages/player.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

enum Category : std::uint8_t { kSimple = 1, kAchievement = 2, kLevel = 4, kSkill = 5, kBestiary = 6 };

constexpr std::size_t kRacesForAchievement = 3;
constexpr int kLowHealth = 20;  // percent

// Race names already counted for him, each once, in the order of their first kill.
struct SlainRaces {
  static constexpr const char* kKeptAs = "slainRaces";
  std::vector<std::string> names;
};
DESCRIBE(SlainRaces, names)

class Notices : public Topic {
  void start() override {
    game().levelChanged.add([](Player& player, std::uint16_t before) {
      // Losing a level is no moment to celebrate.
      if (player.level() <= before) return;
      // After he has been told the level itself.
      addEvent(&player, [&player, level = player.level()] {
        player.send(event::ClientEvent{.category = kLevel, .level = level});
        suggestScreenshot(player, Moment::LevelUp);
      });
    });
    game().killed.add([this](Creature& dead, Creature* by) {
      // Only the creature named as the killer counts, and only if it is a player; a player who is
      // killed adds no race.
      if (by && by->player() && dead.monster) countRace(*by->player(), dead.monster->race);
    });
    game().hurt.add([](const Hit& hit) {
      Player* player = hit.target.player();
      if (!player || player->health() == 0) return;
      const auto isLow = [&](std::uint32_t health) { return healthPercent(health, player->maxHealth()) <= kLowHealth; };
      // The health is already lowered here, so adding the amount gives what he had before. Only
      // the hit that crosses the mark counts: with 100 at most, falling from 45 to 15 suggests a
      // screenshot, and falling on to 10 does not.
      if (isLow(player->health()) && !isLow(player->health() + hit.amount))
        suggestScreenshot(*player, Moment::LowHealth);
    });
  }

  void countRace(Player& player, const std::string& name) {
    std::vector<std::string>& slain = player.state<SlainRaces>().names;
    // Later kills of a race end here, so neither the banner nor the achievement repeats.
    if (std::ranges::find(slain, name) != slain.end()) return;
    slain.push_back(name);
    // Sends one event for each race whose whole name matches, whatever its case.
    for (const Race& race : game().land().types().racesByName(name))
      if (toLower(race.name) == toLower(name))
        player.send(event::ClientEvent{.category = kBestiary, .raceId = race.id, .progressLevel = std::uint8_t{1}});
    // The list has just grown by one, so it has this size only once: at the third new race.
    if (slain.size() != kRacesForAchievement) return;
    player.send(event::ClientEvent{.category = kAchievement, .name = std::string("Seasoned Hunter")});
    suggestScreenshot(player, Moment::Achievement);
  }
};

}  // namespace

void giveHint(Player& player, Hint hint) {
  player.send(event::ClientEvent{.category = kSimple, .type = static_cast<std::uint8_t>(hint)});
}

void suggestScreenshot(Player& player, Moment moment) {
  player.send(event::TakeScreenshot{static_cast<std::uint8_t>(moment)});
}

void announceSkill(Player& player, std::optional<Skill> skill, int level) {
  // Indexed by Skill, so a change to that enum must be followed here. The first, Fist, goes out as
  // 5, and no skill at all as 1.
  constexpr std::uint8_t kMagic = 1, kNumbers[] = {5, 3, 2, 4, 6, 7, 8};  // in the order of Skill
  player.send(event::ClientEvent{.category = kSkill,
                                 .skill = skill ? kNumbers[static_cast<std::size_t>(*skill)] : kMagic,
                                 .level = static_cast<std::uint16_t>(level)});
  suggestScreenshot(player, Moment::SkillUp);
}

TOPIC(notices, Notices)

}  // namespace qn::practice
