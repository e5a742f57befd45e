#include "engine/game/session.h"
#include "engine/protocol/login.h"
#include "engine/script/script_host.h"
#include "modules/corelib/login_state.h"
#include "modules/gamelib/client_versions.h"
#include "modules/gamelib/players.h"
#include "modules/gamelib/published.h"
#include "modules/gamelib/server_key.h"

namespace qn::gamelib {

void publishSessionQueries(ScriptHost& host) {
  host.setGlobal("DOVRAIN_RSA", officialServersKey());
  host.setGlobal("QNSERV_RSA", openServersKey());

  const auto operation = [](const char* name, auto function) { session().setField(name, toCallable(function)); };
  operation("getRsa", [] { return loginState().currentRsa.empty() ? Value() : Value(loginState().currentRsa); });
  operation("setRsa", [](std::string modulus, std::optional<std::string> exponent) {
    if (!(exponent ? setServerKey(modulus, *exponent) : setServerKey(modulus)))
      throw std::runtime_error("this is no key: modulus and exponent are decimal digits");
  });
  operation("chooseRsa", chooseServerKey);
  operation("isOfficialQuend", isOfficialServer);
  operation("getSupportedClients",
            [] { return std::vector(supportedClientVersions().begin(), supportedClientVersions().end()); });
  operation("getClientProtocolVersion", protocolVersionOf);
  operation("closeContainerByItemId", [](std::optional<std::uint16_t> itemId, std::optional<int> tier) {
    return itemId && closeContainersOf(*itemId, tier);
  });
}

}  // namespace qn::gamelib
