// Each character's friends, with their details and groups for the clients that leave those to the server.

#include "engine/protocol/messages/vips.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

// Keeps for each player a map of friends by character id and up to five groups of his own beside
// the fixed ones. At login he gets the groups and then the friends in them; announce tells the
// others present who have him listed when he enters or leaves. Groups in a friend's details are
// plain ids, so the handlers that edit friends and groups drop those that do not stand for a
// group.
constexpr const char* kFixedGroups[] = {"Friends", "Enemies", "Trading partners"};  // their ids count from 1
constexpr std::size_t kMostOwnGroups = 5, kMostFriends = 100, kLongestText = 128;
enum GroupAction { Create = 1, Rename, Remove };

struct Friend {
  std::string description;
  std::uint8_t icon = 0;
  bool notify = false;
  std::vector<std::uint8_t> groups;
};
DESCRIBE(Friend, description, icon, notify, groups)

struct KnownFriends {
  static constexpr const char* kKeptAs = "friends";
  std::map<std::uint32_t, Friend> friends;
  std::map<std::uint8_t, std::string> ownGroups;

  // Ids 1 to 3 are the fixed groups; own groups get theirs from 4 on.
  bool hasGroup(std::uint8_t id) const { return (id >= 1 && id <= std::size(kFixedGroups)) || ownGroups.contains(id); }
};
DESCRIBE(KnownFriends, friends, ownGroups)

class Friends : public Topic {
  void start() override {
    hear(&Friends::onAdd);
    hear(&Friends::onRemove);
    hear(&Friends::onEdit);
    hear(&Friends::onEditGroup);
    game().entered.add([this](Creature& creature) {
      if (Player* player = creature.player()) announce(*player, VipState::Online);
    });
  }

  void login(Player& player) override { sendAll(player); }
  void logout(Player& player) override { announce(player, VipState::Offline); }

  void announce(Player& player, VipState state) {
    for (const Ref<Player>& other : game().players()) {
      const auto& friends = other->state<KnownFriends>().friends;
      const auto found = friends.find(player.id());
      if (found == friends.end()) continue;
      event::VipStateChange change{player.id(), state};
      // These are the groups that the receiver has put him in, not his own.
      change.groups = found->second.groups;
      other->send(change);
    }
  }

  void send(Player& player, std::uint32_t id, const Friend& details) {
    // A friend whose character cannot be found is passed over but stays in the map.
    const Character* character = game().characters().withId(id);
    if (!character) return;
    event::AddVip vip{id, character->name, game().creature(id) ? VipState::Online : VipState::Offline};
    vip.description = details.description;
    vip.icon = details.icon;
    vip.notify = details.notify;
    vip.groups = details.groups;
    player.send(vip);
  }

  void sendAll(Player& player) {
    const KnownFriends& known = player.state<KnownFriends>();
    if (player.dialect().has(Feature::GameVipGroups)) {
      // Says how many more groups he may make: with 2 of his own, 5 - 2 = 3.
      event::VipGroupChange change{{}, static_cast<std::uint8_t>(kMostOwnGroups - known.ownGroups.size())};
      for (const char* name : kFixedGroups)
        change.groups.push_back({static_cast<std::uint8_t>(change.groups.size() + 1), name, false});
      for (const auto& [id, name] : known.ownGroups) change.groups.push_back({id, name, true});
      player.send(change);
    }
    for (const auto& [id, details] : known.friends) send(player, id, details);
  }

  void onAdd(Player& player, const request::AddVip& add) {
    const Character* character = game().characters().named(add.name);
    auto& friends = player.state<KnownFriends>().friends;
    if (!character) throw Refusal("A player with this name does not exist.");
    if (character->id == player.id()) throw Refusal("You cannot add yourself.");
    if (friends.contains(character->id)) throw Refusal("This player is already in your list.");
    if (friends.size() >= kMostFriends) throw Refusal("Your list is full.");
    // Indexing creates the entry, so it has to come after the refusals.
    send(player, character->id, friends[character->id]);
  }

  void onRemove(Player& player, const request::RemoveVip& remove) {
    player.state<KnownFriends>().friends.erase(remove.id);
  }

  void onEdit(Player& player, const request::EditVip& edit) {
    KnownFriends& known = player.state<KnownFriends>();
    const auto found = known.friends.find(edit.id);
    if (found == known.friends.end() || !player.dialect().has(Feature::GameAdditionalVipInfo)) return;
    Friend& details = found->second;
    // An edit from a client without groups leaves the stored ones as they are.
    details = {edit.description->substr(0, kLongestText), *edit.icon, *edit.notify,
               player.dialect().has(Feature::GameVipGroups) ? *edit.groups : details.groups};
    std::erase_if(details.groups, [&](std::uint8_t id) { return !known.hasGroup(id); });
  }

  void onEditGroup(Player& player, const request::EditVipGroup& edit) {
    KnownFriends& known = player.state<KnownFriends>();
    std::uint8_t id = edit.groupId;
    if (edit.action == Create) {
      if (known.ownGroups.size() >= kMostOwnGroups) throw Refusal("You cannot have more groups.");
      // Takes the lowest free id: with 4 and 6 in use, the next is 5.
      for (id = 1; known.hasGroup(id);) ++id;
    } else if (!known.ownGroups.contains(id)) {
      // Fixed groups are not in ownGroups, so they can be neither renamed nor removed.
      throw Refusal("You cannot change this group.");
    }
    if (edit.action == Remove) {
      known.ownGroups.erase(id);
      // The freed id can go to the next group made, which would otherwise start with the old
      // members.
      for (auto& [friendId, details] : known.friends) std::erase(details.groups, id);
    } else {
      // Create and Rename meet here; a refused name leaves no half-made group, as the id is stored
      // only after this check.
      if (trim(edit.name).empty() || edit.name.size() > kLongestText) throw Refusal("A group cannot have this name.");
      known.ownGroups[id] = edit.name;
    }
    sendAll(player);
  }
};

}  // namespace

TOPIC(friends, Friends)

}  // namespace qn::practice
