/*
 * Runs both sides of a rule violation report. A player's report goes from the window to the server
 * and then gets a locked tab; a game master opens a tab for the reporter he takes on. The server's
 * events, or a lost connection, end these talks through finish(). The flags isLocked and isClosed
 * are what OutgoingTalk reads to refuse typed lines and choose its notice.
 */
#include "modules/game_console/reports.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/dialogs.h"
#include "modules/game_console/line_text.h"

namespace qn::game_console {

using Kind = ChatTab::Kind;

Reports::Reports(Object* owner, ChatTabs& tabs, Channels& channels) : tabs_(tabs), window_(owner), drafts_(owner) {
  connect(owner, Session::heard<event::RuleViolationChannel>(), [&channels](const event::RuleViolationChannel& open) {
    // The kind marks the channel's tab, so that ofKind finds it when a report is to be removed.
    channels.add(tr("Rule Violations"), open.channelId).kind = Kind::Violations;
  });
  connect(owner, Session::heard<event::RuleViolationRemove>(), [this](const event::RuleViolationRemove& report) {
    if (ChatTab* tab = tabs_.ofKind(Kind::Violations)) tab->lines().removeSaidBy(report.reporter);
  });
  connect(owner, Session::heard<event::RuleViolationCancel>(), [this](const event::RuleViolationCancel& report) {
    finish(tabs_.withPartner(report.reporter, Kind::Reporter),
           tr("%s has finished the request", report.reporter) + ".");
  });
  connect(owner, Session::heard<event::RuleViolationLock>(),
          [this] { finish(tabs_.ofKind(Kind::OwnReport), tr("Your request has been closed") + "."); });
}

void Reports::openWindow() {
  const ChatTab* last = tabs_.ofKind(Kind::OwnReport);
  // A report that still runs keeps the window from opening; a closed one does not.
  if (window_.get() || (last && !last->isClosed)) return;
  Widget& window = window_.open("violationwindow", "buttonOk", [this] { send(window_.get()->find("text").text()); });
  auto& edit = window.find<TextEdit>("text");
  // Drafts are kept under the character's name, and send() drops them under the same one.
  drafts_.keep(edit, session().characterName());
  edit.moveCursorToEnd();
  edit.focus();
}

void Reports::send(const std::string& text) {
  if (trim(text).empty()) return;
  // When sending fails, the window, the draft and the old tab all stay as they are, and the player
  // can try again.
  if (!session().send(request::TalkInChannel{MessageMode::RVRChannel, 0, text})) return;
  drafts_.drop(session().characterName());
  // The old tab goes before the new one is opened, so ofKind finds just the current report.
  if (ChatTab* last = tabs_.ofKind(Kind::OwnReport)) tabs_.remove(*last);
  ChatTab& tab = tabs_.open(tr("Report Rule") + "...", Kind::OwnReport);
  tabs_.select(tab);
  const std::string& name = session().characterName();
  tabs_.addText(tab, tr("Please wait patiently for a gamemaster to reply") + ".", speak::kPrivateRed);
  // Level 0 keeps the level out of the line, whatever the options say.
  tabs_.addText(tab, withSpeaker(name, 0, text), speak::kSay, name);
  // Locked but not closed: OutgoingTalk then asks the player to wait for a reply.
  tab.isLocked = true;
  window_.close();
}

void Reports::process(const std::string& reporter, const std::string& text) {
  ChatTab* tab = tabs_.withPartner(reporter, Kind::Reporter);
  // A reporter who comes back gets the tab he had, with the earlier talk in it.
  if (!tab) tab = &tabs_.open(reporter + "'...", Kind::Reporter);
  tab->partner = reporter;
  tab->isLocked = tab->isClosed = false;  // by the end of his last report
  tabs_.select(*tab);
  session().send(request::OpenRuleViolation{reporter});
  tabs_.addText(*tab, text, speak::kSay, reporter);
}

void Reports::connectionLost() {
  // Reports that were closed before get no second notice, since finish() passes over them.
  for (ChatTab* tab : tabs_.all()) {
    if (tab->kind == Kind::OwnReport) finish(tab, tr("Your request has been closed") + ".");
    if (tab->kind == Kind::Reporter) finish(tab, tr("This conversation has ended."));
  }
}

void Reports::finish(ChatTab* tab, const std::string& notice) {
  // Callers hand over the result of a search, which may be none.
  if (!tab || tab->isClosed) return;
  tab->isLocked = false;  // while it waits for an answer
  tabs_.addText(*tab, notice, speak::kPrivateRed);
  tab->isLocked = tab->isClosed = true;
}

}  // namespace qn::game_console
