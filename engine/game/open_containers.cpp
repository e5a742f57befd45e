/*
 * Keeps the open containers under the server's numbers and applies its open and close messages; a
 * close for an unknown number is logged and skipped.
 */
#include "engine/game/open_containers.h"

#include "engine/base/log.h"

namespace qn {

Container* OpenContainers::find(int number) const {
  const auto found = containers_.find(number);
  return found == containers_.end() ? nullptr : found->second.get();
}

std::vector<Container*> OpenContainers::all() const {
  std::vector<Container*> all;
  for (const auto& [number, container] : containers_) all.push_back(container.get());
  return all;
}

Item* OpenContainers::findItem(std::uint16_t itemId, int subType, int tier) const {
  for (const auto& [number, container] : containers_)
    for (const Ref<Item>& item : container->items())
      if (item->isKind(itemId, subType) && item->tier() == tier) return item.get();
  return nullptr;
}

Ref<Container> OpenContainers::known(int number) const {
  Container* container = find(number);
  if (!container) debug("The server speaks of container {}, which is not open.", number);
  return container;
}

void OpenContainers::on(const event::ContainerOpen& open) {
  const Ref<Container> container = make<Container>(open);
  // For a new number, operator[] makes an empty entry, so previous is null. For a number in use,
  // the old container is replaced but held here until its items are taken over and opened has run.
  const Ref<Container> previous = std::exchange(containers_[open.container], container);
  if (previous) container->keepItems(*previous);
  container->opened(*container, previous.get());
}

void OpenContainers::on(const event::ContainerClose& close) {
  // Holding a Ref keeps the container alive past the erase, so closed can still be raised on it.
  const Ref<Container> container = known(close.container);
  if (!container) return;
  containers_.erase(close.container);
  container->closed(*container);
}

}  // namespace qn
