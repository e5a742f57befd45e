#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>

#include "modules/modulelib/controller.h"

namespace qn {

namespace game_statsbars {
class StateIcons;
class Strip;
}  // namespace game_statsbars

/// The strip above or below the map: health, mana and mana shield, the icons of the character's states, rows for the
/// skills that the player wants to see, and a monk's harmony. Its menu chooses among its layouts.
///
/// Scripts find it as `modules.game_interface.StatsBar`.
class StatsBars : public Controller {
  OBJECT(StatsBars)
 public:
  StatsBars();
  ~StatsBars() override;

  /// "large", "default", "parallel", "compact" or "hide".
  const std::string& dimension() const { return dimension_; }
  /// "top" or "bottom". Both are "hide" until the first game has read the settings.
  const std::string& placement() const { return placement_; }
  /// Keeps the choice and shows it. What is not given stays as it is.
  void updateStatsBarOption(std::optional<std::string> dimension, std::optional<std::string> placement = {});
  /// Dimension and placement, whenever a layout has been built or the strip hidden: for the options' selectors, and for
  /// whoever fills the layout's proficiency widgets.
  Signal<"onLayoutChange", const std::string&, const std::string&> layoutChanged;

  /// None while the strip is hidden.
  Widget* currentLayout() const;
  /// "CompactOnTop"; none while the strip is hidden.
  std::optional<std::string> currentLayoutName() const;
  /// What it takes above the map.
  int height() const;

  /// One more widget that shows the state icons as its children, for as long as it lives.
  void addIconArea(Widget& area);
  /// The strip leaves out the icons of these ids, and no others.
  void hideIcons(std::set<std::string> ids);
  /// Hands over one icon of each area. `id` is an icon's id, or the key of a condition (see gamelib/conditions.h); only
  /// by a key can a missing one be made.
  void processIcon(const Value& id, const std::function<void(Widget&)>& action, bool createIfMissing = false);
  /// The character is hungry while no more than `alert` seconds of regeneration are left.
  void onHungryChange(int regenerationSeconds, int alert = 0);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  void loadSettings();
  void saveSettings() const;
  void choose(std::optional<std::string> dimension, std::optional<std::string> placement);
  bool isHidden() const { return dimension_ == "hide" || placement_ == "hide"; }
  game_statsbars::Strip* current() const;

  void build();
  void hideAll();
  void setUpProficiency();
  void showVitals();
  void showSkills();
  void showVocation();
  void showHarmony(int harmony);
  void showSerenity(bool isSerene);

  struct Switch {
    std::string label, dimension, placement;
  };
  /// To the other dimensions at this placement, then to the other placement.
  std::vector<Switch> switches() const;
  bool onPanelPress(Point point, MouseButton button);
  /// Gives the game screen the names by which scripts reach this module.
  void publish(bool on);

  std::string dimension_ = "hide", placement_ = "hide";
  std::vector<std::unique_ptr<game_statsbars::Strip>> strips_;
  std::unique_ptr<game_statsbars::StateIcons> icons_;
};

}  // namespace qn
