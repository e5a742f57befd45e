/*
 * Follows the player's options on behalf of an owner and passes each value on in the form the
 * drawing code takes. Settings of one view go to the MapView that is handed in, while text scales
 * and the looks of effects and missiles go to MapOptions, which is set without any view. The
 * handlers hold the map by reference, so it must live for as long as they can still be called.
 */
#include "modules/game_interface/map_looks.h"

#include "engine/view/map_options.h"
#include "modules/client_options/option_rules.h"
#include "modules/client_options/options.h"

namespace qn {

namespace {

// Works from both light options together, since each has a say in whether lights are drawn. With
// ambientLight at 40 the minimum is 0.4 and enableLights decides; at 100 the minimum is 1.0 and
// lights are left out even when enabled.
void applyLights(MapView& map) {
  const Options& o = options();
  map.setMinimumAmbientLight(o.ambientLight / 100.0);
  map.setLightsDrawn(o.enableLights && o.ambientLight < 100);
}

/// Scales of what is written on the map, beside the scale of the whole interface.
void followScale(Object* owner, double InterfaceOptions::*option, double MapOptions::*scale) {
  followOption(owner, option, [scale](double chosen) { MapOptions::set(scale, scaleFactor(chosen, 1)); });
}

}  // namespace

void followMapOptions(Object* owner, MapView& map) {
  // A switch whose value reaches its setter unchanged needs just one more row here.
  const std::pair<bool GraphicsOptions::*, void (MapView::*)(bool)> switches[] = {
      {&Options::displayNames, &MapView::setNamesDrawn},
      {&Options::displayHealth, &MapView::setHealthBarsDrawn},
      {&Options::displayMana, &MapView::setManaBarDrawn},
      {&Options::displayHarmony, &MapView::setHarmonyDrawn},
      {&Options::displayText, &MapView::setTextsDrawn},
      {&Options::enableHighlightMouseTarget, &MapView::setHighlightUnderMouse},
      {&Options::limitVisibleDimension, &MapView::setVisibleDimensionLimited},
  };
  for (const auto& [option, change] : switches)
    followOption(owner, option, [&map, change](bool on) { (map.*change)(on); });

  // Both handlers ignore the value they are given and read the pair from options(), so the new
  // value must already be stored there when they run.
  followOption(owner, &Options::enableLights, [&map](bool) { applyLights(map); });
  followOption(owner, &Options::ambientLight, [&map](int) { applyLights(map); });
  // Clamping comes before the cast, so that a stored number outside the enumeration cannot reach
  // the map: 7 becomes 2 and -1 becomes 0.
  followOption(owner, &Options::antialiasingMode,
               [&map](int mode) { map.setAntialiasing(static_cast<MapSmoothing>(std::clamp(mode, 0, 2))); });
  followOption(owner, &Options::floorViewMode,
               [&map](int mode) { map.setFloorViewMode(static_cast<FloorMode>(std::clamp(mode, 0, 4))); });
  followOption(owner, &Options::floorFading, [&map](int ms) { map.setFloorFading(ms); });
  // The scale is turned round: 30 percent gives 0.7, and 100 percent gives 0.
  followOption(owner, &Options::shadowFloorIntensity,
               [&map](int percent) { map.setShadowFloorIntensity(1 - percent / 100.0); });
  followOption(owner, &Options::crosshair, [&map](const std::string& name) {
    map.setCrosshair(name == "disabled" ? "" : "/images/game/crosshair/" + name);
  });
  followOption(owner, &Options::showAnimatedCursor, [&map](bool on) { map.setCursorAnimations(on); });

  followScale(owner, &Options::creatureInformationScale, &MapOptions::creatureScale);
  followScale(owner, &Options::staticTextScale, &MapOptions::speechScale);
  followScale(owner, &Options::animatedTextScale, &MapOptions::risingScale);
  followOption(owner, &Options::drawEffectOnTop, [](bool on) { MapOptions::set(&MapOptions::areEffectsOnTop, on); });
  followOption(owner, &Options::setEffectAlphaScroll,
               [](int percent) { MapOptions::set(&MapOptions::effectOpacity, percent / 100.0); });
  followOption(owner, &Options::setMissileAlphaScroll,
               [](int percent) { MapOptions::set(&MapOptions::missileOpacity, percent / 100.0); });
}

}  // namespace qn
