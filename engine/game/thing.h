#pragma once

#include "engine/base/class.h"
#include "engine/protocol/records.h"
#include "engine/things/thing_types.h"

namespace qn {

class Tile;
class Container;

/// What can stand on a square of the map, be worn or lie in a container. The same thing is handed out as the same
/// object as long as it lives, and can still be asked for its name, kind and last place after it has gone.
class Thing : public Object {
  OBJECT(Thing)
 public:
  std::uint16_t id() const { return id_; }
  /// Its graphics and attributes; an empty type for an id without data.
  virtual const ThingType& thingType() const;
  bool has(ThingAttribute attribute) const { return thingType().has(attribute); }
  /// Where it is, or was last; Position::invalid() for one that never had a place.
  const Position& position() const { return position_; }
  /// The square that it stands on, or none.
  Tile* tile() const;
  int stackPosition() const;  // -1 when it is on no square
  virtual bool isCreature() const { return false; }

  /// How a request names it.
  virtual ThingRef reference() const;

 protected:
  friend class Tile;
  std::uint16_t id_ = 0;
  Position position_ = Position::invalid();
  Weak<Tile> tile_;
};

class Item : public Thing {
  OBJECT(Item)
 public:
  /// Without a place: for display, prices or requests. None for an unknown id above 0.
  static Ref<Item> create(std::uint16_t id, int count = 1);
  explicit Item(const ItemData& data = {}, const Position& position = Position::invalid());

  const ItemData& data() const { return data_; }
  int count() const;                           // of a stack, else 1
  int subType() const { return data_.count; }  // the count of a stack, or the kind of liquid
  int tier() const { return data_.tier; }
  /// Whether it matches this id and sub-type; sub-type -1 matches any.
  bool isKind(std::uint16_t itemId, int subType = -1) const;
  const std::string& name() const { return thingType().name(); }
  /// The open container in which it lies, or none.
  Container* container() const;
  /// It is drawn as, and then reads as, another type.
  void setShowAs(std::uint16_t id) { id_ = id; }
  /// Its count or its charges have changed, say. Gives a copy as it was before.
  Ref<Item> update(const ItemData& data);

  ThingRef reference() const override;

 private:
  friend class Container;
  ItemData data_;
  Weak<Container> container_;
};

}  // namespace qn
