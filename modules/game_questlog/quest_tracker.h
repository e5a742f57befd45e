#pragma once

#include "engine/toolkit/library/popup_menu.h"
#include "modules/game_mainpanel/docked_window.h"
#include "modules/game_questlog/tracked_missions.h"
#include "modules/modulelib/tracking_choices.h"

namespace qn::game_questlog {

/// The side window with the missions that the character follows, kept in step with the server. It lasts for one game.
class QuestTracker : public Object {
 public:
  QuestTracker();
  void destroy() override;

  bool tracks(std::uint16_t missionId) const { return missions_.has(missionId); }
  /// These are the player's doing: the list is saved and sent.
  void track(const TrackedMission& mission);
  void untrack(std::uint16_t missionId);
  void untrackAll();
  void open() { docked_->open(); }
  void toggle() { docked_->toggle(); }

  Signal<"onChange"> changed;
  /// The player asks for the quest log, at this mission when its ids are not 0.
  Signal<"onLogWanted", std::uint16_t, std::uint16_t> logWanted;
  Signal<"onRemoveAllAsk"> removalAsked;
  Signal<"onMenuClose"> menuClosed;

 private:
  void take(const event::TrackedMission& mission);
  void untrackIf(const std::function<bool(const TrackedMission&)>& isMeant);
  void onServerChange();
  void onOwnChange();
  void showRows();
  Ref<PopupMenu> newMenu();
  void showRowMenu(std::uint16_t missionId, Point at);
  void showMenu(Point at);

  TrackedMissions missions_;
  TrackingChoices choices_;
  Ref<DockedWindow> docked_;
  Ref<Event> saving_;
};

}  // namespace qn::game_questlog
