// The dialog in which the player chooses what his character trains while he is away.

#include "engine/toolkit/library/progress_bar.h"
#include "modules/game_skills/readings.h"
#include "modules/game_skills/skills_window.h"

namespace qn {

using namespace game_skills;

namespace {

// The names are the beginnings of widget ids in the dialog: "fist" leads to "fistValue" and
// "fistBar".
constexpr std::pair<const char*, Skill> kWeaponSkills[] = {{"fist", Skill::Fist},
                                                           {"club", Skill::Club},
                                                           {"sword", Skill::Sword},
                                                           {"axe", Skill::Axe},
                                                           {"distance", Skill::Distance}};

void showSkill(Widget& dialog, const std::string& name, const LocalPlayer::SkillValue& skill) {
  // Without a remark the default one is used, so an earlier colour and tooltip are replaced once
  // the level equals its base again.
  const SkillRemark remark = againstBase(skill.level, skill.baseLevel).value_or(SkillRemark());
  Widget& value = dialog.find(name + "Value");
  value.setText(std::to_string(skill.level));
  value.change(&ComputedStyle::color, remark.color);
  value.setTooltip(remark.tooltip.empty() ? Value() : Value(remark.tooltip));

  // Keeps the bar and its tooltip within 0 to 100 whatever the player's value is.
  const int percent = std::clamp(skill.percent, 0, 100);
  auto& bar = dialog.find<ProgressBar>(name + "Bar");
  bar.setPercent(percent);
  bar.setTooltip(percentToGo(percent));
}

}  // namespace

void SkillsWindow::showOfflineTrainingDialog() {
  LocalPlayer* player = session().localPlayer();
  if (!player) return;
  // A dialog that is already open is kept and only refreshed, so its signals are not connected
  // twice.
  if (!offlineTrainingModal_) {
    const Ref<Widget> dialog = openHtmlModal("offlinetraining1524");
    if (!dialog) return;
    offlineTrainingModal_ = dialog.get();
    dialog->focus();
    // The connections belong to the dialog rather than to the window, since they are of use only
    // while it exists.
    const auto refreshOn = [&](auto&... signals) {
      (connect(dialog.get(), signals, [this] { refreshOfflineTrainingDialog(); }), ...);
    };
    refreshOn(player->magicLevelChanged, player->baseMagicLevelChanged, player->skillChanged, player->baseSkillChanged);
  }
  refreshOfflineTrainingDialog();
}

// Does nothing without a dialog or a player, so a late signal does no harm. Magic level is not
// among the Skill values and is put into the same shape by hand.
void SkillsWindow::refreshOfflineTrainingDialog() {
  const LocalPlayer* player = session().localPlayer();
  Widget* dialog = offlineTrainingModal_.get();
  if (!dialog || !player) return;
  const LocalPlayer::Values& values = player->values();
  showSkill(*dialog, "magic", {values.magicLevel, values.baseMagicLevel, values.magicLevelPercent});
  for (const auto& [name, skill] : kWeaponSkills) showSkill(*dialog, name, player->skill(skill));
}

void SkillsWindow::hideOfflineTrainingDialog() {
  if (offlineTrainingModal_) offlineTrainingModal_->destroy();
}

// Sends the choice to the server and closes the dialog at once, without waiting for an answer.
void SkillsWindow::sendStartOfflineTraining(std::uint8_t skill) {
  session().send(request::StartOfflineTraining{skill});
  hideOfflineTrainingDialog();
}

}  // namespace qn
