#include "modules/game_skills/skills_window.h"

namespace qn {

MODULE(game_skills, SkillsWindow, 1010)

Class& SkillsWindow::type() {
  static Class c = Class::of<SkillsWindow>("SkillsWindow", Controller::type());
  return c;
}

void SkillsWindow::onGameStart() {
  connect(phase(), Session::heard<event::ExperienceRateChange>(), [this](const event::ExperienceRateChange& rate) {
    rates_.reported[rate.kind] = rate.percent;
    expRateChanged();
  });
}

}  // namespace qn
