// Runes that put a magic wall or a wild growth on a square for a while.

#include "practice/topics/casting.h"

namespace qn::practice {
namespace {

// Ties the item that is used up to the item that it puts on the square.
struct BarrierRune {
  std::uint16_t rune, barrier;
  int lasts;  // milliseconds
};
constexpr BarrierRune kRunes[] = {{3180, 2129, 20'000}, {3156, 2130, 45'000}};

class Barriers : public Topic {
  void start() override {
    game().usingItemWith.add([this](Player& player, const Place& place, const Target& target) {
      const auto rune = std::ranges::find(kRunes, place.item->id(), &BarrierRune::rune);
      if (rune == std::end(kRunes)) return false;
      // Only the target's square counts here, whether or not a creature was aimed at.
      raise(player, place, *rune, target.place.square);
      return true;
    });
  }

  void raise(Player& player, const Place& place, const BarrierRune& rune, const Position& at) {
    if (!at.isOnMap() || !game().isFree(at)) throw Refusal("There is not enough room.");
    if (!game().land().isSightClear(player.position(), at)) throw Refusal("Something is in the way.");
    // Spent only after both checks, so a refused square costs no rune.
    topic<Casting>().spendRune(player, place);
    const Ref<Item> barrier = game().newItem(rune.barrier);
    game().addItem(at, barrier);
    // The timer holds its own reference to the barrier and removes that very item, not whatever
    // else lies there by then. 20'000 lasts 20 seconds.
    scheduleEvent(
        this, [this, barrier, at] { game().removeItem(at, *barrier); }, rune.lasts);
  }
};

}  // namespace

TOPIC(barriers, Barriers)

}  // namespace qn::practice
