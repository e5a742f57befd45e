#pragma once

#include <deque>

#include "engine/game/session.h"
#include "modules/game_imbuing/imbuing_rules.h"
#include "modules/modulelib/boxes.h"
#include "modules/modulelib/payments.h"

namespace qn::game_imbuing {

/// The base of the two designs of the imbuing window, with its message boxes. It lasts as long as the visit to the
/// shrine.
class Design : public Object {
 public:
  void destroy() override;

  /// It is built, hidden, when it is first needed.
  Widget& window();
  /// In place of a question or a message that is up.
  void show();
  /// The visit goes on.
  void hideWindow();
  /// The window stays hidden until the server answers this, with fresh data or only with a message.
  template <class Request>
  void sendAndWait(const Request& request) {
    isWaiting_ = session().send(request);
  }
  template <class Request>
  void payAndWait(const Request& request) {
    isWaiting_ = payments().send(request);
  }
  /// Asks the server to end the visit.
  void close();
  virtual void hide() { hideWindow(); }
  /// Hides the window until it is answered. Only "No" brings it back by itself.
  void confirm(const std::string& title, const std::string& text, std::function<void()> yes);
  /// In place of the window, which comes back once it is read.
  void showMessage(const std::string& text);

  virtual void onImbuementItem(const event::ImbuementItem& item) = 0;
  void onMessageDialog(const event::MessageDialog& message);
  void onBalanceChange();

 protected:
  explicit Design(std::string layout) : layout_(std::move(layout)) {}
  /// Connects to the controls of a new window.
  virtual void setUp(Widget& window) = 0;
  /// Shows the player's gold, and what he can afford with it.
  virtual void showGold() = 0;
  bool isAsking() const { return bool(question_); }

 private:
  std::string layout_;
  Weak<Widget> window_;
  Boxes boxes_;
  Weak<MessageBox> question_, message_;
  std::deque<std::string> waitingMessages_;
  bool isWaiting_ = false;
};

/// In the bank and carried.
std::uint64_t getPlayerBalance();
std::string getItemNameById(int id);

Ref<Image> imbuementIcon(std::uint32_t number);
/// Enables a large button and gives it this picture, or disables it and empties it.
void offerButton(Widget& button, bool isCovered, std::string_view picture);
inline constexpr const char *kImbuePicture = "/game_imbuing/images/imbue_green",
                            *kClearPicture = "/game_imbuing/images/clear";

}  // namespace qn::game_imbuing
