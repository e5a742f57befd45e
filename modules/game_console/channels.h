#pragma once

#include <map>
#include <set>

#include "engine/protocol/messages/chat.h"
#include "modules/game_console/chat_tabs.h"
#include "modules/game_console/single_window.h"
#include "modules/modulelib/server_requests.h"

namespace qn::game_console {

/// Opens and closes channels as the server says, and as the player chooses from their list.
class Channels {
 public:
  Channels(Object* owner, ChatTabs& tabs);

  /// It comes to the front, unless the client itself has just joined it again, or the player is busy elsewhere.
  ChatTab& add(const std::string& name, int id);
  void joinHelp();
  Signal<"onChooseChannel"> chosen;  // by the player, from the list or by its key

  /// The line is for a conversation that the server has neither opened nor refused.
  bool isLineEarly() const {
    return session().ping() && !session().hasAnswered(talkPinged_) && tabs_.isLineForAsked(talkPinged_);
  }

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
  void join(std::uint16_t id);
  void tell(const event::ChannelEvent& change);
  void rememberSoon();

  Object* owner_;
  ChatTabs& tabs_;
  SingleWindow list_, guest_;
  ServerRequests listRequests_;
  Weak<Object> game_;
  std::string character_;
  std::set<int> rejoining_;  // by the client itself, at the game's start
  Ref<Event> remembering_;
  std::map<int, std::int64_t> askedAt_;              // by channel
  std::map<std::string, std::int64_t> chatAskedAt_;  // by the partner's name in small letters
  std::int64_t talkPinged_ = 0;
};

}  // namespace qn::game_console
