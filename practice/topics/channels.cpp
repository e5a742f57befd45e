// Channels that all can join, the parties' one, and those that players open for their guests.

#include <set>

#include "practice/topic.h"
#include "practice/topics/parties.h"
#include "practice/topics/report_queue.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kOwnChannel = 0xFFFF;  // as its owner knows it
constexpr std::uint16_t kPartyChannel = 1;     // one room, in which each party hears only itself
constexpr std::uint16_t kFirstOwnedId = 1000;
// Clients of those versions know the help channel by the other number; idFor makes the change.
constexpr std::uint16_t kHelp = 9, kHelpOfOld = 8;  // in versions up to 8.10
constexpr int kLastOfOld = 810;

struct Room {
  std::uint16_t id;
  std::string name;
  std::uint32_t owner = 0;  // none: it is for all
  // Guests may come in, members are inside. An invitation makes a guest only, and he becomes a
  // member when he joins.
  std::set<std::uint32_t> guests = {}, members = {};

  // The same room has different numbers for different players: its owner sees 0xFFFF, his guests
  // see 1000 or above. What is sent to a player needs the number he knows, and roomOf looks up
  // requests by it.
  std::uint16_t idFor(const Player& player) const {
    if (id == kHelp && player.dialect().version <= kLastOfOld) return kHelpOfOld;
    return owner == player.id() ? kOwnChannel : id;
  }
};

class Channels : public Topic {
  void start() override {
    hear(&Channels::onList);
    hear(&Channels::onJoin);
    hear(&Channels::onLeave);
    hear(&Channels::onOpenPrivate);
    hear(&Channels::onOpenOwn);
    hear(&Channels::onInvite);
    hear(&Channels::onExclude);
    game().saying.add([this](Player& player, const Words& words) { return say(player, words); });
  }

  // A client that comes back has no tabs.
  void login(Player& player) override { logout(player); }
  void logout(Player& player) override {
    // He leaves the rooms first, so the closing of his own room below is sent just to those still
    // in it. The pointer to that room is not used after the erase.
    for (Room& room : rooms_) leave(player, room);
    if (const Room* own = roomOf(player, kOwnChannel)) {
      forMembers(*own, player, [&](Player& member) { member.send(event::CloseChannel{own->id}); });
      std::erase_if(rooms_, [&](const Room& room) { return room.owner == player.id(); });
    }
  }

  void onList(Player& player, const request::RequestChannelList&) {
    event::ChannelList list{{{kOwnChannel, "Private Chat Channel"}}};
    if (player.isGameMaster()) list.channels.push_back({kReportsChannel, "Rule Violations"});
    // His own room is left out, as the entry at the top already stands for it, whether it is open
    // or not.
    for (const Room& room : rooms_)
      if (admits(room, player) && room.owner != player.id()) list.channels.push_back({room.idFor(player), room.name});
    player.send(list);
  }

  void onJoin(Player& player, const request::JoinChannel& request) {
    Room* room = roomOf(player, request.channelId);
    if (!room || !admits(*room, player)) throw Refusal("You cannot join this channel.");
    // Sent to a member too, so that he can open a tab again without being announced a second time.
    player.send(event::OpenChannel{request.channelId, room->name});
    if (room->members.contains(player.id())) return;
    // Announced before he is inserted, so the others hear of it and he does not.
    announce(*room, player, ChannelChange::Join);
    room->members.insert(player.id());
  }

  void onLeave(Player& player, const request::LeaveChannel& request) {
    if (Room* room = roomOf(player, request.channelId)) leave(player, *room);
  }

  void onOpenPrivate(Player& player, const request::OpenPrivateChannel& request) {
    const Character* partner = game().characters().named(request.name);
    if (!partner) throw Refusal("A player with this name does not exist.");
    // Answers with the name as the character bears it, not as it was typed.
    player.send(event::OpenPrivateChannel{partner->name});
  }

  void onOpenOwn(Player& player, const request::OpenOwnChannel&) {
    if (!roomOf(player, kOwnChannel)) {
      // Takes the lowest free number from 1000 on: with 1000 and 1002 in use, the new room gets
      // 1001. The owner is a member from the start and needs no join.
      std::uint16_t id = kFirstOwnedId;
      while (std::ranges::find(rooms_, id, &Room::id) != rooms_.end()) ++id;
      rooms_.push_back({id, player.name() + "'s Channel", player.id(), {}, {player.id()}});
    }
    player.send(event::OpenOwnPrivateChannel{kOwnChannel, ownRoom(player).name});
  }

