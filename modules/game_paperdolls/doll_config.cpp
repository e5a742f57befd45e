/*
 * Turns a script's config table into the drawing settings of a doll. executeConfig resets the doll
 * and then fills in the plain values, with a default for what the table leaves out, and place
 * works out the offsets on foot and on a mount.
 */
#include "modules/game_paperdolls/doll_config.h"

#include "modules/gamelib/appearance_configs.h"

namespace qn::game_paperdolls {
namespace {

bool flagOr(const Value& value, bool otherwise) { return value.isFlag() ? value.flag() : otherwise; }

// An entry such as {true} only raises the doll to the top in that direction and leaves the offset
// alone. Others set both, with isOnTop as the fallback when the entry has no flag.
void placeByDirection(Placement& placement, const Value& table, int x, int y, bool isOnTop) {
  for (const DirectionOffset& entry : directionOffsets(table, x, y)) {
    if (entry.isOnlyOnTop)
      placement.setOnTopByDirection(entry.direction, true);
    else
      placement.setDirectionOffset(entry.direction, entry.x, entry.y, entry.isOnTop.value_or(isOnTop));
  }
}

void place(Paperdoll::Settings& settings, const Record& config) {
  const Value& offset = config.get("offset");
  int x = wholeOr(valueAt(offset, 1), 0), y = wholeOr(valueAt(offset, 2), 0);
  // The third value of offset wins over onTop, and with neither the doll is on top.
  const bool isOnTop = flagOr(valueAt(offset, 3), flagOr(config.get("onTop"), true));
  settings.onFoot = settings.onMount = Placement(isOnTop);
  settings.onFoot.setOffset(x, y);
  placeByDirection(settings.onFoot, config.get("dirOffset"), x, y, isOnTop);
  if (const Value& riding = config.get("mountOffset"); !riding.isNone()) {
    x = wholeOr(valueAt(riding, 1), 0), y = wholeOr(valueAt(riding, 2), 0);
    settings.onMount.setOffset(x, y);
  }
  // Without a mountOffset, x and y still hold the foot offset, so offset {4, 5} with an East entry
  // {nil, nil, false} gives 4, 5 and not on top.
  placeByDirection(settings.onMount, config.get("mountDirOffset"), x, y, isOnTop);
}

}  // namespace

void executeConfig(Paperdoll& doll, const Value& given) {
  if (given.isNone()) return;
  const Record config = given.plain().record();
  if (const Value& speed = config.get("speed"); speed.isNumber()) doll.speed = speed.number();
  doll.reset();
  Paperdoll::Settings& settings = doll.settings;
  settings.isDrawnOnUi = flagOr(config.get("drawOnUI"), true);
  settings.shader = config.get("shader").text();
  settings.priority = wholeOr(config.get("priority"), 0);
  if (const Value& opacity = config.get("opacity"); opacity.isNumber())
    settings.opacity = std::min(opacity.number(), 1.0);
  settings.isOnlyAddon = config.get("onlyAddon").flag();
  settings.addon = wholeOr(config.get("addon"), 0);
  if (const Value& factor = config.get("sizeFactor"); factor.isNumber()) settings.sizeFactor = factor.number();
  // One color serves the parts that have none of their own: color 10 with headColor 20 gives 20
  // for the head and 10 for the rest.
  const int color = wholeOr(config.get("color"), 0);
  settings.head = wholeOr(config.get("headColor"), color);
  settings.body = wholeOr(config.get("bodyColor"), color);
  settings.legs = wholeOr(config.get("legsColor"), color);
  settings.feet = wholeOr(config.get("feetColor"), color);
  settings.usesMountPattern = flagOr(config.get("useMountPattern"), settings.usesMountPattern);
  settings.showsOnMount = flagOr(config.get("showOnMount"), settings.showsOnMount);
  place(settings, config);
}

}  // namespace qn::game_paperdolls
