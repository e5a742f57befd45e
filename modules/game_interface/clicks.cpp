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

constexpr int kGreetingReach = 3;

bool isLootable(const Thing* thing) {
  return thing && (thing->has(ThingAttribute::Container) || thing->has(ThingAttribute::LyingCorpse));
}

/// The rules for one click. Each answers whether it wants it; the first that does ends the search, and has said what
/// the click does.
class ClickRules {
 public:
  ClickRules(GameInterface& screen, const ThingClick& click) : screen_(screen), click_(click) { isWanted_ = choose(); }
  ClickRules(const ClickRules&) = delete;

  const Thing* target() const { return target_; }
  bool isWalk() const { return isWalk_; }
  bool answer() const {
    if (deed_) {
      deed_();
      screen_.noteHand();
    }
    return isWanted_;
  }

 private:
  bool choose() {
    if (!player_ || (click_.button != MouseButton::Left && click_.button != MouseButton::Right)) return false;
    if (isLookWithBothButtons() && look()) return true;
    if (isPlain(MouseButton::Right) && (options().classicControl || options().talkOnRightClick) && greet()) return true;
    if (isOnPhone()) return phone() || walk();
    if (options().classicControl) return loot() || classic() || walk();
    return (options().smartLeftClick && isPlain(MouseButton::Left) && smartLeft()) || regular() || walk();
  }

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
      return isLootable(click_.use) && !containerAround(*click_.use) ? open(*click_.use) : menu();
    }
    return openBeside() || attackWithAlt();
  }

  bool smartLeft() {
    if (greet() || attack(creature(Npcs::Spared))) return true;
    if (click_.use) return smartUse(*click_.use);
    if (click_.look) {
      const Tile* tile = World::the().tile(click_.look->position());
      if (!click_.place || !tile || !tile->isWalkable()) return look();
    }
    return click_.place && walkTo(*click_.place);
  }

  bool smartUse(Thing& thing) {
    const bool isLoot = isLootable(&thing), isPortable = thing.has(ThingAttribute::Pickupable);
    if (thing.has(ThingAttribute::Usable) || (thing.has(ThingAttribute::MultiUse) && !isLoot))
      return openOrUse(thing.has(ThingAttribute::Container));
    if (isLoot && (containerAround(thing) || isPortable)) return does(&thing, [&thing] { openInPlace(thing); });
    if (isLoot && canQuickLoot()) return lootQuickly(thing);
    const bool isWalkedOn = isLoot || thing.has(ThingAttribute::Ground) || thing.has(ThingAttribute::Splash) ||
                            thing.has(ThingAttribute::FloorChange);
    isWalk_ = !isPortable;
    return does(isWalkedOn ? nullptr : &thing, [this, &thing, isLoot, isPortable] {
      // Only the server knows whether this has an effect.
      if (!isLoot) session().send(request::Use{thing.reference()});
      if (isPortable)
        pickUp(thing);
      else if (click_.place)
        player_->autoWalkTo(*click_.place);
    });
  }

  bool loot() {
    const bool isRight = isPlain(MouseButton::Right);
    const bool isShiftRight = click_.button == MouseButton::Right && isShiftOnly();
    Thing* const thing = click_.use;
    switch (lootMode()) {
      case LootMode::Right:
        if (isShiftRight) return openOrUse(isLootable(thing));
        if (!isRight) return false;
        if (attack(creature())) return true;
        if (isLootable(thing) && !containerAround(*thing) && !thing->has(ThingAttribute::Pickupable))
          return lootOrOpen(*thing);
        return openOrUse(isLootable(thing)) || take();
      case LootMode::ShiftRight:
        if (isRight) return attack(creature()) || openOrUse(isLootable(thing));
        if (!isShiftRight) return false;
        return isLootable(thing) && canQuickLoot() ? lootQuickly(*thing) : take();
      case LootMode::Left:
        if (isRight) return attack(creature()) || openOrUse(isLootable(thing)) || menu();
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
    const auto spendIf = [&](bool hasTarget) {
      if (!hasTarget) return;
      deed_ = [deed = deed_, reset = panels.front().reset] {
        reset();
        InputRouter::the().changeMouseMeaning();
        deed();
      };
    };
    if (shortcut == "look") {
      spendIf(look());
    } else if (shortcut == "use") {
      spendIf(click_.use && openOrUse(click_.use->has(ThingAttribute::Container)));
    } else if (shortcut == "attack") {
      spendIf(attack(creature()));
    } else if (shortcut == "follow") {
      spendIf(follow(creature()));
    } else if ((shortcut.empty() || shortcut == "none") && npcOnFloor()) {
      return greet() || walkTo(click_.creature->position());
    } else {
      return !click_.place && click_.use && menu();
    }
    return true;
  }

  /// What is left when no rule wants the click.
  bool walk() {
    const bool isWalk = click_.place && isPlain(MouseButton::Left);
    const bool isLooting = options().classicControl && lootMode() == LootMode::Left;
    const bool stays = !isWalk || (isLooting && (isLootable(click_.use) || portable()));
    isWalk_ = !stays;
    does(nullptr, [this, stays] {
      player_->stopAutoWalk();
      if (stays) return;
      player_->autoWalkTo(*click_.place);
      if (options().autoChaseOverride && session().attackedCreature() &&
          session().chaseMode() == ChaseMode::ChaseOpponent)
        session().send(request::SetChaseMode{ChaseMode::DontChase});
    });
    return isWalk;
  }

  // What the click does

  bool does(const Thing* target, std::function<void()> deed) {
    target_ = target;
    deed_ = std::move(deed);
    return true;
  }

  bool walkTo(const Position& place) {
    isWalk_ = true;
    return does(nullptr, [this, place] { player_->autoWalkTo(place); });
  }
  bool menu() {
    return does(nullptr, [this] { screen_.createThingMenu(click_.point, click_.look, click_.use, click_.creature); });
  }
  bool look() {
    return click_.look && does(nullptr, [this] { lookAt(*click_.look); });
  }

  bool openOrUse(bool opens) {
    if (!click_.use) return false;
    return does(click_.use, [this, opens] {
      auto* item = dynamic_cast<Item*>(click_.use);
      if (opens)
        openInPlace(*click_.use);
      else if (item && item->has(ThingAttribute::MultiUse))
        screen_.startUseWith(*item);
      else
        session().send(request::Use{click_.use->reference()});
    });
  }
  bool open(const Thing& thing) {
    return does(&thing, [&thing] { openInNewWindow(thing); });
  }
  bool openBeside() {
    return keyboard().isPrimaryShiftModifierOnly(modifiers_) && click_.use &&
           click_.use->has(ThingAttribute::Container) && open(*click_.use);
  }

  bool lootQuickly(const Thing& thing) {
    return does(&thing, [&thing] { quickLoot(thing); });
  }
  /// Nobody wants his own chest or a locker looted.
  bool lootOrOpen(const Thing& thing) {
    return thing.has(ThingAttribute::LyingCorpse) && canQuickLoot() ? lootQuickly(thing) : open(thing);
  }

  /// Also what lies under the player's own feet.
  const Thing* portable() const {
    const Thing* thing = click_.look == player_ ? click_.use : click_.look;
    return thing && !thing->isCreature() && thing->has(ThingAttribute::Pickupable) ? thing : nullptr;
  }
  bool take() {
    const Thing* thing = portable();
    return thing && does(thing, [thing] { pickUp(*thing); });
  }

  bool npcOnFloor() const {
    return click_.creature && click_.creature->isNpc() && click_.creature->position().z == player_->position().z;
  }
  bool greet() {
    const bool isHeard =
        npcOnFloor() && stepsBetween(player_->position(), click_.creature->position()) <= kGreetingReach;
    return isHeard && does(nullptr, sayHi);
  }

  /// Of the creature where the character would walk to and the one that was clicked, the first that is wanted.
  template <class Wanted>
  Creature* creatureThat(Wanted wanted) const {
    if (click_.creatureAtPlace && wanted(*click_.creatureAtPlace)) return click_.creatureAtPlace;
    Creature* clicked = click_.creature;
    return clicked && wanted(*clicked) && click_.place && clicked->position().z == click_.place->z ? clicked : nullptr;
  }
  enum class Npcs { Spared, Included };
  Creature* creature(Npcs npcs = Npcs::Included) const {
    return creatureThat(
        [&](const Creature& c) { return !c.isLocalPlayer() && (npcs == Npcs::Included || !c.isNpc()); });
  }
  /// His own summon is attacked by its menu or its row in the battle list: on the map he means the corpse or square
  /// under it. So it is with a friend, or a friend's summon, who stands on a corpse or ladder: in secure mode the game
  /// would only take his target away.
  bool attack(Creature* creature) {
    if (!creature || creature->creatureType() == CreatureType::SummonOwn) return false;
    const Creature& fighter = World::the().masterOrSelf(*creature);
    const bool isMarked = fighter.skull() != Skull::None && fighter.skull() != Skull::Green;  // green: of his party
    if (fighter.isPlayer() && !isMarked && session().isSafeFight() && meansThing()) return false;
    return does(creature, [creature] { session().attack(creature); });
  }
  bool meansThing() const {
    return isLootable(click_.use) || (click_.use && click_.use->has(ThingAttribute::ForceUse));
  }
  bool follow(Creature* creature) {
    return creature && does(creature, [creature] { session().follow(creature); });
  }
  /// Alt that is still down for a hotkey such as Alt+Q means the same on a monster.
  bool attackWithAlt() {
    Creature* const target = creature(Npcs::Spared);
    const int modifiers = target && target->isMonster() ? modifiers_ | Window::the().modifiers() : modifiers_;
    return modifiers & AltModifier && attack(target);
  }

  GameInterface& screen_;
  const ThingClick& click_;
  LocalPlayer* const player_ = session().localPlayer();
  const int modifiers_ = InputRouter::the().modifiers();
  const Thing* target_ = nullptr;
  std::function<void()> deed_;
  bool isWalk_ = false, isWanted_ = false;
};

}  // namespace

const Thing* targetOf(GameInterface& screen, const ThingClick& click) { return ClickRules(screen, click).target(); }
bool isWalk(GameInterface& screen, const ThingClick& click) { return ClickRules(screen, click).isWalk(); }
bool answerClick(GameInterface& screen, const ThingClick& click) { return ClickRules(screen, click).answer(); }

bool areBothButtonsDown(MouseButton released) {
  if (released != MouseButton::Left && released != MouseButton::Right) return false;
  return Window::the().isButtonPressed(released == MouseButton::Left ? MouseButton::Right : MouseButton::Left);
}

}  // namespace qn::game_interface
