/*
 * Holds the records for adding, removing, editing and grouping friends, and for the events that
 * report them and their state. Friends are added by name but removed and edited by the id that the
 * AddVip event brings. Several fields exist only with certain features of the protocol, so the
 * same struct serves servers with and without them.
 */
#pragma once

#include "engine/protocol/records.h"

// The list of friends.

namespace qn::request {

struct AddVip {
  std::string name;
};
DESCRIBE(AddVip, name)

struct RemoveVip {
  std::uint32_t id = 0;
};
DESCRIBE(RemoveVip, id)

struct EditVip {
  std::uint32_t id = 0;
  When<Feature::GameAdditionalVipInfo, std::string> description;
  When<Feature::GameAdditionalVipInfo, std::uint8_t> icon;
  When<Feature::GameAdditionalVipInfo, bool> notify;
  // Names two features, one before its type and one after it, unlike the fields above. AddVip and
  // VipStateChange declare their groups the same way; keep the three alike.
  When<Feature::GameVipGroups, std::vector<std::uint8_t>, Feature::GameAdditionalVipInfo> groups;
};
DESCRIBE(EditVip, id, description, icon, notify, groups)

/// 1 creates a group, 2 renames it, 3 removes it.
struct EditVipGroup {
  std::uint8_t action = 0, groupId = 0;
  std::string name;
};
DESCRIBE(EditVipGroup, action, groupId, name)

}  // namespace qn::request

namespace qn::event {

struct AddVip {
  std::uint32_t id = 0;
  OneLine name;
  // Empty braces give the value 0, which is Offline.
  VipState state{};
  When<Feature::GameAdditionalVipInfo, std::string> description;
  When<Feature::GameAdditionalVipInfo, std::uint8_t> icon;
  When<Feature::GameAdditionalVipInfo, bool> notify;
  When<Feature::GameVipGroups, std::vector<std::uint8_t>, Feature::GameAdditionalVipInfo> groups;
};
DESCRIBE(AddVip, id, name, state, description, icon, notify, groups)

struct VipStateChange {
  std::uint32_t id = 0;
  VipState state{};
  When<Feature::GameVipGroups, std::vector<std::uint8_t>, Feature::GameAdditionalVipInfo> groups;
};
DESCRIBE(VipStateChange, id, state, groups)

struct VipGroup {
  std::uint8_t id = 0;
  std::string name;
  bool editable = false;
};
DESCRIBE(VipGroup, id, name, editable)

struct VipGroupChange {
  std::vector<VipGroup> groups;
  std::uint8_t groupsLeft = 0;
};
DESCRIBE(VipGroupChange, groups, groupsLeft)

}  // namespace qn::event
