/*
 * Carries the tabs, their lines and the say mode from one chat to the next. handOverChat copies
 * them into a LeftChat; takeOverChat fetches that, finds or opens a tab for each one left, and
 * puts the old state and lines into it. A chat handed over offline first gets its unanswered lines
 * marked, and takeOverChat reports the loss to its caller.
 */
#include "modules/game_console/chat_handover.h"

#include "engine/base/translate.h"
#include "modules/modulelib/handover.h"

namespace qn::game_console {

namespace {

using Kind = ChatTab::Kind;

struct LeftTab {
  TabState state;
  std::string title;
  bool isCurrent, isReadBeside, isUnread;
  std::deque<Ref<ChatLine>> lines;
};

struct LeftChat {
  bool isConnectionLost;
  int sayMode;
  std::vector<LeftTab> tabs;
};

ChatTab& tabFor(ChatTabs& tabs, const LeftTab& left) {
  const Kind kind = left.state.kind;
  const std::optional<int> channelId = left.state.channelId;
  if (kind == Kind::Local) return tabs.local();
  if (kind == Kind::ServerLog) return tabs.serverLog();
  if (kind == Kind::Npcs) return tabs.openNpcs();
  // One may be back already: a script's, or one that the server has just opened.
  ChatTab* open = channelId ? tabs.ofChannel(*channelId) : nullptr;
  if (!open) open = tabs.named(left.title);
  // A player's tab may bear the title of a channel, so the kind must match, too, before old lines
  // go into it.
  if (open && open->kind == kind) return *open;
  // The loot tab gets its title translated anew, as the language may have changed in between.
  return tabs.open(channelId == kLootChannel ? tr("Loot") : left.title, kind);
}

/// The server may not have got what he has said last.
void markUncertainLines(const ChatTabs& tabs) {
  if (!session().ping()) return;  // it answers no pings
  for (const ChatTab* tab : tabs.all())
    for (const Ref<ChatLine>& line : tab->lines().all()) {
      if (!line->sentAt || session().hasAnswered(*line->sentAt)) continue;
      line->shown.text += " " + tr("(may not have arrived)");
      line->color = speak::kChannelOrange.color;
      // Without the time, a second handover does not add the note again.
      line->sentAt.reset();
    }
}

}  // namespace

void handOverChat(const Chat& chat) {
  LeftChat left{!session().isOnline(), chat.input.sayMode(), {}};
  if (left.isConnectionLost) markUncertainLines(chat.tabs);
  for (const ChatTab* tab : chat.tabs.all())
    left.tabs.push_back({*tab, tab->text(), tab == &chat.tabs.current(), tab == chat.readOnly.tab(), tab->isUnread(),
                         tab->lines().all()});
  handOver(std::move(left), Outlasts::LostConnection);
}

bool takeOverChat(Chat& chat) {
  const auto before = takeOver<LeftChat>();
  if (!before) return false;
  Ref<ChatTab> current = &chat.tabs.local();
  std::vector<Widget*> order;
  for (const LeftTab& left : before->tabs) {
    ChatTab& tab = tabFor(chat.tabs, left);
    const std::optional<int> newId = tab.channelId;
    static_cast<TabState&>(tab) = left.state;
    // The assignment has overwritten the id as well. One that the tab already had is newer than
    // the one left, so it is put back.
    if (newId) tab.channelId = newId;
    // A copy, because clear() empties the list; the old lines then go in ahead of the newer ones.
    const auto newer = tab.lines().all();
    tab.lines().clear();
    for (const auto* lines : {&left.lines, &newer})
      for (const Ref<ChatLine>& line : *lines) tab.lines().add(line, chat.tabs.maxLines());
    order.push_back(&tab);
    if (left.isUnread) tab.markUnread();
    if (left.isReadBeside) chat.readOnly.show(tab);
    if (left.isCurrent) current = &tab;
  }
  chat.tabs.bar().arrange(order);
  chat.tabs.select(*current);
  chat.input.setSayMode(before->sayMode);
  // Needed even if that tab was in front already: its line has been replaced since the input last
  // showed it.
  chat.input.showLineOf(*current);
  return before->isConnectionLost;
}

}  // namespace qn::game_console
