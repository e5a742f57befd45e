#pragma once

#include "engine/view/progress_overlay.h"
#include "modules/game_wheel/sector_view.h"
#include "modules/game_wheel/state.h"

namespace qn::game_wheel {

/// What the player has clicked last, and the selection panel tells of.
struct Selection {
  enum class Kind { Nothing, Slice, Revelation, Vessel } kind = Kind::Nothing;
  int number = 0;  // the slice, or the domain

  bool is(Kind wanted, int which) const { return kind == wanted && number == which; }
};

/// The disc with its slices, and in each corner a domain's revelation perk and the socket of its gem.
class WheelView {
 public:
  /// Fills the layout's "wheelPanel".
  explicit WheelView(Widget& panel);

  void show(const WheelState& state);
  void showSelection(const Selection& selection);
  /// 0: none.
  void showHover(int slice) { hover_->showSlice(slice); }

  /// Of a point of the screen; 0 for none.
  int sliceAt(Point point) const;
  Widget& revelationIcon(int domain) const { return *corners_[domain].perkIcon; }
  Widget& socket(int domain) const { return *corners_[domain].socket; }

 private:
  struct SliceParts {
    Ref<SectorView> highlight, fill;
    Ref<Widget> icon, modMark;
  };
  struct CornerParts {
    Ref<Widget> backdrop, perkIcon, perkMarker, socketBackdrop, socket, gem, socketMarker;
    Ref<ProgressRing> ring;
    std::array<Ref<Image>, 4> stages;
    std::array<Ref<Image>, 2> socketBackdrops;  // sealed, resonant
  };

  void addSlices(Widget& panel);
  void addCorner(Widget& panel, int domain);
  void showSlice(const WheelState& state, const Slice& slice, const Mod* carried);
  void showCorner(const WheelState& state, int domain);

  std::array<SliceParts, kSlices> slices_;
  std::array<CornerParts, kDomains> corners_;
  Ref<Widget> backdrop_, centre_;
  Ref<SectorView> hover_, border_;
  Vocation vocation_ = Vocation::None;
  // Large pictures are freed with their last user: these are held, so that placing a point never reads one from the
  // disk.
  Ref<Image> perks_, basicMods_, supremeMods_, sockets_, emptySocket_;
};

}  // namespace qn::game_wheel
