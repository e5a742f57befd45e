// The two menus of a battle list, and the dialog that names it.

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/game_battle/battle_list_instance.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_battle {

// The id of each menu entry is also the name of its filter, which serves both for the check mark
// and for the action.
void BattleListInstance::showContextMenu(const Widget& button) {
  const auto menu = createGameMenu("BattleListSubMenu");
  for (const Ref<Widget>& entry : menu->children()) {
    if (entry->id() == "HorizontalSeparator") continue;
    entry->setChecked(stored_.getFilter(entry->id()));
    // The id is copied because the entry goes with the menu. The menu is held by a plain pointer,
    // as a counted one inside its own entry would keep it alive.
    connect(this, entry->clicked, [this, menu = menu.get(), id = entry->id()] {
      menu->destroy();
      onMenuAction(id);
    });
  }
  // Opens to the left: with the button's middle at 500 and a width of 100, the menu spans 400 to
  // 500.
  menu->display(button.rect().center() - Point{menu->width(), 0});
}

void BattleListInstance::onMenuAction(const std::string& id) {
  if (id == "editBattleListName")
    openEditNameDialog();
  else if (id == "openNewBattleList")
    newListWanted();
  else
    setFilter(id);
}

void BattleListInstance::showWindowMenu(Point at) {
  const auto menu = createGameMenu();
  const auto add = [&](const std::string& text, std::function<void()> action) {
    // The menu may outlive the list, so the action, which uses the list, runs only while that
    // still exists.
    menu->addOption(text, [self = Weak<BattleListInstance>(this), action] {
      if (self) action();
    });
  };
  add(tr("Edit Name"), [this] { openEditNameDialog(); });
  // The main list can only be renamed from here.
  if (!isMain()) {
    add(tr("Create New Battle List"), [this] { newListWanted(); });
    add(tr("Clear Configurations"), [this] { clearAllConfigurations(); });
    add(tr("Close Battle List"), [this] { dismissed(); });
  }
  menu->display(at);
}

void BattleListInstance::openEditNameDialog() {
  if (nameDialog_) return nameDialog_->find("newBattleListName").focus();
  WindowWidget& dialog = *loadLayout<WindowWidget>("/game_battle/style/changeListName");
  nameDialog_ = &dialog;
  Widget& edit = dialog.find("newBattleListName");
  // The usual name is not filled in, so the field starts out empty for it.
  if (const std::string name = stored_.name(); name != ListSettings::usualName()) edit.setText(name);
  edit.focus();

  const auto cancel = [&dialog] { dialog.destroy(); };
  const auto accept = [this, &dialog, &edit] {
    // The text is read first, since the field is destroyed with the dialog.
    setName(edit.text());
    dialog.destroy();
  };
  connect(&dialog, dialog.find("buttonOk").clicked, accept);
  connect(&dialog, dialog.enterPressed, accept);
  connect(&dialog, dialog.find("closeButton").clicked, cancel);
  connect(&dialog, dialog.escapePressed, cancel);
  connect(&dialog, session().gameEnded, cancel);
}

}  // namespace qn::game_battle
