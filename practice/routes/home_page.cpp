// What a browser finds behind the client's links.

#include "practice/routes.h"

namespace qn::practice {
namespace {

constexpr const char* kPage =
    "<!doctype html><title>The practice world</title><h1>The practice world</h1>"
    "<p>It runs on this machine. Its account is ready, and nothing here costs money.";

class HomePage : public Routes {
  void start() override {
    serve("/", [](const Request&) { return Reply{kPage, "text/html"}; });
  }
};

}  // namespace

ROUTES(home_page, HomePage)

}  // namespace qn::practice
