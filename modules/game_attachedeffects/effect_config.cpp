/*
 * Copies the fields of a script's config onto an attached effect. It runs on the registered effect
 * and again, with an override, on one that is worn, so a field that is left out keeps what the
 * effect has. The exception is permanent, which counts as true unless the config says false. Flags
 * joined with |= can be turned on by a later config but not off.
 */
#include "modules/game_attachedeffects/effect_config.h"

#include "modules/gamelib/appearance_configs.h"

namespace qn::game_attachedeffects {
namespace {

constexpr int kUsualSwingTime = 1000;

// Lists count from 1, as in Lua. A missing time is 1000, and a negative one becomes 0.
Oscillation oscillationOf(const Value& list) {
  return {valueAt(list, 1).number(), valueAt(list, 2).number(),
          std::max(wholeOr(valueAt(list, 3), kUsualSwingTime), 0)};
}

void place(Placement& placement, const Record& config) {
  const Value& offset = config.get("offset");
  const int x = wholeOr(valueAt(offset, 1), 0), y = wholeOr(valueAt(offset, 2), 0);
  const bool isOnTop = config.get("onTop").flag() || valueAt(offset, 3).flag();
  // An offset of 0, 0 is not written, so it does not undo an earlier one.
  if (x != 0 || y != 0) placement.setOffset(x, y);
  if (isOnTop) placement.setOnTop(true);
  for (const DirectionOffset& entry : directionOffsets(config.get("dirOffset"), x, y)) {
    // An entry that is only about being on top must not touch the offset of its direction.
    if (entry.isOnlyOnTop)
      placement.setOnTopByDirection(entry.direction, true);
    else
      placement.setDirectionOffset(entry.direction, entry.x, entry.y, isOnTop || entry.isOnTop.value_or(false));
  }
}

}  // namespace

void executeConfig(AttachedEffect& effect, const Value& given) {
  if (given.isNone()) return;
  const Record config = given.plain().record();
  if (const Value& speed = config.get("speed"); speed.isNumber()) effect.speed = speed.number();
  // Only an explicit false counts; a later true does not bring the drawing back.
  if (config.get("drawOnUI") == Value(false)) effect.isDrawnOnUi = false;
  if (config.has("shader")) effect.shader = config.get("shader").text();
  // An opacity of 1 or more is passed over and leaves the current one.
  if (const Value& opacity = config.get("opacity"); opacity.isNumber() && opacity.number() < 1)
    effect.opacity = opacity.number();
  if (config.has("light")) {
    const Record& light = config.get("light").record();
    // Both are cut to 8 bits, so 256 would become 0.
    effect.light = {static_cast<std::uint8_t>(wholeOr(light.get("intensity"), 0)),
                    static_cast<std::uint8_t>(wholeOr(light.get("color"), 0))};
  }
  effect.followsOwner |= config.get("followOwner").flag();
  effect.drawOrder = wholeOr(config.get("drawOrder"), effect.drawOrder);
  if (config.has("bounce")) effect.bounce = oscillationOf(config.get("bounce"));
  if (config.has("pulse")) effect.pulse = oscillationOf(config.get("pulse"));
  if (config.has("fade")) {
    effect.fade = oscillationOf(config.get("fade"));
    // The height is a distance from low: an end of 100 with a low of 20 gives 80.
    effect.fade.height -= effect.fade.low;  // written from start to end
  }
  // 0 or less leaves the duration as it was, and the same holds for the loops.
  if (const int duration = wholeOr(config.get("duration"), 0); duration > 0) effect.duration = duration;
  if (const int loops = wholeOr(config.get("loop"), 0); loops > 0) effect.loops = loops;
  effect.isPermanent = config.get("permanent") != Value(false);
  effect.isTransform |= config.get("transform").flag();
  effect.hidesOwner |= config.get("hideOwner").flag();
  if (const Value& size = config.get("size"); !size.isNone())
    effect.size = {wholeOr(valueAt(size, 1), 0), wholeOr(valueAt(size, 2), 0)};
  effect.disablesWalkAnimation |= config.get("disableWalkAnimation").flag();
  // The placement is only added to, so directions that the config does not name are not reset
  // here.
  place(effect.placement, config);
}

}  // namespace qn::game_attachedeffects
