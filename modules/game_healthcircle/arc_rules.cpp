/*
 * Holds the sums behind the arcs and the table of skills that the lower arc can show.
 */
#include "modules/game_healthcircle/arc_rules.h"

#include "engine/base/translation_marker.h"

namespace qn::game_healthcircle {

namespace {

// The magic level must stay first, because arcSkill falls back on the first row.
constexpr ArcSkill kSkills[] = {
    {"magic", N_("Magic Level"), "#00ffcc", std::nullopt},
    {"fist", N_("Fist Fighting"), "#9900cc", Skill::Fist},
    {"club", N_("Club Fighting"), "#cc3399", Skill::Club},
    {"sword", N_("Sword Fighting"), "#FF7F00", Skill::Sword},
    {"axe", N_("Axe Fighting"), "#696969", Skill::Axe},
    {"distance", N_("Distance Fighting"), "#A62A2A", Skill::Distance},
    {"shielding", N_("Shielding"), "#663300", Skill::Shielding},
    {"fishing", N_("Fishing"), "#ffff33", Skill::Fishing},
};

}  // namespace

// The value is capped before the division, so 150 of 100 gives 100, and 100.0 keeps fractions.
double percentOf(const Gauge& gauge) {
  return gauge.maximum == 0 ? 0 : 100.0 * std::min(gauge.value, gauge.maximum) / gauge.maximum;
}

// A height of 1200 gives 120, and one of 999 gives 90.
int ringDistance(int mapHeight) { return mapHeight >= 1000 ? mapHeight / 10 : 90; }

int ArcSkill::percent(const LocalPlayer& player) const {
  // A row without a skill reads the magic level's progress.
  return skill ? player.skill(*skill).percent : player.values().magicLevelPercent;
}

std::span<const ArcSkill> arcSkills() { return kSkills; }

const ArcSkill& arcSkill(std::string_view key) {
  for (const ArcSkill& skill : kSkills)
    if (key == skill.key) return skill;
  return kSkills[0];
}

}  // namespace qn::game_healthcircle
