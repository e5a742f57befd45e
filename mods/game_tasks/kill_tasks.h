#pragma once

#include "mods/game_tasks/task_rows.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The window in which the player takes, follows and hands in kill tasks. It keeps none of them: it shows what a script
/// of the server (see serverSIDE) sends, and sends the player's choices back. It is made when a game first needs it.
class KillTasks : public Controller {
  OBJECT(KillTasks)
 public:
  /// Nothing happens outside a game.
  void toggleWindow();
  void hideWindow();

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override { tasks_.clear(); }

 private:
  Widget& window();
  void sendOpcode(const Value& data);
  void updateTasks(const Value& data);
  /// Those that the filter lets through.
  void showTasks();
  void onItemSelect();
  /// The id of the selected task; without one the player is asked to select.
  std::optional<std::int64_t> entry();
  /// Whether a push has just put this button in the place of another one, which a second click was meant for.
  bool isButtonNew() const;
  void request(const char* action);
  void abort();
  bool setTaskConsoleText(const std::string& text, const std::optional<std::string>& color);

  std::vector<game_tasks::Task> tasks_;
  std::string button_;  // of the three, the one that is shown
  std::int64_t pushedAt_ = 0;
};

}  // namespace qn
