/*
 * Mirrors one page of an open container and signals its changes. The constructor builds the items
 * from the server's message, and keepItems can then put the objects of an earlier page back in
 * their place. Single changes arrive through the on overloads, which edit items_, renumber it with
 * placeItems, signal the item and then adjust the size. The index in items_ is the slot on this
 * page, while size_ counts the items of all pages, so the two may differ.
 */
#include "engine/game/container.h"

#include "engine/base/log.h"

namespace qn {

Class& Container::type() {
  // For scripts, size counts the items on all pages and itemsCount those on this one.
  static Class c = Class::of<Container>("Container", Object::type())
                       .property("id", &Container::number)
                       .property("name", &Container::name)
                       .property("containerItem", &Container::containerItem)
                       .property("capacity", &Container::capacity)
                       .property("size", &Container::size)
                       .property("firstIndex", &Container::firstIndex)
                       .property("unlocked", &Container::isUnlocked)
                       .property("items", &Container::items)
                       .property("itemsCount", [](Container& container) { return container.items().size(); })
                       .operation("hasParent", &Container::hasParent)
                       .operation("hasPages", &Container::hasPages)
                       .operation("getItem", &Container::item)
                       .operation("getSlotPosition", &Container::slotPosition)
                       .signal(&Container::opened)
                       .signal(&Container::closed)
                       .signal(&Container::sizeChanged)
                       .signal(&Container::itemAdded)
                       .signal(&Container::itemRemoved)
                       .signal(&Container::itemUpdated);
  return c;
}

Container::Container(const event::ContainerOpen& open)
    : number_(open.container),
      capacity_(open.capacity),
      size_(open.size),
      firstIndex_(open.firstIndex),
      name_(open.name),
      item_(make<Item>(open.item)),
      hasParent_(open.hasParent),
      hasPages_(open.hasPages),
      unlocked_(open.unlocked) {
  for (const ItemData& item : open.items) items_.push_back(itemOf(item));
  placeItems();
}

Item* Container::item(int slot) const {
  return slot >= 0 && static_cast<std::size_t>(slot) < items_.size() ? items_[slot].get() : nullptr;
}

Position Container::slotPosition(int slot) const {
  return Position::inContainer(static_cast<std::uint8_t>(number_), static_cast<std::uint8_t>(slot));
}

Position Container::looseSlot() const {
  // With a capacity of 20 and 20 items on a paged container, slot 20 is no longer free, so the
  // slot of the first item that is no container is taken. If all are containers, it stays 20.
  int slot = static_cast<int>(items_.size());
  if (!hasPages_ || slot < capacity_) return slotPosition(slot);
  // Behind a full page lies the first thing of the next one, which may be a bag.
  const auto found = std::ranges::find_if(items_, [](auto& item) { return !item->has(ThingAttribute::Container); });
  return slotPosition(found == items_.end() ? slot : static_cast<int>(found - items_.begin()));
}

Ref<Item> Container::itemOf(const ItemData& data) {
  Ref<Item> item = make<Item>(data);
  // The position is not set here: callers run placeItems once the item is in the list.
  item->container_ = this;
  return item;
}

void Container::placeItems() {
  for (std::size_t slot = 0; slot < items_.size(); ++slot)
    items_[slot]->position_ = slotPosition(static_cast<int>(slot));
}

void Container::keepItems(const Container& before) {
  const auto isSameContainer = [&] {
    return item_->id() == before.item_->id() && name_ == before.name_ && hasParent_ == before.hasParent_ &&
           firstIndex_ == before.firstIndex_;
  };
  // For another page or container the new items stay as built, and moved_ is not taken over.
  if (!isSameContainer()) return;
  const auto isSame = [&](std::size_t now, std::size_t old) {
    return old < before.items_.size() && items_[now]->data() == before.items_[old]->data();
  };
  // Those behind the place of the change have moved by one or more.
  const std::size_t count = items_.size(), added = std::max(size_ - before.size_, 0),
                    removed = std::max(before.size_ - size_, 0);
  // Tells whether everything behind the place equals the old page shifted by the change. From A B
  // C to A C, place 0 fails, as A is not B, and place 1 fits, as C was in slot 2. Slots whose old
  // index lies beyond the old page cannot be compared and count as fitting: they come from the
  // next page.
  const auto haveMovedFrom = [&](std::size_t place) {
    for (std::size_t i = place + added; i < count; ++i)
      if (const std::size_t old = i - added + removed; old < before.items_.size() && !isSame(i, old)) return false;
    return true;
  };
  std::size_t place = 0;
  while (place < count && !haveMovedFrom(place)) ++place;
  // In a run of equal things the list does not tell which has gone: it is the one that he has moved.
  moved_ = before.moved_;
  // Walks along the run of equal things to the one that was moved. From A A A B to A A B the place
  // found is 0; if the moved one lay in slot 1, the place becomes 1, and old slots 0, 2 and 3 are
  // kept. The comparison with moved_ comes before the break, so that the last of the run is tested
  // too.
  for (std::size_t i = place; removed > 0 && i < before.items_.size(); ++i) {
    if (before.items_[i] == moved_.get()) place = i;
    if (i >= count || !isSame(i, i)) break;
  }
  for (std::size_t i = 0; i < count; ++i) {
    const std::size_t old = i < place ? i : i - added + removed;
    // Added things, and those whose data differ, keep their new objects.
    if ((i >= place && i < place + added) || !isSame(i, old)) continue;
    items_[i] = before.items_[old];
    // The old object still points to the container that it came from.
    items_[i]->container_ = this;
  }
  placeItems();
}

void Container::resize(int by) {
  // The signal comes even if the size stays at 0.
  size_ = std::max(size_ + by, 0);
  sizeChanged(*this, size_);
}

void Container::on(const event::AddItem& added) {
  // A slot beyond the end appends.
  const std::size_t slot = std::min<std::size_t>(added.slot, items_.size());
  Ref<Item> item = itemOf(added.item);
  items_.insert(items_.begin() + slot, item);
  // What no longer fits is on the next page.
  if (hasPages_ && items_.size() > static_cast<std::size_t>(capacity_)) {
    // For a slot at the end of a full page this is the new item itself; the local reference keeps
    // it alive for the signal.
    items_.back()->container_ = {};
    items_.pop_back();
  }
  placeItems();
  itemAdded(*this, static_cast<int>(slot), *item);
  resize(1);
}

void Container::on(const event::RemoveItem& removed) {
  if (removed.slot >= items_.size()) return debug("Container {} has no item {} to remove.", number_, removed.slot);
  // Holds the item beyond the erase, since the signal still hands it out.
  const Ref<Item> item = items_[removed.slot];
  items_.erase(items_.begin() + removed.slot);
  placeItems();
  item->container_ = {};
  itemRemoved(*this, removed.slot, *item);
  resize(-1);
}

void Container::on(const event::ContainerUpdateItem& update) {
  if (update.slot >= items_.size()) return debug("Container {} has no item {} to update.", number_, update.slot);
  Ref<Item> old = items_[update.slot];
  if (update.item && update.item->id == old->data().id) {
    // With the same id the object stays in its slot, so references to it remain good. After the
    // exchange, item is that object and old is what update returned. Neither slots nor size
    // change.
    const Ref<Item> item = std::exchange(old, old->update(*update.item));
    itemUpdated(*this, update.slot, item.get(), old.get());
    return;
  }
  // Another id replaces the object; no item at all removes the slot, and the signal then carries
  // null as the new one.
  const Ref<Item> item = update.item ? itemOf(*update.item) : nullptr;
  if (item)
    items_[update.slot] = item;
  else
    items_.erase(items_.begin() + update.slot);
  placeItems();
  old->container_ = {};
  itemUpdated(*this, update.slot, item.get(), old.get());
  if (!item) resize(-1);
}

}  // namespace qn
