#pragma once

#include "engine/system/http.h"
#include "engine/toolkit/widget.h"

namespace qn {
class Bot;
}

namespace qn::game_bot {

/// The window in which players pass their sets to each other, by way of a sharing service.
class SetManager {
 public:
  explicit SetManager(Bot& bot) : bot_(bot) {}

  /// It is built when it is first asked for.
  Widget& window();
  void show();
  void hide();

  void upload();
  void download();
  /// None, with an error in the bot's window, when there is no such set.
  std::optional<std::string> pack(const std::string& name);
  /// The new set is switched off for every character, since it is untrusted code.
  bool unpack(const std::string& name, const std::string& archive);

 private:
  /// Empty, with a word to the player, when there is no service.
  std::string serviceAddress(const std::string& title);
  Weak<Widget> showWaiting(const std::string& title, const std::string& text);
  void showUploaded(const std::string& name, const Value& reply, const HttpError& failure);
  void askForName(const std::string& hash, const std::string& archive);

  Bot& bot_;
  Weak<Widget> window_;
};

}  // namespace qn::game_bot
