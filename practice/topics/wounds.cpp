// What a hit shows and tells, whoever dealt it, what a healer is told, and the crossed swords of those who have lately
// fought.

#include "engine/protocol/messages/map.h"
#include "engine/protocol/messages/timed_square.h"
#include "practice/topic.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

constexpr int kSwordsLast = 30'000;  // milliseconds after the last blow

/// By CombatElement, up to Death.
constexpr std::uint16_t kEffects[] = {1, 15, 8, 11, 16, 17, 18};
// Shown for a hit that takes nothing.
constexpr std::uint16_t kBlocked = 4;

struct Swords {
  // Set exactly while the swords are shown; sheathe relies on that.
  Ref<Event> ending;
};

std::string hitpoints(std::uint32_t amount) {
  return std::to_string(amount) + (amount == 1 ? " hitpoint" : " hitpoints");
}

class Wounds : public Topic {
  void start() override {
    game().hurt.add([this](const Hit& hit) {
      show(hit);
      if (hit.amount > 0) tellOf(hit);
      // Harm without a source shows its effect and its message but starts no fight.
      if (!hit.source) return;
      if (Player* victim = hit.target.player(); victim && victim != hit.source)
        victim->send(event::TimedSquare{hit.source->id()});
      // Blocked hits come this far too, so they also count as fighting. Creatures that are not
      // players are passed over inside.
      crossSwords(*hit.source);
      crossSwords(hit.target);
    });
    game().healed.add([](const Hit& cure) {
      Player* healer = cure.source ? cure.source->player() : nullptr;
      // Only a healer who is a player is told, and only when something was healed.
      if (!healer || cure.amount == 0) return;
      healer->tell(MessageMode::Heal, "You heal " + (healer == &cure.target ? "yourself" : mention(cure.target)) +
                                          " for " + hitpoints(cure.amount) + ".");
    });
    game().moved.add([this](Creature& creature, const Position&) {
      Player* player = creature.player();
      // Entering a protected place ends the fight early. The test for a running event comes first
      // because sheathe needs one.
      if (player && player->state<Swords>().ending && game().land().isProtected(player->position())) sheathe(*player);
    });
  }

  void show(const Hit& hit) {
    const Position& at = hit.target.position();
    if (hit.amount == 0) return game().showEffect(at, kBlocked, hit.source);
    const auto element = static_cast<std::size_t>(hit.element);
    // Elements past the table's seven entries fall back to the first effect.
    game().showEffect(at, kEffects[element < std::size(kEffects) ? element : 0], hit.source);
    game().tell(at, event::AnimatedText{at, std::to_string(hit.amount)});
  }

  static void tellOf(const Hit& hit) {
    const std::string lost = hitpoints(hit.amount);
    if (Player* victim = hit.target.player())
      victim->tell(MessageMode::DamageReceived,
                   "You lose " + lost + (hit.source ? " due to an attack by " + mention(*hit.source) : "") + ".");
    // Somebody who hurts himself reads only the message of the victim.
    if (Player* attacker = hit.source && hit.source != &hit.target ? hit.source->player() : nullptr)
      attacker->tell(MessageMode::DamageDealed, "You hit " + mention(hit.target) + " for " + lost + ".");
  }

  void crossSwords(Creature& creature) {
    Player* player = creature.player();
    if (!player) return;
    Ref<Event>& ending = player->state<Swords>().ending;
    // Each blow restarts the time: after blows at 0 and 20 seconds the swords go at 50. Without
    // the cancel, the first event would put them away at 30.
    if (ending) ending->cancel();
    ending = scheduleEvent(
        player, [this, player] { sheathe(*player); }, kSwordsLast);
    game().setCondition(*player, PlayerState::Swords, true);
  }

  void sheathe(Player& player) {
    // Needs a set event, or the call would go through null. The field is emptied at once, so
    // neither a later move nor the next blow finds the old event.
    std::exchange(player.state<Swords>().ending, nullptr)->cancel();
    game().setCondition(player, PlayerState::Swords, false);
  }
};

}  // namespace

TOPIC(wounds, Wounds)

}  // namespace qn::practice
