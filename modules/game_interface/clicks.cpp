/*
 * Decides what a left or right click on a thing or place means, and does it. answerClick() builds
 * the rules for one click, which look at the options, the modifier keys and what was clicked, and
 * return a Deed or an empty one. The first filled Deed wins, in the order of both buttons,
 * greeting, the chosen controls and walking. Rules merely decide; the effects wait in the Deed
 * until answerClick() has checked that its target is still in place.
 */
#include "modules/game_interface/clicks.h"

#include "engine/game/world.h"
#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/protocol/messages/combat.h"
#include "engine/toolkit/input_router.h"
#include "modules/client_options/options.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/thing_requests.h"

namespace qn::game_interface {
namespace {

enum class LootMode { Right, ShiftRight, Left };

// Steps up to which an NPC is greeted, this number included: at 3 the greeting is said, at 4 it is
// not.
constexpr int kGreetingReach = 3;

bool isLootable(const Ref<Thing>& thing) {
  return thing && (thing->has(ThingAttribute::Container) || thing->has(ThingAttribute::LyingCorpse));
}

/// What a click does; an empty one is nothing.
struct Deed {
  std::function<void()> act = {};
  const Thing* target = nullptr;  // it must still be there
  explicit operator bool() const { return bool(act); }
};

// All the deeds in the list are made before one is picked, so a rule must not send or change
// anything while it decides. Such effects belong in act.
Deed firstOf(std::initializer_list<Deed> deeds) {
  const auto found = std::ranges::find_if(deeds, &Deed::operator bool);
  return found == deeds.end() ? Deed() : *found;
}

/// The rules for one click. Each returns what it makes of the click, or nothing: then the next one is asked.
class ClickRules {
 public:
  // Keeps references, and the deeds point back at this object. A deed must therefore be carried
  // out while the rules and the click still exist.
  ClickRules(GameInterface& screen, LocalPlayer& player, const ThingClick& click)
      : screen_(screen), player_(player), click_(click) {}

  Deed deed() const {
    // A plain right click on an NPC in reach greets him ahead of the controls, which would
    // otherwise use something or open a menu.
    const bool mayGreet = isPlain(MouseButton::Right) && (options().classicControl || options().talkOnRightClick);
    return firstOf({lookWithBothButtons(), mayGreet ? greet() : Deed(), byControls(), walk()});
  }

 private:
  bool isPlain(MouseButton button) const { return click_.button == button && modifiers_ == 0; }
  // Compares the whole set of modifiers, so Shift together with another key does not count.
  bool isShiftOnly() const { return modifiers_ == ShiftModifier; }
  bool isPrimaryOnly() const { return keyboard().isPrimaryModifierOnly(modifiers_); }
  static LootMode lootMode() { return static_cast<LootMode>(options().lootControlMode); }

  // The controls

  Deed byControls() const {
    // On a phone the classic and smart click options do not choose the rules; the tap shortcuts
    // do.
    if (isOnPhone()) return phone();
    return options().classicControl ? firstOf({loot(), classic()}) : firstOf({smartLeft(), regular()});
  }

  /// Whichever comes up first. A corpse is looted if that is the right one.
  Deed lookWithBothButtons() const {
    const bool lootsCorpse =
        click_.button == MouseButton::Right && click_.look && click_.look->has(ThingAttribute::LyingCorpse);
    const bool isMeant = options().classicControl && !isOnPhone() && !lootsCorpse && areBothButtonsDown(click_.button);
    return isMeant ? look() : Deed();
  }

  Deed regular() const {
    if (isPlain(MouseButton::Right)) return menu();
    if (isShiftOnly()) return look();
    if (isPrimaryOnly() && click_.use) {
      // Without smart clicks the primary modifier opens a container and uses other things. With
      // them, loot that lies in no container opens in a new window, and the rest gets the menu.
      if (!options().smartLeftClick) return openOrUse(click_.use->has(ThingAttribute::Container));
      return isLootable(click_.use) && !containerAround(*click_.use) ? open(*click_.use) : menu();
    }
    return firstOf({openBeside(), attackWithAlt()});
  }

