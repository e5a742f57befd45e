#pragma once

#include <memory>

#include "engine/protocol/messages/vips.h"

namespace qn::game_viplist {

struct Friend {
  std::uint32_t playerId = 0;
  std::string playerName;
  VipState vipState{};
  std::string vipDesc;
  int icon = 0;
  bool hasNotify = false;
  std::vector<std::uint8_t> vipGroups;

  bool isIn(std::uint8_t group) const { return std::ranges::find(vipGroups, group) != vipGroups.end(); }
};
DESCRIBE(Friend, playerId, playerName, vipState, vipDesc, icon, hasNotify, vipGroups)

enum class SortKey { Name, Type, Status };
/// "name", "type" and "status", or "byName", "byType" and "byState".
std::optional<SortKey> sortKeyNamed(std::string_view name);

/// A line of the window: a friend, or the heading of a group. Those without a group have one with the id 0.
struct Row {
  std::shared_ptr<const Friend> entry;
  std::shared_ptr<const event::VipGroup> group;  // none in the flat view
};

/// The player's friends, always in their order.
class FriendList {
 public:
  /// The first key on which two differ decides, then their names. Without any key they stand as they came.
  void sortBy(std::vector<SortKey> keys);
  /// In place of the one of this id.
  void put(Friend entry);
  void remove(std::uint32_t id);
  void clear() { all_.clear(); }

  const Friend* find(std::uint32_t id) const;
  /// Whatever the case.
  const Friend* findByName(std::string_view name) const;
  std::vector<Friend> inGroup(std::optional<std::uint8_t> group) const;

  std::vector<Row> flatRows(bool withOffline) const;
  /// Groups by their names, then those who have none. A group that shows nobody is left out.
  std::vector<Row> groupedRows(std::vector<event::VipGroup> groups, bool withOffline) const;

 private:
  struct Entry {
    std::shared_ptr<const Friend> data;
    std::string lowerName;
  };
  bool isBefore(const Entry& a, const Entry& b) const;

  std::vector<Entry> all_;
  std::vector<SortKey> keys_;
};

}  // namespace qn::game_viplist
