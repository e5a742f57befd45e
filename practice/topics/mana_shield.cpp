// A mage's ward takes blows in the place of his health. In newer versions it has a strength of its own; in older ones
// it spends his mana.

#include "engine/protocol/messages/player.h"
#include "practice/topics/casting.h"

namespace qn::practice {
namespace {

constexpr std::string_view kRaise = "utamo vita", kDrop = "exana tamo";
constexpr int kLasts = 180'000;  // milliseconds

struct Ward {
  std::uint32_t left = 0, strength = 0;  // both 0 for one that spends mana
  Ref<Event> ending;                     // none while it is down
};

class ManaShield : public Topic {
  void start() override {
    topic<Casting>().cast.add([this](const Cast& cast) {
      if (cast.spell.words == kRaise) raise(cast.caster);
      if (cast.spell.words == kDrop) drop(cast.caster);
    });
    game().hurting.add([this](Hit& hit) {
      if (Player* player = hit.target.player(); player && player->state<Ward>().ending) absorb(*player, hit.amount);
    });
  }

  void login(Player& player) override { send(player); }

  void raise(Player& player) {
    drop(player);
    const bool hasStrength = player.dialect().has(Feature::GameManaShield);
    const std::uint32_t strength = hasStrength ? 100 + 7u * player.level() : 0;
    player.state<Ward>() = {strength, strength,
                            scheduleEvent(
                                &player, [this, &player] { drop(player); }, kLasts)};
    game().setCondition(player, hasStrength ? PlayerState::NewManaShield : PlayerState::ManaShield, true);
    send(player);
  }

  void drop(Player& player) {
    const Ward ward = std::exchange(player.state<Ward>(), {});
    if (!ward.ending) return;
    ward.ending->cancel();
    game().setCondition(player, ward.strength > 0 ? PlayerState::NewManaShield : PlayerState::ManaShield, false);
    send(player);
  }

  void absorb(Player& player, std::uint32_t& amount) {
    Ward& ward = player.state<Ward>();
    const std::uint32_t taken = std::min(amount, ward.strength > 0 ? ward.left : player.mana());
    amount -= taken;
    if (ward.strength == 0) return game().setMana(player, player.mana() - taken);
    ward.left -= taken;
    ward.left > 0 ? send(player) : drop(player);
  }

  static void send(Player& player) {
    const Ward& ward = player.state<Ward>();
    player.send(event::ManaShieldChange{ward.left, ward.strength});
  }
};

}  // namespace

TOPIC(mana_shield, ManaShield)

}  // namespace qn::practice
