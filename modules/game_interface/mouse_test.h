/*
 * Prepares a game for tests of clicks, drags and menus. The constructor installs a small set of
 * thing definitions and then loads the game interface; tests bring in creatures and containers
 * through server events, as a real game would, and get back the objects that the client made of
 * them. Further helpers hold modifier keys down and find the menu that is open.
 */
#pragma once

#include "engine/graphics/keys.h"
#include "engine/graphics/window.h"
#include "engine/protocol/messages/containers.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/popup_menu.h"
#include "modules/game_interface/game_interface.h"
#include "modules/module_test.h"

namespace qn::game_interface {

/// A game with one thing of each kind that the mouse tells apart.
class MouseTest : public ModuleTest {
 protected:
  // The ids run on from kBag, so kLadder is kBag + 5, while kLocker has a fixed number. An id
  // added to the run must not meet one already in use.
  enum : std::uint16_t { kLever = kBag + 1, kRune, kCorpse, kChair, kLadder, kLocker = 3497 };
  enum : std::uint32_t { kRat = 1, kNpc, kBob };

  MouseTest() {
    using enum ThingAttribute;
    Definitions definitions;
    definitions.things[0] = {
        {.id = kGrass, .attributes = {Ground, NotMoveable}, .groundSpeed = 100},
        {.id = kSword, .attributes = {Pickupable}, .cyclopediaType = 1, .equipment = Equipment{.proficiencyId = 1}},
        {.id = kCoin, .attributes = {Pickupable, Stackable}},
        {.id = kBag, .attributes = {Pickupable, Container, Usable}},
        {.id = kLever, .attributes = {Usable, NotMoveable}},
        {.id = kRune, .attributes = {Pickupable, MultiUse}},
        {.id = kCorpse, .attributes = {Container, LyingCorpse}},
        {.id = kChair, .attributes = {Rotateable, Wrapable}},
        {.id = kLadder, .attributes = {ForceUse, NotMoveable}},
        {.id = kLocker, .attributes = {Container, NotMoveable}},
    };
    // The definitions go in before the module is loaded, so that it starts with these things
    // already known.
    ThingTypes::the().setDefinitions(std::move(definitions));
    load({"game_interface"});
  }

  static GameInterface& screen() { return *loaded<GameInterface>(); }

  /// Where the client has no module of this name, an empty one takes its place.
  static void loadOrStandIn(const char* name) {
    ModuleLoader& loader = ModuleLoader::the();
    // An empty module is enough for code that merely asks the loader for a name, as the menu does
    // before it offers to inspect. It is added only when the name is absent, so repeated calls do
    // not register it twice.
    if (std::ranges::count(loader.modules(), name, &ModuleLoader::Entry::name) == 0)
      loader.add(*new ModuleDescriptor{name, [] { return make<Module>(); }}, "/modules/game_interface");
    loader.load(name);
  }

  // The id decides name and kind: kRat is a monster, kNpc an NPC, and any other id a player called
  // Bob. There must already be a tile at the place, and the creature returned is the top one
  // there.
  static Creature& bring(std::uint32_t id, const Position& place) {
    ThingData thing = creature(id, id == kRat ? "Rat" : id == kNpc ? "Sela" : "Bob");
    thing.creature->type = id == kRat ? CreatureType::Monster : id == kNpc ? CreatureType::Npc : CreatureType::Player;
    server(event::AddThing{place, 255, thing});
    return *World::the().tile(place)->topCreature();
  }

  /// Window 0, with one item.
  static Item& inBag(ItemData item, bool hasParent = false) {
    // Passing true for hasParent makes the bag look as if it lay in another container, which the
    // "Move up" entry requires.
    event::ContainerOpen open{.item = {kBag}, .name = "bag", .capacity = 8, .size = 1, .hasParent = hasParent};
    open.items = {item};
    server(open);
    return *session().container(0)->item(0);
  }

  /// Holds modifier keys down for its lifetime.
  struct Holding {
    explicit Holding(std::vector<int> held) : keys(std::move(held)) {
      for (int key : keys) Window::the().simulateKey(key, 0, true);
    }
    // Releases the keys even when a test leaves its scope early, so that none stays down for what
    // follows.
    ~Holding() {
      for (int key : keys) Window::the().simulateKey(key, 0, false);
    }
    std::vector<int> keys;
  };

  // Finds the menu as the widget that has grabbed the mouse; null when nothing has, or when it is
  // another kind of widget.
  static PopupMenu* openMenu() { return dynamic_cast<PopupMenu*>(InputRouter::the().mouseGrabber()); }
};

}  // namespace qn::game_interface
