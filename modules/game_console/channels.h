#pragma once

#include <set>

#include "engine/protocol/messages/chat.h"
#include "modules/game_console/chat_input.h"
#include "modules/game_console/floating_chat.h"
#include "modules/game_console/single_window.h"
#include "modules/modulelib/server_requests.h"

namespace qn::game_console {

/// Opens and closes channels and private conversations, as the server says and as the player asks.
///
/// What he asks for is open at once, and he may write there before the server answers: it reads all in its order. When
/// it refuses, the tab closes again, unless he has begun to write there.
class Channels {
 public:
  Channels(Object* owner, ChatTabs& tabs, ChatInput& input, FloatingChat& floating);

  /// The server has opened a channel, or without an id a conversation with this player. None when the player has closed
  /// it since he asked.
  ChatTab* add(const std::string& name, std::optional<int> id);
  /// Brings the tab to the front, and the chat if it is hidden.
  void show(ChatTab& tab);
  void joinHelp();

  /// Once, however often the player clicks: a second answer would undo what he has chosen meanwhile.
  void askForList() { listRequests_.sendInTurn(request::RequestChannelList{}); }
  Widget* listWindow() const { return list_.get(); }
  void showList(std::vector<event::Channel> channels);
  void submitList();

  /// Asks for a name to invite to the player's own channel, or to exclude from it.
  void askForGuest(bool invites);
  void closeGuestWindow() { guest_.close(); }
  void closeWindows();

  // Each character finds open what he had open.

  void rememberOpen();
  /// After a lost connection the tabs are open already, and their ids still mean the same channels.
  void rejoin(Object* game, bool wasConnectionLost);

 private:
  void choose(const event::Channel& channel);
  void tell(const event::ChannelEvent& change);
  void rememberSoon();

  Object* owner_;
  ChatTabs& tabs_;
  ChatInput& input_;
  FloatingChat& floating_;
  SingleWindow list_, guest_;
  ServerRequests listRequests_;
  Weak<Object> game_;
  std::string character_;
  std::set<int> rejoining_;  // by the client itself, at the game's start
  Ref<Event> remembering_;

  /// A tab that the player has asked for and the server has not opened, and how the chat was before.
  struct Asked {
    Ref<ChatTab> tab;
    std::int64_t pinged;
    Weak<ChatTab> before;
    bool wasChatOff, wasHidden;
  };
  void showAsked(ChatTab& tab);
  void endRefused();
  std::vector<Asked> asked_;  // the oldest first
};

}  // namespace qn::game_console
