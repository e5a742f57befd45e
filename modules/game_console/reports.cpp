#include "modules/game_console/reports.h"

#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/protocol/messages/chat.h"
#include "engine/protocol/messages/dialogs.h"
#include "modules/game_console/line_text.h"

namespace qn::game_console {

using Kind = ChatTab::Kind;

Reports::Reports(Object* owner, ChatTabs& tabs) : tabs_(tabs), window_(owner) {
  connect(owner, Session::heard<event::RuleViolationChannel>(), [this](const event::RuleViolationChannel& open) {
    ChatTab& tab = tabs_.openChannel(tr("Rule Violations"), open.channelId);
    tab.kind = Kind::Violations;
    tabs_.select(tab);
  });
  connect(owner, Session::heard<event::RuleViolationRemove>(), [this](const event::RuleViolationRemove& report) {
    if (ChatTab* tab = tabs_.ofKind(Kind::Violations)) tab->lines().removeSaidBy(report.reporter);
  });
  connect(owner, Session::heard<event::RuleViolationCancel>(), [this](const event::RuleViolationCancel& report) {
    finish(tabs_.withPartner(report.reporter, Kind::Reporter), tr("%s has finished the request", report.reporter));
  });
  connect(owner, Session::heard<event::RuleViolationLock>(), [this] {
    ChatTab* tab = tabs_.ofKind(Kind::OwnReport);
    if (!tab) return;
    tab->isLocked = false;
    finish(tab, tr("Your request has been closed"));
    tab->isClosed = true;
  });
}

void Reports::openWindow() {
  const ChatTab* last = tabs_.ofKind(Kind::OwnReport);
  if (window_.get() || (last && !last->isClosed)) return;
  Widget& window = window_.open("violationwindow", "buttonOk", [this] { send(window_.get()->find("text").text()); });
  window.find("text").focus();
}

void Reports::send(const std::string& text) {
  if (trim(text).empty()) return;
  session().send(request::TalkInChannel{MessageMode::RVRChannel, 0, text});
  if (ChatTab* last = tabs_.ofKind(Kind::OwnReport)) tabs_.remove(*last);
  ChatTab& tab = tabs_.open(tr("Report Rule") + "...", Kind::OwnReport);
  tabs_.select(tab);
  const std::string& name = session().characterName();
  tabs_.addText(tab, tr("Please wait patiently for a gamemaster to reply") + ".", speak::kPrivateRed);
  tabs_.addText(tab, withSpeaker(name, 0, text), speak::kSay, name);
  tab.isLocked = true;
  window_.close();
}

void Reports::process(const std::string& reporter, const std::string& text) {
  ChatTab* tab = tabs_.withPartner(reporter, Kind::Reporter);
  if (!tab) tab = &tabs_.open(reporter + "'...", Kind::Reporter);
  tab->partner = reporter;
  tab->isLocked = false;  // by the end of his last report
  tabs_.select(*tab);
  session().send(request::OpenRuleViolation{reporter});
  tabs_.addText(*tab, text, speak::kSay, reporter);
}

void Reports::finish(ChatTab* tab, const std::string& notice) {
  if (!tab) return;
  tabs_.addText(*tab, notice + ".", speak::kPrivateRed);
  tab->isLocked = true;
}

}  // namespace qn::game_console
