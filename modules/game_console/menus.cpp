/*
 * Builds the context menus for a chat line, a tab and the read-only half. What is offered is
 * decided once, when the menu opens, from the state of tabs, filter and channels. The options run
 * later, so they carry copies of names and texts, and reach tabs through onTab. Requests go
 * straight to the server, while the other options call back into the chat's parts.
 */
#include "modules/game_console/menus.h"

#include "engine/base/translate.h"
#include "engine/protocol/messages/dialogs.h"
#include "modules/game_console/saved_chat.h"
#include "modules/gamelib/players.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_console {

namespace {

/// The server may close the tab while its menu is open.
PopupMenu::Action onTab(ChatTab& tab, std::function<void(ChatTab&)> action) {
  // The weak reference is tested at the click, and the option does nothing if the tab has gone by
  // then.
  return [tab = Weak<ChatTab>(&tab), action] {
    if (tab) action(needed(tab.get()));
  };
}

// Must not be called for the player's own name; showLineMenu checks that. The invitations appear
// only while he has a channel of his own.
void addOtherPlayer(PopupMenu& menu, Chat& chat, const std::string& name) {
  menu.addOption(tr("Message to %s", name), sendAction(request::OpenPrivateChannel{name}));
  if (!hasVip(name)) menu.addOption(tr("Add to VIP list"), sendAction(request::AddVip{name}));
  if (chat.tabs.ownChannel()) {
    menu.addSeparator();
    menu.addOption(tr("Invite to private chat"), sendAction(request::InviteToOwnChannel{name}));
    menu.addOption(tr("Exclude from private chat"), sendAction(request::ExcludeFromOwnChannel{name}));
  }
  if (chat.filter.ignored.has(name))
    menu.addOption(tr("Unignore %s", name), [&chat, name] { chat.filter.unignore(name); });
  else
    menu.addOption(tr("Ignore %s", name), [&chat, name] { chat.filter.ignore(name); });
  menu.addSeparator();
}

// The lines are read at the click, so messages that came in while the menu was open are cleared or
// saved too.
void addClearAndSave(PopupMenu& menu, ChatTab& tab) {
  menu.addOption(tr("Clear Messages"), onTab(tab, [](ChatTab& chosen) { chosen.lines().clear(); }));
  menu.addOption(tr("Save Messages"), onTab(tab, [](ChatTab& chosen) {
                   saveChat(chosen.lines(), session().worldName(), session().characterName(), chosen.text());
                 }));
}

}  // namespace

void showLineMenu(Chat& chat, ChatTab& tab, const ChatLine* line, Point at,
                  const std::vector<Console::SpeakerAction>& actions) {
  const Ref<PopupMenu> menu = createGameMenu();
  // Both are copied now, because the line may be gone when an option is chosen. Without a line
  // both are empty, which drops the options on the speaker below.
  const std::string speaker = line ? line->speaker : "", text = line ? line->textAsAdded() : "";
  if (!speaker.empty()) {
    // On his own lines the player still gets the scripts' actions and "Copy name".
    if (speaker != session().characterName()) addOtherPlayer(*menu, chat, speaker);
    for (const Console::SpeakerAction& action : actions) {
      // An action without a condition is offered each time. One with a condition is asked anew
      // whenever a menu opens.
      if (action.isOffered && !action.isOffered()) continue;
      // The action gets the bare statement: for "12:30 Mira [20]: Hello" that is "Mira" and
      // "Hello".
      menu->addOption(action.text, [chosen = action.chosen, speaker, text] { chosen(speaker, statementOf(text)); });
      menu->addSeparator();
    }
    menu->addOption(tr("Copy name"), copyAction(speaker));
  }
  // The selection is taken as it was when the menu opened; a later change of it does not alter
  // what is copied.
  if (const std::string selected = tab.view().selectedText(); !selected.empty())
    menu->addOption(tr("Copy"), copyAction(selected), "(Ctrl+C)");
  if (line) menu->addOption(tr("Copy message"), copyAction(text));
  menu->addOption(tr("Select all"), onTab(tab, [](ChatTab& chosen) { chosen.view().selectAll(); }));
  if (tab.kind == ChatTab::Kind::Violations && !speaker.empty()) {
    menu->addSeparator();
    // In "12:30 Mira [20]: Hello" the speaker is found at 6, so the report begins with "Mira". If
    // the name does not occur, the whole text is passed on.
    const std::size_t stamp = text.find(speaker);  // its length; the line in the new tab gets its own
    const std::string report = stamp == text.npos ? text : text.substr(stamp);
    menu->addOption(tr("Process") + " " + speaker, [&chat, speaker, report] { chat.reports.process(speaker, report); });
    menu->addOption(tr("Remove") + " " + speaker, sendAction(request::CloseRuleViolation{speaker}));
  }
  menu->display(at);
}

void showTabMenu(Chat& chat, ChatTab& tab, Point at) {
  const Ref<PopupMenu> menu = createGameMenu();
  if (tab.isOwnChannel) {
    menu->addOption(tr("Invite player"), [&chat] { chat.channels.askForGuest(true); });
    menu->addOption(tr("Exclude player"), [&chat] { chat.channels.askForGuest(false); });
    menu->addSeparator();
  }
  if (!tab.isFixed()) {
    menu->addOption(tr("Close"), onTab(tab, [&chat](ChatTab& chosen) { chat.tabs.close(chosen); }));
    menu->addSeparator();
  }
  // One entry serves as a switch: the tab that is already shown beside can be closed there, any
  // other takes its place.
  if (chat.readOnly.tab() == &tab)
    menu->addOption(tr("Close read-only"), [&chat] { chat.readOnly.close(); });
  else
    menu->addOption(tr("Open read-only"), onTab(tab, [&chat](ChatTab& chosen) { chat.readOnly.show(chosen); }));
  // The menu of a tab in the background has no entries to clear or save it.
  if (&tab == &chat.tabs.current()) addClearAndSave(*menu, tab);
  menu->display(at);
}

void showReadOnlyMenu(Chat& chat, Point at) {
  const Ref<PopupMenu> menu = createGameMenu();
  // The half can be open without a tab, after clear() or when its tab was closed. Then only the
  // option to close it is left.
  if (ChatTab* shown = chat.readOnly.tab()) {
    addClearAndSave(*menu, *shown);
    menu->addSeparator();
  }
  if (chat.readOnly.isOpen()) {
    menu->addOption(tr("Close Read-Only Tab"), [&chat] { chat.readOnly.close(); });
  } else {
    // Hidden tabs are left out of the choice.
    for (ChatTab* tab : chat.tabs.all())
      if (tab->isShown())
        menu->addOption(tr("Show %s", tab->text()),
                        onTab(*tab, [&chat](ChatTab& chosen) { chat.readOnly.show(chosen); }));
  }
  menu->display(at);
}

}  // namespace qn::game_console
