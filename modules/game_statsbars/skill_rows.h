#pragma once

#include <span>

#include "engine/game/local_player.h"
#include "engine/toolkit/library/stats_bar.h"

namespace qn::game_statsbars {

/// The level, the magic level or a skill, as the strip can show it.
struct SkillRow {
  std::string_view key;
  const char* name;
  std::optional<Skill> skill = {};

  bool isExperience() const { return key == "experience"; }
  /// As the settings have it.
  bool isWanted() const;
  void setWanted(bool on) const;
};
std::span<const SkillRow> skillRows();

/// The wanted rows in a strip's area for them. They share lines two by two; the level, and one that is left over, have
/// a line of their own.
class SkillRows {
 public:
  explicit SkillRows(Widget& area) : area_(&area) {}

  void build(const LocalPlayer& player);
  void clear();
  void showValues(const LocalPlayer& player);
  int height() const { return height_; }

 private:
  Widget& add(const SkillRow& row);

  struct Shown {
    const SkillRow* row;
    Ref<Widget> level;
    Ref<StatsBar> bar;
  };
  Ref<Widget> area_;
  std::vector<Shown> shown_;
  int height_ = 0;
};

}  // namespace qn::game_statsbars
