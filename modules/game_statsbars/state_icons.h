#pragma once

#include <functional>
#include <set>

#include "engine/toolkit/widget.h"
#include "modules/gamelib/conditions.h"

namespace qn::game_statsbars {

/// The small icons of the character's states, alike in every area that shows them, in the order in which they came.
class StateIcons {
 public:
  enum class Place { Strip, Elsewhere };
  /// It shows the present states at once.
  void addArea(Widget& area, Place place);

  /// Bits of PlayerState.
  void setStates(std::uint64_t states);
  /// The hunger icon shows while this or its state says so.
  void setUnfed(bool on);
  /// See StatsBars::processIcon.
  void process(const Value& id, const std::function<void(Widget&)>& action, bool createIfMissing);
  void hideInStrips(std::set<std::string> ids);
  void clear();

 private:
  struct Area {
    Weak<Widget> widget;
    Place place;
  };
  std::uint64_t shownStates() const;
  void showChange(std::uint64_t before);
  Widget& iconIn(const Area& area, const Condition& condition) const;

  std::vector<Area> areas_;
  std::set<std::string> unwanted_;  // in strips
  std::uint64_t states_ = 0;
  bool isUnfed_ = false;
};

}  // namespace qn::game_statsbars
