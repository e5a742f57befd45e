#include "engine/system/system.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <thread>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/system/web_address.h"

extern char** environ;

namespace qn {

namespace {

constexpr std::string_view kHexDigits = "0123456789abcdefABCDEF";

/// Lets the desktop open an address or a folder with whatever the player uses for it. No shell reads it.
bool openOnDesktop(std::string what) {
  char program[] = "xdg-open";
  char* arguments[] = {program, what.data(), nullptr};
  // What stays open after the client must not keep its files and locks.
  posix_spawn_file_actions_t files;
  ::posix_spawn_file_actions_init(&files);
  ::posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
  pid_t child = 0;
  const int failed = ::posix_spawnp(&child, program, &files, nullptr, arguments, environ);
  ::posix_spawn_file_actions_destroy(&files);
  if (failed) {
    error("Cannot open {}: {}", what, std::strerror(failed));
    return false;
  }
  std::thread([child] { ::waitpid(child, nullptr, 0); }).detach();
  return true;
}

}  // namespace

Class& SystemServices::type() {
  static Class c = Class::of<SystemServices>("SystemServices", Object::type())
                       .nameSpace()
                       .operation("openWebAddress", &SystemServices::openWebAddress)
                       .operation("openFolder", &SystemServices::openFolder);
  return c;
}

SystemServices& SystemServices::the() {
  static Ref<SystemServices> services = make<SystemServices>();
  return *services;
}

SystemServices::SystemServices() {
  // The system's identifier is meant to stay on the machine, so only its checksum is used.
  // A machine without one is like any other such machine: the secret still tells them apart.
  machineId_ = sha256("client " + readWhole("/etc/machine-id").value_or("")).substr(0, 32);
}

std::string SystemServices::name() const {
  switch (operatingSystem()) {
    case OperatingSystem::Windows:
      return "windows";
    case OperatingSystem::MacOS:
      return "macos";
    case OperatingSystem::Linux:
      return "linux";
    default:
      return "unknown";
  }
}

OperatingSystem SystemServices::operatingSystem() const {
#if defined(_WIN32)
  return OperatingSystem::Windows;
#elif defined(__APPLE__)
  return OperatingSystem::MacOS;
#elif defined(__linux__)
  return OperatingSystem::Linux;
#else
  return OperatingSystem::Unknown;
#endif
}

bool SystemServices::setMachineId(const std::string& id) {
  const std::string digits = replaceAll(id, "-", "");
  if (digits.size() != 32 || digits.find_first_not_of(kHexDigits) != digits.npos) return false;
  machineId_ = id;
  return true;
}

bool SystemServices::openWebAddress(const std::string& address) {
  const std::string_view text = trim(address);
  const std::string start = toLower(text.substr(0, 8));
  const std::size_t host = start == "https://" ? 8 : start.starts_with("http://") ? 7 : 0;
  if (!host || text.size() == host) return false;
  return openOnDesktop(encodedAddress(toUtf8(text)));
}

bool SystemServices::openFolder(const std::string& path) {
  const DiskFolder& written = Files::the().written();
  // Messages show players the place on disk, and their links hand it back, with either separator.
  std::string inside = replaceAll(path, "\\", "/");
  if (const std::string& place = written.place(); !place.empty() && (inside + "/").starts_with(place))
    inside = fromUtf8((inside + "/").substr(place.size()));
  const std::string place = written.placeOf(inside);
  std::error_code failed;
  return std::filesystem::is_directory(place, failed) && openOnDesktop(place);
}

}  // namespace qn
