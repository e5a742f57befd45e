#include "engine/system/client_folder.h"

#include <unistd.h>

#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <filesystem>

#include "engine/base/text.h"
#include "engine/system/file_tree.h"
#include "engine/system/files.h"

namespace qn {

namespace fs = std::filesystem;

namespace {

/// It has a folder for each client, named by its process.
fs::path clientsFolder() { return Files::the().writeFolder() + "clients"; }

void removeOwnFolder() {
  std::error_code ignored;
  fs::remove_all(clientsFolder() / std::to_string(::getpid()), ignored);
}

/// What clients left that did not come to their end.
void removeOrphans() {
  std::error_code ignored;
  for (const auto& entry : fs::directory_iterator(clientsFolder(), ignored)) {
    const auto process = toNumber(entry.path().filename().string());
    if (process && ::kill(static_cast<pid_t>(*process), 0) != 0 && errno == ESRCH) fs::remove_all(entry, ignored);
  }
  // Older ones kept their downloads together.
  const fs::path shared = Files::the().writeFolder() + "downloads";
  for (const auto& entry :
       fs::recursive_directory_iterator(shared, fs::directory_options::skip_permission_denied, ignored))
    if (entry.path().extension() == ".part") fs::remove(entry, ignored);
}

}  // namespace

const DiskFolder& clientFolder() {
  static DiskFolder folder;
  const bool hasHome = !Files::the().writeFolder().empty();
  const DiskFolder own = hasHome ? DiskFolder(clientsFolder() / std::to_string(::getpid())) : DiskFolder();
  std::error_code ignored;  // what is wrong with the folder shows at its files
  fs::create_directories(own.place(), ignored);
  if (own.place() == folder.place()) return folder;
  removeOrphans();
  std::atexit(removeOwnFolder);
  if (!folder.place().empty()) FileTree::the().remove(folder.place());
  FileTree::the().add(own.place(), true);
  return folder = own;
}

}  // namespace qn
