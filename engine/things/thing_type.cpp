/*
 * Describes ThingType to the class system by name and holds the parts of it that those names rely
 * on. Small templates make a getter from an attribute or a field, so that most entries of the
 * table need no lambda. The constructor spreads the record's list of attributes into a set, while
 * numbers and texts stay in the record. Things without equipment share one default value.
 */
#include "engine/things/thing_type.h"

namespace qn {
namespace {

using enum ThingAttribute;

// The attribute is part of the function's type arguments, so &flag<Ground> is an ordinary function
// pointer that needs no captured state.
template <ThingAttribute A>
bool flag(ThingType& type) {
  return type.has(A);
}
// Returns a copy in the field's own type: 16 bits for groundSpeed, 32 for meanPrice.
template <auto Field>
auto fact(ThingType& type) {
  return type.record().*Field;
}
// The counts are 8 bits wide and are widened to int here. Adding 0 does the same in the lambdas of
// the table.
template <auto Field>
int count(ThingType& type) {
  return type.record().frames.*Field;
}
// Goes through equipment() and not through the optional in the record, so an item without
// equipment answers 0 instead of reading an empty optional.
template <auto Field>
int gear(ThingType& type) {
  return type.equipment().*Field;
}
using R = ThingRecord;
using F = ThingFrames;
using E = Equipment;

}  // namespace

// Built on the first call, after the parent's type, and the same object is returned from then on.
// The names in quotes are what users of the class see and need not match the fields: "marketable"
// asks for Market, "numPatternX" reads patternsX. Flags and numbers are independent: hasElevation
// asks for the attribute while elevation reads the record, and nothing here compares them.
// hasAttribute casts its number unchecked, which is valid for every 8-bit value, named or not.
// Displacement is written with its enum because a struct has that name too.
Class& ThingType::type() {
  static Class c = Class::of<ThingType>("ThingType", Object::type())
                       .property("id", &ThingType::id)
                       .property("category", &ThingType::category)
                       .property("name", &ThingType::name)
                       .property("cyclopediaName", &ThingType::cyclopediaName)
                       .property("description", &ThingType::description)
                       .property("meanPrice", &fact<&R::meanPrice>)
                       .property("marketData", &ThingType::marketData)
                       .property("npcSaleData", &ThingType::npcSales)

                       .property("width", &count<&F::width>)
                       .property("height", &count<&F::height>)
                       .property("realSize", &count<&F::realSize>)
                       .property("layers", &count<&F::layers>)
                       .property("animationPhases", [](ThingType& type) { return type.frames().phases + 0; })
                       .property("numPatternX", &count<&F::patternsX>)
                       .property("numPatternY", &count<&F::patternsY>)
                       .property("numPatternZ", &count<&F::patternsZ>)
                       .property("displacementX", [](ThingType& type) { return type.record().displacement.x + 0; })
                       .property("displacementY", [](ThingType& type) { return type.record().displacement.y + 0; })

                       .property("groundSpeed", &fact<&R::groundSpeed>)
                       .property("elevation", &fact<&R::elevation>)
                       .property("minimapColor", &fact<&R::minimapColor>)
                       .property("lensHelp", &fact<&R::lensHelp>)
                       .property("light", [](ThingType& type) { return type.record().light; })
                       .property("weight", &fact<&R::weight>)
                       .property("capacity", &fact<&R::capacity>)
                       .property("cyclopediaType", &fact<&R::cyclopediaType>)
                       .property("clothSlot", &gear<&E::clothSlot>)
                       .property("weaponType", &gear<&E::weaponType>)
                       .property("classification", &gear<&E::classification>)
                       .property("minimumLevel", &gear<&E::minimumLevel>)
                       .property("proficiencyId", &gear<&E::proficiencyId>)

                       .operation("hasAttribute",
                                  [](ThingType& type, std::uint8_t number) { return type.has(ThingAttribute(number)); })
                       .property("ground", &flag<Ground>)
                       .property("groundBorder", &flag<GroundBorder>)
                       .property("onBottom", &flag<OnBottom>)
                       .property("onTop", &flag<OnTop>)
                       .property("notWalkable", &flag<NotWalkable>)
                       .property("notMoveable", &flag<NotMoveable>)
                       .property("notPathable", &flag<NotPathable>)
                       .property("blockProjectile", &flag<BlockProjectile>)
                       .property("pickupable", &flag<Pickupable>)
                       .property("usable", &flag<Usable>)
                       .property("container", &flag<Container>)
                       .property("stackable", &flag<Stackable>)
                       .property("forceUse", &flag<ForceUse>)
                       .property("multiUse", &flag<MultiUse>)
                       .property("writable", &flag<Writable>)
                       .property("writableOnce", &flag<WritableOnce>)
                       .property("chargeable", &flag<Chargeable>)
                       .property("fluidContainer", &flag<FluidContainer>)
                       .property("splash", &flag<Splash>)
                       .property("hangable", &flag<Hangable>)
                       .property("hookSouth", &flag<HookSouth>)
                       .property("hookEast", &flag<HookEast>)
                       .property("rotateable", &flag<Rotateable>)
                       .property("marketable", &flag<Market>)
                       .property("wrapable", &flag<Wrapable>)
                       .property("unwrapable", &flag<Unwrapable>)
                       .property("translucent", &flag<Translucent>)
                       .property("dontHide", &flag<DontHide>)
                       .property("lyingCorpse", &flag<LyingCorpse>)
                       .property("animateAlways", &flag<AnimateAlways>)
                       .property("noMoveAnimation", &flag<NoMoveAnimation>)
                       .property("fullGround", &flag<FullGround>)
                       .property("lookable", &flag<Look>)
                       .property("ignoreLook", &flag<IgnoreLook>)
                       .property("cloth", &flag<Cloth>)
                       .property("twoHanded", &flag<TwoHanded>)
                       .property("topEffect", &flag<TopEffect>)
                       .property("podium", &flag<Podium>)
                       .property("ammunition", &flag<Ammunition>)
                       .property("dualWield", &flag<DualWield>)
                       .operation("hasLight", &flag<Light>)
                       .operation("hasDisplacement", &flag<ThingAttribute::Displacement>)
                       .operation("hasElevation", &flag<Elevation>)
                       .operation("hasFloorChange", &flag<FloorChange>)
                       .operation("hasMinimapColor", &flag<MinimapColor>)
                       .operation("hasLensHelp", &flag<LensHelp>)
                       .operation("hasWearOut", &flag<WearOut>)
                       .operation("hasClockExpire", &flag<ClockExpire>)
                       .operation("hasExpire", &flag<Expire>)
                       .operation("hasExpireStop", &flag<ExpireStop>)
                       .operation("hasWheelGem", &flag<WheelGem>);
  return c;
}

ThingType::ThingType(ThingCategory category, ThingRecord record) : category_(category), record_(std::move(record)) {
  // Reads record_ because the parameter has been moved from by now. An attribute listed twice sets
  // the same place again, and the set must have room for 254, the number of Chargeable.
  for (ThingAttribute attribute : record_.attributes) attributes_.set(std::size_t(attribute));
}

// The market's name wins if there is one: a "gold coin" whose market data says "Gold Coin" gives
// the latter. Without market data, or with an empty name in it, the record's own name is given.
// Either way the reference leads into the record and is valid no longer than this object.
const std::string& ThingType::cyclopediaName() const {
  return record_.market && !record_.market->name.empty() ? record_.market->name : record_.name;
}

const Equipment& ThingType::equipment() const {
  // Everything in it is 0. A caller cannot tell from a 0 whether the equipment is missing or
  // really says so; for that it must look at the optional in the record.
  static const Equipment none;
  // Both sides are const objects of one type, so this refers to the object itself and not to a
  // temporary copy.
  return record_.equipment ? *record_.equipment : none;
}

}  // namespace qn
