#pragma once

#include "modules/client_textedit/drafts.h"
#include "modules/game_console/channels.h"
#include "modules/game_console/single_window.h"

namespace qn::game_console {

/// In old versions a player reports to the game masters, whose channel lists what waits. One of them takes a report,
/// and the two talk, each in a tab of his own, until either closes it.
class Reports {
 public:
  Reports(Object* owner, ChatTabs& tabs, Channels& channels);

  /// For the player, unless he has a report open. The next one takes the place of one that is closed.
  void openWindow();
  void closeWindow() { window_.close(); }
  /// For the game master.
  void process(const std::string& reporter, const std::string& text);
  /// It ends all reports that are open.
  void connectionLost();

 private:
  void send(const std::string& text);
  /// The notice is its last line.
  void finish(ChatTab* tab, const std::string& notice);

  ChatTabs& tabs_;
  SingleWindow window_;
  Drafts drafts_;  // a report that was not sent is there again when the window opens
};

}  // namespace qn::game_console
