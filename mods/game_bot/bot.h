#pragma once

#include <memory>
#include <unordered_set>

#include "engine/base/log.h"
#include "mods/game_bot/choices.h"
#include "mods/game_bot/start_mark.h"
#include "mods/game_bot/storage_file.h"
#include "modules/game_mainpanel/side_window.h"

namespace qn {

namespace game_bot {
class BotWindow;
class ScriptSet;
class SetManager;
}  // namespace game_bot

/// Runs the script set that the character has chosen, and shows it in a window of the side columns. README.md beside
/// this file tells how a set is written.
class Bot : public SideWindow {
  OBJECT(Bot)
 public:
  Bot();
  ~Bot() override;

  /// Saves and stops the running set, then loads the character's own when the bot is switched on.
  void refresh();
  /// Writes the running set's storage.
  void save() { store(&game_bot::StorageFile::write); }
  /// Stops the running set, keeps what it has stored, and takes away all that it has put on the screen. False when the
  /// storage cannot be written.
  bool clear();
  void toggle();
  /// In the status line and the log.
  void onError(const std::string& message);

  /// None while no set runs.
  game_bot::ScriptSet* runningSet() const { return set_.get(); }

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;
  void onOpen() override { showOnButton(true); }
  void onClose() override { showOnButton(false); }

 private:
  /// Stores what the player has chosen, and follows it.
  void choose(const game_bot::Choice& choice);

  void loadConfigsList();
  void createDefaultConfigs();
  void start(const std::string& name);
  void stop(Ref<game_bot::ScriptSet> set);
  bool endRunningSet();
  bool store(void (game_bot::StorageFile::*how)(const LiveTable&));
  bool mayLog(const Log::Line& line);
  void check();
  void tick();
  void message(const std::string& category, const std::string& text);
  void report(LogLevel level, const std::string& text);
  void show(LogLevel level, const std::string& text);
  void relayEvents(bool on);
  void importStyles();
  void showOnButton(bool isOpen);

  std::unique_ptr<game_bot::BotWindow> view_;
  std::unique_ptr<game_bot::SetManager> manager_;
  Weak<Widget> button_;
  Ref<game_bot::ScriptSet> set_;
  std::optional<game_bot::StorageFile> storageFile_;
  std::optional<game_bot::StartMark> startMark_;
  std::string character_;                         // who plays, and where
  std::unordered_set<std::string> updated_;       // sets, since the program began: comparing them takes a while
  std::unordered_set<std::string> loggedErrors_;  // of the present set
  std::unordered_set<std::string> failedStarts_;  // sets whose latest start has failed or never ended
  Ref<Event> driver_;
  bool isLoading_ = false, isTicking_ = false, isFillingList_ = false, isRelaying_ = true, hasStyles_ = false;
  bool hasSeenGameStart_ = false;         // else it was loaded during the game
  bool isSetLeaving_ = false;             // it has asked to log out
  std::optional<std::string> loggedOut_;  // the character whom a set has logged out while it was starting
};

}  // namespace qn
