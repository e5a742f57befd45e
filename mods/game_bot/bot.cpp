/*
 * Runs script sets within the client. refresh() is the centre: it clears what runs, fills the
 * list, reads the stored choice and calls start(), which loads a set that is then ticked every 10
 * ms. A set may reload itself, end the game or unload this module in the middle of its own call,
 * so references are held across such calls, state is checked again after them, and flags stop a
 * second entry. CodeOwnerScope tells whose code is running, which decides how errors are logged
 * and when a set may be destroyed.
 */
#include "mods/game_bot/bot.h"

#include "engine/base/log_watch.h"
#include "engine/base/scoped_flag.h"
#include "engine/base/translate.h"
#include "engine/game/world.h"
#include "engine/graphics/image.h"
#include "engine/modules/application.h"
#include "engine/protocol/messages/combat.h"
#include "engine/script/script_host.h"
#include "engine/system/files.h"
#include "engine/system/sound.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/view/creature_marks.h"
#include "engine/view/square_marks.h"
#include "mods/game_bot/bot_window.h"
#include "mods/game_bot/choices.h"
#include "mods/game_bot/hunt.h"
#include "mods/game_bot/own_values.h"
#include "mods/game_bot/script_set.h"
#include "mods/game_bot/set_folder.h"
#include "mods/game_bot/set_manager.h"
#include "modules/client_options/options.h"
#include "modules/client_profiles/profiles.h"
#include "modules/game_interface/game_interface.h"
#include "modules/game_mainpanel/toolbar.h"
#include "modules/gamelib/character_file.h"
#include "modules/gamelib/client_versions.h"

