#pragma once

#include "modules/game_questlog/quest_list.h"
#include "modules/game_questlog/quest_tracker.h"
#include "modules/gamelib/character_file.h"
#include "modules/modulelib/controller.h"

namespace qn {

class ListView;

/// The window with the character's quests and their missions; from version 1280 on, with the tracker. The window is
/// made when a game first needs it.
class QuestLog : public Controller {
  OBJECT(QuestLog)
 public:
  /// Each time it asks the server anew.
  void show();
  void hide();
  void toggle() { hasUi() && ui().isShown() ? hide() : show(); }

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override { onGameEnd(); }

 private:
  void buildWindow();
  ListView& questList() const;
  ListView& missionList() const;

  void onQuestLog(const event::QuestLog& log);
  void onSearchTextChange(const std::string& text);
  void showQuests();
  void onQuestSelect();
  void requestMissions();
  void onQuestLine(const event::QuestLine& line);
  void showMission();
  void onCheckChangeQuestTracker(bool checked);

  struct PerGameState {
    game_questlog::QuestList quests;
    std::string search;
    std::uint16_t questId = 0, missionId = 0;                 // shown, or shown last
    std::optional<std::uint16_t> wantedQuest, wantedMission;  // until the server has listed them
    bool showsHiddenOnce = false;                             // for a wanted one, until the window closes
    Ref<game_questlog::QuestTracker> tracker;
  };
  PerGameState game_;
  CharacterFile<game_questlog::QuestMarks> marks_{"questlog.json"};
  Weak<Widget> button_;
};

}  // namespace qn
