// Panels for fights between players: the leader's target, the floor limit, and coins against being pushed.

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/game/world.h"
#include "mods/game_bot/functions/player_actions.h"
#include "mods/game_bot/panels/panel_parts.h"
#include "modules/game_interface/game_interface.h"
#include "modules/gamelib/players.h"

namespace qn::game_bot {
namespace {

constexpr int kGoldCoin = 3031, kPlatinumCoin = 3035;

/// None where nobody stands, or more than one.
Creature* aloneAt(const Position& position) {
  const Tile* tile = world().tile(position);
  // A tile that is not known gives an empty list and so counts as one where nobody stands.
  const std::vector<Creature*> creatures = tile ? tile->creatures() : std::vector<Creature*>();
  return creatures.size() == 1 ? creatures.front() : nullptr;
}

void buildAttackLeaderTarget(ScriptSet& set, Widget& parent) {
  const Stored leader(set, "attackLeader");
  // Shared by the two callbacks: the missile handler fills it in and the macro takes it out.
  const auto shotAt = std::make_shared<Ref<Creature>>();
  set.on("onMissle", [leader, shotAt](const event::Missle& missile) {
    // Missiles carry places, not names. The shooter is known for certain when exactly one creature
    // stands where the shot began, on the character's own floor.
    const Creature* shooter = missile.from.z == character().position().z ? aloneAt(missile.from) : nullptr;
    if (!shooter || !equalsIgnoringCase(shooter->name(), leader.value().text())) return;
    // Leaders throw area runes among their own people too.
    Creature* target = aloneAt(missile.to);
    if (target && !target->isLocalPlayer() && !isPartyMember(*target)) *shotAt = target;
  });
  const auto run = [leader, shotAt] {
    // Taking the target out makes one shot cause one attack at most, so the player can turn to
    // somebody else until the leader shoots again. A target that is already attacked is left in
    // place and no second attack is sent.
    if (*shotAt && !leader.value().text().empty() && shotAt->get() != session().attackedCreature())
      session().attack(std::exchange(*shotAt, nullptr).get());
  };
  set.macro(50, "Attack leader's target", run, &parent);
  addStoredText(set, "attackLeader", "player name", parent);
}

void showOnlyFloor(std::optional<int> floor) {
  // No floor lifts the limit. Without a loaded game interface nothing happens.
  if (auto* screen = loaded<GameInterface>()) screen->mapPanel().showOnlyFloor(floor);
}

void buildLimitFloor(ScriptSet& set, Widget& parent) {
  const Stored isLimited(set, "limitFloor");
  const Value flip = toCallable([isLimited](Widget& toggle) {
    // The callback flips the switch itself, then stores the new state and shows it on the map.
    toggle.setOn(!toggle.isOn());
    isLimited.setValue(toggle.isOn());
    showOnlyFloor(toggle.isOn() ? std::optional<int>(character().position().z) : std::nullopt);
  });
  const Value toggle = set.call("addSwitch", "limitFloor", tr("Don't show higher floors"), flip, &parent);
  // The new switch takes over the state that was stored earlier.
  argument<Widget&>(toggle).setOn(isLimited.value().isTrue());
  // The limit is one fixed floor, so it has to follow the character: going from 7 up to 6 must
  // show 6. The place is absent when a creature has none any more.
  set.on("onCreaturePositionChange", [isLimited](Creature& creature, const std::optional<Position>& now) {
    if (creature.isLocalPlayer() && now && isLimited.value().isTrue()) showOnlyFloor(now->z);
  });
}

/// One piece of the next kind that he carries, never of the one that lies on top.
void dropNext(const Stored& record) {
  const Position& here = character().position();
  const Tile* tile = world().tile(here);
  if (!tile) return;
  const Thing* top = tile->topUseThing();
  std::vector<const Item*> carried;
  for (std::uint16_t id : storedItems(record)) {
    // The kind on top is left out of this turn, so gold and platinum alternate: after gold has
    // been dropped, the list holds platinum alone, and the other way round.
    const bool isOnTop = top && top->has(ThingAttribute::Stackable) && top->id() == id;
    if (const Item* item = isOnTop ? nullptr : session().findPlayerItem(id)) carried.push_back(item);
  }
  if (carried.empty()) return;
  int turn = record.whole("lastItem");  // from 1
  // The turn counts within what is carried now, and that list changes in length. With two kinds
  // the stored turn goes 1, 2, 3, and 3 starts over at 1; a missing number reads as 0 and does so
  // too.
  if (turn < 1 || turn > std::ssize(carried)) turn = 1;
  moveItem(*carried[turn - 1], here, 1);
  record.set("lastItem", turn + 1);
}

void buildAntiPush(ScriptSet& set, Widget& parent) {
  const Stored record(set, "antiPushPanel");
  // The zeros leave three of the five slots free, and storedItems passes over them.
  addItemsPanel("antiPushPanel", tr("Anti push"), record, {kGoldCoin, kPlatinumCoin, 0, 0, 0}, parent);
  set.macro(100, "", [record] {
    // The title switches the record, so the macro checks it before it touches an item.
    if (record.isEnabled()) dropNext(record);
  });
}

}  // namespace

std::span<const PanelBuilder> warPanels() {
  static constexpr PanelBuilder kPanels[] = {
      {"AttackLeaderTarget", buildAttackLeaderTarget}, {"LimitFloor", buildLimitFloor}, {"AntiPush", buildAntiPush}};
  return kPanels;
}

}  // namespace qn::game_bot