namespace qn {

using namespace game_bot;

namespace {

constexpr std::int64_t kLoadAfterMs = 20;  // every other module has begun its game by then
constexpr std::int64_t kTickMs = 10;
constexpr std::int64_t kBetweenLooksMs = 2000;  // at what its storage holds
// A game that a set ends within this time after its start counts as a failed start.
constexpr std::int64_t kFirstMomentsMs = 10'000;
constexpr std::size_t kMostErrorsKnown = 1000;
constexpr const char* kStyleFiles[] = {"ui/basic",     "ui/panels",     "ui/config",         "ui/icons",
                                       "ui/container", "ui/ready_made", "ui/monster_editor", "ui/tool_windows"};

/// A window of the client that a script has put into a widget of its own opens in a column again.
void destroyMarkedIn(const Widget& parent, bool isOfSet = false) {
  // Loops over a copy, since destroying or moving a child changes the parent's list.
  for (const Ref<Widget>& child : std::vector(parent.children())) {
    const bool isMarked = ScriptSet::isMarked(*child);
    // An unmarked window below a marked widget belongs to the client and is to be kept.
    auto* window = isOfSet && !isMarked ? dynamic_cast<MiniWindow*>(child.get()) : nullptr;
    // Goes down first, so that the client's windows are out before the widget around them is
    // destroyed. Below a kept window the search begins afresh: only marked widgets go there.
    destroyMarkedIn(*child, !window && (isOfSet || isMarked));
    if (window) {
      // Asked before the move, so that only a window that was open is opened again.
      const bool wasOpen = window->isWanted();
      auto* screen = loaded<GameInterface>();
      window->setParent(window->movesOnlyToMain() && screen ? &screen->mainRightPanel() : nullptr, true);
      if (wasOpen) window->open();
    } else if (isMarked) {
      child->destroy();
    }
  }
}

bool isLoggingOut() { return session().call("isLoggingOut").isTrue(); }

/// How scripts have made creatures and squares look.
void clearMarks() {
  for (Creature* creature : world().creatures()) {
    creature->call("resetOutfit");
    if (!CreatureMarks::find(*creature)) continue;
    CreatureMarks& marks = CreatureMarks::change(*creature);
    marks.text.clear();
    marks.mark.reset();
  }
  SquareMarks::clear();
}

void clearScreen() {
  clearMarks();
  resetWindowTitle();
  destroyMarkedIn(root());
  auto* screen = loaded<GameInterface>();
  // Without the game's interface there is no map whose floor could be reset.
  if (!screen || !screen->hasUi()) return;
  if (auto* map = dynamic_cast<MapView*>(screen->rootPanel().descendantById("gameMapPanel"))) map->showOnlyFloor({});
}

}  // namespace

Class& Bot::type() {
  static Class c =
      Class::of<Bot>("Bot", SideWindow::type())
          .property("botWindow", [](Bot& bot) { return &bot.window(); })
          .property("botButton", [](Bot& bot) { return bot.button_.get(); })
          .property("contentsPanel", [](Bot& bot) { return &bot.view_->contents(); })
          .property("editWindow", [](Bot& bot) { return &bot.manager_->window(); })
          .operation("edit", [](Bot& bot) { bot.manager_->show(); })
          .operation("uploadConfig", [](Bot& bot) { bot.manager_->upload(); })
          .operation("downloadConfig", [](Bot& bot) { bot.manager_->download(); })
          .operation("compressConfig", [](Bot& bot, const std::string& name) { return bot.manager_->pack(name); })
          .operation("decompressConfig", [](Bot& bot, const std::string& name,
                                            const std::string& archive) { bot.manager_->unpack(name, archive); })
          .operation("online", &Bot::onGameStart)
          .operation("offline", &Bot::onGameEnd)
          .operation("refresh", &Bot::refresh)
          .operation("clear", [](Bot& bot) { bot.clear(); })
          .operation("save", &Bot::save)
          .operation("toggle", &Bot::toggle)
          .operation("onMiniWindowClose", &Bot::onClose)
          .operation("onError", &Bot::onError)
          .operation("message", &Bot::message)
          .operation("check", &Bot::check)
          .operation("loadConfigsList", &Bot::loadConfigsList)
          .operation("createDefaultConfigs", &Bot::createDefaultConfigs)
          .operation("initCallbacks", [](Bot& bot) { bot.relayEvents(true); })
          .operation("terminateCallbacks", [](Bot& bot) { bot.relayEvents(false); })
          .operation("safeBotCall",
                     [](Bot& bot, const Ref<Callable>& function) {
                       // An exception from the function ends up in the bot's status and log, not
                       // with the caller.
                       try {
                         function->call({});
                       } catch (const std::exception& failure) {
                         bot.onError(scriptMessage(failure));
                       }
                     })
          // Sets reach these three here, since their sandbox does not have them.
          .property("connect", [](Bot&) { return ScriptHost::the().global("connect"); })
          .property("disconnect", [](Bot&) { return ScriptHost::the().global("disconnect"); })
          .property("g_application", [](Bot&) { return &Application::the(); });
  return c;
}

MODULE(game_bot, Bot, 2000)

Bot::Bot() : manager_(std::make_unique<SetManager>(*this)) {}
Bot::~Bot() = default;

void Bot::onInit() {
  if (auto* toolbar = loaded<Toolbar>())
    button_ =
        &toolbar->addToggleButton(this, {"botButton", tr("Bot"), "/images/options/bot", [this] { toggle(); }, 99999});
  view_ = std::make_unique<BotWindow>(this, loadWindow({.layout = "bot"}));
  view_->showEnabled(false);

  connect(this, view_->setList().optionChanged, [this](const std::string& name, const Value&) {
    // Filling the list also changes its option, and that must not count as a choice. A picked set
    // starts at once if the bot is on, unless it is untried.
    if (!isFillingList_ && session().isOnline()) choose({view_->enableButton().isOn() && !isUntried(name), name});
  });
  connect(this, view_->enableButton().clicked, [this] {
    if (!session().isOnline()) return view_->showStatus(tr("Status: login to enable bot"));
    if (!view_->setList().currentOption()) return refresh();
    // The button still shows the old state here, so its opposite is stored.
    choose({!view_->enableButton().isOn(), view_->setList().currentOption()->text});
  });
  connect(this, session().gameStarted, [this] { hasSeenGameStart_ = true; });
  // The death is noted even when no set runs; start() lets the next one heed it.
  connect(this, Session::heard<event::Death>(), [this] {
    Hunt::noteDeath(character_);
    if (set_) set_->hunt().heedDeath();
  });
  connectEvery(this, &Profiles::reloadRequested, [this] { refresh(); });
  // Set after the window is made, since mayLog() writes to it.
  logGate = [this](const Log::Line& line) { return mayLog(line); };
  loadConfigsList();
}

void Bot::onGameStart() {
  character_ = characterKey(session().characterName());
  const auto* profiles = loaded<Profiles>();
  // The reload signal will call refresh(), so loading here as well would start the set twice.
  // Without a game start that was heard, as when the module is loaded during a game, it loads by
  // itself.
  if (hasSeenGameStart_ && profiles && profiles->hasChangedAtStart()) return;  // its signal follows
  const CodeOwnerScope code(this);
  scheduleNamed(
      "load", [this] { refresh(); }, kLoadAfterMs);
}

void Bot::onGameEnd() {
  // One that logs the character out in its first moments would do so at each login.
  if (startMark_ && (isSetLeaving_ || isLoading_ || isTicking_)) loggedOut_ = session().characterName();
  // Must come after the check above, since stopping the set takes back the start mark.
  clear();
  manager_->hide();
}

void Bot::onTerminate() {
  onGameEnd();
  // The gate holds a bare pointer to this object and must not outlive it. It stays until the end
  // of the set, whose last errors still pass through it.
  logGate = nullptr;
}

// The window

void Bot::toggle() {
  if (isOpen()) return close();
  auto* screen = loaded<GameInterface>();
  if (!screen || !session().isOnline()) return;
  // Only a window that has no place yet is put into the left panel, which is shown for it.
  if (!window().parent()) {
    setOption(&Options::showLeftPanel, true);
    window().setParent(&screen->rootPanel().find("gameLeftPanel"));
  }
  open();
}

void Bot::showOnButton(bool isOpen) {
  if (button_) button_->setOn(isOpen);
}

void Bot::onError(const std::string& message) {
  view_->showStatus(tr("Error:") + "\n" + message, true);
  error("[BOT] {}", message);
}

void Bot::message(const std::string& category, const std::string& text) {
  constexpr std::pair<std::string_view, LogLevel> kLevels[] = {
      {"error", LogLevel::Error}, {"warn", LogLevel::Warning}, {"info", LogLevel::Info}};
  const auto* known = std::ranges::find_if(kLevels, [&](const auto& level) { return level.first == category; });
  // A message of an unknown category is dropped.
  if (known != std::end(kLevels)) report(known->second, text);
}

void Bot::report(LogLevel level, const std::string& text) {
  // The bot owns the message from here on, so mayLog() does not show an error in the status as
  // well.
  const CodeOwnerScope code(this);
  logText(level, "[BOT] " + text);
  show(level, text);
}

void Bot::show(LogLevel level, const std::string& text) {
  const CodeOwnerScope code(this);
  importStyles();
  view_->addMessage(level, text);
}

/// Errors of a set's code are shown wherever they came from, and each is logged once. Its warnings, such as those about
/// a layout, are shown too.
bool Bot::mayLog(const Log::Line& line) {
  if (line.level < LogLevel::Warning) return true;
  // Tells a set's own code from the bot's and from that of other modules, whose errors pass
  // unchanged.
  const Object* code = CodeOwnerScope::code();
  const bool isOfSet = dynamic_cast<const ScriptSet*>(code) != nullptr;
  if (line.level == LogLevel::Warning) {
    // A style that is being made may be one of those that the message needs.
    if (isOfSet) addEvent(this, [this, text = line.text] { show(LogLevel::Warning, text); });
    return true;
  }
  if (!isOfSet && code != this) return true;
  if (isOfSet) {
    const CodeOwnerScope own(this);
    // The status leaves out the stack trace; the log gets the whole text.
    view_->showStatus(tr("Error:") + "\n" + line.text.substr(0, line.text.find("\nstack traceback:")), true);
  }
  // Keeps the memory bounded when a set's errors differ each time, at the price of logging some
  // again.
  if (loggedErrors_.size() > kMostErrorsKnown) loggedErrors_.clear();
  // True only for a text that is new since the last start, so an error in each tick is logged once
  // and not a hundred times a second.
  return loggedErrors_.insert(line.text).second;
}

void Bot::importStyles() {
  // The flag is set before the import, so a call from within it returns at once.
  if (std::exchange(hasStyles_, true)) return;
  for (const char* file : kStyleFiles) LayoutLoader::the().importStyle(file);
}

// The choice of a set

void Bot::choose(const Choice& choice) {
  // Stored first, since refresh() reads the choice back from there.
  storeChoice(choice);
  refresh();
}

void Bot::loadConfigsList() {
  if (!Files::the().isFolder(kSetRoot) && !Files::the().makeFolder(kSetRoot)) return;
  createDefaultConfigs();
  // Keeps the optionChanged handler from storing a choice while the list is filled.
  const ScopedFlag filling(isFillingList_);
  ComboBox& list = view_->setList();
  list.clearOptions();
  for (const std::string& name : namesIn(kSetRoot)) list.addOption(name);
  if (!session().isOnline()) return;
  const std::string chosen = storedChoice().config;
  // A chosen set whose folder is gone stays in the list, and refresh() then says what is missing.
  if (!chosen.empty() && !list.isOption(chosen)) list.addOption(chosen);  // no other takes its place by itself
  list.setCurrentOption(chosen, true);
}

void Bot::createDefaultConfigs() {
  // A failed copy is only shown, so the list is still filled with the sets that are there.
  try {
    copyMissingSets(folder() + "/default_configs");
  } catch (const std::exception& failure) {
    onError(failure.what());
  }
}

// The life of a set

void Bot::refresh() {
  // A set's reload callback can come here after the module was unloaded.
  if (isDestroyed() || !session().isOnline()) return;
  // A set that asks for a reload while it loads would otherwise start itself over and over.
  if (isLoading_) return report(LogLevel::Error, "Can't reload while the config is loading");
  const ScopedFlag loading(isLoading_);
  // False when the old set's storage could not be written. Its error then stays in the status,
  // which the lines below leave alone.
  const bool isSaved = clear();

  const CodeOwnerScope code(this);
  loadConfigsList();
  const ComboBox::Option* listed = view_->setList().currentOption();
  const Choice choice = storedChoice();
  // Taken out at once, so it holds back one start only, and only for the same character.
  const bool hasLoggedOut = std::exchange(loggedOut_, std::nullopt) == session().characterName();
  // Either the set ended the last game in its first moments, or its start mark was never taken
  // back. It is switched off, so that the next login does not run into the same end.
  if (choice.enabled && (hasLoggedOut || StartMark::isLeftBy(choice.config))) {
    StartMark::forget(choice.config);
    // Remembered, so that the next start can tell the set about it.
    failedStarts_.insert(choice.config);
    switchOffEverywhere(choice.config);
    view_->showEnabled(false);
    const std::string reason =
        tr("The game ended while %s was starting. Press off button to try again.", choice.config);
    return view_->showStatus(tr("Status: disabled") + "\n" + reason, true);
  }
  const bool isMissing = !choice.config.empty() && !Files::the().isFolder(setFolder(choice.config));
  // On only when the list shows the stored choice and its folder exists.
  view_->showEnabled(listed && choice.enabled && choice.config == listed->text && !isMissing);
  if (!listed) return view_->showStatus(tr("No configs found in %sbot/", Files::the().writeFolder()));
  if (view_->enableButton().isOn()) {
    if (isSaved) view_->hideStatus();
    return start(choice.config);
  }
  const std::string advice =
      isMissing ? tr("There is no folder %s.", setFolder(choice.config)) : tr("Press off button to enable");
  if (isSaved) view_->showStatus(tr("Status: disabled") + "\n" + advice, isMissing);
  auto* toolbar = loaded<Toolbar>();
  if (Widget* analyzers = toolbar ? toolbar->getButton("botAnalyzersButton") : nullptr) analyzers->destroy();
}

void Bot::start(const std::string& name) {
  importStyles();
  const Ref<Bot> bot(this);  // a set that has unloaded this module still runs to the end of its work
  // The callbacks hold the bot, so they work even when the set outlives the module. hasFailed is
  // true once after a failed start, since erase() takes the note away.
  const ScriptSet::Host host{.character = character_,
                             .message = [bot](LogLevel level, const std::string& text) { bot->report(level, text); },
                             .handlerFailed = [bot](const std::string& text) { bot->onError(text); },
                             .keepMessage =
                                 [bot](const std::string& text) {
                                   bot->report(LogLevel::Warning, text);
                                   bot->view_->keepLatestMessage();
                                 },
                             .dropKeptMessage = [bot] { bot->view_->dropKeptMessage(); },
                             .save = [bot] { bot->save(); },
                             .reload = [bot] { bot->refresh(); },
                             .tabsChanged = [bot] { bot->view_->fitTabs(); },
                             .hasFailed = failedStarts_.erase(name) > 0};
  // Each set is brought up to date once in the life of this object, not at each reload.
  if (updated_.insert(name).second) updateSet(folder() + "/default_configs", name);
  Ref<ScriptSet> set;
  loggedErrors_.clear();
  Image::reportMissingAgain();
  // Placed before any code of the set runs, so that it is left behind if the client ends during
  // the load.
  startMark_.emplace(name);
  isSetLeaving_ = false;
  scheduleNamed(
      "first moments", [this] { startMark_.reset(); }, kFirstMomentsMs);
  try {
    // The set is declared outside, so that one whose load() fails halfway can still be stopped. It
    // is null if the failure came earlier.
    storageFile_.emplace(name, options().profile);
    set = make<ScriptSet>(name, storageFile_->read(), view_->tabs(), host);
    set->load();
    set->hunt().heedDeath();
    isSetLeaving_ = isLoggingOut();
  } catch (const std::exception& failure) {
    if (set) stop(set);
    failedStarts_.insert(name);
    return onError(scriptMessage(failure));
  }
  // While the set loaded, set_ was still empty and clear() could not reach it, so it is stopped
  // here.
  if (isDestroyed() || !session().isOnline()) {  // the set has ended the game itself
    stop(set);
    clear();
    return;
  }
  set_ = set;
  // Gives the new set the state that was last asked for.
  relayEvents(isRelaying_);
  view_->fitTabs();
  cycleEvent(
      set.get(), [this] { store(&StorageFile::keep); }, kBetweenLooksMs);
  // Deferred, since the first tick may reload the set.
  driver_ = addEvent(
      this, [this] { check(); }, true);
}

/// A set that stops itself finishes its current call first, and whatever that call creates must still be cleaned up.
void Bot::stop(Ref<ScriptSet> set) {
  startMark_.reset();
  // No more events reach the set before it is told of its end.
  set->setListening(false);
  set->tellEnd();
  // A set that is not running goes at once. For its own call the event holds a reference and has
  // no owner, so it is not lost together with the set.
  if (CodeOwnerScope::code() != set.get()) return set->destroy();
  const CodeOwnerScope nobody(nullptr);
  addEvent(
      nullptr, [set] { set->destroy(); }, true);
}

/// Its last handlers may store something too.
bool Bot::endRunningSet() {
  // The last handlers may reload or clear and so empty set_ meanwhile; this reference keeps the
  // set alive.
  const Ref<ScriptSet> set = set_;
  if (!set) return true;
  set->setListening(false);
  set->tellEnd();
  const bool isSaved = store(&StorageFile::write);
  // Stops it only if no such call has done so already.
  if (std::exchange(set_, nullptr)) stop(set);
  return isSaved;
}

// Takes the way of saving as a parameter: keep for the regular look, write for the end. With no
// set there is nothing to lose, which counts as saved.
bool Bot::store(void (StorageFile::*how)(const LiveTable&)) {
  if (!set_) return true;
  try {
    set_->own().note();
    (*storageFile_.*how)(set_->storage());
    return true;
  } catch (const std::exception& failure) {
    onError(failure.what());
    return false;
  }
}

bool Bot::clear() {
  const CallStack stack;
  // The driver goes first, so that no tick meets a set that is being ended.
  if (driver_) driver_->cancel();
  const bool isSaved = endRunningSet();
  const CodeOwnerScope code(this);
  world().setTileThingSignals(false);
  // Everything in the tabs counts as the set's, so client windows put there are moved out before
  // the tabs are cleared.
  for (const Widget* tab : view_->tabs().tabs()) destroyMarkedIn(needed(view_->tabs().tabPanel(tab)), true);
  view_->clear();
  clearScreen();
  if (SoundChannel* channel = Sound::the().channel(SoundKind::Bot)) channel->stop();
  return isSaved;
}

void Bot::relayEvents(bool on) {
  // Remembered for sets that start later.
  isRelaying_ = on;
  if (set_) set_->setListening(on);
}

void Bot::check() {
  // Replaces the deferred first call or an earlier cycle, so only one driver runs, and then ticks
  // without waiting.
  if (driver_) driver_->cancel();
  if (!set_) return;
  const CodeOwnerScope code(this);
  driver_ = cycleEvent(
      this, [this] { tick(); }, kTickMs);
  tick();
}

void Bot::tick() {
  // Keeps the set alive through a tick in which it stops or reloads itself.
  const Ref<ScriptSet> set = set_;
  // A tick that leads back here, as through check(), must not run the set inside itself.
  if (!set || isTicking_) return;
  const ScopedFlag ticking(isTicking_);
  const bool wasLeaving = isLoggingOut();
  try {
    set->tick();
    // Only a logout that began during this tick is the set's doing; onGameEnd() asks for it.
    if (!wasLeaving && isLoggingOut()) isSetLeaving_ = true;
  } catch (const std::exception& failure) {
    // After a reload within the tick another set may be running, which must not be ended for the
    // old one's error.
    if (set == set_) {
      driver_->cancel();
      endRunningSet();
    }
    return onError(scriptMessage(failure));
  }
  view_->dropOldMessage();
}

}  // namespace qn
