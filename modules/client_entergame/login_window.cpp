/*
 * Fills the login window from the settings and the distribution's servers, and turns its fields
 * back into a LoginForm. Every choice of a server made in code goes through setServer(), which
 * selects the version, words the labels for it and loads the account remembered for that host. The
 * boxes for remembering and for automatic login act at once: their handlers end in remember(),
 * which reads the window again through form(). Changes the code itself makes to them go through
 * check(), whose isFilling_ flag keeps those handlers quiet.
 */
#include "modules/client_entergame/login_window.h"

#include <set>

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/protocol/dialect.h"
#include "engine/system/settings.h"
#include "engine/toolkit/layout_loader.h"
#include "engine/toolkit/library/combo_box.h"
#include "engine/toolkit/library/window_widget.h"
#include "engine/toolkit/secret_text.h"
#include "engine/toolkit/text_edit.h"
#include "modules/client_assets/client_assets.h"
#include "modules/client_entergame/account_characters.h"
#include "modules/gamelib/client_versions.h"

namespace qn::client_entergame {

namespace {

// The two ranges overlap: 1074 to 1080 can stay logged in and still speak of account names, and
// 1081 is the first version that asks for an email.
constexpr int kFirstToStayLogged = 1074, kLastWithAccountNames = 1080;

/// How the window speaks of accounts.
struct Wording {
  const char *account, *password, *remember;
};
constexpr Wording kWithNames{N_("Conta:"), N_("Senha:"), N_("Lembrar conta e senha")};
constexpr Wording kWithEmail{N_("Email:"), N_("Password:"), N_("Remember Email:")};

/// What the distribution sets for guests of its own servers; empty when that is nobody.
RememberedAccount guestAt(const std::string& host, int version) {
  const Application& application = Application::the();
  if (!application.servers().contains(host)) return {};
  const bool hasName = Dialect::of(version).has(Feature::GameAccountNames);
  return {application.setting("guest", hasName ? "account" : "number"), application.setting("guest", "password")};
}

}  // namespace

LoginWindow::LoginWindow() : window_(loadLayout<WindowWidget>("entergame")) {
  window_->hide();
  // Before setServer(), which adds the version it needs only if the list lacks it.
  listVersions();
  const ServerEntry usual;
  ServerEntry server{settings().get("port", usual.port), settings().get("client-version", usual.protocol),
                     settings().get("httpLogin", false)};
  if (server.protocol == 0) server.protocol = usual.protocol;
  std::string host = settings().get("host", "");
  const auto& builtIn = Application::the().servers();
  // A single built-in server replaces whatever was stored. Among several, the stored host stays
  // unless it is empty or marked as not chosen; a missing mark counts as chosen. Otherwise the
  // highest protocol wins: of 860 and 1098, it is 1098.
  const bool isOnlyOne = builtIn.size() == 1;
  // A server that was the only one at the last login was not the player's choice.
  if (!builtIn.empty() && (isOnlyOne || host.empty() || !settings().read<bool>("host-chosen").value_or(true)))
    std::tie(host, server) = *std::ranges::max_element(builtIn, {}, [](auto& each) { return each.second.protocol; });
  // He may have left it out, as in a browser: a login service is found all the same.
  if (const auto known = builtIn.find(host); server.port == 0 && known != builtIn.end())
    server.port = known->second.port;
  else if (server.port == 0 && !hasLoginService(server))
    server.port = usual.port;
  // Before offerServers(), which takes the tick away again when there is only one server.
  part("stayLoggedBox").setChecked(settings().get("staylogged", false));
  offerServers(!isOnlyOne);
  setServer(host, server);

  // Connected only now that the window is filled, so that nothing above counts as input or writes
  // settings.
  connect(this, window_->enterPressed, [this] { loginAsked(); });
  connect(this, part("loginButton").clicked, [this] { loginAsked(); });
  Widget& registration = part("btnCreateNewAccount");
  registration.setVisible(!Application::the().setting("registration", "account").empty() ||
                          !Application::the().service("createAccount").empty());
  connect(this, part("serverListButton").clicked, [this] { serverListAsked(); });
  connect(this, registration.clicked, [this] { registerAsked(); });
  // Automatic login needs a stored account, so that box goes off together with this one. check()
  // keeps its handler quiet, and remember() runs just once.
  connect(this, part("rememberEmailBox").checkChanged, [this](bool on) {
    if (isFilling_) return;
    if (!on) check("autoLoginBox", false);
    remember(on);
  });
  // Turning this off stores the account again too, since isAutomatic is kept with it.
  connect(this, part("autoLoginBox").checkChanged, [this](bool on) {
    if (isFilling_) return;
    if (on) check("rememberEmailBox", true);
    if (part("rememberEmailBox").isChecked()) remember(true);
  });
  connect(this, part<ComboBox>("clientComboBox").optionChanged,
          [this](const std::string& version, const Value&) { showVersion(typedNumber(version)); });
}

void LoginWindow::destroy() {
  window_->destroy();
  Object::destroy();
}

void LoginWindow::listVersions() {
  std::set<int> installed;
  for (const auto& [name, isThere] : ClientAssets::getInstalledClientVersions())
    installed.insert(static_cast<int>(*toNumber(name)));
  const auto* assets = loaded<ClientAssets>();
  // hasNone is taken before the loop, which empties the set as it goes: with only 860 installed,
  // testing for emptiness later would let in every version after it.
  const bool canDownload = assets && assets->isEnabled(), hasNone = installed.empty();
  auto& versions = part<ComboBox>("clientComboBox");
  // erase() stands first in the condition so that it runs for every supported version. What
  // remains is installed but unsupported: with 860 and 9999 installed and only 860 supported, 9999
  // is left for the warning.
  for (int version : supportedClientVersions())
    if (installed.erase(version) || hasNone || (canDownload && version >= ClientAssets::kFirstVersion))
      versions.addOption(std::to_string(version));
  for (int version : installed) warning("{} recognized as an installed client, but not supported.", version);
}

void LoginWindow::show() {
  const LoginForm now = form();
  const RememberedAccount guest = guestAt(now.host, now.server.protocol);
  // Never offer the guest account where the player has his own: one Enter would overwrite the remembered one.
  if (now.account.empty() && !guest.name.empty() && !rememberedAccount(now.host)) fillIn(guest);
  // Read after the guest may have been filled in, so that the focus then goes to the password.
  const bool isUnknown = part("accountNameTextEdit").text().empty();
  showOnTop(*window_, &part(isUnknown ? "accountNameTextEdit" : "accountPasswordTextEdit"));
}

// Host and name lose the blanks around them, but the password stays exactly as typed, since blanks
// can belong to it. Without a selected version the protocol is 0.
LoginForm LoginWindow::form() const {
  const ComboBox::Option* version = part<ComboBox>("clientComboBox").currentOption();
  return {.host = std::string(trim(publicText(part("serverHostTextEdit")))),
          .server = {typedNumber(publicText(part("serverPortTextEdit"))), version ? typedNumber(version->text) : 0,
                     part("httpLoginBox").isChecked()},
          .account = std::string(trim(publicText(part("accountNameTextEdit")))),
          .password = part("accountPasswordTextEdit").text(),
          .isRemembered = part("rememberEmailBox").isChecked(),
          .isAutomatic = part("autoLoginBox").isChecked(),
          .stayLogged = part("stayLoggedBox").isChecked()};
}

void LoginWindow::setServer(const std::string& host, const ServerEntry& server) {
  part("serverHostTextEdit").setText(host);
  part("serverPortTextEdit").setText(server.port == 0 ? "" : std::to_string(server.port));
  part("httpLoginBox").setChecked(server.httpLogin);
  // One that is not installed is listed too, so that the login tells what is missing.
  auto& versions = part<ComboBox>("clientComboBox");
  const std::string version = std::to_string(server.protocol);
  if (!versions.isOption(version)) versions.addOption(version);
  versions.setCurrentOption(version);
  // Called here as well as by optionChanged, because the constructor comes through here before
  // that signal is connected.
  showVersion(server.protocol);

  // Without a remembered account the fields are emptied, so that the name and password for one
  // server do not stay behind for another.
  const auto remembered = rememberedAccount(host);
  fillIn(remembered.value_or(RememberedAccount()));
  check("rememberEmailBox", remembered.has_value());
}

// Relies on setChecked() emitting checkChanged before it returns. The flag is cleared rather than
// restored, so calls must not be nested.
void LoginWindow::check(const char* box, bool on) {
  isFilling_ = true;
  part(box).setChecked(on);
  isFilling_ = false;
}

void LoginWindow::fillIn(const RememberedAccount& account) {
  auto& name = part<TextEdit>("accountNameTextEdit");
  name.setText(account.name);
  name.moveCursorToEnd();
  setPassword(account.password);
  check("autoLoginBox", account.isAutomatic);
}

void LoginWindow::clearAccount() {
  part("accountNameTextEdit").setText("");
  part("accountPasswordTextEdit").setText("");
  part("accountNameTextEdit").focus();
  forgetLastAccount();
}

// Ticks the box through check(), so nothing is stored yet; that takes a call of remember().
void LoginWindow::setAccountName(const std::string& name) {
  auto& field = part<TextEdit>("accountNameTextEdit");
  field.setText(name);
  field.moveCursorToEnd();
  check("rememberEmailBox", !name.empty());
}

void LoginWindow::setPassword(const std::string& password) {
  // Masking comes before the text, so that the new password is not shown in the open.
  auto& field = part<TextEdit>("accountPasswordTextEdit");
  field.setPassword(true);  // a script may have switched masking off to read the password
  field.setText(password);
  field.moveCursorToEnd();
}

void LoginWindow::setServerInfo(const std::string& text) {
  part("serverInfoLabel").setText(text);
  part("serverInfoLabel").setVisible(!text.empty());
}

void LoginWindow::showVersion(int version) {
  const bool hasEmail = version > kLastWithAccountNames;
  const Wording& wording = hasEmail ? kWithEmail : kWithNames;
  window_->setText(hasEmail ? tr("Journey Onwards") : programName(version));
  part("emailLabel").setText(tr(wording.account));
  part("passwordLabel").setText(tr(wording.password));
  part("rememberEmailBox").setText(tr(wording.remember));
  offerStayingLogged(version);
}

void LoginWindow::offerStayingLogged(int version) {
  part("stayLoggedBox").setVisible(version >= kFirstToStayLogged && offersServers_);
}

// Turning the servers on does not bring back the box for staying logged in; showVersion() or
// offerStayingLogged() does that, as it depends on the version too.
void LoginWindow::offerServers(bool on) {
  offersServers_ = on;
  part("serverPanel").setVisible(on);
  for (const Ref<Widget>& row : window_->children()) row->setOn(!on);  // they have more room
  if (on) return;
  part("stayLoggedBox").setChecked(false);
  part("stayLoggedBox").hide();
}

void LoginWindow::remember(bool on) {
  const LoginForm now = form();
  // Without a name nothing is stored, though the box stays ticked.
  if (on && now.account.empty()) return;
  if (on) {
    rememberServer(now.host, now.server);
    saveServer(now.host, now.server);
    rememberAccount(now.host, {now.account, now.password, now.isAutomatic});
  } else {
    forgetAccount(now.host);
  }
  settings().save();
}

}  // namespace qn::client_entergame
