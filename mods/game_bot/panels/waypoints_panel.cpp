// The waypoints panel: routes, the buttons that add commands to them, and the recorder.

#include <fmt/format.h>

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/container.h"
#include "engine/script/script_host.h"
#include "mods/game_bot/functions/map_functions.h"
#include "mods/game_bot/panels/config_list_panel.h"
#include "mods/game_bot/panels/route_walker.h"

namespace qn::game_bot {
namespace {

using Command = RouteCommand::Kind;

// A goto is written on the eleventh step and names the place before it, so recorded places lie ten
// steps apart.
constexpr int kStepsBetweenGotos = 10;

// The walker compiles "return " followed by this text, so it has to begin as an expression.
constexpr const char* kFunctionTemplate = R"(function(waypoints)
  -- runs when the previous goto has succeeded, or right after a label
  -- return true to go on with the next command, otherwise it runs again
  return true
end)";

/// What a button offers to add; "{}" stands for the character's position.
struct CommandButton {
  const char* id;
  Command command;
  const char* text;
};
// Jumps to a label and comments have no button; they get into a route through its text.
constexpr CommandButton kButtons[] = {{"wGoto", Command::Goto, "{}"},
                                      {"wUse", Command::Use, "{}"},
                                      {"wUseWith", Command::UseWith, "ITEMID,{}"},
                                      {"wWait", Command::Wait, "1000"},
                                      {"wSay", Command::Say, "text"},
                                      {"wNpc", Command::Npc, "text"},
                                      {"wLabel", Command::Label, "label name"},
                                      {"wFollow", Command::Follow, "creature name"},
                                      {"wFunction", Command::Function, kFunctionTemplate}};

/// Green, orange, yellow, red and white, light enough to be read on the list.
constexpr std::pair<Command, Color> kColors[] = {
    {Command::Goto, {110, 215, 110}}, {Command::Use, {255, 165, 0}},        {Command::UseWith, {255, 165, 0}},
    {Command::Label, {255, 235, 80}}, {Command::GotoLabel, {255, 105, 95}}, {Command::Comment, {255, 255, 255}}};

RouteCommand gotoCommand(const Position& position) { return {Command::Goto, position.text()}; }

// The config text is what counts: buttons and recorder append lines to it, and show rebuilds the
// list and the walker's commands from it. Recording and walking exclude each other, for the
// walker's own steps would otherwise end up in the route.
class WaypointsPanel : public ConfigListPanel {
 public:
  WaypointsPanel(ScriptSet& set, Widget& parent)
      : ConfigListPanel(set, parent,
                        {"WaypointsPanel", "cavebot", N_("Waypoints editor"), "name:Config name\nlabel:start\n",
                         tr("Do you want to remove current waypoints config?"), Hunt::Role::Leads}),
        list_(&ui_->find("list")),
        position_(&ui_->find("pos")),
        recording_(&ui_->find("recording")),
        walker_(set, *list_) {
    // The handlers keep a reference to the button, which holds because the table lasts as long as
    // the program.
    for (const CommandButton& button : kButtons) onClick(button.id, [this, &button] { askForCommand(button); });
    onClick("recording", [this] { switchRecorder(); });
    showPosition(character().position());
  }

  RouteWalker& walker() { return walker_; }

  void onPositionChange(const std::optional<Position>& now, const std::optional<Position>& before) {
    if (now) showPosition(*now);
    // Both places are needed to tell a step from a jump, so appearing or vanishing records
    // nothing.
    if (!isRecording_ || !now || !before) return;
    // A change of floor or a leap cannot be repeated by plain walking to the new place. The
    // passage beside the old place is recorded first, then the place where the character came out.
    if (now->z != before->z || stepsBetween(*now, *before) > 1)
      record({gotoCommand(passageBeside(*before)), gotoCommand(*now)});
    else if (++steps_ > kStepsBetweenGotos)
      record({gotoCommand(*before)});
  }

  void onUse(const Position& at) {
    // The goto comes first, so that the walker uses the thing from where the player did. Things in
    // containers or worn have no place on the map and cannot be found again by position.
    if (isRecording_ && at.isOnMap()) record({gotoCommand(character().position()), {Command::Use, at.text()}});
  }

  void onUseWith(int itemId, const Thing* target) {
    // Creatures move, so a recorded place would not lead back to them.
    if (!isRecording_ || !target || target->isCreature() || !target->position().isOnMap()) return;
    record({gotoCommand(character().position()),
            {Command::UseWith, std::to_string(itemId) + ',' + target->position().text()}});
  }

