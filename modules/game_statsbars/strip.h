#pragma once

#include "engine/base/translation_marker.h"
#include "engine/game/local_player.h"
#include "engine/toolkit/library/stats_bar.h"
#include "modules/game_statsbars/skill_rows.h"

namespace qn::game_statsbars {

struct Dimension {
  const char *key, *name;  // in the settings, and for the player
  const char* menuText;
  int height;             // without skill rows
  bool stacksShieldText;  // mana and shield have a text each; otherwise one lies across both
};
inline constexpr Dimension kDimensions[] = {{"large", "Large", N_("Switch to Large Style"), 52, true},
                                            {"default", "Default", N_("Switch to Default Style"), 52, false},
                                            {"parallel", "Parallel", N_("Switch to Parallel Style"), 55, false},
                                            {"compact", "Compact", N_("Switch to Compact Style"), 20, false}};

struct Placement {
  const char *key, *name, *menuText;
  const char* panel;  // of the game screen
};
inline constexpr Placement kPlacements[] = {
    {"top", "Top", N_("Switch to Top Style"), "gameTopPanel"},
    {"bottom", "Bottom", N_("Switch to Bottom Style"), "gameBottomStatsBarPanel"}};

/// One of the eight layouts, in the panel of its placement. It begins hidden.
class Strip {
 public:
  Strip(Object* owner, Widget& panel, const Dimension& dimension, const Placement& placement);

  Widget& layout() const { return *layout_; }
  const Dimension& dimension() const { return dimension_; }
  const Placement& placement() const { return placement_; }

  /// With the wanted skill rows, if there is a player. The panel takes its height.
  void show(const LocalPlayer* player);
  void hide();
  /// Makes room for the weapon proficiency's widgets, or closes the gap.
  void setUpProficiency(bool isOffered, bool isCurrent);

  void showVitals(const LocalPlayer::Values& values, bool withShield);
  void showSkills(const LocalPlayer& player) { skills_.showValues(player); }
  void showMonkPanel(bool on);
  void showHarmony(int harmony);
  void showSerenity(bool isSerene);

 private:
  /// Mana and shield share the height of the mana bar.
  void splitManaBar(bool on, bool isShieldUp);
  void showShield(Gauge mana, Gauge shield);
  void layOutShieldText();
  void placeIcons();

  const Dimension& dimension_;
  const Placement& placement_;
  Ref<Widget> layout_;
  Ref<StatsBar> health_, mana_, shield_;
  SkillRows skills_;
  int manaHeight_, monkWidth_, iconsWidth_;     // as the layout gives them
  bool sharesLine_ = false, isNarrow_ = false;  // the icons share it with health and mana
  int iconsMargin_ = 0;
  std::string shieldText_;

  // The values that the bars show now; none: unknown.
  struct Vitals {
    Gauge health, mana, shield;
    bool withShield;
  };
  std::optional<Vitals> shown_;
};

}  // namespace qn::game_statsbars
