#pragma once

#include "engine/game/local_player.h"
#include "modules/game_skills/skill_row.h"

namespace qn::game_skills {

/// Writes a character's values into the rows of a panel, and follows them until it is destroyed.
class CharacterRows : public Object {
 public:
  CharacterRows(Widget& panel, LocalPlayer& player) : panel_(&panel), player_(&player) {}
  void follow();

  /// Writes all rows anew.
  void refresh();
  /// Shows the rows that the game's features ask for.
  void update();
  /// With its tooltip, which tells the speed.
  void showExperience();
  void showRate();

  /// In the form and colour that the row has for a number.
  static void setSkillValue(SkillRow& row, int value);

 private:
  SkillRow& row(std::string_view id) const { return panel_->find<SkillRow>(id); }
  const LocalPlayer::Values& values() const { return player_->values(); }
  void showLevel();
  void showGauge(const char* id, const Gauge& gauge);
  void showSoul();
  void showCapacity();
  void showSpeed();
  void showRegeneration();
  void showStamina();
  void showOfflineTraining();
  void showMagicLevel();
  void showSkill(Skill skill);

  Ref<Widget> panel_;
  Ref<LocalPlayer> player_;
};

}  // namespace qn::game_skills
