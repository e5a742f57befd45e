#pragma once

#include "modules/game_textmessage/message_styles.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// What the server says to the player: over the map for as long as it takes to read, and in the console. Other modules
/// speak to the player the same way:
///
///     if (auto* messages = loaded<TextMessages>()) messages->displayFailure(tr("There is no way."));
///
/// Nothing is shown outside a game.
class TextMessages : public Controller {
  OBJECT(TextMessages)
 public:
  /// As a message of the server in this mode.
  void display(MessageMode mode, const std::string& text);
  void displayStatus(const std::string& text) { display(MessageMode::Status, text); }
  void displayFailure(const std::string& text) { display(MessageMode::Failure, text); }
  void displayGame(const std::string& text) { display(MessageMode::Game, text); }
  void displayBroadcast(const std::string& text) { display(MessageMode::Warning, text); }
  /// Over the map alone: the console has it already.
  void displayPrivate(const std::string& text);
  /// Takes away what is over the map.
  void clear();

  /// A message in a mode that has a style: the console keeps a copy.
  Signal<"onDisplay", MessageMode, const std::string&> displayed;

 protected:
  void onInit() override;
  void onGameEnd() override { clear(); }

 private:
  void showOverMap(const game_textmessage::MessageStyle& style, const std::string& whole);
  /// The status stands at the map's lower edge, the others above whoever is beside the character; or as near as there
  /// is no window. Where windows take all room, they lie over them, at the top.
  void placeLabels();
};

}  // namespace qn
