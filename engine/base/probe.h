#pragma once

#include <cstdint>

namespace qn {

/// What the program spends its time on. Scripts know the numbers.
enum class Work : std::uint8_t { Loop = 1, Renderer, Timer, Script, Handler, Message };

/// Measures the block in which it stands, for Statistics; while those are paused it only reads a flag.
///
///     const Probe probe(Work::Renderer, "swap");
///
/// The name is known by its address, so it is a literal or another text that stays. Only for the event loop's thread.
class Probe {
 public:
  Probe(Work work, const char* name, unsigned line = 0) {
    if (isOn_) [[unlikely]]
      begin(work, name, line);
  }
  ~Probe() {
    if (account_) [[unlikely]]
      end();
  }
  Probe(const Probe&) = delete;
  Probe& operator=(const Probe&) = delete;

  /// For a name that takes work to find.
  static bool isOn() { return isOn_; }

  struct Account;

 private:
  friend class Statistics;
  void begin(Work work, const char* name, unsigned line);
  void end();

  static inline bool isOn_ = false;
  Account* account_ = nullptr;
  std::uint64_t start_ = 0;
};

}  // namespace qn
