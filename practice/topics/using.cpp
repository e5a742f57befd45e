// Using and turning things. What no other topic claims opens, lights, leads somewhere, or is of no use.

#include "practice/carried_count.h"
#include "practice/topics/belongings.h"
#include "practice/topics/containers.h"
#include "practice/topics/walking.h"
#include "practice/wording.h"

namespace qn::practice {
namespace {

/// Using one turns it into the other, and back.
constexpr std::pair<std::uint16_t, std::uint16_t> kSwitched[] = {
    {1629, 1630}, {1632, 1633}, {5116, 5117}, {5125, 5126}, {1642, 1643},  // doors and gates: closed, open
    {2920, 2921}, {2914, 2915},                                            // lights: out, lit
};
// Not among the switched pairs, so that using it gets an answer of its own.
constexpr std::uint16_t kLockedDoor = 5007;

/// Each turns into the next one, the last into the first.
const std::vector<std::uint16_t> kTurned[] = {{2330, 2331, 2332, 2333}, {2334, 2335}};

// Finds the thing that a request means, then offers it to the other topics through the game; only
// what none of them claims gets the usual treatment. Things on the map may first have to be walked
// to, which is left to Walking.
class Using : public Topic {
  void start() override {
    hear(&Using::onUse);
    hear(&Using::onUseCarried);
    hear(&Using::onUseWith);
    hear(&Using::onUseCarriedWith);
    hear(&Using::onRotate);
  }

  Belongings& belongings() const { return topic<Belongings>(); }

  void onUse(Player& player, const request::Use& use) {
    if (isPlainGround(use.thing.itemId)) return;
    // The deed may run several times, once after each step, so it looks the thing up anew and
    // holds its own copy of the reference.
    topic<Walking>().reachAnd(
        player, [this, &player, thing = use.thing] { this->use(player, belongings().find(player, thing)); });
  }
  /// The smart left click tries to use every square that it walks to, which deserves no complaint.
  bool isPlainGround(std::uint16_t id) const {
    using enum ThingAttribute;
    // An id without a type is not plain ground, so it goes on and gets its answer later.
    const Ref<ThingType> type = game().land().types().thingType(id);
    return type && (type->has(Ground) || type->has(GroundBorder)) && !type->has(Usable);
  }
  void onUseCarried(Player& player, const request::UseInventoryItem& use) {
    this->use(player, oneOf(player, use.itemId));
  }
  void onUseWith(Player& player, const request::UseWith& use) {
    topic<Walking>().reachAnd(
        player, [this, &player, use] { useWith(player, belongings().find(player, use.thing), use.target); });
  }
  void onUseCarriedWith(Player& player, const request::UseInventoryItemWith& use) {
    // Called just for its message. It stands outside the deed, which may be repeated while he
    // walks and would tell him each time; the item itself is looked up again inside.
    oneOf(player, use.itemId);
    topic<Walking>().reachAnd(
        player, [this, &player, use] { useWith(player, belongings().findCarried(player, use.itemId), use.target); });
  }

  /// For a use by id. Of what comes in stacks he is told how many he has.
  Place oneOf(Player& player, std::uint16_t id) {
    const Place place = belongings().findCarried(player, id);
    // What does not stack counts as 1 and gets no message, and neither does the last piece of a
    // stack.
    if (const int count = place.item->isStackable() ? static_cast<int>(carriedCount(player, id)) : 1; count > 1)
      player.tell(MessageMode::HotkeyUse, "Using one of " + counted(count, place.item->type().name()) + "...");
    return place;
  }

  void use(Player& player, const Place& place) {
    if (!game().usingItem(player, place)) useAsUsual(player, place);
    // Reached whether a topic claimed the use or the usual one worked, but not after a Refusal.
    game().used(player, *place.item);
  }

  // The first thing that fits wins: a passage on the map, a container, a switch, a lock, a text.
  // Whatever fits nothing is refused.
  void useAsUsual(Player& player, const Place& place) {
    const Item& item = *place.item;
    if (place.isOnMap())
      if (const auto way = game().land().passage(place.square, true)) return game().move(player, *way);
    if (item.isContainer()) return topic<Containers>().open(player, place.item);
    // Works both ways: 1629 becomes 1630, and 1630 becomes 1629 again.
    for (const auto& [one, other] : kSwitched) {
      if (item.id() == one && belongings().become(player, place, other)) return;
      if (item.id() != other) continue;
      // Asked only on the way back to the first state, so a door does not close on somebody.
      // Opening needs no such check.
      if (place.isOnMap() && game().creatureAt(place.square)) throw Refusal("Somebody stands in the way.");
      if (belongings().become(player, place, one)) return;
    }
    if (item.id() == kLockedDoor) throw Refusal("It is locked.");
    if (!item.text.empty()) return player.tell(MessageMode::Look, "You read: " + item.text);
    throw Refusal("You cannot use this.");
  }

  // There is no usual way here: if no topic claims the pair, he is refused.
  void useWith(Player& player, const Place& place, const ThingRef& wanted) {
    const Target target = targetOf(player, wanted);
    if (!game().usingItemWith(player, place, target)) throw Refusal("You cannot use this there.");
    game().usedWith(player, *place.item, target);
  }

  Target targetOf(Player& player, const ThingRef& wanted) const {
    // Without a creature's id, a thing or square is meant.
    if (wanted.creatureId == 0) return {.place = belongings().findInSight(player, wanted)};
    Creature* creature = game().creature(wanted.creatureId);
    if (!creature || !sees(player.position(), creature->position())) throw Refusal("Nobody is there.");
    // Takes the square where the creature stands now, not the one in the request, as it may have
    // moved since.
    return {creature, {.square = creature->position()}};
  }

  void onRotate(Player& player, const request::Rotate& rotate) {
    const Place place = belongings().find(player, rotate.item);
    for (const auto& turned : kTurned) {
      const auto now = std::ranges::find(turned, place.item->id());
      if (now == turned.end()) continue;
      // 2330 becomes 2331, and 2333, the last of its row, becomes 2330.
      belongings().become(player, place, now + 1 == turned.end() ? turned.front() : now[1]);
      return;
    }
    throw Refusal("You cannot turn this.");
  }
};

}  // namespace

TOPIC(using, Using)

}  // namespace qn::practice
