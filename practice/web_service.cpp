/*
 * Answers the web requests of a practice server: the login itself, and whatever paths its Routes
 * have registered. Each request is noted, then routed, and the reply is spoilt or delayed where
 * the server's conditions name a part of its path. A login checks the account and leaves a session
 * behind, by which accountOf() later finds the account again from the key that the client shows.
 * Notes and sessions are both bounded, and the oldest go first.
 */
#include "practice/web_service.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/system/data.h"
#include "engine/system/http_login.h"
#include "practice/home_world.h"
#include "practice/routes.h"
#include "practice/tokens.h"
#include "rules/vocations.h"

namespace qn::practice {

namespace {

// Beyond the first number, the oldest session is forgotten and its key no longer finds an account.
constexpr std::size_t kMostSessions = 1000, kMostRemembered = 1000;

Record refusal(const std::string& message) { return {{"errorCode", 3}, {"errorMessage", message}}; }

std::string vocationNameOf(Vocation vocation) {
  const ServerVocation promoted = translateVocation(vocation);
  // The translation is taken as the promoted form and led back to its base for the vocations below
  // EliteKnight. This relies on the promoted ones standing from there on in the enum.
  return std::string(serverVocationName(vocation >= Vocation::EliteKnight ? promoted : baseVocation(promoted)));
}

// world is the place in the list of worlds that goes out in the same answer, not a number known
// elsewhere.
Record entryOf(const Character& character, std::size_t world, bool isMain) {
  const Outfit& outfit = character.outfit;
  return {{"worldid", world},
          {"name", character.name},
          {"level", character.level},
          {"vocation", vocationNameOf(character.vocation)},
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

void Routes::serveJson(std::string path, std::function<Value(const Record&)> handler) {
  // The handler sees only the decoded body, not the path. What it throws passes through to the web
  // server, which answers 400.
  serve(std::move(path), [handler = std::move(handler)](const Request& request) {
    return Reply{jsonEncode(handler(jsonDecode(request.body).record()))};
  });
}

WebService::WebService(Server& server, int port)
    : server_(server),
      matters_(makeAllRoutes()),
      web_(port, [this](const WebServer::Request& request) { return answer(request); }) {
  for (const Ref<Routes>& matter : matters_) {
    // Set before start(), so that the routes can reach the service from there.
    matter->service_ = this;
    matter->start();
  }
  // Gives a copy of the remembered paths, oldest first, at the time of the call.
  server_.topics().offer("webRequests", toCallable([this] { return std::vector(asked_.begin(), asked_.end()); }));
}

WebService::~WebService() {
  for (const Ref<Routes>& matter : matters_) matter->destroy();
}

WebServer::Reply WebService::answer(const WebServer::Request& request) {
  asked_.push_back(request.path);
  if (asked_.size() > kMostRemembered) asked_.pop_front();

  const WebConditions& conditions = server_.conditions.web;
  // Every path contains the empty string, so a condition left empty has to be ruled out, or it
  // would meet all requests.
  const auto meets = [&](const std::string& part) { return !part.empty() && request.path.find(part) != part.npos; };
  // A missing page is not routed at all, so its request has no effect. Under the other conditions
  // it is handled first: a login that ends in a hang-up has still made its session.
  WebServer::Reply reply = meets(conditions.missing) ? WebServer::notFound() : route(request);
  // Flips the lowest bit of the middle byte, so the length stays right: in a body of 10 bytes, a
  // "0" at index 5 becomes "1".
  if (meets(conditions.damaged) && !reply.body.empty()) reply.body[reply.body.size() / 2] ^= 1;
  if (meets(conditions.noisy)) reply.body = "Warning: the service is tired\n" + reply.body + "\n<!-- 3 ms -->";
  if (meets(conditions.slow)) reply.delay = conditions.delay;
  reply.hangsUp = meets(conditions.down);
  return reply;
}

WebServer::Reply WebService::route(const WebServer::Request& request) {
  // Only the part before the "?" chooses the handler, which still gets the whole path.
  const std::string_view path = split(request.path, '?').front();
  if (path == "/" && request.isPost) return {jsonEncode(logIn(jsonDecode(request.body).record()))};
  for (const auto& [served, handler] : routes_)
    if (served.ends_with('*') ? path.starts_with(served.substr(0, served.size() - 1)) : path == served)
      return handler(request);
  return WebServer::notFound();
}

// Each check answers at once when it fails, so a session is made only for a login that passes them
// all.
Record WebService::logIn(const Record& request) {
  if (!server_.conditions.loginError.empty()) return refusal(server_.conditions.loginError);
  // Called before the password is checked, so a wrong one brings it about too.
  if (equalsIgnoringCase(request.get("account").text(), kGuardedAccount)) server_.accounts().guarded();
  const Account* account = server_.accounts().find(request.get("account").text(), request.get("password").text());
  if (!account) return refusal(kWrongPassword);
  // Asked only of accounts with a secret, and only after the right password. Its own error code
  // lets the client tell this from a wrong password.
  if (!account->tokenSecret.empty() && !isValidToken(request.get("token").text(), account->tokenSecret, unixTime()))
    return {{"errorCode", HttpLoginAnswer::kTokenWanted}, {"errorMessage", "This account needs a valid token."}};

  // 24 bytes make 32 characters of base64 without padding. The sessions keep only the hash; the
  // key itself goes out in the answer.
  const std::string key = base64Encode(randomBytes(24));
  sessions_.push_back({sha256(key), account->name});
  if (sessions_.size() > kMostSessions) sessions_.pop_front();

  List characters, worlds;
  for (const Character* character : server_.charactersOf(*account)) {
    const std::string home = homeWorldOf(*character);
    const auto isHis = [&](const Value& world) { return world.record().get("name") == Value(home); };
    // A world not listed yet gives the end of the list, which is just the number that it gets when
    // added. Characters at home in A, B and A get the worlds 0, 1 and 0.
    const auto number = static_cast<std::size_t>(std::ranges::find_if(worlds, isHis) - worlds.begin());
    if (number == worlds.size())
      worlds.push_back(Record{{"id", number},
                              {"name", home},
                              {"externaladdressprotected", kHost},
                              {"externalportprotected", server_.port()},
                              {"previewstate", 0},
                              {"pvptype", 0}});
    // The list is empty only for the first character, which makes him the main one.
    characters.push_back(entryOf(*character, number, characters.empty()));
  }
  return {{"session", Record{{"sessionkey", key}, {"premiumuntil", server_.premiumUntil(*account)}}},
          {"worlds", std::move(worlds)},
          {"characters", std::move(characters)}};
}

// Null for a key that is unknown or forgotten. The session holds just a name, so the account is
// looked up afresh each time.
const Account* WebService::accountOf(std::string_view sessionKey) const {
  const auto found = std::ranges::find(sessions_, sha256(sessionKey), &Session::keyHash);
  return found == sessions_.end() ? nullptr : server_.accounts().named(found->account);
}

}  // namespace qn::practice
