#pragma once

#include "engine/protocol/messages/trade.h"
#include "modules/gamelib/line_view.h"
#include "modules/modulelib/controller.h"

namespace qn {
class TextEdit;
}

namespace qn::game_npctrade {

/// The conversation in the NPC window, which is the module's view.
class DialogSide {
 public:
  DialogSide(Controller& module, std::function<void(const std::string&)> wordClicked);

  /// Anew, perhaps with nobody who is known. Without buttons, the last ones stay.
  void begin(Creature* npc, const std::vector<event::NpcButton>& buttons);
  void connectWindow();
  const std::string& creatureName() const { return creatureName_; }
  const std::vector<event::NpcButton>& buttons() const { return buttons_; }

  /// By a click or a key, not in the chat.
  void onSaidAloud(const std::string& text);
  /// Where the player has called the NPC so, he writes here while the chat is on.
  void takeKeysIfCalled();
  /// Adds a line for what is said to or by an NPC.
  void onNpcTalk(const std::string& name, MessageMode mode, const std::string& text);
  /// To the NPCs as it stands, through the chat.
  void say(const std::string& text);
  /// What the player has typed, which is gone from the input line then.
  std::string takeInput();
  /// What he is typing goes on in the chat: the window closes, and the rest would be said aloud.
  void moveInputToChat();

  static bool isChatOn();
  void toggleChatMode();

 private:
  LineView& conversation() const { return module_.ui().find<LineView>("consoleBuffer"); }
  TextEdit* input() const;
  void addLine(const std::string& text, Color color, const std::string& speaker = {});

  Controller& module_;
  std::function<void(const std::string&)> wordClicked_;
  std::string creatureName_;
  std::vector<event::NpcButton> buttons_;
  std::int64_t calledUntil_ = 0;
};

}  // namespace qn::game_npctrade
