/*
 * Runs one script set in a sandbox of its own, from its files to the release of everything it
 * holds. load() fills the sandbox, notes the state of what the client shares with it, then imports
 * layouts and runs scripts; tick() renews the clock and hands over to the scheduler. Functions
 * given to scripts pass through keep(), which lists them so that destroy() can cut them off. The
 * end has two steps: tellEnd() runs the scripts' endings and restores the shared things, and must
 * come before destroy(), after which the sandbox is gone and its accessors throw.
 */
#include "mods/game_bot/script_set.h"

#include "engine/base/clock.h"
#include "engine/graphics/clipboard.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/system/http.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/mini_window.h"
#include "mods/game_bot/event_relay.h"
#include "mods/game_bot/functions/functions.h"
#include "mods/game_bot/hunt.h"
#include "mods/game_bot/scheduler.h"
#include "mods/game_bot/set_folder.h"

namespace qn::game_bot {

namespace {

// Thrown by whatever needs the sandbox after destroy() has dropped it, so late calls fail with a
// message instead of reading an empty optional.
std::runtime_error stoppedError() { return std::runtime_error("this script set has stopped"); }

constexpr const char* kLibraries[] = {"math", "table", "string", "bit", "bit32", "json", "base64"};

/// What a library holds, or what stands in the place of an object's own operations.
std::vector<std::pair<Value, Value>> entriesOf(const Value& shared) {
  // Either way the result is a copy of the entries, so callers may change the original while they
  // walk through it.
  if (shared.isTable()) return LiveTable(shared).pairs();
  std::vector<std::pair<Value, Value>> entries;
  // Callers pass only tables and objects; any other value would have no object to read here.
  const Object& object = *shared.object();
  for (const Class* c = &object.classOf(); c; c = c->base())
    for (const Name name : c->names())
      if (const Value& value = object.field(name); !value.isNone()) entries.emplace_back(name.text(), value);
  return entries;
}

// An empty value clears the entry, which restoreShared() uses to take away what a script has
// added.
void setEntry(const Value& shared, const Value& name, const Value& value) {
  shared.isTable() ? LiveTable(shared).set(name, value) : shared.object()->setField(Name(name.text()), value);
}

/// Sets the panel of the running code for its lifetime.
class PanelScope {
 public:
  // The old panel is saved and the new one set in one step. Both are weak, so a scope does not
  // keep a closed widget alive.
  PanelScope(Weak<Widget>& panel, Weak<Widget> now) : panel_(panel), before_(std::exchange(panel, std::move(now))) {}
  // Also runs when the code throws, so a failing function does not leave its panel to the next
  // one.
  ~PanelScope() { panel_ = before_; }
  PanelScope(const PanelScope&) = delete;
  PanelScope& operator=(const PanelScope&) = delete;

 private:
  Weak<Widget>& panel_;
  Weak<Widget> before_;
};

// "Main.LUA" gives "lua"; a name without a dot gives the whole name in lower case.
std::string extensionOf(const std::string& name) { return toLower(split(name, '.').back()); }

}  // namespace

/// A C++ function that releases its captures when the set ends. Lua's collector cannot trace through C++, so it would
/// never free a cycle from the sandbox through such a function back to the sandbox.
class ScriptSet::Function final : public Callable {
 public:
  Function(ScriptSet& set, Ref<Callable> code) : set_(set), code_(std::move(code)) {}
  Value call(Arguments arguments) override {
    // Scripts may still hold this function after the set's end. The check comes before any use of
    // set_, which may be gone by then.
    if (!code_) throw stoppedError();
    // Without functions among the arguments there is nothing to wrap, and they go on uncopied.
    if (std::ranges::none_of(arguments, &Value::isCallable)) return code_->call(arguments);
    List given(arguments.begin(), arguments.end());
    // Each function that a script hands over is wrapped, so it later runs with the panel it was
    // given under. Functions inside a table argument are passed on as they are.
    for (Value& argument : given)
      if (argument.isCallable()) argument = set_.forLater(argument.callable());
    return code_->call(given);
  }
  void end() { code_ = nullptr; }

