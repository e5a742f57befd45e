#pragma once

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/translation_marker.h"
#include "engine/game/creature.h"
#include "engine/protocol/messages/party.h"
#include "modules/game_analyser/analyser.h"
#include "rules/party_prices.h"

namespace qn::game_analyser {

/// Whether the character wears one of the three shields by which the analysers know a leader.
bool isLeaderParty();

/// The party's hunt as the server reports it. Between its reports, members are known by their shields. The figures stay
/// when the party ends, until another begins.
class PartyHuntAnalyser : public Analyser {
  OBJECT(PartyHuntAnalyser)
 public:
  explicit PartyHuntAnalyser(Object& module)
      : Analyser(module, {"partyHuntAnalyser", "styles/partyhunt", N_("Party Hunt")}) {}

  void clear() override;
  void carry(CarriedFigures& figures) override { figures(members_, leaderID_, lootType_, endedAt_); }
  bool showMenu(std::optional<Point> at) override;

  void onPartyAnalyzer(const event::PartyAnalyzer& report);
  void onShieldChange(const Creature& creature, Shield shield);
  /// Looks at the shields around: at once, or half a second after the last look.
  void scheduleUpdate();
  /// For the leader: the server starts the party's session anew.
  void requestReset();

  PartyPrices lootType() const { return lootType_; }
  void clipboardData();
  void lootSplitter();

 protected:
  void refresh() override;
  void fillMenu(Menu& menu) override;

 private:
  struct Member {
    std::string name;
    event::PartyMember figures;
  };

  bool meansReset() const;
  void performUpdate();
  std::vector<const Member*> leaderFirst() const;
  event::PartyMember totals() const;
  std::int64_t sessionEnd() const { return endedAt_ ? endedAt_ : unixTime(); }
  std::string partyText() const;

  std::map<std::uint32_t, Member> members_;
  std::uint32_t leaderID_ = 0;
  PartyPrices lootType_ = PartyPrices::Market;
  std::int64_t resetExpectedUntil_ = 0, dataIsRecentUntil_ = 0, nextUpdate_ = 0;  // of the millisecond clock
  std::int64_t endedAt_ = 0;  // when the character left the party or it ended, in seconds since 1970; 0: it has not
  bool isUpdateScheduled_ = false;
};

}  // namespace qn::game_analyser
