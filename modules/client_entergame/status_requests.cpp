#include "modules/client_entergame/status_requests.h"

#include "engine/modules/application.h"
#include "engine/system/data.h"
#include "engine/system/http.h"
#include "modules/client_bottommenu/bottom_menu.h"
#include "modules/client_entergame/web_reply.h"
#include "modules/client_topmenu/top_menu.h"

namespace qn::client_entergame {

namespace {

void showFigures(const Record& reply) {
  static constexpr std::pair<const char*, void (TopMenu::*)(const std::string&)> kFigures[] = {
      {"playersonline", &TopMenu::setPlayersOnline},
      {"discord_online", &TopMenu::setDiscordStreams},
      {"gamingyoutubestreams", &TopMenu::setYoutubeStreams},
      {"gamingyoutubeviewer", &TopMenu::setYoutubeViewers},
      {"youtube_link", &TopMenu::setLinkYoutube},
      {"discord_link", &TopMenu::setLinkDiscord}};
  auto* bar = loaded<TopMenu>();
  if (!bar) return;
  for (const auto& [name, show] : kFigures)
    if (const Value& figure = reply.get(name); figure.isNumber() || figure.isText()) (bar->*show)(figure.asText());
}

void showEvents(const Record& reply) {
  auto* bar = loaded<BottomMenu>();
  if (!bar) return;
  bar->setEventsSchedulerTimestamp(reply.get("lastupdatetimestamp"));
  bar->setEventsSchedulerCalender(reply.get("eventlist"));
}

void showBoosted(const Record& reply) {
  if (auto* bar = loaded<BottomMenu>()) bar->setBoostedCreatureAndBoss(reply);
}

struct Request {
  const char *type, *unanswered;
  void (*show)(const Record&);
  std::optional<Record> reply = {};  // the last good one; it outlives the module
};

/// In the order of Status.
Request requests[] = {
    {"cacheinfo", "Bad Request. Game_entergame postCacheInfo1", showFigures},
    {"eventschedule", "Bad Request.Game_entergame postEventScheduler1", showEvents},
    {"boostedcreature", "Bad Request.Game_entergame postShowCreatureBoost1", showBoosted},
};

void take(Request& request, const std::string& body) {
  const auto text = objectTextIn(body);
  if (!text) return warnOfReply(request.type, "Invalid JSON response format");
  Record reply;
  try {
    reply = jsonDecode(*text).record();
  } catch (const std::exception&) {
    return warnOfReply(request.type, "Failed to parse JSON response");
  }
  if (const Value& message = reply.get("errorMessage"); message.isTrue()) {
    const Value& code = reply.get("errorCode");
    return warnOfReply(request.type, message.asText() + (code.isTrue() ? " (code " + code.asText() + ")" : ""));
  }
  request.reply = reply;
  request.show(reply);
}

}  // namespace

void askForStatus(Status status) {
  const std::string address = Application::the().service("status");
  if (address.empty()) return;
  Request& request = requests[static_cast<int>(status)];
  const auto answer = [&request](const std::string& body, const HttpError& error) {
    error ? warnOfReply(request.type, request.unanswered) : take(request, body);
  };
  Http::the().post(address, jsonEncode(Record{{"type", request.type}}), answer, false);
}

void showKnownStatus() {
  for (const Request& request : requests)
    if (request.reply) request.show(*request.reply);
}

}  // namespace qn::client_entergame
