/*
 * Turns hits, healing, kills, loot and used supplies into messages for the players concerned.
 * Hits, healing and moved items arrive through the hooks set in start(), while kills and supplies
 * are reported by calls from other code. Loot is found by comparison: reportKill notes what a
 * fresh corpse holds, and reportLoot later checks that note against what is still inside. A corpse
 * must therefore pass through reportKill before loot from it can count.
 */
#include "practice/topics/hunt_reports.h"

#include "engine/protocol/messages/hunting.h"

namespace qn::practice {
namespace {

/// Of a corpse: the pieces of each type that have never left it.
struct UnlootedItems {
  std::map<std::uint16_t, int> left;
};

// Goes into containers within containers, each one visited before its contents.
void forEachIn(const Item& container, const std::function<void(const Item&)>& visit) {
  for (const Ref<Item>& item : container.contents()) {
    visit(*item);
    forEachIn(*item, visit);
  }
}

std::map<std::uint16_t, int> piecesIn(const Item& container) {
  std::map<std::uint16_t, int> pieces;
  forEachIn(container, [&](const Item& item) { pieces[item.id()] += item.count(); });
  return pieces;
}

}  // namespace

TOPIC(hunt_reports, HuntReports)

void HuntReports::start() {
  game().hurt.add([this](const Hit& hit) { reportHit(hit); });
  game().healed.add([](const Hit& hit) {
    if (Player* healer = hit.source ? hit.source->player() : nullptr; healer && hit.amount > 0)
      healer->send(event::ImpactTracker{Impact::Healing, hit.amount, hit.element, {}});
  });
  game().itemMoved.add(
      [this](Player& player, const Item&, const Place& from, const Place& to) { reportLoot(player, from, to); });
}

void HuntReports::reportHit(const Hit& hit) const {
  if (hit.amount == 0) return;
  // Who hurts himself gets only the message about damage received.
  if (Player* attacker = hit.source ? hit.source->player() : nullptr; attacker && attacker != &hit.target)
    attacker->send(event::ImpactTracker{Impact::DamageDealt, hit.amount, hit.element, {}});
  if (Player* victim = hit.target.player())
    victim->send(event::ImpactTracker{Impact::DamageReceived, hit.amount, hit.element,
                                      hit.source ? hit.source->name() : "Environment"});
}

void HuntReports::reportKill(Player* killer, const Creature& dead, Item& corpse) const {
  // Noted even without a killer, since any player may loot the corpse later.
  corpse.state<UnlootedItems>().left = piecesIn(corpse);
  if (!killer) return;
  event::KillTracker kill{dead.name(), dead.data.outfit, {}};
  forEachIn(corpse, [&](const Item& item) { kill.droppedItems.push_back(game().describe(item)); });
  killer->send(kill);
}

void HuntReports::reportLoot(Player& player, const Place& from, const Place& to) const {
  // The piece may have come from a bag inside the corpse, so the search climbs through the
  // holders.
  Item* corpse = from.container.get();
  while (corpse && !corpse->findState<UnlootedItems>()) corpse = corpse->holder();
  if (!corpse) return;
  auto present = piecesIn(*corpse);
  // With 7 noted and 4 still present, 3 are reported and the note drops to 4. Pieces put back are
  // not reported again when taken out, as the note does not rise.
  for (auto& [id, left] : corpse->state<UnlootedItems>().left)
    while (left > present[id]) {
      const Ref<Item> gone = game().newItem(id);
      if (gone->isStackable()) gone->setCount(std::min(left - present[id], Item::kFullStack));
      left -= gone->count();
      // What is thrown on the ground is struck off the note but is nobody's loot.
      if (to.isOnMap()) continue;
      player.send(event::LootStats{game().describe(*gone), gone->type().name()});
      looted(player, *gone);
    }
}

void HuntReports::reportSupply(Player& player, const Item& item) const {
  player.send(event::SupplyTracker{item.id()});
  spent(player, item);
}

}  // namespace qn::practice
