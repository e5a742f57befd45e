#pragma once

#include "engine/game/thing.h"
#include "engine/protocol/messages/containers.h"

namespace qn {

/// An open container: one page of what lies in it.
class Container : public Object {
  OBJECT(Container)
 public:
  explicit Container(const event::ContainerOpen& open);

  int number() const { return number_; }
  const std::string& name() const { return name_; }
  Item* containerItem() const { return item_.get(); }
  int capacity() const { return capacity_; }  // slots of a page
  int size() const { return size_; }          // items in all
  int firstIndex() const { return firstIndex_; }
  bool hasParent() const { return hasParent_; }
  bool hasPages() const { return hasPages_; }
  bool isUnlocked() const { return unlocked_; }
  const std::vector<Ref<Item>>& items() const { return items_; }
  Item* item(int slot) const;  // from 0; none beyond the page
  /// Also of the free slot after the last item.
  Position slotPosition(int slot) const;
  /// Where a thing that is dropped lies loose among the others, in no bag.
  Position looseSlot() const;

  Signal<"onContainerOpen", Container&, Container*> opened;  // and the one that was open under its number
  Signal<"onContainerClose", Container&> closed;
  Signal<"onContainerChangeSize", Container&, int> sizeChanged;
  Signal<"onAddItem", Container&, int, Item&> itemAdded;
  Signal<"onRemoveItem", Container&, int, Item&> itemRemoved;
  Signal<"onContainerUpdateItem", Container&, int, Item*, Item*> itemUpdated;  // new, old

  /// He has asked to move this item away, and the server has not read that yet.
  void noteMove(Item& item) { moved_ = &item; }

  // What the server tells.

  /// Some tell a whole page again when one thing comes or goes: the others are still the same objects. Of equal things,
  /// the one that the player has moved has gone.
  void keepItems(const Container& before);
  void on(const event::AddItem& added);
  void on(const event::RemoveItem& removed);
  void on(const event::ContainerUpdateItem& update);

 private:
  Ref<Item> itemOf(const ItemData& data);
  /// Items behind a change have moved.
  void placeItems();
  void resize(int by);

  int number_, capacity_, size_, firstIndex_;
  std::string name_;
  Ref<Item> item_;
  bool hasParent_, hasPages_, unlocked_;
  std::vector<Ref<Item>> items_;
  Weak<Item> moved_;  // the latest
};

}  // namespace qn
