#pragma once

#include "engine/view/creature_view.h"
#include "modules/game_outfit/outfit_settings.h"

namespace qn::game_outfit {

/// The figure that walks on the spot over a moving floor, and the boxes that say what of it is shown.
class Preview : public Object {
 public:
  /// It follows the look, and keeps the boxes' states in the settings: both outlive it.
  Preview(Widget& area, const Outfit& look, OutfitSettings& settings);

  void update();
  /// Whether he sits on the mount that the look names; then the same as update().
  void ride(bool on);
  /// By one direction: 1 is clockwise, -1 the other way.
  void rotate(int step);
  /// The row of a show option.
  Widget& option(std::string_view id) const { return area_.find("options").find(id); }

 private:
  void wire(Widget& box, bool OutfitSettings::*setting);
  void dress();
  void scrollFloor();
  void moveTiles(std::size_t fromFront);

  Widget &area_, &floor_;
  CreatureView &creature_, &familiar_;
  const Outfit& look_;
  OutfitSettings& settings_;
  bool isRiding_ = false;
  Ref<Event> floorTimer_;
};

}  // namespace qn::game_outfit
