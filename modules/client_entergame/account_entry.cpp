/*
 * Takes a login from the window's form to a list of characters, and later renews the session. Each
 * attempt passes through take, which copies the form to loginState(), and then asks either the
 * game's own protocol or a login service. Both ways end in receive or fail, and these call
 * endAttempt first, so that no request or waiting box is left over. Afterwards form_ still holds
 * the server for renewSession, while the account and password of a renewal come from loginState().
 */
#include "modules/client_entergame/account_entry.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/game/session.h"
#include "engine/system/http.h"
#include "engine/system/network_error.h"
#include "engine/system/settings.h"
#include "modules/client_assets/client_assets.h"
#include "modules/client_entergame/token_dialog.h"
#include "modules/corelib/login_state.h"
#include "modules/game_things/game_things.h"
#include "modules/gamelib/server_key.h"

namespace qn::client_entergame {

namespace {
constexpr int kHighestPort = 65535;
constexpr int kAfterRefusal = 60'000;  // before the next try to renew a session; once more of it after each
// Five times 60000, so 300000 ms.
constexpr int kLongestPause = 5 * kAfterRefusal;
}  // namespace

AccountEntry::AccountEntry(LoginWindow& window) : window_(window), form_(window.form()) {}

void AccountEntry::destroy() {
  endAttempt();
  boxes_.closeAll();
  Object::destroy();
}

void AccountEntry::prepare() {
  // Filled first, since lacksAssets and prepareVersion both read the version from form_.
  form_ = window_.form();
  if (!lacksAssets()) prepareVersion();
}

void AccountEntry::login() {
  isRegistration_ = false;
  begin(window_.form());
}

void AccountEntry::registerAccount() {
  // This flag keeps receive from remembering or forgetting an account, and keeps the token dialog
  // from replacing form_ with what the window says.
  isRegistration_ = true;
  LoginForm form = window_.form();
  form.account = Application::the().setting("registration", "account");
  form.password = Application::the().setting("registration", "password");
  begin(form);
}

// The form reaches form_ and loginState() even when the address is then refused.
bool AccountEntry::take(const LoginForm& form) {
  form_ = form;
  LoginState& state = loginState();
  state.account = form.account;
  state.password = form.password;
  state.stayLogged = form.stayLogged;
  state.host = form.host;
  state.port = form.server.port;
  state.clientVersion = form.server.protocol;

  const int port = form.server.port;
  // Port 0 passes only with a login service, where loginServiceAt picks the port; 70000 is refused
  // either way.
  const bool canBeServer = !form.host.empty() && port <= kHighestPort && (port > 0 || hasLoginService(form.server));
  if (!canBeServer) fail(tr("You must enter a valid server address and port."));
  return canBeServer;
}

void AccountEntry::begin(const LoginForm& form) {
  if (!take(form)) return;
  isTokenTried_ = false;
  refusedRenewals_ = 0;
  renewsFrom_ = 0;
  // A token or key of an earlier login must not go along with this one. renewSession also takes a
  // token found here as a sign that the player would have to be asked.
  loginState().authenticatorToken.clear();
  loginState().sessionKey.clear();
  if (session().isOnline()) return fail(tr("Cannot login while already in game."));

  rememberServer(form.host, form.server);
  window_.hide();
  if (!lacksAssets()) return wantsToken() ? askForToken() : ask();

  // begin opens neither the waiting box nor the token dialog before the download, so isRunning()
  // needs this flag to know of it.
  isInstalling_ = true;
  // The download may outlast this object, hence the weak reference. On success begin starts over
  // with the same form, so the address, the online state and the assets are all checked again.
  needed(loaded<ClientAssets>())
      .ensureClientVersion(form.server.protocol,
                           [self = Weak(this), form](bool isThere, const std::optional<std::string>& message) {
                             if (!self) return;
                             self->isInstalling_ = false;
                             if (isThere) return self->begin(form);
                             self->fail(message.value_or(tr("Unable to download client assets.")));
                           });
}

// Nothing counts as lacking when the assets module is not loaded or not enabled, or when the
// version is below kFirstVersion.
bool AccountEntry::lacksAssets() const {
  const auto* assets = loaded<ClientAssets>();
  const int version = form_.server.protocol;
  return assets && version >= ClientAssets::kFirstVersion && assets->isEnabled() &&
         !assets->isClientVersionInstalled(version);
}

// Looks up the host in loginState(), so take must have run before. A host that is not among the
// distribution's servers wants no token.
bool AccountEntry::wantsToken() const {
  const auto& builtIn = Application::the().servers();
  const auto server = builtIn.find(loginState().host);
  return server != builtIn.end() && server->second.useAuthenticator;
}

void AccountEntry::dropToken() {
  // Without an open question this must do nothing, or endAttempt would stop a login that is
  // waiting for its answer.
  if (!tokenDialog_) return;
  endAttempt();
  isTokenTried_ = false;
  loginState().authenticatorToken.clear();
}

void AccountEntry::ask() { hasLoginService(form_.server) ? askService() : askServer(); }

// Signals renewed at once, without a request, when the server has no login service, when the last
// login used a token, or while the pause after a refusal lasts.
void AccountEntry::renewSession() {
  const bool needsPlayer = !loginState().authenticatorToken.empty();
  if (!hasLoginService(form_.server) || needsPlayer || clockMillis() < renewsFrom_) return void(renewed());
  askService();
  // Set after the call because askService clears it; takeAnswer reads it to tell a renewal from a
  // login.
  isRenewal_ = true;
}

bool AccountEntry::prepareVersion() {
  const int version = form_.server.protocol;
  session().setClientVersion(version);
  session().setProtocolVersion(protocolVersionOf(version));
  chooseServerKey(form_.host);
  const auto* things = loaded<GameThings>();
  // Without the things module there is nothing to wait for. With it, the question comes after the
  // version is set above.
  return !things || things->isLoaded();
}

void AccountEntry::askServer() {
  if (!prepareVersion()) return void(returned());
  wait(tr("Please wait"), tr("Connecting to login server..."));

  LoginState& state = loginState();
  server_ = make<ProtocolLogin>();
  // An error, a needed update or the character list ends the attempt. The message of the day and
  // the session key are only stored in loginState() on the way.
  server_->answers = {
      .onLoginError = [this](const std::string& text) { fail(text); },
      .onMotd =
          [&state](const std::string& text) {
            const DailyMessage message = DailyMessage::parse(text);
            state.motdNumber = message.number;
            state.motdMessage = message.text;
          },
      .onSessionKey = [&state](const std::string& key) { state.sessionKey = key; },
      .onUpdateNeeded =
          [this](const std::string&) {
            fail(tr("Your client needs updating, try redownloading it."), tr("Update needed"));
          },
      .onCharacterList =
          [this](const Value& characters, const Value& account, const std::string& layout) {
            receive({characters.plain().list(), account.plain().record(), layout});
          },
  };
  server_->login(form_.host, form_.server.port,
                 {state.account, state.password, state.authenticatorToken, state.stayLogged});
}

void AccountEntry::askService() {
  isRenewal_ = false;
  if (!prepareVersion()) return void(returned());
  wait(tr("Connecting"), tr("Your character list is being loaded. Please wait."));

  LoginState& state = loginState();
  HttpLoginRequest request = loginServiceAt(form_.host, form_.server.port, form_.server.httpLogin);
  // The port really used may differ from the form's: "example.org" with port 0 gives 443, or 80
  // when plain is allowed. form_ keeps the 0.
  state.port = request.port;
  request.account = state.account;
  request.password = state.password;
  request.token = state.authenticatorToken;
  service_ = loginByHttp(request, [this](const HttpLoginAnswer& answer) { takeAnswer(service_, answer); });
  state.requestId = service_;
}

// Goes straight to the service, past the checks for assets and token in begin. take puts the
// changed version into form_, so a later renewal uses it too.
void AccountEntry::tryHttpLogin(int version, bool mayBePlain) {
  if (session().isOnline()) return fail(tr("Cannot login while already in game."));
  endAttempt();
  LoginForm form = window_.form();
  form.server.protocol = version;
  form.server.httpLogin = mayBePlain;
  isRegistration_ = false;
  if (!take(form)) return;
  window_.hide();
  askService();
}

void AccountEntry::takeAnswer(int request, const HttpLoginAnswer& answer) {
  // Zero is refused by itself because service_ is 0 when nothing is awaited, and the two would
  // then be equal.
  if (request == 0 || request != service_) return;
  // Renewals are settled before any error is looked at: a failed one keeps the old key, shows no
  // message and does not bring back the login window.
  if (isRenewal_) {
    endAttempt();
    if (const std::string key = answer.session.get("sessionkey").text(); !key.empty()) {
      loginState().sessionKey = key;
      refusedRenewals_ = 0;
    } else if (answer.code != HttpLoginAnswer::kUnreadable) {
      // The pause grows with the number of refusals up to kLongestPause. An unreadable answer is
      // not counted as a refusal and leaves the pause as it was.
      renewsFrom_ = clockMillis() + std::min(kAfterRefusal * refusedRenewals_++, kLongestPause);
    }
    return void(renewed());
  }
  // Tested before the errors, so that a wanted token leads to the dialog even if the answer
  // carries an error text as well.
  if (answer.code == HttpLoginAnswer::kTokenWanted) return askForToken();
  if (answer.networkError) return fail(networkErrorText(answer.networkError, true));
  if (!answer.error.empty()) return fail(answer.error);
  loginState().sessionKey = answer.session.get("sessionkey").text();
  receive(charactersFrom(answer));
}

void AccountEntry::askForToken() {
  endAttempt();
  const auto open = [this] {
    tokenDialog_ = client_entergame::askForToken(
        [this](const std::string& token) {
          // Emptied first, so that endAttempt, which fail calls, does not destroy the dialog that
          // is just reporting.
          tokenDialog_ = nullptr;
          if (session().isOnline()) return fail(tr("Cannot login while already in game."));
          // Reads the window again, so changes made there since the question was opened count.
          if (!isRegistration_ && !take(window_.form())) return;
          window_.hide();
          isTokenTried_ = true;
          loginState().authenticatorToken = token;
          ask();
        },
        [this] {
          tokenDialog_ = nullptr;
          loginState().authenticatorToken.clear();
          returned();
        });
  };
  // A token already tried means that this question comes from its refusal, so the player is told
  // before the dialog opens. The flag is reset at once, and only entering another token sets it
  // again.
  if (!std::exchange(isTokenTried_, false)) return open();
  boxes_.tell(tr("Authentication Failed"), tr("The token you entered is incorrect."), open);
}

void AccountEntry::wait(const std::string& title, const std::string& message) {
  waiting_ = displayCancelBox(title, message);
  connect(this, waiting_->cancelled, [this] {
    endAttempt();
    returned();
  });
}

// May be called with nothing under way, and twice in a row: each member is emptied before its
// object is destroyed or its request cancelled, so nothing is ended twice.
void AccountEntry::endAttempt() {
  if (server_) std::exchange(server_, nullptr)->destroy();
  if (service_) Http::the().cancel(std::exchange(service_, 0));
  loginState().requestId = 0;
  for (Ref<MessageBox>* box : {&waiting_, &tokenDialog_})
    if (*box) std::exchange(*box, nullptr)->destroy();
}

void AccountEntry::fail(const std::string& message, const std::string& title) {
  endAttempt();
  boxes_.tell(title, message, [this] { returned(); });
}

// Taken by value, since the list is cut to kMostEntries and marked here before it is passed on.
void AccountEntry::receive(AccountCharacters characters) {
  endAttempt();
  if (characters.characters.size() > HttpLoginAnswer::kMostEntries)
    characters.characters.resize(HttpLoginAnswer::kMostEntries);
  rememberServer(form_.host, form_.server);
  saveServer(form_.host, form_.server);
  settings().set("staylogged", form_.stayLogged);
  if (form_.isRemembered && !isRegistration_) {
    rememberAccount(form_.host, {form_.account, form_.password, form_.isAutomatic});
  } else if (!isRegistration_) {
    forgetAccount(form_.host);
    window_.clearAccount();
  }
  // Only now, as rememberAccount above needs the password. A renewal uses the copy in
  // loginState().
  form_.password.clear();
  markPreviews(characters.characters);
  arrived(characters);
}

}  // namespace qn::client_entergame
