/*
 * Turns the update service's reply into a list of the files that differ from the client's own, and
 * puts their downloads into place. readUpdate() lists nothing before the signature has been
 * checked. installUpdate() expects each download at placeOfDownload() and works in two passes: it
 * first lays every new file beside its target, then renames them all. A file system error in
 * either pass takes back what was done.
 */
#include "modules/updater/update.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/text.h"
#include "engine/base/translate.h"
#include "engine/system/archives.h"
#include "engine/system/data.h"
#include "engine/system/files.h"
#include "engine/system/signed_json.h"

namespace qn::updater {

namespace fs = std::filesystem;

namespace {

/// Parts of the paths of what is read only when the client starts.
constexpr const char* kReadAtStart[] = {"distribution.qnml", "corelib", "updater", "qnmod", ".qnpkg"};

Value decode(const std::string& reply) {
  try {
    return jsonDecode(reply);
  } catch (const std::exception& failure) {
    // Only the first 100 bytes of the reply are quoted, as it may be long.
    throw std::runtime_error(fmt::format("JSON ERROR: {} ({})", failure.what(), reply.substr(0, 100)));
  }
}

void checkPath(const std::string& path) {
  // A path that cleanPath() cannot resolve is treated like the root itself, and both are refused.
  if (cleanPath(path).value_or("/") == "/")
    throw std::runtime_error(tr("The update names a file outside the client's folder: %s", path));
}

/// Where the client finds the file now, since a copy anywhere else might stay hidden; a new one goes beside the
/// program.
std::string placeFor(const std::string& path) {
  const std::string holder = Files::the().diskFolderOf(path);
  std::error_code isPackage;
  // With the error code, a holder that is no folder gives false instead of throwing, and the work
  // folder is used.
  return (fs::is_directory(holder, isPackage) ? DiskFolder(holder) : Files::the().work()).placeOf(path);
}

/// One file on its way into place. The old one keeps a second name until all have arrived.
struct Replacement {
  fs::path place, fresh, old;
  bool hadOld = false, isDone = false;

  explicit Replacement(const std::string& where)
      : place(where), fresh(ownNameBeside(where)), old(ownNameBeside(where)) {}

  // Leaves the file at place as it is, so a failure up to here costs only the extra names.
  void prepare(const std::string& download) {
    fs::create_directories(place.parent_path());
    fs::copy_file(download, fresh, fs::copy_options::overwrite_existing);
    hadOld = fs::exists(place);
    if (!hadOld) return;
    // The new file takes over the old one's permissions, without which a program might no longer
    // be executable.
    fs::permissions(fresh, fs::status(place).permissions());
    // A hard link cannot be made over an existing name.
    fs::remove(old);
    std::error_code noLinks;
    // A link needs no second copy of the data, and still leads to the old content once place is
    // renamed over. Where links fail, a real copy does the same.
    fs::create_hard_link(place, old, noLinks);
    if (noLinks) fs::copy_file(place, old);
  }
  void commit() {
    fs::rename(fresh, place);
    isDone = true;
  }
  // Errors are ignored so that one file that cannot be restored does not keep the others from it.
  // tidy() must come last, because it removes the old name that the rename needs.
  void undo() const {
    std::error_code ignored;
    if (isDone && hadOld) fs::rename(old, place, ignored);
    if (isDone && !hadOld) fs::remove(place, ignored);
    tidy();
  }
  void tidy() const {
    std::error_code ignored;
    fs::remove(fresh, ignored);
    fs::remove(old, ignored);
  }
};

}  // namespace

std::string Update::addressOf(const Entry& entry) const {
  // Leaves exactly one slash at the joint: "base//" and "/data/a" give "base/data/a".
  return url.substr(0, url.find_last_not_of('/') + 1) + "/" + entry.path.substr(entry.path.find_first_not_of('/'));
}

Update readUpdate(const std::string& reply, const std::string& publicKey, const std::string& program) {
  const Value content = decode(reply);
  if (!content.isRecord()) throw std::runtime_error(tr("Invalid data from updater api (not table)"));
  const Record& said = content.record();
  if (!said.get("error").text().empty()) throw std::runtime_error(said.get("error").text());
  Update update{said.get("url").text()};
  if (!said.get("files").isRecord() || update.url.size() < 4)
    throw std::runtime_error(tr("Invalid data from updater api: ") + jsonEncode(content, 2));
  if (!isJsonSignedBy(reply, publicKey))
    throw std::runtime_error(tr("The update is not signed by this client's update service."));

  for (const auto& [path, checksum] : said.get("files").record()) {
    checkPath(path);
    const std::string own = Files::the().sha256Of(path);
    // A file without a checksum of its own counts as changed and is listed.
    if (!own.empty() && own == checksum.text()) continue;
    update.entries.push_back({path, checksum.text()});
    const auto holds = [&name = update.entries.back().path](const char* part) { return name.find(part) != name.npos; };
    // The parts match anywhere in the path, so "modules/corelib/a.lua" asks for a restart. One
    // such file is enough for the whole update.
    update.needsRestart |= std::ranges::any_of(kReadAtStart, holds);
    update.needsReload |= !holds("data/things");
  }

  const Record& binary = said.get("binary").record();
  const Update::Entry entry{binary.get("file").text(), binary.get("checksum").text(), true};
  if (entry.path.size() <= 1 || entry.checksum.empty()) return update;
  checkPath(entry.path);
  // Unlike the other files, a program whose own checksum comes out empty is not replaced.
  if (const std::string own = checksumOfFile(program); !own.empty() && own != entry.checksum) {
    update.entries.push_back(entry);
    update.needsRestart = true;
  }
  return update;
}

void installUpdate(const Update& update, const std::string& program) {
  std::vector<Replacement> replacements;
  try {
    // The replacement enters the vector before prepare() runs, so that undo() also reaches the one
    // that failed halfway.
    for (const Update::Entry& entry : update.entries)
      replacements.emplace_back(entry.isProgram ? program : placeFor(entry.path)).prepare(placeOfDownload(entry.path));
    for (Replacement& replacement : replacements) replacement.commit();
  } catch (const fs::filesystem_error& failure) {
    // If the third of three renames fails, the first two files get their old content back and the
    // third loses just its extra names.
    for (const Replacement& replacement : replacements) replacement.undo();
    // Where the operation had two paths, the second, its target, is the one reported.
    throw std::runtime_error(tr("The update cannot be installed: %s.\n%s", failure.code().message(),
                                fromUtf8((failure.path2().empty() ? failure.path1() : failure.path2()).string())));
  }
  // Only now can no rename fail any more, so the old files are no longer needed.
  for (const Replacement& replacement : replacements) replacement.tidy();
}

}  // namespace qn::updater
