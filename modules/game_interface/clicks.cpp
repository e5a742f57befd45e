#include "modules/game_interface/clicks.h"

#include "engine/game/world.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/protocol/messages/combat.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_interface {
namespace {

enum class LootMode { Right, ShiftRight, Left };

constexpr int kGreetingReach = 3;
/// Lockers, the depot chest and the inbox: they stand on the ground like corpses, but nobody wants them looted.
constexpr std::uint16_t kDepotContainers[] = {3497, 3498, 3499, 3500, 3502, 12902};

bool isDepot(const Thing& thing) { return std::ranges::count(kDepotContainers, thing.id()) > 0; }
bool isLootable(const Thing* thing) {
  return thing && (thing->has(ThingAttribute::Container) || thing->has(ThingAttribute::LyingCorpse));
}

/// The rules for one click. Each answers whether it has dealt with it; the first that does ends the search.
class ClickRules {
 public:
  ClickRules(GameInterface& screen, LocalPlayer& player, const ThingClick& click)
      : screen_(screen), player_(player), click_(click), modifiers_(keyboard().modifiers()) {}

  bool answer() {
    if (isLookWithBothButtons() && look()) return true;
    if (isPlain(MouseButton::Right) && (options().classicControl || options().talkOnRightClick) && greet()) return true;
    if (isOnPhone()) return phone() || walk();
    if (options().classicControl) return loot() || classic() || walk();
    return (options().smartLeftClick && isPlain(MouseButton::Left) && smartLeft()) || regular() || walk();
  }

 private:
  bool isPlain(MouseButton button) const { return click_.button == button && modifiers_ == 0; }
  /// Whichever comes up first. A corpse is looted if that is the right one.
  bool isLookWithBothButtons() const {
    const bool lootsCorpse =
        click_.button == MouseButton::Right && click_.look && click_.look->has(ThingAttribute::LyingCorpse);
    return options().classicControl && !isOnPhone() && !lootsCorpse && areBothButtonsDown(click_.button);
  }
  bool isShiftOnly() const { return modifiers_ == ShiftModifier; }
  bool isPrimaryOnly() const { return keyboard().isPrimaryModifierOnly(modifiers_); }
  static LootMode lootMode() { return static_cast<LootMode>(options().lootControlMode); }

  // The controls

  bool regular() {
    if (isPlain(MouseButton::Right)) return menu();
    if (isShiftOnly()) return look();
    if (isPrimaryOnly() && click_.use) {
      if (!options().smartLeftClick) return openOrUse(click_.use->has(ThingAttribute::Container));
      if (!isLootable(click_.use) || containerAround(*click_.use)) return menu();
      openInNewWindow(*click_.use);
      return true;
    }
    return openBeside() || attackWithAlt();
  }

  bool smartLeft() {
    if (greet() || attack(target(Npcs::Spared))) return true;
    if (click_.use) return smartUse(*click_.use), true;
    if (click_.look) {
      const Tile* tile = World::the().tile(click_.look->position());
      if (!click_.place || !tile || !tile->isWalkable()) return look();
    }
    if (click_.place) player_.autoWalkTo(*click_.place);
    return click_.place.has_value();
  }

  void smartUse(Thing& thing) {
    if (thing.has(ThingAttribute::Usable) || (thing.has(ThingAttribute::MultiUse) && !isLootable(&thing)))
      return void(openOrUse(thing.has(ThingAttribute::Container)));
    if (!isLootable(&thing)) {
      // Only the server knows whether this has an effect, so the click is not consumed.
      session().send(request::Use{thing.reference()});
    } else if (containerAround(thing) || thing.has(ThingAttribute::Pickupable)) {
      return openInPlace(thing);
    } else if (canQuickLoot()) {
      return quickLoot(thing);
    }
    if (thing.has(ThingAttribute::Pickupable))
      pickUp(thing);
    else if (click_.place)
      player_.autoWalkTo(*click_.place);
  }

  bool loot() {
    const bool isRight = isPlain(MouseButton::Right);
    const bool isShiftRight = click_.button == MouseButton::Right && isShiftOnly();
    Thing* const thing = click_.use;
    switch (lootMode()) {
      case LootMode::Right:
        if (isShiftRight) return openOrUse(isLootable(thing));
        if (!isRight) return false;
        if (attack(target())) return true;
        if (isLootable(thing) && !containerAround(*thing) && !thing->has(ThingAttribute::Pickupable))
          return lootOrOpen(*thing);
        return openOrUse(isLootable(thing)) || take();
      case LootMode::ShiftRight:
        if (isRight) return attack(target()) || openOrUse(isLootable(thing));
        if (!isShiftRight) return false;
        if (isLootable(thing) && canQuickLoot()) return quickLoot(*thing), true;
        return take();
      case LootMode::Left:
        if (isRight) return attack(target()) || openOrUse(isLootable(thing)) || menu();
        if (!isPlain(MouseButton::Left)) return false;
        return isLootable(thing) && !containerAround(*thing) ? lootOrOpen(*thing) : take();
    }
    return false;
  }

