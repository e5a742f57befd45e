#include "engine/system/http_login.h"

#include <fmt/format.h>

#include "engine/system/http.h"

namespace qn {

namespace {

HttpLoginAnswer read(const Value& content) {
  const Record& reply = content.record();
  HttpLoginAnswer answer;
  answer.code = static_cast<int>(reply.get("errorCode").whole());
  answer.error = reply.get("errorMessage").text();
  answer.session = reply.get("session").record();
  answer.worlds = reply.get("worlds").list();
  answer.characters = reply.get("characters").list();
  if (answer.error.empty() && (answer.code != 0 || answer.session.get("sessionkey").text().empty()))
    answer.error = "The login service gave no session.";
  return answer;
}

}  // namespace

int loginByHttp(const HttpLoginRequest& request, std::function<void(const HttpLoginAnswer&)> answer) {
  const std::string url =
      fmt::format("{}://{}:{}{}", request.isSecure ? "https" : "http", request.host, request.port, request.path);
  Record body{{"type", "login"}, {"account", request.account}, {"password", request.password}};
  if (!request.token.empty()) body.set("token", request.token);
  return Http::the().postJSON(url, body, [answer](const Value& content, const HttpError& error) {
    // What could not be read may hold the session's key: it is not quoted.
    if (error && error->starts_with("JSON"))
      answer({.error = "The login service gave no sensible answer."});
    else
      answer(error ? HttpLoginAnswer{.error = *error} : read(content));
  });
}

}  // namespace qn
