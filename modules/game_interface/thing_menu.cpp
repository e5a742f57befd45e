/*
 * Keeps what other modules add to the menu of a thing, and opens that menu. Supplies and hooks lie
 * in two registries under text ids, each with its owner. Every display builds a new menu, handing
 * this object to addMenuEntries.
 */
#include "modules/game_interface/thing_menu.h"

#include "engine/game/session.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_interface/menu_entries.h"
#include "modules/game_interface/passed_keys.h"
#include "modules/modulelib/game_menu.h"

namespace qn {

using namespace game_interface;

namespace {
std::string idOf(MenuEntry entry) { return std::to_string(static_cast<int>(entry)); }
// The line break keeps "ab" with "c" apart from "a" with "bc".
std::string idOf(const MenuHook& hook) { return hook.category + '\n' + hook.name; }
}  // namespace

void ThingMenu::display(const MenuThings& things) const {
  if (!session().isOnline()) return;
  const auto menu = createGameMenu();
  addMenuEntries(*menu, things, *this);
  // He goes on running and healing meanwhile.
  if (const auto* screen = loaded<GameInterface>()) passKeysOn(*menu, screen->rootPanel());
  menu->display(things.position);
}

void ThingMenu::supply(Object* owner, MenuEntry entry, MenuSupply supply) {
  supplies_.add(owner, idOf(entry), 0, std::move(supply));
}

std::optional<MenuSupply> ThingMenu::supplied(MenuEntry entry) const { return supplies_.find(idOf(entry)); }

void ThingMenu::addHook(Object* owner, MenuHook hook) {
  // Made in a statement of its own, before the hook is moved from.
  std::string id = idOf(hook);
  hooks_.add(owner, std::move(id), 0, std::move(hook));
}

void ThingMenu::removeHook(const std::string& category, const std::optional<std::string>& name) {
  // hooks() returns a copy, so removing entries does not disturb the loop.
  for (const MenuHook& hook : hooks())
    if (hook.category == category && (!name || hook.name == *name)) hooks_.remove(idOf(hook));
}

bool ThingMenu::isHookCategoryEmpty(const std::string& category) const {
  return std::ranges::count(hooks(), category, &MenuHook::category) == 0;
}

}  // namespace qn