  // Goes from the most particular meaning to the least: greet, attack, use, look, walk. NPCs are
  // left out of the attack, so one out of hearing falls through to the later steps.
  Deed smartLeft() const {
    if (!options().smartLeftClick || !isPlain(MouseButton::Left)) return {};
    if (const Deed deed = firstOf({greet(), attack(creature(Npcs::Spared))})) return deed;
    if (click_.use) return smartUse(*click_.use);
    if (click_.look) {
      // A thing that can just be looked at does not stop a walk over its tile. It is looked at if
      // the tile cannot be walked on or the click names no place.
      const Tile* tile = World::the().tile(click_.look->position());
      if (!click_.place || !tile || !tile->isWalkable()) return look();
    }
    return click_.place ? walkTo(*click_.place) : Deed();
  }

  Deed smartUse(Thing& thing) const {
    const bool isLoot = isLootable(&thing), isPortable = thing.has(ThingAttribute::Pickupable);
    // A multi-use container is still loot, so it is left to the lines below unless it is also
    // marked usable.
    if (thing.has(ThingAttribute::Usable) || (thing.has(ThingAttribute::MultiUse) && !isLoot))
      return openOrUse(thing.has(ThingAttribute::Container));
    // A bag inside another container, or one that can be carried, opens in place; a corpse on the
    // ground goes on to quick looting.
    if (isLoot && (containerAround(thing) || isPortable)) return {[&thing] { openInPlace(thing); }, &thing};
    if (isLoot && canQuickLoot()) return lootQuickly(thing);
    // For what no case above has settled. Loot gets here when quick looting is not possible, and
    // then no use is sent: the character just walks to it.
    const auto tryAndGo = [this, &thing, isLoot, isPortable] {
      // Only the server knows whether this has an effect.
      if (!isLoot) session().send(request::Use{thing.reference()});
      if (isPortable)
        pickUp(thing);
      else if (click_.place)
        player_.autoWalkTo(*click_.place);
    };
    return {tryAndGo, &thing};
  }

  // The three modes differ in which click loots. Where a mode returns nothing, classic() is asked
  // next.
  Deed loot() const {
    const bool isRight = isPlain(MouseButton::Right);
    const bool isShiftRight = click_.button == MouseButton::Right && isShiftOnly();
    const Ref<Thing>& thing = click_.use;
    switch (lootMode()) {
      case LootMode::Right:
        if (isShiftRight) return openOrUse(isLootable(thing));
        if (!isRight) return {};
        if (const Deed deed = attack(creature())) return deed;
        // A corpse on the ground is looted or opened in a new window. A bag that can be picked up,
        // or one inside a container, goes on to the next line and opens in place.
        if (isLootable(thing) && !containerAround(*thing) && !thing->has(ThingAttribute::Pickupable))
          return lootOrOpen(*thing);
        return firstOf({openOrUse(isLootable(thing)), take()});
      case LootMode::ShiftRight:
        // Plain right attacks or opens here; looting and picking up need Shift as well.
        if (isRight) return firstOf({attack(creature()), openOrUse(isLootable(thing))});
        if (!isShiftRight) return {};
        return isLootable(thing) && canQuickLoot() ? lootQuickly(*thing) : take();
      case LootMode::Left:
        // The menu is what remains when there is neither a creature to attack nor a thing to use.
        if (isRight) return firstOf({attack(creature()), openOrUse(isLootable(thing)), menu()});
        if (!isPlain(MouseButton::Left)) return {};
        return isLootable(thing) && !containerAround(*thing) ? lootOrOpen(*thing) : take();
    }
    // Reached if the option holds a number outside the three modes, since lootMode() casts it
    // without a check.
    return {};
  }

  Deed classic() const {
    return firstOf({openBeside(), isShiftOnly() ? look() : Deed(), isPrimaryOnly() && click_.use ? menu() : Deed(),
                    attackWithAlt()});
  }

