#pragma once

#include <list>

#include "engine/protocol/messages/party.h"
#include "practice/topic.h"

namespace qn::practice {

/// Players by their ids, all of them in the game.
struct Party {
  std::vector<std::uint32_t> members;  // the leader first
  std::vector<std::uint32_t> invited;
  bool sharesExperience = false;

  std::uint32_t leader() const { return members.front(); }
};

/// Who hunts with whom, and the shields by which players see it. A party begins with its first invitation, and ends
/// when its leader is alone and waits for nobody.
class Parties : public Topic {
 public:
  /// None for one who is in no party, or only invited.
  const Party* partyOf(const Creature& player) const;
  /// Among whom the experience for his kill is divided: himself, and in a party that shares it those near him.
  std::vector<Player*> sharersWith(Player& killer) const;

 private:
  void start() override;
  void login(Player& player) override;
  void logout(Player& player) override;

  void onInvite(Player& player, const request::InviteToParty& invite);
  void onRevoke(Player& player, const request::RevokePartyInvitation& revoke);
  void onJoin(Player& player, const request::JoinParty& join);
  void onPassLead(Player& player, const request::PassPartyLeadership& pass);
  void onShare(Player& player, const request::SharePartyExperience& share);
  void onLeave(Player& player, const request::LeaveParty&);

  // These throw a Refusal.
  Player& playerOf(std::uint32_t id) const;
  Party& ledBy(const Player& player);

  Shield shieldOf(const Creature& seen, const Player& viewer) const;
  void announce(const Party& party, const std::string& text) const;
  void withdrawInvitationsOf(const Player& player);
  /// Disbands the parties that have no reason to exist any more, and sends everybody the new state.
  void settle();
  void sendMembers(Player& player) const;

  std::list<Party> parties_;
};

}  // namespace qn::practice