 private:
  void show(const std::string& config, bool) override {
    // A route that is switched on ends the recording.
    if (isEnabled()) isRecording_ = false;
    recording_->setOn(isRecording_);
    const auto compiles = [](const std::string& code) {
      // The same "return " is put in front as when the walker calls the function, so both agree on
      // where its text ends.
      return ScriptHost::the().compile("return " + code, "function").function != nullptr;
    };
    std::vector<RouteCommand> commands = readRoute(config, compiles);
    // One entry is made per command, in the same order, which the walker relies on when it takes a
    // place in the list for an index.
    list_->destroyChildren();
    for (const RouteCommand& command : commands) {
      const Ref<Widget> entry = Widget::createNeeded("CaveBotLabel", list_.get());
      // A function or a longer message has several lines, but its entry shows them as one.
      entry->setText(replaceAll(command.kind == Command::Comment ? command.text : command.line(), "\n", " "));
      for (const auto& [kind, color] : kColors)
        if (kind == command.kind) entry->change(&ComputedStyle::color, color);
    }
    // Comes last, since the commands are moved away here.
    walker_.setCommands(std::move(commands));
  }

  /// What is recorded meanwhile would be lost.
  void beforeEditing() override {
    if (isRecording_) switchRecorder();
  }

  /// The route goes on where it stands.
  void onSwitched() override { isRecording_ ? refresh() : showSwitch(); }

  void showPosition(const Position& at) {
    position_->setText(tr("Position: ") + fmt::format("{}, {}, {}", at.x, at.y, at.z));
  }

  // For an empty list the subtraction gives a place that does not exist, and focusEntry then does
  // nothing.
  void focusLast() { focusEntry(*list_, list_->children().size() - 1); }

  void append(int config, const std::vector<RouteCommand>& commands) {
    // The parameter hides the method of the same name, hence this->. No config at that place means
    // nothing is added.
    auto text = this->config(config);
    if (!text) return;
    for (const RouteCommand& command : commands) *text += '\n' + command.line();
    setConfig(config, *text);
    focusLast();
  }

  void askForCommand(const CommandButton& button) {
    // The position is filled in when the button is pressed, not when the text is confirmed.
    editText(replaceAll(button.text, "{}", character().position().text()),
             button.command == Command::Function ? tr("Add function") : "",
             [this, &button](int config, const std::string& text) {
               append(config, {{button.command, text}});
             });
  }

  void switchRecorder() {
    isRecording_ = !isRecording_;
    // Must come before the refresh, as show drops the recording flag while the panel is enabled.
    if (isRecording_) setEnabled(false);
    steps_ = kStepsBetweenGotos;  // the first step records where it began
    refresh();
    focusLast();
  }

  void record(const std::vector<RouteCommand>& commands) {
    // Uses and changes of floor write a goto as well, so the count to the next one starts over
    // after them too.
    steps_ = 0;
    append(active(), commands);
  }

  const Ref<Widget> list_, position_, recording_;
  bool isRecording_ = false;
  int steps_ = 0;  // since the recorder last wrote
  // Has to stay below list_: members are built in the order of their declaration, and the walker
  // is given that list.
  RouteWalker walker_;
};

Value controlTable(ScriptSet& set, const Weak<WaypointsPanel>& panel) {
  const LiveTable table;
  const auto offer = [&](const char* name, auto function) { table.set(name, set.function(function)); };
  for (bool on : {true, false})
    offer(on ? "enable" : "disable", [panel, on] {
      panel->setEnabled(on);
      panel->refresh();
    });
  offer("refresh", [panel] { panel->refresh(); });
  // Takes a period: 2000 at 5000 ends the next wait at 7000. waitTo below takes the end itself.
  offer("wait", [panel, &set](double period) { panel->walker().waitUntil(static_cast<double>(set.now()) + period); });
  offer("waitTo", [panel](double time) { panel->walker().waitUntil(time); });
  // Scripts get nothing, rather than false, when there is no such label.
  offer("gotoLabel",
        [panel](const Value& name) { return panel->walker().gotoLabel(name.asText()) ? Value(true) : Value(); });
  return table.asValue();
}

}  // namespace

Value buildWaypoints(ScriptSet& set, Widget& parent) {
  using Place = std::optional<Position>;
  const auto panel = make<WaypointsPanel>(set, parent);
  set.on("onCreaturePositionChange", [panel](Creature& creature, const Place& now, const Place& before) {
    // Other creatures cause the event too; their steps must not be recorded.
    if (creature.isLocalPlayer()) panel->onPositionChange(now, before);
  });
  set.on("onUse", [panel](const Position& at) { panel->onUse(at); });
  set.on("onUseWith", [panel](const Value&, int itemId, Thing* target) { panel->onUseWith(itemId, target); });
  set.on("onContainerOpen",
         [panel](Container& container) { panel->walker().onContainerOpen(container.items().size()); });
  // Fills the list and the walker before the first run of the macro.
  panel->refresh();
  const Value control = controlTable(set, panel);
  // The walker acts in every second free run, so commands follow each other about every half
  // second unless a goto has armed it ahead.
  set.macro(250, "", [panel, control] {
    if (panel->isEnabled()) panel->walker().run(control);
  });
  // The same table goes to the script that builds the panel and to each function command.
  return control;
}

}  // namespace qn::game_bot