  Deed phone() const {
    if (click_.button == MouseButton::Right) return menu();
    const std::vector<TapShortcuts> panels = screen_.tapShortcuts.entries();
    // The first panel alone counts. The shortcuts below call spend() just for a name that is not
    // empty, so that panel exists when its reset is taken.
    const std::string chosen = panels.empty() ? "" : panels.front().chosen();
    // The shortcut waits for a tap that finds its target.
    const auto spend = [&](const Deed& deed) {
      // A tap that misses still counts as a deed, one that does nothing. An empty Deed would let
      // walk() send the character off; this way he stays and the shortcut remains chosen.
      if (!deed) return Deed{[] {}};
      // The reset and the act are copied, because the list of panels is gone by the time the deed
      // is carried out.
      const auto resetAndAct = [reset = panels.front().reset, act = deed.act] {
        reset();
        InputRouter::the().changeMouseMeaning();
        act();
      };
      return Deed{resetAndAct, deed.target};
    };
    if (chosen == "look") return spend(look());
    if (chosen == "use") return spend(openOrUse(click_.use && click_.use->has(ThingAttribute::Container)));
    if (chosen == "attack") return spend(attack(creature()));
    if (chosen == "follow") return spend(follow(creature()));
    // With no shortcut chosen, an NPC on the same floor is greeted from three steps or fewer; from
    // farther off the character walks to him.
    if ((chosen.empty() || chosen == "none") && npcOnFloor())
      return firstOf({greet(), walkTo(click_.creature->position())});
    // A tap on a thing without a place on the map opens its menu. Other taps are left to walk().
    return !click_.place && click_.use ? menu() : Deed();
  }

  /// What is left when no rule wants the click.
  Deed walk() const {
    if (!click_.place || !isPlain(MouseButton::Left)) return {};
    const bool isLooting = options().classicControl && lootMode() == LootMode::Left;
    // In this mode a left click on loot or on something portable is not a wish to walk there, so
    // the character only stops.
    if (isLooting && (isLootable(click_.use) || portable())) return {[this] { player_.stopAutoWalk(); }};
    return {[this] {
      player_.stopAutoWalk();
      player_.autoWalkTo(*click_.place);
      // Chasing would pull the character back to his opponent, so with this option a walk by hand
      // turns the chase off. The attack itself goes on.
      if (options().autoChaseOverride && session().attackedCreature() &&
          session().chaseMode() == ChaseMode::ChaseOpponent)
        session().send(request::SetChaseMode{ChaseMode::DontChase});
    }};
  }

  // What they do

  Deed walkTo(const Position& place) const {
    return {[this, place] { player_.autoWalkTo(place); }};
  }
  Deed menu() const {
    return {
        [this] { screen_.createThingMenu(click_.point, click_.look.get(), click_.use.get(), click_.creature.get()); }};
  }
  Deed look() const {
    if (!click_.look) return {};
    return {[this] { lookAt(*click_.look); }, click_.look.get()};
  }

  Deed openOrUse(bool opens) const {
    if (!click_.use) return {};
    const auto act = [this, opens] {
      auto* item = dynamic_cast<Item*>(click_.use.get());
      // Opening is tested first, so a multi-use container opens instead of waiting for a second
      // target.
      if (opens)
        openInPlace(*click_.use);
      else if (item && item->has(ThingAttribute::MultiUse))
        screen_.startUseWith(*item);
      else
        session().send(request::Use{click_.use->reference()});
    };
    return {act, click_.use.get()};
  }
  static Deed open(const Thing& thing) {
    return {[&thing] { openInNewWindow(thing); }, &thing};
  }
  Deed openBeside() const {
    const bool isMeant =
        keyboard().isPrimaryShiftModifierOnly(modifiers_) && click_.use && click_.use->has(ThingAttribute::Container);
    return isMeant ? open(*click_.use) : Deed();
  }

  static Deed lootQuickly(const Thing& thing) {
    return {[&thing] { quickLoot(thing); }, &thing};
  }
  /// Nobody wants his own chest or a locker looted.
  static Deed lootOrOpen(const Thing& thing) {
    // Just corpses are looted quickly, and only if that is possible; other things open in a new
    // window.
    return thing.has(ThingAttribute::LyingCorpse) && canQuickLoot() ? lootQuickly(thing) : open(thing);
  }

