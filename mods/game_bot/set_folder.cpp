#include "mods/game_bot/set_folder.h"

#include <fcntl.h>

#include <cstdio>

#include "engine/system/files.h"

namespace qn::game_bot {

namespace {

// Beside the sets and not among them, where they would be offered.
const std::string kUnfinished = "/bot.new", kReplaced = "/bot.old";
const std::string kCommonFiles = "common";

/// In one step, so that the end of the program never leaves neither. Not every file system can.
bool exchange(const std::string& one, const std::string& other) {
  return ::renameat2(AT_FDCWD, one.c_str(), AT_FDCWD, other.c_str(), RENAME_EXCHANGE) == 0;
}

/// Writes a whole set, then gives it its name. The path that could not be made; none when all went well.
std::optional<std::string> install(const std::string& name, const ArchiveEntries& files, Durability keep) {
  const DiskFolder& disk = Files::the().written();
  const std::string target = setFolder(name);
  const auto giveUp = [&](const std::string& path) {
    disk.removeFolder(kUnfinished);
    return path;
  };
  disk.removeFolder(kUnfinished);
  disk.removeFolder(kReplaced);
  if (!disk.makeFolder(kSetRoot) || !disk.makeFolder(kUnfinished)) return target;
  for (const auto& [file, content] : files) {
    const std::string path = "/" + file;
    if (!disk.write(kUnfinished + path, content, keep)) return giveUp(target + path.substr(0, path.rfind('/')));
  }
  const bool replaces = Files::the().isFolder(target);
  if (replaces && exchange(disk.placeOf(kUnfinished), disk.placeOf(target))) {
    disk.removeFolder(kUnfinished);
    return std::nullopt;
  }
  if (replaces && !disk.move(target, kReplaced)) return giveUp(target);
  if (!disk.move(kUnfinished, target)) {
    if (replaces) disk.move(kReplaced, target);
    return giveUp(target);
  }
  disk.removeFolder(kReplaced);
  return std::nullopt;
}

}  // namespace

std::vector<std::string> namesIn(const std::string& folder) {
  return Files::the().list(folder).value_or(std::vector<std::string>());
}

bool isSetName(std::string_view name) {
  return !name.empty() && name.find_first_of("/\\") == name.npos && cleanPath(name) == "/" + std::string(name);
}

std::string withoutWhiteSpace(std::string_view name) {
  std::string joined;
  bool wasWhite = false;
  for (char c : name) {
    const bool isWhite = c == ' ' || (c >= '\t' && c <= '\r');
    if (!isWhite || !wasWhite) joined += isWhite ? '_' : c;
    wasWhite = isWhite;
  }
  return joined;
}

void copyMissingSets(const std::string& shipped) {
  const Files& tree = Files::the();
  for (const std::string& name : namesIn(shipped)) {
    if (name == kCommonFiles || !tree.isFolder(shipped + "/" + name) || tree.isFolder(setFolder(name))) continue;
    ArchiveEntries files;
    for (const std::string& source : {shipped + "/" + kCommonFiles, shipped + "/" + name})
      for (const std::string& path : tree.listFiles(source))
        if (auto content = tree.read(path); content && !content->empty())
          files[path.substr(source.size() + 1)] = *std::move(content);
    if (const auto failed = install(name, files, Durability::Unsynced))
      throw std::runtime_error("Can't create directory: " + *failed);
  }
}

std::optional<std::string> packSet(const std::string& name) {
  const std::string folder = setFolder(name);
  if (!isSetName(name) || !Files::the().isFolder(folder)) return std::nullopt;
  ArchiveEntries entries;
  for (const std::string& path : Files::the().listFiles(folder)) {
    const std::string entry = path.substr(folder.size() + 1);
    const bool isCode = entry.ends_with(".lua") || entry.ends_with(".qnui");  // without which the set does not run
    if (std::ranges::count(entry, '/') > 1 && !isCode) continue;
    if (auto content = Files::the().read(path)) entries[entry] = *std::move(content);
  }
  return packZip(entries);
}

void unpackSet(const std::string& name, const std::string& archive) {
  if (!isSetName(name)) throw std::runtime_error("Invalid config name");
  const auto entries = unpackZip(archive);
  if (!entries) throw std::runtime_error("The downloaded config is not a readable archive");
  if (const auto failed = install(name, *entries, Durability::Synced))
    throw std::runtime_error("Can't create " + *failed + " directory in " + Files::the().writeFolder());
}

}  // namespace qn::game_bot
