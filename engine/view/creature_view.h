#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/widget.h"
#include "engine/view/creature_picture.h"

namespace qn {

/// Shows a creature: one of the map, or only an outfit, for which it then has a creature of its own.
class CreatureView : public Widget {
  OBJECT(CreatureView)
 public:
  /// None while nothing is shown.
  Creature* creature() const { return creature_.get(); }
  void setCreature(Creature* creature);
  const Outfit& outfit() const;
  /// One without a type and without an item that it looks like shows nothing.
  void setOutfit(const Outfit& outfit);
  void clearOutfit() { setCreature(nullptr); }

  /// Pixels in which it is shown whole, however large it is; 0: as the widget has room for sprites of its size.
  int creatureSize() const { return size_; }
  void setCreatureSize(int pixels) { look(size_, std::max(pixels, 0)); }
  /// In the middle of the widget by what is seen of it, not by the square on which it stands.
  bool isCentered() const { return isCentered_; }
  void setCentered(bool on) { look(isCentered_, on); }
  Direction direction() const { return direction_; }
  void setDirection(Direction direction) { look(direction_, direction); }
  /// Steps of this many milliseconds on the spot; 0 stands.
  void walkInPlace(int ms);
  const std::string& outfitShader() const { return shader_; }
  void setOutfitShader(const std::string& name) { look(shader_, name); }

 protected:
  void paintContent(Painter& painter) override;

 private:
  template <class T>
  void look(T& what, const std::type_identity_t<T>& to) {
    if (what == to) return;
    what = to;
    repaint();
  }
  void hold(Ref<Creature> creature);

  Ref<Creature> creature_;
  bool isOwn_ = false;
  std::vector<Ref<Slot>> heard_;
  int size_ = 0, step_ = 0;
  bool isCentered_ = false;
  Direction direction_ = Direction::South;
  std::string shader_;
  Ref<Event> nextPhase_;
};

}  // namespace qn
