#include "engine/system/http_login.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "engine/base/translate.h"
#include "engine/system/data.h"
#include "engine/system/http.h"

namespace qn {

namespace {

constexpr int kPatience = 20;                        // seconds, for the whole login
constexpr std::uint64_t kLongestAnswer = 256 << 10;  // hundreds of characters and worlds, decoded within a frame

/// Gives why it is no answer of a login service, or none when it is one. What cannot be read may hold the session's
/// key: it is not quoted.
const char* readAnswer(const std::string& body, HttpLoginAnswer& answer) {
  Value content;
  try {
    content = jsonDecode(objectTextIn(body).value_or(""));
  } catch (const std::exception&) {
    return "it holds no JSON object";
  }
  const Record& reply = content.record();
  answer.code = static_cast<int>(reply.get("errorCode").whole());
  answer.error = reply.get("errorMessage").text();
  answer.session = reply.get("session").record();
  answer.worlds = reply.get("worlds").list();
  answer.characters = reply.get("characters").list();
  for (List* entries : {&answer.worlds, &answer.characters})
    if (entries->size() > HttpLoginAnswer::kMostEntries) entries->resize(HttpLoginAnswer::kMostEntries);
  const bool isRefusal = !answer.error.empty() || answer.code == HttpLoginAnswer::kTokenWanted;
  const bool isSession =
      answer.code == 0 && !answer.session.get("sessionkey").text().empty() && reply.get("characters").isTrue();
  return isRefusal || isSession ? nullptr : "it has neither \"errorMessage\" nor a \"sessionkey\" and \"characters\"";
}

}  // namespace

int loginByHttp(const HttpLoginRequest& request, std::function<void(const HttpLoginAnswer&)> answer) {
  const std::string url =
      fmt::format("{}://{}:{}{}", request.isSecure ? "https" : "http", request.host, request.port, request.path);
  Record body{{"type", "login"}, {"account", request.account}, {"password", request.password}};
  if (!request.token.empty()) body.set("token", request.token);
  return Http::the().postWithin({kPatience, true, kLongestAnswer}, url, body, [answer](const HttpReply& reply) {
    HttpLoginAnswer read;
    const char* fault = readAnswer(reply.content, read);
    if (!fault) return answer(read);  // a refusal may come with any status
    if (reply.error.empty())
      error("The login service's answer cannot be read: {}", fault);
    else
      info("The login service gives no answer: {}", reply.error);
    answer({.error = tr("The server's answer cannot be read."),
            .networkError = reply.errorCode,
            .code = HttpLoginAnswer::kUnreadable});
  });
}

}  // namespace qn
