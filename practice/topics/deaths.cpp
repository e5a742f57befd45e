// A dead monster leaves a corpse with loot, and another comes in its time. A dead character lies there until
// he logs out, and wakes in the temple.

#include "engine/base/clock.h"
#include "engine/protocol/messages/combat.h"
#include "engine/system/data.h"
#include "practice/topics/blessings.h"
#include "practice/topics/containers.h"
#include "practice/topics/hunt_reports.h"
#include "practice/topics/inhabitants.h"
#include "practice/topics/notices.h"
#include "practice/topics/walking.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

// Milliseconds.
constexpr int kCorpseLasts = 5 * 60'000, kCorpseIsKillers = 10'000;
constexpr int kBlowCounts = 60'000;  // for how long a hit counts towards an unfair fight
constexpr int kTriesAgainAfter = 5000;

constexpr std::uint16_t kWakingEffect = 10;

/// When each player last hurt him.
struct Assailants {
  // By the id of the player. A later blow overwrites the earlier time, so a player counts once
  // however often he strikes.
  std::map<std::uint32_t, std::int64_t> last;
};

/// Of a corpse: who alone may open it, and until when.
struct LootRights {
  std::uint32_t owner = 0;
  std::int64_t until = 0;
};

// Death takes two paths. A character stays in place with no health, and wake() revives him at
// logout, or at login if he still has none. A monster is removed by an event that leaves its
// corpse and plans its return. The corpse carries LootRights, which the claim on
// Containers::withholding reads when someone opens it.
class Deaths : public Topic {
  void start() override {
    game().killed.add([this](Creature& dead, Creature* by) {
      if (Player* player = dead.player()) return fall(*player);
      // It stays until all topics have heard of its death.
      scheduleEvent(
          &dead, [this, &dead, killer = Weak<Player>(by ? by->player() : nullptr)] { leaveCorpse(dead, killer.get()); },
          0);
    });
    game().hurt.add([](const Hit& hit) {
      if (hit.target.player() && hit.source && hit.source != &hit.target && hit.source->player())
        hit.target.state<Assailants>().last[hit.source->id()] = clockMillis();
    });
    topic<Containers>().withholding.add([](const Player& player, const Item& container) {
      // A container without these rights is open to everybody. They lapse by the clock alone, so
      // nothing has to clear them.
      const LootRights* booty = container.findState<LootRights>();
      return booty && booty->owner != player.id() && clockMillis() < booty->until;
    });
    game().stepping.add([](Player& player, const Position&) { return player.health() == 0; });
  }

  void login(Player& player) override { wake(player); }
  void logout(Player& player) override { wake(player); }

  void fall(Player& player) {
    topic<Walking>().stop(player);
    // Takes the list out and leaves it empty, so these blows don't count towards his next death as
    // well.
    const auto killers =
        std::ranges::count_if(std::exchange(player.state<Assailants>().last, {}),
                              [](const auto& blow) { return clockMillis() - blow.second < kBlowCounts; });
    const bool losesNothing = topic<Blessings>().lossReduction(player) >= 100;
    player.send(event::Death{losesNothing ? DeathKind::Blessed : DeathKind::Regular,
                             static_cast<std::uint8_t>(killers > 1 ? 100 / killers : 100)});
    suggestScreenshot(player, killers > 0 ? Moment::DeathByPlayer : Moment::DeathByMonster);
  }

  void wake(Player& player) {
    // Login and logout both call this, so for the living it must do nothing.
    if (player.health() > 0) return;
    game().move(player, game().land().town().temple);
    topic<Blessings>().payForDeath(player);
    // Filled after the price is paid, so it goes by the maximum that holds then. It also ends the
    // state of death that the test above looks for.
    game().setHealth(player, player.maxHealth());
    game().setMana(player, player.maxMana());
    game().showEffect(player.position(), kWakingEffect, &player);
  }

  void leaveCorpse(Creature& dead, Player* killer) {
    // This runs from an event after the death, and by then the creature may have been given health
    // again.
    if (dead.health() > 0) return;
    game().leave(dead);
    // Planned before the test for a corpse, so monsters that leave none return too. The spawn
    // gives seconds, and the event takes milliseconds.
    if (dead.spawn) bringBack(*dead.spawn, dead.spawn->seconds * 1000);
    if (!dead.monster || dead.monster->corpse == 0) return;

    const Ref<Item> corpse = game().newItem(dead.monster->corpse);
    Item* holder = corpse.get();  // what follows a bag in the list lies in it
    for (const MapLoot& loot : dead.monster->loot) {
      // A chance of 25 passes for rolls 1 to 25. Once the current holder is full, the loot that
      // follows is dropped.
      if (randomNumber(1, 100) > loot.chance || holder->contents().size() >= holder->capacity()) continue;
      const Ref<Item> item = game().newItem(loot.item, randomNumber(1, loot.count));
      holder->add(item);
      // From here on the loot goes into this bag, and not back to the corpse. If the bag itself
      // fails its roll, what follows it stays in the holder before.
      if (item->isContainer()) holder = item.get();
    }
    // Set before the corpse is on the map, so there is no moment when others could open it.
    if (killer) corpse->state<LootRights>() = {killer->id(), clockMillis() + kCorpseIsKillers};
    game().addItem(dead.position(), corpse);
    // Holds a reference, so the corpse outlives its removal by other means. If it is no longer on
    // the map, nothing happens.
    const auto decay = [this, corpse] {
      if (const auto at = game().land().positionOf(*corpse)) game().removeItem(*at, *corpse);
    };
    scheduleEvent(this, decay, kCorpseLasts);
    if (killer) killer->tell(MessageMode::Loot, "Loot of " + mention(dead) + ": " + listOf(*corpse) + ".");
    topic<HuntReports>().reportKill(killer, dead, *corpse);
  }

  // Names the contents of a bag right after the bag, in one flat list. "nothing" can only come
  // from the corpse itself, as empty bags are not descended into.
  static std::string listOf(const Item& corpse) {
    std::string list;
    for (const Ref<Item>& item : corpse.contents()) {
      if (!list.empty()) list += ", ";
      list += counted(item->count(), item->type().name());
      if (!item->contents().empty()) list += ", " + listOf(*item);
    }
    return list.empty() ? "nothing" : list;
  }

  // Tries again every five seconds for as long as the spawn yields no monster. The event keeps a
  // reference to the spawn, which must therefore outlive it.
  void bringBack(const MapSpawn& spawn, int delay) {
    const auto appear = [this, &spawn] {
      if (Creature* monster = topic<Inhabitants>().spawn(spawn))
        game().showEffect(monster->position(), kWakingEffect, monster);
      else
        bringBack(spawn, kTriesAgainAfter);
    };
    scheduleEvent(this, appear, delay);
  }
};

}  // namespace

TOPIC(deaths, Deaths)

}  // namespace qn::practice
