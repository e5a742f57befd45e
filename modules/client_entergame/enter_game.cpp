#include "modules/client_entergame/enter_game.h"

#include "engine/base/event_loop.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/script/script_host.h"
#include "engine/system/settings.h"
#include "modules/client_entergame/account_entry.h"
#include "modules/client_entergame/world_entry.h"
#include "modules/corelib/keybind/keybind.h"
#include "modules/corelib/login_state.h"

namespace qn {

using namespace client_entergame;

Class& EnterGame::type() {
  static Class c = Class::of<EnterGame>("EnterGame", Controller::type())
                       .operation("firstShow", &EnterGame::firstShow)
                       .operation("show", &EnterGame::show)
                       .operation("hide", &EnterGame::hide)
                       .operation("openWindow", &EnterGame::openWindow)
                       .operation("setServerInfo", &EnterGame::setServerInfo)
                       .property("CharacterList", &EnterGame::characterList);
  return c;
}

namespace {

class EnterGameModule final : public EnterGame {
  OBJECT(EnterGameModule)
 public:
  void onInit() override {
    window_ = make<LoginWindow>();
    account_ = make<AccountEntry>(*window_);
    characters_ = make<CharacterList>();
    world_ = make<WorldEntry>(*characters_);

    connect(this, window_->loginAsked, [this] { account_->login(); });
    connect(this, window_->registerAsked, [this] { account_->registerAccount(); });
    connect(this, account_->returned, [this] { show(); });
    connect(this, account_->arrived, [this](const AccountCharacters& arrived) { showCharacters(arrived); });
    connect(this, characters_->cancelled, [this] { show(); });
    keybind().add(this, {"Misc.", "Change Character", "Ctrl+G"}, [this] { openWindow(); });
    ScriptHost::the().setGlobal("EnterGame", this);
    ScriptHost::the().setGlobal("CharacterList", characters_.get());

    // After a reload of the modules, the player goes on where he was.
    const LoginState& state = loginState();
    if (!state.characters.isNone())
      characters_->create({state.characters.plain().list(), state.characterAccount.plain().record(), ""});
    if (Application::the().hasStarted() && !session().isOnline()) show();
  }

  void destroy() override {
    for (const char* name : {"EnterGame", "CharacterList"}) ScriptHost::the().setGlobal(name, {});
    for (Object* part : std::initializer_list<Object*>{world_.get(), characters_.get(), account_.get(), window_.get()})
      if (part) part->destroy();
    Controller::destroy();
  }

  void firstShow() override {
    show();
    const auto remembered = rememberedAccount(window_->form().host);
    if (remembered && remembered->isAutomatic && !remembered->password.empty())
      addEvent(this, [this] { settings().get("autologin", true) ? account_->login() : account_->prepare(); });
    else
      addEvent(this, [this] { account_->prepare(); });  // the window is drawn before
  }

  void show() override {
    if (!session().isOnline() && !characters_->isVisible() && !account_->isRunning()) window_->show();
  }
  void hide() override { window_->hide(); }

  void openWindow() override {
    if (session().isOnline())
      world_->showList();
    else if (!session().isConnecting())
      show();
  }

  void setServer(const std::string& host, const ServerEntry& server) override { window_->setServer(host, server); }
  void setServerInfo(const std::string& text) override { window_->setServerInfo(text); }
  CharacterList& characterList() override { return *characters_; }

 private:
  void showCharacters(const AccountCharacters& arrived) {
    const LoginState& state = loginState();
    characters_->create(arrived);

    if (!showsDailyMessage_ || state.motdNumber == 0 || state.motdNumber == settings().get("motd", 0))
      return world_->showList();
    settings().set("motd", state.motdNumber);
    showDailyMessage([this] { world_->showList(); });
  }

  void showDailyMessage(std::function<void()> then) {
    tell(tr("Message of the day"), loginState().motdMessage, std::move(then));
  }

  Ref<LoginWindow> window_;
  Ref<AccountEntry> account_;
  Ref<CharacterList> characters_;
  Ref<WorldEntry> world_;
  bool showsDailyMessage_ = true;
};

Class& EnterGameModule::type() {
  using Self = EnterGameModule;
  static Class c =
      Class::of<Self>("EnterGameModule", EnterGame::type())
          .operation("doLogin", [](Self& self) { self.account_->login(); })
          .operation("doRegister", [](Self& self) { self.account_->registerAccount(); })
          .operation("setAccountName",
                     [](Self& self, const Value& name) { self.window_->setAccountName(decrypted(name)); })
          .operation("setPassword",
                     [](Self& self, const Value& password) { self.window_->setPassword(decrypted(password)); })
          .operation("setHttpLogin",
                     [](Self& self, const Value& on) { self.window_->setHttpLogin(on.flag() || !on.text().empty()); })
          .operation("clearAccountFields", [](Self& self) { self.window_->clearAccount(); })
          .operation("onRememberChange", [](Self& self, bool on) { self.window_->remember(on); })
          .operation("setDefaultServer",
                     [](Self& self, const std::string& host, int port, int version) {
                       if (host != self.window_->form().host) self.setServer(host, {port, version});
                     })
          .operation("setUniqueServer",
                     [](Self& self, const std::string& host, int port, int version) {
                       self.setServer(host, {port, version});
                       self.window_->offerServers(false);
                       if (!session().isOnline()) self.account_->prepare();
                     })
          .operation("displayMotd", [](Self& self) { self.showDailyMessage({}); })
          .operation("disableMotd", [](Self& self) { self.showsDailyMessage_ = false; })
          .operation("showAuthenticatorInput", [](Self& self) { self.account_->askForToken(); })
          .operation("doLoginWithToken",
                     [](Self& self) {
                       self.account_->wantsToken() ? self.account_->askForToken()
                                                   : info("Authenticator token is disabled for this server.");
                     })
          .operation("destroyToken", [](Self& self) { self.account_->dropToken(); });
  return c;
}

}  // namespace

MODULE(client_entergame, EnterGameModule, 500)

}  // namespace qn