  bool classic() {
    if (openBeside()) return true;
    if (isShiftOnly() && look()) return true;
    return isPrimaryOnly() && click_.use ? menu() : attackWithAlt();
  }

  bool phone() {
    if (click_.button == MouseButton::Right) return menu();
    const std::vector<TapShortcuts> panels = screen_.tapShortcuts.entries();
    const std::string shortcut = panels.empty() ? "" : panels.front().chosen();
    const auto spend = [&](const Thing* on) {
      if (on) panels.front().reset();
      return on != nullptr;
    };
    if (shortcut == "look") {
      if (spend(click_.look)) look();
    } else if (shortcut == "use") {
      if (spend(click_.use)) openOrUse(click_.use->has(ThingAttribute::Container));
    } else if (shortcut == "attack") {
      if (spend(target())) attack(target());
    } else if (shortcut == "follow") {
      if (spend(target())) session().follow(target());
    } else if ((shortcut.empty() || shortcut == "none") && npcOnFloor()) {
      if (!greet()) player_.autoWalkTo(click_.creature->position());
    } else {
      return !click_.place && click_.use && menu();
    }
    return true;
  }

  /// What is left when no rule wants the click.
  bool walk() {
    player_.stopAutoWalk();
    if (!click_.place || !isPlain(MouseButton::Left)) return false;
    const bool isLooting = options().classicControl && lootMode() == LootMode::Left;
    if (isLooting && (isLootable(click_.use) || portable())) return true;
    player_.autoWalkTo(*click_.place);
    if (options().autoChaseOverride && session().attackedCreature() &&
        session().chaseMode() == ChaseMode::ChaseOpponent)
      session().send(request::SetChaseMode{ChaseMode::DontChase});
    return true;
  }

  // What they do

  bool menu() {
    screen_.createThingMenu(click_.point, click_.look, click_.use, click_.creature);
    return true;
  }

  bool look() {
    if (click_.look) lookAt(*click_.look);
    return click_.look;
  }

  bool openOrUse(bool opens) {
    if (!click_.use) return false;
    auto* item = dynamic_cast<Item*>(click_.use);
    if (opens)
      openInPlace(*click_.use);
    else if (item && item->has(ThingAttribute::MultiUse))
      screen_.startUseWith(*item);
    else
      session().send(request::Use{click_.use->reference()});
    return true;
  }

  bool openBeside() {
    if (!keyboard().isPrimaryShiftModifierOnly(modifiers_) || !click_.use ||
        !click_.use->has(ThingAttribute::Container))
      return false;
    openInNewWindow(*click_.use);
    return true;
  }

  static bool lootOrOpen(const Thing& thing) {
    !isDepot(thing) && canQuickLoot() ? quickLoot(thing) : openInNewWindow(thing);
    return true;
  }

  /// Also what lies under the player's own feet.
  const Thing* portable() const {
    const Thing* thing = click_.look == &player_ ? click_.use : click_.look;
    return thing && !thing->isCreature() && thing->has(ThingAttribute::Pickupable) ? thing : nullptr;
  }
  bool take() {
    const Thing* thing = portable();
    if (thing) pickUp(*thing);
    return thing;
  }

  bool npcOnFloor() const {
    return click_.creature && click_.creature->isNpc() && click_.creature->position().z == player_.position().z;
  }
  bool greet() {
    if (!npcOnFloor() || stepsBetween(player_.position(), click_.creature->position()) > kGreetingReach) return false;
    sayHi();
    return true;
  }

  /// Of the creature where the character would walk to and the one that was clicked, the first that is wanted.
  template <class Wanted>
  Creature* creatureThat(Wanted wanted) const {
    if (click_.creatureAtPlace && wanted(*click_.creatureAtPlace)) return click_.creatureAtPlace;
    Creature* clicked = click_.creature;
    return clicked && wanted(*clicked) && click_.place && clicked->position().z == click_.place->z ? clicked : nullptr;
  }
  enum class Npcs { Spared, Included };
  Creature* target(Npcs npcs = Npcs::Included) const {
    return creatureThat(
        [&](const Creature& c) { return !c.isLocalPlayer() && (npcs == Npcs::Included || !c.isNpc()); });
  }
  static bool attack(Creature* creature) {
    if (creature) session().attack(creature);
    return creature;
  }
  bool attackWithAlt() {
    return keyboard().isAltPressed() && attack(creatureThat([](const Creature& c) { return !c.isNpc(); }));
  }

  GameInterface& screen_;
  LocalPlayer& player_;
  const ThingClick& click_;
  const int modifiers_;
};

}  // namespace

bool answerClick(GameInterface& screen, const ThingClick& click) {
  LocalPlayer* player = session().localPlayer();
  const bool isMeant = click.button == MouseButton::Left || click.button == MouseButton::Right;
  return player && isMeant && ClickRules(screen, *player, click).answer();
}

bool areBothButtonsDown(MouseButton released) {
  if (released != MouseButton::Left && released != MouseButton::Right) return false;
  return Window::the().isButtonPressed(released == MouseButton::Left ? MouseButton::Right : MouseButton::Left);
}

}  // namespace qn::game_interface
