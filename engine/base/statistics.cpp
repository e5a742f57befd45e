/*
 * Measures how long work takes and reports it by name. The beginning of a probe finds or makes an
 * account in the ledger of its kind; its end adds the time that passed and, if it was slow, notes
 * an entry of its own. The first resume must come before any probe, since it sizes the tables and
 * finds the tick rate before it turns probes on; a later one starts all counts anew. The state is
 * global and has no lock, so it belongs to one thread.
 */
#include "engine/base/statistics.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <deque>
#include <map>
#include <vector>

#include "engine/base/clock.h"
#include "engine/base/held_clock.h"
#include "engine/base/signal.h"

namespace qn {

/// All that was measured under one name.
struct ProfileScope::Account {
  // Compared by address, not by text; null marks a free place.
  const char* key = nullptr;
  // Only compared, since the object may be gone by the time of a report; the name is made while it
  // still exists.
  const Object* code = nullptr;
  unsigned line = 0;
  Work work{};
  std::uint64_t calls = 0, ticks = 0, longest = 0;
  std::string name;
};

namespace {

using Account = ProfileScope::Account;

constexpr std::size_t kKinds = 6, kPlaces = 2048, kMostNames = 1000, kMostSlow = 100, kNameWidth = 52;

struct SlowEntry {
  std::string name;
  double millis;
  std::int64_t at;  // freshMillis
};

/// Accounts never move in memory, since running probes point at them.
struct Ledger {
  std::vector<Account> places;  // a hash table that is never full
  std::size_t used = 0;
  Account others;
  std::deque<SlowEntry> slow;
};

std::array<Ledger, kKinds> ledgers;
double ticksPerMilli = 1e6;
std::uint64_t slowTicks = 0, resumedAt = 0;
/// The innermost script that was slow, and when it began.
std::string slowScript;
std::uint64_t slowScriptStart = 0;

/// The processor's own counter is read in a fraction of the time that the system's clock takes.
std::uint64_t ticksNow() {
#if defined(__x86_64__)
  return __builtin_ia32_rdtsc();
#else
  return static_cast<std::uint64_t>(std::chrono::steady_clock::now().time_since_epoch().count());
#endif
}

double measureTickRate() {
  constexpr std::int64_t kMicros = 300;
  const std::int64_t start = realMicros();
  const std::uint64_t first = ticksNow();
  std::int64_t took = 0;
  while (took < kMicros) took = realMicros() - start;
  // Ticks per microsecond times 1000: 900'000 ticks in 300 microseconds give 3'000'000 per
  // millisecond.
  return static_cast<double>(ticksNow() - first) * 1000 / static_cast<double>(took);
}

double millisOf(std::uint64_t ticks) { return static_cast<double>(ticks) / ticksPerMilli; }

Ledger* ledgerOf(Work work) {
  // A zero wraps round to the largest number, so the one comparison rejects it too.
  const std::size_t index = static_cast<std::size_t>(work) - 1;
  return index < kKinds ? &ledgers[index] : nullptr;
}

std::string nameOf(Work work, std::string_view given, unsigned line, const Object* code) {
  if (work == Work::Timer) given.remove_prefix(given.rfind('/') + 1);
  if (given.starts_with('@') || given.starts_with('=')) given.remove_prefix(1);  // as Lua marks its sources
  std::string name(given.substr(0, 200));
  if (line) name += fmt::format(":{}", line);
  if (!code) return name;
  const std::string folder = code->get("folder").asText();
  return folder.starts_with('/') ? folder.substr(folder.rfind('/') + 1) + " " + name : name;
}

/// Shortens a long name from the front, since its end says most.
std::string fitted(const std::string& name) {
  // A name of 60 characters loses its first 9 and gets the mark, which makes 52.
  return name.size() <= kNameWidth ? name : "~" + name.substr(name.size() - kNameWidth + 1);
}

}  // namespace

void ProfileScope::begin(Work work, const char* name, unsigned line) {
  Ledger& ledger = ledgers[static_cast<std::size_t>(work) - 1];
  const Object* code = work == Work::Timer || work == Work::Handler ? CodeOwnerScope::code() : nullptr;
  const std::uint64_t mixed =
      (reinterpret_cast<std::uintptr_t>(name) + reinterpret_cast<std::uintptr_t>(code) * 31 + line) *
      0x9E3779B97F4A7C15;
  // The search from place to place ends because at most 1000 of the 2048 are taken.
  for (std::size_t place = mixed >> 40;; ++place) {
    account_ = &ledger.places[place % kPlaces];
    if (account_->key == name && account_->line == line && account_->code == code) break;
    if (account_->key) continue;
    // Known names are found before this, so only new ones share the common account.
    if (ledger.used == kMostNames) {
      account_ = &ledger.others;
    } else {
      ++ledger.used;
      *account_ = {name, code, line, work, 0, 0, 0, nameOf(work, name, line, code)};
    }
    break;
  }
  // Read last, so that the search for the account does not count for this probe.
  start_ = ticksNow();
}

void ProfileScope::end() {
  const std::uint64_t took = ticksNow() - start_;
  if (start_ < resumedAt) return;  // the statistics were reset since it began
  ++account_->calls;
  account_->ticks += took;
  account_->longest = std::max(account_->longest, took);
  if (took < slowTicks) return;

  std::string name = account_->name;
  // Inner probes end first. If a handler began at tick 100 and a slow script in it at 150, the
  // script is noted at its end; the handler then finds 150 >= 100 and is listed with " > " and the
  // script's name. An outer script also comes here and so does not replace the inner one.
  if (slowScriptStart >= start_) {
    name += " > " + slowScript;
  } else if (account_->work == Work::Script) {
    slowScript = name;
    slowScriptStart = start_;
  }
  auto& slow = ledgerOf(account_->work)->slow;
  slow.push_front({std::move(name), millisOf(took), freshMillis()});
  if (slow.size() > kMostSlow) slow.pop_back();
}

void Statistics::resume() {
  static const double rate = measureTickRate();
  ticksPerMilli = rate;
  slowTicks = static_cast<std::uint64_t>(rate * kSlowMillis);
  for (std::size_t i = 0; i < kKinds; ++i) {
    Ledger& ledger = ledgers[i];
    // After the first time this changes nothing, so accounts keep their addresses for the probes
    // that are still running.
    ledger.places.resize(kPlaces);
    std::ranges::fill(ledger.places, Account());
    ledger.used = 0;
    ledger.others = {.work = static_cast<Work>(i + 1), .name = "(others)"};
    ledger.slow.clear();
  }
  resetSleepTime();
  // From here on, end ignores the probes that began earlier, whose accounts were just cleared.
  resumedAt = ticksNow();
  ProfileScope::isOn_ = true;
}

std::string Statistics::report(Work work, std::size_t most, bool pretty) {
  const Ledger* ledger = ledgerOf(work);
  if (!ledger) return {};
  // One name has several accounts when its module or script was loaded again.
  std::map<std::string_view, Account> byName;
  const auto add = [&](const Account& account) {
    // Skips free places and accounts whose first probe is still running.
    if (account.calls == 0) return;
    Account& sum = byName[account.name];
    sum.calls += account.calls;
    sum.ticks += account.ticks;
    sum.longest = std::max(sum.longest, account.longest);
  };
  std::ranges::for_each(ledger->places, add);
  add(ledger->others);
  std::vector<std::pair<std::string, Account>> rows(byName.begin(), byName.end());
  std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row.second.ticks; });
  rows.resize(std::min(rows.size(), most));
  if (rows.empty()) return pretty ? "Nothing has run yet." : "";

  std::vector<std::string> lines;
  if (pretty)
    lines.push_back(
        fmt::format("{:<{}} {:>8} {:>9} {:>7} {:>6}", "Name", kNameWidth, "Calls", "ms", "Longest", "Share"));
  // The time of a nested probe counts for the outer one too, so the shares can add up to more than
  // 100%.
  const double whole = millisOf(ticksNow() - resumedAt);
  for (const auto& [name, sum] : rows) {
    const double millis = millisOf(sum.ticks), longest = millisOf(sum.longest), share = 100 * millis / whole;
    lines.push_back(pretty ? fmt::format("{:<{}} {:>8} {:>9.1f} {:>7.2f} {:>5.1f}%", fitted(name), kNameWidth,
                                         sum.calls, millis, longest, share)
                           : fmt::format("{}|{}|{:.3f}|{:.3f}", name, sum.calls, millis, longest));
  }
  return join(lines, "\n");
}

