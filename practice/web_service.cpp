#include "practice/web_service.h"

#include "engine/base/clock.h"
#include "engine/protocol/enum_names.h"
#include "engine/system/data.h"
#include "practice/server.h"

namespace qn::practice {

namespace {

constexpr std::size_t kMostSessions = 1000;
constexpr std::int64_t kPremiumSeconds = 365 * 86400;
constexpr const char* kHomePage =
    "<!doctype html><title>The practice world</title><h1>The practice world</h1>"
    "<p>It runs on this machine. Its account is ready, and nothing here costs money.";

Record refusal(const std::string& message) { return {{"errorCode", 3}, {"errorMessage", message}}; }

Record entryOf(const Character& character, bool isMain) {
  const Outfit& outfit = character.outfit;
  return {{"worldid", 0},
          {"name", character.name},
          {"level", character.level},
          {"vocation", enumName(character.vocation)},
          {"ismaincharacter", isMain},
          {"ishidden", false},
          {"dailyrewardstate", 0},
          {"outfitid", toValue(outfit.type)},
          {"headcolor", toValue(outfit.head)},
          {"torsocolor", toValue(outfit.body)},
          {"legscolor", toValue(outfit.legs)},
          {"detailcolor", toValue(outfit.feet)},
          {"addonsflags", toValue(outfit.addons)}};
}

}  // namespace

WebService::WebService(Server& server, int port)
    : server_(server), web_(port, [this](const WebServer::Request& request) { return answer(request); }) {}

WebServer::Reply WebService::answer(const WebServer::Request& request) {
  if (request.path == "/" && !request.isPost) return {kHomePage, "text/html"};
  if (request.path == "/") return {jsonEncode(logIn(jsonDecode(request.body).record()))};
  if (request.path == "/status") return {jsonEncode(status(jsonDecode(request.body).record()))};
  return {"There is no such page.", "text/plain", 404};
}

Record WebService::logIn(const Record& request) {
  if (!server_.conditions.loginError.empty()) return refusal(server_.conditions.loginError);
  const Account* account = server_.accounts().find(request.get("account").text(), request.get("password").text());
  if (!account) return refusal(kWrongPassword);

  const std::string key = base64Encode(randomBytes(24));
  sessions_.push_back({sha256(key), account->name});
  if (sessions_.size() > kMostSessions) sessions_.pop_front();

  Characters& known = server_.game().characters();
  known.read(account->characters);
  List characters;
  for (const std::string& name : account->characters)
    characters.push_back(entryOf(*known.named(name), characters.empty()));
  const Record world{{"id", 0},
                     {"name", kWorldName},
                     {"externaladdressprotected", kHost},
                     {"externalportprotected", server_.port()},
                     {"previewstate", 0},
                     {"pvptype", 0}};
  return {{"session", Record{{"sessionkey", key}, {"premiumuntil", unixTime() + kPremiumSeconds}}},
          {"worlds", List{world}},
          {"characters", std::move(characters)}};
}

Record WebService::status(const Record& request) const {
  if (request.get("type").text() != "cacheinfo") return refusal("The practice world knows nothing of that.");
  return {{"playersonline", server_.game().players().size()}};
}

const Account* WebService::accountOf(std::string_view sessionKey) const {
  const auto found = std::ranges::find(sessions_, sha256(sessionKey), &Session::keyHash);
  return found == sessions_.end() ? nullptr : server_.accounts().named(found->account);
}

}  // namespace qn::practice
