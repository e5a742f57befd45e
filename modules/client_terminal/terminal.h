#pragma once

#include <optional>

#include "engine/toolkit/text_edit.h"
#include "modules/client_terminal/command_history.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// Shows the log, and runs what is typed into it as Lua. Its own commands stand in commands.lua.
class Terminal : public Controller {
  OBJECT(Terminal)
 public:
  /// The colour is a name or "#rrggbb". Only the newest lines are kept, and none is laid out while it is hidden.
  void addLine(const std::string& text, const std::optional<std::string>& color = {});
  /// Lines are shown a moment after they come; this shows them now.
  void flushLines();
  void clear();
  /// As if it was typed.
  void executeCommand(const std::optional<std::string>& command);

  void show();
  void hide();
  void toggle() { ui().isShown() ? hide() : show(); }
  /// From over the whole client to a window that is dragged and sized, or back.
  void popWindow();
  void hideButton();
  /// Without its button, and without the log from now on.
  void disable();

 protected:
  void onInit() override;
  void onTerminate() override;

 private:
  TextEdit& field() const { return ui().find<TextEdit>("commandTextEdit"); }
  TextEdit& view() const { return ui().find<TextEdit>("terminalSelectText"); }
  void loadCommands();
  void wireField();
  void setCommand(const std::string& text);
  void fitField();
  bool stepHistory(int steps);
  void loadHistory();
  void complete();
  void addLogLine(const Log::Line& line);
  void restorePlace();
  void storeState();

  Value run_, complete_, stop_;  // of commands.lua
  client_terminal::CommandHistory history_;
  Weak<Widget> button_;
  Ref<Event> flush_;
  bool isStale_ = true;  // the view lacks some lines
  bool wasShown_ = false, isFloating_ = false;
  std::optional<Rect> floatingPlace_;
};

}  // namespace qn
