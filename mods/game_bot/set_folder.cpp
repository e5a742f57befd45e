#include "mods/game_bot/set_folder.h"

#include <fcntl.h>

#include <cstdio>

#include "engine/base/log.h"
#include "engine/system/client_folder.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "mods/game_bot/private_storage.h"

namespace qn::game_bot {

namespace {

const std::string kCommonFiles = "common";
const std::string kUnfinished = "/set";    // in this client's folder: another may be at the same work
const std::string kReplaced = "/bot.old";  // beside the sets and not among them, where it would be offered
const std::string kNote = "copied_files.txt";

/// Without these a set does not run, or runs by other rules. Anything else is shared from the two upper levels only.
constexpr std::string_view kNeededFiles[] = {".lua", ".qnui", ".json", ".cfg"};

bool isNeeded(std::string_view file) {
  return std::ranges::any_of(kNeededFiles, [&](std::string_view ending) { return file.ends_with(ending); });
}

/// What editors and archives leave beside the files.
bool isHidden(std::string_view file) { return ("/" + std::string(file)).find("/.") != std::string::npos; }

bool isStorage(std::string_view file) { return file.starts_with("storage/"); }

/// None when it is nothing to share.
std::optional<std::string> asShared(const std::string& file, const std::string& content, const std::string& own = "") {
  return isStorage(file) ? sharedStorage(content, own) : content;
}

/// A shipped set as it is copied.
ArchiveEntries shippedFiles(const std::string& shipped, const std::string& name) {
  const Files& tree = Files::the();
  ArchiveEntries files;
  if (name == kCommonFiles || !tree.isFolder(shipped + "/" + name)) return files;
  for (const std::string& source : {shipped + "/" + kCommonFiles, shipped + "/" + name})
    for (const std::string& path : tree.listFiles(source))
      if (auto content = tree.read(path); content && !content->empty())
        files[path.substr(source.size() + 1)] = *std::move(content);
  return files;
}

bool holds(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }

/// The others, such as routes, are the player's from the first: the sets write them.
bool isCode(std::string_view file) { return file.ends_with(".lua") || file.ends_with(".qnui"); }

/// A line with its checksum and name.
std::string noteOf(const std::string& file, const std::string& content) { return sha256(content) + " " + file + "\n"; }

/// What a copy holds beside its files, to tell later which of them the player has changed.
std::string notesOf(const ArchiveEntries& files) {
  std::string note;
  for (const auto& [file, content] : files)
    if (isCode(file)) note += noteOf(file, content);
  return note;
}

std::string placeOfUnfinished() { return clientFolder().placeOf(kUnfinished); }
std::string placeOfSet(const std::string& name) { return Files::the().written().placeOf(setFolder(name)); }

/// Gives the finished set its name, which must be free.
bool putInPlace(const std::string& name) {
  return std::rename(placeOfUnfinished().c_str(), placeOfSet(name).c_str()) == 0;
}

/// In one step, so that the end of the program never leaves neither. Not every file system can.
bool exchange(const std::string& name) {
  return ::renameat2(AT_FDCWD, placeOfUnfinished().c_str(), AT_FDCWD, placeOfSet(name).c_str(), RENAME_EXCHANGE) == 0;
}

bool replace(const std::string& name) {
  const DiskFolder& disk = Files::the().written();
  if (exchange(name)) return true;
  disk.removeFolder(kReplaced);
  const bool isReplaced = disk.move(setFolder(name), kReplaced);
  const bool isDone = putInPlace(name);
  if (isReplaced && !isDone) return disk.move(kReplaced, setFolder(name)), false;
  disk.removeFolder(kReplaced);
  return isDone;
}

/// Writes a whole set, then gives it its name. The path that could not be made; none when all went well.
std::optional<std::string> install(const std::string& name, const ArchiveEntries& files, Durability keep,
                                   bool (*give)(const std::string& name)) {
  const DiskFolder& own = clientFolder();
  const std::string target = setFolder(name);
  own.removeFolder(kUnfinished);
  if (!Files::the().makeFolder(kSetRoot) || !own.makeFolder(kUnfinished)) return target;
  for (const auto& [file, content] : files) {
    const std::string path = "/" + file;
    if (!own.write(kUnfinished + path, content, keep)) return target + path.substr(0, path.rfind('/'));
  }
  const bool isDone = give(name);
  own.removeFolder(kUnfinished);  // or what it has replaced
  return isDone ? std::nullopt : std::optional(target);
}

}  // namespace

std::vector<std::string> namesIn(const std::string& folder) {
  auto names = Files::the().list(folder).value_or(std::vector<std::string>());
  std::erase_if(names, isHidden);
  return names;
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
  for (const std::string& name : namesIn(shipped)) {
    if (Files::the().isFolder(setFolder(name))) continue;
    ArchiveEntries files = shippedFiles(shipped, name);
    if (files.empty()) continue;
    files[kNote] = notesOf(files);
    // Another client may have been faster.
    const auto give = [](const std::string& set) { return putInPlace(set) || Files::the().isFolder(setFolder(set)); };
    if (const auto failed = install(name, files, Durability::Unsynced, give))
      throw std::runtime_error("Can't create directory: " + *failed);
  }
}

void updateSet(const std::string& shipped, const std::string& name) {
  const Files& tree = Files::the();
  const DiskFolder &own = clientFolder(), &disk = tree.written();
  const std::string folder = setFolder(name) + "/";
  const ArchiveEntries files = shippedFiles(shipped, name);
  const std::string note = notesOf(files);
  const std::string copied = copiedFiles(name);
  if (note.empty() || copied.empty() || copied == note) return;

  // Newer scripts need not fit one that he has changed. Some may be new already, when the program has ended here
  // before.
  std::vector<std::string> outdated;
  for (const std::string_view line : split(copied, '\n')) {
    if (line.empty()) continue;
    const std::string file(line.substr(line.find(' ') + 1));
    const std::string present = noteOf(file, tree.read(folder + file).value_or(""));
    if (!holds(copied, present) && !holds(note, present)) return;
    if (!files.contains(file)) outdated.push_back(file);
  }
  // Nor is a script of his own replaced that has the name of a new one.
  for (const auto& [file, content] : files)
    if (const auto present = tree.read(folder + file); isCode(file) && present && present != content)
      if (!holds(copied, " " + file + "\n")) return;

  // All are written before the first takes its place, so that a full disk leaves the old set.
  const auto place = [&] {
    for (const auto& [file, content] : files)
      if (isCode(file) && !own.write(kUnfinished + "/" + file, content)) return false;
    for (const auto& [file, content] : files) {
      if (!isCode(file)) continue;
      disk.makeFolder(folder + file.substr(0, file.rfind('/') + 1));
      // The folder may be a link to another disk.
      if (std::rename(own.placeOf(kUnfinished + "/" + file).c_str(), disk.placeOf(folder + file).c_str()) != 0 &&
          !disk.write(folder + file, content))
        return false;
    }
    return true;
  };
  own.removeFolder(kUnfinished);
  if (place()) {
    disk.write(folder + kNote, note);
    for (const std::string& file : outdated) disk.removeFile(folder + file);
  }
  own.removeFolder(kUnfinished);
}

std::string copiedFiles(const std::string& name) {
  return Files::the().read(setFolder(name) + "/" + kNote).value_or("");
}

std::optional<std::string> packSet(const std::string& name) {
  const std::string folder = setFolder(name);
  if (!isSetName(name) || !Files::the().isFolder(folder)) return std::nullopt;
  ArchiveEntries entries;
  for (const std::string& path : Files::the().listFiles(folder)) {
    const std::string entry = path.substr(folder.size() + 1);
    if (isHidden(entry) || (std::ranges::count(entry, '/') > 1 && !isNeeded(entry))) continue;
    auto content = Files::the().read(path);
    if (content) content = asShared(entry, *content);
    if (content) entries[entry] = *std::move(content);
  }
  return packZip(entries);
}

void unpackSet(const std::string& name, const std::string& archive) {
  if (!isSetName(name)) throw std::runtime_error("Invalid config name");
  const auto entries = unpackZip(archive);
  if (!entries) throw std::runtime_error("The downloaded config is not a readable archive");
  ArchiveEntries files;
  for (const auto& [file, content] : *entries) {
    const auto own = isStorage(file) ? Files::the().read(setFolder(name) + "/" + file) : std::nullopt;
    if (auto shared = asShared(file, content, own.value_or(""))) files[file] = *std::move(shared);
  }
  // The storage of his other settings profiles is not in it.
  const std::string folder = setFolder(name) + "/";
  for (const std::string& path : Files::the().listFiles(folder + "storage"))
    if (auto own = Files::the().read(path)) files.try_emplace(path.substr(folder.size()), *std::move(own));
  if (const auto failed = install(name, files, Durability::Synced, replace))
    throw std::runtime_error("Can't create " + *failed + " directory in " + Files::the().writeFolder());
}

}  // namespace qn::game_bot
