#pragma once

#include <functional>
#include <optional>

#include "modules/modulelib/controller.h"
#include "modules/updater/update.h"

namespace qn {

/// Brings the client's files and its program up to date, before the other modules start. It does so where the
/// distribution names an `updater` among its services, and that service's public key. Scripts know it as Updater.
class Updater : public Controller {
  OBJECT(Updater)
 public:
  /// Checks for an update. However that ends, the other modules are loaded then, unless the client restarts.
  void start(std::function<void()> loadModules);
  /// The arguments are for the service.
  void check(const Value& arguments = {});
  /// Goes on without the updater.
  void abort(bool isTerminating = false);
  /// Stops, and goes on without the update when the player has read why.
  void error(const std::string& message);
  /// Lets the player name another service.
  void changeUrl();

  int maxRetries = 5;
  bool enableChangeUrl = true;

 private:
  void onInit() override;
  void onTerminate() override;

  void tick();
  void apply();
  void download(std::size_t index, int retries);
  void install();
  void checkAgain();
  void closeDialog();

  /// In place of whatever was to come next.
  void after(int ms, std::function<void()> work);
  void stop();
  void close();
  void setPercent(const char* bar, int percent) const;
  void showDownload(bool on) const;

  Ref<Widget> window_, dialog_;
  std::function<void()> loadModules_;
  bool hearsLog_ = false;
  bool isWaiting_ = false;  // for the reply
  int request_ = 0;
  int waited_ = 0;  // tenths of a second
  std::optional<std::string> reply_, failure_;  // of the service; heard at the next tick
  updater::Update update_;
};

}  // namespace qn
