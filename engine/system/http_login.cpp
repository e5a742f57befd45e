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

/// None for what is no answer of a login service.
std::optional<HttpLoginAnswer> readAnswer(const std::string& body) {
  Value content;
  try {
    content = jsonDecode(objectTextIn(body).value_or(""));
  } catch (const std::exception&) {
    return std::nullopt;
  }
  const Record& reply = content.record();
  HttpLoginAnswer answer;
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
  return isRefusal || isSession ? std::optional(answer) : std::nullopt;
}

}  // namespace

int loginByHttp(const HttpLoginRequest& request, std::function<void(const HttpLoginAnswer&)> answer) {
  const std::string url =
      fmt::format("{}://{}:{}{}", request.isSecure ? "https" : "http", request.host, request.port, request.path);
  Record body{{"type", "login"}, {"account", request.account}, {"password", request.password}};
  if (!request.token.empty()) body.set("token", request.token);
  return Http::the().postWithin({kPatience, true, kLongestAnswer}, url, body, [answer](const HttpReply& reply) {
    // A refusal may come with any status. What cannot be read may hold the session's key: it is not quoted.
    if (const auto read = readAnswer(reply.content)) return answer(*read);
    if (!reply.error.empty()) info("The login service gives no answer: {}", reply.error);
    answer({.error = tr("The server's answer cannot be read."),
            .networkError = reply.errorCode,
            .code = HttpLoginAnswer::kUnreadable});
  });
}

}  // namespace qn
