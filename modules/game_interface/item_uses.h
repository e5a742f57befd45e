#pragma once

#include <cstdint>

namespace qn {

class Item;
class Thing;

/// An item that a key names by its kind, wherever the player carries it, and the ways to use it. The server is asked to
/// find it where it can; otherwise it must be worn or lie in an open container, or the player is told so.
struct WantedItem {
  std::uint16_t id = 0;
  std::int16_t subType = -1;  // any
  bool isLocated = false;     // the client looks for it, even where the server could

  void use() const;
  void useOn(const Thing& target) const;
  void useOnSelf() const;
  /// The next click uses it with something.
  void aim() const;
  /// On whom the player attacks; without a target he aims.
  void useOnTarget() const;
  /// On what the map shows under the pointer; where that is nothing he aims, and the answer is false.
  bool useAtPointer() const;
  /// Puts it on or takes it off. False where the server must be told its place, and the client does not see it.
  bool equip(int tier) const;

 private:
  bool serverFinds() const;
  Item* find() const;
  /// Moves more of them from an open bag to the worn ones. False when there are more, but in closed bags.
  bool addTo(const Item& worn) const;
};

}  // namespace qn
