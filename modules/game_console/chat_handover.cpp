#include "modules/game_console/chat_handover.h"

#include "engine/base/translate.h"
#include "modules/modulelib/handover.h"

namespace qn::game_console {

namespace {

using Kind = ChatTab::Kind;

struct LeftTab {
  Kind kind;
  std::string title, partner;
  std::optional<int> channelId;
  bool isOwnChannel, isLocked, isClosed, isOfScript, isCurrent, isReadBeside, isUnread;
  ChatTab::Line line;
  std::deque<Ref<ChatLine>> lines;
};

struct LeftChat {
  bool isConnectionLost;
  std::vector<LeftTab> tabs;
};

ChatTab& tabFor(ChatTabs& tabs, const LeftTab& left) {
  if (left.kind == Kind::Local) return tabs.local();
  if (left.kind == Kind::ServerLog) return tabs.serverLog();
  if (left.kind == Kind::Npcs) return tabs.openNpcs();
  // One may be back already: a script's, or one that the server has just opened.
  ChatTab* open = left.channelId ? tabs.ofChannel(*left.channelId) : tabs.named(left.title);
  if (open && open->kind == left.kind) return *open;
  return tabs.open(left.channelId == kLootChannel ? tr("Loot") : left.title, left.kind);
}

}  // namespace

void handOverChat(const Chat& chat) {
  LeftChat left{!session().isOnline(), {}};
  for (const ChatTab* tab : chat.tabs.all())
    left.tabs.push_back({tab->kind, tab->text(), tab->partner, tab->channelId, tab->isOwnChannel, tab->isLocked,
                         tab->isClosed, tab->isOfScript, tab == &chat.tabs.current(), tab == chat.readOnly.tab(),
                         tab->isUnread(), tab->line, tab->lines().all()});
  handOver(std::move(left), Outlasts::LostConnection);
}

bool takeOverChat(Chat& chat) {
  const auto before = takeOver<LeftChat>();
  if (!before) return false;
  Ref<ChatTab> current = &chat.tabs.local();
  for (const LeftTab& left : before->tabs) {
    ChatTab& tab = tabFor(chat.tabs, left);
    tab.partner = left.partner;
    tab.channelId = left.channelId;
    tab.isOwnChannel = left.isOwnChannel;
    tab.isLocked = left.isLocked;
    tab.isClosed = left.isClosed;
    tab.isOfScript = left.isOfScript;
    tab.line = left.line;
    const auto newer = tab.lines().all();
    tab.lines().clear();
    for (const auto* lines : {&left.lines, &newer})
      for (const Ref<ChatLine>& line : *lines) tab.lines().add(line, chat.tabs.maxLines());
    if (left.isUnread) tab.markUnread();
    if (left.isReadBeside) chat.readOnly.show(tab);
    if (left.isCurrent) current = &tab;
  }
  chat.tabs.select(*current);
  chat.input.showLineOf(*current);
  return before->isConnectionLost;
}

}  // namespace qn::game_console
