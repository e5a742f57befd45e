/*
 * Sends requests to the account service as JSON and turns each outcome into a record or none, so
 * callers need only test the optional. Failures are logged here, not by them.
 */
#include "modules/client_entergame/account_service.h"

#include "engine/modules/application.h"
#include "engine/system/data.h"
#include "engine/system/http.h"
#include "modules/client_entergame/web_reply.h"

namespace qn::client_entergame {

namespace {

AccountReply read(const std::string& type, const std::string& body, const HttpError& error) {
  const auto fail = [&](const std::string& text) {
    warnOfReply(type, text);
    return std::nullopt;
  };
  if (error) return fail(type + ": " + *error);
  const auto text = objectTextIn(body);
  if (!text) return fail("ERROR: JSON not found in the response");
  try {
    // record() stays inside the try as well, so what it throws also becomes none.
    return jsonDecode(*text).record();
  } catch (const std::exception& failure) {
    return fail(std::string("[HTTP] JSON decode error: ") + failure.what());
  }
}

}  // namespace

void askAccountService(Object* owner, const std::string& type, Record fields,
                       std::function<void(const AccountReply&)> answer) {
  // Set last, so it replaces a field of the same name from the caller.
  fields.set("type", type);
  const auto take = [owner = Weak(owner), type, answer](const std::string& body, const HttpError& error) {
    // Asked when the answer arrives, not when the request is sent, since the owner may end in
    // between.
    if (owner) answer(read(type, body, error));
  };
  Http::the().post(Application::the().service("createAccount"), jsonEncode(fields), take, false);
}

}  // namespace qn::client_entergame
