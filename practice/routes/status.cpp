// What the login screen shows of the world, and the compendium's news.

#include "engine/base/clock.h"
#include "practice/routes.h"
#include "practice/routes/news.h"

namespace qn::practice {
namespace {

// Answers the login screen's questions at /status, choosing by the record's "type": players
// online, the calendar of events, the news or the day's boosted creatures. Events and boosts are
// worked out from the clock at each request and nothing is stored, so the calendar has past,
// present and coming feasts on whatever day the world runs. The news comes from newsDocument(),
// which is given this service's address for its links.
struct Feast {
  const char *name, *description, *light, *dark;
  int firstDay, lastDay;  // counted from today
  bool isSeasonal = false;
};
// Both days count: -3 to 4 is under way today, -1 to 0 ends today, 1 to 2 begins tomorrow, and 24
// to 37 lasts 14 days. Keep some on each side of today, so that every state of the calendar can be
// seen.
constexpr Feast kFeasts[] = {
    {"Harvest", "The fields around the town bear twice as much.", "#4f7a2f", "#34501f", -3, 4, true},
    {"Rat Hunt", "The town pays for every rat from its cellars.", "#9a4a2a", "#63301b", -1, 0},
    {"Fair", "Traders from afar put up their stalls at the well.", "#2f6a9c", "#204666", 1, 2},
    {"Wolves", "At full moon they come close to the walls.", "#6a54a8", "#45376d", 9, 11},
    {"Tourney", "Knights and paladins meet on the green.", "#96701e", "#624914", -12, -9},
    {"Lanterns", "For two weeks no street is dark.", "#a03c5a", "#68273b", 24, 37, true},
};

// Races, which take turns day by day.
constexpr int kCreatures[] = {3, 5, 16, 19, 21, 23, 31}, kBosses[] = {101, 102, 103, 104, 105, 106, 107, 108, 109, 110};

class Status : public Routes {
  void start() override {
    serveJson("/status", [this](const Record& request) -> Record {
      const std::string& type = request.get("type").text();
      if (type == "cacheinfo") return {{"playersonline", server().game().players().size()}};
      if (type == "eventschedule") return {{"lastupdatetimestamp", unixTime()}, {"eventlist", events()}};
      if (type == "news") return newsDocument(server(), address());
      if (type == "boostedcreature") return boosted();
      return {{"errorCode", 3}, {"errorMessage", "The practice world knows nothing of that."}};
    });
  }

  static List events() {
    const CalendarFields today = calendarFields(unixTime());
    // The sum may leave the month, as 30 + 4 = 34 or 2 - 12 = -10, and secondsOf() has to carry it
    // over. Noon keeps the date the same for a reader whose clock is some hours off.
    const auto noonIn = [&](int days) { return secondsOf({today.year, today.month, today.day + days, 12}); };
    List events;
    for (const Feast& feast : kFeasts)
      events.push_back(Record{{"name", feast.name},
                              {"description", feast.description},
                              {"startdate", noonIn(feast.firstDay)},
                              {"enddate", noonIn(feast.lastDay)},
                              {"colorlight", feast.light},
                              {"colordark", feast.dark},
                              {"isseasonal", feast.isSeasonal}});
    return events;
  }

  static Record boosted() {
    // Whole days since 1970, so the turn comes at midnight UTC. Day 20000 gives 20000 % 7 = 1,
    // race 5, and 20000 % 10 = 0, boss 101. With 7 and 10 entries, a pair comes back after 70
    // days.
    const auto day = static_cast<std::size_t>(unixTime() / 86400);
    return {{"creatureraceid", kCreatures[day % std::size(kCreatures)]},
            {"bossraceid", kBosses[day % std::size(kBosses)]}};
  }
};

}  // namespace

ROUTES(status, Status)

}  // namespace qn::practice
