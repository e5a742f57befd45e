// A monk's hits build harmony, which some of his spells spend. He is serene without a crowd and without his party.

#include "engine/protocol/messages/player.h"
#include "engine/protocol/step.h"
#include "practice/topics/casting.h"

namespace qn::practice {
namespace {

// Five creatures beside him still leave him calm; the sixth ends it.
constexpr int kFullHarmony = 5, kLargestCalmCrowd = 5;

struct Mind {
  std::uint8_t harmony = 0;
  bool isSerene = false;
};

bool isMonk(const Player& player) {
  return player.vocation() == Vocation::Monk || player.vocation() == Vocation::ExaltedMonk;
}

class Monk : public Topic {
  void start() override {
    game().hurt.add([](const Hit& hit) {
      // Harm that he does to himself builds nothing, and neither does a hit of no amount.
      Player* player = hit.source && hit.source != &hit.target ? hit.source->player() : nullptr;
      if (player && isMonk(*player) && hit.amount > 0) setHarmony(*player, player->state<Mind>().harmony + 1);
    });
    topic<Casting>().cast.add([](const Cast& cast) {
      // Spells are known by how their description begins, so rewording that text would stop them
      // from spending.
      if (cast.spell.description.starts_with("Spends your harmony")) setHarmony(cast.caster, 0);
    });
  }

  void login(Player& player) override {
    if (!isMonk(player)) return;
    Mind& mind = player.state<Mind>();
    player.send(event::HarmonyChange{mind.harmony});
    // Stored as it is sent, so that tick() afterwards reports only changes.
    player.send(event::SereneChange{mind.isSerene = isCalmAround(player)});
  }

  void tick() override {
    for (const Ref<Player>& player : game().players())
      if (isMonk(*player) && isCalmAround(*player) != player->state<Mind>().isSerene) {
        // It is known to differ from the present calm, so turning it over gives the right value.
        bool& isSerene = player->state<Mind>().isSerene;
        player->send(event::SereneChange{isSerene = !isSerene});
      }
  }

  static void setHarmony(Player& player, int harmony) {
    // At full harmony another hit gives min(6, 5) = 5, which is no change, and nothing is sent.
    const auto now = static_cast<std::uint8_t>(std::min(harmony, kFullHarmony));
    if (std::exchange(player.state<Mind>().harmony, now) != now) player.send(event::HarmonyChange{now});
  }

  bool isCalmAround(Player& monk) const {
    int beside = 0;
    for (const Ref<Creature>& other : game().creaturesInSight(monk.position())) {
      if (other.get() == &monk) continue;
      // One party member in sight ends the calm at any distance; others count only on his own
      // floor and at most a step away.
      if (other->player() && isInPartyOf(monk, *other)) return false;
      if (other->position().z == monk.position().z && stepsBetween(other->position(), monk.position()) <= 1) ++beside;
    }
    return beside <= kLargestCalmCrowd;
  }

  /// By the shield that he sees on the other.
  bool isInPartyOf(Player& monk, Creature& other) const {
    // A copy, because the description is made for this monk's eyes and must not alter the
    // creature's own data.
    CreatureData seen = other.data;
    game().describingCreature(monk, other, seen);
    // Relies on the order of Shield: the party's shields must stay together between these two.
    return seen.shield >= Shield::Blue && seen.shield <= Shield::YellowNoSharedExp;
  }
};

}  // namespace

TOPIC(monk, Monk)

}  // namespace qn::practice
