#include "modules/game_healthcircle/arc_rules.h"

namespace qn::game_healthcircle {

namespace {

constexpr ArcSkill kSkills[] = {
    {"magic", "Magic Level", "#00ffcc", std::nullopt},
    {"fist", "Fist Fighting", "#9900cc", Skill::Fist},
    {"club", "Club Fighting", "#cc3399", Skill::Club},
    {"sword", "Sword Fighting", "#FF7F00", Skill::Sword},
    {"axe", "Axe Fighting", "#696969", Skill::Axe},
    {"distance", "Distance Fighting", "#A62A2A", Skill::Distance},
    {"shielding", "Shielding", "#663300", Skill::Shielding},
    {"fishing", "Fishing", "#ffff33", Skill::Fishing},
};

}  // namespace

double percentOf(const Gauge& gauge) {
  return gauge.maximum == 0 ? 0 : 100.0 * std::min(gauge.value, gauge.maximum) / gauge.maximum;
}

int ringDistance(int mapHeight) { return mapHeight >= 1000 ? mapHeight / 10 : 90; }

int ArcSkill::percent(const LocalPlayer& player) const {
  return skill ? player.skill(*skill).percent : player.values().magicLevelPercent;
}

std::span<const ArcSkill> arcSkills() { return kSkills; }

const ArcSkill& arcSkill(std::string_view key) {
  for (const ArcSkill& skill : kSkills)
    if (key == skill.key) return skill;
  return kSkills[0];
}

}  // namespace qn::game_healthcircle
