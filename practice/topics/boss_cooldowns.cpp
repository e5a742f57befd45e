// Whoever has killed a boss is told how long he should wait before he faces it again. Nothing holds him to it.

#include "engine/base/clock.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/hunting.h"
#include "practice/topics/bestiary.h"

namespace qn::practice {
namespace {

constexpr std::string_view kNearBoss = "Old Whiskers";
constexpr int kNearCooldown = 90, kCooldown = 26 * 3600;  // seconds

struct BossWaits {
  static constexpr const char* kKeptAs = "bossCooldowns";
  std::vector<event::CoolingBoss> bosses;
};
DESCRIBE(BossWaits, bosses)

class BossCooldowns : public Topic {
  void start() override {
    game().killed.add([this](Creature& dead, Creature* by) {
      const auto& kinds = topic<Bestiary>().kinds();
      const auto kind = std::ranges::find(kinds, dead.monster, &Bestiary::Kind::monster);
      if (kind != kinds.end() && kind->lore().boss && by && by->player()) begin(*by->player(), *kind, dead);
    });
  }

  void login(Player& player) override {
    const BossWaits* kept = player.findState<BossWaits>();
    player.send(kept ? event::BossCooldown{kept->bosses} : event::BossCooldown{});
  }

  void begin(Player& player, const Bestiary::Kind& boss, const Creature& dead) {
    auto& bosses = player.state<BossWaits>().bosses;
    std::erase_if(bosses, [&](const event::CoolingBoss& each) { return each.bossRaceId == boss.id; });
    const int seconds = boss.monster->race == kNearBoss ? kNearCooldown : kCooldown;
    bosses.push_back({boss.id, static_cast<std::uint32_t>(unixTime() + seconds)});
    player.send(event::BossCooldown{bosses});
    if (seconds < 3600) return;  // scripts read the number in his last words as hours
    const std::string words = fmt::format("You may challenge {} again in {} hours", dead.name(), seconds / 3600);
    player.send(event::Talk{dead.name(), 0, MessageMode::MonsterSay, words, 0, dead.position()});
  }
};

}  // namespace

TOPIC(boss_cooldowns, BossCooldowns)

}  // namespace qn::practice