std::string Statistics::slowEntries(Work work, std::size_t most, int leastMillis, bool pretty) {
  const Ledger* ledger = ledgerOf(work);
  if (!ledger) return {};
  std::vector<std::string> lines;
  for (const SlowEntry& entry : ledger->slow) {
    if (entry.millis < leastMillis || lines.size() == most) continue;
    const std::int64_t age = (freshMillis() - entry.at) / 1000;
    lines.push_back(pretty ? fmt::format("{:>6.1f} ms {:>4} s ago  {}", entry.millis, age, entry.name)
                           : fmt::format("{}|{:.3f}|{}", entry.name, entry.millis, age));
  }
  // Shorter work is not recorded, so naming a limit below kSlowMillis would claim too much.
  if (lines.empty() && pretty) return fmt::format("Nothing took {} ms or more.", std::max(leastMillis, kSlowMillis));
  return join(lines, "\n");
}

double Statistics::sleepShare() {
  const std::int64_t passed = freshMicros() - sleepSince_;
  // For example, 30'000 of 120'000 microseconds give 0.25; right after a reset, when no time has
  // passed, the share is 0.
  return passed > 0 ? std::min(static_cast<double>(slept_) / static_cast<double>(passed), 1.0) : 0;
}

void Statistics::resetSleepTime() {
  slept_ = 0;
  sleepSince_ = freshMicros();
}

}  // namespace qn
