/*
 * Keeps the list of followed missions in step with the server and shows it in a docked window.
 * Missions that the server tells of pass through take(), which checks them against the player's
 * choices; the player's own changes are saved and sent by onOwnChange(). Both ways end in
 * onServerChange(), which builds the rows anew and tells the listeners. Opening the log and
 * confirming a full removal are left to others through signals.
 */
#include "modules/game_questlog/quest_tracker.h"

#include "engine/game/session.h"
#include "modules/modulelib/game_menu.h"

namespace qn::game_questlog {
namespace {

constexpr int kSaveAfterMs = 500;  // since the server's last change: it may tell of many at once

}  // namespace

// A local player must exist by now, as the missions are kept under his name.
QuestTracker::QuestTracker() : missions_(needed(session().localPlayer()).name()) {
  docked_ = DockedWindow::create(this, {.layout = "/game_questlog/styles/tracker",
                                        .buttonId = "QuestLogTracker",
                                        .tooltip = tr("Open QuestLog Tracker"),
                                        .icon = "/images/options/button_questlog_tracker",
                                        .index = 1001});
  const MiniWindow& window = docked_->window();
  window.find("miniwindowTitle").setText(tr("Quest Tracker"));
  window.find("miniwindowIcon")
      .change(&ComputedStyle::image, Image::load("/images/topbuttons/icon-questtracker-widget"));
  docked_->addTitleButton(DockedWindow::TitleButton::Menu, [this](Point at) { showMenu(at); });
  docked_->addTitleButton(DockedWindow::TitleButton::NewWindow, [this](Point) { logWanted(0, 0); });

  connect(this, Session::heard<event::QuestTracker>(), [this](const event::QuestTracker& list) {
    // This message replaces the whole list. If it brings no missions, no take() follows to
    // schedule a save, so the emptied list is saved at once.
    missions_.removeIf([](const TrackedMission&) { return true; });
    if (list.missions)
      for (const event::TrackedMission& mission : *list.missions) take(mission);
    else
      missions_.save();
    onServerChange();
  });
  connect(this, Session::heard<event::UpdateQuestTracker>(), [this](const event::UpdateQuestTracker& mission) {
    take(mission);
    onServerChange();
  });
  showRows();
  // Sent last, when the handlers for the answer are in place.
  session().send(missions_.request());
}

void QuestTracker::destroy() {
  // A save put off by take() may still be waiting, so it is done here.
  missions_.save();
  docked_->destroy();
  Object::destroy();
}

void QuestTracker::take(const event::TrackedMission& mission) {
  // A mission that the player's choices do not accept is passed over, so it is neither listed nor
  // saved.
  if (!choices_.settle(mission.missionId, true)) return;
  missions_.put({mission.missionId, mission.missionName, mission.description, mission.questId});
  // Once the character has had the window, it stays as he has left it.
  if (const MiniWindow& window = docked_->window(); window.saved("closed").isNone()) docked_->openWhenThereIsRoom();
  // Each mission starts the wait again: many in a row lead to one save, 500 ms after the last.
  if (saving_) saving_->cancel();
  saving_ = scheduleEvent(
      this, [this] { missions_.save(); }, kSaveAfterMs);
}

void QuestTracker::track(const TrackedMission& mission) {
  docked_->open();
  // The choice is noted before the request goes out, so it stands when the server answers.
  choices_.choose(mission.missionId, true);
  missions_.put(mission);
  onOwnChange();
}

void QuestTracker::untrack(std::uint16_t missionId) {
  untrackIf([&](const TrackedMission& each) { return each.missionId == missionId; });
}

void QuestTracker::untrackAll() {
  untrackIf([](const TrackedMission&) { return true; });
}

void QuestTracker::untrackIf(const std::function<bool(const TrackedMission&)>& isMeant) {
  // The choices are noted first, while the missions are still there to be gone through. If none is
  // removed, nothing is saved or sent.
  for (const TrackedMission& mission : missions_.all())
    if (isMeant(mission)) choices_.choose(mission.missionId, false);
  if (missions_.removeIf(isMeant)) onOwnChange();
}

void QuestTracker::onServerChange() {
  showRows();
  changed();
}

void QuestTracker::onOwnChange() {
  missions_.save();
  session().send(missions_.request());
  onServerChange();
}

void QuestTracker::showRows() {
  docked_->window().find("hint").setVisible(missions_.all().empty());
  Widget& list = docked_->window().find("list");
  list.destroyChildren();
  // Goes through a copy, so a change to the missions on the way cannot upset the loop.
  for (const TrackedMission& mission : std::vector(missions_.all())) {
    Widget& row = *Widget::createNeeded("QuestTrackerLabel", &list);
    row.setId(std::to_string(mission.missionId));
    row.setField("questId", mission.questId);
    row.setField("missionId", mission.missionId);
    row.setTooltip(mission.name);
    row.find("description").setText(mission.description);
    row.find("description").setOn(mission.isCompleted());
    // The handler holds its own copy of the mission, as the entry in the list may be replaced
    // while the row stands.
    connect(&row, row.mouseReleased, [this, mission](Widget&, Point at, MouseButton button) {
      if (button == MouseButton::Left) logWanted(mission.questId, mission.missionId);
      if (button == MouseButton::Right) showRowMenu(mission.missionId, at);
      return button == MouseButton::Left || button == MouseButton::Right;
    });
  }
}

Ref<PopupMenu> QuestTracker::newMenu() {
  const auto menu = createGameMenu();
  // Tells of the menu's end however it was closed, so that the log can take the keys back.
  connect(this, menu->destroyed, [this] { menuClosed(); });
  return menu;
}

void QuestTracker::showRowMenu(std::uint16_t missionId, Point at) {
  const auto menu = newMenu();
  // The weak reference keeps an open menu from holding the tracker alive.
  menu->addOption(tr("remove"), [self = Weak<QuestTracker>(this), missionId] { self->untrack(missionId); });
  menu->display(at);
}

void QuestTracker::showMenu(Point at) {
  const Weak<QuestTracker> self(this);
  const auto menu = newMenu();
  // This only asks; untrackAll() follows once the player has confirmed. The completed ones below
  // are removed without a question.
  menu->addOption(tr("Remove All quest"), [self] { self->removalAsked(); });
  menu->addOption(tr("Remove completed quests"), [self] { self->untrackIf(&TrackedMission::isCompleted); });
  menu->addSeparator();
  for (const auto& [text, name] : {std::pair{tr("Automatically track new quests"), TrackedMissions::kAutoTrack},
                                   {tr("Automatically untrack completed quests"), TrackedMissions::kAutoUntrack}})
    menu->addCheckBox(text, missions_.isOn(name), [self, name = name](bool on) {
      // Set before onOwnChange(), which saves the missions and builds the request from them.
      self->missions_.setOn(name, on);
      self->onOwnChange();
    });
  menu->display(at);
}

}  // namespace qn::game_questlog
