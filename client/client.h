#pragma once

#include <functional>
#include <string>
#include <vector>

namespace qn {

/// How the client is started: by a player, or by a test that plays one.
struct Launch {
  std::vector<std::string> arguments;
  /// The folder that holds "data" and "modules"; found from the program's own place when empty.
  std::string workFolder;
  /// The write folder; the user's own when empty.
  std::string writeFolder;
  /// The file that an update replaces; the running one when empty.
  std::string program;
  bool offScreen = false;
  /// Run just before and after the window is made, which is mostly the graphics driver's work.
  std::function<void()> opening, opened;
  /// Runs once everything is there, just after the modules have heard so; with an updater, as soon as that waits.
  std::function<void()> started;
};

/// Runs the client from its first log line to its last. The result is the program's exit code.
int runClient(const Launch& launch);

}  // namespace qn
