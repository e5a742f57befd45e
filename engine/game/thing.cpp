/*
 * Implements what things and items share: their registered properties, the look-up of their type
 * by id, and how a request names them. The square is only read here; Tile sets it in insert() and
 * clears it in take(). An item holds its id twice: id_ decides how it looks and reads, data_.id
 * how a request names it.
 */
#include "engine/game/thing.h"

#include "engine/game/container.h"
#include "engine/game/tile.h"

namespace qn {

Class& Thing::type() {
  static Class c =
      Class::of<Thing>("Thing", Object::type())
          .answeredBy(
              ThingType::type(),
              [](Object& thing) -> Object& { return const_cast<ThingType&>(static_cast<Thing&>(thing).thingType()); })
          .property("id", &Thing::id)
          .property("thingType", &Thing::thingType)
          .property(
              "position",
              [](Thing& thing) { return thing.position().isValid() ? std::optional(thing.position()) : std::nullopt; })
          .property("tile", &Thing::tile)
          .property("stackPosition", &Thing::stackPosition)
          .operation("isCreature", &Thing::isCreature)
          .operation("isItem", [](Thing& thing) { return !thing.isCreature(); })
          .operation("isMoveable", [](Thing& thing) { return !thing.has(ThingAttribute::NotMoveable); })
          .operation("isTile", [](Thing&) { return false; });
  return c;
}

const ThingType& Thing::thingType() const {
  // One shared empty type, kept for the whole run, so that the returned reference stays valid and
  // callers need no null check.
  static const Ref<ThingType> unknown = make<ThingType>(ThingCategory::Invalid, ThingRecord());
  const ThingType* type = ThingTypes::the().thingType(id_);
  return type ? *type : *unknown;
}

Tile* Thing::tile() const { return tile_.get(); }

int Thing::stackPosition() const {
  const Tile* square = tile();
  return square ? square->stackPositionOf(*this) : -1;
}

ThingRef Thing::reference() const {
  const int stackPosition = this->stackPosition();
  // On no square it is 255, as -1 does not fit the unsigned byte.
  return {position_, static_cast<std::uint8_t>(stackPosition < 0 ? 255 : stackPosition)};
}

Class& Item::type() {
  static Class c = [] {
    Class c = Class::of<Item>("Item", Thing::type())
                  .property("name", &Item::name)
                  .property("count", &Item::count)
                  .property("subType", &Item::subType)
                  .property("tier", &Item::tier)
                  .property("defaultValue", [](Item& item) { return item.thingType().record().meanPrice; })
                  .property("charges", [](Item& item) { return *item.data().charges; })
                  .property("duration", [](Item& item) { return *item.data().duration; })
                  .property("contents", [](Item& item) { return item.data().contents; })
                  .operation("setShowAs", &Item::setShowAs);
    c.setField("create", toCallable([](std::optional<std::uint16_t> id, std::optional<int> count) {
                 return create(id.value_or(0), count.value_or(1));
               }));
    return c;
  }();
  return c;
}

Ref<Item> Item::create(std::uint16_t id, int count) {
  // Id 0 passes without a look-up. The count is clamped to 16 bits before the cast: 70000 becomes
  // 65535 and -5 becomes 0, where a plain cast would wrap.
  if (id != 0 && !ThingTypes::the().thingType(id)) return nullptr;
  return make<Item>(ItemData{id, static_cast<std::uint16_t>(std::clamp(count, 0, 0xFFFF))});
}

Item::Item(const ItemData& data, const Position& position) : data_(data) {
  id_ = data.id;
  position_ = position;
}

int Item::count() const { return has(ThingAttribute::Stackable) ? data_.count : 1; }

bool Item::isKind(std::uint16_t itemId, int subType) const {
  return id_ == itemId && (subType == -1 || this->subType() == subType);
}

// The copy has the old data and position, but no tile or container. Taking over data.id also ends
// what setShowAs() had set.
Ref<Item> Item::update(const ItemData& data) {
  const Ref<Item> before = make<Item>(data_, position_);
  data_ = data;
  id_ = data.id;
  return before;
}

Container* Item::container() const { return container_.get(); }

ThingRef Item::reference() const {
  ThingRef reference = Thing::reference();
  // Taken from data_, not id_: an item shown as another type by setShowAs() is still named by its
  // own id.
  reference.itemId = data_.id;
  return reference;
}

}  // namespace qn