  /// Also what lies under the player's own feet.
  const Thing* portable() const {
    // A click on the player himself names him as the thing to look at, so the thing to use is
    // taken in his place.
    const Thing* thing = (click_.look == &player_ ? click_.use : click_.look).get();
    return thing && !thing->isCreature() && thing->has(ThingAttribute::Pickupable) ? thing : nullptr;
  }
  Deed take() const {
    const Thing* thing = portable();
    return thing ? Deed{[thing] { pickUp(*thing); }, thing} : Deed();
  }

  bool npcOnFloor() const {
    return click_.creature && click_.creature->isNpc() && click_.creature->position().z == player_.position().z;
  }
  Deed greet() const {
    const bool isHeard =
        npcOnFloor() && stepsBetween(player_.position(), click_.creature->position()) <= kGreetingReach;
    return isHeard ? Deed{sayHi} : Deed();
  }

  enum class Npcs { Spared, Included };
  /// Of the creature where the character would walk to and the one that was clicked, the first that may be meant.
  Creature* creature(Npcs npcs = Npcs::Included) const {
    const auto isMeant = [npcs](const Ref<Creature>& creature) {
      return creature && !creature->isLocalPlayer() && (npcs == Npcs::Included || !creature->isNpc());
    };
    // The creature at the walking place goes first. The clicked one counts if it stands on the
    // floor of that place; with no place there is none.
    if (isMeant(click_.creatureAtPlace)) return click_.creatureAtPlace.get();
    const bool isOnFloor = isMeant(click_.creature) && click_.place && click_.creature->position().z == click_.place->z;
    return isOnFloor ? click_.creature.get() : nullptr;
  }
  /// His own summon is attacked by its menu or its row in the battle list: on the map he means the corpse or square
  /// under it. So it is with a friend, or a friend's summon, who stands on a corpse or ladder: in secure mode the game
  /// would only take his target away.
  Deed attack(Creature* creature) const {
    if (!creature || creature->creatureType() == CreatureType::SummonOwn) return {};
    // A summon is judged by its master. In secure mode, the summon of an unmarked player on a
    // corpse gives no attack and leaves the click to the next rule; if the master has a marking
    // skull, it is attacked.
    const Creature& fighter = World::the().masterOrSelf(*creature);
    const bool isMarked = fighter.skull() != Skull::None && fighter.skull() != Skull::Green;  // green: of his party
    if (fighter.isPlayer() && !isMarked && session().isSafeFight() && meansThing()) return {};
    return {[creature] { session().attack(creature); }, creature};
  }
  bool meansThing() const {
    return isLootable(click_.use) || (click_.use && click_.use->has(ThingAttribute::ForceUse));
  }
  static Deed follow(Creature* creature) {
    return creature ? Deed{[creature] { session().follow(creature); }, creature} : Deed();
  }
  // Tests just the Alt bit, so Alt with further keys counts too.
  Deed attackWithAlt() const { return modifiers_ & AltModifier ? attack(creature(Npcs::Spared)) : Deed(); }

  GameInterface& screen_;
  LocalPlayer& player_;
  const ThingClick& click_;
  // Read once, so all the rules for a click see the same keys.
  const int modifiers_ = InputRouter::the().modifiers();
};

}  // namespace

bool answerClick(GameInterface& screen, const ThingClick& click) {
  LocalPlayer* player = session().localPlayer();
  if (!player || (click.button != MouseButton::Left && click.button != MouseButton::Right)) return false;
  const ClickRules rules(screen, *player, click);
  const Deed deed = rules.deed();
  // A click that means nothing stops the walk. If a deed's target has gone, nothing is done, yet
  // the click still counts as answered.
  if (!deed)
    player->stopAutoWalk();
  else if (!deed.target || session().isInPlace(*deed.target))
    deed.act();
  screen.noteHand();
  return bool(deed);
}

// Asks whether the other button is still held, since the given one is being released. Buttons
// besides left and right have no partner and give false.
bool areBothButtonsDown(MouseButton released) {
  if (released != MouseButton::Left && released != MouseButton::Right) return false;
  return Window::the().isButtonPressed(released == MouseButton::Left ? MouseButton::Right : MouseButton::Left);
}

}  // namespace qn::game_interface
