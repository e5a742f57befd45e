#pragma once

#include "engine/game/creature.h"
#include "engine/toolkit/widget.h"

namespace qn {

/// One creature in a list: its picture and name, its life, and the marks that it bears. While the mouse is over it, or
/// the character attacks or follows the creature, its name, its picture and its square on the map say so in one colour.
///
/// Its layout names the parts: "creature", "label", "lifeBar", "skull", "emblem", and "iconsMonsterSlot1" to 3.
class CreatureButton : public Widget {
  OBJECT(CreatureButton)
 public:
  CreatureButton() { setFocusable(false); }

  Creature* creature() const { return creature_.get(); }
  /// What it shows stays as it is.
  void setCreature(Creature* creature);
  /// Shows this one: as it is, or only what it wears.
  void setup(Creature& creature, bool onlyOutfit = false);

  bool isHovered() const { return isHovered_; }
  void setHovered(bool on) { mark(isHovered_, on); }
  bool isTarget() const { return isTarget_; }
  void setTarget(bool on) { mark(isTarget_, on); }
  bool isFollowed() const { return isFollowed_; }
  void setFollowed(bool on) { mark(isFollowed_, on); }

  // Anew from the creature, when it has changed.

  void updateLife();
  void updateMarks();  // skull, emblem and icons

  /// Resets its hover and target states, before it goes back into a pool.
  void resetState();

  /// In which colour a creature is told apart that is attacked, or followed.
  static Color targetColor(bool isHovered = false);
  static Color followedColor(bool isHovered = false);

 private:
  void mark(bool& what, bool on) {
    if (std::exchange(what, on) != on) showState();
  }
  void showState();
  void showLife(int percent);
  void showSkull(Skull skull);
  void showEmblem(Emblem emblem);
  void showIcons(const std::vector<CreatureMark>& icons);
  /// The name stands off a mark a little more than off the picture.
  void placeName();
  /// A mark as a square picture, or without any room for none.
  void showMark(const char* id, std::string_view picture);

  Ref<Creature> creature_;
  bool isHovered_ = false, isTarget_ = false, isFollowed_ = false;
};

}  // namespace qn
