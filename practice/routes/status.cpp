// What the login screen shows of the world.

#include "practice/routes.h"

namespace qn::practice {
namespace {

class Status : public Routes {
  void start() override {
    serveJson("/status", [this](const Record& request) -> Record {
      if (request.get("type").text() != "cacheinfo")
        return {{"errorCode", 3}, {"errorMessage", "The practice world knows nothing of that."}};
      return {{"playersonline", server().game().players().size()}};
    });
  }
};

}  // namespace

ROUTES(status, Status)

}  // namespace qn::practice