 private:
  ScriptSet& set_;
  Ref<Callable> code_;
};

Class& ScriptSet::type() {
  static Class c = Class::of<ScriptSet>("ScriptSet", Object::type()).property("folder", &ScriptSet::folder);
  return c;
}

// Members are built in the order of their declaration, not of this list. The scheduler's
// constructor already writes into names(), so names_ has to stay declared before it.
ScriptSet::ScriptSet(const std::string& name, const LiveTable& storage, TabBar& tabs, Host host)
    : folder_(setFolder(name)),
      copiedFiles_(copiedFiles(name)),
      names_(LiveTable()),
      storage_(storage),
      tabs_(&tabs),
      host_(std::move(host)),
      scheduler_(std::make_unique<Scheduler>(*this)),
      relay_(std::make_unique<EventRelay>(*this)),
      own_(std::make_unique<OwnValues>(*this)),
      hunt_(std::make_unique<Hunt>(*this)) {
  // Held weakly: the table made below is kept by the set, and a strong reference back would keep
  // both alive.
  const auto currentPanel = toCallable([set = Weak(this)] { return set ? &set->panel() : nullptr; });
  ownNames_.emplace(ScriptHost::the().runFile("/mods/game_bot/functions/own_names.lua", {"sandbox", "currentPanel"},
                                              List{names().asValue(), currentPanel}));
  setField("layoutNames", ownNames_->asValue());  // for the "@" and "!" code of its layouts
}

// Defined here, where the scheduler, the relay and the other parts are complete types; the header
// only declares them, and their owning pointers could not delete them there.
ScriptSet::~ScriptSet() = default;

void ScriptSet::load() {
  std::vector<std::string> scripts, layouts;
  for (const std::string& name : namesIn(folder_)) {
    const std::string path = folder_ + "/" + name, extension = extensionOf(name);
    // Only files directly in the folder count; those in subfolders are not run from here.
    if (Files::the().isFolder(path)) continue;
    if (extension == "lua") scripts.push_back(path);
    if (extension == "ui" || extension == "qnui") layouts.push_back(path);
  }
  // Checked before the sandbox is filled, so an empty set fails without having touched anything.
  if (scripts.empty()) throw std::runtime_error("Config (" + folder_ + ") doesn't have lua files");
  // The player's own scripts beside a library need it, whatever they are called.
  std::ranges::stable_partition(scripts, [&](const std::string& path) { return path == folder_ + "/_Loader.lua"; });

  const CallStack stack;
  const CodeOwnerScope code(this);
  // Before any script runs, so that `now` and `time` have values for its first line.
  readClock();
  names().set("storage", storage_->asValue());
  own_->keep({"storage", "_macros"});
  storage_->child("_macros");
  fillSandbox(*this);
  // After the sandbox is filled, so its objects are included, and before the first script can
  // change them. Moved further down, it would record a script's changes as the original state.
  noteShared();
  auto* mainTab = fromValue<Widget*>(names().get("mainTab"));
  // Styles come first because scripts may create widgets of them while they load.
  for (const std::string& path : layouts)
    if (!LayoutLoader::the().importStyle(path)) throw std::runtime_error(Widget::failure());
  for (const std::string& path : scripts) {
    // Each file begins in the main tab, whatever panel the one before has chosen.
    setPanel(mainTab);
    runFile(path, path);
  }
  // From now on, code that has chosen no panel gets that of the tab in sight.
  setPanel(nullptr);
}

void ScriptSet::tick() {
  const CallStack stack;
  const CodeOwnerScope code(this);
  // Before the scheduler, which compares all due times with this reading.
  readClock();
  panel_ = nullptr;  // a click may have chosen one
  scheduler_->tick();
}

void ScriptSet::readClock() {
  static const Value kNow("now"), kTime("time");
  // Within the same millisecond the sandbox already holds the right values, and the two writes are
  // spared. This matters because each call of a wrapped function comes here.
  if (now_ == clockMillis()) return;
  now_ = clockMillis();
  names().set(kNow, now_);
  names().set(kTime, now_);
}

void ScriptSet::tellEnd() {
  if (isDestroyed()) return;
  const CodeOwnerScope code(this);
  const List endings = names().child("_endings").items();
  // Cleared before the first ending runs, so a second tellEnd(), even one caused by an ending,
  // does not run them again.
  names().set("_endings", {});
  for (const Value& ending : endings) {
    // Caught one by one: a failing ending must keep neither the others from running nor the shared
    // things from being restored.
    try {
      fromValue<Ref<Callable>>(ending)->call({});
    } catch (const std::exception& failure) {
      error(scriptMessage(failure));
    }
  }
  // Last, since the endings are scripts too and may still use or change what is shared.
  restoreShared();
}

void ScriptSet::noteShared() {
  for (const char* name : kLibraries)
    if (const Value library = ScriptHost::the().global(name); library.isTable())
      shared_.emplace_back(library, entriesOf(library));
  // Only objects, such as services, are noted here; the sandbox's plain tables are its own and go
  // with it. An object that is also a module is noted twice with the same entries, which does no
  // harm.
  for (const auto& [name, value] : names().pairs())
    if (value.isObject()) shared_.emplace_back(value, entriesOf(value));
  for (const ModuleLoader::Entry& entry : ModuleLoader::the().modules())
    if (const Value module = ModuleLoader::the().find(entry.name); module.isObject())
      shared_.emplace_back(module, entriesOf(module));
}

/// All sets and the client share the libraries, where a text also finds its methods, the player, the services and the
/// modules. A function that this set has put there would fail in the next one, since the names that it uses are gone.
void ScriptSet::restoreShared() const {
  for (const auto& [shared, entries] : shared_) {
    // Everything is cleared first, so additions vanish too. If a script has replaced math.floor
    // and added math.half, both go, and the next loop brings back only the old floor.
    for (const auto& [name, value] : entriesOf(shared)) setEntry(shared, name, {});
    for (const auto& [name, value] : entries) setEntry(shared, name, value);
  }
}

void ScriptSet::destroy() {
  if (isDestroyed()) return;
  const CallStack stack;
  // First of all, so events raised by the steps below do not reach handlers that are being taken
  // apart.
  isListening_ = false;
  // Marks the set as destroyed before its parts go: keep() then refuses new functions, and the
  // scheduler no longer touches the sandbox.
  Object::destroy();
  Http::the().cancelOrphans();
  scheduler_->end();
  relay_->end();
  // From here on each of these throws when called, and what it had captured is released.
  for (const Ref<Function>& function : std::exchange(functions_, {})) function->end();
  // Its names hold its widgets, whose styles hold the names: neither would ever be freed.
  for (std::optional<LiveTable>* table : {&ownNames_, &names_}) {
    // Emptied, not just dropped, because closures and styles may still hold the table itself.
    for (const auto& [name, value] : (*table)->pairs()) (*table)->set(name, {});
    table->reset();
  }
  // Only this set's hold on it goes. The stored values belong to whoever passed the table in, and
  // stay.
  storage_.reset();
  shared_.clear();
}

std::string ScriptSet::pathOf(std::string_view name) const {
  const auto inside = cleanPath(name);
  if (!inside) throw std::runtime_error("\"" + std::string(name) + "\" lies outside " + folder_);
  return folder_ + *inside;
}

// The sandbox

const LiveTable& ScriptSet::names() const {
  if (!names_) throw stoppedError();
  return *names_;
}

LiveTable ScriptSet::storage() const {
  if (!storage_) throw stoppedError();
  return *storage_;
}

Value ScriptSet::keep(const Value& function) {
  // A function made after the end would never be released, as destroy() goes through the list only
  // once.
  if (isDestroyed()) throw stoppedError();
  // It stays listed until the set ends, even if scripts drop it sooner.
  functions_.push_back(make<Function>(*this, function.callable()));
  return Ref<Callable>(functions_.back());
}

Ref<Callable> ScriptSet::functionNamed(std::string_view name) const {
  Value found = names().asValue();
  // "UI.Container" goes from the sandbox to UI and from there to Container. A missing part gives
  // none, which carries through to the error below. The search is made at each call, so a function
  // that scripts have replaced is found in its new form.
  for (std::string_view part : split(name, '.')) found = found.isTable() ? LiveTable(found).get(part) : Value();
  if (!found.isCallable()) throw std::runtime_error(std::string(name) + " is no function");
  return found.callable();
}

Ref<Callable> ScriptSet::compile(std::string_view text, const std::string& source) const {
  if (!ownNames_) throw stoppedError();
  return compile(text, source, *ownNames_);
}

Ref<Callable> ScriptSet::compile(std::string_view text, const std::string& source, const LiveTable& names) const {
  text = withoutUtf8Mark(text);
  // Plain ASCII is the same in UTF-8 and needs no conversion.
  const bool isPlain = std::ranges::all_of(text, [](char c) { return static_cast<unsigned char>(c) < 0x80; });
  std::string code(text);
  if (!isPlain) code = withPlainBlanks(mixedToUtf8(text));
  const auto compiled = ScriptHost::the().compile(code, source, {}, names.asValue());
  if (!compiled.function) throw std::runtime_error(compiled.error);
  return compiled.function;
}

void ScriptSet::runFile(const std::string& path, const std::string& source) {
  if (!ownNames_) throw stoppedError();
  const auto text = Files::the().read(path);
  if (!text) throw std::runtime_error("cannot read " + path);
  // Expects a path inside the folder: with "/bot/Main" as folder, "/bot/Main/heal.lua" becomes
  // "heal.lua".
  const std::string file = path.substr(folder_.size() + 1);
  // The blank before and the line break after make it a match of the whole name: " heal.lua\n" is
  // not found in " autoheal.lua\n".
  const bool cameWithSet = copiedFiles_.find(" " + file + "\n") != copiedFiles_.npos;
  try {
    // Files that came with the set write into the common names, the player's own into the table in
    // front of them.
    compile(*text, source, cameWithSet ? names() : *ownNames_)->call({});
  } catch (const std::exception& failure) {
    throw std::runtime_error(scriptMessage(failure));
  }
}

/// A function of a script, which will run with the panel of this moment and the time of its own.
Ref<Callable> ScriptSet::forLater(const Ref<Callable>& body) {
  const Weak<Widget> panel(&this->panel());  // which may hold the widget that holds this function
  return toCallable([set = Weak<ScriptSet>(this), panel, body](Arguments arguments) {
           // Keeps the set alive during the call, which may end it. Declared before the scope
           // below, it is also released after it, so the scope can still restore the panel.
           const Ref<ScriptSet> running(set.get());
           // Without its set the function still runs, but there is no panel or clock to prepare.
           if (!running) return body->call(arguments);
           const PanelScope scope(running->panel_, panel);
           running->readClock();
           return body->call(arguments);
         })
      .callable();
}

void ScriptSet::misuse(const std::string& text) const {
  const std::string place = ScriptHost::the().callerPlace();
  error(place == "lua" ? text : place + ": " + text);
}

// Work

Macro& ScriptSet::macro(std::int64_t timeout, const std::string& name, std::function<void()> body, Widget* parent) {
  // Empty keys mean no hotkey, and no message about invalid ones.
  return scheduler_->addMacro(timeout, name, "", toCallable(std::move(body)).callable(), parent);
}

void ScriptSet::schedule(std::int64_t ms, std::function<void()> body) {
  scheduler_->schedule(ms, toCallable(std::move(body)));
}

void ScriptSet::delay(std::int64_t ms) { scheduler_->delay(ms); }

void ScriptSet::addHandler(std::string_view event, const Value& handler) { relay_->add(event, handler.callable()); }

// Widgets

Widget& ScriptSet::panel(Widget* given) const {
  if (given) return *given;
  auto* own = dynamic_cast<Widget*>(names().get("panel").object());
  // A script may have left a widget in `panel` that is closed by now; it is passed over for the
  // next choice.
  if (own && !own->isDestroyed()) return *own;
  if (panel_) return *panel_.get();
  Widget& page = needed(tabs_->currentTabPanel());
  Widget* content = page.childById("content");
  return content ? *content : page;  // of a tab that a script has made from a widget of its own
}

void ScriptSet::setPanel(Widget* panel) {
  panel_ = panel;
  // What a script has put there would otherwise win over the panel chosen here.
  names().set("panel", {});
}

/// Where a parent shows what scripts put into it. A window that is still empty becomes a column.
static Widget& roomIn(Widget& parent) {
  Widget* contents = dynamic_cast<MiniWindow*>(&parent) ? parent.childById("contentsPanel") : nullptr;
  if (contents) return *contents;
  // One that already has a layout or children has been arranged by someone, and is left as it is.
  if (dynamic_cast<WindowWidget*>(&parent) && !parent.layout() && parent.children().empty())
    parent.setLayout(std::make_shared<BoxLayout>(BoxLayout{.fitChildren = true}));
  return parent;
}

Widget& ScriptSet::addWidget(std::string_view style, const std::string& id, const std::string& text, Widget* parent) {
  const Ref<Widget> widget = Widget::createNeeded(style, &roomIn(panel(parent)));
  // An empty id leaves the widget the one it was created with.
  if (!id.empty()) widget->setId(id);
  widget->setText(text);
  return mark(*widget);
}

Widget& ScriptSet::setupUi(std::string_view layout, Widget* parent) {
  const Ref<Widget> top =
      LayoutLoader::the().loadText(layout, &panel(parent), ScriptHost::the().callerPlace() + ": layout");
  if (!top) throw std::runtime_error(Widget::failure());
  return mark(*top);
}

Widget& ScriptSet::mark(Widget& widget) {
  widget.setField("botWidget", true);
  return widget;
}

bool ScriptSet::isMarked(const Widget& widget) {
  static const Name kMark("botWidget"), kMaker("madeBy");
  // Either sign is enough: the flag that mark() sets, or a maker's name equal to that of this
  // class.
  return widget.field(kMark).isTrue() || widget.field(kMaker).text() == type().name().text();
}

}  // namespace qn::game_bot
