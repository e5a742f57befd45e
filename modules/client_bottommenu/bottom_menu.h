#pragma once

#include "modules/client_bottommenu/calendar_window.h"
#include "modules/modulelib/controller.h"

namespace qn {

/// The bar at the bottom of the login screen: a hint, the events of today and tomorrow with their calendar, and the
/// boosted creature and boss. It is hidden during a game, and never takes the keys from the windows above it.
class BottomMenu : public Controller {
  OBJECT(BottomMenu)
 public:
  void show();
  /// Also closes the calendar.
  void hide();

  // From the status service, as it sends them.

  /// Seconds since 1970; without a number, now.
  void setEventsSchedulerTimestamp(const Value& time);
  void setEventsSchedulerCalender(const Value& events);
  /// Nothing while the game's data are not loaded.
  void setBoostedCreatureAndBoss(const Value& data);

 protected:
  void onInit() override;
  void onTerminate() override;

 private:
  void showHint();
  void reloadCalendar();
  void showBoosted(const Value& raceId, const char* view, const char* image, const char* tooltip);

  List events_;
  Ref<client_bottommenu::CalendarWindow> calendar_;
};

}  // namespace qn
