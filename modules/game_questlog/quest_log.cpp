/*
 * Runs the quest window between the server, the quest list and the tracker. Opening it asks for
 * the quests; their arrival selects one, which asks for its missions, and the arrival of those
 * selects the mission whose text is shown. What belongs to one game is held in game_ and dropped
 * at its end, while the marks and the settings stand outside it. The window is built when first
 * shown, so handlers that may run sooner ask hasUi() first.
 */
#include "modules/game_questlog/quest_log.h"

#include "engine/base/translation_marker.h"
#include "engine/game/known_messages.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_mainpanel/toolbar.h"

namespace qn {

using namespace game_questlog;

namespace {

constexpr const char *kNode = "game_questlog", *kOrder = "order", *kHidesComplete = "hidesComplete";

void fillQuestRow(Widget& row, const QuestRow& quest, bool isSelected) {
  row.setId(std::to_string(quest.id));
  row.find("name").setText(quest.name);
  row.find("complete").setVisible(quest.isComplete);
  // The selected row shows both icons, so that it can be marked; on other rows an icon appears
  // only for a mark that is set.
  for (const auto& [id, isMarked] : {std::pair{"iconPin", quest.pin > 0}, {"iconShow", quest.isHidden}}) {
    row.find(id).setOn(isMarked);
    row.find(id).setVisible(isMarked || isSelected);
  }
}

void fillMissionRow(Widget& row, const event::Mission& mission) {
  row.setId(std::to_string(mission.missionId));
  row.find("name").setText(mission.name);
}

// The event may be an object or a plain record; the field is read from whichever it is.
Value fieldOf(const Value& event, const char* name) {
  return event.isObject() ? event.object()->get(name) : event.plain().record().get(name);
}

}  // namespace

MODULE(game_questlog, QuestLog, 1350)

Class& QuestLog::type() {
  using Self = QuestLog;
  static Class c =
      Class::of<Self>("QuestLog", Controller::type())
          .property("questLogController", [](Self& self) { return &self; })
          .operation("show", &Self::show)
          .operation("hide", &Self::hide)
          .operation("close", &Self::hide)
          .operation("toggle", &Self::toggle)
          .operation("onSearchTextChange", &Self::onSearchTextChange)
          .operation("filterQuestList", [](Self& self, const Value& text) { self.onSearchTextChange(text.text()); })
          .operation("sortQuestList",
                     [](Self& self, const std::string& order) {
                       // sortBy() arranges only the list behind the window, so the rows have to be
                       // shown again after it.
                       self.game_.quests.sortBy(order);
                       self.showQuests();
                     })
          .operation("filterQuestListShowComplete", &Self::showQuests)
          .operation("filterQuestListShowHidden", &Self::showQuests)
          .operation("onFilterQuestLog",
                     [](Self& self, const Value& event) {
                       self.game_.quests.sortBy(fieldOf(event, "text").text());
                       self.showQuests();
                     })
          .operation("onCheckChangeQuestTracker",
                     [](Self& self, const Value& event) {
                       self.onCheckChangeQuestTracker(fieldOf(event, "checked").isTrue());
                     })
          .operation("showQuestTracker",
                     [](Self& self) {
                       if (self.game_.tracker) self.game_.tracker->open();
                     })
          .operation("toggleMiniWindowsTracker", [](Self& self) {
            if (self.game_.tracker) self.game_.tracker->toggle();
          });
  return c;
}

void QuestLog::onInit() {
  LayoutLoader::the().importStyle("styles/game_questlog");
  keybind().add(this, {N_("Windows"), N_("Show/hide quest Log"), ""}, [this] { show(); });
}

void QuestLog::onGameStart() {
  if (auto* toolbar = loaded<Toolbar>())
    button_ = &toolbar->addToggleButton(
        this, {"questLogButton", tr("Quest Log"), "/images/options/button_questlog", [this] { toggle(); }, 1000});
  connect(phase(), Session::heard<event::QuestLog>(), [this](const event::QuestLog& log) { onQuestLog(log); });
  connect(phase(), Session::heard<event::QuestLine>(), [this](const event::QuestLine& line) { onQuestLine(line); });
  // Without this message there is no tracker, and game_.tracker stays null for the whole game.
  // That is why its other uses test it.
  if (!gameKnows<event::QuestTracker>()) return;
  game_.tracker = make<QuestTracker>();
  // The mission on show may have been tracked or dropped elsewhere, so its check box is set anew.
  connect(phase(), game_.tracker->changed, [this] { showMission(); });
  // The click that opened the menu took the keys from the log.
  connect(phase(), game_.tracker->menuClosed, [this] {
    if (hasUi() && ui().isShown()) ui().focus();
  });
  connect(phase(), game_.tracker->logWanted, [this](std::uint16_t questId, std::uint16_t missionId) {
    // What is wanted must be noted before show(), whose request brings the list that is searched
    // for it. Ids of 0 just open the log.
    if (questId != 0) game_.wantedQuest = questId, game_.wantedMission = missionId;
    show();
  });
  connect(phase(), game_.tracker->removalAsked, [this] {
    confirm(tr("Quest Tracker"), tr("Do you want to remove all quests from the quest tracker?"),
            [this] { game_.tracker->untrackAll(); });
  });
}

// hide() comes first, as it still reads game_, and the tracker is destroyed before its reference
// is dropped. This also runs on termination, when there may be no game, window or tracker left.
void QuestLog::onGameEnd() {
  hide();
  if (game_.tracker) game_.tracker->destroy();
  game_ = {};
}

// The window

void QuestLog::show() {
  if (!session().isOnline()) return;
  if (!hasUi()) buildWindow();
  // Until the answer arrives, the window shows the quests of the last one.
  session().send(request::RequestQuestLog());
  showOnTop(ui());
  if (button_) button_->setOn(true);
}

void QuestLog::hide() {
  if (hasUi()) ui().hide();
  // The flag is cleared even when there is no window. It is set only if the box was off before, so
  // a tick of the player's own stays.
  if (std::exchange(game_.showsHiddenOnce, false) && hasUi()) ui().find("checkboxShowHidden").setChecked(false);
  if (button_) button_->setOn(false);
}

// Both lists, and the mission's text as well, go by the id "questList", so each must be sought
// within its own panel.
ListView& QuestLog::questList() const { return ui().find("areaPanelQuestList").find<ListView>("questList"); }
ListView& QuestLog::missionList() const { return ui().find("ScrollAreaQuestList").find<ListView>("questList"); }

void QuestLog::buildWindow() {
  Widget& window = loadHtml("/game_questlog/game_questlog.html");
  for (const char* id : {"checkboxShowInQuestTracker", "trackerButton"})
    window.find(id).setVisible(bool(game_.tracker));
  ListView& quests = questList();
  // Connected before the first showQuests(), so that the rows it makes get their handlers too.
  connect(&window, quests.rowCreated, [this, &quests](ListView&, Widget& row) {
    // His missions may have gone on since the quest was selected.
    connect(&row, row.mousePressed, [this, &row](Widget&, Point, MouseButton button) {
      // A press on the row already selected changes no selection, so the missions are asked for
      // here. For another row onQuestSelect() does it.
      if (button == MouseButton::Left && row.isChecked()) requestMissions();
      return false;
    });
    for (const auto& [id, toggle] :
         {std::pair{"iconPin", &QuestList::togglePin}, {"iconShow", &QuestList::toggleHidden}})
      connect(&row, row.find(id).clicked, [this, &quests, &row, toggle = toggle] {
        // The quest is looked up at the click and not kept from when the row was made, so the mark
        // goes to the quest that the row holds by then.
        if (const QuestRow* quest = quests.itemOf<QuestRow>(row)) (game_.quests.*toggle)(quest->id);
        marks_.change() = game_.quests.marks();
        showQuests();
      });
  });
  connect(&window, quests.selectionChanged, [this] { onQuestSelect(); });
  connect(&window, missionList().selectionChanged, [this] { showMission(); });
  // showQuests() stores what the controls hold, so they are set from the settings before it is
  // called below; otherwise their initial state would replace what was kept.
  const Record kept = settings().node(kNode);
  window.find<ComboBox>("questSortOrder").setCurrentOption(kept.get(kOrder).text(), true);
  game_.quests.sortBy(kept.get(kOrder).text());
  window.find("checkboxShowComplete").setChecked(!kept.get(kHidesComplete).isTrue());
  showQuests();
  showMission();
}

// Quests

void QuestLog::onQuestLog(const event::QuestLog& log) {
  // The list is kept even without a window, so that buildWindow() can show it later.
  game_.quests.set(log.quests, *marks_);
  if (!hasUi()) return;
  // Read before the lines below clear both the wanted quest and the selection.
  const Value selected = game_.wantedQuest ? Value(*game_.wantedQuest) : questList().selectedKey();
  if (const auto wanted = std::exchange(game_.wantedQuest, {})) {  // no filter may keep it out of sight
    ui().find("textEditSearchQuest").setText("");
    ui().find("checkboxShowComplete").setChecked(true);
    Widget& hidden = ui().find("checkboxShowHidden");
    const bool isHidden = std::ranges::count(marks_->hidden, *wanted) > 0;
    // Noted only when the box has to be ticked for this quest; hide() then takes the tick away
    // again.
    game_.showsHiddenOnce = isHidden && !hidden.isChecked();
    hidden.setChecked(isHidden);
  }
  // The selection is dropped first, so that choosing the same quest again counts as a change and
  // its missions are asked for anew.
  questList().select({});
  showQuests();
  questList().selectKey(selected);
  // The quest may be gone or filtered out; the first row then takes its place.
  if (!questList().selectedIndex()) questList().select(0);
}

void QuestLog::onSearchTextChange(const std::string& text) {
  game_.search = text;
  showQuests();
}

void QuestLog::showQuests() {
  if (!hasUi()) return;
  const QuestList::Filter filter{ui().find("checkboxShowComplete").isChecked(),
                                 ui().find("checkboxShowHidden").isChecked(), game_.search};
  const std::string& order = ui().find("questSortOrder").text();
  // The order and the box for completed quests are stored at each showing. The search and the box
  // for hidden quests are not.
  settings().merge(kNode, {{kOrder, order}, {kHidesComplete, !filter.showsComplete}});
  ListView& list = questList();
  list.setItems(
      game_.quests.shown(filter), &QuestRow::id,
      [&list](Widget& row, const QuestRow& quest) { fillQuestRow(row, quest, list.selectedKey() == Value(quest.id)); },
      filter.showsComplete, filter.showsHidden, filter.search, order);
  // Both numbers count all quests, whatever the filter leaves out.
  ui().find("lblCompleteNumber").setText(std::to_string(game_.quests.completed()));
  ui().find("lblHiddenNumber").setText(std::to_string(game_.quests.hidden()));
}

void QuestLog::onQuestSelect() {
  questList().refresh();  // the selected row shows both icons
  const QuestRow* quest = questList().selected<QuestRow>();
  ui().find("questName").setText(quest ? quest->name : "");
  missionList().clear();  // the answer may take a while
  requestMissions();
}

void QuestLog::requestMissions() {
  if (const QuestRow* quest = questList().selected<QuestRow>()) session().send(request::RequestQuestLine{quest->id});
}

// Missions

void QuestLog::onQuestLine(const event::QuestLine& line) {
  const QuestRow* quest = hasUi() ? questList().selected<QuestRow>() : nullptr;
  if (!quest || quest->id != line.questId) return;  // he has gone on to another
  // When the quest on show is listed again, the mission last read is selected again, unless the
  // tracker has asked for another. After a change of quest the old mission id is not carried over.
  if (game_.questId == line.questId && !game_.wantedMission) game_.wantedMission = game_.missionId;  // he reads on
  game_.questId = line.questId;
  ListView& list = missionList();
  list.select({});
  list.setItems(line.missions, &event::Mission::missionId, fillMissionRow);
  // The wish is used up here, so later answers do not jump back to it. With missions 4, 5 and 6
  // and 5 wanted, row 1 is selected; with nothing wanted or no match, row 0.
  const auto wanted =
      std::ranges::find(line.missions, std::exchange(game_.wantedMission, {}), &event::Mission::missionId);
  if (list.count() > 0) list.select(wanted == line.missions.end() ? 0 : wanted - line.missions.begin());
}

void QuestLog::showMission() {
  if (!hasUi()) return;
  const event::Mission* mission = missionList().selected<event::Mission>();
  // The text scrolls up only for a different mission, so a refresh leaves the reader where he was.
  // While no mission is selected the old id is kept, which lets onQuestLine() find it again.
  if (mission && std::exchange(game_.missionId, mission->missionId) != mission->missionId)
    ui().find<ScrollArea>("panelQuestInfo").scrollToTop();
  ui().find("panelQuestInfo").find("questList").setText(mission ? mission->description : "");
  Widget& box = ui().find("checkboxShowInQuestTracker");
  box.setEnabled(mission != nullptr);
  box.setChecked(mission && game_.tracker && game_.tracker->tracks(mission->missionId));
}

void QuestLog::onCheckChangeQuestTracker(bool checked) {
  const event::Mission* mission = hasUi() ? missionList().selected<event::Mission>() : nullptr;
  // A box that already agrees with the tracker calls for nothing, so setting it in showMission()
  // does not save or send the list.
  if (!mission || !game_.tracker || game_.tracker->tracks(mission->missionId) == checked) return;
  if (checked)
    game_.tracker->track({mission->missionId, mission->name, mission->description, game_.questId});
  else
    game_.tracker->untrack(mission->missionId);
}

}  // namespace qn
