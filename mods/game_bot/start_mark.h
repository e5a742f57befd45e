#pragma once

#include <string>

namespace qn::game_bot {

/// Lies on the disk while a script set starts and runs its first moments. One that is left there tells that the game
/// ended meanwhile: the player had to kill the client because of an endless loop, or the set logs him out at each login.
class StartMark {
 public:
  explicit StartMark(std::string setName);
  ~StartMark() {
    if (!isKept_) forget(setName_);
  }
  StartMark(const StartMark&) = delete;
  StartMark& operator=(const StartMark&) = delete;
  /// It stays for the next login.
  void keep() { isKept_ = true; }

  /// False for the mark of another client that is starting the set at this moment.
  static bool isLeftBy(const std::string& setName);
  static void forget(const std::string& setName);

 private:
  std::string setName_;
  bool isKept_ = false;
};

}  // namespace qn::game_bot
