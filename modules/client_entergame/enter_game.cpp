/*
 * Runs the login screen by joining its parts: the login window, the account's entry, the list of
 * characters, the entry into a world and the wizard for new accounts. The parts know little of
 * each other; onInit() connects their signals, so that a login leads to a list of characters and
 * from there into a world. show() is the central gate, which opens the login window only while no
 * other step is under way. The login state carries the player's position over a reload of the
 * modules: destroy() writes it and onInit() reads it. Scripts reach all this through the
 * operations registered in the two type() functions.
 */
#include "modules/client_entergame/enter_game.h"

#include "engine/base/clock.h"
#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/game/session.h"
#include "engine/modules/module_loader.h"
#include "engine/script/script_host.h"
#include "engine/system/data.h"
#include "engine/system/settings.h"
#include "modules/client_bottommenu/bottom_menu.h"
#include "modules/client_entergame/account_entry.h"
#include "modules/client_entergame/account_wizard.h"
#include "modules/client_entergame/status_requests.h"
#include "modules/client_entergame/world_entry.h"
#include "modules/client_topmenu/top_menu.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/corelib/login_state.h"

namespace qn {

using namespace client_entergame;

// The operations that belong to the general interface; EnterGameModule::type() builds on this
// class and adds its own.
Class& EnterGame::type() {
  static Class c = Class::of<EnterGame>("EnterGame", Controller::type())
                       .operation("firstShow", &EnterGame::firstShow)
                       .operation("show", &EnterGame::show)
                       .operation("hide", &EnterGame::hide)
                       .operation("openWindow", &EnterGame::openWindow)
                       .operation("showServerList", &EnterGame::showServerList)
                       .operation("setServerInfo", &EnterGame::setServerInfo)
                       .property("CharacterList", &EnterGame::characterList);
  return c;
}

namespace {

class EnterGameModule final : public EnterGame {
  OBJECT(EnterGameModule)
 public:
  void onInit() override {
    // The order matters: the account's entry is given the window and the world's entry the list,
    // so each of these must exist first.
    window_ = make<LoginWindow>();
    account_ = make<AccountEntry>(*window_);
    characters_ = make<CharacterList>();
    world_ = make<WorldEntry>(*characters_);
    wizard_ = make<AccountWizard>();

    connect(this, window_->loginAsked, [this] {
      // What the world's entry holds from before is dropped ahead of a login that the player asks
      // for.
      world_->forget();
      account_->login();
    });
    connect(this, session().gameStarted, [this] { hide(); });
    connect(this, window_->registerAsked, [this] {
      // Without a service for creating accounts the window's request goes to registerAccount();
      // with one, the wizard opens.
      Application::the().service("createAccount").empty() ? account_->registerAccount() : openWizard();
    });
    connect(this, window_->serverListAsked, [this] { showServerList(); });
    connectWizard();
    connect(this, account_->returned, [this] { show(); });
    connect(this, account_->arrived, [this](const AccountCharacters& arrived) { showCharacters(arrived); });
    // Together with the next line this forms a round trip: the world's entry reports that it needs
    // a session, the account's entry renews it, and then the world is entered again.
    connect(this, world_->sessionNeeded, [this] { account_->renewSession(); });
    connect(this, account_->renewed, [this] { world_->enterAgain(); });
    // Works because the list hides itself before it raises this signal; show() refuses while the
    // list is visible.
    connect(this, characters_->cancelled, [this] { show(); });
    keybind().add(this, {"Misc.", N_("Change Character"), "Ctrl+G"}, [this] { openWindow(); });
    ScriptHost::the().setGlobal("EnterGame", this);
    ScriptHost::the().setGlobal("CharacterList", characters_.get());

    // After a reload of the modules, the player goes on where he was.
    const LoginState& state = loginState();
    // create() keeps the characters in the login state, so they outlive the module. The layout is
    // left empty, as none was asked for now.
    if (!state.characters.isNone())
      characters_->create({state.characters.plain().list(), state.characterAccount.plain().record(), ""});
    // isChoosing was noted by destroy(). At the very start of the application nothing is opened
    // here.
    if (Application::the().hasStarted() && !session().isOnline()) state.isChoosing ? world_->showList() : show();
    // The boosted creatures need the game's data, which may come later than the service's answer.
    const auto showStatus = [this] { addEvent(this, [] { showKnownStatus(); }); };
    // The status is shown from the event loop and not at once. It is asked for now and again at
    // each change of version, since either may come first.
    connect(this, session().clientVersionChanged, showStatus);
    showStatus();
    connect(this, session().gameEnded, [this] { askForFigures(); });
    // Looks every 600,000 ms, that is every ten minutes, and asks again once the day has changed.
    // During a game it does nothing; the end of the game asks by itself.
    cycleEvent(
        this,
        [this] {
          if (!session().isOnline() && figuresAreOf_ != today()) askForFigures();
        },
        600'000);
  }

  void destroy() override {
    // Must be read while the list still exists. The test for null covers parts that were not made.
    loginState().isChoosing = characters_ && characters_->isVisible();
    // The names are taken from scripts before the objects behind them go.
    for (const char* name : {"EnterGame", "CharacterList"}) ScriptHost::the().setGlobal(name, {});
    // The reverse of the order in onInit(), so that a part goes before those it was given. A part
    // that is missing is skipped.
    for (Object* part :
         std::initializer_list<Object*>{wizard_.get(), world_.get(), characters_.get(), account_.get(), window_.get()})
      if (part) part->destroy();
    Controller::destroy();
  }

  void firstShow() override {
    // Shown first; the login or the preparation follows from the event loop.
    show();
    const auto remembered = rememberedAccount(window_->form().host);
    // An automatic login needs a remembered account that is marked for it and has a password. The
    // setting "autologin" is read when the event runs, and without it the account is just
    // prepared.
    if (remembered && remembered->isAutomatic && !remembered->password.empty())
      addEvent(this, [this] { settings().get("autologin", false) ? account_->login() : account_->prepare(); });
    else
      addEvent(this, [this] { account_->prepare(); });  // the window is drawn before
    askForFigures();
  }

  // The login window stays away during a game, a running login, the message of the day, a visible
  // list, an entry into a world or an open wizard. Callers can therefore call this freely, but
  // must end their own step first.
  void show() override {
    const bool isFurther = session().isOnline() || account_->isRunning() || dailyMessage_ || characters_->isVisible() ||
                           world_->isRunning() || wizard_->isOpen();
    if (!isFurther) window_->show();
  }
  void hide() override { window_->hide(); }

  // During a game it leads to the list of characters, after stopping a reconnection that might
  // otherwise interfere. While a connection is being made it does nothing.
  void openWindow() override {
    if (session().isOnline()) {
      cancelReconnection();
      world_->showList();
    } else if (!session().isConnecting()) {
      show();
    }
  }

  void setServer(const std::string& host, const ServerEntry& server) override { window_->setServer(host, server); }
  void showServerList() override {
    // The module is loaded before the signal is raised, so that it can already be listening.
    ModuleLoader::the().load("client_serverlist");
    serverListAsked();
  }
  void setServerInfo(const std::string& text) override { window_->setServerInfo(text); }
  CharacterList& characterList() override { return *characters_; }
  void reconnectSoon(int ms) override { world_->reconnectSoon(ms); }
  void cancelReconnection() override { world_->cancelReconnection(); }

 private:
  // Just the number of the day, which is enough here because it is compared for being different.
  static int today() { return calendarFields(unixTime()).day; }

  /// Of the login screen.
  void askForFigures() {
    // Noted before the checks below, so a day without a service or a bottom menu counts as asked
    // and the timer does not try again every ten minutes.
    figuresAreOf_ = today();
    if (Application::the().service("status").empty() || !loaded<BottomMenu>()) return;
    for (Status each : {Status::CacheInfo, Status::EventSchedule, Status::BoostedCreature}) askForStatus(each);
  }

  void connectWizard() {
    // Undoes what openWizard() switched off. The signal comes after success and failure alike, so
    // the button does not stay disabled.
    connect(this, wizard_->answered, [this] { window_->enableAccountCreation(true); });
    connect(this, wizard_->backAsked, [this] { leaveWizard(); });
    connect(this, wizard_->failed, [this](const std::string& reason) {
      // Returns to the wizard if it is still open, otherwise to the login window. It runs at once,
      // so that something stands behind the message, and is handed to the message as well.
      const auto goBack = [this] { wizard_->isOpen() ? wizard_->open() : show(); };
      goBack();
      tell(tr("Error"),
           reason.empty() ? tr("Accounts cannot be created at the moment. Please try again later.") : reason, goBack);
    });
    connect(this, wizard_->created, [this](const std::string& email, const std::string& password) {
      // With a list of characters on screen the player is already logged in, so a late answer must
      // not start another login.
      if (characters_->isVisible()) return;
      // The new account goes through the same login as one that was typed in.
      window_->fillIn({email, password, false});
      account_->login();
      wizard_->close();
    });
    // Once the entry into a world is settled, the wizard has no further use and is closed.
    connect(this, world_->settled, [this] { wizard_->close(); });
  }

  void openWizard() {
    hide();
    // Disabled until the wizard reports that its opening is over, so that a second click cannot
    // start it again meanwhile.
    window_->enableAccountCreation(false);
    wizard_->open();
  }

  void leaveWizard() {
    // The wizard must be closed first, because show() does nothing while it is open.
    wizard_->close();
    show();
  }

  /// The two bars also follow the start and the end of a game by themselves.
  static void showPanels(bool on) {
    // Each bar is optional and is passed over when its module is not loaded.
    if (auto* bar = loaded<BottomMenu>()) on ? bar->show() : bar->hide();
    if (auto* bar = loaded<TopMenu>()) on ? bar->show() : bar->hide();
  }

  void showCharacters(const AccountCharacters& arrived) {
    // The list is filled before any message is shown, so closing the message can go straight to
    // it.
    characters_->create(arrived);
    // With messages disabled the second test is not reached, so the number of the message is
    // neither taken nor stored.
    if (!showsDailyMessage_ || !isDailyMessageNew()) return world_->showList();
    dailyMessage_ = &showDailyMessage([this] { world_->showList(); });
  }

  /// Each server counts its own messages. The one that has arrived is known from now on.
  static bool isDailyMessageNew() {
    LoginState& state = loginState();
    // Taking the number out also means that a second call for the same login answers false.
    const int number = std::exchange(state.motdNumber, 0);  // the next server may have no message
    if (number == 0) return false;
    const std::string server = fmt::format("{}:{}", state.host, state.port);
    // Must be read before the merge below, or the number would be compared with itself and no
    // message would count as new.
    const Value known = settings().value("motd");  // one number for all servers, if an older client has stored it
    settings().merge("motd", {{server, number}});
    // If 4 is stored for this server and 5 arrives, the message is new; at the next login 5 meets
    // 5 and it is not. A single number from the older form is compared whatever the server.
    return number != (known.isRecord() ? known.record().get(server) : known).whole();
  }

  MessageBox& showDailyMessage(std::function<void()> then) {
    return tell(tr("Message of the day"), loginState().motdMessage, std::move(then));
  }

  Ref<LoginWindow> window_;
  Ref<AccountEntry> account_;
  Ref<CharacterList> characters_;
  Ref<WorldEntry> world_;
  Ref<AccountWizard> wizard_;
  // Holds no ownership, so it turns empty when the box is gone, and show() works again.
  Weak<MessageBox> dailyMessage_;  // of a login
  // Scripts can switch this off through "disableMotd"; there is no operation to switch it on
  // again.
  bool showsDailyMessage_ = true;
  int figuresAreOf_ = today();
};

Class& EnterGameModule::type() {
  using Self = EnterGameModule;
  // The operations that need the module's parts. Most of them hand the call to one part;
  // conversions of a script's loose values and defaults for missing ones are done here.
  static Class c =
      Class::of<Self>("EnterGameModule", EnterGame::type())
          .operation("doLogin", [](Self& self) { self.account_->login(); })
          .operation("doRegister", [](Self& self) { self.account_->registerAccount(); })
          .operation("setAccountName",
                     [](Self& self, const Value& name) { self.window_->setAccountName(decryptedName(name)); })
          .operation("setPassword",
                     [](Self& self, const Value& password) { self.window_->setPassword(decryptedPassword(password)); })
          .operation("setHttpLogin",
                     [](Self& self, const Value& on) { self.window_->setHttpLogin(on.flag() || !on.text().empty()); })
          .operation("clearAccountFields", [](Self& self) { self.window_->clearAccount(); })
          .operation("onRememberChange", [](Self& self, bool on) { self.window_->remember(on); })
          .operation("setDefaultServer",
                     [](Self& self, const std::string& host, int port, int version) {
                       // A default must not overwrite a choice: if the window already has this
                       // host, its port and version stay as they are.
                       if (host != self.window_->form().host) self.setServer(host, {port, version});
                     })
          .operation("setUniqueServer",
                     [](Self& self, const std::string& host, int port, int version) {
                       // In contrast to the default server this one is set in any case, and the
                       // player is no longer offered others. The account is prepared only outside
                       // a game.
                       self.setServer(host, {port, version});
                       self.window_->offerServers(false);
                       if (!session().isOnline()) self.account_->prepare();
                     })
          .operation("toggleStayLoggedBox", [](Self& self, int version) { self.window_->offerStayingLogged(version); })
          .operation("onClientVersionChange",
                     [](Self& self, const Value&, int version) { self.window_->showVersion(version); })
          .operation("displayMotd", [](Self& self) { self.showDailyMessage({}); })
          .operation("disableMotd", [](Self& self) { self.showsDailyMessage_ = false; })
          .operation("showAuthenticatorInput", [](Self& self) { self.account_->askForToken(); })
          .operation("doLoginWithToken",
                     [](Self& self) {
                       // The token is asked for only if the account's entry wants one; otherwise a
                       // note goes to the log.
                       self.account_->wantsToken() ? self.account_->askForToken()
                                                   : info("Authenticator token is disabled for this server.");
                     })
          .operation("destroyToken", [](Self& self) { self.account_->dropToken(); })
          .operation("tryHttpLogin", [](Self& self, int version,
                                        const Value& plain) { self.account_->tryHttpLogin(version, plain.flag()); })
          .operation("loginSuccess",
                     [](Self& self, int request, const std::string& session, const std::string& worlds,
                        const std::string& characters) {
                       // The three parts arrive as JSON texts and are decoded into a record and
                       // two lists. The number of the request goes along, so that the answer can
                       // be matched to its question.
                       self.account_->takeAnswer(request, {.session = jsonDecode(session).record(),
                                                           .worlds = jsonDecode(worlds).list(),
                                                           .characters = jsonDecode(characters).list()});
                     })
          .operation(
              "loginFailed",
              [](Self& self, int request, const std::string& message, std::optional<int> code) {
                // A failure takes the same way as a success, with a general text in place of an
                // empty message and 0 for a missing code.
                self.account_->takeAnswer(request, {message.empty() ? tr("Login Error") : message, code.value_or(0)});
              })
          .operation("hidePanels", [](Self&) { showPanels(false); })
          .operation("showPanels", [](Self&) { showPanels(true); })
          .operation("postCacheInfo", [](Self&) { askForStatus(Status::CacheInfo); })
          .operation("postEventScheduler", [](Self&) { askForStatus(Status::EventSchedule); })
          .operation("postShowCreatureBoost", [](Self&) { askForStatus(Status::BoostedCreature); })
          .operation("ensableBtnCreateNewAccount", [](Self& self) { self.window_->enableAccountCreation(true); })
          .operation("toggleCreateAccount",
                     [](Self& self, bool back) { back ? self.leaveWizard() : self.openWizard(); })
          .operation("createWidgetAccount", [](Self& self) { self.wizard_->open(); })
          .operation("destroyCreateAccount", [](Self& self) { self.wizard_->close(); })
          .operation("onLogout", [](Self& self) { self.world_->noteLogout(); })
          .operation("scheduleAutoReconnect", [](Self& self) { self.world_->reconnectSoon(); })
          .operation("executeAutoReconnect", [](Self& self) { self.world_->reconnect(); })
          .operation("onClickStartPlaying", [](Self& self) { self.wizard_->press("buttonStartPlaying"); })
          .operation("onClickSuggestName", [](Self& self) { self.wizard_->press("buttonSuggestName"); })
          .operation("toggleMainPanels", [](Self& self, bool worlds) { self.wizard_->showWorlds(worlds); })
          .operation("onClickOkChangeWorld", [](Self& self) { self.wizard_->press("buttonOkChangeWorld"); })
          .operation("onClickResetGameWorld", [](Self& self) { self.wizard_->press("buttonResetGameWorld"); });
  return c;
}

}  // namespace

MODULE(client_entergame, EnterGameModule, 500)

}  // namespace qn
