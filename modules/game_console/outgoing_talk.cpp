/*
 * Carries a typed line from the input to the server. Script filters see it first, then it is
 * parsed, and the kind of tab with any command or receiver decides between open and private talk.
 * Open talk is only sent, while private talk is also written into a tab at once, with the time of
 * sending. Tabs that cannot take talk answer with a failure notice.
 */
#include "modules/game_console/outgoing_talk.h"

#include "engine/base/translate.h"
#include "engine/protocol/messages/chat.h"
#include "modules/game_textmessage/text_messages.h"

namespace qn::game_console {

using Kind = ChatTab::Kind;

void OutgoingTalk::addFilter(Ref<Callable> filter) {
  if (filter) filters_.add(filters_.slotFor(std::move(filter)), false);
}

void OutgoingTalk::sendInput() {
  const std::string line = input_.edit().text();
  if (line.empty() || !input_.isOpen()) return;
  input_.setText({});
  const TypedLine typed = readTypedLine(line);
  // After "*Mira* Hello" the input holds "*Mira* " again, ready for the next line. A line
  // swallowed by a filter does not bring the receiver back.
  if (!send(line, tabs_.current()) && typed.keepsReceiver) input_.setText("*" + typed.receiver + "* ");
  tabs_.current().view().showEnd();  // he has read back, and answers
  input_.lineSent();
}

bool OutgoingTalk::send(const std::string& line, ChatTab& typedIn) {
  if (filters_(line)) return true;
  // A filter is a script and may have closed the tab, so this is checked after the filters have
  // run.
  if (typedIn.isDestroyed()) return false;
  // These tabs only show messages; what is typed there is treated as typed in the local chat.
  const bool isLog = typedIn.kind == Kind::ServerLog || typedIn.kind == Kind::Violations || typedIn.isLog;
  ChatTab& tab = isLog ? tabs_.local() : typedIn;
  const TypedLine typed = readTypedLine(line);
  // A line of blanks or of commands alone ends here, and is not remembered.
  if (typed.text.empty()) return false;
  input_.remember(line);

  if (!typed.receiver.empty()) {
    sayPrivately(speak::kToPlayer, typed.receiver, typed.text, tab);
  } else if (typed.leavesChannel || tab.channelId || tab.kind == Kind::Local) {
    sayOpenly(typed, tab);
  } else if (tab.kind == Kind::Npcs) {
    // The order of the cases matters: a channel with an id has been served above, so one that gets
    // as far as its own case has lost it.
    sayPrivately(speak::kToNpc, tab.text(), typed.text, tab);
  } else if (tab.kind == Kind::Channel) {
    if (auto* messages = loaded<TextMessages>()) messages->displayFailure(tr("You are no longer in this channel."));
  } else if (tab.isLocked && (tab.kind == Kind::OwnReport || tab.kind == Kind::Reporter)) {
    if (auto* messages = loaded<TextMessages>())
      messages->displayFailure(!tab.isClosed                 ? tr("Wait for a gamemaster reply.")
                               : tab.kind == Kind::OwnReport ? tr("Your request has been closed") + "."
                                                             : tr("This conversation has ended."));
  } else if (tab.kind == Kind::OwnReport) {
    sayPrivately(speak::kReportContinue, tab.text(), typed.text, tab);
  } else {
    sayPrivately(tab.kind == Kind::Reporter ? speak::kReportAnswerTo : speak::kToPlayer, tab.partner, typed.text, tab);
  }
  return false;
}

// Needs an NPC tab to exist already. The keyword skips readTypedLine, so a "#" or "*" at its start
// is sent along.
void OutgoingTalk::sayKeyword(const std::string& keyword) {
  if (keyword.empty() || !tabs_.ofKind(Kind::Npcs) || filters_(keyword)) return;
  ChatTab& tab = tabs_.openNpcs();
  input_.remember(keyword);
  sayPrivately(speak::kToNpc, tab.text(), keyword, tab);
  tab.view().showEnd();
}

void OutgoingTalk::sayOpenly(const TypedLine& line, const ChatTab& tab) {
  const bool isAloud = tab.kind == Kind::Local || tab.channelId == kLootChannel;
  const SpeakStyle* style = line.command;
  // A command goes before the chosen mode. Modes count from 1, so mode 1 is entry 0.
  if (!style)
    style = isAloud ? sayModes()[static_cast<std::size_t>(input_.sayMode() - 1)].style : &speak::kChannelYellow;
  // Any aloud style but plain say puts the mode back, so a yell holds for one line.
  if (isAloud && style != &speak::kSay) input_.setSayMode(kUsualSayMode);
  // The id is read only for a tab that send() let in because it has one. "#y Hello" typed in a
  // channel goes out with 0, "#c Hello" with the channel's id.
  const int channel = isAloud || line.leavesChannel ? 0 : *tab.channelId;
  session().send(request::TalkInChannel{style->speakType, static_cast<std::uint16_t>(channel), line.text});
}

void OutgoingTalk::sayPrivately(const SpeakStyle& style, const std::string& receiver, const std::string& text,
                                ChatTab& echo) {
  // If the request cannot be sent, nothing is shown and no signal is raised.
  if (!session().send(request::TalkPrivately{style.speakType, receiver, text})) return;
  const std::int64_t sentAt = session().measurePing();
  // Styles are told apart by address, so callers must pass the shared object and not a copy.
  if (&style == &speak::kToNpc) saidToNpcs(text);
  const std::string& name = session().characterName();
  const LocalPlayer* player = session().localPlayer();
  const std::string line = withSpeaker(name, player ? player->values().level : 0, text);
  if (ChatLine* shown = tabs_.addText(echo, line, style, name)) shown->sentAt = sentAt;
}

}  // namespace qn::game_console
