#pragma once

#include "modules/game_console/chat_input.h"
#include "modules/game_console/chat_tabs.h"
#include "modules/game_console/line_text.h"

namespace qn::game_console {

/// Turns typed lines into requests. Private messages are shown at once; all others when the server echoes them.
class OutgoingTalk {
 public:
  OutgoingTalk(ChatTabs& tabs, ChatInput& input) : tabs_(tabs), input_(input) {}

  void sendInput();
  /// As if it had been typed in that tab. True when a filter has swallowed it.
  bool send(const std::string& line, ChatTab& tab);
  /// To the NPCs as it stands, whatever command it looks like.
  void sayKeyword(const std::string& keyword);

  /// A script's function that gets each line, and answers true to swallow it. It ends with its script.
  void addFilter(Ref<Callable> filter);
  void removeFilter(const Ref<Callable>& filter) { filters_.remove(filter.get()); }

  Signal<"onSayToNpcs", const std::string&> saidToNpcs;

 private:
  void sayOpenly(const TypedLine& line, const ChatTab& tab);
  void sayPrivately(const SpeakStyle& style, const std::string& receiver, const std::string& text, ChatTab& echo);

  ChatTabs& tabs_;
  ChatInput& input_;
  Signal<"chat filter", const std::string&> filters_;
};

}  // namespace qn::game_console
