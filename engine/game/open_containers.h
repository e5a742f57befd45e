#pragma once

#include <map>

#include "engine/game/container.h"

namespace qn {

/// The containers that are open, by their numbers.
class OpenContainers {
 public:
  Container* find(int number) const;
  std::vector<Container*> all() const;
  Item* findItem(std::uint16_t itemId, int subType, int tier) const;
  void clear() { containers_.clear(); }

  // The server's messages. One about a container that is not open is logged and ignored.

  void on(const event::ContainerOpen& open);
  void on(const event::ContainerClose& close);
  void on(const event::AddItem& added) { pass(added); }
  void on(const event::RemoveItem& removed) { pass(removed); }
  void on(const event::ContainerUpdateItem& update) { pass(update); }

 private:
  template <class Event>
  void pass(const Event& event) {
    if (const Ref<Container> container = known(event.container)) container->on(event);
  }
  Ref<Container> known(int number) const;

  std::map<int, Ref<Container>> containers_;
};

}  // namespace qn
