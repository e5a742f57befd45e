#pragma once

#include "engine/protocol/numbers.h"

namespace qn {

/// What the player has chosen for the map, wherever it is shown.
struct MapOptions {
  // How large texts are, from 1 up.
  double creatureScale = 1;  // names, bars and marks
  double speechScale = 1;
  double risingScale = 1;  // numbers that rise
  // From 0 to 1.
  double effectOpacity = 1, missileOpacity = 1;
  double ownOpacity = 1, otherPlayersOpacity = 1, creaturesOpacity = 1, bossAreaOpacity = 1;  // of both, by source
  bool areEffectsOnTop = false;     // over everything else on their floor
  bool areEffectsFloating = false;  // they rise while they play
  bool isOneEffectASquare = false;  // a new one ends those that are there

  double opacityOf(EffectSource source) const;

  static const MapOptions& the() { return options(); }
  /// `MapOptions::set(&MapOptions::speechScale, 1.5)`; the map is drawn anew.
  template <class T>
  static void set(T MapOptions::*what, T value) {
    if (options().*what == value) return;
    options().*what = value;
    tellViews();
  }

 private:
  static MapOptions& options();
  static void tellViews();
};

}  // namespace qn
