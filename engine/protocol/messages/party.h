/*
 * Handles membership of a party and the figures of its analyser. Requests about a person name a
 * creature by its number; those about the party as a whole carry a switch or nothing.
 * PartyAnalyzer delivers the figures and the names in two lists that are joined by memberId.
 */
#pragma once

#include "engine/protocol/records.h"

// The party and its analyser.

namespace qn::request {

struct InviteToParty {
  std::uint32_t creature = 0;
};
DESCRIBE(InviteToParty, creature)

struct JoinParty {
  std::uint32_t creature = 0;  // the leader who invited
};
DESCRIBE(JoinParty, creature)

struct RevokePartyInvitation {
  std::uint32_t creature = 0;
};
DESCRIBE(RevokePartyInvitation, creature)

struct PassPartyLeadership {
  std::uint32_t creature = 0;
};
DESCRIBE(PassPartyLeadership, creature)

struct SharePartyExperience {
  bool on = false;
};
DESCRIBE(SharePartyExperience, on)

struct LeaveParty {};
DESCRIBE(LeaveParty)

struct ResetPartyAnalyzer {};
DESCRIBE(ResetPartyAnalyzer)

struct SwitchPartyAnalyzerPrices {};
DESCRIBE(SwitchPartyAnalyzerPrices)

}  // namespace qn::request

namespace qn::event {

struct PartyMembersChange {
  // Nothing marks who joined or left; that shows only by comparison with the former list.
  std::vector<std::uint32_t> members;
};
DESCRIBE(PartyMembersChange, members)

struct PartyMember {
  std::uint32_t memberId = 0;
  std::uint8_t highlight = 0;
  // Signed, so that a balance can fall below zero: loot 500 less supplies 800 is -300. The
  // unsigned damage and healing would wrap around in such a subtraction.
  std::int64_t loot = 0, supplies = 0;
  std::uint64_t damage = 0, healing = 0;
};
DESCRIBE(PartyMember, memberId, highlight, loot, supplies, damage, healing)

struct PartyMemberName {
  std::uint32_t memberId = 0;
  OneLine memberName;
};
DESCRIBE(PartyMemberName, memberId, memberName)

struct PartyAnalyzer {
  std::uint32_t seconds = 0, leaderId = 0;
  std::uint8_t priceType = 0;
  std::vector<PartyMember> members;
  // Match by memberId rather than by index, since nothing here promises the order or length of
  // members.
  std::vector<PartyMemberName> names;
};
DESCRIBE(PartyAnalyzer, seconds, leaderId, priceType, members, names)

}  // namespace qn::event
