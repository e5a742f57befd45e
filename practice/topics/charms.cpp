// Charms are bought, bound and reset. In a fight they do nothing.

#include "rules/charms.h"

#include "practice/topics/bestiary.h"
#include "practice/topics/money.h"

namespace qn::practice {
namespace {

constexpr std::uint32_t kRemovalForEachLevel = 100, kResetPrice = 10'000;  // gold
constexpr std::uint32_t kEchoesOfTier[kCharmTiers] = {50, 100, 200};       // that a major charm gives

struct OwnedCharm {
  std::uint8_t tier = 0;
  std::uint16_t raceId = 0;
};
DESCRIBE(OwnedCharm, tier, raceId)

struct OwnedCharms {
  static constexpr const char* kKeptAs = "charms";
  std::vector<OwnedCharm> byId;
};
DESCRIBE(OwnedCharms, byId)

std::vector<OwnedCharm>& charmsOf(Player& player) {
  std::vector<OwnedCharm>& charms = player.state<OwnedCharms>().byId;
  charms.resize(charmTypes().size());
  return charms;
}

std::uint32_t removalPrice(const Player& player) { return player.level() * kRemovalForEachLevel; }

class Charms : public Topic {
  using enum ResourceType;

  void start() override {
    for (ResourceType kind : {CharmPoints, CharmPointsMaximum, MinorCharmEchoes, MinorCharmEchoesMaximum})
      money().keep(kind);
    hear(&Charms::onCategories);
    hear(&Charms::onBuy);
  }

  Money& money() const { return topic<Money>(); }

  std::vector<std::uint16_t> finishedRaces(const Player& player) const {
    std::vector<std::uint16_t> races;
    for (const Bestiary::Kind& kind : topic<Bestiary>().kinds())
      if (!kind.lore().boss && topic<Bestiary>().progressLevel(player, kind) == Bestiary::kCompleted)
        races.push_back(kind.id);
    return races;
  }

  void onCategories(Player& player, const request::RequestBestiaryCategories&) {
    event::CharmData data{static_cast<std::uint32_t>(money().balance(player, CharmPoints)), kResetPrice,
                          finishedRaces(player)};
    for (std::uint8_t id = 0; const OwnedCharm& charm : charmsOf(player)) {
      data.charms.push_back({.id = id,
                             .unlocked = charm.tier > 0,
                             .assigned = charm.raceId != 0,
                             .raceId = charm.raceId,
                             .removeCost = charm.raceId != 0 ? removalPrice(player) : 0,
                             .unlockPrice = charmType(id)->priceAfter(charm.tier),
                             .tier = charm.tier});
      ++id;
    }
    player.send(data);
  }

  void unlock(Player& player, const CharmType& type, OwnedCharm& charm) {
    const bool hasTiers = player.dialect().version >= kFirstWithCharmTiers;
    const bool isMajor = type.category == CharmCategory::Major;
    if (charm.tier >= (hasTiers ? kCharmTiers : 1)) throw Refusal("This charm is fully unlocked.");
    if (isMajor || !hasTiers)
      money().spend(player, CharmPoints, type.priceAfter(charm.tier), "You do not have enough charm points.");
    else
      money().spend(player, MinorCharmEchoes, type.priceAfter(charm.tier),
                    "You do not have enough minor charm echoes.");
    if (isMajor)
      for (ResourceType kind : {MinorCharmEchoes, MinorCharmEchoesMaximum})
        money().add(player, kind, kEchoesOfTier[charm.tier]);
    ++charm.tier;
  }

  void resetAll(Player& player) {
    money().pay(player, kResetPrice);
    charmsOf(player).clear();
    money().setBalance(player, CharmPoints, money().balance(player, CharmPointsMaximum));
    for (ResourceType kind : {MinorCharmEchoes, MinorCharmEchoesMaximum}) money().setBalance(player, kind, 0);
  }

  void act(Player& player, const request::BuyCharmRune& asked) {
    const auto action = static_cast<CharmAction>(asked.action);
    if (action == CharmAction::ResetAll) return resetAll(player);
    const CharmType* type = charmType(asked.charmId);
    if (!type) throw Refusal("There is no such charm.");
    OwnedCharm& charm = charmsOf(player)[asked.charmId];
    if (action == CharmAction::Unlock) {
      unlock(player, *type, charm);
    } else if (action == CharmAction::Bind) {
      if (charm.tier == 0 || charm.raceId != 0 || !std::ranges::count(finishedRaces(player), asked.raceId))
        throw Refusal("You cannot use this charm for this creature.");
      charm.raceId = asked.raceId;
    } else if (action == CharmAction::Clear && charm.raceId != 0) {
      money().pay(player, removalPrice(player));
      charm.raceId = 0;
    }
  }

  void onBuy(Player& player, const request::BuyCharmRune& asked) {
    player.attempt([&] { act(player, asked); });
    onCategories(player, {});
  }
};

}  // namespace

TOPIC(charms, Charms)

}  // namespace qn::practice
