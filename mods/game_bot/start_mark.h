#pragma once

#include <string>

namespace qn::game_bot {

/// Lies on the disk while a script set starts and runs its first moments. One that is left there tells that the client
/// ended meanwhile, as it does when the player has to kill it because of an endless loop.
class StartMark {
 public:
  explicit StartMark(std::string setName);
  ~StartMark() { forget(setName_); }
  StartMark(const StartMark&) = delete;
  StartMark& operator=(const StartMark&) = delete;

  /// False for the mark of another client that is starting the set at this moment.
  static bool isLeftBy(const std::string& setName);
  static void forget(const std::string& setName);

 private:
  std::string setName_;
};

}  // namespace qn::game_bot
