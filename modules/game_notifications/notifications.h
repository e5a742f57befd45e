#pragma once

#include "modules/modulelib/controller.h"

namespace qn {

namespace event {
struct ClientEvent;
}

namespace game_notifications {
class BannerQueue;
class ScreenshotWriter;
}  // namespace game_notifications

/// Marks a character's great moments: with a banner over the map, and with a screenshot if the player wants one.
class Notifications : public Controller {
  OBJECT(Notifications)
 public:
  Notifications();
  ~Notifications() override;

  /// In a moment, to this path of the write folder; it takes the place of one that has not been taken yet.
  void takeScreenshot(const std::string& path);

 protected:
  void onInit() override;
  void onGameStart() override;
  void onGameEnd() override;
  void onTerminate() override;

 private:
  void announce(const event::ClientEvent& event);
  void addScreenshotPage();
  void onScreenShot(int type);

  Ref<game_notifications::BannerQueue> banners_;
  Ref<game_notifications::ScreenshotWriter> writer_;
  std::string character_;  // whose banners they are
  Weak<Widget> page_;
};

}  // namespace qn
