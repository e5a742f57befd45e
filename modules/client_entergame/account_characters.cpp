/*
 * Translates between the login service and the character list. charactersFrom() joins the
 * characters with their worlds and renames the fields by two tables, and loginServiceAt() splits a
 * host text into the parts of a request. The other functions stand alone and work on a server
 * entry, a finished list or a daily message.
 */
#include "modules/client_entergame/account_characters.h"

#include <cmath>

#include "engine/base/clock.h"
#include "engine/protocol/login.h"
#include "engine/protocol/numbers.h"

namespace qn::client_entergame {

namespace {

constexpr int kHttpPort = 80, kHttpsPort = 443, kProtocolPort = 7171;
constexpr int kFirstWithService = 1281;
constexpr double kSecondsOfDay = 86400;

/// Under which names the service tells what the list shows.
constexpr std::pair<const char*, const char*> kOfCharacter[] = {
    {"name", "name"},
    {"level", "level"},
    {"main", "ismaincharacter"},
    {"dailyreward", "dailyrewardstate"},
    {"hidden", "ishidden"},
    {"vocation", "vocation"},
    {"outfitid", "outfitid"},
    {"headcolor", "headcolor"},
    {"torsocolor", "torsocolor"},
    {"legscolor", "legscolor"},
    {"detailcolor", "detailcolor"},
    {"addonsflags", "addonsflags"},
};
constexpr std::pair<const char*, const char*> kOfWorld[] = {
    {"worldName", "name"},
    {"worldIp", "externaladdressprotected"},
    {"worldPort", "externalportprotected"},
    {"pvptype", "pvptype"},
};

/// Servers write numbers as texts, too.
bool isSame(const Value& a, const Value& b) { return a.asText() == b.asText(); }

// The first world with the same id wins. The result refers into the given list or to an empty
// static record, so a character without a world still gets its entry, and the list must outlive
// the result.
const Record& worldOf(const Record& character, const List& worlds) {
  static const Record none;
  for (const Value& world : worlds)
    if (isSame(world.record().get("id"), character.get("worldid"))) return world.record();
  return none;
}

}  // namespace

AccountCharacters charactersFrom(const HttpLoginAnswer& answer) {
  AccountCharacters result;
  for (const Value& given : answer.characters) {
    const Record &character = given.record(), &world = worldOf(character, answer.worlds);
    Record entry;
    for (const auto& [name, from] : kOfCharacter) entry.append(name, character.get(from));
    for (const auto& [name, from] : kOfWorld) entry.append(name, world.get(from));
    entry.append("previewState", isSame(world.get("previewstate"), 1) ? 1 : 0);
    result.characters.push_back(std::move(entry));
  }
  const double end = toNumber(answer.session.get("premiumuntil").asText()).value_or(0);
  // Part of a day counts as a whole one below: 90000 seconds left are 1.04 days and give 2. A
  // missing end counts as 0, which is long past, so the account is free.
  const double left = end - static_cast<double>(unixTime());
  result.account = {{"status", ""},
                    {"subStatus", toValue(left > 0 ? SubscriptionStatus::Premium : SubscriptionStatus::Free)},
                    {"premDays", roundToWhole(std::ceil(left / kSecondsOfDay))}};
  return result;
}

bool hasLoginService(const ServerEntry& server) {
  return server.protocol >= kFirstWithService && server.port != kProtocolPort;
}

HttpLoginRequest loginServiceAt(const std::string& host, int port, bool mayBePlain) {
  std::string_view rest = host;
  const bool isSecure = rest.starts_with("https://"), isPlain = rest.starts_with("http://");
  if (isSecure || isPlain) rest.remove_prefix(rest.find("//") + 2);

  HttpLoginRequest request;
  // The path is cut off before the colon is looked for, so a colon in the path is not taken for a
  // port.
  const std::size_t path = std::min(rest.find('/'), rest.size());
  if (path < rest.size()) request.path = rest.substr(path);
  rest = rest.substr(0, path);
  if (const std::size_t colon = rest.rfind(':'); colon != rest.npos) {
    // A port in the text replaces the given one. If it is no number from 1 to 65535, it stays in
    // the host.
    if (const auto own = toNumber(rest.substr(colon + 1)); own && *own >= 1 && *own <= 65535) {
      port = static_cast<int>(*own);
      rest = rest.substr(0, colon);
    }
  }
  request.host = rest;
  // Needs the final port, since 443 means a secure connection even after a plain scheme. Without a
  // scheme, mayBePlain decides for other ports. Port 0 stands for none given and becomes 443 or
  // 80.
  request.isSecure = isSecure || port == kHttpsPort || !(isPlain || mayBePlain);
  request.port = port ? port : request.isSecure ? kHttpsPort : kHttpPort;
  return request;
}

void markPreviews(List& characters) {
  for (Value& character : characters) {
    const Value state = character.record().get("previewState");
    if (state.isNone() || state == toValue(PreviewState::Default)) continue;
    Record& entry = character.changeRecord();
    // The state stays as it is, so a second call on the same list would add the word again.
    entry.set("worldName", entry.get("worldName").asText() + ", Preview");
  }
}

DailyMessage DailyMessage::parse(const std::string& sent) {
  // A number stands on the first line and the message after it: "17", a line break and "Hello"
  // give 17 and "Hello". Without a line break the whole text is the message, with 0.
  const std::size_t end = sent.find('\n');
  if (end == sent.npos) return {0, sent};
  return {static_cast<int>(toNumber(trim(sent.substr(0, end))).value_or(0)), sent.substr(end + 1)};
}

}  // namespace qn::client_entergame
