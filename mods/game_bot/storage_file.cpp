/*
 * Keeps a set's storage table as a JSON file for each profile, and turns its keys into JSON names
 * and back. Both keep() and write() pass through take(), which converts the table and falls back
 * to the earlier value of any entry that cannot be stored; write() also saves the file at once. An
 * entry left out is reported by an exception, but only after the rest has been taken over. Callers
 * must therefore not read an exception as "nothing was kept".
 */
#include "mods/game_bot/storage_file.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/base/record_keys.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "mods/game_bot/set_folder.h"

namespace qn::game_bot {

namespace {

const std::string kNotSaved = "Error while saving bot storage. Storage won't be saved. Details: ";
const std::string kLeftOut = "Error while saving bot storage. This won't be saved: ";
// The storage itself is at depth 0. The limit also ends the descent into a table that contains
// itself.
constexpr int kDeepest = 100;  // tables within tables
constexpr std::size_t kLongestName = 100;

/// Where a value stands in the storage.
struct Place {
  // The places form a chain through the running calls of withTextKeys(), so a path such as
  // "storage.a.b" is put together only when an error needs it. A place must not outlive the call
  // that made it.
  const Place* outer;
  const Value& key;

  static std::string nameOf(const Place* place) {
    return place ? nameOf(place->outer) + "." + place->key.asText() : "storage";
  }
};

std::runtime_error unstorable(const Place* place, const std::string& why) {
  return std::runtime_error(Place::nameOf(place).substr(0, kLongestName) + ": " + why);
}

// JSON has only texts as names. The number 3031 as a key is written "[3031]", and a text that could be taken for such a
// name gets one more "[" in front.

/// The number in "[3031]", "[[3031]" and so on.
std::optional<double> bracketedNumber(std::string_view name) {
  if (!name.starts_with('[') || !name.ends_with(']')) return std::nullopt;
  // The closing bracket makes sure that something other than "[" is found.
  name.remove_prefix(name.find_first_not_of('['));
  name.remove_suffix(1);
  return toNumber(name);
}

Value withTextKeys(const Value& value, const Place* place = nullptr, int depth = 0) {
  if (value.isNumber() && !std::isfinite(value.number())) return {};  // a quotient of nothing costs only itself
  if (value.isObject() || value.isCallable())
    throw unstorable(place, std::string("JSON cannot carry ") + value.kindName());
  if (!value.isTable()) return value;
  if (depth > kDeepest) throw unstorable(place, "a table is nested too deeply");
  auto pairs = LiveTable(value).pairs();
  // Keys are distinct, so when all n of them are whole and lie in 1 to n, they are exactly 1 to n.
  // Keys 1 and 3 fail, since 3 is above the length 2, and are written "[1]" and "[3]". An empty
  // table passes.
  const bool isList = std::ranges::all_of(pairs, [length = std::ssize(pairs)](const auto& pair) {
    return pair.first.isWhole() && pair.first.whole() >= 1 && pair.first.whole() <= length;
  });
  for (auto& [key, content] : pairs) {
    if (!key.isText() && !key.isNumber()) throw unstorable(place, "a name must be a text or a number");
    const Place inside{place, key};
    // Before the key is renamed, because the place refers to it: an error then names the key as
    // the script knows it.
    content = withTextKeys(content, &inside, depth + 1);
    if (key.isNumber() && !isList)
      key = "[" + exactText(key) + "]";
    else if (key.isText() && bracketedNumber(key.text()))
      key = "[" + key.text();
  }
  return tableOf(std::move(pairs));
}

// Undoes the renaming of withTextKeys() in the given table itself, at every depth.
void restoreKeys(const LiveTable& table) {
  std::vector<std::pair<Value, Value>> renamed;
  for (const auto& [key, content] : table.pairs()) {
    if (content.isTable()) restoreKeys(LiveTable(content));
    const auto number = key.isText() ? bracketedNumber(key.text()) : std::nullopt;
    if (!number) continue;
    table.set(key, {});
    // Put back only after the loop. If "[[5]" became the text "[5]" at once, it could overwrite an
    // entry "[5]" that is still to be turned into the number 5, or be removed together with it.
    renamed.emplace_back(key.text().starts_with("[[") ? Value(key.text().substr(1)) : Value(*number), content);
  }
  for (const auto& [key, content] : renamed) table.set(key, content);
}

}  // namespace

StorageFile::StorageFile(const std::string& setName, int profile)
    : file_(fmt::format("{}/storage/profile_{}.json", setFolder(setName), profile),
            {.keep = Durability::Unsynced, .isPart = true}) {}

LiveTable StorageFile::read() {
  const Files& files = Files::the();
  try {
    if (files.exists(file_.path())) {  // a damaged one stays as it is, for the player to mend
      const auto text = files.read(file_.path());
      if (!text) throw std::runtime_error("the file cannot be read");
      // The result is dropped; decoding serves to let damage throw here, before the file's content
      // is used.
      LiveTable(jsonDecode(*text));
    }
    if (file_.isNew()) return {};
    const LiveTable storage(*file_);
    restoreKeys(storage);
    return storage;
  } catch (const std::exception& failure) {
    throw std::runtime_error(
        fmt::format("Error while reading storage ({}). To fix this problem you can delete storage.json. Details: {}",
                    file_.path(), failure.what()));
  }
}

void StorageFile::keep(const LiveTable& storage) {
  if (const std::string leftOut = take(storage); !leftOut.empty()) throw std::runtime_error(kLeftOut + leftOut);
}

void StorageFile::write(const LiveTable& storage) {
  const std::string leftOut = take(storage);
  // Saved even when an entry was left out, so that the others reach the disk. A failed save is
  // reported first.
  if (!file_.save()) throw std::runtime_error(kNotSaved + file_.path() + " cannot be written");
  if (!leftOut.empty()) throw std::runtime_error(kLeftOut + leftOut);
}

std::string StorageFile::take(const LiveTable& storage) {
  std::string leftOut;
  Value now;
  try {
    now = withTextKeys(storage.asValue());
  } catch (const std::exception&) {
    // Only the entries that cannot be stored stay as they were.
    const LiveTable before = file_.isNew() ? LiveTable() : LiveTable(*file_), stored;
    // With its keys restored, the earlier table can be asked by the keys that the script uses.
    restoreKeys(before);
    for (const auto& [key, content] : storage.pairs()) {
      // A table of its own for each entry, so that its key is checked too and an error gives the
      // path from "storage" on.
      const LiveTable entry;
      entry.set(key, content);
      try {
        withTextKeys(entry.asValue());
        stored.set(key, content);
      } catch (const std::exception& failure) {
        leftOut = failure.what();
        // An entry without an earlier value is simply missing. When several fail, the last one is
        // reported.
        stored.set(key, before.get(key));
      }
    }
    now = withTextKeys(stored.asValue());
  }
  // Compared first, so that an unchanged storage does not mark the file as changed.
  if (now != *file_) file_.change() = std::move(now);
  return leftOut;
}

}  // namespace qn::game_bot
