#include "mods/game_bot/storage_file.h"

#include "engine/base/log.h"
#include "engine/base/record_keys.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "mods/game_bot/merged_configs.h"
#include "mods/game_bot/set_folder.h"

namespace qn::game_bot {

namespace {

constexpr std::size_t kLargestFile = 100 * 1024 * 1024;
constexpr int kDeepest = 100;  // tables within tables

// JSON has only texts as names. The number 3031 as a key is written "[3031]", and a text that could be taken for such a
// name gets one more "[" in front.

/// The number in "[3031]", "[[3031]" and so on.
std::optional<double> bracketedNumber(std::string_view name) {
  if (!name.starts_with('[') || !name.ends_with(']')) return std::nullopt;
  name.remove_prefix(name.find_first_not_of('['));
  name.remove_suffix(1);
  return toNumber(name);
}

Value withTextKeys(const Value& value, int depth = 0) {
  if (!value.isTable()) return value;
  if (depth > kDeepest) throw std::runtime_error("a table is nested too deeply");
  auto pairs = LiveTable(value).pairs();
  const bool isList = std::ranges::all_of(pairs, [length = std::ssize(pairs)](const auto& pair) {
    return pair.first.isWhole() && pair.first.whole() >= 1 && pair.first.whole() <= length;
  });
  for (auto& [key, content] : pairs) {
    content = withTextKeys(content, depth + 1);
    if (key.isNumber() && !isList)
      key = "[" + exactText(key) + "]";
    else if (key.isText() && bracketedNumber(key.text()))
      key = "[" + key.text();
  }
  return tableOf(std::move(pairs));
}

void restoreKeys(const LiveTable& table) {
  std::vector<std::pair<Value, Value>> renamed;
  for (const auto& [key, content] : table.pairs()) {
    if (content.isTable()) restoreKeys(LiveTable(content));
    const auto number = key.isText() ? bracketedNumber(key.text()) : std::nullopt;
    if (!number) continue;
    table.set(key, {});
    renamed.emplace_back(key.text().starts_with("[[") ? Value(key.text().substr(1)) : Value(*number), content);
  }
  for (const auto& [key, content] : renamed) table.set(key, content);
}

}  // namespace

StorageFile::StorageFile(const std::string& setName, int profile)
    : folder_(setFolder(setName)), path_(fmt::format("{}/storage/profile_{}.json", folder_, profile)) {}

LiveTable StorageFile::read() {
  Files& files = Files::the();
  if (files.isFolder(folder_)) files.makeFolder(folder_ + "/storage");
  if (!files.exists(path_)) return {};
  try {
    const auto text = files.read(path_);
    if (!text) throw std::runtime_error("the file cannot be read");
    const LiveTable storage(jsonDecode(*text));
    restoreKeys(storage);
    own_ = *text;
    return storage;
  } catch (const std::exception& failure) {
    throw std::runtime_error(
        fmt::format("Error while reading storage ({}). To fix this problem you can delete storage.json. Details: {}",
                    path_, failure.what()));
  }
}

void StorageFile::write(const LiveTable& storage) {
  if (!Files::the().isFolder(folder_)) return;  // the player has deleted the set, to be rid of it or to get it anew
  const std::string notSaved = "Error while saving bot storage. Storage won't be saved. Details: ";
  std::string text;
  try {
    text = jsonEncode(withTextKeys(storage.asValue()), 2);
  } catch (const std::exception& failure) {
    throw std::runtime_error(notSaved + failure.what());
  }
  if (text.size() > kLargestFile) throw std::runtime_error("Storage file is too big, above 100MB, it won't be saved");
  const auto present = Files::the().read(path_);
  const std::string before = std::exchange(own_, text);
  if (present && *present != before) text = mergedJson(before, text, *present);
  if (present == text) return;  // reading is much faster than waiting for the disk
  // A crash of the client loses nothing, and nobody waits for the disk.
  if (!Files::the().written().write(path_, text, Durability::Unsynced))
    throw std::runtime_error(notSaved + path_ + " cannot be written");
}

}  // namespace qn::game_bot
