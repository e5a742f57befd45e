/*
 * Ties a map view to the options: each setter runs at once with the present value and again after
 * each change. The map is the owner in every followOption call, so the handlers, which hold it by
 * reference, end with it. Options that fit a setter as they are go through one helper; those that
 * need converting or depend on each other have their own handlers.
 */
#include "modules/client_options/map_view_options.h"

#include "modules/client_options/options.h"

namespace qn::client_options {

namespace {

/// Converts a stored number to an enum whose highest value is `last`.
template <class E>
E choice(int number, E last) {
  // A stored 99 becomes `last` and -1 becomes 0, so a number edited by hand stays in range.
  return static_cast<E>(std::clamp(number, 0, static_cast<int>(last)));
}

}  // namespace

void followMapOptions(MapView& map) {
  const auto follow = [&map]<class Group, class T>(T Group::*option, auto set) {
    followOption(&map, option, [&map, set](const T& value) { (map.*set)(value); });
  };
  follow(&Options::displayNames, &MapView::setNamesDrawn);
  follow(&Options::displayHealth, &MapView::setHealthBarsDrawn);
  follow(&Options::displayMana, &MapView::setManaBarDrawn);
  follow(&Options::displayHarmony, &MapView::setHarmonyDrawn);
  follow(&Options::displayText, &MapView::setTextsDrawn);
  follow(&Options::limitVisibleDimension, &MapView::setVisibleDimensionLimited);
  follow(&Options::enableHighlightMouseTarget, &MapView::setHighlightUnderMouse);
  follow(&Options::floorFading, &MapView::setFloorFading);
  follow(&Options::showAnimatedCursor, &MapView::setCursorAnimations);

  // Whether lights are drawn depends on two options, so a change of either runs this, and it reads
  // both afresh instead of using the handler's argument.
  const auto light = [&map] {
    // In full light there are no shadows to draw.
    map.setLightsDrawn(options().enableLights && options().ambientLight < 100);
    map.setMinimumAmbientLight(options().ambientLight / 100.0);
  };
  followOption(&map, &Options::enableLights, [=](bool) { light(); });
  followOption(&map, &Options::ambientLight, [=](int) { light(); });
  followOption(&map, &Options::antialiasingMode,
               [&map](int mode) { map.setAntialiasing(choice(mode, MapSmoothing::Crisp)); });
  followOption(&map, &Options::floorViewMode,
               [&map](int mode) { map.setFloorViewMode(choice(mode, FloorMode::Transparent)); });
  // The map takes the rest to 1: 30 percent gives 0.7.
  followOption(&map, &Options::shadowFloorIntensity,
               [&map](int percent) { map.setShadowFloorIntensity(1 - percent / 100.0); });
  followOption(&map, &Options::crosshair, [&map](const std::string& name) {
    map.setCrosshair(name == "disabled" ? "" : "/images/game/crosshair/" + name);
  });
}

}  // namespace qn::client_options
