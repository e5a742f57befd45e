/*
 * Keeps the parties of players in one list, from the invitation that creates a party to the
 * departure that ends it. The requests of a leader find his party through ledBy, change it, tell
 * those concerned and end in settle, which drops parties without a purpose and then refreshes
 * marks and member lists for all players. Members are ordered: the first is the leader, so erasing
 * him hands the lead to the next. Because leader() reads the first member, no party may stay empty
 * once a request is done, and settle sees to that.
 */
#include "practice/topics/parties.h"

namespace qn::practice {
namespace {

constexpr int kSharesWithin = 30;  // squares

bool has(const std::vector<std::uint32_t>& ids, std::uint32_t id) { return std::ranges::count(ids, id) > 0; }

// The member ids last sent to this player, by which sendMembers knows whether there is news.
struct ToldMembers {
  std::vector<std::uint32_t> ids;
};

}  // namespace

void Parties::start() {
  hear(&Parties::onInvite);
  hear(&Parties::onRevoke);
  hear(&Parties::onJoin);
  hear(&Parties::onPassLead);
  hear(&Parties::onShare);
  hear(&Parties::onLeave);
  game().describingCreature.add([this](Player& viewer, Creature& seen, CreatureData& data) {
    // Written only when there is a shield to show, so that a value already in data survives.
    if (const Shield shield = shieldOf(seen, viewer); shield != Shield::None) data.shield = shield;
  });
}

void Parties::login(Player& player) {
  // A new session has been told nothing yet, so the old list must not suppress the first message.
  player.state<ToldMembers>() = {};
  sendMembers(player);
}

void Parties::logout(Player& player) {
  // Without parties there is nothing to leave, and settle would go through all players for
  // nothing.
  if (parties_.empty()) return;
  withdrawInvitationsOf(player);
  onLeave(player, {});
}

const Party* Parties::partyOf(const Creature& player) const {
  const auto found =
      std::ranges::find_if(parties_, [&](const Party& party) { return has(party.members, player.id()); });
  return found == parties_.end() ? nullptr : &*found;
}

std::vector<Player*> Parties::sharersWith(Player& killer) const {
  // The killer comes first and is not tested for distance or health; the others must be alive and
  // within 30 squares of him, not of the leader.
  std::vector<Player*> sharers{&killer};
  const Party* party = partyOf(killer);
  if (!party || !party->sharesExperience) return sharers;
  for (const Ref<Player>& player : game().players())
    if (player != &killer && player->health() > 0 && has(party->members, player->id()) &&
        isWithin(player->position(), killer.position(), kSharesWithin))
      sharers.push_back(player.get());
  return sharers;
}

Player& Parties::playerOf(std::uint32_t id) const {
  Creature* creature = game().creature(id);
  if (!creature || !creature->player()) throw Refusal("There is no such player.");
  return *creature->player();
}

Party& Parties::ledBy(const Player& player) {
  // A member who does not lead is refused in the same way as one without a party.
  const auto found = std::ranges::find(parties_, player.id(), &Party::leader);
  if (found == parties_.end()) throw Refusal(player.name() + " leads no party.");
  return *found;
}

// Requests

void Parties::onInvite(Player& player, const request::InviteToParty& invite) {
  Player& guest = playerOf(invite.creature);
  if (&guest == &player) throw Refusal("That is not possible.");
  if (partyOf(guest)) throw Refusal(guest.name() + " is already in a party.");
  // The new party has one member and no invitation yet, a state that settle would remove, so the
  // guest must be added before it runs. If the player is a mere member elsewhere, nothing is
  // created and ledBy refuses.
  if (!partyOf(player)) parties_.push_back({.members = {player.id()}});
  Party& party = ledBy(player);
  if (has(party.invited, guest.id())) return;
  party.invited.push_back(guest.id());
  player.tell(MessageMode::Look, guest.name() + " has been invited.");
  guest.tell(MessageMode::PartyManagement, player.name() + " has invited you to a party.");
  settle();
}

void Parties::onRevoke(Player& player, const request::RevokePartyInvitation& revoke) {
  Player& guest = playerOf(revoke.creature);
  // Taking back the last invitation of a leader who is alone makes settle disband his party.
  if (std::erase(ledBy(player).invited, guest.id()) == 0) return;
  player.tell(MessageMode::Look, "The invitation of " + guest.name() + " has been revoked.");
  guest.tell(MessageMode::Look, player.name() + " has revoked the invitation.");
  settle();
}

void Parties::onJoin(Player& player, const request::JoinParty& join) {
  // The request names the leader. Once the lead has passed, joining by the former leader's id is
  // refused.
  Party& party = ledBy(playerOf(join.creature));
  if (!has(party.invited, player.id())) throw Refusal("You are not invited.");
  if (partyOf(player)) throw Refusal("You are already in a party.");
  // Joining one party gives up the invitations of all others, which may leave a lone leader for
  // settle to disband.
  withdrawInvitationsOf(player);
  party.members.push_back(player.id());
  announce(party, player.name() + " has joined the party.");
  settle();
}

void Parties::onPassLead(Player& player, const request::PassPartyLeadership& pass) {
  Party& party = ledBy(player);
  const auto heir = std::ranges::find(party.members, pass.creature);
  if (heir == party.members.end()) throw Refusal("Only a member can lead the party.");
  // The two change places and the rest keep theirs: with members 7, 9, 12, passing to 12 gives 12,
  // 9, 7. Open invitations stay with the party and so pass to the new leader.
  std::iter_swap(party.members.begin(), heir);
  announce(party, playerOf(party.leader()).name() + " is now the leader of the party.");
  settle();
}

void Parties::onShare(Player& player, const request::SharePartyExperience& share) {
  Party& party = ledBy(player);
  party.sharesExperience = share.on;
  announce(party, share.on ? "Experience is now shared." : "Experience is no longer shared.");
  settle();
}

void Parties::onLeave(Player& player, const request::LeaveParty&) {
  for (Party& party : parties_) {
    if (!has(party.members, player.id())) continue;
    // Announced before the erasure, so that the one who leaves is still among those told.
    announce(party, player.name() + " has left the party.");
    std::erase(party.members, player.id());
  }
  settle();
}

void Parties::withdrawInvitationsOf(const Player& player) {
  for (Party& party : parties_) std::erase(party.invited, player.id());
}

// What players are told

Shield Parties::shieldOf(const Creature& seen, const Player& viewer) const {
  const Party *own = partyOf(viewer), *other = partyOf(seen);
  // Both pointers lead into the same list, so equal addresses mean the same party.
  if (own && own == other) {
    if (seen.id() == own->leader()) return own->sharesExperience ? Shield::YellowSharedExp : Shield::Yellow;
    return own->sharesExperience ? Shield::BlueSharedExp : Shield::Blue;
  }
  if (other && other->leader() == seen.id() && has(other->invited, viewer.id())) return Shield::WhiteYellow;
  if (own && own->leader() == viewer.id() && has(own->invited, seen.id())) return Shield::WhiteBlue;
  return Shield::None;
}

void Parties::announce(const Party& party, const std::string& text) const {
  for (const Ref<Player>& player : game().players())
    if (has(party.members, player->id())) player->tell(MessageMode::Look, text);
}

void Parties::settle() {
  // Must come before the loop, since both shields and member lists are derived from the parties
  // that remain.
  parties_.remove_if(
      [](const Party& party) { return party.members.empty() || (party.members.size() == 1 && party.invited.empty()); });
  for (const Ref<Player>& player : game().players()) {
    game().marksChanged(*player);
    sendMembers(*player);
  }
}

void Parties::sendMembers(Player& player) const {
  const Party* party = partyOf(player);
  const std::vector<std::uint32_t> members = party ? party->members : std::vector<std::uint32_t>();
  // The exchange stores the new list and returns the old one, so a message goes out only on a
  // difference. One who has left gets an empty list.
  if (std::exchange(player.state<ToldMembers>().ids, members) != members)
    player.send(event::PartyMembersChange{members});
}

TOPIC(parties, Parties)

}  // namespace qn::practice
