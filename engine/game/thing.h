#pragma once

#include "engine/base/class.h"
#include "engine/game/things/thing_types.h"
#include "engine/protocol/records.h"

namespace qn {

class Tile;
class Container;

/// What can stand on a square of the map, be worn or lie in a container. The same thing is handed out as the same object
/// as long as it lives, and can still be asked for its name, kind and last place after it has gone.
class Thing : public Object {
  OBJECT(Thing)
 public:
  std::uint16_t id() const { return id_; }
  /// How it looks and what it can do; one that knows nothing for an id without data.
  virtual const ThingType& thingType() const;
  /// The invalid position for one that has no place.
  Position position() const { return position_; }
  Tile* tile() const;
  int stackPosition() const;  // -1 when it is on no square
  virtual bool isCreature() const { return false; }

  /// How a request names it.
  ThingRef reference() const;

 protected:
  friend class Tile;
  friend class World;
  std::uint16_t id_ = 0;
  Position position_ = Position::invalid();
};

class Item : public Thing {
  OBJECT(Item)
 public:
  /// Without a place: for display, prices or requests. None for an unknown id above 0.
  static Ref<Item> create(std::uint16_t id, int count = 1);
  explicit Item(const ItemData& data = {});

  const ItemData& data() const { return data_; }
  int count() const;    // of a stack, else 1
  int subType() const;  // count, or the kind of liquid
  int tier() const { return data_.tier; }
  std::string name() const;
  Container* container() const { return container_.get(); }
  /// It is drawn as, and then reads as, another type.
  void setShowAs(std::uint16_t id);

 private:
  friend class Container;
  friend class Session;
  ItemData data_;
  Weak<Container> container_;
};

}  // namespace qn
