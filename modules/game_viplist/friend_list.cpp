/*
 * Keeps the friends sorted and turns them into rows for the window. sortBy() sets the keys and
 * sorts once; after that put() inserts each friend at his place, which works only while the list
 * stays sorted by those keys. The row builders just walk the list, so rows inherit its order. Each
 * entry carries its name in lower case, which serves both the sorting and the search by name.
 */
#include "modules/game_viplist/friend_list.h"

#include <bitset>

namespace qn::game_viplist {

std::optional<SortKey> sortKeyNamed(std::string_view name) {
  if (name == "name" || name == "byName") return SortKey::Name;
  if (name == "type" || name == "byType") return SortKey::Type;
  if (name == "status" || name == "byState") return SortKey::Status;
  return std::nullopt;
}

bool FriendList::isBefore(const Entry& a, const Entry& b) const {
  for (SortKey key : keys_) {
    // The greater state comes first, and likewise the greater icon below.
    if (key == SortKey::Status && a.data->vipState != b.data->vipState) return a.data->vipState > b.data->vipState;
    if (key == SortKey::Type && a.data->icon != b.data->icon) return a.data->icon > b.data->icon;
    // Leaves the loop, as the comparison of names at the end decides. Equal names let the later
    // keys have their say.
    if (key == SortKey::Name && a.lowerName != b.lowerName) break;
  }
  return !keys_.empty() && a.lowerName < b.lowerName;
}

void FriendList::sortBy(std::vector<SortKey> keys) {
  keys_ = std::move(keys);
  // Without keys isBefore() is false for any pair, so the stable sort leaves the present order.
  std::ranges::stable_sort(all_, std::bind_front(&FriendList::isBefore, this));
}

void FriendList::put(Friend entry) {
  // Must be taken before the entry is moved from in the next line.
  std::string lowerName = toLower(entry.playerName);
  Entry added{std::make_shared<const Friend>(std::move(entry)), std::move(lowerName)};
  const auto old = std::ranges::find(all_, added.data->playerId, [](const Entry& each) { return each.data->playerId; });
  // Unsorted, a changed friend keeps his position. Sorted, he is taken out and inserted anew,
  // since his new state, icon or name may belong elsewhere.
  if (old != all_.end() && keys_.empty()) {
    *old = std::move(added);
    return;
  }
  if (old != all_.end()) all_.erase(old);
  // Before one whose name differs only in case
  const auto place =
      keys_.empty() ? all_.end() : std::ranges::lower_bound(all_, added, std::bind_front(&FriendList::isBefore, this));
  all_.insert(place, std::move(added));
}

void FriendList::remove(std::uint32_t id) {
  std::erase_if(all_, [id](const Entry& each) { return each.data->playerId == id; });
}

// The pointer is good only until this friend is replaced or removed; who needs him longer copies
// him.
const Friend* FriendList::find(std::uint32_t id) const {
  for (const Entry& each : all_)
    if (each.data->playerId == id) return each.data.get();
  return nullptr;
}

const Friend* FriendList::findByName(std::string_view name) const {
  const auto found = std::ranges::find(all_, toLower(name), &Entry::lowerName);
  return found == all_.end() ? nullptr : found->data.get();
}

std::vector<Friend> FriendList::inGroup(std::optional<std::uint8_t> group) const {
  std::vector<Friend> members;
  for (const Entry& each : all_)
    if (group ? each.data->isIn(*group) : each.data->vipGroups.empty()) members.push_back(*each.data);
  return members;
}

std::vector<Row> FriendList::flatRows(bool withOffline) const {
  std::vector<Row> rows;
  for (const Entry& each : all_)
    if (withOffline || each.data->vipState != VipState::Offline) rows.push_back({each.data});
  return rows;
}

std::vector<Row> FriendList::groupedRows(std::vector<event::VipGroup> groups, bool withOffline) const {
  std::ranges::stable_sort(groups, {}, &event::VipGroup::name);
  const std::vector<Row> shown = flatRows(withOffline);
  std::vector<Row> rows;
  // Pushes the heading first and takes it back if no member followed it.
  const auto addGroup = [&](event::VipGroup described, const auto& isMember) {
    const auto group = std::make_shared<const event::VipGroup>(std::move(described));
    rows.push_back({nullptr, group});
    for (const Row& row : shown)
      if (isMember(*row.entry)) rows.push_back({row.entry, group});
    if (!rows.back().entry) rows.pop_back();
  };
  // One bit for each value that a group id of one byte can have.
  std::bitset<256> known;
  for (const event::VipGroup& group : groups) {
    known.set(group.id);
    addGroup(group, [&](const Friend& entry) { return entry.isIn(group.id); });
  }
  // Also those whose groups are gone: nobody vanishes from the list.
  addGroup({}, [&](const Friend& entry) {
    // Also true for an empty list of groups. A friend in groups 3 and 5 has a row under each; if
    // only 5 is known, he stands under 5 alone.
    return std::ranges::none_of(entry.vipGroups, [&](int id) { return known[id]; });
  });
  return rows;
}

}  // namespace qn::game_viplist
