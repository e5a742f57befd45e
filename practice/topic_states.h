#pragma once

#include <typeindex>

#include "engine/base/convert.h"

namespace qn::practice {

/// The topics' data about a creature, an item or the world: one struct of each type, which ends with its holder. A
/// described struct with a `kKeptAs` name is saved under that name:
///
///     struct Friends {
///       static constexpr const char* kKeptAs = "friends";
///       std::vector<std::uint32_t> ids;
///     };
///     DESCRIBE(Friends, ids)
///
///     player.state<Friends>().ids.push_back(id);
class TopicStates {
 public:
  /// Made when it is first asked for.
  template <class T>
  T& state() {
    void* found = find(typeid(T));
    return *static_cast<T*>(found ? found : add(entryFor<T>()));
  }
  /// None when there has never been one.
  template <class T>
  const T* findState() const {
    if (const void* found = find(typeid(T))) return static_cast<const T*>(found);
    if constexpr (isKept<T>)
      if (kept_.has(T::kKeptAs)) return static_cast<const T*>(add(entryFor<T>()));
    return nullptr;
  }

  /// As files keep them. What no topic has asked for stays as it was read.
  Record keptStates() const;
  void restoreStates(Record kept) { kept_ = std::move(kept); }

 private:
  template <class T>
  static constexpr bool isKept = requires {
    T::kKeptAs;
  };

  struct Entry {
    std::type_index type;
    std::shared_ptr<void> state;
    const char* keptAs = nullptr;
    Value (*write)(const void* state) = nullptr;
    void (*read)(void* state, const Value& kept) = nullptr;
  };
  template <class T>
  static Entry entryFor() {
    if constexpr (isKept<T>)
      return {typeid(T), std::make_shared<T>(), T::kKeptAs, &detail::getField<T>, &detail::setField<T>};
    else
      return {typeid(T), std::make_shared<T>()};
  }
  void* find(std::type_index type) const;
  void* add(Entry entry) const;

  // A kept state is read when its type becomes known.
  mutable std::vector<Entry> entries_;
  mutable Record kept_;
};

}  // namespace qn::practice
