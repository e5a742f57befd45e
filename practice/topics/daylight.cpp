// The time of day: one hour of ours is a day and a night there.

#include "engine/base/clock.h"
#include "practice/topic.h"

namespace qn::practice {
namespace {

event::ChangeWorldTime timeOfDay() {
  constexpr std::int64_t kDay = 3600, kMinutes = 24 * 60;
  const std::int64_t minute = unixTime() % kDay * kMinutes / kDay;
  return {static_cast<std::uint8_t>(minute / 60), static_cast<std::uint8_t>(minute % 60)};
}

class Daylight : public Topic {
  void login(Player& player) override { player.send(timeOfDay()); }

  void tick() override {
    const event::ChangeWorldTime now = timeOfDay();
    if (now.hour == shown_.hour && now.minute == shown_.minute) return;
    shown_ = now;
    for (const Ref<Player>& player : game().players()) player->send(now);
  }

  event::ChangeWorldTime shown_;
};

}  // namespace

TOPIC(daylight, Daylight)

}  // namespace qn::practice
