#pragma once

#include "engine/system/settings.h"
#include "modules/game_battle/list_rules.h"

namespace qn::game_battle {

/// The settings node of one battle list. Every question reads it anew, and every change is merged into it.
class ListSettings {
 public:
  explicit ListSettings(std::string key) : key_(std::move(key)) {}
  static constexpr std::string_view kPrefix = "BattleList_";
  static ListSettings ofList(int id) { return ListSettings(std::string(kPrefix) + std::to_string(id)); }

  const std::string& key() const { return key_; }
  const Value& get(std::string_view name) const { return settings().node(key_).get(name); }
  void set(const std::string& name, Value value) const { settings().merge(key_, {{name, std::move(value)}}); }
  void clear() const { settings().remove(key_); }
  /// What this character has chosen; a new one has what was chosen last. Of two who play at the same time, neither
  /// changes the other's.
  Record choice(const std::string& name) const;
  void choose(const std::string& name, Record value) const;

  /// The sort flags: as stored, or those of a new list.
  Record loadFilters() const;
  void saveFilters() const { set("filters", loadFilters()); }
  bool getFilter(const std::string& flag) const;
  /// Turns a flag on or off; a sort flag turns the others off. False for a name that is no flag.
  bool setFilter(const std::string& flag) const;
  /// None when no sort flag is on.
  std::optional<Sort> chosenSort() const;

  std::string name() const;
  /// An empty one stands for the usual name.
  void setName(const std::string& name) const { set("customName", name.empty() ? usualName() : name); }
  static std::string usualName();

  bool isHidingFilters() const { return Config::asFlag(get("hidingFilters")); }
  void setHidingFilters(bool on) const { set("hidingFilters", on); }

 private:
  std::string key_;
};

}  // namespace qn::game_battle
