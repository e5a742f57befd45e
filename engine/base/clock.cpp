/*
 * Keeps one steady clock for the program, which can be held and pushed forward, and turns wall
 * time into calendar fields and text. Fresh readings come from the steady clock plus an offset, or
 * from a fixed time while someone holds it. clockMillis stores a reading as the time of the turn
 * and repeats it until advanceClock or releaseClock changes it.
 */
#include "engine/base/clock.h"

#include <chrono>
#include <ctime>

#include "engine/base/held_clock.h"
#include "engine/base/text.h"

namespace qn {

namespace {
/// The clock starts a day ahead, so that a time of 0 means "long ago" to whoever waits for minutes or hours.
constexpr std::int64_t kAhead = 24 * 3600 * 1'000'000LL;
// 0 means that no reading is stored, and the next clockMillis takes one.
std::int64_t turnStart = 0;

int holders = 0;
std::int64_t heldAt = 0;     // the time while it is held
std::int64_t skipped = 0;    // offset from the real clock while it is not held
std::int64_t wallMoved = 0;  // by tests

/// Follows a change of the system's time zone, which localtime_r alone need not do.
bool toLocalTime(std::time_t time, std::tm& fields) {
  tzset();
  return localtime_r(&time, &fields);
}
}  // namespace

std::int64_t realMicros() {
  using namespace std::chrono;
  static const auto start = steady_clock::now();
  return kAhead + duration_cast<microseconds>(steady_clock::now() - start).count();
}

std::int64_t freshMicros() { return holders ? heldAt : realMicros() + skipped; }

HeldClock::HeldClock() {
  // Moves on to the next millisecond: 5,000,300 becomes 5,001,000, and so does a whole 5,000,000.
  // A nested holder keeps the time that is already held.
  if (!holders) heldAt = (freshMicros() / 1000 + 1) * 1000;  // so that timers are due on whole milliseconds
  ++holders;
  releaseClock();
}

HeldClock::~HeldClock() {
  // The clock goes on from the held time instead of jumping to the real one: held at 9 s with the
  // real clock at 5 s, the offset becomes 4 s.
  if (--holders == 0) skipped = heldAt - realMicros();
}

bool HeldClock::isHeld() { return holders > 0; }

void HeldClock::skip(std::int64_t micros) {
  heldAt += micros;
  releaseClock();
}

void HeldClock::moveWallClock(std::int64_t seconds) { wallMoved += seconds * 1'000'000; }

void advanceClock() { turnStart = freshMicros(); }
void releaseClock() { turnStart = 0; }

std::int64_t clockMillis() {
  if (!turnStart) advanceClock();
  return turnStart / 1000;
}

std::int64_t unixTime() {
  using namespace std::chrono;
  const std::int64_t now = duration_cast<microseconds>(system_clock::now().time_since_epoch()).count();
  // Wall time shifts with the clock above, so that time skipped there passes here as well.
  return (now + wallMoved + (holders ? heldAt - realMicros() : skipped)) / 1'000'000;
}

std::optional<std::string> formatLocalTime(std::int64_t seconds, const std::string& pattern) {
  static constexpr const char* days[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
  static constexpr const char* months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                           "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
  std::tm fields{};
  if (!toLocalTime(seconds, fields)) return std::nullopt;
  // Pads with zeros on the left, 7 to "07"; a longer number stays whole.
  auto digits = [](int number, int width) {
    std::string text = std::to_string(number);
    return std::string(std::max<std::size_t>(text.size(), width) - text.size(), '0') + text;
  };
  std::string out;
  for (std::size_t i = 0; i < pattern.size(); ++i) {
    if (pattern[i] != '%' || i + 1 == pattern.size()) {
      out += pattern[i];
      continue;
    }
    switch (pattern[++i]) {
      case 'Y':
        out += digits(fields.tm_year + 1900, 4);
        break;
      case 'm':
        out += digits(fields.tm_mon + 1, 2);
        break;
      case 'd':
        out += digits(fields.tm_mday, 2);
        break;
      case 'H':
        out += digits(fields.tm_hour, 2);
        break;
      case 'M':
        out += digits(fields.tm_min, 2);
        break;
      case 'S':
        out += digits(fields.tm_sec, 2);
        break;
      case 'a':
        out += days[fields.tm_wday];
        break;
      case 'b':
        out += months[fields.tm_mon];
        break;
      case 'Z':
        out += fields.tm_zone;
        break;
      case '%':
        out += '%';
        break;
      default:
        return std::nullopt;
    }
  }
  return out;
}

CalendarFields calendarFields(std::int64_t seconds, bool utc) {
  const std::time_t time = seconds;
  std::tm t{};
  // A time that cannot be split is replaced by the start of 1970; the second call passes 0 for
  // that.
  if (!(utc ? gmtime_r(&time, &t) != nullptr : toLocalTime(time, t))) return calendarFields(0, utc);
  return {t.tm_year + 1900, t.tm_mon + 1, t.tm_mday, t.tm_hour, t.tm_min, t.tm_sec, t.tm_wday};
}

std::int64_t secondsOf(const CalendarFields& fields) {
  std::tm t{};
  t.tm_year = fields.year - 1900;
  t.tm_mon = fields.month - 1;
  t.tm_mday = fields.day;
  t.tm_hour = fields.hour;
  t.tm_min = fields.minute;
  t.tm_sec = fields.second;
  // A negative value lets mktime find out itself whether summer time applies on that date.
  t.tm_isdst = -1;
  return std::mktime(&t);
}

}  // namespace qn
