/*
 * Shows the log in a window and runs the commands typed there, which a Lua script carries out and
 * completes. Log lines and command output both go through addLine into a list shared by all
 * instances of the module; flushLines later writes that list into the text view as a whole.
 * Commands go from the field through executeCommand into the history, which is kept in the
 * settings, and then to the script. The window either fills its parent or floats, and popWindow
 * switches between the two. Its place is restored at the first use and stored at each hide and at
 * the end.
 */
#include "modules/client_terminal/terminal.h"

#include <deque>

#include "engine/base/translation_marker.h"
#include "engine/graphics/window.h"
#include "engine/modules/application.h"
#include "engine/modules/build_info.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/settings.h"
#include "engine/toolkit/input_router.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/corelib/keybind/keybind.h"

namespace qn {

using namespace client_terminal;

namespace {

constexpr std::size_t kMostLines = 128;
constexpr int kFlushAfterMs = 10;
constexpr const char *kHistory = "terminal-history", *kWindow = "terminal-window";

struct Line {
  std::string text;
  std::optional<std::string> color;
};
/// They outlive the module: a change of language loads it anew.
std::deque<Line> lines;

std::optional<std::string> colorOf(LogLevel level) {
  // Indexed by the level's number, so the entries must follow the order of LogLevel, and a new
  // level needs one here. An empty entry leaves the line in the view's plain colour.
  static constexpr const char* kColors[] = {nullptr, "pink", "white", "yellow", "red", nullptr};
  const char* color = kColors[static_cast<int>(level)];
  return color ? std::optional<std::string>(color) : std::nullopt;
}

/// Pure red and blue are hard to read on a dark ground. What is no colour gives the plain one.
Color shownColor(const std::optional<std::string>& name, Color plain) {
  if (name == "red") return {255, 110, 100};
  if (name == "blue") return {120, 170, 255};
  try {
    return name ? Color::parse(*name) : plain;
  } catch (const std::exception&) {
    return plain;
  }
}

}  // namespace

Class& Terminal::type() {
  static Class c = Class::of<Terminal>("Terminal", Controller::type())
                       .operation("addLine", &Terminal::addLine)
                       .operation("flushLines", &Terminal::flushLines)
                       .operation("clear", &Terminal::clear)
                       .operation("executeCommand", &Terminal::executeCommand)
                       .operation("show", &Terminal::show)
                       .operation("hide", &Terminal::hide)
                       .operation("toggle", &Terminal::toggle)
                       .operation("popWindow", &Terminal::popWindow)
                       .operation("hideButton", &Terminal::hideButton)
                       .operation("disable", &Terminal::disable);
  return c;
}

MODULE(client_terminal, Terminal, 140)

void Terminal::onInit() {
  loadUi("terminal").hide();
  loadCommands();
  wireField();
  connect(this, ui().doubleClicked, [this] { return popWindow(), true; });
  // A selectable text keeps its clicks to itself, and takes a word at the second.
  connect(this, view().mouseReleased, [this](Point, MouseButton button) {
    if (button != MouseButton::Left || !InputRouter::the().isSecondPress()) return;
    view().clearSelection();
    popWindow();
  });
  keyboard().bindKeyDown(
      this, "Escape", [this] { return hide(), true; }, ui());
  keybind().add(this, {"Misc.", N_("Toggle Terminal"), "Ctrl+T"}, [this] { toggle(); });
  if (auto* menu = loaded<TopMenu>())
    button_ = &menu->addToggleButton(
        this, {"terminalButton", tr("Terminal") + " (Ctrl+T)", "/images/topbuttons/terminal", [this] { toggle(); }});
  loadHistory();

  // Only at the program's first start are the earlier log lines fetched. When the module is loaded
  // again later, the list still has its lines, and fetching would double them.
  if (!Application::the().hasStarted())
    for (const Log::Line& line : Log::the().lines()) addLogLine(line);
  // The log keeps this function, so it holds the terminal weakly and does nothing once that is
  // gone.
  Log::the().setHook([self = Weak<Terminal>(this)](const Log::Line& line) {
    if (self) self->addLogLine(line);
  });
}

void Terminal::onTerminate() {
  // The hook goes first, so that lines logged while the commands are being stopped no longer reach
  // this module.
  Log::the().setHook({});
  ScriptHost::the().setGlobal("commandEnv", {});
  if (Callable* stop = stop_.callable()) stop->call({});
  if (hasUi()) storeState();
}

void Terminal::loadCommands() {
  const BuildInfo& build = buildInfo();
  const Value arguments[] = {this, Record{{"version", build.version},
                                          {"revision", build.revision},
                                          {"commit", build.commit},
                                          {"date", build.date},
                                          {"modules", toCallable([] { return ModuleLoader::the().modules(); })},
                                          {"reloadPictures", toCallable([] { Window::the().reloadPictures(); })}}};
  ScriptHost& host = ScriptHost::the();
  // The script receives this object as "terminal" and the record as "engine", and returns the
  // functions that are kept below.
  const Value made = host.runFile(folder() + "/commands.lua", {"terminal", "engine"}, arguments);
  run_ = host.field(made, "run");
  complete_ = host.field(made, "complete");
  stop_ = host.field(made, "stop");
}

// Lines

void Terminal::addLogLine(const Log::Line& line) { addLine(line.text, colorOf(line.level)); }

void Terminal::addLine(const std::string& text, const std::optional<std::string>& color) {
  // Each call adds one line, so dropping one at 128 is enough to keep the limit.
  if (lines.size() == kMostLines) lines.pop_front();
  lines.push_back({replaceAll(text, "\t", "    "), color});
  isStale_ = true;
  // With a flush already waiting, this line is shown by it: a burst within 10 ms costs one rebuild
  // of the text. While the window is hidden nothing is scheduled, and show catches up because
  // isStale_ stays set.
  if (flush_ || !hasUi() || !ui().isShown()) return;
  CodeOwnerScope own(this);  // whoever logs may be gone by then
  flush_ = scheduleEvent(
      this, [this] { flushLines(); }, kFlushAfterMs);
}

void Terminal::flushLines() {
  // Emptying flush_ also lets addLine schedule the next one; if it stayed set, later lines would
  // wait for a flush by hand.
  if (flush_) std::exchange(flush_, nullptr)->cancel();
  if (!std::exchange(isStale_, false)) return;
  TextEdit& text = view();
  // Do not scroll to the end while the player has scrolled up.
  const bool isAtEnd = text.scrollOffset().y + text.visibleTextSize().height >= text.totalTextSize().height;
  const Point offset = text.scrollOffset();
  List pieces;
  for (const Line& line : lines) {
    // Texts and colours alternate in the list. The line break leads every line but the first, so
    // no empty line stands at the end.
    pieces.push_back(pieces.empty() ? line.text : "\n" + line.text);
    pieces.push_back(shownColor(line.color, text.looks().color).text());
  }
  text.setColoredText(std::move(pieces));
  // Set after the text, so the end is that of the new text. With an offset of 300, 200 visible and
  // 500 in all, the view was at its end and follows; at 299 it stays where the player left it.
  text.setScrollOffset(isAtEnd ? Point{0, text.totalTextSize().height} : offset);
}

void Terminal::clear() {
  lines.clear();
  // Without this, flushLines would see nothing new and leave the old text standing.
  isStale_ = true;
  flushLines();
}

// The command line

void Terminal::wireField() {
  const auto onPress = [this](const char* combo, auto handler) {
    keyboard().bindKeyPress(this, combo, handler, field());
  };
  // Not when the key goes down: the press that follows would reach a window that the command has opened.
  keyboard().bindKeyDown(
      this, "Enter", [] { return true; }, field());
  onPress("Enter", [this] {
    // The command is copied and the field cleared before it runs, because the command may unload
    // this module and its window with it.
    const std::string command = field().text();
    field().setText("");
    // Going to the end first makes the next flush find the view there and follow the command's
    // output, even if the player had scrolled up.
    view().setScrollOffset({0, view().totalTextSize().height});
    return executeCommand(command), true;
  });
  keyboard().bindKeyDown(
      this, "Tab", [this] { return complete(), true; }, field());
  onPress("Tab", [] { return true; });  // it writes nothing
  onPress("Shift+Enter", [this] { return setCommand(field().text() + "\n"), true; });
  onPress("Up", [this] { return stepHistory(1); });
  onPress("Down", [this] { return stepHistory(-1); });
  onPress("Ctrl+C", [this] {
    // A selection in the field itself goes before one in the view, so the key is then left to the
    // field.
    if (field().hasSelection() || !view().hasSelection()) return false;
    Window::the().setClipboardText(view().selectedText());
    return true;
  });
  connect(this, field().textChanged, [this] { fitField(); });
}

void Terminal::setCommand(const std::string& text) {
  field().setText(text);
  field().moveCursorToEnd();
}

void Terminal::fitField() {
  constexpr int kMostShown = 10;
  TextEdit& edit = field();
  const int breaks = static_cast<int>(std::ranges::count(edit.text(), '\n'));
  edit.setOn(breaks > 0);
  // Three line breaks add three line heights to the base height; from ten on the field grows no
  // further.
  edit.setHeight(fromValue<int>(edit.field("baseHeight")) +
                 std::min(breaks, kMostShown) * edit.looks().usedFont()->lineHeight());
}

bool Terminal::stepHistory(int steps) {
  // Between the lines of a longer command the arrows move the cursor.
  const std::string& text = field().text();
  const std::size_t cursor = field().cursorPosition();
  // In "ab\ncd" with the cursor at 4, Up stays within the text; at 5, the very end, it goes to the
  // history. As setCommand leaves the cursor at the end, repeated Up passes through entries of
  // several lines. Down browses only when no line break follows the cursor.
  const bool isInside =
      steps > 0 ? text.find('\n') < cursor && cursor < text.size() : text.find('\n', cursor) != text.npos;
  if (isInside || history_.entries().empty()) return false;
  setCommand(history_.step(steps, text));
  return true;
}

void Terminal::executeCommand(const std::optional<std::string>& command) {
  if (!command || command->find_first_not_of('\n') == command->npos) return;
  addLine("> " + *command, "#ffffff");
  // Read again before adding, since the whole list is written back below and would otherwise wipe
  // out what others have stored meanwhile.
  loadHistory();
  history_.add(*command);
  settings().set(kHistory, toValue(history_.entries()));
  const Value run = run_, text = *command;  // the command may unload this module
  run.callable()->call({&text, 1});
}

/// Other clients add to it.
void Terminal::loadHistory() {
  // Passing the entries through add applies its limit and its rule on repeats again, and ends any
  // browsing.
  history_ = {};
  for (const Value& command : settings().value(kHistory).list()) history_.add(command.asText());
}

void Terminal::complete() {
  const std::size_t cursor = field().cursorPosition();
  // Only the text before the cursor is completed; the rest is put back behind it. If "he" before
  // "xx" becomes "help", the field reads "helpxx" with the cursor at 4.
  const Value prefix = field().text().substr(0, cursor);
  if (prefix.text().empty()) return;
  const Value longer = complete_.callable()->call({&prefix, 1});
  if (!longer.isText()) return;
  field().setText(longer.text() + field().text().substr(cursor));
  field().setCursorPosition(longer.text().size());
}

// The window

void Terminal::show() {
  // The flag is set before the call, because restorePlace may call popWindow, which makes the same
  // test and would otherwise start restoring again.
  if (!std::exchange(wasShown_, true)) restorePlace();
  showOnTop(ui(), &field());
  if (button_) button_->setOn(true);
  flushLines();
}

void Terminal::hide() {
  ui().hide();
  if (button_) button_->setOn(false);
  storeState();
}

void Terminal::popWindow() {
  if (!std::exchange(wasShown_, true)) restorePlace();
  Widget& window = ui();
  // On the way back to filling the parent, the present place is kept for the next time it floats.
  if (isFloating_) floatingPlace_ = window.rect();
  isFloating_ = !isFloating_;
  window.setOn(isFloating_);
  window.setDraggable(isFloating_);
  for (const char* id : {"titleBar", "bottomResizeBorder", "rightResizeBorder"})
    window.find(id).setVisible(isFloating_);
  window.find("terminalBuffer").setMargin(&Borders::top, isFloating_ ? window.find("titleBar").height() : 0);
  if (!isFloating_) return window.fill();
  const Size room = root().size();
  window.removeAnchors();
  // Without a stored place, a parent of 1000 by 800 gives 400 by 200 at the left, starting at 800,
  // just below the bottom edge; keepInsideParent has to bring it into view. The size is cut to the
  // parent's before that, as a larger window could not fit inside.
  window.setRect(floatingPlace_.value_or(Rect{0, room.height, room.width * 2 / 5, room.height / 4}));
  window.setSize({std::min(window.width(), room.width), std::min(window.height(), room.height)});
  window.keepInsideParent();
}

void Terminal::restorePlace() {
  const Record stored = settings().node(kWindow);
  try {
    const auto at = fromValue<Point>(stored.get("pos"));
    const auto size = fromValue<Size>(stored.get("size"));
    // An empty size is passed over, so popWindow uses its default place instead.
    if (size.width > 0 && size.height > 0) floatingPlace_ = Rect{at.x, at.y, size.width, size.height};
  } catch (const std::exception&) {
    // It has never floated.
  }
  if (Config::asFlag(stored.get("poped"))) popWindow();
}

void Terminal::storeState() {
  // Until the stored place has been restored there is nothing of worth to write, and writing would
  // replace it with defaults.
  if (!wasShown_) return;
  if (isFloating_) floatingPlace_ = ui().rect();
  Record state{{"poped", isFloating_}};
  // Written even while the window fills its parent, so that the last floating place outlasts a
  // restart.
  if (floatingPlace_) {
    state.set("pos", floatingPlace_->position().text());
    state.set("size", floatingPlace_->size().text());
  }
  settings().set(kWindow, std::move(state));
}

void Terminal::hideButton() {
  if (button_) button_->hide();
}

void Terminal::disable() {
  hideButton();
  // Log lines no longer arrive after this, but addLine still takes what scripts give it.
  Log::the().setHook({});
}

}  // namespace qn
