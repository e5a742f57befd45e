#pragma once

#include <functional>
#include <string>

#include "engine/game/creature.h"
#include "modules/modulelib/registry.h"

namespace qn {

/// What a menu is about. Each of the things may be none.
struct MenuThings {
  Point position;
  Ref<Thing> look, use;
  Ref<Creature> creature;
};

/// Entries that are there only while another module supplies them. The menu knows their texts, their places, and for
/// which things and versions they show: the thing that is named here is never none.
enum class MenuEntry {
  Cyclopedia,         // chosen: show `look` there
  WeaponProficiency,  // chosen: open the window for `look`
  PreyDialog,         // chosen: open the window
  PrivateChat,        // holds: the player has a channel of his own, to which `creature` may be invited
  Ignore,             // holds: `creature` is ignored; chosen: change that
  RuleViolation,      // holds: the player may report; chosen: report `creature`
  LootContainers,     // chosen: open or close the window
  LootList,           // holds: `look` is taken from corpses; chosen: change that
};

struct MenuSupply {
  std::function<void(const MenuThings&)> chosen = {};
  std::function<bool(const MenuThings&)> holds = {};
};

/// An entry of a script or a module at the menu's end. Those of a category stand together, below a separator.
struct MenuHook {
  std::string category, name;  // the name is its text
  std::function<void(const MenuThings&)> callback;
  std::function<bool(const MenuThings&)> condition;
  std::string shortcut = {};
};

/// The menu of a thing or a creature, with what others add to it. Everything added ends with its owner.
///
///     screen->thingMenu().supply(this, MenuEntry::PreyDialog, {.chosen = [this](const MenuThings&) { show(); }});
class ThingMenu {
 public:
  /// Nothing shows outside a game, or while the player aims.
  void display(const MenuThings& things) const;

  void supply(Object* owner, MenuEntry entry, MenuSupply supply);
  std::optional<MenuSupply> supplied(MenuEntry entry) const;

  /// It takes the place of its namesake in the category.
  void addHook(Object* owner, MenuHook hook);
  /// Without a name, all of the category.
  void removeHook(const std::string& category, const std::optional<std::string>& name = {});
  bool isHookCategoryEmpty(const std::string& category) const;
  std::vector<MenuHook> hooks() const { return hooks_.entries(); }

 private:
  Registry<MenuSupply> supplies_;
  Registry<MenuHook> hooks_;
};

}  // namespace qn
