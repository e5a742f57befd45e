#pragma once

#include "engine/base/log.h"
#include "engine/script/live_table.h"
#include "engine/toolkit/library/tab_bar.h"
#include "mods/game_bot/macro.h"

namespace qn::game_bot {

class EventRelay;
class Hunt;
class OwnValues;
class Scheduler;

/// A script set from its loading to its stop: its sandbox, its macros and its handlers.
///
/// Its code runs with this object as CodeOwnerScope::code(), so the handlers, timers and web requests that it makes end
/// with it. C++ adds to the sandbox in the files of functions/ and panels/:
///
///     set.define("heal", [&set](int below, Widget* parent) {
///       set.macro(100, "Heal", [&set, below] { ... set.call("say", "heal"); }, parent);
///       set.on("onTalk", [](const std::string& name, int level) { ... });
///     });
///
/// Such functions may hold the set by reference: none of them is called after its end.
class ScriptSet : public Object {
  OBJECT(ScriptSet)
 public:
  /// What a set asks of the bot.
  struct Host {
    std::string character;  // who plays, told apart from others of his name on other servers
    std::function<void(LogLevel, const std::string&)> message;  // a line in the strip
    std::function<void(const std::string&)> handlerFailed;      // the status line
    std::function<void(const std::string&)> keepMessage;        // a warning that stays until it is dropped
    std::function<void()> dropKeptMessage, save, reload, tabsChanged;
    bool hasFailed = false;  // the latest start, perhaps by what the player has typed into it
  };

  ScriptSet(const std::string& name, const LiveTable& storage, TabBar& tabs, Host host);
  ~ScriptSet() override;

  /// Builds the sandbox and runs the set's files. Throws for the first thing that fails.
  void load();
  /// Runs the macros and scheduled calls that are due. Throws only when the tick itself is broken.
  void tick();
  /// It hears events only between the end of its loading and its stop.
  bool isListening() const { return isListening_; }
  void setListening(bool on) { isListening_ = on; }
  /// Runs what its scripts have given to `onSetEnd`, once, and undoes their changes of what the client shares with
  /// them.
  void tellEnd();
  void destroy() override;

  /// "/bot/" and its name.
  const std::string& folder() const { return folder_; }
  /// The full path of a name as scripts give it. Throws for one that leads out of the folder.
  std::string pathOf(std::string_view name) const;

  // The sandbox

  /// The global names of its scripts. The player's own code has a table in front of it: see functions/own_names.lua.
  const LiveTable& names() const;
  /// A C++ function for scripts, with the conversions that its signature asks for; one that takes `Arguments` gets them
  /// as they are. A function that a script hands to it will run with the `panel` of that moment.
  template <class F>
  Value function(F code) {
    return keep(toCallable(std::move(code)));
  }
  template <class F>
  void define(const char* name, F code) {
    names().set(name, function(std::move(code)));
  }
  /// In a table of the sandbox, which is made when it is missing: `set.define("NPC", "say", ...)`.
  template <class F>
  void define(const char* table, const char* name, F code) {
    names().child(table).set(name, function(std::move(code)));
  }
  /// Calls what the sandbox holds under a name now, "say" or "UI.Container". Throws when that is no function.
  template <class... A>
  Value call(std::string_view name, const A&... arguments) {
    const Value values[] = {toValue(arguments)..., Value()};
    return functionNamed(name)->call({values, sizeof...(A)});
  }
  /// A text as a function of the player's own code. Throws when it does not compile.
  Ref<Callable> compile(std::string_view text, const std::string& source) const;
  void runFile(const std::string& path, const std::string& source);

  /// What is kept from load to load.
  LiveTable storage() const;
  void saveConfig() const { host_.save(); }
  /// What there is the present character's own.
  OwnValues& own() const { return *own_; }
  Hunt& hunt() const { return *hunt_; }
  /// Its configs as this client has last read or stored them, by their paths.
  std::unordered_map<std::string, std::string>& ownConfigs() { return ownConfigs_; }
  /// The clock as of the last tick, or as of the latest call of a script's function.
  std::int64_t now() const { return now_; }

  // Lines in the bot's window and in the log.

  void info(const std::string& text) const { host_.message(LogLevel::Info, text); }
  void warn(const std::string& text) const { host_.message(LogLevel::Warning, text); }
  void error(const std::string& text) const { host_.message(LogLevel::Error, text); }
  /// An error in the call that a script is making, with its place.
  void misuse(const std::string& text) const;
  const Host& host() const { return host_; }

  // Work

  /// One with a name has a switch and begins as it was left; one without is always on.
  Macro& macro(std::int64_t timeout, const std::string& name, std::function<void()> body, Widget* parent = nullptr);
  void schedule(std::int64_t ms, std::function<void()> body);
  /// Holds back the macro, hotkey or handler that is running.
  void delay(std::int64_t ms);
  /// Hears one of the relayed events, such as "onTalk". The handler may leave out arguments from the end.
  template <class F>
  void on(std::string_view event, F handler) {
    addHandler(event, toCallable(std::move(handler)));
  }
  Scheduler& scheduler() const { return *scheduler_; }
  EventRelay& relay() const { return *relay_; }

  // Widgets. Without a parent they go into the current tab.

  TabBar& tabs() const { return *tabs_; }
  /// The given one, else what scripts find as `panel`: what one of them has put there, else the chosen one, else that
  /// of the tab in sight.
  Widget& panel(Widget* given = nullptr) const;
  /// For the file or the function that is running.
  void setPanel(Widget* panel);
  /// Of a style such as "BotSwitch", "BotButton", "BotLabel", "BotTextEdit" or "BotSeparator".
  Widget& addWidget(std::string_view style, const std::string& id, const std::string& text, Widget* parent = nullptr);
  /// From a layout's text, and marked.
  Widget& setupUi(std::string_view layout, Widget* parent = nullptr);
  /// For what stands outside the tabs: the bot takes it away when the set is cleared.
  static Widget& mark(Widget& widget);
  static bool isMarked(const Widget& widget);

 private:
  class Function;

  Ref<Callable> compile(std::string_view text, const std::string& source, const LiveTable& names) const;
  Value keep(const Value& function);
  Ref<Callable> forLater(const Ref<Callable>& body);
  Ref<Callable> functionNamed(std::string_view name) const;
  void addHandler(std::string_view event, const Value& handler);
  void readClock();
  void noteShared();
  void restoreShared() const;

  std::string folder_, copiedFiles_;
  std::optional<LiveTable> names_, ownNames_, storage_;  // until it is destroyed
  Ref<TabBar> tabs_;
  Weak<Widget> panel_;
  Host host_;
  std::unique_ptr<Scheduler> scheduler_;
  std::unique_ptr<EventRelay> relay_;
  std::unique_ptr<OwnValues> own_;
  std::unique_ptr<Hunt> hunt_;
  std::vector<Ref<Function>> functions_;
  using Entries = std::vector<std::pair<Value, Value>>;
  std::vector<std::pair<Value, Entries>> shared_;  // libraries and objects of the client, as they were before it
  std::unordered_map<std::string, std::string> ownConfigs_;
  std::int64_t now_ = 0;
  bool isListening_ = false;
};

}  // namespace qn::game_bot
