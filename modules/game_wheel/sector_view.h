#pragma once

#include "engine/toolkit/widget.h"

namespace qn::game_wheel {

/// Paints a slice in its text colour, from the geometry by which slices are hit. It is as large as the whole wheel.
class SectorView : public Widget {
  OBJECT(SectorView)
 public:
  SectorView();

  int slice() const { return slice_; }
  /// How far it is filled from within (see fillStep).
  int step() const { return step_; }
  /// Without a step, all of it. Slice 0 hides it.
  void showSlice(int slice, std::optional<int> step = {});
  /// Only a line along its edges.
  bool isOutline() const { return isOutline_; }
  void setOutline(bool on) { isOutline_ = on; }

 protected:
  void paint(Painter& painter) override;

 private:
  int slice_ = 0, step_ = 0;
  bool isOutline_ = false;
};

}  // namespace qn::game_wheel
