#pragma once

#include <future>
#include <map>

#include "engine/base/event_loop.h"
#include "engine/graphics/png.h"

namespace qn::game_notifications {

/// Encodes pictures and writes them on other threads, so that the game goes on. Its end waits for them.
class ScreenshotWriter : public Object {
 public:
  /// To a path in the write folder, with or without ".png". It gets a number when the name is taken.
  void write(Picture picture, std::string path);
  /// Once for each picture: its path, and why it is not there (empty when it is).
  Signal<"onFinish", const std::string&, const std::string&> finished;

 private:
  void collect();

  std::map<std::string, std::future<std::error_code>> writing_;  // by their paths
  Ref<Event> collecting_;
};

}  // namespace qn::game_notifications
