// Eating, and the health and mana that come back while the food lasts.

#include "engine/base/clock.h"
#include "engine/protocol/messages/player.h"
#include "practice/topics/belongings.h"
#include "practice/topics/hunt_reports.h"

namespace qn::practice {
namespace {

constexpr int kFoodCategory = 6;  // of the market; its drinks do not stack
constexpr int kFull = 20 * 60;    // seconds
// A fifth of the weight, held between these two: weight 1500 lasts 300 seconds, weight 100 lasts
// 60 and not 20.
constexpr int kLeastBite = 60, kLargestBite = 6 * 60;
constexpr int kSecondsPerGain = 3;

struct Stomach {
  static constexpr const char* kKeptAs = "food";
  int seconds = 0;
};
DESCRIBE(Stomach, seconds)

bool isFood(const Item& item) { return item.isStackable() && item.type().marketData().category == kFoodCategory; }

/// The heavier, the longer it lasts.
int secondsOf(const Item& food) { return std::clamp<int>(food.type().record().weight / 5, kLeastBite, kLargestBite); }

class Food : public Topic {
  void start() override {
    game().usingItem.add([this](Player& player, const Place& place) {
      if (!isFood(*place.item)) return false;
      eat(player, place);
      return true;
    });
  }

  void login(Player& player) override { send(player); }

  void tick() override {
    if (clockMillis() < nextSecond_) return;
    // A tick slightly late keeps the rhythm: due at 9980 and run at 10000, the next is due at
    // 10980. After a long delay the missed seconds are dropped: run at 15000, the next is due at
    // 15500.
    nextSecond_ = std::max(nextSecond_, clockMillis() - 500) + 1000;
    for (const Ref<Player>& player : game().players()) digest(*player);
  }

  void eat(Player& player, const Place& place) {
    int& seconds = player.state<Stomach>().seconds;
    // Refused before anything is taken, so the food is not lost.
    if (seconds + secondsOf(*place.item) > kFull) throw Refusal("You are full.");
    seconds += secondsOf(*place.item);
    topic<HuntReports>().reportSupply(player, *topic<Belongings>().take(player, place));
    game().tell(player.position(),
                event::Talk{player.name(), 0, MessageMode::MonsterSay, "Munch.", 0, player.position()});
    send(player);
  }

  void digest(Player& player) {
    int& seconds = player.state<Stomach>().seconds;
    // The food of a dead player does not run down.
    if (seconds <= 0 || player.health() == 0) return;
    --seconds;
    send(player);
    // Gains come at each multiple of three and at the last second, so 180 seconds bring 60 of
    // them.
    if (seconds % kSecondsPerGain != 0) return;
    // With 400 at most he gains 1 + 2 health each time. Mana grows by a hundredth instead.
    if (player.health() < player.maxHealth()) game().setHealth(player, player.health() + 1 + player.maxHealth() / 200);
    if (player.mana() < player.maxMana()) game().setMana(player, player.mana() + 1 + player.maxMana() / 100);
  }

  static void send(Player& player) {
    if (player.dialect().has(Feature::GamePlayerRegenerationTime))
      player.send(event::RegenerationChange{player.state<Stomach>().seconds});
  }

  // One clock for all players, in milliseconds.
  std::int64_t nextSecond_ = 0;
};

}  // namespace

TOPIC(food, Food)

}  // namespace qn::practice
