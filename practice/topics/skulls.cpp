// Who attacks an unmarked player wears the white skull for a while. Who kills too many of them wears a red or a black.

#include "engine/base/clock.h"
#include "engine/protocol/messages/combat.h"
#include "practice/topic.h"
#include "practice/topics/notices.h"

namespace qn::practice {
namespace {

// Seconds.
constexpr std::int64_t kDay = 24 * 3600, kSituationLasts = 15 * 60, kRedLasts = 30 * kDay, kBlackLasts = 45 * kDay;

// A span that reaches back from now, and the number of unjustified kills in it that brings a
// skull.
struct Period {
  std::int64_t seconds;
  int limit;  // twice as many under a red or black skull
};
constexpr Period kDaily{kDay, 3}, kWeekly{7 * kDay, 5}, kMonthly{30 * kDay, 10};

struct UnjustifiedKills {
  static constexpr const char* kKeptAs = "guilt";
  std::vector<std::int64_t> kills;  // when
  Skull skull = Skull::None;
  std::int64_t until = 0;

  // White is not grave: it neither doubles the limits nor shows any days left.
  bool isGrave() const { return skull == Skull::Red || skull == Skull::Black; }
  // Kills still free in the period, not below zero. With four kills this week a red skull leaves 5
  // * 2 - 4 = 6, no skull 1.
  std::uint8_t allowed(const Period& period) const {
    const auto counted =
        std::ranges::count_if(kills, [&](std::int64_t at) { return at > unixTime() - period.seconds; });
    return static_cast<std::uint8_t>(std::max<std::int64_t>(period.limit * (isGrave() ? 2 : 1) - counted, 0));
  }
};
DESCRIBE(UnjustifiedKills, kills, skull, until)

/// Whom he has attacked without cause, and until when that counts.
struct Situations {
  // By the victim's id; the value is the time at which the entry lapses.
  std::map<std::uint32_t, std::int64_t> until;
};

// Gives a copy, and a blank record for whoever has none, so asking does not create state.
UnjustifiedKills guiltOf(const Creature& creature) {
  const UnjustifiedKills* guilt = creature.findState<UnjustifiedKills>();
  return guilt ? *guilt : UnjustifiedKills();
}

class Skulls : public Topic {
  void start() override {
    game().describingCreature.add([](Player&, Creature& seen, CreatureData& data) {
      if (const UnjustifiedKills* guilt = seen.findState<UnjustifiedKills>(); guilt && guilt->skull != Skull::None)
        data.skull = guilt->skull;
    });
    game().hurt.add([this](const Hit& hit) {
      // Every hit comes here, and openSituation renews the times without sending the count again.
      if (isUnjustified(hit.source, hit.target)) openSituation(*hit.source->player(), hit.target);
    });
    game().killed.add([this](Creature& dead, Creature* by) {
      if (by && by != &dead && by->player() && dead.player()) suggestScreenshot(*by->player(), Moment::PlayerKill);
      if (!isUnjustified(by, dead)) return;
      countKill(*by->player());
      by->player()->tell(MessageMode::Warning, "Warning! The murder of " + dead.name() + " was not justified.");
    });
  }

  void login(Player& player) override {
    player.send(pointsOf(guiltOf(player)));
    sendSituations(player);
  }

  // Lets situations and skulls of any colour run out. The client gets new figures only when
  // something has lapsed.
  void tick() override {
    for (const Ref<Player>& player : game().players()) {
      const auto isOver = [](const auto& situation) { return situation.second <= unixTime(); };
      if (std::erase_if(player->state<Situations>().until, isOver) > 0) sendSituations(*player);
      const UnjustifiedKills* guilt = player->findState<UnjustifiedKills>();
      if (!guilt || guilt->skull == Skull::None || guilt->until > unixTime()) continue;
      mark(*player, Skull::None, 0);
      // Read after mark() has cleared the skull, so the limits sent are the plain ones again.
      player->send(pointsOf(*guilt));
    }
  }

  // Any skull on the victim makes the attack justified, the white one included; so do monsters on
  // either side and harming oneself.
  static bool isUnjustified(Creature* attacker, Creature& victim) {
    return attacker && attacker != &victim && attacker->player() && victim.player() &&
           guiltOf(victim).skull == Skull::None;
  }

  void openSituation(Player& attacker, const Creature& victim) {
    // A red or black skull is kept, since white would replace it and shorten its time.
    if (!guiltOf(attacker).isGrave()) mark(attacker, Skull::White, kSituationLasts);
    // The second value is true only for a new victim. A further hit on the same one just moves the
    // end, and the count stays as it was.
    if (attacker.state<Situations>().until.insert_or_assign(victim.id(), unixTime() + kSituationLasts).second)
      sendSituations(attacker);
  }

  void countKill(Player& killer) {
    UnjustifiedKills& guilt = killer.state<UnjustifiedKills>();
    // Goes by the longest period, so nothing is dropped that allowed() could still count.
    std::erase_if(guilt.kills, [](std::int64_t at) { return at <= unixTime() - kMonthly.seconds; });
    guilt.kills.push_back(unixTime());
    const event::UnjustifiedPointsChange points = pointsOf(guilt);
    // The third kill in a day leaves 3 - 3 = 0 and brings red. The doubled limit then leaves 6 - 3
    // = 3, and using these up as well brings black; a later breach renews it.
    if (std::min({*points.day, *points.week, *points.month}) == 0)
      mark(killer, guilt.isGrave() ? Skull::Black : Skull::Red, guilt.isGrave() ? kBlackLasts : kRedLasts);
    // Worked out again, because mark() may just have doubled the limits.
    killer.send(pointsOf(guilt));
  }

  void mark(Player& player, Skull skull, std::int64_t seconds) {
    UnjustifiedKills& guilt = player.state<UnjustifiedKills>();
    guilt.until = unixTime() + seconds;
    // Stores the new skull and compares the old one, so a mere renewal is not announced.
    if (std::exchange(guilt.skull, skull) != skull) game().marksChanged(player);
  }

  static event::UnjustifiedPointsChange pointsOf(const UnjustifiedKills& guilt) {
    // Rounded up to whole days below: a single second left still shows as 1, and nothing left as
    // 0.
    const std::int64_t left = guilt.isGrave() ? std::max<std::int64_t>(guilt.until - unixTime(), 0) : 0;
    return {guilt.allowed(kDaily), guilt.allowed(kWeekly), guilt.allowed(kMonthly),
            static_cast<std::uint8_t>((left + kDay - 1) / kDay)};
  }

  static void sendSituations(Player& player) {
    player.send(event::OpenPvpSituationsChange{static_cast<std::uint8_t>(player.state<Situations>().until.size())});
  }
};

}  // namespace

TOPIC(skulls, Skulls)

}  // namespace qn::practice