  void onInvite(Player& player, const request::InviteToOwnChannel& request) {
    Room& room = ownRoom(player);
    Player& guest = otherPlayer(player, request.name);
    // A guest who is invited already is not told again, and neither are the members.
    if (!room.guests.insert(guest.id()).second) return;
    guest.tell(MessageMode::Look, player.name() + " invites you to a private chat channel.");
    announce(room, guest, ChannelChange::Invite);
  }

  void onExclude(Player& player, const request::ExcludeFromOwnChannel& request) {
    Room& room = ownRoom(player);
    Player& guest = otherPlayer(player, request.name);
    if (!room.guests.erase(guest.id())) throw Refusal(guest.name() + " is not invited.");
    // The plain id is right here, since an excluded guest is never the owner. He is out of the
    // members before the announcement, so he gets the closing of the tab and not the news.
    if (room.members.erase(guest.id())) guest.send(event::CloseChannel{room.id});
    announce(room, guest, ChannelChange::Exclude);
  }

  bool say(Player& player, const Words& words) {
    const bool isRed = words.mode == MessageMode::GamemasterChannel;
    // Other modes are not for a channel and are left to whoever else hears the saying.
    if (words.mode != MessageMode::Channel && !isRed) return false;
    if (isRed) requireGameMaster(player);
    const Room* room = roomOf(player, words.channel);
    // Being a member is not enough: somebody who has left his party is still a member of the party
    // room, and admits is what stops him there.
    if (!room || !room->members.contains(player.id()) || !admits(*room, player))
      throw Refusal("You are not in this channel.");
    forMembers(*room, player, [&](Player& member) {
      // The speaker is among the members and gets his own words back this way. Each gets them
      // under the number by which he knows the room.
      member.send(event::Talk{player.name(), player.level(), words.mode, words.text, room->idFor(member), {}});
    });
    return true;
  }

  void leave(const Player& player, Room& room) {
    // Does nothing for somebody who is not inside, so logout can call it for each room.
    if (room.members.erase(player.id())) announce(room, player, ChannelChange::Leave);
  }
  void announce(const Room& room, const Player& about, ChannelChange change) {
    forMembers(room, about, [&](Player& member) {
      member.send(event::ChannelEvent{room.idFor(member), about.name(), change});
    });
  }
  void forMembers(const Room& room, const Player& source, const std::function<void(Player&)>& deed) {
    // Goes through the players in the game and not through the ids, so a member who is away is
    // passed over. In the party room the source decides whose party hears it.
    for (const Ref<Player>& player : game().players())
      if (room.members.contains(player->id()) && (room.id != kPartyChannel || partyOf(*player) == partyOf(source)))
        deed(*player);
  }

  const Party* partyOf(const Player& player) { return topic<Parties>().partyOf(player); }
  bool admits(const Room& room, const Player& player) {
    // The party room goes by the party alone. For the others, no owner means open to all, and an
    // owned room takes its owner and his guests.
    if (room.id == kPartyChannel) return partyOf(player) != nullptr;
    return !room.owner || room.owner == player.id() || room.guests.contains(player.id());
  }

  // The pointer leads into rooms_ and holds only until a room is added or erased.
  Room* roomOf(const Player& player, std::uint16_t id) {
    const auto found = std::ranges::find(rooms_, id, [&](const Room& room) { return room.idFor(player); });
    return found == rooms_.end() ? nullptr : &*found;
  }
  Room& ownRoom(const Player& player) {
    Room* room = roomOf(player, kOwnChannel);
    if (!room) throw Refusal("You have no private chat channel.");
    return *room;
  }
  Player& otherPlayer(const Player& asker, std::string_view name) const {
    // Finds players who are in the game now, and refuses the asker himself, so an owner can
    // neither invite nor exclude himself.
    Player* other = game().playerNamed(name);
    if (!other || other == &asker) throw Refusal("Nobody else of that name is in the game.");
    return *other;
  }

  // The ids of these rooms have to stay below kFirstOwnedId, from which the players' own rooms are
  // numbered. They have no owner, so logout does not erase them.
  std::vector<Room> rooms_ = {{kPartyChannel, "Party"}, {4, "World Chat"}, {5, "Trade"},
                              {6, "Hunting Parties"},   {kHelp, "Help"},   {100, "Tavern Tales"}};
};

}  // namespace

TOPIC(channels, Channels)

}  // namespace qn::practice
