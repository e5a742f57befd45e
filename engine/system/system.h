#pragma once

#include <optional>
#include <string>

#include "engine/base/class.h"

namespace qn {

enum class DeviceType { Unknown, Desktop, Mobile, Console };
enum class OperatingSystem { Unknown, Windows, Linux, MacOS, Android, iOS };

/// What the operating system does for the program. Scripts reach only openWebAddress and openFolder, as g_system.
class SystemServices : public Object {
  OBJECT(SystemServices)
 public:
  static SystemServices& the();
  SystemServices();

  /// "windows" exactly on Windows.
  std::string name() const;
  /// A desktop, unless the client is started as something else.
  DeviceType deviceType() const { return deviceType_; }
  void setDeviceType(DeviceType type) { deviceType_ = type; }
  OperatingSystem operatingSystem() const;
  bool isPhone() const { return deviceType() == DeviceType::Mobile; }

  /// 32 hexadecimal digits, with or without "-" between them; at first the system's own. The key that protects stored
  /// passwords is made of this and of a secret that only this user can read.
  /// False, and nothing changed, when the identifier is empty or malformed.
  bool setMachineId(const std::string& id);
  const std::string& machineId() const { return machineId_; }
  /// Never the same text twice. Empty when the secret can be neither read nor made.
  std::string encryptCredential(const std::string& text) const;
  /// None when it was encrypted elsewhere or changed since.
  std::optional<std::string> decryptCredential(const std::string& text) const;

  /// In the system's browser: http and https only, handed over as data. False for anything else.
  bool openWebAddress(const std::string& address);
  /// In the file browser: the write folder and what lies in it, as a path of the tree or on disk.
  bool openFolder(const std::string& path);

 private:
  DeviceType deviceType_ = DeviceType::Desktop;
  std::string machineId_;
};

}  // namespace qn
