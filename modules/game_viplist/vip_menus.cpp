// The menus of the list and of its rows.

#include "engine/base/ownership.h"
#include "engine/graphics/window.h"
#include "engine/protocol/messages/chat.h"
#include "modules/game_console/console.h"
#include "modules/game_viplist/vip_list.h"
#include "modules/modulelib/game_menu.h"

namespace qn {

using namespace game_viplist;

namespace {

// The action in EditVipGroup that removes a group; the id says which one, and the name stays
// empty.
constexpr std::uint8_t kRemoveGroup = 3;

// Two keys for one order: the menu of the list hands key to sortBy, that of a row longKey.
struct SortOption {
  std::string text;
  const char *key, *longKey;
};
std::vector<SortOption> sortOptions() {
  return {{tr("Sort by name"), "name", "byName"},
          {tr("Sort by type"), "type", "byType"},
          {tr("Sort by status"), "status", "byState"}};
}

bool hasGroups() { return session().hasFeature(Feature::GameVipGroups); }

/// It ends with the game and with its owner.
Ref<PopupMenu> newMenu(Object* owner) {
  const auto menu = createGameMenu();
  endWith(owner, *menu);
  return menu;
}

}  // namespace

void VipList::addOfflineOption(PopupMenu& menu) {
  // Read once, when the menu is built. The option then does what its text says, even if the
  // setting changes while the menu is open.
  const bool on = hidesOffline();
  menu.addOption(on ? tr("Show offline VIPs") : tr("Hide offline VIPs"), [this, on] { hideOffline(!on); });
}

void VipList::addGroupedOption(PopupMenu& menu) {
  const bool on = isGrouped();
  // A server without groups gets no such option, whatever the setting says.
  if (hasGroups()) menu.addOption(on ? tr("Hide groups") : tr("Show groups"), [this, on] { setGrouped(!on); });
}

void VipList::showListMenu(Point at) {
  const auto menu = newMenu(this);
  menu->addOption(tr("Add new VIP"), [this] { createAddWindow(); });
  menu->addSeparator();
  if (hasGroups()) {
    menu->addOption(tr("Add new group"), [this] { createAddGroupWindow(); });
    menu->addSeparator();
  }
  // The order in force is not offered again. Both sides go through sortKeyNamed, so what is
  // compared is the key that a name stands for, not its spelling.
  const auto current = sortKeyNamed(getSortedBy().value_or(""));
  for (const SortOption& option : sortOptions())
    if (sortKeyNamed(option.key) != current) menu->addOption(option.text, [this, key = option.key] { sortBy(key); });
  addOfflineOption(*menu);
  addGroupedOption(*menu);
  menu->display(at);
}

// A row with an entry is a friend, one without is the heading of a group. Where the server has
// groups, a row without an entry must carry its group, which is read below.
void VipList::showRowMenu(const Row& row, Point at) {
  const auto menu = newMenu(this);
  // A copy, like the id: the options run when they are chosen, and the row is only lent for this
  // call.
  const std::string name = row.entry ? row.entry->playerName : "";
  if (row.entry) {
    const std::uint32_t id = row.entry->playerId;
    menu->addOption(tr("Edit %s", name), [this, id] { createEditWindow(id); });
    menu->addOption(tr("Remove %s", name), [this, id] { removeVip(id); });
    if (row.entry->vipState == VipState::Online)
      menu->addOption(tr("Message to %s", name), [name] { session().send(request::OpenPrivateChannel{name}); });
  }
  menu->addOption(tr("Add new VIP"), [this] { createAddWindow(); });
  // Inviting and excluding need a channel of one's own, which only the console knows of, and that
  // module may not be loaded.
  if (auto* console = loaded<Console>(); row.entry && console && console->hasOwnChannel()) {
    menu->addSeparator();
    menu->addOption(tr("Invite to private chat"), [name] { session().send(request::InviteToOwnChannel{name}); });
    menu->addOption(tr("Exclude from private chat"), [name] { session().send(request::ExcludeFromOwnChannel{name}); });
  }
  if (hasGroups()) {
    menu->addSeparator();
    // The entry is looked at first, so the group of a friend's row is not touched. A heading that
    // is not editable gets neither option, but still the one for a new group.
    if (const auto group = row.group; !row.entry && group->editable) {
      menu->addOption(tr("Edit group %s", group->name),
                      [this, group] { createEditGroupWindow(group->name, group->id); });
      menu->addOption(tr("Remove group %s", group->name), [group] {
        session().send(request::EditVipGroup{kRemoveGroup, group->id, ""});
      });
    }
    menu->addOption(tr("Add new group"), [this] { createAddGroupWindow(); });
  }
  menu->addSeparator();
  addOfflineOption(*menu);
  // Here all orders are offered, also the present one, unlike in the menu of the list.
  for (const SortOption& option : sortOptions())
    menu->addOption(option.text, [this, key = option.longKey] { sortBy(key); });
  addGroupedOption(*menu);
  if (row.entry) {
    menu->addSeparator();
    menu->addOption(tr("Copy Name"), [name] { Window::the().setClipboardText(name); });
  }
  menu->display(at);
}

}  // namespace qn
