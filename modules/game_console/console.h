#pragma once

#include <memory>
#include <string>

#include "modules/modulelib/controller.h"
#include "modules/modulelib/registry.h"

namespace qn {

class GameInterface;
class LineView;
class TextEdit;
class ThingMenu;
namespace game_console {
struct Chat;
}

/// The chat below the map: a tab for each channel and conversation, and the input line. It holds the game screen's
/// keyboard focus, and decides whether letters are typed or walk.
class Console : public Controller {
  OBJECT(Console)
 public:
  Console();
  ~Console() override;

  /// The input is shown and takes the letters; otherwise they walk.
  bool isChatEnabled() const;
  void toggleChat();
  /// What Enter does: it opens the chat, or leaves it.
  void switchChatOnCall();
  /// Puts a text into the input, with the cursor at its end.
  void setTextEditText(const std::string& text);
  /// Writes it at the cursor, into the line that is being written.
  void insertText(const std::string& text);

  /// Sends a line as if the player had written it into the current tab.
  void sendMessage(const std::string& text);
  /// Says it to the NPCs as it stands, while their tab is open.
  void sayToNpcs(const std::string& text);
  /// For lines of the chat and of other windows: Ctrl+C copies what is selected there. A press on others drops it.
  void shareSelection(LineView& lines);
  /// False when nothing is selected.
  bool copySelection();
  /// For the chat's line, and that of a window in which he talks: the arrow keys are left to walking.
  void setUpLine(TextEdit& line);
  /// He goes on writing this in the NPCs' tab.
  void writeToNpcs(const std::string& begun);
  Signal<"onSayToNpcs", const std::string&> saidToNpcs;  // however he has said it in their tab

  /// Appends one line of plain text to the tab of that name, in any case, or does nothing while it is not open.
  void addText(const std::string& text, const std::string& tab, std::optional<Color> color = {});
  /// Whether the player has his own private channel open, to which he can invite others.
  bool hasOwnChannel() const;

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

  /// For the module's own files. Throws once the module has ended, which scripts may outlast with its table.
  game_console::Chat& chat() const;

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  void connectMouse(GameInterface& screen);
  void bindKeys(Widget& screen);
  void supplyThingMenu(ThingMenu& menu);
  void showLocateButton();
  void limitLines();
  void load();
  void save();

  std::unique_ptr<game_console::Chat> chat_;
  Weak<LineView> selected_;
};

}  // namespace qn
