/*
 * Ties a module's windows, message boxes, timers, handlers and server opcodes to a game or to the
 * module's own life. init() connects the session's signals; startGame() makes the object that
 * phase() hands out, and endGame() destroys it together with what it owns. Windows carry a flag
 * that tells whether that object existed when they were opened, which decides if the end of a game
 * closes them or only destroy(). Handlers may run during the clean-up, so lists are copied and
 * members exchanged before anything is destroyed.
 */
#include "modules/modulelib/controller.h"

#include <ranges>

#include "engine/html/binding_watch.h"
#include "engine/html/html_loader.h"
#include "engine/html/html_page.h"
#include "engine/toolkit/layout_loader.h"
#include "modules/modulelib/registry.h"

namespace qn {

namespace {

// The event belongs to game_, so a game that ends sooner also ends the plan to unload.
constexpr int kUnloadAfterMs = 100;
// Shares named_ with the module's own timers: one scheduled under this name would cancel a start
// hook that is still waiting.
constexpr const char* kStartEvent = "Controller::onGameStart";

// Parents come before their children. The widget itself is not added, so setUi() puts the root in
// first.
void collectDescendants(const Widget& widget, std::vector<Ref<Widget>>& all) {
  for (const Ref<Widget>& child : widget.children()) {
    all.push_back(child);
    collectDescendants(*child, all);
  }
}

/// Its deletion is deferred until no call is running: handlers may still refer to the widgets.
struct LastHold : RefCounted {
  explicit LastHold(std::vector<Ref<Widget>> widgets) : widgets(std::move(widgets)) {}
  std::vector<Ref<Widget>> widgets;
};

}  // namespace

Class& Controller::type() {
  // ui() throws without a view, so the property asks hasUi() first and gives scripts null.
  static Class c = Class::of<Controller>("Controller", Module::type())
                       .property("ui", [](Controller& self) { return self.hasUi() ? &self.ui() : nullptr; })
                       .operation("findWidget", &Controller::findWidget)
                       .operation("findWidgets", &Controller::findWidgets)
                       .operation("createWidgetFromHTML", &Controller::createWidgetFromHtml)
                       .operation("unloadHtml", &Controller::unloadHtml)
                       .operation("destroyUI", &Controller::destroyUi)
                       .operation("sendExtendedOpcode", &Controller::sendExtendedOpcode);
  return c;
}

// Life

void Controller::init() {
  // Runs before startGame() is connected and while game_ is still null, so phase() is the module
  // itself here and what is made lasts beyond a game.
  onInit();
  connect(this, session().gameStarted, [this] { startGame(); });
  connect(this, session().gameEnded, [this] { endGame(); });
  // A module loaded during a game has missed the signal.
  if (session().isOnline()) startGame();
}

void Controller::terminate() {
  // Unloaded in the turn of the login, it has not read the character's data yet, and must not save over them.
  const auto start = named_.find(kStartEvent);
  // As NotServed, endGame() skips onGameEnd() but still closes the boxes and windows and ends the
  // phase.
  if (running_ == Game::Served && start != named_.end() && !start->second->isExecuted()) running_ = Game::NotServed;
  endGame();
  onTerminate();
}

void Controller::destroy() {
  if (isDestroyed()) return;
  CallStack stack;
  // Even after endGame() there is an object here, the fresh one, which may own what was made
  // since.
  if (game_) game_->destroy();
  Module::destroy();  // first, so that no handler of the module hears its windows go
  boxes_.closeAll();
  destroyWindows(false);
  while (!opcodes_.empty()) giveBack(Opcode(opcodes_.back()));
  modulelib::ownerEnded();
  ui_ = nullptr;
  make<LastHold>(std::exchange(uiParts_, {}));  // the code in their layouts holds the module
}

void Controller::startGame() {
  if (running_ != Game::None) return;  // a module loaded during the game's start is notified twice
  // Null only before the first game. Later games take the object that endGame() left, so what was
  // made between two games belongs to the second.
  if (!game_) game_ = make<Object>();
  running_ = servedGames().contains(session().dialect()) ? Game::Served : Game::NotServed;
  if (running_ == Game::Served)
    named_[kStartEvent] = addEvent(game_.get(), [this] { session().catchUp([this] { onGameStart(); }); });
  else
    scheduleEvent(
        game_.get(), [this] { modulelib::unloadUntil(name(), servedGames()); }, kUnloadAfterMs);
}

// Reached from the signal and from terminate(). The state is cleared first, so a second call for
// the same game returns at once.
void Controller::endGame() {
  const Game ended = std::exchange(running_, Game::None);
  if (ended == Game::None) return;
  boxes_.closeAll();
  // A hook that throws must not keep the windows and the phase from being cleaned up below.
  try {
    if (ended == Game::Served) onGameEnd();
  } catch (const std::exception& failure) {
    reportFailure("onGameEnd", failure);
  }
  destroyWindows(true);
  // The new object is in place before the old one is destroyed, so a handler that runs meanwhile
  // and asks for phase() never gets the dying one.
  std::exchange(game_, make<Object>())->destroy();
  modulelib::ownerEnded();
}

// The main view

Widget& Controller::ui() const {
  if (!hasUi()) throw std::runtime_error(fmt::format("The window of {} is not there.", name()));
  return *ui_;
}

// Holds the widgets that are in the view at this moment; those added later are not in uiParts_.
void Controller::setUi(Ref<Widget> view) {
  ui_ = std::move(view);
  if (!ui_) return;  // a script may end a view behind the module's back, so its parts stay until the next one
  uiParts_ = {ui_};
  collectDescendants(*ui_, uiParts_);
  keep(ui_.get());
}

// While a view is there, a further call returns it and ignores both the layout and the parent.
Widget& Controller::loadUi(std::string_view layout, Widget* parent) {
  const CodeOwnerScope own(this);  // whoever asks for it
  if (!hasUi()) setUi(loadLayout(layout, parent));
  return ui();
}

// The old view goes first, so it is lost even when the new page fails to load. The page starts
// only after setUi(), when ui() already gives the new root.
Widget& Controller::loadHtml(std::string_view path, Widget* parent) {
  destroyUi();
  const Ref<HtmlPage> page = HtmlLoader::the().load(path, this, parent);
  if (!page) throw std::runtime_error(Widget::failure());
  page_ = Weak<HtmlPage>(page);
  setUi(page->root());
  page->start();
  return ui();
}

void Controller::destroyUi() {
  // The local reference keeps the widget alive through its own destruction, even if a handler
  // changes ui_.
  if (const Ref<Widget> view = ui_) view->destroy();
  setUi(nullptr);
  page_ = {};
}

void Controller::unloadHtml() {
  // Only loadHtml() sets page_, so a view that came from loadUi() alone cannot be unloaded this
  // way.
  if (!page_) throw std::runtime_error("HTML unload operation failed: no HTML was previously loaded.");
  destroyUi();
  BindingWatch::the().update();
}

// The page is found through the parent and not through page_, so the parent need not be in the
// main view. Null when it belongs to no page.
Ref<Widget> Controller::createWidgetFromHtml(const std::string& markup, Widget& parent) {
  HtmlPage* page = HtmlPage::of(parent);
  return page ? page->append(markup, parent) : nullptr;
}

void Controller::showForeignHtml(const std::string& markup, Widget& in) {
  if (HtmlPage* page = HtmlPage::of(in)) page->show(markup, in);
}

Widget* Controller::findWidget(std::string_view selector) const {
  return hasUi() ? findFirst(*ui_, selector) : nullptr;
}

std::vector<Widget*> Controller::findWidgets(std::string_view selector) const {
  return hasUi() ? findAll(*ui_, selector) : std::vector<Widget*>();
}

// Further windows

void Controller::keep(Widget* widget) {
  // Drops the entries of windows that are gone, so the list does not grow with each one opened.
  std::erase_if(windows_, [](const Opened& opened) { return !opened.widget; });
  // After the first game game_ is never null again, so a window opened between games also goes at
  // the next game end.
  windows_.push_back({widget, game_ != nullptr});
}

void Controller::keepModal(Widget* window, std::string_view attempt, std::string_view source) {
  if (auto* dialog = dynamic_cast<WindowWidget*>(window)) dialog->stayOverOpener();
  if (window)
    keep(window);
  else
    error("openModal: failed to {} \"{}\" in {}", attempt, source, name());
}

// With A opened before the first game, then B and C during it, true destroys C, then B, and leaves
// A; false destroys A as well.
void Controller::destroyWindows(bool ofGameOnly) {
  const std::vector<Opened> opened = windows_;  // a window that goes may open or close others
  for (const auto& [widget, ofGame] : opened | std::views::reverse)
    if (widget && (ofGame || !ofGameOnly)) widget->destroy();
}

Ref<Widget> Controller::openLayoutModal(std::string_view layout, Widget* parent) {
  const CodeOwnerScope own(this);
  Ref<Widget> window;
  try {
    window = loadLayout(layout, parent);
  } catch (const std::exception& failure) {
    // Logs the reason. The null window then makes keepModal() log which layout of which module it
    // was.
    error("{}", failure.what());
  }
  keepModal(window.get(), "load QNUI file", layout);
  return window;
}

Ref<Widget> Controller::openHtmlModal(std::string_view path, Widget* parent) {
  const Ref<HtmlPage> page = HtmlLoader::the().load(path, this, parent);
  const Ref<Widget> window = page ? page->root() : nullptr;
  keepModal(window.get(), "load HTML", path);
  if (page) page->start();
  return window;
}

MessageBox& Controller::tell(const std::string& title, const std::string& text, std::function<void()> then) {
  const CodeOwnerScope own(this);
  return boxes_.tell(title, text, std::move(then));
}

MessageBox& Controller::ask(const std::string& title, const std::string& text, const std::vector<Answer>& answers) {
  const CodeOwnerScope own(this);
  return boxes_.ask(title, text, answers);
}

MessageBox& Controller::confirm(const std::string& title, const std::string& text, std::function<void()> yes,
                                std::function<void()> no) {
  // By this order Enter means yes and Escape means no.
  return ask(title, text, {{tr("Yes"), std::move(yes)}, {tr("No"), std::move(no)}});
}

// Timers and keys

Ref<Event> Controller::scheduleNamed(const std::string& name, std::function<void()> callback, std::int64_t ms) {
  const CodeOwnerScope own(this);
  cancelNamed(name);
  // The entry stays after the event has run, which is why terminate() can still ask whether the
  // start hook was executed.
  return named_[name] = scheduleEvent(phase(), std::move(callback), ms);
}

Ref<Event> Controller::cycleNamed(const std::string& name, std::function<void()> callback, std::int64_t ms) {
  const CodeOwnerScope own(this);
  cancelNamed(name);
  return named_[name] = cycleEvent(phase(), std::move(callback), ms);
}

void Controller::cancelNamed(const std::string& name) {
  // An unknown name does nothing.
  if (const auto timer = named_.extract(name)) timer.mapped()->cancel();
}

Widget& Controller::keyTarget(Widget* widget) const {
  // The given widget wins, then the anchor while there is one, then the root.
  return widget ? *widget : keyboardAnchor_ ? needed(keyboardAnchor_.get()) : root();
}

// The server's scripts

void Controller::giveBack(const Opcode& opcode) {
  // Number and kind must both match, so an extended and a plain opcode of the same number are
  // separate. Erasing first lets the loop in destroy() end even when unregistering throws. The
  // argument must not refer into opcodes_, as the erasing would change it.
  if (!std::erase(opcodes_, opcode)) return;
  try {
    (session().channel().*opcode.unregister)(opcode.number);
  } catch (const std::exception& failure) {
    warning("Opcode {} of {}: {}", opcode.number, name(), failure.what());  // a script has taken it away
  }
}

void Controller::registerExtendedOpcode(int opcode, std::function<void(const std::string&)> handler) {
  const Opcode own{opcode, &Channel::unregisterExtendedOpcode};
  giveBack(own);
  session().channel().registerExtendedOpcode(opcode, [this, handler](Object*, int, const std::string& text) {
    const CodeOwnerScope code(this);
    handler(text);
  });
  // Noted only once registering has succeeded; after a throw, giveBack() would otherwise take away
  // an opcode that another module holds.
  opcodes_.push_back(own);
}

void Controller::registerExtendedJsonOpcode(int opcode, std::function<void(const Value&)> handler) {
  const Opcode own{opcode, &Channel::unregisterExtendedJsonOpcode};
  giveBack(own);
  session().channel().registerExtendedJsonOpcode(opcode, [this, handler](Object*, int, const Value& value) {
    const CodeOwnerScope code(this);
    handler(value);
  });
  opcodes_.push_back(own);
}

void Controller::registerOpcode(int opcode, std::function<void(InputMessage&)> handler) {
  const Opcode own{opcode, &Channel::unregisterOpcode};
  giveBack(own);
  session().channel().registerOpcode(opcode, [this, handler](Object*, InputMessage& message) {
    const CodeOwnerScope code(this);
    handler(message);
  });
  opcodes_.push_back(own);
}

void Controller::sendExtendedOpcode(std::uint8_t opcode, const std::string& text) {
  session().send(request::SendExtendedOpcode{opcode, text});
}

void Controller::sendExtendedJsonOpcode(std::uint8_t opcode, const Value& table) {
  // The channel turns the table into text and hands it back, so JSON takes the same way out as
  // plain text.
  Channel::sendExtendedJson(opcode, table,
                            [this](std::uint8_t number, const std::string& text) { sendExtendedOpcode(number, text); });
}

}  // namespace qn
