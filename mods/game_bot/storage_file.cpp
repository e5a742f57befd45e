#include "mods/game_bot/storage_file.h"

#include "engine/base/log.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "mods/game_bot/set_folder.h"

namespace qn::game_bot {

namespace {
constexpr std::size_t kLargestFile = 100 * 1024 * 1024;
}

StorageFile::StorageFile(const std::string& setName, int profile)
    : folder_(setFolder(setName)), path_(fmt::format("{}/storage/profile_{}.json", folder_, profile)) {}

LiveTable StorageFile::read() const {
  Files& files = Files::the();
  if (files.isFolder(folder_)) files.makeFolder(folder_ + "/storage");
  if (!files.exists(path_)) return {};
  try {
    const auto text = files.read(path_);
    if (!text) throw std::runtime_error("the file cannot be read");
    return LiveTable(jsonDecode(*text));
  } catch (const std::exception& failure) {
    throw std::runtime_error(
        fmt::format("Error while reading storage ({}). To fix this problem you can delete storage.json. Details: {}",
                    path_, failure.what()));
  }
}

void StorageFile::write(const LiveTable& storage) const {
  const std::string notSaved = "Error while saving bot storage. Storage won't be saved. Details: ";
  std::string text;
  try {
    text = jsonEncode(storage.asValue(), 2);
  } catch (const std::exception& failure) {
    throw std::runtime_error(notSaved + failure.what());
  }
  if (text.size() > kLargestFile) throw std::runtime_error("Storage file is too big, above 100MB, it won't be saved");
  if (Files::the().read(path_) == text) return;  // reading is much faster than waiting for the disk
  if (!Files::the().write(path_, text)) throw std::runtime_error(notSaved + path_ + " cannot be written");
}

}  // namespace qn::game_bot
