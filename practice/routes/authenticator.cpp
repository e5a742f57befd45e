// Stands in for the authenticator of whoever owns the guarded account for practice.

#include "engine/base/clock.h"
#include "practice/routes.h"
#include "practice/tokens.h"

namespace qn::practice {
namespace {

class Authenticator : public Routes {
  void start() override {
    serve("/authenticator", [this](const Request&) { return Reply{token() + "\n", "text/plain"}; });
    offer("token", [this] { return token(); });
  }

  std::string token() {
    const Account* account = server().accounts().guarded();
    if (!account) throw std::runtime_error("the guarded account cannot be kept");
    return tokenAt(account->tokenSecret, unixTime());
  }
};

}  // namespace

ROUTES(authenticator, Authenticator)

}  // namespace qn::practice
