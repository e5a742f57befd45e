#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/signal.h"

namespace qn {

namespace modulelib {
/// A controller, or its phase, has ended.
inline Signal<"owner ended"> ownerEnded;
}  // namespace modulelib

/// What other modules add to a hub, so that the hub need not know them: menu entries, option pages, special actions.
///
///     Registry<MenuEntry> menuEntries;                                      // in the hub
///     screen->menuEntries.add(phase(), "inspect", 40, {tr("Inspect"), f});  // in a module
///     for (const MenuEntry& entry : menuEntries.entries()) ...              // in the hub, when it needs them
///
/// An entry ends with its owner. For a controller or its phase(), `changed` is raised at once; for any other owner the
/// entry is just no longer returned.
template <class Entry>
class Registry {
 public:
  Registry() {
    const CodeOwnerScope nobody(nullptr);
    connect(life_.get(), modulelib::ownerEnded, [this] {
      if (std::erase_if(rows_, [](const Row& row) { return !row.owner; })) changed();
    });
  }
  Registry(const Registry&) = delete;
  Registry& operator=(const Registry&) = delete;
  ~Registry() { life_->destroy(); }

  /// It takes the place of an entry of the same id.
  void add(Object* owner, std::string id, int order, Entry entry) {
    if (!owner) throw std::logic_error("the entry " + id + " has no owner");
    std::erase_if(rows_, [&](const Row& row) { return row.id == id || !row.owner; });
    const auto place = std::ranges::upper_bound(rows_, order, {}, &Row::order);
    rows_.insert(place, {owner, std::move(id), order, std::move(entry)});
    changed();
  }
  void remove(std::string_view id) {
    if (std::erase_if(rows_, [&](const Row& row) { return row.id == id; })) changed();
  }

  /// By rising order, equals as they were added. A copy: an entry may add and remove others while they are walked.
  std::vector<Entry> entries() const {
    std::vector<Entry> all;
    for (const Row& row : rows_)
      if (row.owner) all.push_back(row.entry);
    return all;
  }
  std::optional<Entry> find(std::string_view id) const {
    for (const Row& row : rows_)
      if (row.owner && row.id == id) return row.entry;
    return std::nullopt;
  }

  Signal<"onChange"> changed;

 private:
  struct Row {
    Weak<Object> owner;
    std::string id;
    int order;
    Entry entry;
  };
  std::vector<Row> rows_;
  Ref<Object> life_ = make<Object>();
};

}  // namespace qn
