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
/// What he asks for is open at once, and he may write there before the server answers: it reads all in its order. The
/// tab stays when it refuses, since his next words are meant for nobody else.
class Channels {
 public:
  Channels(Object* owner, ChatTabs& tabs, ChatInput& input, FloatingChat& floating);

  /// The server has opened it.
  ChatTab& add(const std::string& name, int id);
  /// Brings the tab to the front, and the chat if it is hidden, which gets the keys.
  void show(ChatTab& tab);
  /// With the line open: he writes there at once.
  void writeIn(ChatTab& tab);
  void joinHelp();

  /// The player may write a name at once; the channels come with the server's answer.
  void askForList();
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
  Widget& openList();
  void choose(event::Channel channel);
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
  std::string ownName_;      // of the own channel, once it has been open
  std::set<int> rejoining_;  // by the client itself, at the game's start
  std::set<int> asked_;      // by the player, and not yet answered
  Ref<Event> remembering_;
};

}  // namespace qn::game_console
