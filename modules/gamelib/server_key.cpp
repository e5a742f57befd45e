#include "modules/gamelib/server_key.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/game/session.h"
#include "engine/modules/application.h"
#include "engine/system/system.h"
#include "modules/corelib/login_state.h"

namespace qn {

namespace {

constexpr int kLastOfOneSystem = 760;  // up to this version clients name only one system

std::optional<RsaKey> present;

std::string distributed(const char* name) { return Application::the().setting("keys", name); }

bool isOfficial(const std::string& host) {
  const std::string domains = distributed("officialDomains");
  return std::ranges::any_of(words(domains),
                             [&](std::string_view domain) { return host.ends_with("." + std::string(domain)); });
}

}  // namespace

bool setServerKey(const std::string& modulus, const std::string& exponent) {
  const auto key = RsaKey::ofPublic(modulus, exponent);
  if (!key) return false;
  present = key;
  session().setServerKey(*key);
  loginState().currentRsa = modulus;
  return true;
}

const std::optional<RsaKey>& serverKey() { return present; }

std::string officialServersKey() { return distributed("official"); }
std::string openServersKey() { return distributed("open"); }

bool isOfficialServer() {
  const std::string official = officialServersKey();
  return !official.empty() && loginState().currentRsa == official;
}

void chooseServerKey(const std::string& host) {
  const std::string& current = loginState().currentRsa;
  const bool wasOfficial = isOfficialServer();
  if (!current.empty() && !wasOfficial && current != openServersKey()) return;

  if (isOfficial(host)) {
    const bool isWindows = SystemServices::the().name() == "windows";
    session().setCustomSystemId(static_cast<int>(isWindows ? OsType::Windows : OsType::Linux));
  } else if (wasOfficial) {
    session().setCustomSystemId(-1);
  }
  const std::string key = isOfficial(host) ? officialServersKey() : openServersKey();
  if (key.empty())
    error("The distribution names no key for {}.", host);
  else if (!setServerKey(key))
    error("The distribution's key for {} must be in decimal digits, not in hex.", host);
  if (session().clientVersion() <= kLastOfOneSystem) session().setCustomSystemId(static_cast<int>(OsType::Windows));
}

}  // namespace qn
