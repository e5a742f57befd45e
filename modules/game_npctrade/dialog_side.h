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
  explicit DialogSide(Controller& module);

  /// Anew, perhaps with nobody who is known. Without buttons, the last ones stay.
  void begin(Creature* npc, const std::vector<event::NpcButton>& buttons);
  void connectWindow();
  const std::string& creatureName() const { return creatureName_; }
  const std::vector<event::NpcButton>& buttons() const { return buttons_; }

  /// Adds a line for what is said to or by an NPC.
  void onNpcTalk(const std::string& name, MessageMode mode, const std::string& text);
  /// To the NPCs as it stands, through the chat.
  static void say(const std::string& text);
  /// The window closes without his doing: what he is writing there goes on in the chat.
  void moveLineToChat();

  static bool isChatOn();
  void toggleChatMode();

 private:
  TextEdit& input() const;
  void sayInput();
  LineView& conversation() const { return module_.ui().find<LineView>("consoleBuffer"); }
  void addLine(const std::string& text, Color color, const std::string& speaker = {});

  Controller& module_;
  std::string creatureName_;
  std::vector<event::NpcButton> buttons_;
};

}  // namespace qn::game_npctrade
