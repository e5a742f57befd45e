// What each member of a party has looted, spent, dealt and healed since he joined, or since the leader's reset.

#include "engine/base/clock.h"
#include "practice/topics/hunt_reports.h"
#include "practice/topics/parties.h"
#include "rules/party_prices.h"

namespace qn::practice {
namespace {

constexpr int kBetweenReports = 1000;  // milliseconds

using Pieces = std::map<std::uint16_t, std::int64_t>;

/// Of a member. All members have the same beginning and prices, so that the lead may pass.
struct HuntShare {
  // In unix seconds, copied from the leader's share with each report.
  std::int64_t since = 0;  // 0: he is in no party
  PartyPrices prices = PartyPrices::Market;
  Pieces loot, supplies;
  std::uint64_t damage = 0, healing = 0;
  Value told;  // the last report, without its time
};

// Events add to the share of whoever caused them, and tick turns the shares into reports about
// once a second. The shares live in the players' states, while membership is asked of Parties each
// time, so nothing here has to follow joining and leaving.
class PartyHunts : public Topic {
  void start() override {
    hear(&PartyHunts::onReset);
    hear(&PartyHunts::onSwitchPrices);
    topic<HuntReports>().looted.add([this](Player& player, const Item& item) {
      // Loot counts the pieces of a stack, whereas a supply below counts one for each event.
      if (HuntShare* share = shareOf(&player)) share->loot[item.id()] += item.count();
    });
    topic<HuntReports>().spent.add([this](Player& player, const Item& item) {
      if (HuntShare* share = shareOf(&player)) ++share->supplies[item.id()];
    });
    game().hurt.add([this](const Hit& hit) {
      // Damage that a player does to himself is left out.
      if (HuntShare* share = shareOf(hit.source); share && hit.source != &hit.target) share->damage += hit.amount;
    });
    game().healed.add([this](const Hit& hit) {
      if (HuntShare* share = shareOf(hit.source)) share->healing += hit.amount;
    });
  }

  // Forgetting the last report makes the next one go out even if its figures are unchanged.
  void login(Player& player) override { player.state<HuntShare>().told = {}; }

  void tick() override {
    if (clockMillis() < nextReport_) return;
    nextReport_ = clockMillis() + kBetweenReports;
    for (const Ref<Player>& player : game().players())
      if (const Party* party = topic<Parties>().partyOf(*player))
        report(*player, *party);
      else if (std::exchange(player->state<HuntShare>(), {}).since != 0)
        player->send(event::PartyAnalyzer{});
  }

  // Null for a missing source, a creature that is no player, or a player without a party; the
  // handlers then count nothing.
  HuntShare* shareOf(Creature* creature) const {
    return creature && creature->player() && topic<Parties>().partyOf(*creature) ? &creature->state<HuntShare>()
                                                                                 : nullptr;
  }

  Player& member(std::uint32_t id) const { return needed(needed(game().creature(id)).player()); }

  // Coins have a fixed worth under either choice of prices: three pieces of 3035 make 300 gold.
  // For other things it is the mean market price, or else the highest price that a sale in
  // npcSales pays, which is 0 if there is none.
  std::int64_t worthOf(const Pieces& pieces, PartyPrices prices) const {
    static const std::map<std::uint16_t, std::uint32_t> kCoins{{3031, 1}, {3035, 100}, {3043, 10'000}};
    std::int64_t gold = 0;
    for (const auto& [id, count] : pieces) {
      const ThingType& type = needed(game().land().types().thingType(id));
      std::uint32_t paid = 0;
      for (const NpcSale& sale : type.npcSales()) paid = std::max(paid, sale.buyPrice);
      const std::uint32_t price = prices == PartyPrices::Market ? type.record().meanPrice : paid;
      gold += count * (kCoins.contains(id) ? kCoins.at(id) : price);
    }
    return gold;
  }

  void report(Player& player, const Party& party) const {
    HuntShare &leaders = member(party.leader()).state<HuntShare>(), &own = player.state<HuntShare>();
    // The party's time starts with the first report after its founding. A latecomer takes over the
    // same beginning, though his loot and damage count from his own joining.
    if (leaders.since == 0) leaders.since = unixTime();
    own.since = leaders.since;
    own.prices = leaders.prices;

    // The seconds stay 0 until after the comparison below. With the running time included, every
    // report would differ from the last and be sent.
    event::PartyAnalyzer report{0, party.leader(), static_cast<std::uint8_t>(own.prices), {}, {}};
    for (const std::uint32_t id : party.members) {
      const HuntShare& share = member(id).state<HuntShare>();
      report.members.push_back(
          {id, 1, worthOf(share.loot, own.prices), worthOf(share.supplies, own.prices), share.damage, share.healing});
      report.names.push_back({id, member(id).name()});
    }
    if (const Value now = toValue(report); std::exchange(own.told, now) == now) return;
    report.seconds = static_cast<std::uint32_t>(unixTime() - own.since);
    player.send(report);
  }

  const Party& ledBy(const Player& player) const {
    const Party* party = topic<Parties>().partyOf(player);
    if (!party || party->leader() != player.id()) throw Refusal("Only the leader of a party can do that.");
    return *party;
  }

  void onReset(Player& player, const request::ResetPartyAnalyzer&) {
    // Read before the shares are overwritten, since the leader's own is among them.
    const PartyPrices prices = player.state<HuntShare>().prices;
    for (const std::uint32_t id : ledBy(player).members) {
      // Replacing the whole share also empties told, so that the next round sends a full report
      // again.
      member(id).state<HuntShare>() = {.since = unixTime(), .prices = prices};
      member(id).send(event::PartyAnalyzer{});
    }
  }

  void onSwitchPrices(Player& player, const request::SwitchPartyAnalyzerPrices&) {
    // Called for its refusal alone: one who does not lead stops here.
    ledBy(player);
    PartyPrices& prices = player.state<HuntShare>().prices;
    // Changing the leader's share is enough, as report copies his prices to the others. The prices
    // are part of the report, so the change alone gets it sent.
    prices = prices == PartyPrices::Market ? PartyPrices::Leader : PartyPrices::Market;
  }

  std::int64_t nextReport_ = 0;
};

}  // namespace

TOPIC(party_hunts, PartyHunts)

}  // namespace qn::practice
