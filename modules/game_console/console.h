#pragma once

#include <string>

#include "modules/game_textmessage/message_styles.h"
#include "modules/modulelib/controller.h"
#include "modules/modulelib/registry.h"

namespace qn {

/// The chat.
class Console : public Controller {
  OBJECT(Console)
 public:
  /// Puts a text into the input, with the cursor at its end.
  virtual void setTextEditText(const std::string& text) = 0;
  /// Sends a line as if the player had written it into the current tab.
  virtual void sendMessage(const std::string& text) = 0;

  // Tabs are found by their names, whatever their case.

  virtual bool hasTab(const std::string& name) const = 0;
  /// Appends one line to a tab, or does nothing while it is not open. The text is plain, or pieces and their colours as
  /// Widget::setColoredText takes them.
  virtual void addText(const Value& text, const game_textmessage::MessageStyle& style, const std::string& tab) = 0;

  /// Whether the player has his own private channel open, to which he can invite others.
  virtual bool hasOwnChannel() const { return false; }

  /// The input is shown and takes the letters; otherwise they walk.
  virtual bool isChatEnabled() const { return true; }
  virtual void toggleChat() {}
  /// What Enter does: it opens the chat, or leaves it.
  virtual void switchChatOnCall() {}

  /// An entry in the menu of a line that somebody has said, such as "Rule Violation".
  struct SpeakerAction {
    std::string text;
    std::function<bool()> isOffered;
    /// The statement is the line without time and name; it may be empty.
    std::function<void(const std::string& speaker, const std::string& statement)> chosen;
  };
  Registry<SpeakerAction> speakerActions;
  /// The button of the locate options, in a world that offers them.
  Signal<"onLocateClick"> locateClicked;

 protected:
  /// Begins to copy the text messages into their tabs.
  void onInit() override;

 private:
  void copyMessage(MessageMode mode, const std::string& text);
};

}  // namespace qn
