// The passive ability of one character in the newest games: a deadly blow heals him instead, once in a while.

#include "engine/base/clock.h"
#include "engine/protocol/messages/combat.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

// Watches the hits on one player, from a certain version on, and turns a deadly one into healing,
// then waits out a cooldown that his client is told about at login and after each rescue.
constexpr std::string_view kGifted = "Joss";
constexpr int kFirstVersion = 1310;
constexpr std::uint32_t kCooldown = 30 * 60;  // seconds
constexpr std::uint16_t kHolyLight = 17;

struct Gift {
  std::int64_t readyAt = 0;  // by the clock
};

bool isGifted(const Player& player) { return player.name() == kGifted && player.dialect().version >= kFirstVersion; }

class GiftOfLife : public Topic {
  void start() override {
    game().hurting.add([this](Hit& hit) {
      Player* player = hit.target.player();
      // A hit equal to his health is deadly too: against 300 health, 300 is caught and 299 is not.
      if (!player || !isGifted(*player) || hit.amount < player->health()) return;
      if (clockMillis() < player->state<Gift>().readyAt) return;
      hit.amount = 0;
      // The clock runs in milliseconds: 1800 seconds are 1800000.
      player->state<Gift>().readyAt = clockMillis() + kCooldown * 1000;
      game().heal(*player, player->maxHealth() / 4);
      game().showEffect(player->position(), kHolyLight, player);
      player->tell(MessageMode::Game, "The Gift of Life has saved you.");
      send(*player);
    });
  }

  void login(Player& player) override {
    if (isGifted(player)) send(player);
  }

  static void send(Player& player) {
    // Never negative: once the time has passed, the client is told 0.
    const std::int64_t left = std::max<std::int64_t>(player.state<Gift>().readyAt - clockMillis(), 0);
    player.send(event::PassiveData{static_cast<std::uint32_t>(left / 1000), kCooldown, true});
  }
};

}  // namespace

TOPIC(gift_of_life, GiftOfLife)

}  // namespace qn::practice
