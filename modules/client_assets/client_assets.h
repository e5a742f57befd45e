#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "modules/modulelib/controller.h"

namespace qn {

namespace client_assets {
class Download;
}

/// The installer: it fetches the game data of a version that this client lacks (see README.md). A version is a number,
/// or a text that reads as one.
class ClientAssets : public Controller {
  OBJECT(ClientAssets)
 public:
  /// The oldest whose data can be downloaded.
  static constexpr int kFirstVersion = 1281;
  using Callback = std::function<void(bool isThere, const std::optional<std::string>& message)>;

  ClientAssets();
  ~ClientAssets() override;

  bool isEnabled() const;
  bool isClientVersionInstalled(const Value& version) const;
  /// The names of those that have a folder, whatever it holds.
  static std::map<std::string, bool> getInstalledClientVersions();
  /// Asks the player and downloads, unless the data is there or the installer is off. Only a failure has a message.
  void ensureClientVersion(const Value& version, Callback callback);

 private:
  void onTerminate() override;
  void start(int version, const Callback& callback);
  bool isDownloading() const;

  std::vector<Weak<MessageBox>> prompts_;
  Ref<client_assets::Download> download_;  // the latest
  std::map<std::string, Value> releases_;  // by their address
};

}  // namespace qn
