#pragma once

#include <cstdint>

namespace qn {

/// What the program spends its time on. Scripts know the numbers.
enum class Work : std::uint8_t { Loop = 1, Renderer, Timer, Script, Handler, Message };

/// Times its scope for Statistics; while those are paused it only reads a flag.
///
///     const ProfileScope probe(Work::Renderer, "swap");
///
/// The name is identified by its address, so it must be a literal or live as long. Only for the event loop's thread.
class ProfileScope {
 public:
  ProfileScope(Work work, const char* name, unsigned line = 0) {
    if (isOn_) [[unlikely]]
      begin(work, name, line);
  }
  ~ProfileScope() {
    if (account_) [[unlikely]]
      end();
  }
  ProfileScope(const ProfileScope&) = delete;
  ProfileScope& operator=(const ProfileScope&) = delete;

  /// Lets callers skip computing an expensive name.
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
