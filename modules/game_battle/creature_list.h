#pragma once

#include <unordered_map>

#include "modules/game_battle/battle_buttons.h"
#include "modules/game_battle/list_rules.h"

namespace qn::game_battle {

/// The creatures of one battle list, always sorted, and their buttons in a panel. A change of one creature moves one
/// entry. One that the map view does not reach keeps its place, with its button hidden.
///
/// While the pointer is on the panel, no row in sight moves: who goes leaves an empty one. The first empty one that is
/// not under the pointer is taken by who comes, or by the first below the visible part. The panel is sorted again when
/// the pointer leaves it, or when the player chooses another order or filter.
class CreatureList {
 public:
  CreatureList(Widget& panel, BattleButtons& buttons);
  ~CreatureList();

  std::size_t size() const { return order_.size(); }
  /// None for one that is not listed.
  CreatureButton* buttonOf(const Creature& creature) const;
  /// From the top, those that the player can see or scroll to while the window is unfolded.
  std::vector<CreatureButton*> shownButtons() const;

  /// Anew from the world, with new ages. False, and nothing changes, while the character stands nowhere.
  bool rebuild(Sort sort, HiddenKinds hidden);
  bool fits(const Creature& creature) const;
  /// One that is listed is only shown or hidden anew.
  void add(Creature& creature);
  bool remove(const Creature& creature);
  void clear();

  /// It has come, moved or changed its looks: it enters, leaves, or finds its place.
  void update(Creature& creature);
  void updateHealth(const Creature& creature);
  /// The character has moved on his floor.
  void updateDistances();
  /// The character has moved, or the map view shows more or less.
  void updateVisibility();
  /// Puts the buttons into this order, until the list next changes.
  void layOut(bool isDescending);

 private:
  struct Entry : SortKeys {
    Ref<CreatureButton> button;
  };
  using Order = std::vector<Entry*>;

  auto comparison() const {
    return [type = sort_.type](const Entry* a, const Entry* b) { return ranksBefore(*a, *b, type); };
  }
  Order::iterator placeOf(const Entry& entry) { return std::ranges::lower_bound(order_, &entry, comparison()); }
  std::size_t rowOf(Order::iterator place) const;
  /// With its keys as they are now and the highest age; it is not in the order yet.
  Entry& enter(Creature& creature);
  void setKey(Entry& entry, int SortKeys::*key, int value, SortType sortedBy);
  void sortAll();
  bool isInReach(const Creature& creature) const;
  void show(CreatureButton& button, bool on);
  /// From the first change on until the pointer is on something else: a row that goes takes the hover state along.
  bool isUnderPointer() const { return isUntidy_ || panel_->isHovered(); }
  /// The empty rows in sight that are not under the pointer.
  std::vector<Ref<Widget>> gaps() const;
  void leaveGap(const CreatureButton& button);
  void fillGap(CreatureButton& button);
  /// The first ones below the visible part take the empty rows.
  void fillGapsFromBelow();
  /// The rows as the order has them, without gaps.
  void tidy();

  Ref<Widget> panel_;
  Ref<BattleButtons> buttons_;
  Sort sort_;
  HiddenKinds hidden_;
  // Of the map view; cached, since asking for it forces a layout pass.
  Size reach_;
  std::unordered_map<std::uint32_t, Entry> entries_;  // by the creatures' ids
  Order order_;                                       // ascending, whatever the panel shows
  std::uint64_t lastAge_ = 0;
  bool isTurnedOver_ = false;  // by layOut
  bool isUntidy_ = false;      // the rows have kept their places
  Ref<Slot> pointerLeaves_;
};

}  // namespace qn::game_battle
