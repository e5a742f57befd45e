/*
 * Brings what is said and what the game reports into the chat tabs. Talk passes through hear(),
 * which picks a style by mode, applies the filter, and then shows the text over the speaker, in a
 * tab, or both. Messages displayed elsewhere on the screen take a separate path through
 * copyMessage(), which the talk filter doesn't touch.
 */
#include "modules/game_console/incoming_talk.h"

#include "engine/base/log.h"
#include "engine/base/one_line.h"
#include "engine/base/translate.h"
#include "engine/view/map_effects.h"
#include "modules/client_options/options.h"
#include "modules/game_console/line_text.h"
#include "modules/game_textmessage/text_messages.h"
#include "modules/gamelib/item_worth.h"

namespace qn::game_console {

using Kind = ChatTab::Kind;

namespace {

void showOverSpeaker(const event::Talk& talk, const SpeakStyle& style) {
  if (!talk.pos || !isSeenOnMap(talk.mode)) return;
  // Styles are told apart by address, here and below, so the shared object itself has to be passed
  // on, not a copy.
  if (&style == &speak::kFromNpc)
    MapEffects::the().showSpeech(talk.name, talk.mode, withKeywords(talk.text, false).text, *talk.pos, style.color);
  else
    MapEffects::the().showSpeech(talk.name, talk.mode, talk.text, *talk.pos);
}

}  // namespace

IncomingTalk::IncomingTalk(Object* owner, ChatTabs& tabs, const TalkFilter& filter) : tabs_(tabs), filter_(filter) {
  connect(owner, Session::heard<event::Talk>(), [this](const event::Talk& talk) {
    event::Talk heard = talk;
    // Talk of NPCs keeps its line breaks; all other talk is put in one line before it is shown
    // anywhere.
    if (styleOfTalk(talk.mode) != &speak::kFromNpc) heard.text = inOneLine(talk.text);
    hear(heard);
  });
  connectEvery(owner, &TextMessages::displayed,
               [this](MessageMode mode, const std::string& text) { copyMessage(mode, text); });
}

void IncomingTalk::hear(const event::Talk& talk) {
  const SpeakStyle* style = styleOfTalk(talk.mode);
  if (!style) return error("unhandled onTalk message mode {}: {}", static_cast<int>(talk.mode), talk.text);
  // Handled before the filter, so ignoring a name doesn't stop its broadcasts.
  if (style == &speak::kBroadcast) {
    if (auto* messages = loaded<TextMessages>()) messages->displayBroadcast(talk.name + ": " + talk.text);
    return;
  }
  if ((ignoresNpcs && style == &speak::kFromNpc) || filter_.drops(talk.name, talk.mode)) return;
  showOverSpeaker(talk, *style);
  if (style->kind != SpeakStyle::MapOnly) showInTab(talk, *style);
}

void IncomingTalk::showInTab(const event::Talk& talk, const SpeakStyle& style) {
  const std::string line = withSpeaker(talk.name, talk.level, talk.text);
  if (style.isPrivate()) {
    tabs_.addPrivateText(talk.name, line, style, talk.name);
    auto* messages = loaded<TextMessages>();
    if (messages && options().showPrivateMessagesOnScreen && &style != &speak::kFromNpc)
      messages->displayPrivate(talk.name + ":\n" + talk.text);
    return;
  }
  ChatTab* tab = nullptr;
  if (talk.mode == MessageMode::RVRAnswer) {
    tab = tabs_.ofKind(Kind::OwnReport);
    // Both flags are cleared before the answer is added further down.
    if (tab) tab->isLocked = tab->isClosed = false;
  } else if (talk.mode == MessageMode::RVRContinue) {
    tab = tabs_.withPartner(talk.name, Kind::Reporter);
  } else if (!(tab = channelOf(talk))) {
    warning(
        "message in channel id {} which is unknown, this is a server bug, relogin if you want to see messages in this "
        "channel",
        talk.channelId);
  }
  if (tab) tabs_.addText(*tab, line, style, talk.name);
}

ChatTab* IncomingTalk::channelOf(const event::Talk& talk) const {
  if (talk.mode == MessageMode::RVRChannel) return tabs_.ofKind(Kind::Violations);
  // Local speech carries channel id 0, which some servers also give to a real channel.
  const bool isAloud = talk.mode <= MessageMode::Yell;
  // Speech up to Yell with id 0 skips the lookup and goes to the local tab, as it does when its
  // channel has no tab. Other modes with id 0 try channel 0 first, then the local tab. Only
  // another mode with an unknown id, such as 7, yields null, and showInTab() warns.
  ChatTab* tab = isAloud && talk.channelId == 0 ? nullptr : tabs_.ofChannel(talk.channelId);
  return !tab && (isAloud || talk.channelId == 0) ? &tabs_.local() : tab;
}

void IncomingTalk::copyMessage(MessageMode mode, const std::string& text) {
  const auto& message = *game_textmessage::messageStyle(mode, session().clientVersion());
  if (!message.tab || (message.option && !(options().*message.option))) return;
  ChatTab* tab = tabs_.named(tr(message.tab));
  // A private chat may bear the same name as the tab meant for loot; loot must not end up in it.
  const bool isConversation = tab && tab->kind == Kind::Private && !tab->isOfScript;
  if (message.isLoot && (!tab || isConversation)) tab = tabs_.ofChannel(kLootChannel);
  // Loot tries the named tab, then the loot channel, then the server log, so it always finds a
  // place. Other messages are dropped if no tab has the name.
  if (message.isLoot && !tab) tab = &tabs_.serverLog();
  if (!tab) return;
  const LineStyle style{message.color, message.isNpcTalk};
  message.isLoot ? tabs_.addColored(*tab, coloredText(lootText(text)), style) : tabs_.addText(*tab, text, style);
}

}  // namespace qn::game_console
