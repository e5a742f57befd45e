/*
 * Joins the saved servers with the built-in ones and shows them as rows to choose, add or remove.
 * getServers makes the joined list anew whenever it is asked; load turns it into rows, and select
 * and add look servers up in it rather than in the rows. Changes go to the saved servers first and
 * reach the window through load. The window itself is built by the first call of list, so code
 * that needs ui() has to go through list or ask hasUi before.
 */
#include "modules/client_serverlist/server_list.h"

#include "engine/base/translate.h"
#include "engine/base/translation_marker.h"
#include "engine/script/script_host.h"
#include "engine/system/settings.h"
#include "engine/toolkit/library/scroll_area.h"
#include "engine/toolkit/library/window_widget.h"
#include "modules/client_entergame/enter_game.h"
#include "modules/client_entergame/saved_servers.h"

namespace qn {

using namespace client_entergame;
using client_serverlist::AddServer;

namespace {

/// An entry without these only remembers an account.
bool isListed(const Record& server) { return server.has("port") && server.has("protocol"); }

}  // namespace

Class& ServerList::type() {
  using Self = ServerList;
  using Text = const std::string&;
  static Class c = Class::of<Self>("ServerList", Controller::type())
                       .operation("show", &Self::show)
                       .operation("hide", &Self::hide)
                       .operation("load", &Self::load)
                       .operation("select", &Self::select)
                       .operation("remove", &Self::remove)
                       .operation("getServers", &Self::getServers)
                       .operation("destroy", [](Self& self) { self.destroyUi(); })
                       .operation("save", [](Self&) { settings().save(); })
                       .operation("tryToAdd",
                                  [](Self& self, const Value& host, const Value& port, const Value& protocol,
                                     const Value& httpLogin, const Value& isSaved) {
                                    return self.add(host, port, protocol, httpLogin.flag(), isSaved.isTrue());
                                  })
                       .operation("setServerAccount",
                                  [](Self&, Text host, Text account) {
                                    changeServer(host, {{"account", encryptedName(account)}});
                                  })
                       .operation("setServerPassword",
                                  [](Self&, Text host, Text password) {
                                    changeServer(host, {{"password", encryptedPassword(password)}});
                                  })
                       .operation("setServerAutologin",
                                  [](Self&, Text host, const Value& on) {
                                    changeServer(host, {{"autologin", on.flag()}});
                                  })
                       .operation("getServerAutologin", [](Self&, Text host) {
                         return Config::asFlag(savedServers().get(host).record().get("autologin"));
                       });
  return c;
}

MODULE(client_serverlist, ServerList, 510)

void ServerList::onInit() {
  dialog_ = make<AddServer>([this](const std::string& host, const std::string& port, const std::string& protocol) {
    return add(host, port, protocol, false);
  });
  if (auto* login = loaded<EnterGame>()) connect(this, login->serverListAsked, [this] { show(); });
  // It gives two results, which only a script can.
  constexpr const char* kAdd = "local refusal = ServerList.tryToAdd(...) return not refusal, refusal";
  // The script turns the single result of tryToAdd round: no reason gives true and nothing, a
  // reason gives false and the reason. It looks up the global ServerList only when it runs, so
  // that may be set after compiling.
  setField("add", ScriptHost::the().compile(kAdd, folder() + "/add").function);
  ScriptHost::the().setGlobal("ServerList", this);
  ScriptHost::the().setGlobal("AddServer", dialog_.get());
}

void ServerList::onTerminate() {
  for (const char* name : {"ServerList", "AddServer"}) ScriptHost::the().setGlobal(name, {});
  if (dialog_) dialog_->destroy();
}

Widget& ServerList::list() {
  // Later calls end here. The handlers below are therefore connected once for each window, not at
  // each show.
  if (hasUi()) return ui().find("serverList");
  auto& window = static_cast<WindowWidget&>(loadUi("serverlist"));
  Widget& rows = window.find("serverList");
  connect(this, window.enterPressed, [this] { select(); });
  connect(this, window.escapePressed, [this] { hide(); });
  connect(this, window.find("buttonSelect").clicked, [this] { select(); });
  connect(this, window.find("buttonClose").clicked, [this] { hide(); });
  connect(this, window.find("buttonAdd").clicked, [this] { dialog_->show(); });
  bindKeyPress(
      "Up", [&rows] { rows.focusPreviousChild(FocusReason::Keyboard); }, &window);
  bindKeyPress(
      "Down", [&rows] { rows.focusNextChild(FocusReason::Keyboard); }, &window);
  return rows;
}

void ServerList::show() {
  if (session().isOnline()) return;
  // This comes before ui() is used, because load builds the window through list when there is none
  // yet.
  load();
  showOnTop(ui(), &list());
}

void ServerList::hide() {
  dialog_->hide();
  if (hasUi()) ui().hide();
}

Record ServerList::getServers() const {
  Record servers = savedServers();
  for (const auto& [host, builtIn] : Application::the().servers()) {
    // A saved entry that only remembers an account is filled up with the built-in port, protocol
    // and login kind, and keeps its account. One that has its own port and protocol is left as it
    // is, so the player's values win over the built-in ones.
    Record server = servers.get(host).record();
    if (isListed(server) || removed_.contains(host)) continue;
    server.set("port", builtIn.port);
    server.set("protocol", builtIn.protocol);
    server.set("httpLogin", builtIn.httpLogin);
    servers.set(host, server);
  }
  return servers;
}

void ServerList::load() {
  Widget& rows = list();
  // Read before the rows are destroyed, since the focus goes with them. Without a focused row, the
  // host in the settings is the one to choose.
  const std::string chosen = rows.focusedChild() ? rows.focusedChild()->id() : settings().value("host").text();
  rows.destroyChildren();
  const Record servers = getServers();
  // The map puts the rows in the order of their host names.
  for (const auto& [host, server] : std::map<std::string, Value>(servers.begin(), servers.end()))
    if (!host.empty() && isListed(server.record())) addRow(host, server.record());
  if (Widget* row = rows.childById(chosen)) rows.focusChild(row, FocusReason::Keyboard);
}

void ServerList::addRow(const std::string& host, const Record& server) {
  const Ref<Widget> row = Widget::createNeeded("ServerWidget", &list());
  row->find("details").setText(host + ":" + server.get("port").asText());
  row->find("protocol").setText(server.get("protocol").asText());
  row->setId(host);
  connect(row.get(), row->doubleClicked, [this, row = row.get()](Point at) {
    // A double click on the remove button is not taken as a choice of the server.
    if (row->find("remove").containsPoint(at)) return false;
    select();
    return true;
  });
  connect(row.get(), row->find("remove").clicked, [this, row = row.get()] { remove(*row); });
}

std::optional<std::string> ServerList::add(const Value& host, const Value& port, const Value& protocol, bool httpLogin,
                                           bool isSaved) {
  if (host.isNone() || port.isNone() || protocol.isNone()) return N_("Failed to load settings");
  const std::string name(trim(host.asText()));
  // Only a listed server counts as a duplicate. A host that merely has an account remembered can
  // still be added, and so can a built-in one that was removed before: its saved port and protocol
  // then list it although removed_ still holds it.
  if (!isSaved && isListed(getServers().get(name).record())) return N_("Server already exists");
  if (name.empty() || port.asText().empty()) return N_("Required fields are missing");
  if (isSaved) {
    // The old row goes first, so that a host does not get two rows with the same id. Nothing is
    // saved on this path.
    if (Widget* row = list().childById(name)) row->destroy();
    addRow(name, {{"port", port}, {"protocol", protocol}});
    return std::nullopt;
  }
  changeServer(name, {{"port", port}, {"protocol", protocol}, {"httpLogin", httpLogin}});
  // Only a missing key gets the empty text, so an account or password that is already remembered
  // for this host stays.
  for (const char* key : {"account", "password"})
    if (!savedServers().get(name).record().has(key)) changeServer(name, {{key, ""}});
  // The rows are rebuilt first, because the new server has no row to focus until then.
  load();
  list().focusChild(list().childById(name), FocusReason::Keyboard);
  return std::nullopt;
}

void ServerList::select() {
  const Widget* row = list().focusedChild();
  auto* login = loaded<EnterGame>();
  if (!row || !login) return;
  // Looked up again by the row's id, since the row shows port and protocol but not the kind of
  // login. A server that is no longer listed is not passed on.
  const Record server = getServers().get(row->id()).record();
  if (!isListed(server)) return;
  hide();
  login->setServer(row->id(), {typedNumber(server.get("port")), typedNumber(server.get("protocol")),
                               Config::asFlag(server.get("httpLogin"))});
  login->show();
}

void ServerList::remove(Widget& row) {
  // One question at a time: a second click does nothing while the first box is there.
  if (question_) return;
  // The host is copied into the handler because the row may be gone when the answer comes; load
  // destroys all rows.
  question_ = &confirm(tr("Remove"), tr("Remove %s?", row.id()), [this, host = row.id()] {
    removeServer(host);
    // Deleting the saved entry is not enough for a built-in server, which getServers would add
    // again. This set holds it back for as long as this module lives.
    removed_.insert(host);
    load();
  });
}

}  // namespace qn
