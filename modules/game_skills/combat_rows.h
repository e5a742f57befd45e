#pragma once

#include <array>
#include <set>

#include "engine/protocol/messages/player.h"
#include "modules/game_skills/skill_row.h"

namespace qn::game_skills {

enum class StatGroup { Offence, Defence, Misc };
inline constexpr StatGroup kStatGroups[] = {StatGroup::Offence, StatGroup::Defence, StatGroup::Misc};

/// Whether the present game has them at all.
bool hasCombatStatistics();

/// The rows of the combat statistics, for one game. A row is seen while it has something to say and its group is
/// wanted; it is written also while it is hidden.
class CombatRows {
 public:
  explicit CombatRows(Widget& panel);

  void setWanted(StatGroup group, bool on);
  bool showsAny(StatGroup group) const;

  void show(const event::FlatDamageHealingChange& flat);
  void show(const event::AttackInfoChange& attack);
  void show(const event::ConvertedDamageChange& converted);
  void show(const event::ImbuementsChange& imbued);
  void show(const event::DefenseInfoChange& defence);
  void show(const event::CombatAbsorbValuesChange& absorbed);
  void show(const event::ForgeBonusesChange& bonuses);

 private:
  void writeNumber(std::string_view id, std::uint32_t number, const std::string& tooltip);
  void writeShare(std::string_view id, double fraction, const std::string& tooltip = {},
                  std::optional<Color> color = {});
  void setFilled(std::string_view id, bool on);
  void showRows(StatGroup group);

  Ref<Widget> panel_;
  std::set<std::string_view> filled_;  // ids
  std::array<bool, std::size(kStatGroups)> isWanted_{true, true, true};
};

}  // namespace qn::game_skills
