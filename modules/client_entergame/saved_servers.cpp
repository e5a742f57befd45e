#include "modules/client_entergame/saved_servers.h"

#include "engine/system/settings.h"
#include "engine/system/system.h"

namespace qn::client_entergame {

namespace {

constexpr const char* kServers = "ServerList";
constexpr std::string_view kPasswordMark = "password\n";  // no field of one line can hold it

/// The last account, when another server has the same: two clients may have changed it and the last host.
bool isLastAccountOfAnother(const std::string& host) {
  const Value& last = settings().value("account");
  return std::ranges::any_of(savedServers(), [&](const Record::Entry& server) {
    return server.first != host && server.second.record().get("account") == last;
  });
}

std::string plainText(const Value& stored) {
  return stored.text().empty() ? "" : SystemServices::the().decryptCredential(stored.text()).value_or("");
}

}  // namespace

const Record& savedServers() { return settings().node(kServers); }

int typedNumber(const Value& text) {
  return static_cast<int>(std::clamp(toNumber(trim(text.asText())).value_or(0), 0.0, double{INT32_MAX}));
}

std::string encryptedName(const std::string& name) { return SystemServices::the().encryptCredential(name); }

std::string encryptedPassword(const std::string& password) {
  return SystemServices::the().encryptCredential(std::string(kPasswordMark) + password);
}

std::string decryptedName(const Value& stored) {
  const std::string text = plainText(stored);
  return text.starts_with(kPasswordMark) ? "" : text;
}

std::string decryptedPassword(const Value& stored) {
  const std::string text = plainText(stored);
  return text.starts_with(kPasswordMark) ? text.substr(kPasswordMark.size()) : text;
}

void changeServer(const std::string& host, const Record& fields) {
  Record server = savedServers().get(host).record();
  for (const auto& [name, value] : fields) server.set(name, value);
  settings().merge(kServers, {{host, server}});
}

void removeServer(const std::string& host) {
  if (settings().value("host").text() == host) forgetLastAccount();
  Record servers = savedServers();
  if (servers.remove(host)) settings().set(kServers, servers);
}

void rememberServer(const std::string& host, const ServerEntry& server) {
  settings().mergeFromDisk();  // another client may have logged in elsewhere, and these belong together
  if (settings().value("host").text() != host) forgetLastAccount();
  settings().set("host", host);
  settings().set("host-chosen", Application::the().servers().size() != 1);
  settings().set("port", server.port);
  settings().set("client-version", server.protocol);
  settings().set("httpLogin", server.httpLogin);
  settings().save();  // at once, or what another client remembers meanwhile would mix with it
}

void saveServer(const std::string& host, const ServerEntry& server) {
  changeServer(host, {{"port", server.port}, {"protocol", server.protocol}, {"httpLogin", server.httpLogin}});
}

std::optional<RememberedAccount> rememberedAccount(const std::string& host) {
  const Record server = savedServers().get(host).record();
  RememberedAccount account{decryptedName(server.get("account")), decryptedPassword(server.get("password")),
                            Config::asFlag(server.get("autologin"))};
  // These belong to the last host, and must not be sent to another.
  if (const std::string last = decryptedName(settings().value("account"));
      !last.empty() && account.name.empty() && settings().value("host").text() == host && !isLastAccountOfAnother(host))
    account = {last, decryptedPassword(settings().value("password"))};
  if (account.name.empty()) return std::nullopt;
  return account;
}

void rememberAccount(const std::string& host, const RememberedAccount& account) {
  const Record fields{{"account", encryptedName(account.name)},
                      {"password", encryptedPassword(account.password)},
                      {"autologin", account.isAutomatic}};
  changeServer(host, fields);
  for (const auto& [key, value] : fields) settings().set(key, value);
}

void forgetLastAccount() {
  for (const char* key : {"account", "password"}) settings().remove(key);
}

void forgetAccount(const std::string& host) {
  forgetLastAccount();
  if (!savedServers().has(host)) return;
  changeServer(host, {{"account", ""}, {"password", ""}, {"autologin", false}});
}

}  // namespace qn::client_entergame
