#pragma once

#include <memory>

#include "modules/modulelib/controller.h"

namespace qn {

namespace game_healthcircle {
class ConditionList;
class ConditionSettings;
class StatusIconBar;
struct ArcSkill;
}  // namespace game_healthcircle

/// The ring around the character: health at the left, mana and mana shield at the right, experience above and a skill
/// below. Beside it stand the icons of his conditions. All of it lies in one child of the map, "healthCircles".
class HealthCircles : public Controller {
  OBJECT(HealthCircles)
 public:
  HealthCircles();
  ~HealthCircles() override;

  // The player's choices; each is kept.

  void setHealthCircle(bool on);
  void setManaCircle(bool on);
  void setExpCircle(bool on);
  void setSkillCircle(bool on);
  /// For the character who is logged in: "magic", "sword" and so on.
  void setSkillType(const std::string& key);
  /// Pixels further out.
  void setDistanceFromCenter(int distance);
  /// From 0 to 1.
  void setCircleOpacity(double opacity);

  /// Gives a monk his own health arc and anybody else the plain one; whether he is a monk.
  bool checkMonkVocation();
  /// Shows this choice on the options page, and changes nothing.
  void setStatsBarOption(const std::string& dimension, const std::string& placement);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  struct Arcs;

  void loadSettings();
  void followSliders();
  void startConditions();
  void switchToMonkMode(bool on);
  const game_healthcircle::ArcSkill& chosenSkill() const;

  void layOut();
  void showOpacity();
  void showHealth();
  void showMana();
  void showSkills();

  // See options_page.cpp.
  void addOptionsPage();
  void setUpPage(Widget& page);
  void showChoices();
  void updateStatsBar();

  std::unique_ptr<Arcs> arcs_;
  bool isHealthCircle_ = true, isManaCircle_ = true, isExpCircle_ = false, isSkillCircle_ = false, isMonkMode_ = false;
  int distance_ = 0;
  double opacity_ = 0;
  Weak<Widget> page_;

  std::shared_ptr<game_healthcircle::ConditionSettings> conditions_;
  Ref<game_healthcircle::ConditionList> conditionList_;
  Ref<game_healthcircle::StatusIconBar> iconBar_;
};

}  // namespace qn
