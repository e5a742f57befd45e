#pragma once

#include "engine/base/event_loop.h"
#include "engine/toolkit/library/message_box.h"

namespace qn::client_assets {

/// Shows how a download is doing: with a bar where its end is known, else with dots and an hourglass.
class DownloadWindow : public Object {
 public:
  /// The box closes itself when the player cancels.
  explicit DownloadWindow(std::function<void()> cancelled);
  void destroy() override;

  void setDownloadProgress(const std::string& status, int percent);
  void setDownloadBusy(std::string status, std::string detail);

 private:
  void render(const std::string& text, int percent, int narrowest);
  void showDots();
  void turnHourglass();
  void stopBusy();

  Ref<MessageBox> box_;
  Ref<Widget> content_, fill_, hourglass_;
  std::string busyStatus_, busyDetail_;
  int dots_ = 0;  // of the next time
  Ref<Event> dotting_, turning_;
};

}  // namespace qn::client_assets
