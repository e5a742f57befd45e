/*
 * Finds and makes the states behind the templates of TopicStates. Saved data waits in kept_ until
 * add() reads it into a new state, and keptStates() lays the current states over it again.
 */
#include "practice/topic_states.h"

#include "engine/base/log.h"

namespace qn::practice {

// Compares the names' addresses: `==` may compare their text, which is the same for like-named private structs of two
// files.
void* TopicStates::find(std::type_index type) const {
  for (const Entry& entry : entries_)
    if (entry.type.name() == type.name()) return entry.state.get();
  return nullptr;
}

void* TopicStates::add(Entry entry) const {
  if (entry.keptAs) {
    const std::string name = entry.keptAs;
    for (const Entry& other : entries_)
      if (other.keptAs && other.keptAs == name) throw std::logic_error("two states are kept as " + name);
    if (const Value kept = kept_.get(name); !kept.isNone()) try {
        entry.read(entry.state.get(), kept);
      } catch (const std::exception& failure) {
        // Tries `name.broken`, then `name.broken.2` and so on, so that data set aside earlier is
        // not overwritten.
        std::string aside = name + ".broken";
        for (int number = 2; kept_.has(aside); ++number) aside = fmt::format("{}.broken.{}", name, number);
        error("What was kept as {} cannot be read and is set aside as {}: {}", name, aside, failure.what());
        kept_.set(aside, kept);
      }
  }
  // The vector may move its entries as it grows, but the state lies behind a shared_ptr, so
  // pointers to it stay good.
  return entries_.emplace_back(std::move(entry)).state.get();
}

Record TopicStates::keptStates() const {
  Record all = kept_;
  for (const Entry& entry : entries_)
    if (entry.keptAs) all.set(entry.keptAs, entry.write(entry.state.get()));
  return all;
}

}  // namespace qn::practice
