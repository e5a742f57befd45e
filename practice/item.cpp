/*
 * Items form a tree: a container owns its contents through references, and each of these points
 * back to its holder without owning it. Adding and removing change both sides together, and
 * saving, restoring, weight and depth walk down the tree by recursion.
 */
#include "practice/item.h"

#include <algorithm>

#include "engine/base/log.h"

namespace qn::practice {

// A count of 0, as saved for what does not stack, becomes 1, and 250 becomes 100.
Item::Item(Ref<ThingType> type, int count) : type_(std::move(type)), count_(std::clamp(count, 1, kFullStack)) {}

Item::~Item() {
  // Contents may outlive their container through other references and must not point to it then.
  for (const Ref<Item>& item : contents_) item->holder_ = nullptr;
}

Ref<Item> Item::restore(const ThingTypes& types, const KeptItem& kept) {
  const Ref<ThingType> type = types.thingType(kept.id);
  if (!type) {
    warning("There is no item {} any more.", kept.id);
    return nullptr;
  }
  const auto item = Ref<Item>(new Item(type, kept.count));
  item->text = kept.text;
  if (kept.topics) item->restoreStates(*kept.topics);
  // An unknown item is left out along with all that it held; its neighbours stay in their order.
  for (const KeptItem& inside : kept.contents)
    if (const Ref<Item> restored = restore(types, inside)) item->add(restored);
  return item;
}

KeptItem Item::kept() const {
  KeptItem kept{id(), static_cast<std::uint16_t>(isStackable() ? count_ : 0), text, {}};
  if (Record states = keptStates(); !states.isEmpty()) kept.topics = std::move(states);
  for (const Ref<Item>& item : contents_) kept.contents.push_back(item->kept());
  return kept;
}

std::uint32_t Item::weight() const {
  std::uint32_t weight = type_->record().weight * static_cast<std::uint32_t>(isStackable() ? count_ : 1);
  for (const Ref<Item>& item : contents_) weight += item->weight();
  return weight;
}

// The item must have been removed from its former holder before, as this does not do it.
void Item::add(const Ref<Item>& item, bool inFront) {
  item->holder_ = this;
  contents_.insert(inFront ? contents_.begin() : contents_.end(), item);
}

void Item::remove(const Item& item) {
  const auto found = std::ranges::find(contents_, &item, &Ref<Item>::get);
  if (found == contents_.end()) return;
  (*found)->holder_ = nullptr;
  // Comes last, since it may drop the final reference and destroy the item.
  contents_.erase(found);
}

bool Item::holds(const Item& item) const {
  for (const Item* each = &item; each; each = each->holder_)
    if (each == this) return true;
  return false;
}

// A plain item gives 0, an empty bag 1, and a bag within a bag 2.
int Item::depth() const {
  int deepest = 0;
  for (const Ref<Item>& item : contents_) deepest = std::max(deepest, item->depth());
  return isContainer() ? deepest + 1 : 0;
}

}  // namespace qn::practice
