/*
 * Keeps a window in step with a server script over one extended JSON opcode. A push either carries
 * a notice or replaces the whole task list, which is then filtered and laid out as rows, and the
 * selected row decides which of three buttons shows. Clicks travel back as small action records,
 * and nothing is changed here ahead of the server's answer. Since a push may swap the button under
 * the mouse, the time of such a swap is kept and clicks shortly after it are dropped.
 */
#include "mods/game_tasks/kill_tasks.h"

#include "engine/base/clock.h"
#include "engine/base/translation_marker.h"
#include "engine/toolkit/library/list_view.h"
#include "engine/toolkit/library/search_field.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/view/creature_view.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/gamelib/amounts.h"

namespace qn {

using namespace game_tasks;

namespace {

constexpr int kOpcode = 215;
constexpr int kBehindOthers = 100'000;  // in the toolbar, so that no button moves that players know
constexpr int kInformationLasts = 5000, kDoubleClick = 500;  // ms

void fillRow(Widget& row, const Task& task) {
  row.setId(std::to_string(task.id));
  row.find<CreatureView>("creature").setOutfit(task.outfit);
  row.find("name").setText(task.name);
  // A taken task shows its progress, such as 3/25; one that is only offered shows just the 25.
  row.find("kills").setText(task.done ? tr("Kills: %d/%d", *task.done, task.kills) : tr("Kills: %d", task.kills));
  row.find("reward").setText(tr("Reward: %d XP", groupThousands(task.experience)));
  row.find("rewardTaskPoints").setText(tr("Task Points: %d", task.points));
  Widget& bar = row.find("progress");
  bar.setWidth(task.barWidth());
  bar.setOn(task.isComplete());
}

/// Pure red and green are hard to read on the window's ground.
Color colorNamed(const std::string& name) {
  if (name == "red") return Color::parse("#ff7a68");
  if (name == "green") return Color::parse("#74d0a8");
  return Color::parse(Color::isColor(name) ? name : "white");
}

}  // namespace

MODULE(game_tasks, KillTasks, 1310)

Class& KillTasks::type() {
  static Class c = Class::of<KillTasks>("KillTasks", Controller::type())
                       .operation("toggleWindow", &KillTasks::toggleWindow)
                       .operation("hideWindowzz", &KillTasks::hideWindow)
                       .operation("start", [](KillTasks& self) { self.request("start"); })
                       .operation("finish", [](KillTasks& self) { self.request("finish"); })
                       .operation("abort", &KillTasks::abort)
                       .operation("onFilterSearch", &KillTasks::showTasks)
                       .operation("parseOpcode", [](KillTasks& self, const Value&, const Value&,
                                                    const Value& data) { self.updateTasks(data); })
                       .operation("updateTasks", &KillTasks::updateTasks)
                       .operation("sendOpcode", &KillTasks::sendOpcode)
                       .operation("setTaskConsoleText", &KillTasks::setTaskConsoleText);
  return c;
}

void KillTasks::onInit() {
  // While the letters walk, Ctrl+A turns the character.
  keybind().add(this, {N_("Windows"), N_("show/hide Tasks Windows"), {"Ctrl+A", ""}}, [this] { toggleWindow(); });
  registerExtendedJsonOpcode(kOpcode, [this](const Value& data) { updateTasks(data); });
}

void KillTasks::onGameStart() {
  if (auto* toolbar = loaded<Toolbar>())
    toolbar->addToggleButton(
        this, {"taskButton", tr("Tasks"), "/game_tasks/images/taskIcon", [this] { toggleWindow(); }, kBehindOthers});
}

// The window

Widget& KillTasks::window() {
  if (hasUi()) return ui();
  Widget& window = loadUi("tasks");
  connect(&window, window.find<ListView>("selectionList").selectionChanged, [this] { onItemSelect(); });
  // The rows come from what earlier pushes have left in `tasks_`. This must follow loadUi, as
  // showTasks does nothing without a window.
  showTasks();
  return window;
}

void KillTasks::toggleWindow() {
  if (!session().isOnline()) return;
  if (hasUi() && ui().isShown()) return hideWindow();
  // Asks for fresh tasks; until they arrive the window shows those already known.
  sendOpcode(Record{{"action", "info"}});
  showOnTop(window());
}

void KillTasks::hideWindow() {
  if (!session().isOnline() || !hasUi() || !ui().isShown()) return;
  sendOpcode(Record{{"action", "hide"}});
  ui().hide();
}

void KillTasks::updateTasks(const Value& message) {
  const Value data = message.plain();
  if (!data.isRecord() || !session().isOnline()) return;
  // A record with a message is only a notice, so the tasks stay as they are.
  if (const Record& fields = data.record(); fields.has("message")) {
    setTaskConsoleText(fields.get("message").text(), fields.get("color").text());
    return;
  }
  tasks_ = readTasks(data.record());
  // showTasks ends in onItemSelect, which resets `pushedAt_` and may change `button_`, so both are
  // saved first.
  const auto [button, pushedAt] = std::pair(button_, pushedAt_);
  showTasks();
  // If the 25th kill of 25 turns abortButton into finishButton, the guard starts now. If the
  // button is the same, the earlier time is put back, so that a second push does not end a running
  // guard. An empty name means that no button was chosen before.
  pushedAt_ = button.empty() || button == button_ ? pushedAt : clockMillis();
}

void KillTasks::showTasks() {
  if (!hasUi()) return;
  auto& list = ui().find<ListView>("selectionList");
  const std::string& filter = ui().find("search").text();
  std::vector<Task> shown;
  std::ranges::copy_if(tasks_, std::back_inserter(shown),
                       [&](const Task& task) { return matchesSearch(task.name, filter); });
  list.setItems(std::move(shown), &Task::id, fillRow, filter);
  if (!list.selectedIndex() && list.count() > 0) list.select(0);
  // Also needed when the selection stays: the same task may have been taken or completed, which
  // changes its button.
  onItemSelect();
}

void KillTasks::onItemSelect() {
  const Task* task = ui().find<ListView>("selectionList").selected<Task>();
  pushedAt_ = 0;  // unless a push has changed it, the player has
  // Without a selection startButton shows too, and pushing it then asks the player to select.
  button_ = !task || !task->done ? "startButton" : task->isComplete() ? "finishButton" : "abortButton";
  for (const char* id : {"startButton", "abortButton", "finishButton"}) ui().find(id).setVisible(id == button_);
}

bool KillTasks::setTaskConsoleText(const std::string& text, const std::optional<std::string>& color) {
  if (!session().isOnline()) return true;
  // This makes the window if there is none yet, so a notice can come before the first toggle.
  Widget& line = window().find("info");
  line.setText(text);
  line.change(&ComputedStyle::color, colorNamed(color.value_or("")));
  // The window may be gone when the time is up, hence the weak reference.
  const auto clear = [line = Weak<Widget>(&line)] {
    if (line) line->setText("");
  };
  scheduleNamed("clearInformation", clear, kInformationLasts);
  return true;
}

// Requests

void KillTasks::sendOpcode(const Value& data) { sendExtendedJsonOpcode(kOpcode, data.plain()); }

std::optional<std::int64_t> KillTasks::entry() {
  if (const Task* task = hasUi() ? ui().find<ListView>("selectionList").selected<Task>() : nullptr) return task->id;
  setTaskConsoleText(tr("Please select monster from monster list."), "red");
  return {};
}

// For a swap at 10000, a click at 10499 is dropped and one at 10500 counts.
bool KillTasks::isButtonNew() const { return clockMillis() - pushedAt_ < kDoubleClick; }

void KillTasks::request(const char* action) {
  if (isButtonNew()) return;
  if (const auto id = entry()) sendOpcode(Record{{"action", action}, {"entry", *id}});
}

void KillTasks::abort() {
  if (isButtonNew() || !entry()) return;
  const Task task = needed(ui().find<ListView>("selectionList").selected<Task>());
  // The id is fixed now: a push may change the selection while the question is open, and the
  // answer must concern the task that it named.
  confirm(task.name, tr("Do you really want to abort this task?"), [this, id = task.id] {
    sendOpcode(Record{{"action", "cancel"}, {"entry", id}});
  });
}

}  // namespace qn
