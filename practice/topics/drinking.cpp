// A mug of ale makes drunk for a while. It does not trouble anybody's steps.

#include "practice/topics/belongings.h"
#include "practice/topics/hunt_reports.h"

namespace qn::practice {
namespace {

constexpr std::uint16_t kAle = 2880;
constexpr int kLasts = 60'000;  // milliseconds

// The event that will end his drunkenness, held so that another mug can cancel it.
struct Tipsy {
  Ref<Event> sobering;
};

class Drinking : public Topic {
  void start() override {
    game().usingItem.add([this](Player& player, const Place& place) { return drink(player, place); });
    // A mug used with a target is drunk only when that target is the drinker himself.
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      return target.creature == &player && drink(player, place);
    });
  }

  bool drink(Player& player, const Place& place) {
    if (place.item->id() != kAle) return false;
    topic<HuntReports>().reportSupply(player, *topic<Belongings>().take(player, place));
    game().tell(player.position(),
                event::Talk{player.name(), 0, MessageMode::MonsterSay, "Aah...", 0, player.position()});
    game().setCondition(player, PlayerState::Drunk, true);
    Ref<Event>& sobering = player.state<Tipsy>().sobering;
    // Without this the first mug's event would sober him too early. With mugs at 0 and 40 seconds
    // he is sober at 100, not at 60.
    if (sobering) sobering->cancel();
    const auto sober = [this, &player] { game().setCondition(player, PlayerState::Drunk, false); };
    sobering = scheduleEvent(&player, sober, kLasts);
    return true;
  }
};

}  // namespace

TOPIC(drinking, Drinking)

}  // namespace qn::practice
