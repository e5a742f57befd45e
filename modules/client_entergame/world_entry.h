#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/library/message_box.h"
#include "modules/client_entergame/character_list.h"
#include "modules/modulelib/boxes.h"

namespace qn::client_entergame {

/// The world login: connecting, waiting in the queue, and reconnecting when the connection was lost.
class WorldEntry : public Object {
 public:
  explicit WorldEntry(CharacterList& list);
  void destroy() override;

  /// With the character that is chosen in the list. A game that still runs is left first.
  void enter();
  /// With the character who played last.
  void enterAgain();
  /// Another account logs in: nobody of this one enters any more.
  void forget();
  /// Shows the list, unless the player has to answer something else first.
  void showList();
  /// Whether it connects, waits in the queue, or tells why nothing came of it.
  bool isRunning() const { return connecting_ || failure_ || line_; }

  /// The player himself has ended his game, which is not entered again by itself.
  void noteLogout() {
    hasLoggedOut_ = true;
    cancelReconnection();
  }
  static constexpr int kBeforeReconnection = 2500;  // milliseconds
  /// After this time, with the character who played, if the player wants that done by itself. Each further try waits
  /// longer.
  void reconnectSoon(int ms = kBeforeReconnection);
  void reconnect();
  /// For when the player does something else meanwhile.
  void cancelReconnection();

  /// Connecting has ended, with or without success.
  Signal<"onSettle"> settled;
  /// A new one of the same account, to come back by itself: a server that was restarted knows none of the old ones.
  Signal<"onSessionNeeded"> sessionNeeded;

 private:
  void listen();
  void leaveAndEnter(const CharacterEntry& character, int tries);
  void connectTo(const CharacterEntry& character);
  /// Tells why nobody enters; perhaps the client tries again by itself.
  void fail(const std::string& title, const std::string& message);
  /// Nothing else is open while it connects.
  void clearScreen();
  /// The list again; perhaps the client goes on by itself.
  void comeBack();
  /// The server has ended the game, and not because the player wanted it.
  void tellOfEnd();

  void waitInLine(const std::string& message, int seconds);
  void countDown(std::int64_t end, int seconds);
  void leaveLine();

  void closeBoxes();

  CharacterList& list_;
  Boxes boxes_;
  Ref<MessageBox> connecting_, failure_;
  Ref<MessageBox> news_;  // lies over the list
  Ref<Widget> line_;
  Ref<Event> nextTry_, counting_, reconnection_;
  std::optional<CharacterEntry> played_;  // or tried to
  int tries_ = 0;                         // to come back by itself
  bool isRefused_ = false;                // by a world that may no longer know the session
  bool hasLoggedOut_ = false;             // the player himself, and has not wanted to enter again
  std::string whyEnded_;                  // the last game, if the server has said so
  // In milliseconds of the clock
  std::int64_t leaving_ = 0;        // when the server was last asked to end a game for the next one
  std::int64_t endedByServer_ = 0;  // the last game since the player himself chose to enter
};

}  // namespace qn::client_entergame
