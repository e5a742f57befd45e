/*
 * Holds the one set of map choices, made at first use, and has the map drawn anew through
 * MapEffects when one changes.
 */
#include "engine/view/map_options.h"

#include "engine/view/map_effects.h"

namespace qn {

MapOptions& MapOptions::options() {
  static MapOptions options;
  return options;
}

double MapOptions::opacityOf(EffectSource source) const {
  switch (source) {
    case EffectSource::Own:
      return ownOpacity;
    case EffectSource::OtherPlayer:
      return otherPlayersOpacity;
    case EffectSource::Creature:
      return creaturesOpacity;
    case EffectSource::BossArea:
      return bossAreaOpacity;
    // Effects from any other source keep their full opacity.
    default:
      return 1;
  }
}

void MapOptions::tellViews() { MapEffects::the().shown(); }

}  // namespace qn
