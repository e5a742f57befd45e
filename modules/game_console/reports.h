#pragma once

#include "modules/game_console/chat_tabs.h"
#include "modules/game_console/single_window.h"

namespace qn::game_console {

/// In old versions a player reports to the game masters, whose channel lists what waits. One of them takes a report,
/// and the two talk, each in a tab of his own, until either closes it.
class Reports {
 public:
  Reports(Object* owner, ChatTabs& tabs);

  /// For the player, unless he has a report open. The next one takes the place of one that is closed.
  void openWindow();
  void closeWindow() { window_.close(); }
  /// For the game master.
  void process(const std::string& reporter, const std::string& text);

 private:
  void send(const std::string& text);
  /// Its last line.
  void finish(ChatTab* tab, const std::string& notice);

  ChatTabs& tabs_;
  SingleWindow window_;
};

}  // namespace qn::game_console
