#pragma once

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

  /// "windows" exactly on Windows.
  std::string name() const;
  DeviceType deviceType() const;
  OperatingSystem operatingSystem() const;
  bool isPhone() const { return deviceType() == DeviceType::Mobile; }

  /// The key that protects stored passwords is made of this and of a secret that only this user can read.
  /// False when the identifier is empty or malformed.
  bool setMachineId(const std::string& id);
  const std::string& machineId() const { return machineId_; }
  std::string encryptCredential(const std::string& text) const;
  /// None when it was encrypted elsewhere or changed since.
  std::optional<std::string> decryptCredential(const std::string& text) const;

  /// In the system's browser: http and https only, handed over as data. False for anything else.
  bool openWebAddress(const std::string& address);
  /// In the file browser: the write folder and what lies in it.
  bool openFolder(const std::string& path);

 private:
  std::string machineId_;
};

}  // namespace qn
