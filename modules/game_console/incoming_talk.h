#pragma once

#include "engine/protocol/messages/chat.h"
#include "modules/game_console/chat_tabs.h"
#include "modules/game_console/talk_filter.h"

namespace qn::game_console {

/// Routes incoming talk and server messages to their tabs and to the map.
class IncomingTalk {
 public:
  IncomingTalk(Object* owner, ChatTabs& tabs, const TalkFilter& filter);

  void hear(const event::Talk& talk);
  bool ignoresNpcs = false;

 private:
  void showInTab(const event::Talk& talk, const SpeakStyle& style);
  ChatTab* channelOf(const event::Talk& talk) const;
  void copyMessage(MessageMode mode, const std::string& text);

  ChatTabs& tabs_;
  const TalkFilter& filter_;
};

}  // namespace qn::game_console
